-- The inside of a car belongs to a model. A car without a row is as it left the factory.
CREATE TABLE car_interiors (
  account_id INTEGER NOT NULL REFERENCES accounts (id) ON DELETE CASCADE,
  model TEXT NOT NULL,
  choice JSON NOT NULL,
  PRIMARY KEY (account_id, model)
) WITHOUT ROWID;
