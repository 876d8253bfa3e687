CREATE TABLE `announcements` (
	`code` text NOT NULL,
	`event_id` text NOT NULL,
	PRIMARY KEY(`code`, `event_id`)
);
