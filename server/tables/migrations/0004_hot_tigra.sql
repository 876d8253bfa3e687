CREATE TABLE `recharges` (
	`trade_no` text PRIMARY KEY NOT NULL,
	`user_id` integer NOT NULL,
	`receiver_id` integer NOT NULL,
	`title` text NOT NULL,
	`memo` text NOT NULL,
	`money` integer NOT NULL,
	`pay_type` integer NOT NULL,
	`created_at` integer NOT NULL,
	`paid_at` integer,
	FOREIGN KEY (`user_id`) REFERENCES `users`(`id`) ON UPDATE no action ON DELETE cascade,
	FOREIGN KEY (`receiver_id`) REFERENCES `users`(`id`) ON UPDATE no action ON DELETE cascade
);
--> statement-breakpoint
CREATE INDEX `recharges_user` ON `recharges` (`user_id`,`created_at`);