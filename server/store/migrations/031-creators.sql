-- A player with a code. `gifts` are the items that a partner's supporters choose from, and null for anybody else.
-- The counters are those of top-ups made with the code.
CREATE TABLE creators (
  account_id INTEGER PRIMARY KEY REFERENCES accounts (id) ON DELETE CASCADE,
  code TEXT NOT NULL,
  changed BOOLEAN NOT NULL DEFAULT 0,
  off BOOLEAN NOT NULL DEFAULT 0,
  gifts JSON,
  uses INTEGER NOT NULL DEFAULT 0,
  buyers INTEGER NOT NULL DEFAULT 0,
  gems_earned INTEGER NOT NULL DEFAULT 0
);

-- A changed code stays here: the links that were shared with it keep working.
CREATE TABLE creator_codes (
  code TEXT PRIMARY KEY,
  account_id INTEGER NOT NULL REFERENCES creators (account_id) ON DELETE CASCADE
);
CREATE INDEX creator_codes_by_account ON creator_codes (account_id);

-- A player's running support, or the last one.
CREATE TABLE supports (
  account_id INTEGER PRIMARY KEY REFERENCES accounts (id) ON DELETE CASCADE,
  creator_id INTEGER NOT NULL REFERENCES creators (account_id) ON DELETE CASCADE,
  until INTEGER NOT NULL,
  way TEXT NOT NULL,
  bonus_used BOOLEAN NOT NULL DEFAULT 0,
  pick_taken BOOLEAN NOT NULL DEFAULT 0
);
CREATE INDEX supports_by_creator ON supports (creator_id);

-- The last partner's link that was opened on a network. Kept for 48 hours.
CREATE TABLE creator_visits (
  address_hash TEXT PRIMARY KEY,
  creator_id INTEGER NOT NULL REFERENCES creators (account_id) ON DELETE CASCADE,
  at INTEGER NOT NULL
);

CREATE TABLE declined_creators (
  account_id INTEGER NOT NULL REFERENCES accounts (id) ON DELETE CASCADE,
  creator_id INTEGER NOT NULL REFERENCES creators (account_id) ON DELETE CASCADE,
  PRIMARY KEY (account_id, creator_id)
);
