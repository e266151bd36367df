/** The daily challenge is one road for everybody. It follows from the date alone, so it is there without the server too. */
import { brasiliaDay, endOfDay } from '@/base/brasilia';
import { fnv1a } from '@/base/hashes';

export function dailySeed(timeMs: number): number {
  return fnv1a(`corvena-desafio-${brasiliaDay(timeMs)}`);
}

export function dailyResetAt(timeMs: number): number {
  return endOfDay(brasiliaDay(timeMs));
}
