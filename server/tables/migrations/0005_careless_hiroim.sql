ALTER TABLE `map_messages` ADD `cell` text DEFAULT '' NOT NULL;--> statement-breakpoint
CREATE INDEX `map_messages_cell` ON `map_messages` (`cell`,`createtime`);