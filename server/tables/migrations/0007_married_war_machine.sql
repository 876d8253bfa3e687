CREATE TABLE `positions` (
	`user_id` integer PRIMARY KEY NOT NULL,
	`address` text DEFAULT '' NOT NULL,
	`longitude` real NOT NULL,
	`latitude` real NOT NULL,
	`updated_at` integer NOT NULL,
	FOREIGN KEY (`user_id`) REFERENCES `users`(`id`) ON UPDATE no action ON DELETE cascade
);
