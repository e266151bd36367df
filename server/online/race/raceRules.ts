// What tells the modes apart: the order of the racers, and when a race is decided before all of them are out.
import { clamp } from '@/base/maths';
import { ONLINE_GOAL } from '@/online/roomRules';
import { SECOND_MS } from '../../time/calendar';
import type { RaceMode } from '../frames/clientFrames';
import type { ServerFrame } from '../frames/serverFrames';
import type { Racer } from './Racer';
import { isShort } from './wins';

/** How long the others may drive on behind the first one across the line. */
const AFTER_WINNER_SECONDS = 30;
const MARK = { metresPerSecond: 25, extraSeconds: 5, leastSeconds: 6, mostSeconds: 20 } as const;
const POLICE = { behindMetres: 400, comeAfterSeconds: 10, bustAfterSeconds: 25 } as const;

/** For the last ones left to pass the mark of a crash so far ahead. */
export function secondsToPass(gapMetres: number): number {
  return clamp(gapMetres / MARK.metresPerSecond + MARK.extraSeconds, MARK.leastSeconds, MARK.mostSeconds);
}

/** A race as its rules see it. */
export interface Field {
  readonly racers: readonly Racer[];
  readonly goAt: number;
  broadcast(frame: ServerFrame): void;
}

export interface RaceRules {
  /** In metres; 0 for none. */
  goal: number;
  /** Of two racers who have neither finished nor left, negative when the first is the better. */
  compare(a: Racer, b: Racer): number;
  /** Does what the race's clock sets off, and answers whether the race is decided. */
  judge(seconds: number): boolean;
  /** Whether the last one left was given a mark to pass. */
  hadMark(): boolean;
  /** Whoever leaves is placed by the distance that they had, and not last. */
  keepsLeavers?: boolean;
}

const stillRacing = ({ racers }: Field) => racers.filter(({ reason }) => reason === null);
const byDistance = (a: Racer, b: Racer) => b.driven - a.driven;

/** Whoever is the only one on the road of a race that had several. */
function lastOneLeft(field: Field): Racer | undefined {
  const racing = stillRacing(field);
  return racing.length === 1 && field.racers.length > 1 ? racing[0] : undefined;
}

/** When somebody last went out. */
const lastOutAt = ({ racers }: Field) => Math.max(...racers.map(({ time }) => time));

function toTheLine({ racers }: Field): RaceRules {
  return {
    goal: ONLINE_GOAL.metres,
    compare: byDistance,
    judge: (seconds) =>
      racers.some(({ reason, time }) => reason === 'finish' && seconds - time >= AFTER_WINNER_SECONDS),
    hadMark: () => false,
  };
}

/** To the line, but the last one left wins only by coming farther than all who crashed, and has little time for it. */
function classic(field: Field): RaceRules {
  const line = toTheLine(field);
  let deadline: number | undefined;

  function setMark(survivor: Racer, holder: Racer, seconds: number): number {
    const given = secondsToPass(holder.driven - survivor.driven);
    const [{ id, name }, chaser] = [holder.car.entry, survivor.car.entry];
    const times = { in: given * SECOND_MS, until: field.goAt + (seconds + given) * SECOND_MS };
    const names = { holder: id, holderName: name, surv: chaser.id, survName: chaser.name };
    field.broadcast({ t: 'cmk', d: holder.driven, ...times, ...names });
    return seconds + given;
  }

  function judge(seconds: number): boolean {
    const survivor = lastOneLeft(field);
    // Somebody is back who seemed gone: the mark stands no longer, and the next one is given its own time.
    if (stillRacing(field).length > 1) deadline = undefined;
    if (!survivor || field.racers.some(({ reason }) => reason === 'finish')) return line.judge(seconds);
    const [holder] = field.racers.filter(({ reason, hasLeft }) => reason !== null && !hasLeft).sort(byDistance);
    // Whom all the others have left at once has beaten nobody, and drives on to the line.
    if (!holder) return !isShort(lastOutAt(field));
    if (survivor.driven > holder.driven) return true;
    if (deadline === undefined && survivor.isAwaited(lastOutAt(field))) return false;
    deadline ??= setMark(survivor, holder, seconds);
    return seconds >= deadline;
  }

  return { ...line, judge, hadMark: () => deadline !== undefined };
}

/** The last one on the road wins, and the police see to it that nobody gets there by crawling. */
function survival(field: Field): RaceRules {
  const stragglers = new Map<Racer, { since: number; chased: boolean }>();

  function police(racer: Racer, isBehind: boolean, seconds: number): void {
    const straggler = stragglers.get(racer) ?? { since: seconds, chased: false };
    const behindFor = isBehind ? seconds - straggler.since : 0;
    const chased = behindFor >= POLICE.comeAfterSeconds;
    if (chased !== straggler.chased) racer.player?.send({ t: 'cop', on: chased });
    if (isBehind) stragglers.set(racer, { since: straggler.since, chased });
    else stragglers.delete(racer);
    if (behindFor < POLICE.bustAfterSeconds) return;
    racer.player?.send({ t: 'busted' });
    racer.end('busted', seconds);
  }

  const lasted = ({ reason, time }: Racer) => (reason === null ? Number.MAX_VALUE : time);
  return {
    goal: 0,
    compare: (a, b) => lasted(b) - lasted(a) || byDistance(a, b),
    judge(seconds) {
      const racing = stillRacing(field);
      const lead = Math.max(...racing.map(({ driven }) => driven));
      for (const racer of racing) police(racer, lead - racer.driven >= POLICE.behindMetres, seconds);
      return lastOneLeft(field)?.isAwaited(lastOutAt(field)) === false;
    },
    hadMark: () => false,
  };
}

export function rulesOf(mode: RaceMode, isClassic: boolean, field: Field): RaceRules {
  if (mode !== 'survival') return toTheLine(field);
  return isClassic ? classic(field) : survival(field);
}

/** Best first: who finished, by time; then as the mode has it; last, who left. */
export function inOrder(racers: readonly Racer[], rules: RaceRules): Racer[] {
  const isLast = ({ reason, isImpossible }: Racer) => reason === 'left' && (isImpossible || !rules.keepsLeavers);
  const group = (racer: Racer) => Number(isLast(racer)) - Number(racer.reason === 'finish');
  return [...racers].sort(
    (a, b) => group(a) - group(b) || (a.reason === 'finish' ? a.time - b.time : rules.compare(a, b)),
  );
}
