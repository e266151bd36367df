-- Until then, a login that was linked in an old session cannot be used to replace the password.
ALTER TABLE logins ADD COLUMN trusted_from INTEGER NOT NULL DEFAULT 0;
