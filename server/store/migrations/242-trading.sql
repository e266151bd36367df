-- What players sell and give to each other, and the prizes that they trade for or draw.

-- A build in the players' market. Its pieces with their prices are fixed when it is listed.
CREATE TABLE listings (
  id INTEGER PRIMARY KEY AUTOINCREMENT,
  account_id INTEGER NOT NULL REFERENCES accounts (id) ON DELETE CASCADE,
  dev TEXT NOT NULL,
  name TEXT NOT NULL,
  look JSON NOT NULL,
  build JSON NOT NULL,
  price INTEGER NOT NULL,
  fee INTEGER NOT NULL,
  at INTEGER NOT NULL,
  exp INTEGER NOT NULL,
  status TEXT NOT NULL DEFAULT 'active'
);
CREATE INDEX listings_by_account ON listings (account_id);
CREATE INDEX listings_by_end ON listings (status, exp);

-- The account is the buyer's.
CREATE TABLE market_sales (
  id INTEGER PRIMARY KEY AUTOINCREMENT,
  listing_id INTEGER NOT NULL REFERENCES listings (id) ON DELETE CASCADE,
  account_id INTEGER REFERENCES accounts (id) ON DELETE SET NULL,
  price INTEGER NOT NULL,
  payout INTEGER NOT NULL,
  at INTEGER NOT NULL
);
CREATE INDEX market_sales_by_listing ON market_sales (listing_id);
CREATE INDEX market_sales_by_account ON market_sales (account_id);

-- Who sold a look that was bought.
ALTER TABLE saved_looks ADD COLUMN seller_id INTEGER REFERENCES accounts (id) ON DELETE SET NULL;
CREATE INDEX saved_looks_by_seller ON saved_looks (seller_id);

-- The account is the sender's, who has paid.
CREATE TABLE gifts (
  id INTEGER PRIMARY KEY AUTOINCREMENT,
  account_id INTEGER NOT NULL REFERENCES accounts (id) ON DELETE CASCADE,
  to_id INTEGER NOT NULL REFERENCES accounts (id) ON DELETE CASCADE,
  item TEXT NOT NULL,
  price INTEGER NOT NULL,
  msg TEXT NOT NULL,
  at INTEGER NOT NULL,
  ends INTEGER NOT NULL,
  state TEXT NOT NULL DEFAULT 'pending'
);
CREATE INDEX gifts_by_account ON gifts (account_id);
CREATE INDEX gifts_by_friend ON gifts (to_id);
CREATE INDEX gifts_by_end ON gifts (state, ends);

CREATE TABLE merit_trades (
  id INTEGER PRIMARY KEY,
  account_id INTEGER NOT NULL REFERENCES accounts (id) ON DELETE CASCADE,
  prize TEXT NOT NULL,
  pick TEXT NOT NULL,
  at INTEGER NOT NULL
);
CREATE INDEX merit_trades_by_account ON merit_trades (account_id, prize, at);

-- How many spins of the wheel have passed since the last car.
CREATE TABLE spin_pity (
  account_id INTEGER PRIMARY KEY REFERENCES accounts (id) ON DELETE CASCADE,
  spins INTEGER NOT NULL
);
