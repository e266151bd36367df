-- Up to which block of ten kilometres it has been drawn whether the road is haunted.
ALTER TABLE driven_roads ADD COLUMN drawn_block INTEGER NOT NULL DEFAULT 0;
