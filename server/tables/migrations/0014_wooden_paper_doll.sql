CREATE INDEX `devices_user` ON `devices` (`user_id`);--> statement-breakpoint
CREATE INDEX `pushes_expires` ON `pushes` (`expires_at`);