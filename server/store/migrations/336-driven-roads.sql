-- How far a free-roam road has been driven, for the players who come back from it after a restart, or from their sleep.
CREATE TABLE driven_roads (seed INTEGER PRIMARY KEY, metres REAL NOT NULL, at INTEGER NOT NULL);
