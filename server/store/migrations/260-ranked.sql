-- The ranked duel. A player's points of a season; the rating of the next one starts from them.
CREATE TABLE ranked_players (
  account_id INTEGER NOT NULL REFERENCES accounts (id) ON DELETE CASCADE,
  season INTEGER NOT NULL,
  pr INTEGER NOT NULL,
  peak TEXT NOT NULL,
  shields INTEGER NOT NULL DEFAULT 0,
  games INTEGER NOT NULL DEFAULT 0,
  wins INTEGER NOT NULL DEFAULT 0,
  streak INTEGER NOT NULL DEFAULT 0,
  -- No queue until then; and never in this season, by decision of staff.
  cooldown INTEGER NOT NULL DEFAULT 0,
  ban BOOLEAN NOT NULL DEFAULT 0,
  -- When the points were reached: of two equals, the earlier one is ahead.
  at INTEGER NOT NULL,
  PRIMARY KEY (account_id, season)
);
CREATE INDEX ranked_players_by_place ON ranked_players (season, pr DESC, at);

-- Only duels that were decided. The verdict says how.
CREATE TABLE ranked_matches (
  id TEXT PRIMARY KEY,
  season INTEGER NOT NULL,
  size INTEGER NOT NULL,
  at INTEGER NOT NULL,
  verdict JSON
);

-- How a player drove in one and what they were told of it, with the ticket by which a game that was cut off asks.
CREATE TABLE ranked_results (
  match_id TEXT NOT NULL REFERENCES ranked_matches (id) ON DELETE CASCADE,
  account_id INTEGER NOT NULL REFERENCES accounts (id) ON DELETE CASCADE,
  ticket_hash TEXT NOT NULL,
  team INTEGER NOT NULL,
  place INTEGER NOT NULL,
  run JSON NOT NULL,
  outcome JSON NOT NULL,
  flags JSON NOT NULL,
  PRIMARY KEY (match_id, account_id)
);
CREATE INDEX ranked_results_by_account ON ranked_results (account_id);

-- What games report of lost connections. Only staff reads it.
CREATE TABLE ranked_drops (
  account_id INTEGER NOT NULL REFERENCES accounts (id) ON DELETE CASCADE,
  match_id TEXT NOT NULL,
  at INTEGER NOT NULL,
  report JSON NOT NULL,
  PRIMARY KEY (account_id, match_id)
);
CREATE INDEX ranked_drops_by_time ON ranked_drops (at);

-- Who wants the mode to open.
CREATE TABLE ranked_pledges (
  account_id INTEGER PRIMARY KEY REFERENCES accounts (id) ON DELETE CASCADE,
  at INTEGER NOT NULL
);
