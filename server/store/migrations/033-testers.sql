-- Who asked to join the store's closed test. A guest's row has no account.
CREATE TABLE testers (
  email TEXT PRIMARY KEY,
  plt TEXT NOT NULL,
  account_id INTEGER REFERENCES accounts (id) ON DELETE CASCADE,
  at INTEGER NOT NULL,
  told_open BOOLEAN NOT NULL DEFAULT 0
);
CREATE INDEX testers_by_account ON testers (account_id);
