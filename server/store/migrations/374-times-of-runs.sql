-- An account can drive thousands of short runs in a week, and each new result is held against their times: they are read
-- from the indexes alone.
DROP INDEX run_tickets_by_account;
DROP INDEX run_tickets_by_device;
CREATE INDEX run_tickets_by_account ON run_tickets (account_id, ends_at, issued_at);
CREATE INDEX run_tickets_by_device ON run_tickets (dev, ends_at, issued_at) WHERE dev IS NOT NULL;
