-- A giveaway may be only for those who have driven so many kilometres.
ALTER TABLE drops ADD COLUMN min_km INTEGER NOT NULL DEFAULT 0;
