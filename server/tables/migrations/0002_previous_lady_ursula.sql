CREATE TABLE `gift_records` (
	`id` integer PRIMARY KEY AUTOINCREMENT NOT NULL,
	`gift_id` text NOT NULL,
	`giver_id` integer NOT NULL,
	`receiver_id` integer,
	`number` integer NOT NULL,
	`total` integer NOT NULL,
	`scene` integer NOT NULL,
	`scene_id` text NOT NULL,
	`in_letter` integer DEFAULT false NOT NULL,
	`viewed` integer DEFAULT false NOT NULL,
	`created_at` integer NOT NULL,
	FOREIGN KEY (`gift_id`) REFERENCES `gifts`(`gift_id`) ON UPDATE no action ON DELETE no action,
	FOREIGN KEY (`giver_id`) REFERENCES `users`(`id`) ON UPDATE no action ON DELETE cascade,
	FOREIGN KEY (`receiver_id`) REFERENCES `users`(`id`) ON UPDATE no action ON DELETE cascade
);
--> statement-breakpoint
CREATE INDEX `gift_records_receiver` ON `gift_records` (`receiver_id`,`viewed`);--> statement-breakpoint
CREATE INDEX `gift_records_giver` ON `gift_records` (`giver_id`,`receiver_id`);--> statement-breakpoint
CREATE TABLE `gifts` (
	`gift_id` text PRIMARY KEY NOT NULL,
	`classify` integer NOT NULL,
	`position` integer NOT NULL,
	`title` text NOT NULL,
	`price` integer NOT NULL,
	`buy_number` integer DEFAULT 1 NOT NULL,
	`image` text NOT NULL,
	`animation` text NOT NULL
);
--> statement-breakpoint
CREATE TABLE `ledger` (
	`id` integer PRIMARY KEY AUTOINCREMENT NOT NULL,
	`user_id` integer NOT NULL,
	`currency` text NOT NULL,
	`before` integer NOT NULL,
	`after` integer NOT NULL,
	`reason` text NOT NULL,
	`memo` text NOT NULL,
	`created_at` integer NOT NULL,
	FOREIGN KEY (`user_id`) REFERENCES `users`(`id`) ON UPDATE no action ON DELETE cascade,
	CONSTRAINT "ledger_without_debts" CHECK("ledger"."after" >= 0)
);
--> statement-breakpoint
CREATE INDEX `ledger_balance` ON `ledger` (`user_id`,`currency`,`id`);