CREATE TABLE `calls` (
	`id` integer PRIMARY KEY AUTOINCREMENT NOT NULL,
	`caller_id` integer NOT NULL,
	`callee_id` integer NOT NULL,
	`type` integer,
	`begin_time` integer NOT NULL,
	`start_time` integer DEFAULT 0 NOT NULL,
	`end_time` integer DEFAULT 0 NOT NULL,
	`alone_since` integer,
	`settled` integer DEFAULT false NOT NULL,
	FOREIGN KEY (`caller_id`) REFERENCES `users`(`id`) ON UPDATE no action ON DELETE cascade,
	FOREIGN KEY (`callee_id`) REFERENCES `users`(`id`) ON UPDATE no action ON DELETE cascade
);
--> statement-breakpoint
CREATE INDEX `calls_open` ON `calls` (`settled`);--> statement-breakpoint
CREATE TABLE `crowds` (
	`session_code` integer PRIMARY KEY NOT NULL,
	`crowd_name` text NOT NULL,
	`crowd_logo` text NOT NULL,
	`crowd_labels` text DEFAULT '' NOT NULL,
	`crowd_describe` text DEFAULT '' NOT NULL,
	`area_code` text DEFAULT '' NOT NULL,
	`creator_id` integer NOT NULL,
	FOREIGN KEY (`session_code`) REFERENCES `conversations`(`session_code`) ON UPDATE no action ON DELETE cascade,
	FOREIGN KEY (`creator_id`) REFERENCES `users`(`id`) ON UPDATE no action ON DELETE no action
);
--> statement-breakpoint
CREATE TABLE `game_values` (
	`id` integer PRIMARY KEY AUTOINCREMENT NOT NULL,
	`game_id` integer NOT NULL,
	`column` text NOT NULL,
	`title` text NOT NULL,
	FOREIGN KEY (`game_id`) REFERENCES `games`(`id`) ON UPDATE no action ON DELETE cascade
);
--> statement-breakpoint
CREATE INDEX `game_values_game` ON `game_values` (`game_id`);--> statement-breakpoint
CREATE TABLE `interest_groups` (
	`id` integer PRIMARY KEY AUTOINCREMENT NOT NULL,
	`title` text NOT NULL,
	`remark` text NOT NULL,
	`icon` text NOT NULL
);
--> statement-breakpoint
CREATE TABLE `interests` (
	`id` integer PRIMARY KEY AUTOINCREMENT NOT NULL,
	`group_id` integer NOT NULL,
	`title` text NOT NULL,
	`added_at` integer DEFAULT 0 NOT NULL,
	FOREIGN KEY (`group_id`) REFERENCES `interest_groups`(`id`) ON UPDATE no action ON DELETE no action
);
--> statement-breakpoint
CREATE INDEX `interests_added` ON `interests` (`added_at`);--> statement-breakpoint
CREATE UNIQUE INDEX `interests_group_id_title_unique` ON `interests` (`group_id`,`title`);--> statement-breakpoint
CREATE TABLE `holds` (
	`reason` text NOT NULL,
	`subject` text NOT NULL,
	`user_id` integer NOT NULL,
	`other_id` integer,
	`currency` text NOT NULL,
	`left` integer NOT NULL,
	`memo` text DEFAULT '' NOT NULL,
	`created_at` integer DEFAULT 0 NOT NULL,
	PRIMARY KEY(`reason`, `subject`),
	FOREIGN KEY (`user_id`) REFERENCES `users`(`id`) ON UPDATE no action ON DELETE cascade,
	FOREIGN KEY (`other_id`) REFERENCES `users`(`id`) ON UPDATE no action ON DELETE no action
);
--> statement-breakpoint
CREATE INDEX `holds_other` ON `holds` (`other_id`,`left`);--> statement-breakpoint
CREATE TABLE `meters` (
	`user_id` integer PRIMARY KEY NOT NULL,
	`price` integer NOT NULL,
	`started_at` integer NOT NULL,
	FOREIGN KEY (`user_id`) REFERENCES `users`(`id`) ON UPDATE no action ON DELETE cascade
);
--> statement-breakpoint
CREATE TABLE `matchmaking` (
	`user_id` integer PRIMARY KEY NOT NULL,
	`delisting_portrait` text NOT NULL,
	`delisting_name` text NOT NULL,
	`delisting_duties` text NOT NULL,
	`delisting_bio` text NOT NULL,
	`delisting_describe` text NOT NULL,
	`delisting_marriage` integer NOT NULL,
	`delisting_height` integer NOT NULL,
	`delisting_education` integer NOT NULL,
	`delisting_income` integer NOT NULL,
	`delisting_sound` text NOT NULL,
	`delisting_area_code` text NOT NULL,
	`delisting_address` text NOT NULL,
	`delisting_province_name` text NOT NULL,
	`delisting_city_name` text NOT NULL,
	`delisting_area_name` text NOT NULL,
	FOREIGN KEY (`user_id`) REFERENCES `users`(`id`) ON UPDATE no action ON DELETE cascade
);
--> statement-breakpoint
CREATE TABLE `mentor_orders` (
	`id` integer PRIMARY KEY AUTOINCREMENT NOT NULL,
	`order_code` text NOT NULL,
	`buyer_id` integer NOT NULL,
	`mentor_id` integer NOT NULL,
	`card_id` integer,
	`category_id` integer NOT NULL,
	`state` integer NOT NULL,
	`type` integer NOT NULL,
	`number` integer NOT NULL,
	`price` integer NOT NULL,
	`pay_money` integer NOT NULL,
	`pay_type` integer NOT NULL,
	`remark` text DEFAULT '' NOT NULL,
	`technical_average_score` real,
	`service_average_score` real,
	`sound_average_score` real,
	`discribe` text DEFAULT '' NOT NULL,
	`multi_media` text DEFAULT '' NOT NULL,
	`createtime` integer NOT NULL,
	FOREIGN KEY (`buyer_id`) REFERENCES `users`(`id`) ON UPDATE no action ON DELETE cascade,
	FOREIGN KEY (`mentor_id`) REFERENCES `users`(`id`) ON UPDATE no action ON DELETE cascade,
	FOREIGN KEY (`card_id`) REFERENCES `game_cards`(`id`) ON UPDATE no action ON DELETE set null,
	FOREIGN KEY (`category_id`) REFERENCES `games`(`id`) ON UPDATE no action ON DELETE no action
);
--> statement-breakpoint
CREATE UNIQUE INDEX `mentor_orders_order_code_unique` ON `mentor_orders` (`order_code`);--> statement-breakpoint
CREATE INDEX `mentor_orders_buyer` ON `mentor_orders` (`buyer_id`,`id`);--> statement-breakpoint
CREATE INDEX `mentor_orders_mentor` ON `mentor_orders` (`mentor_id`,`id`);--> statement-breakpoint
CREATE INDEX `mentor_orders_card` ON `mentor_orders` (`card_id`,`state`);--> statement-breakpoint
CREATE TABLE `mentors` (
	`card_id` integer PRIMARY KEY NOT NULL,
	`state` integer NOT NULL,
	`price` integer DEFAULT 0 NOT NULL,
	`day_price` integer DEFAULT 0 NOT NULL,
	`mentor_logo` text DEFAULT '' NOT NULL,
	`mentor_describe` text DEFAULT '' NOT NULL,
	`mentor_phone` text DEFAULT '' NOT NULL,
	`mentor_sound` text DEFAULT '' NOT NULL,
	`mentor_skill_image` text DEFAULT '' NOT NULL,
	FOREIGN KEY (`card_id`) REFERENCES `game_cards`(`id`) ON UPDATE no action ON DELETE cascade
);
--> statement-breakpoint
CREATE TABLE `order_tags` (
	`order_id` integer NOT NULL,
	`tag_id` integer NOT NULL,
	PRIMARY KEY(`order_id`, `tag_id`),
	FOREIGN KEY (`order_id`) REFERENCES `mentor_orders`(`id`) ON UPDATE no action ON DELETE cascade,
	FOREIGN KEY (`tag_id`) REFERENCES `rating_tags`(`id`) ON UPDATE no action ON DELETE cascade
);
--> statement-breakpoint
CREATE TABLE `rating_tags` (
	`id` integer PRIMARY KEY AUTOINCREMENT NOT NULL,
	`category_id` integer NOT NULL,
	`type` integer NOT NULL,
	`title` text NOT NULL,
	`add_user_id` integer,
	`deleted` integer DEFAULT false NOT NULL,
	FOREIGN KEY (`category_id`) REFERENCES `games`(`id`) ON UPDATE no action ON DELETE cascade,
	FOREIGN KEY (`add_user_id`) REFERENCES `users`(`id`) ON UPDATE no action ON DELETE set null
);
--> statement-breakpoint
CREATE UNIQUE INDEX `rating_tags_title` ON `rating_tags` (`category_id`,`type`,`title`);--> statement-breakpoint
CREATE TABLE `refused_buyers` (
	`mentor_id` integer NOT NULL,
	`buyer_id` integer NOT NULL,
	`created_at` integer NOT NULL,
	PRIMARY KEY(`mentor_id`, `buyer_id`),
	FOREIGN KEY (`mentor_id`) REFERENCES `users`(`id`) ON UPDATE no action ON DELETE cascade,
	FOREIGN KEY (`buyer_id`) REFERENCES `users`(`id`) ON UPDATE no action ON DELETE cascade
);
--> statement-breakpoint
CREATE TABLE `moods` (
	`id` integer PRIMARY KEY AUTOINCREMENT NOT NULL,
	`title` text NOT NULL,
	`use_number` integer DEFAULT 0 NOT NULL,
	`lasting` integer DEFAULT 0 NOT NULL
);
--> statement-breakpoint
CREATE UNIQUE INDEX `moods_title_unique` ON `moods` (`title`);--> statement-breakpoint
CREATE INDEX `moods_rank` ON `moods` ("use_number" desc,`id`);--> statement-breakpoint
CREATE TABLE `own_moods` (
	`user_id` integer NOT NULL,
	`mood_id` integer NOT NULL,
	`created_at` integer NOT NULL,
	PRIMARY KEY(`user_id`, `mood_id`),
	FOREIGN KEY (`user_id`) REFERENCES `users`(`id`) ON UPDATE no action ON DELETE cascade,
	FOREIGN KEY (`mood_id`) REFERENCES `moods`(`id`) ON UPDATE no action ON DELETE cascade
);
--> statement-breakpoint
CREATE INDEX `own_moods_mood` ON `own_moods` (`mood_id`);--> statement-breakpoint
CREATE TABLE `name_endings` (
	`ending` text NOT NULL,
	`user_id` integer NOT NULL,
	PRIMARY KEY(`ending`, `user_id`),
	FOREIGN KEY (`user_id`) REFERENCES `users`(`id`) ON UPDATE no action ON DELETE cascade
);
--> statement-breakpoint
CREATE INDEX `name_endings_user` ON `name_endings` (`user_id`);--> statement-breakpoint
CREATE TABLE `profile_changes` (
	`id` integer PRIMARY KEY AUTOINCREMENT NOT NULL,
	`user_id` integer NOT NULL,
	`field` text NOT NULL,
	`changed_at` integer NOT NULL,
	FOREIGN KEY (`user_id`) REFERENCES `users`(`id`) ON UPDATE no action ON DELETE cascade
);
--> statement-breakpoint
CREATE INDEX `profile_changes_user` ON `profile_changes` (`user_id`,`field`,`changed_at`);--> statement-breakpoint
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
CREATE TABLE `red_packet_claims` (
	`id` integer PRIMARY KEY NOT NULL,
	`packet_id` integer NOT NULL,
	`user_id` integer NOT NULL,
	`cents` integer NOT NULL,
	`createtime` integer NOT NULL,
	FOREIGN KEY (`packet_id`) REFERENCES `red_packets`(`id`) ON UPDATE no action ON DELETE cascade,
	FOREIGN KEY (`user_id`) REFERENCES `users`(`id`) ON UPDATE no action ON DELETE cascade
);
--> statement-breakpoint
CREATE UNIQUE INDEX `red_packet_claims_once` ON `red_packet_claims` (`packet_id`,`user_id`);--> statement-breakpoint
CREATE TABLE `red_packets` (
	`id` integer PRIMARY KEY NOT NULL,
	`session_code` integer NOT NULL,
	`creator_id` integer NOT NULL,
	`secret_code` text NOT NULL,
	`total` integer NOT NULL,
	`residue_number` integer NOT NULL,
	`luckwords` text NOT NULL,
	`face_gif` text DEFAULT '' NOT NULL,
	`expired` integer DEFAULT false NOT NULL,
	`createtime` integer NOT NULL,
	FOREIGN KEY (`session_code`) REFERENCES `conversations`(`session_code`) ON UPDATE no action ON DELETE cascade,
	FOREIGN KEY (`creator_id`) REFERENCES `users`(`id`) ON UPDATE no action ON DELETE cascade
);
--> statement-breakpoint
CREATE INDEX `red_packets_due` ON `red_packets` (`expired`,`createtime`);--> statement-breakpoint
CREATE TABLE `coupons` (
	`id` integer PRIMARY KEY AUTOINCREMENT NOT NULL,
	`user_id` integer NOT NULL,
	`item_id` integer NOT NULL,
	`createtime` integer NOT NULL,
	`endtime` integer NOT NULL,
	FOREIGN KEY (`user_id`) REFERENCES `users`(`id`) ON UPDATE no action ON DELETE cascade
);
--> statement-breakpoint
CREATE INDEX `coupons_user` ON `coupons` (`user_id`,`endtime`);--> statement-breakpoint
CREATE TABLE `star_tasks` (
	`user_id` integer NOT NULL,
	`task` text NOT NULL,
	`finished_at` integer DEFAULT 0 NOT NULL,
	`collected_at` integer DEFAULT 0 NOT NULL,
	PRIMARY KEY(`user_id`, `task`),
	FOREIGN KEY (`user_id`) REFERENCES `users`(`id`) ON UPDATE no action ON DELETE cascade
);
--> statement-breakpoint
CREATE TABLE `user_interests` (
	`interest_id` integer NOT NULL,
	`user_id` integer NOT NULL,
	PRIMARY KEY(`interest_id`, `user_id`),
	FOREIGN KEY (`user_id`) REFERENCES `users`(`id`) ON UPDATE no action ON DELETE cascade
);
--> statement-breakpoint
CREATE INDEX `user_interests_user` ON `user_interests` (`user_id`);--> statement-breakpoint
CREATE TABLE `payout_accounts` (
	`id` integer PRIMARY KEY AUTOINCREMENT NOT NULL,
	`user_id` integer NOT NULL,
	`type` integer NOT NULL,
	`wechat_name` text NOT NULL,
	`account_number` text NOT NULL,
	`bankinfo` text DEFAULT '' NOT NULL,
	`used_at` integer NOT NULL,
	FOREIGN KEY (`user_id`) REFERENCES `users`(`id`) ON UPDATE no action ON DELETE cascade
);
--> statement-breakpoint
CREATE UNIQUE INDEX `payout_accounts_number` ON `payout_accounts` (`user_id`,`type`,`account_number`);--> statement-breakpoint
CREATE TABLE `withdrawals` (
	`id` integer PRIMARY KEY AUTOINCREMENT NOT NULL,
	`trade_no` text NOT NULL,
	`user_id` integer NOT NULL,
	`title` text NOT NULL,
	`money` integer NOT NULL,
	`fee` integer NOT NULL,
	`payee` text NOT NULL,
	`state` integer DEFAULT 0 NOT NULL,
	`created_at` integer NOT NULL,
	FOREIGN KEY (`user_id`) REFERENCES `users`(`id`) ON UPDATE no action ON DELETE cascade
);
--> statement-breakpoint
CREATE UNIQUE INDEX `withdrawals_trade_no_unique` ON `withdrawals` (`trade_no`);--> statement-breakpoint
CREATE INDEX `withdrawals_user` ON `withdrawals` (`user_id`,`created_at`);--> statement-breakpoint
PRAGMA foreign_keys=OFF;--> statement-breakpoint
CREATE TABLE `__new_gift_records` (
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
INSERT INTO `__new_gift_records`("id", "gift_id", "giver_id", "receiver_id", "number", "total", "scene", "scene_id", "in_letter", "viewed", "created_at") SELECT "id", "gift_id", "giver_id", "receiver_id", "number", "total", "scene", "scene_id", "in_letter", "viewed", "created_at" FROM `gift_records`;--> statement-breakpoint
DROP TABLE `gift_records`;--> statement-breakpoint
ALTER TABLE `__new_gift_records` RENAME TO `gift_records`;--> statement-breakpoint
PRAGMA foreign_keys=ON;--> statement-breakpoint
CREATE INDEX `gift_records_receiver` ON `gift_records` (`receiver_id`,`viewed`);--> statement-breakpoint
CREATE INDEX `gift_records_giver` ON `gift_records` (`giver_id`,`receiver_id`);--> statement-breakpoint
CREATE INDEX `gift_records_scene` ON `gift_records` (`scene`,`scene_id`);--> statement-breakpoint
ALTER TABLE `members` ADD `newest` integer DEFAULT 0 NOT NULL;--> statement-breakpoint
ALTER TABLE `members` ADD `joined_at` integer DEFAULT 0 NOT NULL;--> statement-breakpoint
ALTER TABLE `game_cards` ADD `game_platform` integer DEFAULT 0 NOT NULL;--> statement-breakpoint
ALTER TABLE `game_cards` ADD `game_server` integer DEFAULT 0 NOT NULL;--> statement-breakpoint
ALTER TABLE `game_cards` ADD `game_area` integer DEFAULT 0 NOT NULL;--> statement-breakpoint
ALTER TABLE `game_cards` ADD `game_level` integer DEFAULT 0 NOT NULL;--> statement-breakpoint
ALTER TABLE `game_cards` ADD `game_require` integer DEFAULT 0 NOT NULL;--> statement-breakpoint
ALTER TABLE `game_cards` ADD `game_require_name` text DEFAULT '' NOT NULL;--> statement-breakpoint
ALTER TABLE `game_cards` DROP COLUMN `is_mentor`;--> statement-breakpoint
ALTER TABLE `games` ADD `use_column` text DEFAULT '[]' NOT NULL;--> statement-breakpoint
ALTER TABLE `ledger` ADD `subject` text DEFAULT '' NOT NULL;--> statement-breakpoint
ALTER TABLE `ledger` ADD `other_id` integer REFERENCES users(id);--> statement-breakpoint
ALTER TABLE `letters` ADD `share_msg` text DEFAULT '' NOT NULL;--> statement-breakpoint
ALTER TABLE `letters` ADD `invite_msg` text DEFAULT '' NOT NULL;--> statement-breakpoint
ALTER TABLE `letters` ADD `join_msg` text DEFAULT '' NOT NULL;--> statement-breakpoint
ALTER TABLE `letters` ADD `order_id` integer REFERENCES mentor_orders(id);--> statement-breakpoint
ALTER TABLE `letters` ADD `mentor_order_msg` text DEFAULT '' NOT NULL;--> statement-breakpoint
ALTER TABLE `letters` ADD `call_id` integer REFERENCES calls(id);--> statement-breakpoint
ALTER TABLE `letters` ADD `call_type` integer;--> statement-breakpoint
ALTER TABLE `letters` ADD `packet_id` integer REFERENCES red_packets(id);--> statement-breakpoint
ALTER TABLE `letters` ADD `claim_id` integer REFERENCES red_packet_claims(id);--> statement-breakpoint
CREATE UNIQUE INDEX `letters_call` ON `letters` (`call_id`,`call_type`) WHERE "letters"."call_id" is not null;--> statement-breakpoint
CREATE INDEX `letters_packet` ON `letters` (`packet_id`,`claim_id`) WHERE "letters"."packet_id" is not null;--> statement-breakpoint
CREATE INDEX `letters_order` ON `letters` (`order_id`) WHERE "letters"."order_id" is not null;--> statement-breakpoint
ALTER TABLE `letters` DROP COLUMN `describe`;--> statement-breakpoint
ALTER TABLE `recharges` ADD `goods` text DEFAULT 'coins' NOT NULL;--> statement-breakpoint
ALTER TABLE `users` ADD `birthday` text DEFAULT '' NOT NULL;--> statement-breakpoint
ALTER TABLE `users` ADD `university_name` text DEFAULT '' NOT NULL;--> statement-breakpoint
ALTER TABLE `users` ADD `area_code` text DEFAULT '' NOT NULL;--> statement-breakpoint
ALTER TABLE `users` ADD `address` text DEFAULT '' NOT NULL;--> statement-breakpoint
ALTER TABLE `users` ADD `area_name` text DEFAULT '' NOT NULL;--> statement-breakpoint
ALTER TABLE `users` ADD `signed_at` integer DEFAULT 0 NOT NULL;--> statement-breakpoint
ALTER TABLE `users` ADD `sign_days` integer DEFAULT 0 NOT NULL;--> statement-breakpoint
ALTER TABLE `users` ADD `personal_voice_price` integer DEFAULT 100 NOT NULL;--> statement-breakpoint
ALTER TABLE `users` ADD `referrer_id` integer REFERENCES users(id);--> statement-breakpoint
CREATE INDEX `users_city` ON `users` (`city_name`);--> statement-breakpoint
CREATE INDEX `users_referrer` ON `users` (`referrer_id`);--> statement-breakpoint
CREATE INDEX `decisions_user` ON `decisions` (`user_id`);--> statement-breakpoint
ALTER TABLE `captchas` DROP COLUMN `tries_left`;