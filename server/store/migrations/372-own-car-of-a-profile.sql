-- What comes back when the car on a profile, or something on it, was lent.
ALTER TABLE profile_cars ADD COLUMN own JSON;
