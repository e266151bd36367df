-- Blocks between players, and the chat: its lines, pictures, mentions, reading marks and the staff's giveaways.

CREATE TABLE blocks (
  account_id INTEGER NOT NULL REFERENCES accounts (id) ON DELETE CASCADE,
  blocked_id INTEGER NOT NULL REFERENCES accounts (id) ON DELETE CASCADE,
  at INTEGER NOT NULL,
  PRIMARY KEY (account_id, blocked_id)
) WITHOUT ROWID;
CREATE INDEX blocks_by_blocked ON blocks (blocked_id);

-- The tag beside the name in the chat: null until the player has chosen, empty for none.
CREATE TABLE chat_choices (
  account_id INTEGER PRIMARY KEY REFERENCES accounts (id) ON DELETE CASCADE,
  tag TEXT,
  clan_tag BOOLEAN NOT NULL
);

-- `card` holds what a call or a giveaway shows; `picture` the size and type of one whose data is in its own table. A
-- deleted line stays until it is old, for the staff alone.
CREATE TABLE chat_messages (
  seq INTEGER PRIMARY KEY,
  id TEXT NOT NULL UNIQUE,
  channel TEXT NOT NULL,
  account_id INTEGER NOT NULL REFERENCES accounts (id) ON DELETE CASCADE,
  at INTEGER NOT NULL,
  kind TEXT NOT NULL,
  text TEXT NOT NULL,
  lang TEXT NOT NULL,
  reply_to TEXT,
  broadcast TEXT,
  card JSON,
  picture JSON,
  deleted BOOLEAN NOT NULL DEFAULT 0
);
CREATE INDEX chat_messages_by_channel ON chat_messages (channel, seq);
CREATE INDEX chat_messages_by_account ON chat_messages (account_id);

CREATE TABLE chat_pictures (
  message_id TEXT PRIMARY KEY REFERENCES chat_messages (id) ON DELETE CASCADE,
  data TEXT NOT NULL
);

CREATE TABLE chat_mentions (
  id INTEGER PRIMARY KEY,
  message_id TEXT NOT NULL REFERENCES chat_messages (id) ON DELETE CASCADE,
  account_id INTEGER NOT NULL REFERENCES accounts (id) ON DELETE CASCADE,
  seen BOOLEAN NOT NULL DEFAULT 0,
  UNIQUE (message_id, account_id)
);
CREATE INDEX chat_mentions_by_account ON chat_mentions (account_id);

-- How far a player has read a conversation.
CREATE TABLE chat_marks (
  account_id INTEGER NOT NULL REFERENCES accounts (id) ON DELETE CASCADE,
  channel TEXT NOT NULL,
  seq INTEGER NOT NULL,
  PRIMARY KEY (account_id, channel)
) WITHOUT ROWID;

-- `claimed` counts on when a winner's account is deleted.
CREATE TABLE drops (
  id TEXT PRIMARY KEY,
  account_id INTEGER NOT NULL REFERENCES accounts (id) ON DELETE CASCADE,
  channel TEXT NOT NULL,
  at INTEGER NOT NULL,
  ends_at INTEGER NOT NULL,
  gems INTEGER NOT NULL,
  item TEXT NOT NULL,
  winners INTEGER NOT NULL,
  claimed INTEGER NOT NULL DEFAULT 0 CHECK (claimed <= winners),
  min_days INTEGER NOT NULL,
  min_runs INTEGER NOT NULL
);
CREATE INDEX drops_by_account ON drops (account_id);

CREATE TABLE drop_claims (
  drop_id TEXT NOT NULL REFERENCES drops (id) ON DELETE CASCADE,
  account_id INTEGER NOT NULL REFERENCES accounts (id) ON DELETE CASCADE,
  dev TEXT NOT NULL,
  at INTEGER NOT NULL,
  PRIMARY KEY (drop_id, account_id)
) WITHOUT ROWID;
CREATE INDEX drop_claims_by_account ON drop_claims (account_id);
CREATE UNIQUE INDEX drop_claims_by_device ON drop_claims (drop_id, dev) WHERE dev <> '';

-- The talk around a reported line: names and texts, the oldest first.
ALTER TABLE player_reports ADD COLUMN talk JSON NOT NULL DEFAULT '[]';
