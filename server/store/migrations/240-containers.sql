-- Containers, the pieces that come out of them, rewarded videos, and the weekly warehouse.

-- `contents` is what a container was promised to hold when it dropped. It is ready from `opens_at` on, which is null
-- until somebody starts it. An opened one is kept for as long as its answer may be asked for again.
CREATE TABLE containers (
  id INTEGER PRIMARY KEY AUTOINCREMENT,
  account_id INTEGER NOT NULL REFERENCES accounts (id) ON DELETE CASCADE,
  r TEXT NOT NULL,
  source TEXT NOT NULL,
  at INTEGER NOT NULL,
  contents JSON NOT NULL,
  opens_at INTEGER,
  -- The gold of a speed-up.
  paid INTEGER,
  -- The player knows that it is ready.
  told BOOLEAN NOT NULL DEFAULT 0,
  opened_at INTEGER,
  -- The gold that came out, and all that did.
  gold INTEGER NOT NULL DEFAULT 0,
  result JSON
);
CREATE INDEX containers_by_account ON containers (account_id);
CREATE INDEX containers_by_end ON containers (opens_at) WHERE NOT told;

-- The valid runs of an account's latest day, and what they brought. `waiting` found no free bay.
CREATE TABLE container_drops (
  account_id INTEGER PRIMARY KEY REFERENCES accounts (id) ON DELETE CASCADE,
  day TEXT NOT NULL,
  runs INTEGER NOT NULL,
  drops INTEGER NOT NULL,
  runs_without INTEGER NOT NULL,
  waiting JSON NOT NULL
);

-- `car` is the model that a piece was installed on, for good.
CREATE TABLE trunk_pieces (
  id INTEGER PRIMARY KEY AUTOINCREMENT,
  account_id INTEGER NOT NULL REFERENCES accounts (id) ON DELETE CASCADE,
  item TEXT NOT NULL,
  source TEXT NOT NULL,
  at INTEGER NOT NULL,
  car TEXT
);
CREATE INDEX trunk_pieces_by_account ON trunk_pieces (account_id);

-- A rewarded video counts once, for one account, after the ad network has confirmed it.
CREATE TABLE ad_uses (
  nonce TEXT PRIMARY KEY,
  account_id INTEGER NOT NULL REFERENCES accounts (id) ON DELETE CASCADE,
  placement TEXT NOT NULL,
  at INTEGER NOT NULL,
  verified_at INTEGER,
  spent_at INTEGER,
  -- What it was spent on.
  why TEXT
) WITHOUT ROWID;
CREATE INDEX ad_uses_by_account ON ad_uses (account_id, placement, spent_at);

-- Each account's six offers of a week, as they were laid out. The sealed ones are drawn for that account alone.
CREATE TABLE galpao_offers (
  account_id INTEGER NOT NULL REFERENCES accounts (id) ON DELETE CASCADE,
  week TEXT NOT NULL,
  sealed BOOLEAN NOT NULL,
  slot INTEGER NOT NULL,
  offer JSON NOT NULL,
  revealed BOOLEAN NOT NULL,
  currency TEXT,
  paid INTEGER,
  PRIMARY KEY (account_id, week, sealed, slot)
) WITHOUT ROWID;
