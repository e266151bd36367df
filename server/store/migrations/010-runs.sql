-- Runs, their scores, and what is recorded of them. A run is dated by its ticket, whenever its result arrives.

-- A ticket is signed, not stored: it gets its row when it is first presented.
CREATE TABLE run_tickets (
  id TEXT PRIMARY KEY,
  account_id INTEGER REFERENCES accounts (id) ON DELETE CASCADE,
  -- Of a guest's ticket.
  dev TEXT,
  issued_at INTEGER NOT NULL,
  ends_at INTEGER NOT NULL,
  revives INTEGER NOT NULL DEFAULT 0,
  reported BOOLEAN NOT NULL DEFAULT 0,
  scored BOOLEAN NOT NULL DEFAULT 0
) WITHOUT ROWID;
CREATE INDEX run_tickets_by_account ON run_tickets (account_id, ends_at);
CREATE INDEX run_tickets_by_device ON run_tickets (dev, ends_at) WHERE dev IS NOT NULL;

CREATE TABLE runs (
  id INTEGER PRIMARY KEY,
  account_id INTEGER NOT NULL REFERENCES accounts (id) ON DELETE CASCADE,
  started_at INTEGER NOT NULL,
  mode TEXT NOT NULL,
  model TEXT NOT NULL,
  distance INTEGER NOT NULL,
  seconds REAL NOT NULL,
  near_misses INTEGER NOT NULL,
  escapes INTEGER NOT NULL,
  boost_time INTEGER NOT NULL,
  best_combo INTEGER NOT NULL,
  gold INTEGER NOT NULL
);
CREATE INDEX runs_by_account ON runs (account_id, started_at);

CREATE TABLE run_totals (
  account_id INTEGER PRIMARY KEY REFERENCES accounts (id) ON DELETE CASCADE,
  races INTEGER NOT NULL,
  odo INTEGER NOT NULL,
  near_misses INTEGER NOT NULL,
  escapes INTEGER NOT NULL,
  boost_time INTEGER NOT NULL
);

CREATE TABLE guest_gold (
  dev TEXT PRIMARY KEY,
  waiting INTEGER NOT NULL,
  -- What the device has earned on the last day it ran.
  day TEXT NOT NULL,
  day_gold INTEGER NOT NULL
) WITHOUT ROWID;

CREATE TABLE guest_claims (
  account_id INTEGER NOT NULL REFERENCES accounts (id) ON DELETE CASCADE,
  day TEXT NOT NULL,
  gold INTEGER NOT NULL,
  PRIMARY KEY (account_id, day)
) WITHOUT ROWID;

-- The period is a day ("2026-10-31"), a month ("2026-10"), a season ("s1") or "all".
CREATE TABLE scores (
  account_id INTEGER NOT NULL REFERENCES accounts (id) ON DELETE CASCADE,
  period TEXT NOT NULL,
  board TEXT NOT NULL,
  value INTEGER NOT NULL,
  seconds REAL NOT NULL,
  car TEXT NOT NULL,
  at INTEGER NOT NULL,
  -- Where it stood when its season ended; 0 outside the board.
  place INTEGER NOT NULL DEFAULT 0,
  PRIMARY KEY (account_id, period, board)
) WITHOUT ROWID;
CREATE INDEX scores_by_place ON scores (board, period, value DESC, at);

-- The periods in which anybody scored, which are those that have prizes to give.
CREATE TABLE score_periods (
  period TEXT PRIMARY KEY,
  kind TEXT NOT NULL,
  ends_at INTEGER NOT NULL
) WITHOUT ROWID;

CREATE TABLE driving_samples (
  id INTEGER PRIMARY KEY,
  account_id INTEGER NOT NULL REFERENCES accounts (id) ON DELETE CASCADE,
  kind TEXT NOT NULL,
  -- The client's id of a skill profile, or the day of a trace.
  label TEXT NOT NULL,
  record JSON NOT NULL
);
CREATE INDEX driving_samples_by_account ON driving_samples (account_id, kind);
