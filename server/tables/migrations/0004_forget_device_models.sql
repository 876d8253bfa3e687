ALTER TABLE `devices` DROP COLUMN `device_id`;--> statement-breakpoint
ALTER TABLE `devices` DROP COLUMN `device_brand`;--> statement-breakpoint
ALTER TABLE `devices` DROP COLUMN `oaid`;--> statement-breakpoint
ALTER TABLE `devices` DROP COLUMN `device_model`;--> statement-breakpoint
ALTER TABLE `devices` DROP COLUMN `rom_name`;