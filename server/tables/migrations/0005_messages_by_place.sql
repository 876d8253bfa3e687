ALTER TABLE `map_messages` ADD `cell` text DEFAULT '' NOT NULL;--> statement-breakpoint
CREATE INDEX `map_messages_cell` ON `map_messages` (`cell`,`createtime`);--> statement-breakpoint
-- Others got to know exactly where somebody had been.
UPDATE `positions` SET `longitude` = round(`longitude`, 3), `latitude` = round(`latitude`, 3);