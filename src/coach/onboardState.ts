/** What the device remembers of a player's first nights, and the table of the lessons that the coach gives. */
import { asRecord, isOneOf, isRecord, numberIn } from '@/base/fields';
import { isReadable, readJson, readText, writeJson } from '@/base/storage';
import { BEST_KEYS } from '@/core/run/localBests';

export const ONBOARD_KEY = 'corvena.onboard';

export const ONB_STEPS = ['gas', 'lane', 'graze', 'boost', 'flash', 'chase', 'heli'] as const;
export type Lesson = (typeof ONB_STEPS)[number];
/** After the last lesson comes `go`, from which on the run counts. */
export type CoachStep = Lesson | 'go';

/** How long the coach waits for an idle player before it shows how, and how long it then drives. */
export const COACH_IDLE_SECONDS = { gas: 5, lane: 5, graze: 8, boost: 5, flash: 7, chase: 3, heli: 3 } as const;
export const COACH_DEMO_SECONDS = { gas: 3, lane: 5, graze: 9, boost: 3, flash: 7, chase: 99, heli: 99 } as const;
/** Seconds after which a lesson that needs the traffic's help passes without it. */
export const ONB_STEP_TIMEOUT = 45;
/** Seconds to stay ahead of the police without a crash. */
export const ONB_CHASE_HOLD = 8;
/** A player is left alone with the road until they have finished this many races. */
export const ONB_POPUP_RACES = 2;
export const MOST_RACES = 999;

/** The lobby's entries that are announced as new, and from how many races on. */
export const NEW_ENTRIES = { 'btn-garage': 1, 'btn-multiplayer': 1, 'btn-shop': 5, 'btn-pass': 5 } as const;

const MOST_SEEN = 20;
const VETERAN_RACES = 99;
/** What a device holds of somebody who played before this record existed. */
const EARLIER_PLAY = { bests: Object.values(BEST_KEYS), token: 'tavexo.token' } as const;

export interface OnboardState {
  /** Finished on this device. */
  races: number;
  /** The ids of the lobby's entries that have been opened. */
  seen: string[];
  /** `done`: finished or skipped. `steps`: passed in first-time runs, so that a run that was cut short resumes. */
  tut: { done: boolean; steps: Lesson[] };
}

export function veteranState(seen: string[] = Object.keys(NEW_ENTRIES)): OnboardState {
  return { races: VETERAN_RACES, seen, tut: { done: true, steps: [] } };
}

/** A device that cannot remember is never coached unasked: it would be coached on every visit. */
export function readOnboardState(): OnboardState {
  if (!isReadable(ONBOARD_KEY)) return veteranState([]);
  if (readText(ONBOARD_KEY)) return parseState(readJson(ONBOARD_KEY));
  const played = EARLIER_PLAY.bests.some((key) => Number(readText(key)) > 0) || readText(EARLIER_PLAY.token);
  return played ? veteranState() : { races: 0, seen: [], tut: { done: false, steps: [] } };
}

function parseState(stored: unknown): OnboardState {
  if (!isRecord(stored)) return veteranState([]);
  const races = Math.floor(numberIn(Number(stored.races), 0, MOST_RACES, 0));
  const tut = asRecord(stored.tut);
  const done = isRecord(stored.tut) ? tut.done === true : races > 0;
  return {
    races: done ? Math.max(1, races) : races,
    seen: textsOf(stored.seen).slice(0, MOST_SEEN),
    tut: { done, steps: textsOf(tut.steps).filter((step) => isOneOf(step, ONB_STEPS)) },
  };
}

function textsOf(list: unknown): string[] {
  return Array.isArray(list) ? list.filter((entry) => typeof entry === 'string') : [];
}

export function saveOnboardState(state: OnboardState): void {
  writeJson(ONBOARD_KEY, state);
}
