/** How hard the player's rear tyres are working, and what comes of it: smoke, rubber on the road and a squeal. */
import { Vector3 } from 'three';
import { clamp } from '@/base/maths';
import { DriftMeter } from '@/player/drift/DriftMeter';
import { driftSmoke, driftSqueal } from '@/player/drift/DriftModel';
import { driftK, driftYawRate } from '@/player/drift/driftAssist';
import { liveDriftModel } from '@/player/drift/driftModelLink';
import { DRIFT_TUNING } from '@/player/drift/driftTuning';
import type { PlayerCar } from '@/player/PlayerCar';
import { SkiddingWheel, type SkidSample } from '@/render/effects/smoke/SkidMarks';
import { rearTyrePoint } from '@/render/trails/rearTyres';
import { setTireSlip } from '@/sound/world/worldVoices';
import type { Game } from '../Game';
import { type BurnoutState, endBurnout, updateBurnout } from './burnout';
import { markRemoteTyres } from './remoteTyres';
import { burnoutSmoke, nitroMarks, nitroSpin, STRAIGHT_MARKS } from './wheelspin';

/** Only real wheelspin squeals. */
const NITRO_SQUEAL = { from: 0.35, share: 0.8 } as const;
/**
 * Speeds in m/s; `most` is the spin just as the car starts to roll, and it has faded to nothing at
 * `goneAt`.
 */
const LAUNCH_SPIN = { fromPedal: 0.85, fromSpeed: 1, goneAt: 30, most: 0.6, squeal: 0.7 } as const;
const LOCK_UP = { fromSpeed: 20, over: 40, least: 0.35, more: 0.35, smoke: 0.8 } as const;
const SLIDE = { fromVx: 2, over: 7, squeal: 0.75, squealBySwing: 0.35, fullSwing: 1.4 } as const;
const LAUNCH_SQUEAL = 0.9;

/** Also the sample that is handed in for each rear tyre. */
export class TyreMarks implements SkidSample {
  x = 0;
  z = 0;
  smoke = 0;
  mark = 0;
  life = 1;
  squeal = 0;
  /** The rear ones. */
  readonly wheels = [new SkiddingWheel(), new SkiddingWheel()];
  /** Made for the first car on drift tyres. */
  driftHud: DriftMeter | null = null;
}

/**
 * Scratch space, overwritten for each tyre, so that no vector is made per step.
 */
const contact = new Vector3();

/** `scroll` is the speed at which the road passes; `dt` is 0 in a pause. */
export function updateSkid(game: Game, dt: number, scroll: number): void {
  const { player, state } = game;
  const { skid, tyres, burn } = game.effects;
  const tyreModel = liveDriftModel(player) !== null;
  // Ordinary runs on ordinary tyres leave no marks; a countdown counts, so a burnout can be held
  // before the start.
  const active = (game.run.perfRun || tyreModel) && (state === 'running' || state === 'countdown');
  if (!active) {
    endBurnout(game);
    skid.breakTrails();
  } else if (dt > 0) {
    // The order matters: the burnout level feeds the measurement, and the measurement is the
    // sample that `markRoad` lays. The guard on `dt` also keeps `markRemoteTyres` from dividing by
    // 0.
    updateBurnout(game, dt);
    measureTyreWork(player, burn, tyres);
    markRoad(game, dt, scroll);
    markRemoteTyres(game, dt, scroll);
  }
  // Runs in every state, so that what already lies on the road goes on moving with it after the
  // marking has stopped.
  skid.update(dt, scroll, game.rig.camera);
  setTireSlip(game.audio, active ? tyres.squeal : 0);

  // The meter is for changed grip without the tyre model. Once made, it is still updated with
  // null, so it learns that the drift is over.
  const assistedDrift = active && player.perf.grip !== 1 && !tyreModel;
  if (assistedDrift) tyres.driftHud ??= new DriftMeter();
  tyres.driftHud?.update(assistedDrift ? player : null, performance.now());
}

/** Writes smoke, marks and squeal: each follows whatever strains the tyres most. */
export function measureTyreWork(car: PlayerCar, { burnK, burnLaunch }: BurnoutState, work: TyreMarks): void {
  const model = liveDriftModel(car);
  const drifting = driftK(car) > 0 || model?.engaged === true;
  const nitro = car.boosting ? nitroSpin(car.speed) : 0;
  const launch = launchSpin(car);
  const lock = lockUp(car);
  const slide = model ? driftSmoke(model, car.speed) : assistedSlide(car);

  // The strongest cause counts and they are not added up. A burnout can take the smoke above 1, up
  // to 1.4 for a full hold.
  work.smoke = Math.max(nitro, launch, LOCK_UP.smoke * lock, slide, burnoutSmoke(burnK, burnLaunch));

  const rubber = Math.max(nitroMarks(nitro), launch, lock, slide, burnK, burnLaunch);
  // Outside a drift the marks are fainter and shorter-lived: pulling away with a spin of 0.3
  // leaves 0.3 * 0.35 = 0.105.
  work.mark = rubber * (drifting ? 1 : STRAIGHT_MARKS.darkness);
  work.life = drifting ? 1 : STRAIGHT_MARKS.life;

  // How fast the tail swings, full from a yaw rate of 1.4 on; it makes a slide louder.
  const swing = drifting ? Math.min(1, Math.abs(driftYawRate(car)) / SLIDE.fullSwing) : 0;
  const loudest = Math.max(
    nitro > NITRO_SQUEAL.from ? NITRO_SQUEAL.share * nitro : 0,
    LAUNCH_SPIN.squeal * launch,
    slide * (SLIDE.squeal + SLIDE.squealBySwing * swing),
    burnK,
    LAUNCH_SQUEAL * burnLaunch,
    model ? driftSqueal(model, car.speed) : 0,
  );
  // A full slide at full swing comes to 0.75 + 0.35 = 1.1, hence the cap. Locked wheels smoke and
  // mark but add no squeal of their own.
  work.squeal = Math.min(1, loudest);
}

function launchSpin({ boosting, pedal, speed }: PlayerCar): number {
  // Under nitro the spin comes from `nitroSpin` instead, so the two never count together. At 15
  // m/s a floored pedal gives (1 - 15 / 30) * 0.6 = 0.3.
  if (boosting || pedal <= LAUNCH_SPIN.fromPedal || speed <= LAUNCH_SPIN.fromSpeed) return 0;
  return Math.max(0, 1 - speed / LAUNCH_SPIN.goneAt) * LAUNCH_SPIN.most;
}

function lockUp({ braking, speed }: PlayerCar): number {
  if (!braking || speed <= LOCK_UP.fromSpeed) return 0;
  // Starts at 0.35 just above 20 m/s and reaches 0.7 at 60, where it stays; 40 m/s gives 0.525.
  return LOCK_UP.least + LOCK_UP.more * Math.min(1, (speed - LOCK_UP.fromSpeed) / LOCK_UP.over);
}

function assistedSlide(car: PlayerCar): number {
  if (car.speed <= DRIFT_TUNING.minSpeed) return 0;
  // Sideways speed counts from 2 to 9 m/s: 5.5 gives 0.5, which the strength of the drift then
  // scales down.
  return clamp((Math.abs(car.vx) - SLIDE.fromVx) / SLIDE.over, 0, 1) * driftK(car);
}

/** A sample that is too faint leaves nothing and ends the tyre's mark by itself. */
function markRoad({ effects: { skid, tyres }, player: { model } }: Game, dt: number, scroll: number): void {
  if (!model) return;
  for (let tyre = 0; tyre < tyres.wheels.length; tyre++) {
    rearTyrePoint(model, tyre, contact);
    // Both tyres share smoke, mark and life and differ only in place, so x and z must be set
    // before each `emit`.
    tyres.x = contact.x;
    tyres.z = contact.z;
    skid.emit(tyres.wheels[tyre], tyres, dt, scroll);
  }
}
