-- Payments with real money. A row outlives its account, so that the money can still be given back.
-- `given` is what a paid one brought, for a reversal to take back; `refund` marks one that could not be delivered.
CREATE TABLE purchases (
  id INTEGER PRIMARY KEY AUTOINCREMENT,
  account_id INTEGER REFERENCES accounts (id) ON DELETE SET NULL,
  kind TEXT NOT NULL,
  provider_id TEXT NOT NULL,
  nonce TEXT,
  item TEXT NOT NULL,
  cents INTEGER NOT NULL,
  creator_id INTEGER REFERENCES creators (account_id) ON DELETE SET NULL,
  state TEXT NOT NULL DEFAULT 'pending',
  at INTEGER NOT NULL,
  paid_at INTEGER,
  given JSON,
  refund BOOLEAN NOT NULL DEFAULT 0,
  reminded BOOLEAN NOT NULL DEFAULT 0,
  UNIQUE (kind, provider_id),
  UNIQUE (account_id, nonce)
);

-- Whoever has topped up, and how many purchases count toward the next loyalty bonus.
CREATE TABLE payers (
  account_id INTEGER PRIMARY KEY REFERENCES accounts (id) ON DELETE CASCADE,
  toward_bonus INTEGER NOT NULL
);

-- Gems that are promised and not paid yet.
CREATE TABLE waiting_gems (
  id INTEGER PRIMARY KEY AUTOINCREMENT,
  account_id INTEGER NOT NULL REFERENCES accounts (id) ON DELETE CASCADE,
  amount INTEGER NOT NULL,
  at INTEGER NOT NULL,
  release_at INTEGER NOT NULL,
  why TEXT NOT NULL
);
CREATE INDEX waiting_gems_by_release ON waiting_gems (release_at);

-- Bought choices that have not been made: exclusive cars by tier, and car packs.
CREATE TABLE picks (
  account_id INTEGER NOT NULL REFERENCES accounts (id) ON DELETE CASCADE,
  what TEXT NOT NULL,
  count INTEGER NOT NULL,
  PRIMARY KEY (account_id, what)
) WITHOUT ROWID;

-- How often the window of exclusive cars has changed for an account on a day.
CREATE TABLE exclusive_windows (
  account_id INTEGER PRIMARY KEY REFERENCES accounts (id) ON DELETE CASCADE,
  day TEXT NOT NULL,
  changes INTEGER NOT NULL
);

-- The offers of the day that an account looked at, holds, or bought.
CREATE TABLE offers (
  account_id INTEGER NOT NULL REFERENCES accounts (id) ON DELETE CASCADE,
  offer TEXT NOT NULL,
  opened_at INTEGER,
  reserved_at INTEGER,
  bought_at INTEGER,
  PRIMARY KEY (account_id, offer)
) WITHOUT ROWID;

-- The first race, from which the personal offers count.
ALTER TABLE accounts ADD COLUMN offer_start INTEGER;

CREATE TABLE clubs (
  account_id INTEGER PRIMARY KEY REFERENCES accounts (id) ON DELETE CASCADE,
  until INTEGER NOT NULL,
  auto BOOLEAN NOT NULL,
  src TEXT NOT NULL,
  claimed_day TEXT NOT NULL DEFAULT ''
);

-- The item of a partner creator's signed car.
ALTER TABLE creators ADD COLUMN car TEXT;
