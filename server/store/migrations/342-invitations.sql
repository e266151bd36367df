-- Whether the invitation that an account followed has been rewarded.
ALTER TABLE accounts ADD COLUMN invitation_paid BOOLEAN NOT NULL DEFAULT 0;
UPDATE accounts SET invitation_paid = 1
WHERE invited_by NOT NULL AND id IN (SELECT account_id FROM run_totals WHERE races >= 3);
