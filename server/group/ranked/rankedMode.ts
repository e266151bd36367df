// Whether the ranked duel is open, and the drive that opens it: during a preview players say that they want it, and the
// last one who was missing turns it on for everybody.
import type { PledgeView } from '@/group/ranked/rankedRecords';
import type { BackEnd } from '../../BackEnd';
import { defineReasons, refuse, type Worded, worded } from '../../http/reasons';
import { racesDriven } from '../../runs/runLog';
import { storedValue, storeValue } from '../../store/storedValues';

const STORED = 'ranked';
/** Shares of the goal at which everybody is told how far it is. */
const MARKS = [0.25, 0.5, 0.75] as const;
/** Finished runs of any kind before the first duel, and before a pledge. */
export const MIN_RUNS = 3;

const reason = defineReasons({
  'rk.drive.mark': '{n} pilotos já confirmaram o Duelo Ranqueado!',
  'rk.drive.open': 'O Duelo Ranqueado está liberado!',
  'rk.drive.signIn': 'Entre na sua conta para confirmar.',
  'rk.drive.runs': 'Termine {n} corridas para confirmar. Você já terminou {done}.',
});

type Mark = PledgeView['ms'][number] & Worded<'text'>;

interface RankedMode {
  mode: PledgeView['mode'];
  goal: number;
  marks: Mark[];
}

const OPEN: RankedMode = { mode: 'on', goal: 0, marks: [] };

const modeRecord = ({ store }: BackEnd) => storedValue<RankedMode>(store, STORED) ?? OPEN;

export const rankedMode = (backEnd: BackEnd) => modeRecord(backEnd).mode;

/** As far as they count for the first duel. */
export const runsDone = (backEnd: BackEnd, accountId: number) => racesDriven(backEnd, accountId, MIN_RUNS);

export const canRace = (backEnd: BackEnd, accountId: number) => runsDone(backEnd, accountId) >= MIN_RUNS;

/** A preview starts a new drive. */
export function setRankedMode(backEnd: BackEnd, mode: RankedMode['mode'], goal = 0): void {
  const { store } = backEnd;
  store.transaction(() => {
    if (mode === 'preview') store.run`DELETE FROM ranked_pledges`;
    storeValue(store, STORED, { ...OPEN, mode, goal });
  });
}

function hasPledged({ store }: BackEnd, accountId: number): boolean {
  return store.count`SELECT COUNT(*) FROM ranked_pledges WHERE account_id = ${accountId}` > 0;
}

const pledges = ({ store }: BackEnd) => store.count`SELECT COUNT(*) FROM ranked_pledges`;

/** Why this player cannot pledge; undefined when they can. */
function obstacle(backEnd: BackEnd, accountId: number | null) {
  if (accountId === null) return reason('rk.drive.signIn');
  const done = runsDone(backEnd, accountId);
  return done < MIN_RUNS ? reason('rk.drive.runs', { n: MIN_RUNS, done }) : undefined;
}

export function pledgeView(backEnd: BackEnd, accountId: number | null): PledgeView & { i18n?: unknown } {
  const { mode, goal, marks } = modeRecord(backEnd);
  const pledged = accountId !== null && hasPledged(backEnd, accountId);
  const why = pledged ? undefined : obstacle(backEnd, accountId);
  const can = mode === 'preview' && !pledged && !why;
  return { mode, n: pledges(backEnd), goal, ms: marks, pledged, can, ...(why && worded({ why })) };
}

/** Of the goal, in players. */
export function driveMarks(goal: number): number[] {
  return MARKS.map((share) => Math.ceil(share * goal));
}

export interface PledgeAnswer {
  pledged: boolean;
  /** The pledge had been given before. */
  repeat: boolean;
  /** How many have pledged. */
  n: number;
  /** The mode is open. */
  unlocked: boolean;
  /** A mark was reached. */
  changed: boolean;
}

/** Throws the refusal when this player cannot pledge. */
export function pledge(backEnd: BackEnd, accountId: number): PledgeAnswer {
  const { store, clock } = backEnd;
  const drive = modeRecord(backEnd);
  const unlocked = drive.mode === 'on';
  const repeat = hasPledged(backEnd, accountId);
  if (repeat || drive.mode !== 'preview') {
    return { pledged: repeat, repeat, n: pledges(backEnd), unlocked, changed: false };
  }
  const why = obstacle(backEnd, accountId);
  if (why) throw refuse(why);

  store.insert('ranked_pledges', { accountId, at: clock.now() });
  const n = pledges(backEnd);
  const changed = noteMark(backEnd, drive, n);
  return { pledged: true, repeat: false, n, unlocked: n >= drive.goal, changed };
}

/** The last of the pledges opens the mode, and a few before it are told to everybody. Answers whether this is one. */
function noteMark({ store, clock }: BackEnd, drive: RankedMode, n: number): boolean {
  const isOpen = n >= drive.goal;
  const share = driveMarks(drive.goal).lastIndexOf(n);
  if (!isOpen && share < 0) return false;
  const text = isOpen ? reason('rk.drive.open') : reason('rk.drive.mark', { n });
  const k = isOpen ? 'open' : `p${MARKS[share] * 100}`;
  const mark = { k, at: clock.now(), n, goal: drive.goal, ...worded({ text }) };
  storeValue(store, STORED, { ...drive, mode: isOpen ? 'on' : 'preview', marks: [...drive.marks, mark] });
  return true;
}
