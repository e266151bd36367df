-- Null for an account from before the basic parts were items. Only such an account has a list that it kept.
ALTER TABLE accounts ADD COLUMN basic_trial_ends_at INTEGER;
ALTER TABLE accounts ADD COLUMN basic_kept JSON;

-- An id never comes back, so that a device with an old list cannot overwrite another look.
CREATE TABLE saved_looks (
  id INTEGER PRIMARY KEY AUTOINCREMENT,
  account_id INTEGER NOT NULL REFERENCES accounts (id) ON DELETE CASCADE,
  name TEXT NOT NULL,
  look JSON NOT NULL,
  at INTEGER NOT NULL
);
CREATE INDEX saved_looks_by_account ON saved_looks (account_id);
