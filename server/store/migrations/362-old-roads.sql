-- The daily sweep finds the roads that nobody comes back to.
CREATE INDEX driven_roads_by_time ON driven_roads (at);
