-- The season passes, the days that feed them, and the vouchers and kits that they give to cars.

-- What an account has done on its latest day that missions count, the pass XP that its runs brought, and the missions
-- that it was paid for.
CREATE TABLE progress_days (
  account_id INTEGER PRIMARY KEY REFERENCES accounts (id) ON DELETE CASCADE,
  day TEXT NOT NULL,
  deeds JSON NOT NULL,
  run_xp INTEGER NOT NULL,
  claimed JSON NOT NULL
);

-- The last one that was taken, and how many days in a row it was.
CREATE TABLE daily_rewards (
  account_id INTEGER PRIMARY KEY REFERENCES accounts (id) ON DELETE CASCADE,
  day TEXT NOT NULL,
  streak INTEGER NOT NULL
);

-- `xp` is played, `bought` counts levels. `claimed` and `gold` list the paid levels by track, `extra` counts the levels
-- after the last.
CREATE TABLE passes (
  account_id INTEGER NOT NULL REFERENCES accounts (id) ON DELETE CASCADE,
  season TEXT NOT NULL,
  xp INTEGER NOT NULL,
  bought INTEGER NOT NULL,
  premium BOOLEAN NOT NULL,
  plus BOOLEAN NOT NULL,
  -- Premium, and XP, that came from the classic pass.
  inherited BOOLEAN NOT NULL,
  converted INTEGER NOT NULL,
  -- The level that was reached while the club opened the premium track.
  club_tier INTEGER NOT NULL,
  claimed JSON NOT NULL,
  gold JSON NOT NULL,
  extra JSON NOT NULL,
  PRIMARY KEY (account_id, season)
) WITHOUT ROWID;

-- The second pass's missions of a day or of a week ("2026-12-26", "w1"). `claimed` is the day's bonus or the week's pack.
CREATE TABLE pass_missions (
  account_id INTEGER NOT NULL REFERENCES accounts (id) ON DELETE CASCADE,
  season TEXT NOT NULL,
  period TEXT NOT NULL,
  ends_at INTEGER NOT NULL,
  missions JSON NOT NULL,
  swaps INTEGER NOT NULL,
  claimed BOOLEAN NOT NULL,
  PRIMARY KEY (account_id, season, period)
) WITHOUT ROWID;

-- Vouchers that raise a part for good, and performance kits that wait to be used.
CREATE TABLE perf_extras (
  account_id INTEGER PRIMARY KEY REFERENCES accounts (id) ON DELETE CASCADE,
  vouchers INTEGER NOT NULL,
  kits JSON NOT NULL
);

CREATE TABLE running_kits (
  account_id INTEGER NOT NULL REFERENCES accounts (id) ON DELETE CASCADE,
  model TEXT NOT NULL,
  s INTEGER NOT NULL,
  until INTEGER NOT NULL,
  PRIMARY KEY (account_id, model)
) WITHOUT ROWID;
