-- The names that staff took away from accounts that are deleted. They rest for good.
CREATE TABLE barred_names (folded_name TEXT PRIMARY KEY) WITHOUT ROWID;
