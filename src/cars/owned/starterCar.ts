/** The first car that a new player dresses and keeps. The device remembers it until the server has recorded it. */
import { asRecord, isFiniteNumber, oneOf } from '@/base/fields';
import { readJson, writeJson } from '@/base/storage';
import type { CarPerf, Induction } from '@/cars/upgrades/carPerf';
import { switchOn } from '@/shell/launch/launchSwitches';
import { perfAsStarter, STARTERS, starterInduction } from './starters';

const STARTER_KEY = 'corvena.starter';

export interface StarterChoice {
  model: string;
  ind: Induction;
  /** When it was chosen. */
  at: number;
  /** The player has finished dressing it. */
  built?: true;
  /** `ok`: the server holds the account's starter. `old`: it refused, as the account is not new. */
  claim?: 'ok' | 'old';
  /** Whose claim that was, by the device's key: the next player on the device has one too. */
  by?: string;
}

/** Stands in for a storage that refused the last write. */
let unstored: StarterChoice | null = null;

export function starterCarModel(): string {
  return switchOn('progCarros') ? 'aero' : 'falke8';
}

function store(choice: StarterChoice): void {
  unstored = writeJson(STARTER_KEY, choice) ? null : choice;
}

export function readStarter(): StarterChoice | null {
  const raw = asRecord(unstored ?? readJson(STARTER_KEY));
  const starter = STARTERS.find(({ model }) => model === raw.model);
  if (!starter) return null;
  const choice: StarterChoice = { ...starter, at: isFiniteNumber(raw.at) ? raw.at : 0 };
  const claim = oneOf(raw.claim, ['ok', 'old'], null);
  if (raw.built === true) choice.built = true;
  if (claim) choice.claim = claim;
  if (typeof raw.by === 'string') choice.by = raw.by;
  return choice;
}

/** The first choice stands for good, whatever is asked later. */
export function chooseStarter(model: string): StarterChoice | null {
  const ind = starterInduction(model);
  if (!ind) return null;
  if (!readStarter()) store({ model, ind, at: Date.now() });
  return readStarter();
}

export function patchStarter(fields: Pick<StarterChoice, 'built' | 'claim' | 'by'>): void {
  const choice = readStarter();
  if (choice) store({ ...choice, ...fields });
}

/** The server has yet to hear of the first car, and of the parts that stay on it. */
export function isStarterUnclaimed(): boolean {
  const choice = readStarter();
  return choice !== null && !choice.claim;
}

/** What a guest's starter car carries; null for any other model. */
export function starterPerf(model: string): CarPerf | null {
  const choice = readStarter();
  return choice?.model === model ? perfAsStarter(choice.ind) : null;
}

/** An account that has its starter need not dress one on this device. Answers whether that was news. */
export function adoptAccountStarter({ starter }: { starter?: string | null }): boolean {
  if (!starter || readStarter()?.built || !chooseStarter(starter)) return false;
  patchStarter({ built: true, claim: 'ok' });
  return true;
}

export function hasPlayed({ races = 0, best = 0, runsDone = 0 }): boolean {
  return races > 0 || best > 0 || runsDone > 0;
}
