-- A day stays until all that it has earned is paid, and so do the missions of a season.
ALTER TABLE progress_days RENAME TO latest_days;
CREATE TABLE progress_days (
  account_id INTEGER NOT NULL REFERENCES accounts (id) ON DELETE CASCADE,
  day TEXT NOT NULL,
  deeds JSON NOT NULL,
  run_xp INTEGER NOT NULL,
  claimed JSON NOT NULL,
  PRIMARY KEY (account_id, day)
) WITHOUT ROWID;
INSERT INTO progress_days SELECT * FROM latest_days;
DROP TABLE latest_days;
DROP INDEX pass_missions_by_season;

-- Each day's draw is kept under a name of its own.
UPDATE stored_values SET name = 'missions:' || (value ->> '$.day'), value = value -> '$.missions'
WHERE name = 'dailyMissions';
