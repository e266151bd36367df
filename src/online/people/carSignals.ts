/** The horns and hazard lights of the cars in a match: the player's go to the others, and theirs are heard and seen. */
import { clamp } from '@/base/maths';
import type { Game } from '@/core/Game';
import { playHornAt } from '@/sound/cues/gameCues';
import type { RemoteCar } from '../cars/RemoteCar';
import { findRemote, setHazard } from '../cars/remoteStates';
import { sendSig } from '../relay/clientMessages';

/** How far a horn carries along the road, and how far to the side it is heard on one side alone. */
const HORN = { rangeM: 140, falloff: 1.5, loudest: 0.75, sideM: 8, mostPan: 0.8, gapMs: 300 } as const;

/** When each car's horn was last heard. */
const heardAt = new WeakMap<RemoteCar, number>();

/** Once, at the start. */
export function bindCarSignals({ enfeites, mp }: Game): void {
  enfeites.onSignal = (signal) => sendSig(mp, signal);
}

export function hearSignal(game: Game, id: number, kind: 'horn' | 'haz', value: string | boolean): void {
  const car = findRemote(game.remotes, id);
  if (kind === 'haz') setHazard(game.remotes, id, value === true);
  else if (car && game.settings.hearHorns) hearHorn(game, car, value);
}

function hearHorn({ run, player, audio }: Game, car: RemoteCar, horn: string | boolean): void {
  const now = performance.now();
  if (now - (heardAt.get(car) ?? -Infinity) < HORN.gapMs) return;
  heardAt.set(car, now);
  const nearness = 1 - Math.abs(car.showD - run.distance) / HORN.rangeM;
  if (nearness <= 0) return;
  const pan = clamp((car.showX - player.x) / HORN.sideM, -HORN.mostPan, HORN.mostPan);
  playHornAt(audio, horn, nearness ** HORN.falloff * HORN.loudest, pan);
}
