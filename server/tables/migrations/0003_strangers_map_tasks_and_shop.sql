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
CREATE TABLE `reward_tasks` (
	`id` integer PRIMARY KEY AUTOINCREMENT NOT NULL,
	`user_id` integer NOT NULL,
	`category_id` integer NOT NULL,
	`title` text NOT NULL,
	`steps` text NOT NULL,
	`step_pictures` text NOT NULL,
	`proof` text NOT NULL,
	`proof_pictures` text NOT NULL,
	`message` text DEFAULT '' NOT NULL,
	`link` text DEFAULT '' NOT NULL,
	`left` integer NOT NULL,
	`open` integer DEFAULT 1 NOT NULL,
	`price` integer NOT NULL,
	`period` integer NOT NULL,
	`repeat` integer NOT NULL,
	`devices` text NOT NULL,
	`created_at` integer NOT NULL,
	FOREIGN KEY (`user_id`) REFERENCES `users`(`id`) ON UPDATE no action ON DELETE cascade
);
--> statement-breakpoint
CREATE INDEX `reward_tasks_open` ON `reward_tasks` (`open`,`created_at`);--> statement-breakpoint
CREATE TABLE `taken_tasks` (
	`id` integer PRIMARY KEY AUTOINCREMENT NOT NULL,
	`task_id` integer NOT NULL,
	`user_id` integer NOT NULL,
	`state` integer DEFAULT 0 NOT NULL,
	`created_at` integer NOT NULL,
	`due_at` integer,
	FOREIGN KEY (`task_id`) REFERENCES `reward_tasks`(`id`) ON UPDATE no action ON DELETE cascade,
	FOREIGN KEY (`user_id`) REFERENCES `users`(`id`) ON UPDATE no action ON DELETE cascade
);
--> statement-breakpoint
CREATE INDEX `taken_tasks_user` ON `taken_tasks` (`user_id`,`state`,`id`);--> statement-breakpoint
CREATE INDEX `taken_tasks_task` ON `taken_tasks` (`task_id`,`user_id`);--> statement-breakpoint
CREATE INDEX `taken_tasks_due` ON `taken_tasks` (`due_at`);--> statement-breakpoint
CREATE TABLE `payment_codes` (
	`user_id` integer PRIMARY KEY NOT NULL,
	`wechat` text NOT NULL,
	`mobile` text NOT NULL,
	`picture` text NOT NULL,
	FOREIGN KEY (`user_id`) REFERENCES `users`(`id`) ON UPDATE no action ON DELETE cascade
);
--> statement-breakpoint
CREATE TABLE `rebate_payouts` (
	`id` integer PRIMARY KEY AUTOINCREMENT NOT NULL,
	`user_id` integer NOT NULL,
	`money` integer NOT NULL,
	`status` integer NOT NULL,
	`created_at` integer NOT NULL,
	FOREIGN KEY (`user_id`) REFERENCES `users`(`id`) ON UPDATE no action ON DELETE cascade
);
--> statement-breakpoint
CREATE INDEX `rebate_payouts_user` ON `rebate_payouts` (`user_id`,`status`);--> statement-breakpoint
CREATE TABLE `shop_choices` (
	`id` integer PRIMARY KEY AUTOINCREMENT NOT NULL,
	`user_id` integer NOT NULL,
	`shop` text NOT NULL,
	`record` text NOT NULL,
	`created_at` integer NOT NULL,
	FOREIGN KEY (`user_id`) REFERENCES `users`(`id`) ON UPDATE no action ON DELETE cascade
);
--> statement-breakpoint
CREATE INDEX `shop_choices_user` ON `shop_choices` (`user_id`);--> statement-breakpoint
CREATE TABLE `shop_links` (
	`code` text PRIMARY KEY NOT NULL,
	`user_id` integer NOT NULL,
	`shop` text NOT NULL,
	`goods` text NOT NULL,
	`created_at` integer NOT NULL,
	FOREIGN KEY (`user_id`) REFERENCES `users`(`id`) ON UPDATE no action ON DELETE cascade
);
--> statement-breakpoint
CREATE UNIQUE INDEX `shop_links_goods` ON `shop_links` (`user_id`,`shop`,`goods`);--> statement-breakpoint
CREATE TABLE `shop_orders` (
	`id` integer PRIMARY KEY AUTOINCREMENT NOT NULL,
	`order_sn` text NOT NULL,
	`user_id` integer NOT NULL,
	`shop` text NOT NULL,
	`title` text NOT NULL,
	`picture` text NOT NULL,
	`paid` integer NOT NULL,
	`commission` integer NOT NULL,
	`state` integer NOT NULL,
	`fail_reason` text DEFAULT '' NOT NULL,
	`created_at` integer NOT NULL,
	FOREIGN KEY (`user_id`) REFERENCES `users`(`id`) ON UPDATE no action ON DELETE cascade
);
--> statement-breakpoint
CREATE UNIQUE INDEX `shop_orders_order_sn_unique` ON `shop_orders` (`order_sn`);--> statement-breakpoint
CREATE INDEX `shop_orders_user` ON `shop_orders` (`user_id`,`id`);--> statement-breakpoint
CREATE TABLE `task_bars` (
	`publisher_id` integer NOT NULL,
	`user_id` integer NOT NULL,
	PRIMARY KEY(`publisher_id`, `user_id`),
	FOREIGN KEY (`publisher_id`) REFERENCES `users`(`id`) ON UPDATE no action ON DELETE cascade,
	FOREIGN KEY (`user_id`) REFERENCES `users`(`id`) ON UPDATE no action ON DELETE cascade
);
--> statement-breakpoint
CREATE INDEX `task_bars_user` ON `task_bars` (`user_id`);--> statement-breakpoint
CREATE TABLE `task_earnings` (
	`week` integer NOT NULL,
	`user_id` integer NOT NULL,
	`cents` integer NOT NULL,
	`orders` integer NOT NULL,
	PRIMARY KEY(`week`, `user_id`),
	FOREIGN KEY (`user_id`) REFERENCES `users`(`id`) ON UPDATE no action ON DELETE cascade
);
--> statement-breakpoint
CREATE INDEX `task_earnings_rank` ON `task_earnings` (`week`,`cents`,`user_id`);--> statement-breakpoint
CREATE INDEX `task_earnings_user` ON `task_earnings` (`user_id`);--> statement-breakpoint
CREATE TABLE `task_orders` (
	`id` integer PRIMARY KEY AUTOINCREMENT NOT NULL,
	`order_sn` text NOT NULL,
	`task_id` integer NOT NULL,
	`user_id` integer NOT NULL,
	`state` integer DEFAULT 0 NOT NULL,
	`sort_num` integer NOT NULL,
	`apply_number` integer NOT NULL,
	`illustrate` text DEFAULT '' NOT NULL,
	`reasons` text DEFAULT '' NOT NULL,
	`taken_at` integer NOT NULL,
	FOREIGN KEY (`task_id`) REFERENCES `tasks`(`id`) ON UPDATE no action ON DELETE cascade,
	FOREIGN KEY (`user_id`) REFERENCES `users`(`id`) ON UPDATE no action ON DELETE cascade
);
--> statement-breakpoint
CREATE UNIQUE INDEX `task_orders_order_sn_unique` ON `task_orders` (`order_sn`);--> statement-breakpoint
CREATE UNIQUE INDEX `task_orders_sort` ON `task_orders` (`task_id`,`sort_num`);--> statement-breakpoint
CREATE INDEX `task_orders_user` ON `task_orders` (`user_id`,`state`);--> statement-breakpoint
CREATE INDEX `task_orders_taker` ON `task_orders` (`task_id`,`user_id`);--> statement-breakpoint
CREATE TABLE `tasks` (
	`id` integer PRIMARY KEY AUTOINCREMENT NOT NULL,
	`task_code` text NOT NULL,
	`user_id` integer NOT NULL,
	`task_title` text NOT NULL,
	`category_id` integer NOT NULL,
	`category_memo` text NOT NULL,
	`task_number` integer NOT NULL,
	`grant_number` integer DEFAULT 0 NOT NULL,
	`price` integer NOT NULL,
	`use_devices` integer NOT NULL,
	`people_type` integer NOT NULL,
	`settlement_time` integer NOT NULL,
	`task_direction` text NOT NULL,
	`state` integer DEFAULT 0 NOT NULL,
	`createtime` integer NOT NULL,
	`due_at` integer DEFAULT 0 NOT NULL,
	FOREIGN KEY (`user_id`) REFERENCES `users`(`id`) ON UPDATE no action ON DELETE cascade
);
--> statement-breakpoint
CREATE UNIQUE INDEX `tasks_task_code_unique` ON `tasks` (`task_code`);--> statement-breakpoint
CREATE INDEX `tasks_user` ON `tasks` (`user_id`,`state`);--> statement-breakpoint
CREATE INDEX `tasks_listed` ON `tasks` (`state`,`category_id`,`price`,`grant_number`,`task_number`);--> statement-breakpoint
CREATE INDEX `tasks_due` ON `tasks` (`due_at`);--> statement-breakpoint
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
ALTER TABLE `matchmaking` ADD `created_at` integer DEFAULT 0 NOT NULL;--> statement-breakpoint
CREATE INDEX `matchmaking_newest` ON `matchmaking` (`created_at`,`user_id`);--> statement-breakpoint
ALTER TABLE `positions` ADD `cell` text DEFAULT '' NOT NULL;--> statement-breakpoint
CREATE INDEX `positions_cell` ON `positions` (`cell`,`updated_at`,`longitude`,`latitude`);--> statement-breakpoint
ALTER TABLE `users` ADD `task_ratio` real DEFAULT 1 NOT NULL;--> statement-breakpoint
CREATE INDEX `users_photos` ON `users` (`id`) WHERE "users"."atlas" <> '';--> statement-breakpoint
CREATE INDEX `users_photos_by_gender` ON `users` (`gender`,`id`) WHERE "users"."atlas" <> '';--> statement-breakpoint
CREATE INDEX `users_photos_by_city` ON `users` (`city_name`,`id`,`gender`) WHERE "users"."atlas" <> '';