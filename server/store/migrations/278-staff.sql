-- The staff's work: warnings, the log, what waits for a decision, and the volunteers of Support.

-- In "online", a silence bars the player from online play. `role` is that of whoever gave it.
ALTER TABLE silences ADD COLUMN role TEXT NOT NULL DEFAULT 'panel';

-- `message_id` names the chat line that it was about, which may be gone. A withdrawn one counts no more.
CREATE TABLE warnings (
  id INTEGER PRIMARY KEY,
  account_id INTEGER NOT NULL REFERENCES accounts (id) ON DELETE CASCADE,
  at INTEGER NOT NULL,
  minutes INTEGER NOT NULL,
  by_id INTEGER REFERENCES accounts (id) ON DELETE SET NULL,
  role TEXT NOT NULL,
  reason TEXT NOT NULL,
  line TEXT NOT NULL,
  message_id TEXT,
  withdrawn BOOLEAN NOT NULL DEFAULT 0
);
CREATE INDEX warnings_by_account ON warnings (account_id);
CREATE INDEX warnings_by_giver ON warnings (by_id);

-- Only ever added to. `refusal` is empty for what was done.
CREATE TABLE staff_log (
  id INTEGER PRIMARY KEY,
  at INTEGER NOT NULL,
  by_id INTEGER REFERENCES accounts (id) ON DELETE SET NULL,
  role TEXT NOT NULL,
  act TEXT NOT NULL,
  target_id INTEGER REFERENCES accounts (id) ON DELETE SET NULL,
  refusal TEXT NOT NULL,
  reason TEXT NOT NULL,
  details JSON NOT NULL
);
CREATE INDEX staff_log_by_time ON staff_log (at);
CREATE INDEX staff_log_by_actor ON staff_log (by_id);
CREATE INDEX staff_log_by_target ON staff_log (target_id);

-- A player's request to look at a decision again, or, with `days`, a suspension that Support suggests.
CREATE TABLE reviews (
  id INTEGER PRIMARY KEY AUTOINCREMENT,
  account_id INTEGER NOT NULL REFERENCES accounts (id) ON DELETE CASCADE,
  at INTEGER NOT NULL,
  by_id INTEGER REFERENCES accounts (id) ON DELETE SET NULL,
  days INTEGER,
  note TEXT NOT NULL,
  decided BOOLEAN
);
CREATE INDEX reviews_by_account ON reviews (account_id);
CREATE INDEX reviews_by_asker ON reviews (by_id);

-- `terms` is the version that the member has accepted; null for an invitation that waits.
CREATE TABLE support_members (
  account_id INTEGER PRIMARY KEY REFERENCES accounts (id) ON DELETE CASCADE,
  invited_at INTEGER NOT NULL,
  terms INTEGER
);

-- The staff has let the line stand after a review.
ALTER TABLE chat_messages ADD COLUMN approved BOOLEAN NOT NULL DEFAULT 0;

-- Reports get an id of their own, and a mark of whoever has looked at them. A settled one has been acted on.
ALTER TABLE player_reports RENAME TO old_player_reports;
CREATE TABLE player_reports (
  id INTEGER PRIMARY KEY AUTOINCREMENT,
  account_id INTEGER REFERENCES accounts (id) ON DELETE CASCADE,
  target_id INTEGER REFERENCES accounts (id) ON DELETE CASCADE,
  target TEXT NOT NULL,
  reason TEXT NOT NULL,
  line TEXT NOT NULL,
  at INTEGER NOT NULL,
  place TEXT NOT NULL,
  talk JSON NOT NULL,
  seen_by_id INTEGER REFERENCES accounts (id) ON DELETE SET NULL,
  seen_at INTEGER,
  seen_note TEXT,
  settled BOOLEAN NOT NULL DEFAULT 0
);
INSERT INTO player_reports (account_id, target_id, target, reason, line, at, place, talk)
  SELECT account_id, target_id, target, reason, line, at, place, talk FROM old_player_reports ORDER BY rowid;
DROP TABLE old_player_reports;
CREATE INDEX player_reports_by_account ON player_reports (account_id);
CREATE INDEX player_reports_by_target ON player_reports (target_id);
CREATE INDEX player_reports_by_reader ON player_reports (seen_by_id);

ALTER TABLE feedback ADD COLUMN seen_by_id INTEGER REFERENCES accounts (id) ON DELETE SET NULL;
ALTER TABLE feedback ADD COLUMN seen_at INTEGER;
ALTER TABLE feedback ADD COLUMN seen_note TEXT;
CREATE INDEX feedback_by_reader ON feedback (seen_by_id);
