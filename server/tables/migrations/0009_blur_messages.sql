-- Messages told everybody exactly where their authors were. Nothing tells such a place from one that was chosen, so all
-- are blurred, as `server/rules/people/positions.ts` does it. There is no "floor" in every build of SQLite: 120000
-- squares further on, all numbers are positive, and a cast does the same.
UPDATE `map_messages` SET
  `longitude` = round(0.0015 * (
    CAST(`longitude` / 0.0015 + 120000 AS integer) - 120000
    + `user_id` * 0.7548776662 - CAST(`user_id` * 0.7548776662 AS integer)
  ), 6),
  `latitude` = round(0.0015 * (
    CAST(`latitude` / 0.0015 + 120000 AS integer) - 120000
    + `user_id` * 0.569840291 - CAST(`user_id` * 0.569840291 AS integer)
  ), 6);--> statement-breakpoint
UPDATE `map_messages` SET `cell` = (
  WITH RECURSIVE `cells`(`x`, `y`, `level`, `name`) AS (
    SELECT
      min(131071, max(0, CAST((`longitude` + 180) / 360 * 131072 AS integer))),
      min(131071, max(0, CAST((`latitude` + 90) / 180 * 131072 AS integer))),
      17, ''
    UNION ALL
    SELECT `x` / 2, `y` / 2, `level` - 1, (`x` % 2 + 2 * (`y` % 2)) || `name` FROM `cells` WHERE `level` > 0
  )
  SELECT `name` FROM `cells` WHERE `level` = 0
);
