-- What every feature stands on. Times are milliseconds since the epoch, by the server's clock.

-- What the admin tool sets (the clock's offset, switches) and what the server makes once (signing keys).
CREATE TABLE stored_values (
  name TEXT PRIMARY KEY,
  value JSON NOT NULL
);

-- AUTOINCREMENT: the id of a deleted account is never given out again, so its tickets fit nobody.
CREATE TABLE accounts (
  id INTEGER PRIMARY KEY AUTOINCREMENT,
  name TEXT NOT NULL,
  folded_name TEXT NOT NULL UNIQUE,
  pass_hash TEXT,
  created_at INTEGER NOT NULL,
  terms TEXT NOT NULL,
  dev TEXT NOT NULL,
  seg TEXT NOT NULL,
  invited_by INTEGER REFERENCES accounts (id) ON DELETE SET NULL,
  hide_feed BOOLEAN NOT NULL DEFAULT 0,
  hide_rank BOOLEAN NOT NULL DEFAULT 0,
  name_blocked BOOLEAN NOT NULL DEFAULT 0,
  vip_until INTEGER NOT NULL DEFAULT 0,
  title TEXT NOT NULL DEFAULT '',
  pf TEXT NOT NULL DEFAULT '',
  role TEXT
);
CREATE INDEX accounts_by_inviter ON accounts (invited_by);

CREATE TABLE sessions (
  token_hash TEXT PRIMARY KEY,
  account_id INTEGER NOT NULL REFERENCES accounts (id) ON DELETE CASCADE,
  dev TEXT NOT NULL,
  created_at INTEGER NOT NULL,
  seen_at INTEGER NOT NULL,
  ended_at INTEGER
);
CREATE INDEX sessions_by_account ON sessions (account_id);

CREATE TABLE wallets (
  account_id INTEGER PRIMARY KEY REFERENCES accounts (id) ON DELETE CASCADE,
  gold INTEGER NOT NULL DEFAULT 0 CHECK (gold >= 0),
  gems INTEGER NOT NULL DEFAULT 0 CHECK (gems >= 0),
  tickets INTEGER NOT NULL DEFAULT 0 CHECK (tickets >= 0)
);

-- Only ever added to. Its lines outlive an account, without a way back to it.
CREATE TABLE ledger (
  id INTEGER PRIMARY KEY,
  account_id INTEGER REFERENCES accounts (id) ON DELETE SET NULL,
  at INTEGER NOT NULL,
  currency TEXT NOT NULL,
  change INTEGER NOT NULL,
  balance INTEGER NOT NULL,
  why TEXT NOT NULL
);
CREATE INDEX ledger_by_account ON ledger (account_id);

CREATE TABLE owned_items (
  account_id INTEGER NOT NULL REFERENCES accounts (id) ON DELETE CASCADE,
  item TEXT NOT NULL,
  at INTEGER NOT NULL,
  why TEXT NOT NULL,
  PRIMARY KEY (account_id, item)
) WITHOUT ROWID;

CREATE TABLE answers (
  account_id INTEGER NOT NULL REFERENCES accounts (id) ON DELETE CASCADE,
  route TEXT NOT NULL,
  key_hash TEXT NOT NULL,
  body_hash TEXT NOT NULL,
  reply JSON NOT NULL,
  at INTEGER NOT NULL,
  PRIMARY KEY (account_id, route, key_hash)
);

-- A deleted letter keeps its row, so that its source cannot send it again.
CREATE TABLE letters (
  id INTEGER PRIMARY KEY,
  account_id INTEGER NOT NULL REFERENCES accounts (id) ON DELETE CASCADE,
  source TEXT NOT NULL,
  at INTEGER NOT NULL,
  content JSON NOT NULL,
  read BOOLEAN NOT NULL DEFAULT 0,
  claimed BOOLEAN NOT NULL DEFAULT 0,
  deleted BOOLEAN NOT NULL DEFAULT 0,
  UNIQUE (account_id, source)
);

CREATE TABLE closings (
  what TEXT NOT NULL,
  period TEXT NOT NULL,
  at INTEGER NOT NULL,
  PRIMARY KEY (what, period)
);

CREATE TABLE usage_counts (
  day TEXT NOT NULL,
  event TEXT NOT NULL,
  count INTEGER NOT NULL,
  PRIMARY KEY (day, event)
);

-- Mail and push that stand-ins caught instead of sending.
CREATE TABLE outbox (
  id INTEGER PRIMARY KEY,
  at INTEGER NOT NULL,
  kind TEXT NOT NULL,
  recipient TEXT NOT NULL,
  subject TEXT NOT NULL,
  text TEXT NOT NULL
);
