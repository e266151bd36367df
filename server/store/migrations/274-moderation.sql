-- Who may not write or talk: one running silence of each kind ("chat", "radio", "voz") a player. One without an end lasts
-- until it is lifted.
CREATE TABLE silences (
  account_id INTEGER NOT NULL REFERENCES accounts (id) ON DELETE CASCADE,
  kind TEXT NOT NULL,
  until INTEGER,
  at INTEGER NOT NULL,
  by_id INTEGER REFERENCES accounts (id) ON DELETE SET NULL,
  reason TEXT NOT NULL,
  PRIMARY KEY (account_id, kind)
) WITHOUT ROWID;
CREATE INDEX silences_by_giver ON silences (by_id);
