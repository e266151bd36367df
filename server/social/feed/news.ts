// What players did that others may like to hear of. It points to accounts, so a new name is told and an old one is not.
import type { Board } from '@/account/ranking/boards';
import type { BackEnd } from '../../BackEnd';
import { DAY_MS } from '../../time/calendar';

/** No game shows older ones. */
const KEPT_MS = 7 * DAY_MS;
const MOST = { shown: 20, read: 200, ofPlayer: 2 } as const;

export type News =
  | { t: 'buy' | 'gift'; item: string; itemName: string }
  /** A car, traded for cones or won at the wheel. */
  | { t: 'merit' | 'spin'; car: string }
  /** `value` counts the player's wins. */
  | { t: 'win'; value: number }
  /** A place in a board's first ten, or the win of the daily challenge. */
  | { t: 'rec'; board: Exclude<Board, 'km' | 'wins'> | 'daily'; pos: number; value: number };

interface Row {
  at: number;
  accountId: number;
  name: string;
  hideRank: boolean;
  beat: string | null;
  news: News;
}

/** @param beatenId whom the player has passed */
export function tellNews({ store, clock }: BackEnd, accountId: number, news: News, beatenId?: number): void {
  store.insert('feed_events', { accountId, at: clock.now(), news, beatenId });
}

/** The latest first, and no more than a few of one player. Whoever hides is named nowhere. */
export function latestNews({ store, clock }: BackEnd): (News & { name: string; at: number; beat?: string })[] {
  const rows = store.all<Row>`
    SELECT feed_events.at, account_id, player.name, player.hide_rank, beaten.name AS beat, news
    FROM feed_events
    JOIN accounts AS player ON player.id = account_id
    LEFT JOIN accounts AS beaten
      ON beaten.id = beaten_id AND NOT (beaten.hide_feed OR beaten.hide_rank OR beaten.name_blocked)
    WHERE feed_events.at > ${clock.now() - KEPT_MS} AND NOT (player.hide_feed OR player.name_blocked)
    ORDER BY feed_events.at DESC, feed_events.id DESC LIMIT ${MOST.read}`;
  const told = new Map<number, number>();
  const shown = rows.filter(({ accountId, hideRank, news }) => {
    const count = (told.get(accountId) ?? 0) + 1;
    if (count > MOST.ofPlayer || (hideRank && (news.t === 'win' || news.t === 'rec'))) return false;
    told.set(accountId, count);
    return true;
  });
  return shown.slice(0, MOST.shown).map(({ name, at, beat, news }) => ({ ...news, name, at, beat: beat ?? undefined }));
}

export function forgetOldNews({ store, clock }: BackEnd): boolean {
  return store.deleteSome`DELETE FROM feed_events WHERE at < ${clock.now() - KEPT_MS}`;
}
