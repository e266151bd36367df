-- What a player chose to show beside the name. `cc_last` is the home country, kept while the flag is hidden.
CREATE TABLE name_choices (
  account_id INTEGER PRIMARY KEY REFERENCES accounts (id) ON DELETE CASCADE,
  show JSON,
  cc TEXT NOT NULL DEFAULT '',
  cc_last TEXT NOT NULL DEFAULT '',
  cc_next INTEGER NOT NULL DEFAULT 0
);
