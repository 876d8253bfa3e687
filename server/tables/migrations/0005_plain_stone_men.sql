CREATE TABLE `blocks` (
	`user_id` integer NOT NULL,
	`blocked_id` integer NOT NULL,
	`created_at` integer NOT NULL,
	PRIMARY KEY(`user_id`, `blocked_id`),
	FOREIGN KEY (`user_id`) REFERENCES `users`(`id`) ON UPDATE no action ON DELETE cascade,
	FOREIGN KEY (`blocked_id`) REFERENCES `users`(`id`) ON UPDATE no action ON DELETE cascade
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
CREATE UNIQUE INDEX `letters_draft` ON `letters` (`initiate_id`,`draft_id`);