CREATE TABLE `announcements` (
	`code` text NOT NULL,
	`event_id` text NOT NULL,
	PRIMARY KEY(`code`, `event_id`)
);
--> statement-breakpoint
CREATE TABLE `article_topics` (
	`article_id` integer NOT NULL,
	`topic_id` integer NOT NULL,
	PRIMARY KEY(`article_id`, `topic_id`),
	FOREIGN KEY (`article_id`) REFERENCES `articles`(`id`) ON UPDATE no action ON DELETE cascade,
	FOREIGN KEY (`topic_id`) REFERENCES `topics`(`id`) ON UPDATE no action ON DELETE cascade
);
--> statement-breakpoint
CREATE TABLE `articles` (
	`id` integer PRIMARY KEY AUTOINCREMENT NOT NULL,
	`user_id` integer NOT NULL,
	`createtime` integer NOT NULL,
	`describe` text DEFAULT '' NOT NULL,
	`pic` text DEFAULT '[]' NOT NULL,
	`is_all` integer DEFAULT 1 NOT NULL,
	`is_talk` integer DEFAULT 1 NOT NULL,
	`is_share` integer DEFAULT 1 NOT NULL,
	`is_download` integer DEFAULT 1 NOT NULL,
	`is_copyright` integer DEFAULT 0 NOT NULL,
	`share_number` integer DEFAULT 0 NOT NULL,
	`city` text DEFAULT '' NOT NULL,
	`citycode` text DEFAULT '' NOT NULL,
	`address` text DEFAULT '' NOT NULL,
	`longitude` real DEFAULT 0 NOT NULL,
	`latitude` real DEFAULT 0 NOT NULL,
	FOREIGN KEY (`user_id`) REFERENCES `users`(`id`) ON UPDATE no action ON DELETE cascade
);
--> statement-breakpoint
CREATE INDEX `articles_user` ON `articles` (`user_id`);--> statement-breakpoint
CREATE TABLE `topics` (
	`id` integer PRIMARY KEY AUTOINCREMENT NOT NULL,
	`title` text NOT NULL,
	`describe` text DEFAULT '' NOT NULL
);
--> statement-breakpoint
CREATE UNIQUE INDEX `topics_title_unique` ON `topics` (`title`);--> statement-breakpoint
CREATE TABLE `blocks` (
	`user_id` integer NOT NULL,
	`blocked_id` integer NOT NULL,
	`created_at` integer NOT NULL,
	PRIMARY KEY(`user_id`, `blocked_id`),
	FOREIGN KEY (`user_id`) REFERENCES `users`(`id`) ON UPDATE no action ON DELETE cascade,
	FOREIGN KEY (`blocked_id`) REFERENCES `users`(`id`) ON UPDATE no action ON DELETE cascade
);
--> statement-breakpoint
CREATE TABLE `captchas` (
	`mobile` text NOT NULL,
	`event` text NOT NULL,
	`code` text NOT NULL,
	`tries_left` integer NOT NULL,
	`expires_at` integer NOT NULL,
	PRIMARY KEY(`mobile`, `event`)
);
--> statement-breakpoint
CREATE TABLE `conversations` (
	`session_code` integer PRIMARY KEY AUTOINCREMENT NOT NULL,
	`pair` text,
	`created_at` integer NOT NULL
);
--> statement-breakpoint
CREATE UNIQUE INDEX `conversations_pair_unique` ON `conversations` (`pair`);--> statement-breakpoint
CREATE TABLE `members` (
	`session_code` integer NOT NULL,
	`user_id` integer NOT NULL,
	`read_up_to` integer DEFAULT 0 NOT NULL,
	`emptied_up_to` integer DEFAULT 0 NOT NULL,
	`removed_up_to` integer DEFAULT 0 NOT NULL,
	`muted` integer DEFAULT false NOT NULL,
	`pinned` integer DEFAULT false NOT NULL,
	PRIMARY KEY(`session_code`, `user_id`),
	FOREIGN KEY (`session_code`) REFERENCES `conversations`(`session_code`) ON UPDATE no action ON DELETE cascade,
	FOREIGN KEY (`user_id`) REFERENCES `users`(`id`) ON UPDATE no action ON DELETE cascade
);
--> statement-breakpoint
CREATE INDEX `members_user` ON `members` (`user_id`);--> statement-breakpoint
CREATE TABLE `decisions` (
	`id` integer PRIMARY KEY AUTOINCREMENT NOT NULL,
	`kind` text NOT NULL,
	`user_id` integer NOT NULL,
	`target_id` integer,
	`lines` text NOT NULL,
	`pictures` text NOT NULL,
	`created_at` integer NOT NULL,
	FOREIGN KEY (`user_id`) REFERENCES `users`(`id`) ON UPDATE no action ON DELETE cascade
);
--> statement-breakpoint
CREATE TABLE `devices` (
	`cid` text PRIMARY KEY NOT NULL,
	`user_id` integer NOT NULL,
	`device_id` text NOT NULL,
	`device_brand` text NOT NULL,
	`oaid` text NOT NULL,
	`device_model` text NOT NULL,
	`rom_name` text NOT NULL,
	`registered_at` integer NOT NULL,
	FOREIGN KEY (`user_id`) REFERENCES `users`(`id`) ON UPDATE no action ON DELETE cascade
);
--> statement-breakpoint
CREATE INDEX `devices_user` ON `devices` (`user_id`);--> statement-breakpoint
CREATE TABLE `facts` (
	`name` text PRIMARY KEY NOT NULL,
	`value` text NOT NULL
);
--> statement-breakpoint
CREATE TABLE `follows` (
	`user_id` integer NOT NULL,
	`followed_id` integer NOT NULL,
	`created_at` integer NOT NULL,
	PRIMARY KEY(`user_id`, `followed_id`),
	FOREIGN KEY (`user_id`) REFERENCES `users`(`id`) ON UPDATE no action ON DELETE cascade,
	FOREIGN KEY (`followed_id`) REFERENCES `users`(`id`) ON UPDATE no action ON DELETE cascade
);
--> statement-breakpoint
CREATE INDEX `follows_followed` ON `follows` (`followed_id`);--> statement-breakpoint
CREATE TABLE `game_cards` (
	`id` integer PRIMARY KEY AUTOINCREMENT NOT NULL,
	`user_id` integer NOT NULL,
	`category_id` integer NOT NULL,
	`game_nickname` text NOT NULL,
	`game_platform_name` text DEFAULT '' NOT NULL,
	`game_server_name` text DEFAULT '' NOT NULL,
	`game_area_name` text DEFAULT '' NOT NULL,
	`game_level_name` text DEFAULT '' NOT NULL,
	`is_mentor` integer DEFAULT 0 NOT NULL,
	FOREIGN KEY (`user_id`) REFERENCES `users`(`id`) ON UPDATE no action ON DELETE cascade,
	FOREIGN KEY (`category_id`) REFERENCES `games`(`id`) ON UPDATE no action ON DELETE no action
);
--> statement-breakpoint
CREATE INDEX `game_cards_user` ON `game_cards` (`user_id`);--> statement-breakpoint
CREATE TABLE `games` (
	`id` integer PRIMARY KEY AUTOINCREMENT NOT NULL,
	`group_title` text NOT NULL,
	`title` text NOT NULL,
	`cate_logo` text NOT NULL,
	`card_bj` text NOT NULL
);
--> statement-breakpoint
CREATE TABLE `gift_records` (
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
CREATE INDEX `gift_records_receiver` ON `gift_records` (`receiver_id`,`viewed`);--> statement-breakpoint
CREATE INDEX `gift_records_giver` ON `gift_records` (`giver_id`,`receiver_id`);--> statement-breakpoint
CREATE INDEX `gift_records_scene` ON `gift_records` (`scene`,`scene_id`);--> statement-breakpoint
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
CREATE TABLE `identities` (
	`user_id` integer PRIMARY KEY NOT NULL,
	`card_name` text NOT NULL,
	`card_number` text NOT NULL,
	`front_card` text NOT NULL,
	`back_card` text NOT NULL,
	FOREIGN KEY (`user_id`) REFERENCES `users`(`id`) ON UPDATE no action ON DELETE cascade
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
CREATE INDEX `ledger_balance` ON `ledger` (`user_id`,`currency`,`id`);--> statement-breakpoint
CREATE TABLE `letters` (
	`id` integer PRIMARY KEY AUTOINCREMENT NOT NULL,
	`session_code` integer NOT NULL,
	`initiate_id` integer NOT NULL,
	`accept_id` integer,
	`memo` text DEFAULT '' NOT NULL,
	`describe` text DEFAULT '' NOT NULL,
	`classname` text DEFAULT '' NOT NULL,
	`images` text DEFAULT '' NOT NULL,
	`pic` text DEFAULT '' NOT NULL,
	`location` text DEFAULT '' NOT NULL,
	`gifts` text DEFAULT '' NOT NULL,
	`paper` text DEFAULT '' NOT NULL,
	`state` integer DEFAULT 0 NOT NULL,
	`draft_id` text,
	`createtime` integer NOT NULL,
	FOREIGN KEY (`session_code`) REFERENCES `conversations`(`session_code`) ON UPDATE no action ON DELETE cascade,
	FOREIGN KEY (`initiate_id`) REFERENCES `users`(`id`) ON UPDATE no action ON DELETE cascade,
	FOREIGN KEY (`accept_id`) REFERENCES `users`(`id`) ON UPDATE no action ON DELETE cascade
);
--> statement-breakpoint
CREATE INDEX `letters_session` ON `letters` (`session_code`,`id`);--> statement-breakpoint
CREATE UNIQUE INDEX `letters_draft` ON `letters` (`initiate_id`,`draft_id`);--> statement-breakpoint
CREATE TABLE `marks` (
	`user_id` integer NOT NULL,
	`classify` integer NOT NULL,
	`target_id` integer NOT NULL,
	`created_at` integer NOT NULL,
	PRIMARY KEY(`user_id`, `classify`, `target_id`),
	FOREIGN KEY (`user_id`) REFERENCES `users`(`id`) ON UPDATE no action ON DELETE cascade
);
--> statement-breakpoint
CREATE INDEX `marks_target` ON `marks` (`classify`,`target_id`);--> statement-breakpoint
CREATE TABLE `notices` (
	`id` integer PRIMARY KEY AUTOINCREMENT NOT NULL,
	`user_id` integer NOT NULL,
	`classify` integer NOT NULL,
	`memo` text NOT NULL,
	`click_num` integer DEFAULT 0 NOT NULL,
	`event` text,
	`createtime` integer NOT NULL,
	FOREIGN KEY (`user_id`) REFERENCES `users`(`id`) ON UPDATE no action ON DELETE cascade
);
--> statement-breakpoint
CREATE UNIQUE INDEX `notices_event_unique` ON `notices` (`event`);--> statement-breakpoint
CREATE INDEX `notices_user` ON `notices` (`user_id`,`id`);--> statement-breakpoint
CREATE TABLE `positions` (
	`user_id` integer PRIMARY KEY NOT NULL,
	`address` text DEFAULT '' NOT NULL,
	`longitude` real NOT NULL,
	`latitude` real NOT NULL,
	`updated_at` integer NOT NULL,
	FOREIGN KEY (`user_id`) REFERENCES `users`(`id`) ON UPDATE no action ON DELETE cascade
);
--> statement-breakpoint
CREATE TABLE `pushes` (
	`id` integer PRIMARY KEY AUTOINCREMENT NOT NULL,
	`cid` text NOT NULL,
	`title` text NOT NULL,
	`content` text NOT NULL,
	`payload` text NOT NULL,
	`expires_at` integer NOT NULL,
	FOREIGN KEY (`cid`) REFERENCES `devices`(`cid`) ON UPDATE no action ON DELETE cascade
);
--> statement-breakpoint
CREATE INDEX `pushes_cid` ON `pushes` (`cid`);--> statement-breakpoint
CREATE INDEX `pushes_expires` ON `pushes` (`expires_at`);--> statement-breakpoint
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
CREATE INDEX `recharges_user` ON `recharges` (`user_id`,`created_at`);--> statement-breakpoint
CREATE TABLE `sessions` (
	`token_hash` text PRIMARY KEY NOT NULL,
	`user_id` integer NOT NULL,
	`created_at` integer NOT NULL,
	FOREIGN KEY (`user_id`) REFERENCES `users`(`id`) ON UPDATE no action ON DELETE cascade
);
--> statement-breakpoint
CREATE INDEX `sessions_user` ON `sessions` (`user_id`);--> statement-breakpoint
CREATE TABLE `sms` (
	`id` integer PRIMARY KEY AUTOINCREMENT NOT NULL,
	`mobile` text NOT NULL,
	`text` text NOT NULL,
	`code` text NOT NULL,
	`at` integer NOT NULL
);
--> statement-breakpoint
CREATE INDEX `sms_mobile` ON `sms` (`mobile`);--> statement-breakpoint
CREATE TABLE `users` (
	`id` integer PRIMARY KEY AUTOINCREMENT NOT NULL,
	`waste_id` integer NOT NULL,
	`openid` text NOT NULL,
	`username` text,
	`password_hash` text,
	`mobile` text,
	`nickname` text NOT NULL,
	`nickname_wechat` text DEFAULT '' NOT NULL,
	`nickname_free_count` integer DEFAULT 1 NOT NULL,
	`avatar` text NOT NULL,
	`gender` integer DEFAULT 0 NOT NULL,
	`personal_center_bj` text DEFAULT '' NOT NULL,
	`use_label` text DEFAULT '' NOT NULL,
	`sound_video` text DEFAULT '' NOT NULL,
	`sound_video_count` integer DEFAULT 3 NOT NULL,
	`bio` text DEFAULT '' NOT NULL,
	`province_name` text DEFAULT '' NOT NULL,
	`city_name` text DEFAULT '' NOT NULL,
	`atlas` text DEFAULT '' NOT NULL,
	`interest_arr` text DEFAULT '' NOT NULL,
	`common_score` integer DEFAULT 0 NOT NULL,
	`chatroom_noble_score` integer DEFAULT 0 NOT NULL,
	`liveroom_noble_score` integer DEFAULT 0 NOT NULL,
	`real_authentication` integer DEFAULT 0 NOT NULL,
	`young_type` integer DEFAULT 0 NOT NULL,
	`recommend_first_login` integer DEFAULT 0 NOT NULL,
	`sets` text DEFAULT '{}' NOT NULL,
	`created_at` integer NOT NULL,
	`closed_at` integer DEFAULT 0 NOT NULL
);
--> statement-breakpoint
CREATE UNIQUE INDEX `users_waste_id_unique` ON `users` (`waste_id`);--> statement-breakpoint
CREATE UNIQUE INDEX `users_openid_unique` ON `users` (`openid`);--> statement-breakpoint
CREATE UNIQUE INDEX `users_username_unique` ON `users` (`username`);--> statement-breakpoint
CREATE UNIQUE INDEX `users_mobile_unique` ON `users` (`mobile`);--> statement-breakpoint
CREATE TABLE `visits` (
	`user_id` integer NOT NULL,
	`visitor_id` integer NOT NULL,
	`visited_at` integer NOT NULL,
	PRIMARY KEY(`user_id`, `visitor_id`),
	FOREIGN KEY (`user_id`) REFERENCES `users`(`id`) ON UPDATE no action ON DELETE cascade,
	FOREIGN KEY (`visitor_id`) REFERENCES `users`(`id`) ON UPDATE no action ON DELETE cascade
);
