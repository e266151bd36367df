-- Tournaments, and the weekly meet.

CREATE TABLE tournaments (
  id INTEGER PRIMARY KEY,
  -- Whoever made it.
  account_id INTEGER NOT NULL REFERENCES accounts (id) ON DELETE CASCADE,
  created_at INTEGER NOT NULL,
  title TEXT NOT NULL,
  at INTEGER NOT NULL,
  open_at INTEGER NOT NULL,
  max INTEGER NOT NULL,
  pub BOOLEAN NOT NULL,
  password_hash TEXT,
  cfg JSON NOT NULL,
  car TEXT NOT NULL,
  state TEXT NOT NULL DEFAULT 'agendado',
  -- The sizes of the field after each phase, fixed at the start; and how many phases are over.
  cuts JSON NOT NULL DEFAULT '[]',
  phases_done INTEGER NOT NULL DEFAULT 0,
  -- How many really drove in the first phase.
  drivers INTEGER NOT NULL DEFAULT 0,
  ended_at INTEGER
);
CREATE INDEX tournaments_by_account ON tournaments (account_id);
CREATE INDEX tournaments_by_state ON tournaments (state);

CREATE TABLE tournament_entries (
  tournament_id INTEGER NOT NULL REFERENCES tournaments (id) ON DELETE CASCADE,
  account_id INTEGER NOT NULL REFERENCES accounts (id) ON DELETE CASCADE,
  dev TEXT NOT NULL,
  at INTEGER NOT NULL,
  -- The phase in which the driver fell, or the last one; empty while still in. And the place in the latest phase.
  out_phase INTEGER,
  place INTEGER,
  PRIMARY KEY (tournament_id, account_id)
) WITHOUT ROWID;
CREATE INDEX tournament_entries_by_account ON tournament_entries (account_id);
CREATE UNIQUE INDEX tournament_entries_by_device ON tournament_entries (tournament_id, dev) WHERE dev <> '';

CREATE TABLE tournament_presets (
  account_id INTEGER NOT NULL REFERENCES accounts (id) ON DELETE CASCADE,
  name TEXT NOT NULL,
  preset JSON NOT NULL,
  PRIMARY KEY (account_id, name)
) WITHOUT ROWID;

-- The best of each player at each trial of a meet: seconds, or the points of a drift.
CREATE TABLE meet_bests (
  day TEXT NOT NULL,
  trial TEXT NOT NULL,
  account_id INTEGER NOT NULL REFERENCES accounts (id) ON DELETE CASCADE,
  value REAL NOT NULL,
  at INTEGER NOT NULL,
  PRIMARY KEY (day, trial, account_id)
) WITHOUT ROWID;
CREATE INDEX meet_bests_by_account ON meet_bests (account_id);

-- Who drove at which meet. It stays when a time is given up.
CREATE TABLE meet_visits (
  account_id INTEGER NOT NULL REFERENCES accounts (id) ON DELETE CASCADE,
  day TEXT NOT NULL,
  PRIMARY KEY (account_id, day)
) WITHOUT ROWID;

-- The largest drift of a meet. Its tag lasts a week.
CREATE TABLE drift_kings (
  day TEXT PRIMARY KEY,
  account_id INTEGER NOT NULL REFERENCES accounts (id) ON DELETE CASCADE
) WITHOUT ROWID;
CREATE INDEX drift_kings_by_account ON drift_kings (account_id);
