// Which season of the second pass runs, and when its weeks open. After the last of the five they begin again.
import { keysOf } from '@/base/fields';
import { PASSE2_MISSION_RULES } from '@/progress/pass/passe2/passe2Rules';
import { PASSE2_SEASONS, type Passe2SeasonId } from '@/progress/pass/passe2/passe2Seasons';
import { DAY_MS, timeOf } from '../../time/calendar';

/** Of each season from the second round on. */
const REPEATED_DAYS = 45;

export interface Season {
  /** Its first day, which no other season has. */
  key: string;
  id: Passe2SeasonId;
  start: number;
  end: number;
}

const FIRST_ROUND = keysOf(PASSE2_SEASONS).map((id): Season => {
  const [first, last] = PASSE2_SEASONS[id].days;
  return { key: first, id, start: timeOf(first), end: timeOf(last) + DAY_MS };
});

export const [FIRST_SEASON] = FIRST_ROUND;
const FIRST_ROUND_END = FIRST_ROUND[FIRST_ROUND.length - 1].end;

/** Null before the first. */
export function seasonAt(now: number): Season | null {
  if (now < FIRST_ROUND_END) return FIRST_ROUND.find(({ start, end }) => now >= start && now < end) ?? null;
  const lengthMs = REPEATED_DAYS * DAY_MS;
  const n = Math.floor((now - FIRST_ROUND_END) / lengthMs);
  const start = FIRST_ROUND_END + n * lengthMs;
  const { id } = FIRST_ROUND[n % FIRST_ROUND.length];
  return { key: new Date(start).toISOString().slice(0, 10), id, start, end: start + lengthMs };
}

/** Oldest first. Each begins where the last one ended. */
export function endedSeasons(now: number): Season[] {
  const ended: Season[] = [];
  for (let season: Season | null = FIRST_SEASON; season && season.end <= now; season = seasonAt(season.end))
    ended.push(season);
  return ended;
}

const WEEK_MS = PASSE2_MISSION_RULES.weekDays * DAY_MS;

export const weeksOf = ({ start, end }: Season) => Math.ceil((end - start) / WEEK_MS);

/** Of a week, counted from 1. An open week stays open until the season ends. */
export const weekOpensAt = ({ start }: Season, week: number) => start + (week - 1) * WEEK_MS;
