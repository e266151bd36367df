-- Friends, likes, and what all players are told of each other.

-- A friendship is a row each way. A request is one row, without a time, of whoever asked.
CREATE TABLE friendships (
  account_id INTEGER NOT NULL REFERENCES accounts (id) ON DELETE CASCADE,
  friend_id INTEGER NOT NULL REFERENCES accounts (id) ON DELETE CASCADE,
  since INTEGER,
  PRIMARY KEY (account_id, friend_id)
) WITHOUT ROWID;
CREATE INDEX friendships_by_friend ON friendships (friend_id);

CREATE TABLE profile_likes (
  account_id INTEGER NOT NULL REFERENCES accounts (id) ON DELETE CASCADE,
  liked_id INTEGER NOT NULL REFERENCES accounts (id) ON DELETE CASCADE,
  day TEXT NOT NULL,
  PRIMARY KEY (account_id, liked_id, day)
) WITHOUT ROWID;
CREATE INDEX profile_likes_by_liked ON profile_likes (liked_id);

CREATE TABLE feed_events (
  id INTEGER PRIMARY KEY,
  account_id INTEGER NOT NULL REFERENCES accounts (id) ON DELETE CASCADE,
  at INTEGER NOT NULL,
  news JSON NOT NULL,
  -- Whoever was passed.
  beaten_id INTEGER REFERENCES accounts (id) ON DELETE SET NULL
);
CREATE INDEX feed_events_by_time ON feed_events (at);
CREATE INDEX feed_events_by_account ON feed_events (account_id);
CREATE INDEX feed_events_by_beaten ON feed_events (beaten_id);

-- Who may watch the player's races: "friends" or "off".
ALTER TABLE accounts ADD COLUMN watch_mode TEXT NOT NULL DEFAULT 'friends';
-- When staff handed out the golden ticket.
ALTER TABLE accounts ADD COLUMN golden_since INTEGER;
