/** The HUD's place for the distance counter. Few players turn it on, so it is downloaded only for them. */
import { elById } from '@/base/dom/elements';
import type { Hud } from '@/hud/Hud';
import type { Settings } from '@/shell/settings/settings';
import { type MusicMixer, musicBeat } from '@/sound/music/MusicMixer';
import type { DistCounter } from './DistCounter';

const BEAT_EVERY_MS = 2500;

export class CounterSlot {
  counter: DistCounter | null = null;
  /** The unit that the player wants; null for no counter. */
  wanted: Settings['distUnit'] | null = null;
  beatAt = -Infinity;
}

export async function setDistCounter({ distance: slot, root }: Hud, on: boolean, unit: Settings['distUnit']) {
  slot.wanted = on ? unit : null;
  root.classList.toggle('has-counter', on);
  if (slot.counter?.unit === slot.wanted) return;
  slot.counter?.destroy();
  slot.counter = null;
  if (!on) return;
  // A failed download leaves the race without the counter, until the setting is next applied.
  const loaded = await import('./DistCounter').catch(() => null);
  if (loaded && slot.wanted) slot.counter ??= new loaded.DistCounter(elById('hud-stack'), slot.wanted);
}

/** On every step of a race. */
export function runDist({ distance: slot }: Hud, distanceM: number, running: boolean): void {
  slot.counter?.set(distanceM, running);
}

export function restDist({ distance: slot }: Hud): void {
  slot.counter?.rest();
}

/** On every step of a running race; now and then it tells the counter where the music's beat is. */
export function distBeat({ distance: slot }: Hud, music: MusicMixer): void {
  if (!slot.counter || performance.now() - slot.beatAt < BEAT_EVERY_MS) return;
  slot.beatAt = performance.now();
  slot.counter.beat(musicBeat(music));
}
