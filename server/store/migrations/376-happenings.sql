-- What goes on on a free-roam road besides driving, for those who are in the middle of it while the server starts anew.
ALTER TABLE driven_roads ADD COLUMN happenings JSON;
