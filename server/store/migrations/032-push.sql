-- One row a browser. It belongs to whoever signed in there last.
CREATE TABLE push_subscriptions (
  endpoint TEXT PRIMARY KEY,
  account_id INTEGER NOT NULL REFERENCES accounts (id) ON DELETE CASCADE,
  keys JSON NOT NULL,
  lang TEXT NOT NULL,
  at INTEGER NOT NULL
);
CREATE INDEX push_subscriptions_by_account ON push_subscriptions (account_id);

-- What an account wants to be told, and its bonus for turning push on.
CREATE TABLE notice_wishes (
  account_id INTEGER PRIMARY KEY REFERENCES accounts (id) ON DELETE CASCADE,
  prefs JSON NOT NULL DEFAULT '{}',
  bonus_at INTEGER,
  bonus_sent BOOLEAN NOT NULL DEFAULT 0
);
CREATE INDEX waiting_push_bonuses ON notice_wishes (bonus_at) WHERE NOT bonus_sent;
