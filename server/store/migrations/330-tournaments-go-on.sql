-- A tournament outlives its creator's account: its drivers go on to the end, and its id, which names the prizes, is never
-- given to another.
ALTER TABLE tournaments RENAME TO old_tournaments;
ALTER TABLE tournament_entries RENAME TO old_tournament_entries;

CREATE TABLE tournaments (
  id INTEGER PRIMARY KEY,
  account_id INTEGER REFERENCES accounts (id) ON DELETE SET NULL,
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
  cuts JSON NOT NULL DEFAULT '[]',
  phases_done INTEGER NOT NULL DEFAULT 0,
  drivers INTEGER NOT NULL DEFAULT 0,
  ended_at INTEGER
);
CREATE TABLE tournament_entries (
  tournament_id INTEGER NOT NULL REFERENCES tournaments (id) ON DELETE CASCADE,
  account_id INTEGER NOT NULL REFERENCES accounts (id) ON DELETE CASCADE,
  dev TEXT NOT NULL,
  at INTEGER NOT NULL,
  out_phase INTEGER,
  place INTEGER,
  PRIMARY KEY (tournament_id, account_id)
) WITHOUT ROWID;
INSERT INTO tournaments SELECT * FROM old_tournaments;
INSERT INTO tournament_entries SELECT * FROM old_tournament_entries;
DROP TABLE old_tournament_entries;
DROP TABLE old_tournaments;

CREATE INDEX tournaments_by_account ON tournaments (account_id);
CREATE INDEX tournaments_by_state ON tournaments (state);
CREATE INDEX tournament_entries_by_account ON tournament_entries (account_id);
CREATE UNIQUE INDEX tournament_entries_by_device ON tournament_entries (tournament_id, dev) WHERE dev <> '';
