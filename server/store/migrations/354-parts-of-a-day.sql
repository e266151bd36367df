-- What is done for thousands of players at once is done in parts: how far a closing has come, until it is over.
ALTER TABLE closings ADD COLUMN reached INTEGER;
DELETE FROM stored_values WHERE name = 'passHandedOutTo';

-- A daily sweep finds by these what it deletes.
CREATE INDEX closings_by_time ON closings (what, at);
CREATE INDEX ended_sessions ON sessions (ended_at) WHERE ended_at NOT NULL;
CREATE INDEX run_tickets_by_end ON run_tickets (ends_at);
CREATE INDEX loans_by_end ON loans (ends_at);
CREATE INDEX chat_messages_by_time ON chat_messages (at);
CREATE INDEX clan_invites_by_end ON clan_invites (ends_at);
CREATE INDEX opened_containers ON containers (opened_at) WHERE opened_at NOT NULL;
CREATE INDEX ad_uses_by_time ON ad_uses (at);
CREATE INDEX galpao_offers_by_week ON galpao_offers (week);
CREATE INDEX offers_only_seen ON offers (opened_at) WHERE reserved_at IS NULL AND bought_at IS NULL;
CREATE INDEX pass_missions_by_end ON pass_missions (ends_at);
CREATE INDEX xp_days_by_day ON xp_days (day);
CREATE INDEX feedback_pictures_by_time ON feedback_pictures (at);
CREATE INDEX career_attempts_by_time ON career_attempts (prepared_at);
CREATE INDEX live_mods_by_end ON live_mods (until);
CREATE INDEX live_shows_by_end ON live_shows (until);
CREATE INDEX live_rain_guests_by_end ON live_rain_guests (until);
CREATE INDEX live_takings_by_day ON live_takings (day);
CREATE INDEX glitch_blocks_by_day ON glitch_blocks (day);
CREATE INDEX glitch_gems_by_day ON glitch_gems (day);
CREATE INDEX stream_sessions_by_use ON stream_sessions (used_at);
CREATE INDEX funnel_devices_by_last_at ON funnel_devices (last_at);
CREATE INDEX creator_visits_by_time ON creator_visits (at);

-- The marks of what was read go with a channel's last line. Once no line is left, new ones may count from 1 again: a
-- mark would hide them.
DELETE FROM chat_marks WHERE channel NOT IN (SELECT channel FROM chat_messages);
CREATE INDEX chat_marks_by_channel ON chat_marks (channel);
CREATE TRIGGER last_line_gone AFTER DELETE ON chat_messages
WHEN NOT EXISTS (SELECT 1 FROM chat_messages WHERE channel = old.channel) BEGIN
  DELETE FROM chat_marks WHERE channel = old.channel;
END;

-- Every lobby asks for the player's own.
CREATE INDEX forgotten_pix ON purchases (account_id, at) WHERE kind = 'pix' AND state = 'pending' AND NOT reminded;
CREATE INDEX open_player_reports ON player_reports (at) WHERE NOT settled;

-- Of an account's listings that sold nothing, the newest sixty stay.
DELETE FROM listings WHERE id IN (
  SELECT id FROM (
    SELECT id, ROW_NUMBER() OVER (PARTITION BY account_id ORDER BY id DESC) AS nth FROM listings
    WHERE status <> 'active' AND id NOT IN (SELECT listing_id FROM market_sales))
  WHERE nth > 60);
