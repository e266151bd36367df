/** In every step of a race: the sights around the road, what trails behind the cars, and the jumps of a glitching picture. */
import { randRange } from '@/base/maths';
import type { LiveGame } from './LiveGame';
import { fireworkBoom, toyWhistle } from './liveCues';
import { glitchHit } from './liveOverlay';

/** How far behind the middle of a car its sparks fall, and how many of them. */
const RAINBOW = { backM: 2.4, own: 0.8, others: 0.6 } as const;
const TOY_NITRO = { backM: 2.2, own: 1.6, others: 1.2 } as const;
const PARADE = { backM: 2.4, rate: 0.9, far: -140, near: 20 } as const;
/** On the layer's clock, a sound is not heard again before so many seconds are over. */
const WHISTLE = { volume: 0.045, everyS: 1.5 } as const;
const BOOM = { volume: 0.035, everyS: 0.35 } as const;
const GLITCH_EVERY_S = [7, 12] as const;

export class RoadFx {
  /** The player burnt nitro in the last step. */
  boostWas = false;
  whistleAt = Number.NEGATIVE_INFINITY;
  boomAt = Number.NEGATIVE_INFINITY;
}

export function updateEventFx(live: LiveGame, dt: number, distance: number, running: boolean): void {
  const { world, onSet, game, clock, roadFx } = live;
  const hasBurst = world.update(dt, distance, onSet, game.worldDistance);
  if (hasBurst && running && clock - roadFx.boomAt >= BOOM.everyS) {
    roadFx.boomAt = clock;
    fireworkBoom(game.audio, BOOM.volume);
  }
  trailPlayer(live, dt, distance, running);
  trailOthers(live, dt, distance);
  if (onSet.has('police_parade')) trailParade(live, dt, distance);
  if (live.glitchShown) jump(live, dt);
}

function trailPlayer(
  { onSet, game, trails, clock, roadFx }: LiveGame,
  dt: number,
  distance: number,
  running: boolean,
): void {
  const wasBoosting = roadFx.boostWas;
  const drives = running && game.remotes.watchId === null;
  roadFx.boostWas = drives && game.player.boosting;
  if (drives && onSet.has('rainbow')) {
    trails.emitRainbow(distance - RAINBOW.backM, game.player.x, dt, 'rainbow', RAINBOW.own);
  }
  if (!roadFx.boostWas || !onSet.has('toy_nitro')) return;
  trails.emitRainbow(distance - TOY_NITRO.backM, game.player.x, dt, 'toy', TOY_NITRO.own);
  if (wasBoosting || clock - roadFx.whistleAt <= WHISTLE.everyS) return;
  roadFx.whistleAt = clock;
  toyWhistle(game.audio, WHISTLE.volume);
}

function trailOthers({ onSet, game, trails }: LiveGame, dt: number, distance: number): void {
  const hasRainbow = onSet.has('rainbow');
  const hasToys = onSet.has('toy_nitro');
  if (!hasRainbow && !hasToys) return;
  for (const { id, st, boosting, group } of game.remotes.cars) {
    if (st !== 'run' || !group.visible || id === game.remotes.watchId) continue;
    const { x, z } = group.position;
    if (hasRainbow) trails.emitRainbow(distance - z - RAINBOW.backM, x, dt, 'rainbow', RAINBOW.others);
    if (hasToys && boosting) trails.emitRainbow(distance - z - TOY_NITRO.backM, x, dt, 'toy', TOY_NITRO.others);
  }
}

function trailParade({ game, trails }: LiveGame, dt: number, distance: number): void {
  for (const { build, x, z } of game.traffic.cars) {
    if (!build.siren || z < PARADE.far || z > PARADE.near) continue;
    trails.emitRainbow(distance - z - PARADE.backM, x, dt, 'toy', PARADE.rate);
  }
}

function jump(live: LiveGame, dt: number): void {
  live.glitchT -= dt;
  if (live.glitchT > 0) return;
  live.glitchT = randRange(GLITCH_EVERY_S[0], GLITCH_EVERY_S[1]);
  glitchHit();
}
