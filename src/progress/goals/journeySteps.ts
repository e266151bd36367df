/** The journey of an account's first races: what each of them brings. One step asks for an online race. */
import type { JourneyStep } from './journeyRecords';

export const LOAN_DAYS = 3;

export const JOURNEY: readonly Omit<JourneyStep, 'id' | 'done' | 'name'>[] = [
  { at: 1, gold: 150 },
  { at: 2, gold: 200 },
  { at: 3, item: 'rim:star5' },
  { at: 4, online: true, gold: 400 },
  { at: 5, gold: 250 },
  { at: 6, car: 'hachi', days: LOAN_DAYS },
  { at: 7, gold: 300 },
  { at: 8, item: 'neon:rgb' },
  { at: 9, gold: 400 },
  { at: 10, item: 'paint:chameleon' },
];
