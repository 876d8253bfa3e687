CREATE TABLE `holds` (
	`reason` text NOT NULL,
	`subject` text NOT NULL,
	`user_id` integer NOT NULL,
	`other_id` integer,
	`currency` text NOT NULL,
	`left` integer NOT NULL,
	PRIMARY KEY(`reason`, `subject`),
	FOREIGN KEY (`user_id`) REFERENCES `users`(`id`) ON UPDATE no action ON DELETE cascade,
	FOREIGN KEY (`other_id`) REFERENCES `users`(`id`) ON UPDATE no action ON DELETE no action
);
--> statement-breakpoint
CREATE TABLE `purchases` (
	`user_id` integer NOT NULL,
	`purchase_id` text NOT NULL,
	`answer` text NOT NULL,
	`created_at` integer NOT NULL,
	PRIMARY KEY(`user_id`, `purchase_id`),
	FOREIGN KEY (`user_id`) REFERENCES `users`(`id`) ON UPDATE no action ON DELETE cascade
);
--> statement-breakpoint
CREATE INDEX `purchases_age` ON `purchases` (`created_at`);--> statement-breakpoint
ALTER TABLE `ledger` ADD `subject` text DEFAULT '' NOT NULL;--> statement-breakpoint
ALTER TABLE `ledger` ADD `other_id` integer REFERENCES users(id);--> statement-breakpoint
ALTER TABLE `captchas` DROP COLUMN `tries_left`;--> statement-breakpoint
ALTER TABLE `letters` DROP COLUMN `describe`;