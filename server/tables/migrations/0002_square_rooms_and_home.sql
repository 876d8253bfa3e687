CREATE TABLE `followed_topics` (
	`user_id` integer NOT NULL,
	`topic_id` integer NOT NULL,
	PRIMARY KEY(`user_id`, `topic_id`),
	FOREIGN KEY (`user_id`) REFERENCES `users`(`id`) ON UPDATE no action ON DELETE cascade,
	FOREIGN KEY (`topic_id`) REFERENCES `topics`(`id`) ON UPDATE no action ON DELETE cascade
);
--> statement-breakpoint
CREATE TABLE `comment_likes` (
	`comment_id` integer NOT NULL,
	`user_id` integer NOT NULL,
	PRIMARY KEY(`comment_id`, `user_id`),
	FOREIGN KEY (`comment_id`) REFERENCES `comments`(`id`) ON UPDATE no action ON DELETE cascade,
	FOREIGN KEY (`user_id`) REFERENCES `users`(`id`) ON UPDATE no action ON DELETE cascade
);
--> statement-breakpoint
CREATE INDEX `comment_likes_user` ON `comment_likes` (`user_id`);--> statement-breakpoint
CREATE TABLE `comments` (
	`id` integer PRIMARY KEY AUTOINCREMENT NOT NULL,
	`use_type` integer NOT NULL,
	`target_id` integer NOT NULL,
	`parent_id` integer,
	`user_id` integer NOT NULL,
	`describe` text NOT NULL,
	`images` text DEFAULT '' NOT NULL,
	`createtime` integer NOT NULL,
	FOREIGN KEY (`parent_id`) REFERENCES `comments`(`id`) ON UPDATE no action ON DELETE cascade,
	FOREIGN KEY (`user_id`) REFERENCES `users`(`id`) ON UPDATE no action ON DELETE cascade
);
--> statement-breakpoint
CREATE INDEX `comments_target` ON `comments` (`use_type`,`target_id`);--> statement-breakpoint
CREATE INDEX `comments_parent` ON `comments` (`parent_id`);--> statement-breakpoint
CREATE INDEX `comments_user` ON `comments` (`user_id`);--> statement-breakpoint
CREATE TABLE `crowd_endings` (
	`ending` text NOT NULL,
	`session_code` integer NOT NULL,
	PRIMARY KEY(`ending`, `session_code`),
	FOREIGN KEY (`session_code`) REFERENCES `crowds`(`session_code`) ON UPDATE no action ON DELETE cascade
);
--> statement-breakpoint
CREATE INDEX `crowd_endings_crowd` ON `crowd_endings` (`session_code`);--> statement-breakpoint
CREATE TABLE `crowd_labels` (
	`title` text NOT NULL,
	`session_code` integer NOT NULL,
	PRIMARY KEY(`title`, `session_code`),
	FOREIGN KEY (`session_code`) REFERENCES `crowds`(`session_code`) ON UPDATE no action ON DELETE cascade
);
--> statement-breakpoint
CREATE INDEX `crowd_labels_crowd` ON `crowd_labels` (`session_code`);--> statement-breakpoint
CREATE TABLE `order_workers` (
	`gift_record_id` integer NOT NULL,
	`user_id` integer NOT NULL,
	`number` integer NOT NULL,
	`unit_price` integer NOT NULL,
	PRIMARY KEY(`gift_record_id`, `user_id`),
	FOREIGN KEY (`gift_record_id`) REFERENCES `gift_records`(`id`) ON UPDATE no action ON DELETE cascade,
	FOREIGN KEY (`user_id`) REFERENCES `users`(`id`) ON UPDATE no action ON DELETE cascade
);
--> statement-breakpoint
CREATE INDEX `order_workers_user` ON `order_workers` (`user_id`);--> statement-breakpoint
CREATE TABLE `match_three` (
	`user_id` integer PRIMARY KEY NOT NULL,
	`score` integer DEFAULT 0 NOT NULL,
	`scored_at` integer DEFAULT 0 NOT NULL,
	`bought` integer DEFAULT 0 NOT NULL,
	FOREIGN KEY (`user_id`) REFERENCES `users`(`id`) ON UPDATE no action ON DELETE cascade
);
--> statement-breakpoint
CREATE INDEX `match_three_ranking` ON `match_three` ("score" desc,`scored_at`,`user_id`);--> statement-breakpoint
CREATE TABLE `room_invitations` (
	`room_num` integer NOT NULL,
	`obj_room_num` integer NOT NULL,
	`created_at` integer NOT NULL,
	PRIMARY KEY(`room_num`, `obj_room_num`),
	FOREIGN KEY (`room_num`) REFERENCES `rooms`(`room_num`) ON UPDATE no action ON DELETE cascade,
	FOREIGN KEY (`obj_room_num`) REFERENCES `rooms`(`room_num`) ON UPDATE no action ON DELETE cascade
);
--> statement-breakpoint
CREATE INDEX `room_invitations_object` ON `room_invitations` (`obj_room_num`);--> statement-breakpoint
CREATE TABLE `room_links` (
	`id` integer PRIMARY KEY AUTOINCREMENT NOT NULL,
	`room_num` integer NOT NULL,
	`rival_num` integer NOT NULL,
	`start_time` integer NOT NULL,
	`end_time` integer DEFAULT 0 NOT NULL,
	`alone_since` integer,
	`pk_start` integer DEFAULT 0 NOT NULL,
	`pk_time` integer DEFAULT 0 NOT NULL,
	`scoring` integer DEFAULT false NOT NULL,
	`score` integer DEFAULT 0 NOT NULL,
	`rival_score` integer DEFAULT 0 NOT NULL,
	FOREIGN KEY (`room_num`) REFERENCES `rooms`(`room_num`) ON UPDATE no action ON DELETE cascade,
	FOREIGN KEY (`rival_num`) REFERENCES `rooms`(`room_num`) ON UPDATE no action ON DELETE cascade
);
--> statement-breakpoint
CREATE INDEX `room_links_open` ON `room_links` (`end_time`);--> statement-breakpoint
CREATE INDEX `room_links_room` ON `room_links` (`room_num`);--> statement-breakpoint
CREATE INDEX `room_links_rival` ON `room_links` (`rival_num`);--> statement-breakpoint
CREATE TABLE `room_bans` (
	`room_num` integer NOT NULL,
	`user_id` integer NOT NULL,
	`kind` text NOT NULL,
	PRIMARY KEY(`room_num`, `user_id`, `kind`),
	FOREIGN KEY (`room_num`) REFERENCES `rooms`(`room_num`) ON UPDATE no action ON DELETE cascade,
	FOREIGN KEY (`user_id`) REFERENCES `users`(`id`) ON UPDATE no action ON DELETE cascade
);
--> statement-breakpoint
CREATE INDEX `room_bans_user` ON `room_bans` (`user_id`);--> statement-breakpoint
CREATE TABLE `room_categories` (
	`id` integer PRIMARY KEY AUTOINCREMENT NOT NULL,
	`title` text NOT NULL,
	`image` text NOT NULL,
	`template_id` integer NOT NULL,
	`game_id` integer,
	FOREIGN KEY (`game_id`) REFERENCES `games`(`id`) ON UPDATE no action ON DELETE no action
);
--> statement-breakpoint
CREATE TABLE `room_comments` (
	`id` integer PRIMARY KEY AUTOINCREMENT NOT NULL,
	`room_num` integer NOT NULL,
	`user_id` integer NOT NULL,
	`text` text NOT NULL,
	`images` text DEFAULT '' NOT NULL,
	`created_at` integer NOT NULL,
	FOREIGN KEY (`room_num`) REFERENCES `rooms`(`room_num`) ON UPDATE no action ON DELETE cascade,
	FOREIGN KEY (`user_id`) REFERENCES `users`(`id`) ON UPDATE no action ON DELETE cascade
);
--> statement-breakpoint
CREATE INDEX `room_comments_room` ON `room_comments` (`room_num`,`id`);--> statement-breakpoint
CREATE INDEX `room_comments_age` ON `room_comments` (`created_at`);--> statement-breakpoint
CREATE INDEX `room_comments_user` ON `room_comments` (`user_id`);--> statement-breakpoint
CREATE TABLE `room_seats` (
	`room_num` integer NOT NULL,
	`place` integer NOT NULL,
	`user_id` integer NOT NULL,
	`microphone` integer DEFAULT false NOT NULL,
	PRIMARY KEY(`room_num`, `place`),
	FOREIGN KEY (`room_num`) REFERENCES `rooms`(`room_num`) ON UPDATE no action ON DELETE cascade,
	FOREIGN KEY (`user_id`) REFERENCES `users`(`id`) ON UPDATE no action ON DELETE cascade
);
--> statement-breakpoint
CREATE INDEX `room_seats_user` ON `room_seats` (`user_id`);--> statement-breakpoint
CREATE TABLE `room_staff` (
	`room_num` integer NOT NULL,
	`user_id` integer NOT NULL,
	`group_id` integer NOT NULL,
	`unit_price` integer DEFAULT 0 NOT NULL,
	`use_wheat_money` integer DEFAULT 0 NOT NULL,
	PRIMARY KEY(`room_num`, `user_id`),
	FOREIGN KEY (`room_num`) REFERENCES `rooms`(`room_num`) ON UPDATE no action ON DELETE cascade,
	FOREIGN KEY (`user_id`) REFERENCES `users`(`id`) ON UPDATE no action ON DELETE cascade
);
--> statement-breakpoint
CREATE INDEX `room_staff_user` ON `room_staff` (`user_id`);--> statement-breakpoint
CREATE TABLE `room_stays` (
	`id` integer PRIMARY KEY AUTOINCREMENT NOT NULL,
	`room_num` integer NOT NULL,
	`user_id` integer NOT NULL,
	`start_time` integer NOT NULL,
	`end_time` integer DEFAULT 0 NOT NULL,
	FOREIGN KEY (`room_num`) REFERENCES `rooms`(`room_num`) ON UPDATE no action ON DELETE cascade,
	FOREIGN KEY (`user_id`) REFERENCES `users`(`id`) ON UPDATE no action ON DELETE cascade
);
--> statement-breakpoint
CREATE INDEX `room_stays_user` ON `room_stays` (`user_id`,`end_time`);--> statement-breakpoint
CREATE TABLE `rooms` (
	`room_num` integer PRIMARY KEY NOT NULL,
	`category_id` integer NOT NULL,
	`title` text NOT NULL,
	`describe` text DEFAULT '' NOT NULL,
	`pic` text NOT NULL,
	`wheat_num` integer DEFAULT 8 NOT NULL,
	`use_wheat_money` integer NOT NULL,
	`room_bj` text DEFAULT '[]' NOT NULL,
	`link_settings` text DEFAULT '{"gender_preference":0,"age_preference":0,"area_preference":0,"no_accept_stranger_invit":0,"no_accept_audience_invit":0,"no_accept_friend_invit":0,"pk_time":2}' NOT NULL,
	`visited_at` integer DEFAULT 0 NOT NULL,
	FOREIGN KEY (`category_id`) REFERENCES `room_categories`(`id`) ON UPDATE no action ON DELETE no action
);
--> statement-breakpoint
CREATE INDEX `rooms_category` ON `rooms` (`category_id`,`visited_at`);--> statement-breakpoint
CREATE INDEX `rooms_visited` ON `rooms` (`visited_at`);--> statement-breakpoint
CREATE TABLE `voice_records` (
	`id` integer PRIMARY KEY AUTOINCREMENT NOT NULL,
	`room_num` integer NOT NULL,
	`user_id` integer NOT NULL,
	`wheat_num` integer NOT NULL,
	`start_time` integer NOT NULL,
	`end_time` integer DEFAULT 0 NOT NULL,
	FOREIGN KEY (`room_num`) REFERENCES `rooms`(`room_num`) ON UPDATE no action ON DELETE cascade,
	FOREIGN KEY (`user_id`) REFERENCES `users`(`id`) ON UPDATE no action ON DELETE cascade
);
--> statement-breakpoint
CREATE INDEX `voice_records_open` ON `voice_records` (`end_time`);--> statement-breakpoint
CREATE INDEX `voice_records_user` ON `voice_records` (`user_id`);--> statement-breakpoint
CREATE TABLE `song_orders` (
	`id` integer PRIMARY KEY AUTOINCREMENT NOT NULL,
	`room_num` integer NOT NULL,
	`user_id` integer NOT NULL,
	`number` integer NOT NULL,
	`created_at` integer NOT NULL,
	FOREIGN KEY (`room_num`) REFERENCES `rooms`(`room_num`) ON UPDATE no action ON DELETE cascade,
	FOREIGN KEY (`user_id`) REFERENCES `users`(`id`) ON UPDATE no action ON DELETE cascade
);
--> statement-breakpoint
CREATE INDEX `song_orders_room` ON `song_orders` (`room_num`,`created_at`);--> statement-breakpoint
CREATE INDEX `song_orders_user` ON `song_orders` (`user_id`);--> statement-breakpoint
CREATE TABLE `songs` (
	`id` integer PRIMARY KEY AUTOINCREMENT NOT NULL,
	`category` text NOT NULL,
	`title` text NOT NULL,
	`nickname` text NOT NULL,
	`skill_price` integer NOT NULL,
	`skill_number` integer DEFAULT 1 NOT NULL,
	`skill_unit` text DEFAULT '首' NOT NULL
);
--> statement-breakpoint
CREATE TABLE `keywords_of_videos` (
	`video_id` integer NOT NULL,
	`keyword_id` integer NOT NULL,
	`position` integer NOT NULL,
	PRIMARY KEY(`video_id`, `keyword_id`),
	FOREIGN KEY (`video_id`) REFERENCES `videos`(`id`) ON UPDATE no action ON DELETE cascade,
	FOREIGN KEY (`keyword_id`) REFERENCES `video_keywords`(`id`) ON UPDATE no action ON DELETE cascade
);
--> statement-breakpoint
CREATE TABLE `video_keywords` (
	`id` integer PRIMARY KEY AUTOINCREMENT NOT NULL,
	`name` text NOT NULL,
	`added_at` integer DEFAULT 0 NOT NULL
);
--> statement-breakpoint
CREATE UNIQUE INDEX `video_keywords_name_unique` ON `video_keywords` (`name`);--> statement-breakpoint
CREATE INDEX `video_keywords_added_at` ON `video_keywords` (`added_at`);--> statement-breakpoint
CREATE TABLE `video_series` (
	`id` integer PRIMARY KEY AUTOINCREMENT NOT NULL,
	`name` text NOT NULL,
	`added_at` integer DEFAULT 0 NOT NULL
);
--> statement-breakpoint
CREATE UNIQUE INDEX `video_series_name_unique` ON `video_series` (`name`);--> statement-breakpoint
CREATE INDEX `video_series_added_at` ON `video_series` (`added_at`);--> statement-breakpoint
CREATE TABLE `videos` (
	`id` integer PRIMARY KEY AUTOINCREMENT NOT NULL,
	`user_id` integer NOT NULL,
	`title` text DEFAULT '' NOT NULL,
	`describe` text DEFAULT '' NOT NULL,
	`video_url` text NOT NULL,
	`cover_url` text DEFAULT '' NOT NULL,
	`video_image_url` text NOT NULL,
	`video_width` integer DEFAULT 0 NOT NULL,
	`video_height` integer DEFAULT 0 NOT NULL,
	`video_series_id` integer,
	`sort_num` integer DEFAULT 0 NOT NULL,
	`share_number` integer DEFAULT 0 NOT NULL,
	`approved` integer DEFAULT false NOT NULL,
	`createtime` integer NOT NULL,
	FOREIGN KEY (`user_id`) REFERENCES `users`(`id`) ON UPDATE no action ON DELETE cascade,
	FOREIGN KEY (`video_series_id`) REFERENCES `video_series`(`id`) ON UPDATE no action ON DELETE no action
);
--> statement-breakpoint
CREATE INDEX `videos_user` ON `videos` (`user_id`,`approved`);--> statement-breakpoint
CREATE INDEX `videos_series` ON `videos` (`video_series_id`);--> statement-breakpoint
CREATE INDEX `videos_approved` ON `videos` (`approved`);--> statement-breakpoint
ALTER TABLE `topics` ADD `user_id` integer REFERENCES users(id);--> statement-breakpoint
ALTER TABLE `topics` ADD `click_number` integer DEFAULT 0 NOT NULL;--> statement-breakpoint
CREATE INDEX `topics_user` ON `topics` (`user_id`);--> statement-breakpoint
CREATE INDEX `topics_click_number` ON `topics` (`click_number`);--> statement-breakpoint
ALTER TABLE `crowds` ADD `newest` integer DEFAULT 0 NOT NULL;--> statement-breakpoint
ALTER TABLE `crowds` ADD `written` integer DEFAULT 0 NOT NULL;--> statement-breakpoint
CREATE INDEX `crowds_area` ON `crowds` (`area_code`);--> statement-breakpoint
CREATE INDEX `crowds_newest` ON `crowds` (`newest`);--> statement-breakpoint
CREATE INDEX `crowds_written` ON `crowds` (`written`);--> statement-breakpoint
ALTER TABLE `gift_records` ADD `event` integer DEFAULT 0 NOT NULL;--> statement-breakpoint
CREATE INDEX `article_topics_topic` ON `article_topics` (`topic_id`,`article_id`);--> statement-breakpoint
CREATE INDEX `articles_city` ON `articles` (`city`);--> statement-breakpoint
CREATE INDEX `game_cards_category` ON `game_cards` (`category_id`,`id`);--> statement-breakpoint
CREATE INDEX `mentors_state` ON `mentors` (`state`,`card_id`);