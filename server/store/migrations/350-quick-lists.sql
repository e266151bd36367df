-- What lists and places of a hundred thousand players are read from, without a look at each player's row.
DROP INDEX ranked_players_by_place;
CREATE INDEX ranked_players_by_place ON ranked_players (season, pr DESC, at, account_id) WHERE games > 0;
DROP INDEX clan_weeks_by_week;
CREATE INDEX clan_weeks_by_week ON clan_weeks (week, clan_id, metres, wins);
DROP INDEX purchases_by_payment;
CREATE INDEX purchases_by_payment ON purchases (paid_at, cents) WHERE state = 'paid';
CREATE INDEX listings_on_sale ON listings (exp, build ->> 'pack', account_id, price) WHERE status = 'active';
