-- For what is asked each minute, at every request of somebody who is signed in, or at midnight of large tables.
CREATE INDEX waiting_gems_by_account ON waiting_gems (account_id);
CREATE INDEX silences_by_end ON silences (kind, until);
CREATE INDEX purchases_by_state ON purchases (state, kind, at);
CREATE INDEX purchases_by_payment ON purchases (paid_at) WHERE state = 'paid';
CREATE INDEX chat_calls_to_all ON chat_messages (seq) WHERE broadcast = 'all';
CREATE INDEX answers_by_time ON answers (at);
