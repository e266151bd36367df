/**
 * Asks the store to show its rating sheet: only after a happy moment, only in a quiet menu, and seldom. Whether the
 * sheet then appears is the store's decision.
 */
import { isLaidOut } from '@/base/dom/elements';
import { DAY_MS, MINUTE_MS } from '@/base/durations';
import { asRecord, isFiniteNumber } from '@/base/fields';
import { twoDigits } from '@/base/maths';
import { readRecord, writeJson } from '@/base/storage';
import { switchOn } from '@/shell/launch/launchSwitches';
import { inAppShell, isStoreBuild } from './appShell';
import { callPlugin, hasPlugin } from './shellBridge';

const PLUGIN = 'CorvenaReview';
const LOG_KEY = 'corvena.avaliacao';
const KEPT_ASKS = 6;
const TICK_MS = 500;

const RATING_RULES = {
  minRaces: 5,
  minDays: 1,
  gapMs: 60 * DAY_MS,
  perYear: 3,
  yearMs: 365 * DAY_MS,
  /** A happy moment lasts this long. */
  momentMs: 20 * MINUTE_MS,
  /** A ranked loss spoils a new level for this long. */
  lossMs: 5 * MINUTE_MS,
  /** In metres. Beating a shorter record is no feat. */
  minRecordBest: 500,
  idleMs: 2000,
} as const;

/** The levels worth a cheer; past these, every fiftieth. */
const MILESTONES = { early: [5, 10, 20, 30, 40, 75], thenEvery: 50 } as const;

interface RatingLog {
  /** The first and the latest day of play, by the device's calendar, and how many there have been. */
  first: string;
  last: string;
  days: number;
  /** When the store was asked. */
  asks: number[];
}

interface HappyMoment {
  why: 'recorde' | 'nivel' | 'ranqueada';
  at: number;
}

interface RatingHost {
  /** The lobby is on screen and nothing covers it. */
  menuFree(): boolean;
  racesStarted(): number;
  /** The store has taken the wish, whether or not it shows its sheet. */
  onAsked(): void;
}

const rating = {
  host: null as RatingHost | null,
  moment: null as HappyMoment | null,
  ticker: undefined as ReturnType<typeof setInterval> | undefined,
  /** Null while the menu is not free. */
  freeSince: null as number | null,
  asking: false,
  lostAt: -Infinity,
};

const hasReviewPlugin = (): boolean => inAppShell() && isStoreBuild() && hasPlugin(PLUGIN);

export function setRatingHost(host: RatingHost): void {
  rating.host = host;
  if (hasReviewPlugin()) notePlayDay();
}

/** At the end of every run. */
export function ratingOnRun(newRecord: boolean, bestBefore: number): void {
  if (newRecord && bestBefore >= RATING_RULES.minRecordBest) raiseMoment('recorde');
  else dropMoment();
}

export function ratingOnLevel(from: number, to: number): void {
  const { early, thenEvery } = MILESTONES;
  const crossed =
    early.some((level) => from < level && level <= to) || Math.floor(to / thenEvery) > Math.floor(from / thenEvery);
  if (from > 0 && crossed && Date.now() - rating.lostAt >= RATING_RULES.lossMs) raiseMoment('nivel');
}

export function ratingOnRanked(won: boolean): void {
  rating.lostAt = won ? -Infinity : Date.now();
  if (won) raiseMoment('ranqueada');
  else dropMoment();
}

/** Why the store must not be asked now; empty when it may be. */
export function ratingBlockReason(
  log: RatingLog | null,
  now: number,
  races: number,
  moment: HappyMoment | null,
): string {
  if (!moment || moment.at > now || now - moment.at > RATING_RULES.momentMs) return 'sem momento feliz';
  if (!log) return 'sem dias';
  if (races < RATING_RULES.minRaces) return 'poucas corridas';
  if (log.days < RATING_RULES.minDays) return 'poucos dias';
  if (asksOfTheYear(log, now).length >= RATING_RULES.perYear) return 'limite do ano';
  const sinceLastMs = now - Math.max(...log.asks);
  if (sinceLastMs < 0) return 'relógio voltou';
  return sinceLastMs < RATING_RULES.gapMs ? 'intervalo' : '';
}

function asksOfTheYear({ asks }: RatingLog, now: number): number[] {
  return asks.filter((at) => at <= now && now - at < RATING_RULES.yearMs);
}

function readLog(): RatingLog | null {
  const { first, last, days, asks } = readRecord(LOG_KEY);
  if (typeof first !== 'string' || typeof last !== 'string') return null;
  return {
    first,
    last,
    days: Math.max(1, Math.floor(Number(days)) || 1),
    asks: Array.isArray(asks) ? asks.filter(isFiniteNumber).slice(-KEPT_ASKS) : [],
  };
}

function notePlayDay(): void {
  const now = new Date();
  const today = [now.getFullYear(), now.getMonth() + 1, now.getDate()].map(twoDigits).join('-');
  const log = readLog() ?? { first: today, last: '', days: 0, asks: [] };
  if (log.last !== today) writeJson(LOG_KEY, { ...log, last: today, days: log.days + 1 });
}

function raiseMoment(why: HappyMoment['why']): void {
  const { host } = rating;
  if (!host || !switchOn('avaliacao') || !hasReviewPlugin()) return;
  rating.moment = { why, at: Date.now() };
  rating.freeSince = null;
  rating.ticker ??= setInterval(() => tick(host), TICK_MS);
}

function dropMoment(): void {
  clearInterval(rating.ticker);
  rating.ticker = undefined;
  rating.moment = null;
}

function tick(host: RatingHost): void {
  const { moment } = rating;
  const now = Date.now();
  if (!moment || rating.asking || now - moment.at > RATING_RULES.momentMs) {
    dropMoment();
  } else if (document.hidden || !host.menuFree() || screenBlocked()) {
    rating.freeSince = null;
  } else {
    rating.freeSince ??= now;
    if (now - rating.freeSince >= RATING_RULES.idleMs) void ask(host, moment, now);
  }
}

function screenBlocked(): boolean {
  return (
    document.querySelector('.lvup') !== null || [...document.querySelectorAll('[aria-modal="true"]')].some(isLaidOut)
  );
}

async function ask(host: RatingHost, moment: HappyMoment, now: number): Promise<void> {
  const log = readLog();
  dropMoment();
  if (!log || !switchOn('avaliacao') || ratingBlockReason(log, now, host.racesStarted(), moment)) return;
  // Written first, so that an app which dies under the sheet has asked all the same.
  writeJson(LOG_KEY, { ...log, asks: [...asksOfTheYear(log, now), now] });
  rating.asking = true;
  const reply = await callPlugin(PLUGIN, 'request', {});
  rating.asking = false;
  if (reply.ok && asRecord(reply.answer).asked === true) host.onAsked();
}
