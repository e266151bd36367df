-- The career. The wanted level with the runs towards the next one, and the gold for repeated wins of a day.
CREATE TABLE careers (
  account_id INTEGER PRIMARY KEY REFERENCES accounts (id) ON DELETE CASCADE,
  wanted INTEGER NOT NULL,
  runs INTEGER NOT NULL,
  repeat_day TEXT NOT NULL,
  repeat_gold INTEGER NOT NULL
);

-- The best stars of each phase, 0 while it was only tried. Losses are those in a row, and `triples` the wins with
-- three stars; both make its rivals weaker or stronger.
CREATE TABLE career_phases (
  account_id INTEGER NOT NULL REFERENCES accounts (id) ON DELETE CASCADE,
  phase TEXT NOT NULL,
  stars INTEGER NOT NULL,
  losses INTEGER NOT NULL,
  triples INTEGER NOT NULL,
  PRIMARY KEY (account_id, phase)
) WITHOUT ROWID;

CREATE TABLE career_parts (
  id INTEGER PRIMARY KEY AUTOINCREMENT,
  account_id INTEGER NOT NULL REFERENCES accounts (id) ON DELETE CASCADE,
  type TEXT NOT NULL,
  uses_left INTEGER NOT NULL,
  equipped BOOLEAN NOT NULL
);
CREATE INDEX career_parts_by_account ON career_parts (account_id);

-- `parts` lists the ids of those in the car. The verdict is written once, and told again to whoever asks again.
CREATE TABLE career_attempts (
  id TEXT PRIMARY KEY,
  account_id INTEGER NOT NULL REFERENCES accounts (id) ON DELETE CASCADE,
  phase TEXT NOT NULL,
  wanted INTEGER NOT NULL,
  car TEXT NOT NULL,
  car_level INTEGER NOT NULL,
  adapt REAL NOT NULL,
  parts JSON NOT NULL,
  prepared_at INTEGER NOT NULL,
  started_at INTEGER,
  verdict JSON
);
CREATE INDEX career_attempts_by_account ON career_attempts (account_id, prepared_at);
