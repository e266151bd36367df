-- A player's counted wins of their latest day, with the accounts that each was won against.
CREATE TABLE online_wins (
  account_id INTEGER NOT NULL REFERENCES accounts (id) ON DELETE CASCADE,
  day TEXT NOT NULL,
  rivals JSON NOT NULL
);
CREATE INDEX online_wins_by_account ON online_wins (account_id, day);

-- Reports of players and of their chat lines. A guest, on either side, has no account.
CREATE TABLE player_reports (
  account_id INTEGER REFERENCES accounts (id) ON DELETE CASCADE,
  target_id INTEGER REFERENCES accounts (id) ON DELETE CASCADE,
  target TEXT NOT NULL,
  reason TEXT NOT NULL,
  line TEXT NOT NULL,
  at INTEGER NOT NULL
);
CREATE INDEX player_reports_by_account ON player_reports (account_id);
CREATE INDEX player_reports_by_target ON player_reports (target_id);
