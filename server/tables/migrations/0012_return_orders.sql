ALTER TABLE `gift_records` ADD `returned` integer DEFAULT 0 NOT NULL;--> statement-breakpoint
-- Orders that wait for their dispatch were paid to the service. Their money is held from now on, so that it returns, too.
-- In rooms of anchors (0) and for wishes (5) nobody has a seat, and an order is a present.
INSERT OR IGNORE INTO `holds` (`reason`, `subject`, `user_id`, `currency`, `left`, `created_at`)
SELECT 'gift', CAST(`id` AS text), `giver_id`, 'account_money', `total`,
  CAST(strftime('%s', 'now') AS integer)
    + ifnull((SELECT `value` FROM `facts` WHERE `name` = 'clock_ahead'), 0)
FROM `gift_records`
WHERE `scene` = 8 AND `event` = 1 AND `total` > 0
  AND NOT EXISTS (SELECT 1 FROM `order_workers` WHERE `gift_record_id` = `gift_records`.`id`)
  AND `scene_id` IN (
    SELECT CAST(`room_num` AS text) FROM `rooms`
    JOIN `room_categories` ON `room_categories`.`id` = `category_id`
    WHERE `template_id` NOT IN (0, 5)
  );
