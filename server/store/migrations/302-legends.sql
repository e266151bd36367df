-- When each account last started a run. The ticket itself is signed, not stored.
CREATE TABLE newest_tickets (
  account_id INTEGER PRIMARY KEY REFERENCES accounts (id) ON DELETE CASCADE,
  issued_at INTEGER NOT NULL
);

-- The 10 km blocks of a run's road that its player has asked about, each with the glitch zone that was drawn for it.
CREATE TABLE glitch_blocks (
  account_id INTEGER NOT NULL REFERENCES accounts (id) ON DELETE CASCADE,
  ticket TEXT NOT NULL,
  k INTEGER NOT NULL,
  day TEXT NOT NULL,
  zone JSON,
  PRIMARY KEY (account_id, ticket, k)
) WITHOUT ROWID;

-- The gems that glitch zones have paid, in solo runs and in rooms.
CREATE TABLE glitch_gems (
  account_id INTEGER NOT NULL REFERENCES accounts (id) ON DELETE CASCADE,
  day TEXT NOT NULL,
  gems INTEGER NOT NULL,
  PRIMARY KEY (account_id, day)
) WITHOUT ROWID;
