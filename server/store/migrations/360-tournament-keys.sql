-- The page's key for the making of a tournament: a repeat finds the one that its lost answer was about.
ALTER TABLE tournaments ADD COLUMN nonce TEXT;
CREATE UNIQUE INDEX tournaments_by_nonce ON tournaments (account_id, nonce) WHERE nonce IS NOT NULL;
