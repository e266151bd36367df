-- The doll that stands for a player.
CREATE TABLE avatars (
  account_id INTEGER PRIMARY KEY REFERENCES accounts (id) ON DELETE CASCADE,
  avatar JSON NOT NULL
);
