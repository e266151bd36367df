/** The event's sounds wait their turn: one is played in each step, so that no step makes them all. */
import type { WorldEventSound } from '@/sound/cues/sceneCues';
import type { Evento500Scene } from './Evento500Scene';

const WAITING_AT_MOST = 8;

export interface QueuedCue {
  cue: WorldEventSound;
  strength: number;
}

export function play({ sndQ }: Evento500Scene, cue: WorldEventSound, strength = 1): void {
  if (sndQ.length < WAITING_AT_MOST) sndQ.push({ cue, strength });
}

export function flushSound({ sndQ, sound }: Evento500Scene): void {
  const next = sndQ.length > 0 ? sndQ.shift() : undefined;
  if (next) sound(next.cue, next.strength);
}
