/** Everything that flies, glows or smokes around the player's car: made once, moved by each step, swept for each run. */
import { Group, type Object3D } from 'three';
import { clamp } from '@/base/maths';
import { setShown } from '@/player/carLights';
import { SpeedFx } from '@/render/effects/air/SpeedFx';
import { CrashDebris } from '@/render/effects/smoke/CrashDebris';
import { SkidMarks } from '@/render/effects/smoke/SkidMarks';
import { flameBits, updateFlameBits } from '@/render/effects/sparks/flameBits';
import { SparkEmitter } from '@/render/effects/sparks/SparkEmitter';
import { TrailFx, type TrailInput } from '@/render/trails/TrailFx';
import { BurnoutState } from '../car/burnout';
import { TyreMarks, updateSkid } from '../car/tyreMarks';
import type { Game } from '../Game';

/** How much of the nitro's speed streaks a slipstream shows. */
const SLIPSTREAM_RUSH = 0.6;
const SPARK_POOL = 160;
const RUSHING = { low: { streaks: 40, grains: 50 }, usual: { streaks: 90, grains: 140 } } as const;
/** A new road makes the distance jump; nothing that lies on the road may be flung after it. */
const FASTEST_SCROLL = 160;

export class RaceEffects {
  readonly fx: SpeedFx;
  readonly sparks = new SparkEmitter(SPARK_POOL);
  readonly crashFx = new CrashDebris();
  readonly skid = new SkidMarks();
  readonly trail = new TrailFx();
  readonly tyres = new TyreMarks();
  readonly burn = new BurnoutState();

  /** What flies past the car and trails behind it: it would hang in the cabin of whoever sits inside. */
  readonly outside = new Group();
  /** What is drawn around the origin, and must be told which carriageway of a fork the player is on. */
  readonly followers: readonly Object3D[];
  readonly trailInput: TrailInput = { scroll: 0, boosting: false, throttle: false };
  /** The world distance at the step before. */
  trailPrevD = 0;

  constructor(low: boolean) {
    const { streaks, grains } = low ? RUSHING.low : RUSHING.usual;
    this.fx = new SpeedFx(streaks, grains);
    this.outside.add(this.fx.group, this.trail.group);
    this.followers = [this.fx.group, this.sparks.points, this.trail.group];
  }
}

/** Puts the effects into the scene, and hangs the look's trail on every model that the car wears. */
export function wireEffects({ scene, effects, player }: Game): void {
  const { outside, sparks, crashFx, trail, skid } = effects;
  const { model, slot } = player;
  scene.add(outside, sparks.points, flameBits, crashFx.group, skid.group);
  slot.onModel = (worn, look) => trail.attach(look.trail, worn);
  if (model && slot.shown) slot.onModel(model, slot.shown.look);
}

/** After the car has moved, and before the camera does. */
export function stepEffects(game: Game): void {
  moveAir(game);
  const scroll = measureScroll(game);
  if (!game.siege.cercoOn && game.state !== 'spectating') layTrail(game, scroll);
  updateSkid(game, game.tick.liveDt, scroll);
}

export function clearEffects({ effects }: Game): void {
  for (const effect of [effects.sparks, effects.crashFx, effects.skid, effects.trail]) effect.clear();
}

/** The player's car with its trail, which would otherwise be laid behind whoever is watched in its place. */
export function showOwnCar({ player, effects: { trail } }: Game, shown: boolean): void {
  setShown(player, shown);
  trail.clear();
  trail.group.visible = shown;
}

/** A run shows all that belongs on its road, whatever a menu's backdrop has hidden. */
export function showRaceGroups({ traffic, rivals, blitz, effects }: Game): void {
  for (const { group } of [traffic, rivals, blitz, effects.skid, effects.fx]) group.visible = true;
}

/** What is in the air keeps the scene's time, and so hangs in the slow motion of a crash. */
function moveAir({ draft, effects, player, powers, weather, zone, view, rig, state, tick, film }: Game): void {
  const { fx, sparks, crashFx } = effects;
  const dt = tick.sceneDt;
  const speed = state === 'menu' ? player.body.idleRoll : player.speed;
  fx.setLights(player.x, !powers.lightsOff);
  const rush = Math.max(view.boostVisual, SLIPSTREAM_RUSH * draft.draftK);
  fx.update(dt, film.cinema ? 0 : speed, rush, weather.rainK * (1 - zone.tunnelK), zone.tunnelK);
  sparks.update(dt, speed);
  updateFlameBits(dt, speed);
  crashFx.follow(player.x, 0);
  crashFx.update(dt, speed, rig.camera);
}

/** What lies on the road must move exactly as the road did, whatever moved it. */
function measureScroll({ effects, worldDistance, tick }: Game): number {
  const passedM = worldDistance - effects.trailPrevD;
  effects.trailPrevD = worldDistance;
  return tick.dt > 0 ? clamp(passedM / tick.dt, 0, FASTEST_SCROLL) : 0;
}

function layTrail({ effects: { trail, trailInput }, player, state, tick, rig }: Game, scroll: number): void {
  trail.demo = state === 'menu';
  trail.preview = rig.showroom.on;
  trailInput.scroll = scroll;
  trailInput.boosting = player.boosting;
  trailInput.throttle = player.throttle;
  trail.update(tick.liveDt, trailInput);
}
