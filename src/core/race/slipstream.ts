/** The "vácuo": sitting in a rival's wake charges it, and once it holds, the car is pulled along and the nitro fills. */
import { clamp, damp } from '@/base/maths';
import { showToast } from '@/hud/race/Notices';
import { addKick } from '@/player/camera/cameraShake';
import { addBoost } from '@/player/carNitro';
import type { PlayerCar } from '@/player/PlayerCar';
import { trHtml } from '@/shell/text/texts';
import { DRAFT_TUNING, PLAYER_CAR_TUNING, RACHA_TUNING } from '@/track/tuning';
import type { LaneObstacle } from '@/traffic/lanes/laneRules';
import type { Game } from '../Game';
import { isFastRanked } from './rankedRoad';

/** A car whose wake the player may ride in. */
export interface WakeMaker extends LaneObstacle {
  readonly name: string;
}

/** In seconds; it drains faster than it fills. */
const CHARGE = { most: 0.95, drainRate: 2 } as const;
/** The speed added for each metre of gap beyond the one kept, and its bounds. */
const PULL = { perMetre: 0.45, least: -6, most: 7 } as const;
const EASING_RATE = 5;
const KICK_DEG = 2;

export class DraftState {
  /** The car being followed; empty when there is none. */
  draftName = '';
  /** Seconds in its wake. */
  draftCharge = 0;
  /** The player is in a wake right now, and not braking. */
  draftSeen = false;
  /** The slipstream as eye and ear get it, easing between 0 and 1. */
  draftK = 0;

  get charged(): boolean {
    return this.draftCharge >= DRAFT_TUNING.engageTime;
  }
}

/** The other players' cars, in a duel. Their records are refilled every step. */
const duellists: { -readonly [Field in keyof WakeMaker]: WakeMaker[Field] }[] = [];

/** Only a street duel and a ranked one let the players pull each other along. */
export function playersHaveWakes(game: Pick<Game, 'online'>): boolean {
  return game.online.mode === 'racha' || isFastRanked(game);
}

/** A duel has no street rivals, and neither has the career. */
function wakeMakers(game: Game): readonly WakeMaker[] {
  const { remotes, rivals, careerRun } = game;
  if (careerRun.crStart) return careerRun.crStart.run.draftCands();
  if (!playersHaveWakes(game)) return rivals.active;
  let count = 0;
  for (let i = 0; i < remotes.cars.length; i++) {
    const { st, name, group, model, showV } = remotes.cars[i];
    if (st !== 'run') continue;
    duellists[count] ??= { name, x: 0, z: 0, speed: 0, build: model };
    const maker = duellists[count++];
    maker.name = name;
    maker.x = group.position.x;
    maker.z = group.position.z;
    maker.build = model;
    maker.speed = showV;
  }
  duellists.length = count;
  return duellists;
}

export function resetDraft({ draft, player }: Game): void {
  draft.draftName = '';
  draft.draftSeen = false;
  draft.draftCharge = draft.draftK = player.draftSpeed = 0;
}

function gapTo(car: WakeMaker, player: PlayerCar): number {
  return -car.z - (car.build.length + player.length) / 2;
}

/** The nearest car ahead in whose wake the player is. One that is held already reaches further back. */
function findWake(draft: DraftState, cars: readonly WakeMaker[], player: PlayerCar): WakeMaker | null {
  const { minGap, maxGap, releaseGap, lateral } = DRAFT_TUNING;
  let nearest: WakeMaker | null = null;
  for (const car of cars) {
    const gap = gapTo(car, player);
    const reach = draft.charged && car.name === draft.draftName ? releaseGap : maxGap;
    if (gap < minGap || gap > reach || Math.abs(car.x - player.x) > lateral) continue;
    if (!nearest || car.z > nearest.z) nearest = car;
  }
  return nearest;
}

function charge(draft: DraftState, followed: WakeMaker | null, dt: number): void {
  draft.draftSeen = followed !== null;
  if (followed) {
    const before = followed.name === draft.draftName ? draft.draftCharge : 0;
    draft.draftCharge = Math.min(CHARGE.most, before + dt);
    draft.draftName = followed.name;
  } else {
    draft.draftCharge = Math.max(0, draft.draftCharge - CHARGE.drainRate * dt);
    if (draft.draftCharge === 0) draft.draftName = '';
  }
}

function pulledSpeed(leader: WakeMaker, player: PlayerCar, targetSpeed: number): number {
  const { cruise, boostExtra } = player.perf;
  const pull = clamp((gapTo(leader, player) - DRAFT_TUNING.keepGap) * PULL.perMetre, PULL.least, PULL.most);
  const top = targetSpeed * cruise + PLAYER_CAR_TUNING.boostExtra * boostExtra + DRAFT_TUNING.maxOver;
  return Math.min(leader.speed + pull, top);
}

/** `targetSpeed` is the cruise speed of this stretch of road. */
export function updateDraft(game: Game, dt: number, targetSpeed: number): void {
  const { draft, player } = game;
  const wasCharged = draft.charged;
  const leader = findWake(draft, wakeMakers(game), player);
  charge(draft, player.braking ? null : leader, dt);

  const engaged = leader !== null && draft.charged;
  draft.draftK = damp(draft.draftK, engaged ? 1 : 0, EASING_RATE, dt);
  player.draftSpeed = engaged ? pulledSpeed(leader, player, targetSpeed) : 0;
  if (!engaged) return;
  addBoost(player, dt * (game.online.mode === 'racha' ? RACHA_TUNING.draftPerSec : DRAFT_TUNING.boostPerSec));
  if (wasCharged) return;
  showToast(game.hud, trHtml('race.draftOf', { name: leader.name }));
  addKick(game.rig, KICK_DEG);
}
