-- For whom a closing has failed, until it can be done: by what it is called, its period, and when it was last tried.
CREATE TABLE passed_over (
  account_id INTEGER NOT NULL REFERENCES accounts (id) ON DELETE CASCADE,
  what TEXT NOT NULL,
  period TEXT NOT NULL,
  at INTEGER NOT NULL,
  PRIMARY KEY (account_id, what, period)
);
CREATE INDEX passed_over_by_time ON passed_over (what, period, at);
