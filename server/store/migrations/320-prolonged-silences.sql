-- The end that its giver meant, once a warning has moved it. The warning may be withdrawn again.
ALTER TABLE silences ADD COLUMN given_until INTEGER;
