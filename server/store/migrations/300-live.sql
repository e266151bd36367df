-- Modifiers that staff turned on for all rooms. The weekly show and what it brings follow from the calendar.
CREATE TABLE live_mods (
  id TEXT PRIMARY KEY,
  mod TEXT NOT NULL,
  start INTEGER NOT NULL,
  until INTEGER NOT NULL
);

CREATE TABLE live_shows (
  id TEXT PRIMARY KEY,
  title TEXT NOT NULL,
  theme TEXT NOT NULL,
  mods JSON NOT NULL,
  start INTEGER NOT NULL,
  until INTEGER NOT NULL
);

-- Who was in a room while gifts rained in it, and from when to when. Rooms are only in memory, and reports come late.
CREATE TABLE live_rain_guests (
  mod_id TEXT NOT NULL,
  account_id INTEGER NOT NULL REFERENCES accounts (id) ON DELETE CASCADE,
  start INTEGER NOT NULL,
  until INTEGER NOT NULL,
  PRIMARY KEY (account_id, mod_id, start)
) WITHOUT ROWID;

-- What an account has got of each thing that is limited by the day.
CREATE TABLE live_takings (
  account_id INTEGER NOT NULL REFERENCES accounts (id) ON DELETE CASCADE,
  day TEXT NOT NULL,
  what TEXT NOT NULL,
  count INTEGER NOT NULL,
  PRIMARY KEY (account_id, day, what)
) WITHOUT ROWID;

CREATE TABLE live_show_gold (
  account_id INTEGER NOT NULL REFERENCES accounts (id) ON DELETE CASCADE,
  show TEXT NOT NULL,
  gold INTEGER NOT NULL,
  PRIMARY KEY (account_id, show)
) WITHOUT ROWID;
