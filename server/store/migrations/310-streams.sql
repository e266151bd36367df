-- Players who stream: whether they see the mode, and what has unlocked it.
CREATE TABLE streamers (
  account_id INTEGER PRIMARY KEY REFERENCES accounts (id) ON DELETE CASCADE,
  card BOOLEAN NOT NULL DEFAULT 0,
  by_team BOOLEAN NOT NULL DEFAULT 0,
  -- Who they are where they stream, as the last follower check has found.
  channel TEXT UNIQUE,
  followers INTEGER,
  -- Of a check that is under way.
  state_hash TEXT,
  state_until INTEGER
);

CREATE TABLE stream_sessions (
  account_id INTEGER PRIMARY KEY REFERENCES accounts (id) ON DELETE CASCADE,
  sid TEXT NOT NULL UNIQUE,
  code_hash TEXT UNIQUE,
  code_until INTEGER,
  bridge_hash TEXT,
  used_at INTEGER NOT NULL,
  -- What the live has brought so far, so that a restart counts nothing twice.
  tally JSON
);
