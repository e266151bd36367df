/** Car progression: while the server has it on, some models wait for an account level. */
import { devOverride } from '@/shell/launch/flagCache';
import { switchOn } from '@/shell/launch/launchSwitches';
import { itemId, type OwnedList } from './ownedItems';

export interface ProgressionCar {
  /** The model, and the level that unlocks it. */
  m: string;
  l: number;
  /** The gems that unlock it sooner. */
  g: number;
  ok: boolean;
}

/** The user record's `pc`. */
export interface Progression {
  cars: readonly ProgressionCar[];
  next?: Pick<ProgressionCar, 'm' | 'l'>;
  /** The player's level. */
  n: number;
}

export function progCarsOn(): boolean {
  return devOverride('prog') ?? switchOn('progCarros');
}

export function isProgLocked(model: string, owned: OwnedList): boolean {
  return owned.includes(itemId('pl', model));
}

export function progEntry(progression: Progression | null | undefined, model: string): ProgressionCar | null {
  return progression?.cars.find((car) => car.m === model) ?? null;
}
