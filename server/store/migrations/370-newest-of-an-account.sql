-- An account keeps its newest answers and attempts, and its copy is read in pages: each goes along an index in the order
-- in which the rows came.
CREATE INDEX answers_by_account ON answers (account_id);
DROP INDEX career_attempts_by_account;
CREATE INDEX career_attempts_by_account ON career_attempts (account_id);
CREATE INDEX runs_in_order ON runs (account_id);

-- The gems of the block's zone have been claimed.
ALTER TABLE glitch_blocks ADD COLUMN gems_taken BOOLEAN NOT NULL DEFAULT 0;

-- Nothing looks through all runs, or all lines of the ledger, of a player of many years.
INSERT INTO deeds SELECT account_id, 'milestoneRuns', COUNT(*) FROM runs WHERE distance >= 1000 GROUP BY account_id;
CREATE INDEX ledger_of_gems ON ledger (account_id) WHERE currency = 'gems';

-- When its player has ended the account. It goes last, after all that there is of it.
ALTER TABLE accounts ADD COLUMN leaving_at INTEGER;
CREATE INDEX leaving_accounts ON accounts (leaving_at) WHERE leaving_at NOT NULL;

-- The daily sweep finds the guests who have not driven for a year.
CREATE INDEX guest_gold_by_day ON guest_gold (day);

-- Missions go with their season, so that one which cannot be paid out yet keeps no others.
DROP INDEX pass_missions_by_end;
CREATE INDEX pass_missions_by_season ON pass_missions (season, ends_at);
