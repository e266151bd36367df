-- The number of the account that paid, which outlives the account: what was sold to it can still be left unpaid when its
-- money goes back.
ALTER TABLE purchases ADD COLUMN payer INTEGER;
ALTER TABLE market_sales ADD COLUMN payer INTEGER;
UPDATE purchases SET payer = account_id;
UPDATE market_sales SET payer = account_id;
CREATE INDEX market_sales_by_payer ON market_sales (payer);
