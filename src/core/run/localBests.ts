/** The best distances driven on this device, and keeping a new one however the run ends. */
import { readText, writeText } from '@/base/storage';
import type { Game } from '../Game';
import { isPlainRun } from '../gameQueries';
import { RUN_STATES } from '../gameStates';
import { phantomActive } from '../race/specialPowers';
import type { RunMode } from './RunState';

export const BEST_KEYS = { classic: 'tavexo.best', chase: 'corvena.bestChase' } as const;
/** Where the device, and an account too, keeps each mode's record. */
export const BEST_FIELDS = { classic: 'best', chase: 'bestChase' } as const;

/** Beating or nearly beating a shorter record than this is not worth a word. */
export const RECORD_WORTH_CHASING_M = 300;

/** In whole metres. */
export class LocalBests {
  best = loadScore(BEST_KEYS.classic);
  bestChase = loadScore(BEST_KEYS.chase);
}

function loadScore(key: string): number {
  const score = Number(readText(key));
  return Number.isFinite(score) ? Math.max(0, score) : 0;
}

/** The record that the run is driven against. */
export function bestOfRun({ bests, runMode }: Game): number {
  return bests[BEST_FIELDS[runMode]];
}

/** A run with a power that others lack sets no record, nor does one in which time is slow or crashes are forgiven. */
export function isRanked(game: Game): boolean {
  return isPlainRun(game) && !game.run.hyperRun && !phantomActive(game);
}

/** The daily challenge is ranked, but among its own kind. */
export function countsForRecord(game: Game): boolean {
  return isRanked(game) && !game.dailyRun;
}

/** Takes over an account's record when it is the longer one. Answers whether it was. */
export function raiseBest({ bests }: Game, mode: RunMode, distanceM: number): boolean {
  const field = BEST_FIELDS[mode];
  const metres = Math.floor(distanceM);
  if (metres <= bests[field]) return false;
  bests[field] = metres;
  writeText(BEST_KEYS[mode], String(metres));
  return true;
}

/** Stores the run's distance when it is a record, and answers whether it was. */
function storeRecord(game: Game): boolean {
  const { distance } = game.run;
  if (!countsForRecord(game) || distance <= bestOfRun(game)) return false;
  writeText(BEST_KEYS[game.runMode], String(Math.floor(distance)));
  return true;
}

/** For a run that is over. Answers whether it set a record. */
export function keepRecord(game: Game): boolean {
  if (!storeRecord(game)) return false;
  game.bests[BEST_FIELDS[game.runMode]] = Math.floor(game.run.distance);
  return true;
}

/** The page may be about to die. Only the stored value changes, so a run that goes on still earns its "Novo recorde!". */
export function stashRecord(game: Game): void {
  if (RUN_STATES.has(game.state)) storeRecord(game);
}
