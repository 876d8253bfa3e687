PRAGMA foreign_keys=OFF;--> statement-breakpoint
CREATE TABLE `__new_gift_records` (
	`id` integer PRIMARY KEY AUTOINCREMENT NOT NULL,
	`gift_id` text NOT NULL,
	`giver_id` integer NOT NULL,
	`receiver_id` integer NOT NULL,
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
INSERT INTO `__new_gift_records`("id", "gift_id", "giver_id", "receiver_id", "number", "total", "scene", "scene_id", "in_letter", "viewed", "created_at") SELECT "id", "gift_id", "giver_id", "receiver_id", "number", "total", "scene", "scene_id", "in_letter", "viewed", "created_at" FROM `gift_records`;--> statement-breakpoint
DROP TABLE `gift_records`;--> statement-breakpoint
ALTER TABLE `__new_gift_records` RENAME TO `gift_records`;--> statement-breakpoint
PRAGMA foreign_keys=ON;--> statement-breakpoint
CREATE INDEX `gift_records_receiver` ON `gift_records` (`receiver_id`,`viewed`);--> statement-breakpoint
CREATE INDEX `gift_records_giver` ON `gift_records` (`giver_id`,`receiver_id`);--> statement-breakpoint
CREATE INDEX `gift_records_scene` ON `gift_records` (`scene`,`scene_id`);