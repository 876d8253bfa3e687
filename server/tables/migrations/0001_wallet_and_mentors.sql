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
ALTER TABLE `ledger` ADD `subject` text DEFAULT '' NOT NULL;--> statement-breakpoint
ALTER TABLE `ledger` ADD `other_id` integer REFERENCES users(id);