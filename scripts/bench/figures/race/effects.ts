// What each effect adds to a frame at its busiest, on the real car and at the high particle level.
import { InstancedMesh, Mesh, type Object3D, PerspectiveCamera, Sprite } from 'three';
import { buildPlayerModel } from '@/cars/build/buildPlayerModel';
import { LOOK_DEFAULTS } from '@/cars/look/carLook';
import { SpeedFx } from '@/render/effects/air/SpeedFx';
import { applyParticles } from '@/render/effects/particles';
import { CrashDebris } from '@/render/effects/smoke/CrashDebris';
import { SkiddingWheel, SkidMarks } from '@/render/effects/smoke/SkidMarks';
import { SparkEmitter } from '@/render/effects/sparks/SparkEmitter';
import { ExhaustFx } from '@/render/exhaust/ExhaustFx';
import type { TrailCar } from '@/render/trails/TrailFrame';
import { TrailFx } from '@/render/trails/TrailFx';
import { TRAIL_KINDS } from '@/render/trails/trailKinds';
import { objectsPerCall } from '../../../../tests/support/allocations';
import { installCanvas } from '../../../../tests/support/standIns/canvas';
import { type Figure, type Measure, percentile, timeEach } from '../../figure';

interface Effect {
  name: string;
  root: Object3D;
  /**
   * Handed on as a bare function, without its object, so it must not use this. The index sets the
   * rhythm of the bursts.
   */
  step(index: number): void;
}

const DT = 1 / 60;
const SPEED = 70;
const STEPS = 2000;
/**
 * Half a second at 60 steps a second. As step 0 bursts too, 2000 steps hold 67 bursts.
 */
const STEPS_PER_BURST = 30;

function raceEffects(car: TrailCar): Effect[] {
  const camera = new PerspectiveCamera();
  const [fx, sparks, debris, skid] = [new SpeedFx(90, 140), new SparkEmitter(160), new CrashDebris(), new SkidMarks()];
  const exhaust = new ExhaustFx(car.pipes);
  const wheels = [new SkiddingWheel(), new SkiddingWheel()];
  // Made once and shared by both wheels. An object made inside a step would be counted among those
  // that the effect makes.
  const tyre = { x: 0.8, z: 1.4, smoke: 1.4, mark: 1 };
  // Switched on once and never off again here, so every measured step has the nitro burning.
  exhaust.setNitro(true);
  return [
    { name: 'streaks and dust', root: fx.group, step: () => fx.update(DT, SPEED, 1) },
    {
      name: 'sparks',
      root: sparks.points,
      step() {
        // New sparks in every step, before the update, keep the emitter as busy as it gets.
        sparks.emit(0, 0.5, 0, 4, 5);
        sparks.update(DT, SPEED);
      },
    },
    {
      name: 'crash debris',
      root: debris.group,
      step(index) {
        if (index % STEPS_PER_BURST === 0) debris.burst(0, 0.8, -1, 12, 1, 0xff0000);
        debris.update(DT, SPEED, camera);
      },
    },
    {
      name: 'smoke and marks',
      root: skid.group,
      step() {
        // Each wheel keeps a state of its own, so the two are emitted separately.
        for (const wheel of wheels) skid.emit(wheel, tyre, DT, SPEED);
        skid.update(DT, SPEED, camera);
      },
    },
    {
      name: 'pipes, nitro and bangs',
      root: exhaust.group,
      step(index) {
        if (index % STEPS_PER_BURST === 0) exhaust.bang(1, true);
        exhaust.update(DT);
      },
    },
  ];
}

/**
 * A trail is attached to the car once, before its first step. The input stays the same object
 * throughout, with boost and throttle held, so that it adds nothing to the objects made in a step.
 */
function trailEffect(id: string, car: TrailCar): Effect {
  const trail = new TrailFx();
  const input = { scroll: SPEED, boosting: true, throttle: true };
  trail.attach(id, car);
  return {
    name: `trail ${id}`,
    root: trail.group,
    step(index) {
      if (index % STEPS_PER_BURST === 0) trail.burst(1);
      trail.update(DT, input);
    },
  };
}

/**
 * Three indices make a triangle, or three vertices where there is no index. A box with 36 indices
 * has 12 triangles, and 10 instances of it have 120. Points and lines count as 0, though they
 * still count as draw calls.
 */
function trianglesOf(object: Object3D): number {
  if (!(object instanceof Mesh || object instanceof Sprite)) return 0;
  const { count } = object.geometry.index ?? object.geometry.getAttribute('position');
  // The count of an InstancedMesh is the number of instances it draws now, so the result can
  // differ from step to step.
  return (count / 3) * (object instanceof InstancedMesh ? object.count : 1);
}

/**
 * Goes through the steps twice: first to count what is drawn, then to time them, so that walking
 * the tree is not part of the script time.
 */
function measure({ name, root, step }: Effect): Figure[] {
  let [calls, triangles] = [0, 0];
  for (let index = 0; index < STEPS; index++) {
    const drawn: Object3D[] = [];
    step(index);
    // Skips hidden objects together with all below them. Whatever has a geometry counts as one
    // draw call, which leaves out plain groups.
    root.traverseVisible((object) => 'geometry' in object && drawn.push(object));
    calls = Math.max(calls, drawn.length);
    // The peaks of calls and triangles are kept apart and may come from different steps.
    triangles = Math.max(
      triangles,
      drawn.reduce((sum, object) => sum + trianglesOf(object), 0),
    );
  }
  return [
    { name: `${name}: draw calls`, value: calls, unit: '/frame' },
    { name: `${name}: triangles`, value: triangles, unit: '/frame' },
    { name: `${name}: script`, value: percentile(timeEach(STEPS, step), 0.5), unit: 'ms/step' },
  ];
}

export default (async () => {
  installCanvas();
  // The particle level is fixed before any effect is built or stepped, so that all of them are
  // measured at the same one.
  applyParticles({ particles: 'high', particlesAuto: false, quality: 'high' });
  const car = buildPlayerModel(LOOK_DEFAULTS, 'mid');
  // All effects use the same car model, but each trail kind gets its own TrailFx.
  const effects = [...raceEffects(car), ...[...TRAIL_KINDS.keys()].map((id) => trailEffect(id, car))];
  const figures: Figure[] = [];
  for (const effect of effects) {
    const made = { name: `${effect.name}: objects made`, unit: '/step', budget: 0.5 };
    // The arguments are worked out from left to right, so the effect has already run through
    // measure when its objects are counted, and what it makes only in its first steps stays out of
    // that figure.
    figures.push(...measure(effect), { ...made, value: await objectsPerCall(effect.step) });
  }
  return figures;
}) satisfies Measure;
