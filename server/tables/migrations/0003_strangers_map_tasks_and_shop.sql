CREATE TABLE `map_messages` (
	`id` integer PRIMARY KEY AUTOINCREMENT NOT NULL,
	`user_id` integer NOT NULL,
	`title` text NOT NULL,
	`cate_id` integer NOT NULL,
	`label_ids` text NOT NULL,
	`pic` text NOT NULL,
	`describe` text NOT NULL,
	`address` text NOT NULL,
	`city_code` text NOT NULL,
	`longitude` real NOT NULL,
	`latitude` real NOT NULL,
	`createtime` integer NOT NULL,
	FOREIGN KEY (`user_id`) REFERENCES `users`(`id`) ON UPDATE no action ON DELETE cascade
);
--> statement-breakpoint
CREATE INDEX `map_messages_user` ON `map_messages` (`user_id`,`id`);--> statement-breakpoint
CREATE TABLE `paper_notes` (
	`id` integer PRIMARY KEY AUTOINCREMENT NOT NULL,
	`user_id` integer NOT NULL,
	`created_at` integer NOT NULL,
	FOREIGN KEY (`user_id`) REFERENCES `users`(`id`) ON UPDATE no action ON DELETE cascade
);
--> statement-breakpoint
CREATE INDEX `paper_notes_user` ON `paper_notes` (`user_id`,`created_at`);--> statement-breakpoint
CREATE TABLE `photo_walls` (
	`user_id` integer PRIMARY KEY NOT NULL,
	`day` integer NOT NULL,
	`refreshes` integer DEFAULT 0 NOT NULL,
	`first` integer NOT NULL,
	`next` integer NOT NULL,
	`bought` integer DEFAULT 0 NOT NULL,
	FOREIGN KEY (`user_id`) REFERENCES `users`(`id`) ON UPDATE no action ON DELETE cascade
);
--> statement-breakpoint
CREATE TABLE `wishes` (
	`id` integer PRIMARY KEY AUTOINCREMENT NOT NULL,
	`user_id` integer NOT NULL,
	`text` text NOT NULL,
	`clip` text,
	`createtime` integer NOT NULL,
	FOREIGN KEY (`user_id`) REFERENCES `users`(`id`) ON UPDATE no action ON DELETE cascade
);
--> statement-breakpoint
CREATE INDEX `wishes_user` ON `wishes` (`user_id`);--> statement-breakpoint
ALTER TABLE `articles` ADD `for_minors` integer DEFAULT false NOT NULL;--> statement-breakpoint
CREATE INDEX `articles_for_minors` ON `articles` (`for_minors`,`id`);--> statement-breakpoint
ALTER TABLE `positions` ADD `cell` text DEFAULT '' NOT NULL;--> statement-breakpoint
CREATE INDEX `positions_cell` ON `positions` (`cell`);--> statement-breakpoint
ALTER TABLE `users` ADD `task_ratio` real DEFAULT 1 NOT NULL;--> statement-breakpoint
CREATE INDEX `users_photos` ON `users` (`id`) WHERE "users"."atlas" <> '';