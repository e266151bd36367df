// What live modifiers add to a finished run. The game tells how many gifts it caught; the time that the run spent in a
// rain says how many there can have been.
import { brasiliaDay } from '@/base/brasilia';
import { LIVE_MOD_NAMES } from '@/live/liveMods';
import type { BackEnd } from '../../BackEnd';
import { worded } from '../../http/reasons';
import type { Run } from '../../runs/runLog';
import { SECOND_MS } from '../../time/calendar';
import { earn } from '../../wallet/ledger';
import { addGoldInShow, showsBetween, titleReason } from './liveShows';
import { type LiveSpan, rainBetween, spansBetween } from './liveSpans';
import { noteTaken, takenOn } from './liveTakings';
import { GIFTS, LIVE_PAY, SCRATCHES } from './liveTuning';

/** Caught gifts by the id of their modifier, as the game reports them. */
export type CaughtGifts = Readonly<Record<string, number>>;

/** So much more or less than the server's a game takes a modifier's time to be. */
const BLUR_MS = 5 * SECOND_MS;

type Timed = Pick<Run, 'startedAt' | 'seconds'>;
type Period = Pick<LiveSpan, 'start' | 'until'>;

interface Earned {
  span: LiveSpan;
  n: number;
}

const endOf = ({ startedAt, seconds }: Timed): number => startedAt + seconds * SECOND_MS;
const multOf = ({ mod }: LiveSpan): number => LIVE_PAY[mod]?.mult ?? 1;
const sumOf = (earned: readonly Earned[]): number => earned.reduce((sum, { n }) => sum + n, 0);

function sharedMs(run: Timed, { start, until }: Period): number {
  return Math.max(0, Math.min(endOf(run), until) - Math.max(run.startedAt, start));
}

function shareOf(run: Timed, period: Period): number {
  return sharedMs(run, period) / (run.seconds * SECOND_MS);
}

/** By how much the run's gold is multiplied. Each moment counts with the highest multiplier that it had. */
export function goldFactor(backEnd: BackEnd, run: Timed): number {
  const spans = spansBetween(backEnd, run.startedAt, endOf(run)).filter((span) => multOf(span) > 1);
  const ends = spans.flatMap(({ start, until }) => [start, until]);
  const turns = [run.startedAt, ...ends, endOf(run)].sort((a, b) => a - b);
  return turns.slice(1).reduce((factor, until, index) => {
    const piece = { start: turns[index], until };
    const mults = spans.filter((span) => span.start <= piece.start && span.until >= until).map(multOf);
    return factor + shareOf(run, piece) * (Math.max(1, ...mults) - 1);
  }, 1);
}

/**
 * Pays gifts and gems, and notes what the run has brought in a show.
 * @param gold the run's, and how much of it a multiplier has added
 */
export function payLiveMods(backEnd: BackEnd, run: Run, caught: CaughtGifts, gold: { all: number; added: number }) {
  const spans = spansBetween(backEnd, run.startedAt - BLUR_MS, endOf(run) + BLUR_MS);
  const rains = [...spans, ...rainBetween(backEnd, run.accountId, run.startedAt, endOf(run))];
  const gifts = payGifts(backEnd, run, caught, rains);
  const gems = payScratches(backEnd, run, spans);
  noteShowGold(backEnd, run, gold.all, gifts);

  const multiplier = spans.find((span) => multOf(span) > 1);
  const added = multiplier ? [{ span: multiplier, n: gold.added }] : [];
  return [...added, ...gifts, ...gems]
    .filter(({ n }) => n > 0)
    .map(({ span: { mod, show }, n }) => {
      const evt = show && titleReason(show);
      const paid = { n, cur: LIVE_PAY[mod]?.cur ?? 'gold', evt: show?.title ?? '', name: LIVE_MOD_NAMES[mod] };
      return { ...paid, ...(evt && worded({ evt })) };
    });
}

function payGifts(backEnd: BackEnd, run: Run, caught: CaughtGifts, spans: readonly LiveSpan[]): Earned[] {
  const { accountId, seconds, startedAt } = run;
  const day = brasiliaDay(startedAt);
  // Two rains at a time bring no more gifts than one.
  let left = Math.min(Math.floor(seconds / GIFTS.every), GIFTS.cap - takenOn(backEnd, accountId, day, 'gift_rain'));
  const rains = new Map(spans.filter(({ mod }) => mod === 'gift_rain').map((span) => [span.id, span]));
  return [...rains.values()].map((span) => {
    const visits = spans.filter(({ id }) => id === span.id);
    const rainedMs = visits.reduce((sum, { start, until }) => {
      return sum + sharedMs(run, { start: start - BLUR_MS, until: until + BLUR_MS });
    }, 0);
    const claimed = Object.hasOwn(caught, span.id) ? caught[span.id] : 0;
    const count = Math.max(0, Math.min(claimed, left, Math.floor(rainedMs / SECOND_MS / GIFTS.every)));
    left -= count;
    return take(backEnd, run, span, count);
  });
}

function payScratches(backEnd: BackEnd, run: Run, spans: readonly LiveSpan[]): Earned[] {
  const span = spans.find(({ mod }) => mod === 'gem_tavexo');
  if (!span) return [];
  const left = SCRATCHES.cap - takenOn(backEnd, run.accountId, brasiliaDay(run.startedAt), 'gem_tavexo');
  const count = Math.floor((run.nearMisses * shareOf(run, span)) / SCRATCHES.every);
  return [take(backEnd, run, span, Math.max(0, Math.min(count, left)))];
}

function take(backEnd: BackEnd, { accountId, startedAt }: Run, span: LiveSpan, count: number): Earned {
  const { cur, unit } = span.mod === 'gem_tavexo' ? SCRATCHES : GIFTS;
  if (count > 0) {
    noteTaken(backEnd, accountId, brasiliaDay(startedAt), span.mod, count);
    earn(backEnd, accountId, cur, count * unit, `live:${span.id}`);
  }
  return { span, n: count * unit };
}

function noteShowGold(backEnd: BackEnd, run: Run, gold: number, gifts: readonly Earned[]): void {
  for (const show of showsBetween(backEnd, run.startedAt, endOf(run))) {
    const ofShow = gifts.filter(({ span }) => span.show?.id === show.id);
    const earned = Math.round(gold * shareOf(run, show)) + sumOf(ofShow);
    if (earned > 0) addGoldInShow(backEnd, run.accountId, show.id, earned);
  }
}
