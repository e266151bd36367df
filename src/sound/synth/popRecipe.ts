/** What an exhaust pop is made of. The same recipe is played live for the player and rendered ahead for other cars. */
import { between, type Random } from '@/base/seededGenerators';
import type { Sweep, Tone } from '../oneShots';

/** The burst of gas. */
export function popBlast(random: Random, strength: number, level: number): Sweep {
  const hz = between(random, 1300, 2100);
  return { filter: 'bandpass', hz, toHz: 450, dur: 0.07 + 0.05 * strength, peak: level, q: 0.9, offset: random() };
}

/** The ring of the pipe. A deeper one rings longer. */
export function popThump(thumpHz: number, strength: number, level: number): Tone {
  const dur = 0.1 + 3 / thumpHz;
  return { wave: 'sine', hz: thumpHz + 40 * strength, toHz: 0.38 * thumpHz, dur, peak: 0.95 * level };
}

export function softCrackles(crackle: number): number {
  return Math.floor(crackle / 3);
}

/** The ticks that follow. */
export function popCrackles(random: Random, hard: boolean, crackle: number, level: number): Sweep[] {
  const length = hard ? crackle + Math.floor(3 * random()) : softCrackles(crackle);
  return Array.from({ length }, (_, index) => {
    const delay = 0.03 + index * between(random, 0.022, 0.05);
    return { filter: 'highpass', hz: 3500, toHz: 1700, dur: 0.025, peak: 0.45 * level, delay, offset: random() };
  });
}
