-- The welcome gems are for their owner alone, but before that was so some gave them away. Those are not asked of the gems
-- that they have bought since.
CREATE TABLE welcome_gems_given (
  account_id INTEGER PRIMARY KEY REFERENCES accounts (id) ON DELETE CASCADE,
  gems INTEGER NOT NULL
);

-- They were given away as far as a gift or a purchase on the market left less than was still to be spent on oneself.
INSERT INTO welcome_gems_given
WITH givers AS (
  SELECT DISTINCT account_id FROM ledger
  WHERE currency = 'gems' AND change < 0 AND (why LIKE 'gift:%' OR why LIKE 'market:%')
), welcome AS (
  SELECT letters.account_id, content ->> '$.reward.gems' AS gems, ledger.id AS since
  FROM givers JOIN letters USING (account_id)
  JOIN ledger ON ledger.account_id = letters.account_id AND currency = 'gems' AND why = 'letter:' || letters.id
  WHERE source = 'account:welcome'
), lines AS (
  SELECT id, account_id, balance, change < 0 AND (why LIKE 'gift:%' OR why LIKE 'market:%') AS for_others,
    SUM(CASE
      WHEN why LIKE 'gift:%' OR why LIKE 'market:%' THEN 0
      -- The fee of a listing comes back.
      WHEN change < 0 OR why LIKE 'listing:%' THEN -change
      ELSE 0
    END) OVER (PARTITION BY account_id ORDER BY id) AS spent_on_self
  FROM ledger JOIN givers USING (account_id) WHERE currency = 'gems'
)
SELECT account_id, MAX(gems - spent_on_self - balance) AS given FROM lines JOIN welcome USING (account_id)
WHERE for_others AND id > since GROUP BY account_id HAVING given > 0;
