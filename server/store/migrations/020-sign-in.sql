-- The ways into an account beside its password, and the names it had.

CREATE TABLE logins (
  provider TEXT NOT NULL,
  subject TEXT NOT NULL,
  account_id INTEGER NOT NULL REFERENCES accounts (id) ON DELETE CASCADE,
  -- Empty unless the provider has verified it.
  email TEXT NOT NULL,
  PRIMARY KEY (provider, subject),
  UNIQUE (account_id, provider)
);

-- A sign-in made in the browser, waiting for the app that asked for it.
CREATE TABLE app_sign_ins (
  challenge TEXT PRIMARY KEY,
  account_id INTEGER NOT NULL REFERENCES accounts (id) ON DELETE CASCADE,
  dev TEXT NOT NULL,
  ends_at INTEGER NOT NULL
);

CREATE TABLE recovery_codes (
  account_id INTEGER NOT NULL REFERENCES accounts (id) ON DELETE CASCADE,
  code_hash TEXT NOT NULL,
  made_at INTEGER NOT NULL,
  valid_from INTEGER NOT NULL,
  used_at INTEGER,
  PRIMARY KEY (account_id, code_hash)
);

-- Codes that were mailed, or handed out by support.
CREATE TABLE short_codes (
  account_id INTEGER NOT NULL REFERENCES accounts (id) ON DELETE CASCADE,
  purpose TEXT NOT NULL,
  code_hash TEXT NOT NULL,
  ends_at INTEGER NOT NULL,
  tries INTEGER NOT NULL DEFAULT 0,
  PRIMARY KEY (account_id, purpose)
);

CREATE TABLE recovery_mail (
  account_id INTEGER PRIMARY KEY REFERENCES accounts (id) ON DELETE CASCADE,
  email TEXT UNIQUE,
  news BOOLEAN NOT NULL,
  pending_email TEXT,
  pending_news BOOLEAN NOT NULL,
  change_open INTEGER NOT NULL,
  rm_wait_until INTEGER
);
CREATE INDEX recovery_mail_leaving ON recovery_mail (rm_wait_until) WHERE rm_wait_until IS NOT NULL;

CREATE TABLE former_names (
  account_id INTEGER NOT NULL REFERENCES accounts (id) ON DELETE CASCADE,
  name TEXT NOT NULL,
  folded_name TEXT NOT NULL,
  given_up_at INTEGER NOT NULL,
  why TEXT NOT NULL
);
CREATE INDEX former_names_by_account ON former_names (account_id);
CREATE INDEX former_names_by_name ON former_names (folded_name);
