// The shows: evenings with modifiers in all rooms at once. One comes every week by the calendar; staff plan others.
import { BEHIND_UTC_MS, brasiliaDay } from '@/base/brasilia';
import type { LIVE_THEMES } from '@/live/liveMods';
import type { LiveModId } from '@/live/liveRecords';
import type { BackEnd } from '../../BackEnd';
import { defineReasons, type Reason, worded } from '../../http/reasons';
import { DAY_MS, HOUR_MS } from '../../time/calendar';
import { LIVE_PAY } from './liveTuning';

export interface PlannedShow {
  id: string;
  title: string;
  theme: keyof typeof LIVE_THEMES;
  mods: LiveModId[];
  start: number;
  until: number;
}

const reason = defineReasons({ 'live.sexta': 'Sexta em Dobro' });

const WEEKLY = {
  title: reason('live.sexta').text,
  theme: 'neon',
  mods: ['gold_x2', 'neon_night'],
  /** Brasília hours of a Friday. */
  fromHour: 20,
  untilHour: 21,
} as const;
const FRIDAY = 5;
const SHOW_ID_DIGITS = 8;

const isWeekly = ({ id }: PlannedShow): boolean => id.startsWith('sexta-');

/** The title in every language. Staff write one only, for the shows that they plan. */
export const titleReason = (show: PlannedShow): Reason | undefined =>
  isWeekly(show) ? reason('live.sexta') : undefined;

function weeklyShowOn(day: number): PlannedShow[] {
  const midnight = day * DAY_MS + BEHIND_UTC_MS;
  if (new Date(day * DAY_MS).getUTCDay() !== FRIDAY) return [];
  const { title, theme, mods, fromHour, untilHour } = WEEKLY;
  const start = midnight + fromHour * HOUR_MS;
  const until = midnight + untilHour * HOUR_MS;
  return [{ id: `sexta-${brasiliaDay(start)}`, title, theme, mods: [...mods], start, until }];
}

/** Those of which some part lies in that time, in the order in which they begin. */
export function showsBetween({ store }: BackEnd, from: number, to: number): PlannedShow[] {
  const [firstDay, lastDay] = [from, to].map((time) => Math.floor((time - BEHIND_UTC_MS) / DAY_MS));
  const days = Array.from({ length: lastDay - firstDay + 1 }, (_, index) => firstDay + index);
  const weekly = days.flatMap(weeklyShowOn).filter(({ start, until }) => until > from && start < to);
  const planned = store.all<PlannedShow>`SELECT * FROM live_shows WHERE until > ${from} AND start < ${to}`;
  return [...weekly, ...planned].sort((a, b) => a.start - b.start);
}

export function planShow({ store, random }: BackEnd, show: Omit<PlannedShow, 'id'>): PlannedShow {
  const planned = { id: `show-${random.hex(SHOW_ID_DIGITS)}`, ...show };
  store.insert('live_shows', planned);
  return planned;
}

/** Ends one that staff planned, or calls it off. Answers whether there was one. */
export function endShow({ store, clock }: BackEnd, id: string): boolean {
  const now = clock.now();
  const called = store.run`DELETE FROM live_shows WHERE id = ${id} AND start > ${now}`;
  return called + store.run`UPDATE live_shows SET until = ${now} WHERE id = ${id} AND until > ${now}` > 0;
}

export function multiplierOf({ mods }: PlannedShow): number | undefined {
  const most = Math.max(1, ...mods.map((mod) => LIVE_PAY[mod]?.mult ?? 1));
  return most > 1 ? most : undefined;
}

/** The title as an answer carries it. */
export function titleOf(show: PlannedShow): { title: string } {
  const title = titleReason(show);
  return title ? worded({ title }) : { title: show.title };
}

/** As the game shows it. */
export function tellShow(show: PlannedShow) {
  return { ...show, ...titleOf(show), mult: multiplierOf(show), weekly: isWeekly(show) };
}

/** What the account has earned in a show. */
export function goldInShow({ store }: BackEnd, accountId: number, id: string): number {
  return store.count`SELECT gold FROM live_show_gold WHERE account_id = ${accountId} AND show = ${id}`;
}

export function addGoldInShow({ store }: BackEnd, accountId: number, id: string, gold: number): void {
  store.run`
    INSERT INTO live_show_gold VALUES (${accountId}, ${id}, ${gold})
    ON CONFLICT DO UPDATE SET gold = gold + excluded.gold`;
}

/** What nobody is told any more: the gold of shows that were over by then. */
export function forgetShowGold(backEnd: BackEnd, before: number): boolean {
  const shows = showsBetween(backEnd, before, backEnd.clock.now()).map(({ id }) => id);
  return backEnd.store.deleteSome`DELETE FROM live_show_gold WHERE show NOT IN (SELECT value FROM json_each(${shows}))`;
}
