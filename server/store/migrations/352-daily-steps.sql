-- How many players of a day's challenge came how far, in whole kilometres, so that nobody's place is counted row by row.
CREATE TABLE daily_steps (
  period TEXT NOT NULL,
  km INTEGER NOT NULL,
  players INTEGER NOT NULL,
  PRIMARY KEY (period, km)
) WITHOUT ROWID;
INSERT INTO daily_steps SELECT period, value / 1000, COUNT(*) FROM scores WHERE board = 'daily' GROUP BY 1, 2;
CREATE TRIGGER daily_score_new AFTER INSERT ON scores WHEN new.board = 'daily' BEGIN
  INSERT INTO daily_steps VALUES (new.period, new.value / 1000, 1) ON CONFLICT DO UPDATE SET players = players + 1;
END;
CREATE TRIGGER daily_score_better AFTER UPDATE OF value ON scores WHEN new.board = 'daily' BEGIN
  UPDATE daily_steps SET players = players - 1 WHERE period = old.period AND km = old.value / 1000;
  INSERT INTO daily_steps VALUES (new.period, new.value / 1000, 1) ON CONFLICT DO UPDATE SET players = players + 1;
END;
CREATE TRIGGER daily_score_gone AFTER DELETE ON scores WHEN old.board = 'daily' BEGIN
  UPDATE daily_steps SET players = players - 1 WHERE period = old.period AND km = old.value / 1000;
END;
