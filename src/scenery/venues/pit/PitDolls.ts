/**
 * The people who stroll around the parked cars of a pit. Each belongs to one player and looks the same wherever that
 * player's name turns up. They are loaded only where they are shown.
 */
import type { Object3D } from 'three';
import { runSliced, type SlicedJob } from '@/base/loading/slicedJobs';
import { figureSteps } from '@/cars/figures/buildFigure';
import { dollLookFromSeed } from '@/cars/figures/dollLook';
import type { FigureArm, FigureLeg, FigureRig } from '@/cars/figures/FigureRig';
import { FIGURE_HIP_M, standUp } from '@/cars/figures/legPose';
import type { PitSlot, VenueSet } from '../VenueSet';

/** A parked car that somebody may walk around. */
export interface PitSpot {
  /** The player's. */
  readonly id: number;
  readonly name: string;
  readonly slot: PitSlot;
  readonly len: number;
  readonly width: number;
}

interface PitDoll {
  readonly id: number;
  readonly rig: FigureRig;
  spot: PitSpot;
  /** Metres along the loop around the car. */
  s: number;
  /** Seconds until the next stop; and until it ends, while standing. */
  walkT: number;
  stopT: number;
  phase: number;
  readonly dir: 1 | -1;
}

const WALK = { speed: 0.9, clearanceM: 0.7, gaitRate: 7.5, spawnGapS: 0.35 } as const;
const GAIT = { hip: 0.42, knee: 0.55, armShare: 0.7, armsOut: 0.06, elbow: 0.25, restElbow: 0.1, bobM: 0.025 } as const;
/** Spreads the players' numbers, so that no two walk in step. */
const GOLDEN_ANGLE = 2.399;

/** Where on the loop somebody is, in the car's own frame, and which way the loop goes on from there. */
const onLoop = { u: 0, w: 0, headingU: 0, headingW: 0 };

/** The loop is a rectangle of `2a` by `2b`: past the nose, down one side, round the tail and up the other. */
function findOnLoop(s: number, a: number, b: number): void {
  if (s < 2 * a) standOnLoop(s - a, -b, 1, 0);
  else if (s < 2 * a + 2 * b) standOnLoop(a, s - 2 * a - b, 0, 1);
  else if (s < 4 * a + 2 * b) standOnLoop(3 * a + 2 * b - s, b, -1, 0);
  else standOnLoop(-a, 4 * a + 3 * b - s, 0, -1);
}

function standOnLoop(u: number, w: number, headingU: number, headingW: number): void {
  onLoop.u = u;
  onLoop.w = w;
  onLoop.headingU = headingU;
  onLoop.headingW = headingW;
}

function poseLeg({ hip, knee }: FigureLeg, swing: number): void {
  hip.rotation.x = GAIT.hip * swing;
  knee.rotation.x = -GAIT.knee * Math.max(0, -swing);
}

function poseArm({ shoulder, elbow }: FigureArm, swing: number, out: number, bend: number): void {
  shoulder.rotation.x = GAIT.armShare * GAIT.hip * swing;
  shoulder.rotation.z = out;
  elbow.rotation.x = bend;
}

function pose({ rig, phase }: PitDoll, moving: boolean): void {
  const swing = moving ? Math.sin(phase) : 0;
  const bend = moving ? GAIT.elbow : GAIT.restElbow;
  poseLeg(rig.legL, swing);
  poseLeg(rig.legR, -swing);
  poseArm(rig.armL, -swing, -GAIT.armsOut, bend);
  poseArm(rig.armR, swing, GAIT.armsOut, bend);
  rig.body.position.y = moving ? Math.abs(Math.cos(phase)) * GAIT.bobM : 0;
}

function step(doll: PitDoll, dt: number): void {
  const { slot, len, width } = doll.spot;
  const a = width / 2 + WALK.clearanceM;
  const b = len / 2 + WALK.clearanceM;
  const loop = 4 * (a + b);
  const standing = doll.stopT > 0;
  const moving = !standing && dt > 0;
  if (standing) {
    doll.stopT -= dt;
    if (doll.stopT <= 0) doll.walkT = 3 + ((7 * doll.phase) % 4);
  } else {
    doll.walkT -= dt;
    doll.s = (doll.s + doll.dir * WALK.speed * dt + loop) % loop;
    if (doll.walkT <= 0) doll.stopT = 2 + ((3 * doll.phase) % 2.5);
  }
  findOnLoop(doll.s % loop, a, b);
  const [cos, sin] = [Math.cos(slot.ry), Math.sin(slot.ry)];
  const { u, w } = onLoop;
  // Whoever stands looks at the car.
  const aheadU = standing ? -u : onLoop.headingU * doll.dir;
  const aheadW = standing ? -w : onLoop.headingW * doll.dir;
  const { root } = doll.rig;
  root.position.set(slot.x + u * cos + w * sin, FIGURE_HIP_M, slot.z - u * sin + w * cos);
  root.rotation.y = Math.atan2(-(aheadU * cos + aheadW * sin), aheadU * sin - aheadW * cos);
  if (moving) doll.phase += WALK.gaitRate * dt;
  pose(doll, moving);
}

export class PitDolls {
  readonly dolls: PitDoll[] = [];
  private want: readonly PitSpot[] = [];
  private venue: VenueSet | null = null;
  private gap = 0;
  private build: SlicedJob | null = null;

  /** `prepare` compiles a figure's materials, before it is seen. */
  constructor(
    private readonly max: number,
    private readonly prepare: (object: Object3D) => Promise<unknown>,
  ) {}

  setVenue(venue: VenueSet | null): void {
    this.venue = venue;
    for (const { rig } of this.dolls) {
      if (venue) venue.yard.add(rig.root);
      else rig.root.removeFromParent();
    }
  }

  /** Whoever stays wanted walks on from where they are. */
  assign(spots: readonly PitSpot[]): void {
    this.want = spots.slice(0, this.max);
    for (const doll of [...this.dolls]) {
      const spot = this.want.find(({ id }) => id === doll.id);
      if (spot) doll.spot = spot;
      else this.drop(doll);
    }
  }

  frame(dt: number, reducedMotion: boolean): void {
    if (!this.venue) return;
    this.gap -= dt;
    if (this.gap <= 0 && this.dolls.length < this.want.length && (!this.build || this.build.done)) this.spawnNext();
    for (const doll of this.dolls) step(doll, reducedMotion ? 0 : dt);
  }

  dispose(): void {
    this.build?.cancel();
    this.assign([]);
    this.venue = null;
  }

  private spawnNext(): void {
    const spot = this.want.find(({ id }) => !this.dolls.some((doll) => doll.id === id));
    if (!spot) return;
    this.gap = WALK.spawnGapS;
    const look = dollLookFromSeed(`pit|${spot.name.toLowerCase()}`);
    this.build = runSliced(figureSteps(look), (rig) => void this.admit(spot.id, rig));
  }

  private async admit(id: number, rig: FigureRig): Promise<void> {
    const spot = this.want.find((one) => one.id === id);
    if (!spot) {
      rig.dispose();
      return;
    }
    standUp(rig);
    const phase = Math.abs(id) * GOLDEN_ANGLE;
    const dir = id % 2 === 0 ? -1 : 1;
    const doll: PitDoll = { id, rig, spot, s: (phase % 1) * 10, walkT: 2 + (phase % 3), stopT: 0, phase, dir };
    this.dolls.push(doll);
    step(doll, 0);
    await this.prepare(rig.root);
    if (this.dolls.includes(doll)) this.venue?.yard.add(rig.root);
  }

  private drop(doll: PitDoll): void {
    this.dolls.splice(this.dolls.indexOf(doll), 1);
    doll.rig.root.removeFromParent();
    doll.rig.dispose();
  }
}
