CREATE TABLE `identities` (
	`user_id` integer PRIMARY KEY NOT NULL,
	`card_name` text NOT NULL,
	`card_number` text NOT NULL,
	`front_card` text NOT NULL,
	`back_card` text NOT NULL,
	FOREIGN KEY (`user_id`) REFERENCES `users`(`id`) ON UPDATE no action ON DELETE cascade
);
--> statement-breakpoint
ALTER TABLE `users` ADD `closed_at` integer DEFAULT 0 NOT NULL;