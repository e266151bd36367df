-- Where the reporter met the player.
ALTER TABLE player_reports ADD COLUMN place TEXT NOT NULL DEFAULT '';
