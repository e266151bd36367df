-- Clans, their members with what they drove, and the two ways of asking.

-- Ids are never used again: each is also the name of a chat channel.
CREATE TABLE clans (
  id INTEGER PRIMARY KEY AUTOINCREMENT,
  name TEXT NOT NULL,
  folded_name TEXT NOT NULL UNIQUE,
  tag TEXT NOT NULL UNIQUE,
  color TEXT NOT NULL,
  icon TEXT NOT NULL,
  "desc" TEXT NOT NULL,
  "join" TEXT NOT NULL,
  founded_at INTEGER NOT NULL
);

CREATE TABLE clan_members (
  account_id INTEGER PRIMARY KEY REFERENCES accounts (id) ON DELETE CASCADE,
  clan_id INTEGER NOT NULL REFERENCES clans (id) ON DELETE CASCADE,
  role TEXT NOT NULL,
  joined_at INTEGER NOT NULL
);
CREATE INDEX clan_members_by_clan ON clan_members (clan_id);
CREATE UNIQUE INDEX clan_leaders ON clan_members (clan_id) WHERE role = 'lider';

CREATE TABLE clan_invites (
  account_id INTEGER NOT NULL REFERENCES accounts (id) ON DELETE CASCADE,
  clan_id INTEGER NOT NULL REFERENCES clans (id) ON DELETE CASCADE,
  invited_by INTEGER NOT NULL REFERENCES accounts (id) ON DELETE CASCADE,
  ends_at INTEGER NOT NULL,
  PRIMARY KEY (account_id, clan_id)
) WITHOUT ROWID;
CREATE INDEX clan_invites_by_clan ON clan_invites (clan_id);
CREATE INDEX clan_invites_by_inviter ON clan_invites (invited_by);

CREATE TABLE clan_requests (
  account_id INTEGER NOT NULL REFERENCES accounts (id) ON DELETE CASCADE,
  clan_id INTEGER NOT NULL REFERENCES clans (id) ON DELETE CASCADE,
  at INTEGER NOT NULL,
  PRIMARY KEY (account_id, clan_id)
) WITHOUT ROWID;
CREATE INDEX clan_requests_by_clan ON clan_requests (clan_id);

-- What a member drove for a clan in a week, which is named by its Monday. It stays with the clan when the member leaves.
CREATE TABLE clan_weeks (
  clan_id INTEGER NOT NULL REFERENCES clans (id) ON DELETE CASCADE,
  week TEXT NOT NULL,
  account_id INTEGER NOT NULL REFERENCES accounts (id) ON DELETE CASCADE,
  metres REAL NOT NULL,
  wins INTEGER NOT NULL,
  PRIMARY KEY (clan_id, week, account_id)
) WITHOUT ROWID;
CREATE INDEX clan_weeks_by_week ON clan_weeks (week);
CREATE INDEX clan_weeks_by_account ON clan_weeks (account_id);
