CREATE TABLE `notices` (
	`id` integer PRIMARY KEY AUTOINCREMENT NOT NULL,
	`user_id` integer NOT NULL,
	`classify` integer NOT NULL,
	`memo` text NOT NULL,
	`click_num` integer DEFAULT 0 NOT NULL,
	`event` text,
	`createtime` integer NOT NULL,
	FOREIGN KEY (`user_id`) REFERENCES `users`(`id`) ON UPDATE no action ON DELETE cascade
);
--> statement-breakpoint
CREATE UNIQUE INDEX `notices_event_unique` ON `notices` (`event`);--> statement-breakpoint
CREATE INDEX `notices_user` ON `notices` (`user_id`,`id`);