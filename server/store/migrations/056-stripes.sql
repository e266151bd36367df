-- Stripes belong to a model. A car without a row has none.
CREATE TABLE car_stripes (
  account_id INTEGER NOT NULL REFERENCES accounts (id) ON DELETE CASCADE,
  model TEXT NOT NULL,
  stripes JSON NOT NULL,
  PRIMARY KEY (account_id, model)
) WITHOUT ROWID;
