-- Orders that were under way when their task was settled can't be completed any more, and say so from now on.
UPDATE `task_orders` SET `state` = -1, `apply_number` = 0, `reasons` = '任务已结算'
WHERE `state` = 0 AND `task_id` IN (SELECT `id` FROM `tasks` WHERE `state` > 1);
