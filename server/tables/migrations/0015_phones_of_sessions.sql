ALTER TABLE `devices` ADD `session` text REFERENCES sessions(token_hash) ON DELETE cascade;--> statement-breakpoint
CREATE INDEX `devices_session` ON `devices` (`session`);--> statement-breakpoint
ALTER TABLE `notices` ADD `by_id` integer REFERENCES users(id);--> statement-breakpoint
DELETE FROM `follows` WHERE EXISTS (
	SELECT 1 FROM `blocks` WHERE (`user_id`, `blocked_id`) IN (
		VALUES (`follows`.`user_id`, `follows`.`followed_id`), (`follows`.`followed_id`, `follows`.`user_id`)
	)
);--> statement-breakpoint
UPDATE `notices` SET
	`by_id` = CAST(substr(`event`, instr(`event`, ':') + 1) AS INTEGER),
	`memo` = CASE substr(`event`, 1, instr(`event`, ':') - 1)
		WHEN 'follow' THEN '关注了你'
		WHEN 'like' THEN '赞了你的说说'
		WHEN 'like-map' THEN '赞了你的地图信息'
		WHEN 'like-video' THEN '赞了你的视频'
	END
WHERE substr(`event`, 1, instr(`event`, ':') - 1) IN ('follow', 'like', 'like-map', 'like-video');
