-- The car that a new account began with.
ALTER TABLE accounts ADD COLUMN starter TEXT;

-- The car that an account shows, and that follows it to every device.
CREATE TABLE profile_cars (
  account_id INTEGER PRIMARY KEY REFERENCES accounts (id) ON DELETE CASCADE,
  look JSON NOT NULL
);

-- A car without a row is stock.
CREATE TABLE car_perf (
  account_id INTEGER NOT NULL REFERENCES accounts (id) ON DELETE CASCADE,
  model TEXT NOT NULL,
  perf JSON NOT NULL,
  PRIMARY KEY (account_id, model)
) WITHOUT ROWID;

-- The first of a loan's items names it.
CREATE TABLE loans (
  id INTEGER PRIMARY KEY,
  account_id INTEGER NOT NULL REFERENCES accounts (id) ON DELETE CASCADE,
  items JSON NOT NULL,
  ends_at INTEGER NOT NULL,
  journey BOOLEAN NOT NULL
);
CREATE INDEX loans_by_account ON loans (account_id);
