-- Small tasks were paid from a purse of their own, which was filled with star coins. What is left there returns as such.
CREATE TEMP TABLE `returned` AS
SELECT `user_id`, `after` AS `cents`,
  CAST(strftime('%s', 'now') AS integer)
    + ifnull((SELECT `value` FROM `facts` WHERE `name` = 'clock_ahead'), 0) AS `now`
FROM `ledger`
WHERE `after` > 0 AND `id` IN (SELECT max(`id`) FROM `ledger` WHERE `currency` = 'reward_tasks' GROUP BY `user_id`);--> statement-breakpoint
INSERT INTO `ledger` (`user_id`, `currency`, `before`, `after`, `reason`, `memo`, `created_at`)
SELECT `user_id`, 'reward_tasks', `cents`, 0, 'reward_task', '任务账户余额转为星币', `now` FROM `returned`;--> statement-breakpoint
INSERT INTO `ledger` (`user_id`, `currency`, `before`, `after`, `reason`, `memo`, `created_at`)
SELECT `user_id`, 'account_money', `balance`, `balance` + `cents`, 'reward_task', '任务账户余额转为星币', `now`
FROM (
  SELECT *, ifnull((
    SELECT `after` FROM `ledger`
    WHERE `user_id` = `returned`.`user_id` AND `currency` = 'account_money'
    ORDER BY `id` DESC LIMIT 1
  ), 0) AS `balance` FROM `returned`
);--> statement-breakpoint
DROP TABLE `returned`;--> statement-breakpoint
UPDATE `holds` SET `currency` = 'account_money' WHERE `currency` = 'reward_tasks';--> statement-breakpoint
UPDATE `recharges` SET `goods` = 'coins' WHERE `goods` = 'task_money';--> statement-breakpoint
-- Places that nobody can earn any more, since their takers are gone or were refused three times, are free again.
UPDATE `task_orders` SET `state` = -1, `apply_number` = 0
WHERE `state` <> 2 AND `user_id` IN (SELECT `id` FROM `users` WHERE `closed_at` > 0)
  AND `task_id` IN (SELECT `id` FROM `tasks` WHERE `state` = 1);--> statement-breakpoint
UPDATE `tasks` SET `task_number` = `task_number` + (
  SELECT count(*) FROM `task_orders` WHERE `task_id` = `tasks`.`id` AND `state` = -1 AND `apply_number` = 0
) WHERE `state` = 1;--> statement-breakpoint
-- From now on the server knows when it was last there. Until now only its look at mentor orders told so.
INSERT OR IGNORE INTO `facts` (`name`, `value`)
SELECT 'kept_up_at', `value` - ifnull((SELECT `value` FROM `facts` WHERE `name` = 'clock_ahead'), 0)
FROM `facts` WHERE `name` = 'mentor_orders_seen_at';
