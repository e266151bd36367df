-- Account levels, achievements, the journey of the first races, events, and what players write to the team.

-- `boosts` lists the minutes of each saved "2x XP"; the running one works between its two times. `credited` is the
-- level that was given for the runs from before there were levels.
CREATE TABLE account_levels (
  account_id INTEGER PRIMARY KEY REFERENCES accounts (id) ON DELETE CASCADE,
  xp INTEGER NOT NULL,
  boosts JSON NOT NULL,
  boost_from INTEGER NOT NULL,
  boost_until INTEGER NOT NULL,
  credited INTEGER NOT NULL
);

-- What counts towards a day's limit.
CREATE TABLE xp_days (
  account_id INTEGER NOT NULL REFERENCES accounts (id) ON DELETE CASCADE,
  day TEXT NOT NULL,
  xp INTEGER NOT NULL,
  PRIMARY KEY (account_id, day)
) WITHOUT ROWID;

-- Who reached each level first. A level stays known when that account is deleted.
CREATE TABLE level_firsts (
  level INTEGER PRIMARY KEY,
  account_id INTEGER REFERENCES accounts (id) ON DELETE SET NULL,
  at INTEGER NOT NULL
);
CREATE INDEX level_firsts_by_account ON level_firsts (account_id);

CREATE TABLE driven_cars (
  account_id INTEGER NOT NULL REFERENCES accounts (id) ON DELETE CASCADE,
  model TEXT NOT NULL,
  runs INTEGER NOT NULL,
  PRIMARY KEY (account_id, model)
) WITHOUT ROWID;

-- What achievements count, where no other table knows it: bests of a single run, and sums.
CREATE TABLE deeds (
  account_id INTEGER NOT NULL REFERENCES accounts (id) ON DELETE CASCADE,
  deed TEXT NOT NULL,
  value INTEGER NOT NULL,
  PRIMARY KEY (account_id, deed)
) WITHOUT ROWID;

CREATE TABLE achievements (
  account_id INTEGER NOT NULL REFERENCES accounts (id) ON DELETE CASCADE,
  id TEXT NOT NULL,
  at INTEGER NOT NULL,
  PRIMARY KEY (account_id, id)
) WITHOUT ROWID;

-- The steps that an account has done. Whoever had raced before there was a journey has no row, and no journey.
CREATE TABLE journeys (
  account_id INTEGER PRIMARY KEY REFERENCES accounts (id) ON DELETE CASCADE,
  done JSON NOT NULL
);

CREATE TABLE event_claims (
  account_id INTEGER NOT NULL REFERENCES accounts (id) ON DELETE CASCADE,
  event TEXT NOT NULL,
  mission TEXT NOT NULL,
  at INTEGER NOT NULL,
  PRIMARY KEY (account_id, event, mission)
) WITHOUT ROWID;

-- A guest's report has a nickname at most. No network address is kept with any of them.
CREATE TABLE feedback (
  id INTEGER PRIMARY KEY AUTOINCREMENT,
  account_id INTEGER REFERENCES accounts (id) ON DELETE CASCADE,
  guest_name TEXT NOT NULL,
  at INTEGER NOT NULL,
  type TEXT NOT NULL,
  text TEXT NOT NULL,
  repro TEXT NOT NULL,
  freq TEXT NOT NULL,
  device JSON,
  -- How many pictures may follow.
  pictures INTEGER NOT NULL,
  status TEXT NOT NULL,
  gems INTEGER NOT NULL DEFAULT 0
);
CREATE INDEX feedback_by_account ON feedback (account_id);

-- In base64, for 30 days, and for the team only.
CREATE TABLE feedback_pictures (
  feedback_id INTEGER NOT NULL REFERENCES feedback (id) ON DELETE CASCADE,
  n INTEGER NOT NULL,
  at INTEGER NOT NULL,
  data TEXT NOT NULL,
  PRIMARY KEY (feedback_id, n)
);

-- What the runs so far have shown.
INSERT INTO driven_cars SELECT account_id, model, COUNT(*) FROM runs GROUP BY account_id, model;
INSERT INTO deeds
  SELECT account_id, 'online', COUNT(*) FROM runs WHERE mode = 'online' GROUP BY account_id
  UNION ALL SELECT account_id, 'record', MAX(distance) FROM runs WHERE mode = 'classic' GROUP BY account_id
  UNION ALL SELECT account_id, 'free', MAX(distance) FROM runs WHERE mode = 'free' GROUP BY account_id
  UNION ALL SELECT account_id, 'chase', MAX(distance) FROM runs WHERE mode = 'chase' GROUP BY account_id
  UNION ALL SELECT account_id, 'chaseSeconds', MAX(seconds) FROM runs WHERE mode = 'chase' GROUP BY account_id
  UNION ALL SELECT account_id, 'seconds', MAX(seconds) FROM runs GROUP BY account_id
  UNION ALL SELECT account_id, 'escapesInRun', MAX(escapes) FROM runs GROUP BY account_id
  UNION ALL SELECT account_id, 'nearMissesInRun', MAX(near_misses) FROM runs GROUP BY account_id
  UNION ALL SELECT account_id, 'averageKmh', MAX(distance * 3.6 / seconds) FROM runs WHERE distance >= 1000 GROUP BY account_id;
