-- Who may get into the player's car on a free-roam road.
ALTER TABLE accounts ADD COLUMN ride_mode TEXT NOT NULL DEFAULT 'friends';
