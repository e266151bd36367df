/** The door for what the relay says about ranked duels: read field by field, and trusted from then on. */
import { knownTier } from '@/account/ranking/rankTiers';
import { isOneOf, oneOf, type RawRecord } from '@/base/fields';
import {
  flagOf,
  numberOf,
  numbersOf,
  optionalNumber,
  optionalRecord,
  sentenceOf,
  wholeUpTo,
  wordOf,
} from '@/online/relay/frameFields';
import type {
  Division,
  RankedMatch,
  RankedMsg,
  RankedOutcome,
  RankedReason,
  RankStanding,
  StartMove,
} from './rankedRecords';

/**
 * `players` cuts the list of standings before any of them is read, so a huge record costs no more
 * than eight readings.
 */
const MOST = { side: 4, players: 8 } as const;
const REASONS = ['gap', 'pace', 'mark'] as const;

/**
 * The cast to `Division` rests on the bound of 3 passed here, the highest value that type has.
 * Change the two together.
 */
function readStanding(raw: RawRecord): RankStanding {
  return { tier: knownTier(wordOf(raw.tier)), div: wholeUpTo(raw.div, 3) as Division, pr: numberOf(raw.pr) };
}

/**
 * Strict on purpose of the type: a missing value, `true` or the text "1" all give side 0.
 */
const sideOf = (value: unknown): 0 | 1 => (value === 1 ? 1 : 0);

export function readRankedMatch(raw: RawRecord): RankedMatch {
  const sides = Array.isArray(raw.teams) ? raw.teams : [];
  // The cut comes before the filter, so entries after the eighth do not move up for unusable ones:
  // ten entries with one bad among the first eight leave seven. Keys that are whole numbers come
  // first, in ascending order, as the language lists them.
  const standings = optionalRecord(raw.pr, (byId) =>
    Object.entries(byId)
      .slice(0, MOST.players)
      .map(([id, standing]) => [id, optionalRecord(standing, readStanding)] as const)
      .filter((entry): entry is readonly [string, RankStanding] => entry[1] !== undefined),
  );
  // `|| 1` lifts a side of 0 players to 1, so `T` can be used as a team size without a further
  // check.
  return {
    id: wordOf(raw.id),
    T: wholeUpTo(raw.T, MOST.side) || 1,
    rt: wordOf(raw.rt),
    lw: flagOf(raw.lw),
    rf: flagOf(raw.rf),
    team: sideOf(raw.team),
    teams: [numbersOf(sides[0], MOST.side), numbersOf(sides[1], MOST.side)],
    pr: Object.fromEntries(standings ?? []),
  };
}

/** Null without a time. */
export function readStartMove(raw: RawRecord): StartMove | null {
  // A start needs a positive time on the relay's clock. The remaining time may have run out on the
  // way, so an `in` of -250 becomes 0.
  const at = numberOf(raw.at);
  if (at <= 0) return null;
  return { at, in: Math.max(0, numberOf(raw.in)), wait: numbersOf(raw.wait, MOST.players), fin: flagOf(raw.fin) };
}

/**
 * The kind in `a` picks the shape, and a kind that is not listed gives null, which the caller must
 * handle.
 */
export function readRankedMsg(raw: RawRecord): RankedMsg | null {
  const { a } = raw;
  if (a === 'q') return { a, ...readSearch(raw) };
  if (a === 'err') return { a, code: wordOf(raw.code), text: sentenceOf(raw.text) };
  if (a === 'mark') return { a, team: sideOf(raw.team), in: numberOf(raw.in), d: numberOf(raw.d) };
  if (a === 'back') return { a, ok: raw.ok === 1 ? 1 : 0, fin: flagOf(raw.fin) };
  // This check also narrows `a` to "res", which the object below needs for its type.
  if (a !== 'res') return null;
  // An empty `err` becomes undefined, so its presence alone tells of an error. `team` is not read
  // with `sideOf`, because a missing side must stay undefined here and not turn into side 0.
  return {
    a,
    id: wordOf(raw.id),
    err: sentenceOf(raw.err) || undefined,
    team: isOneOf(raw.team, [0, 1]) ? raw.team : undefined,
    me: optionalRecord(raw.me, readOutcome),
    flags: optionalRecord(raw.flags, ({ left, afk, cheat }) => ({
      left: Boolean(left),
      afk: Boolean(afk),
      cheat: Boolean(cheat),
    })),
    why: optionalRecord(raw.why, readReason),
  };
}

function readSearch(raw: RawRecord) {
  const { pr, lo, hi, n, T, est, w } = raw;
  return {
    pr: numberOf(pr),
    lo: numberOf(lo),
    hi: numberOf(hi),
    n: numberOf(n),
    T: wholeUpTo(T, MOST.side) || 1,
    est: numberOf(est),
    w: numberOf(w),
    casual: Boolean(raw.casual),
  };
}

/**
 * Without a known kind the whole reason is dropped, even if its other fields could be read.
 */
function readReason(raw: RawRecord): RankedReason | undefined {
  const k = oneOf(raw.k, REASONS, undefined);
  return k && { k, team: sideOf(raw.team), gap: optionalNumber(raw.gap), d: optionalNumber(raw.d) };
}

/**
 * Missing flags become false, while the optional numbers may stay undefined, so whoever shows the
 * outcome must expect both.
 */
function readOutcome(raw: RawRecord): RankedOutcome {
  return {
    ...readStanding(raw),
    won: Boolean(raw.won),
    void: Boolean(raw.void),
    wo: Boolean(raw.wo),
    quick: Boolean(raw.quick),
    before: numberOf(raw.before),
    delta: numberOf(raw.delta),
    promo: Boolean(raw.promo),
    demo: Boolean(raw.demo),
    shields: optionalNumber(raw.shields),
    mvp: Boolean(raw.mvp),
    sq: optionalRecord(raw.sq, ({ add, alive, group, clan }) => ({
      add: numberOf(add),
      alive: Boolean(alive),
      group: Boolean(group),
      clan: Boolean(clan),
    })),
    standout: Boolean(raw.standout),
    shield: Boolean(raw.shield),
    strike: Boolean(raw.strike),
    gold: optionalNumber(raw.gold),
    firstWin: Boolean(raw.firstWin),
    winBoard: Boolean(raw.winBoard),
    reward: optionalRecord(raw.reward, ({ tier, gems, gold, items }) => ({
      tier: knownTier(wordOf(tier)),
      gems: optionalNumber(gems),
      gold: optionalNumber(gold),
      items: optionalNumber(items),
    })),
  };
}
