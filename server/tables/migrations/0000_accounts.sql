CREATE TABLE `captchas` (
	`mobile` text NOT NULL,
	`event` text NOT NULL,
	`code` text NOT NULL,
	`tries_left` integer NOT NULL,
	`expires_at` integer NOT NULL,
	PRIMARY KEY(`mobile`, `event`)
);
--> statement-breakpoint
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
CREATE TABLE `facts` (
	`name` text PRIMARY KEY NOT NULL,
	`value` text NOT NULL
);
--> statement-breakpoint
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
	`real_authentication` integer DEFAULT 0 NOT NULL,
	`young_type` integer DEFAULT 0 NOT NULL,
	`recommend_first_login` integer DEFAULT 0 NOT NULL,
	`sets` text DEFAULT '{}' NOT NULL,
	`created_at` integer NOT NULL
);
--> statement-breakpoint
CREATE UNIQUE INDEX `users_waste_id_unique` ON `users` (`waste_id`);--> statement-breakpoint
CREATE UNIQUE INDEX `users_openid_unique` ON `users` (`openid`);--> statement-breakpoint
CREATE UNIQUE INDEX `users_username_unique` ON `users` (`username`);--> statement-breakpoint
CREATE UNIQUE INDEX `users_mobile_unique` ON `users` (`mobile`);