/**
 * The trail that one car leaves behind it. It builds the kind that the car's look names, as long as the player wants
 * to see it, and tells that kind in every frame where the car is and what it does.
 */
import { Group, type Vector3 } from 'three';
import { particleScales } from '@/render/effects/particles';
import type { Settings } from '@/shell/settings/settings';
import { rearTyrePoint } from './rearTyres';
import { eitherSide, type TrailCar, TrailFrame, type TrailRule } from './TrailFrame';
import { TrailParts } from './TrailParts';
import { TRAIL_KINDS } from './trailKinds';

export interface TrailInput {
  /** The speed at which the road passes, in m/s. */
  scroll: number;
  boosting: boolean;
  throttle: boolean;
}

const MOVING_FROM = 1.5;
/** The menu has no nitro and no near misses, so it acts them. */
const DEMO = { cycleS: 3, boostsForS: 1.2, grazeEveryS: 1.8 } as const;

let trailShow: Settings['trails'] = 'all';

/** Whose trails are drawn. Each trail follows at its next update. */
export function setTrailShow(mode: Settings['trails']): void {
  trailShow = mode;
}

export class TrailFx {
  readonly group = new Group();
  demo = false;
  /** Shown whatever the player has chosen to see: it is being tried on. */
  preview = false;
  /** The car is another player's. */
  others = false;
  parts: TrailParts | null = null;
  /** A trail that takes the place of the car's own for a while. */
  lent: string | null = null;

  /** What the owner asked for, and what is built. */
  private want = 'off';
  private id = 'off';
  private model: TrailCar | null = null;
  private rule: TrailRule | null = null;
  private readonly frame = new TrailFrame();
  private demoSpark = 0;

  get active(): string {
    return this.id;
  }

  /** How strongly the air shimmers around `heatPoint`; 0 for every trail but one. */
  get heat(): number {
    return this.frame.heat;
  }

  get heatPoint(): Readonly<Vector3> {
    return this.frame.heatPoint;
  }

  shown(): boolean {
    return this.preview || trailShow === 'all' || (trailShow === 'mine' && !this.others);
  }

  attach(id: string, model: TrailCar): void {
    if (id === this.want && model === this.model) return;
    this.teardown();
    this.want = id;
    this.model = model;
    this.reconcile();
  }

  update(dt: number, input: TrailInput): void {
    this.reconcile();
    const { parts, frame } = this;
    if (!parts || dt <= 0) return;
    this.readFrame(dt, input);
    this.locate(parts.car);
    parts.beginFrame(frame);
    if (this.demo) this.actOut(dt);
    this.rule?.frame?.(frame);
    parts.endFrame(frame);
  }

  /** The car has grazed another on this side, −1 or 1. */
  burst(side: number): void {
    this.rule?.burst?.(side);
  }

  /** Takes away what has been laid; the trail stays built. */
  clear(): void {
    this.parts?.clear();
    this.frame.heat = 0;
  }

  dispose(): void {
    this.teardown();
    this.want = 'off';
    this.model = null;
  }

  private reconcile(): void {
    const id = this.shown() ? (this.lent ?? this.want) : 'off';
    if (id === this.id || !this.model) return;
    this.teardown();
    this.id = id;
    const kind = TRAIL_KINDS.get(id);
    if (!kind) return;
    this.parts = new TrailParts(this.group, this.model);
    this.rule = kind(this.parts);
  }

  private teardown(): void {
    this.parts?.dispose();
    this.parts = this.rule = null;
    this.id = 'off';
    this.frame.heat = 0;
  }

  private readFrame(dt: number, { scroll, boosting, throttle }: TrailInput): void {
    const { frame } = this;
    frame.dt = dt;
    frame.time += dt;
    frame.scroll = scroll;
    frame.moving = scroll > MOVING_FROM;
    frame.boost = boosting;
    frame.throttle = throttle;
    frame.fx = particleScales(this.others);
  }

  private locate(car: TrailCar): void {
    const { left, right, tail } = this.frame;
    rearTyrePoint(car, 0, left);
    rearTyrePoint(car, 1, right);
    if (left.x > right.x) {
      left.copy(right);
      rearTyrePoint(car, 0, right);
    }
    car.group.localToWorld(tail.set(0, 0, car.length / 2));
  }

  private actOut(dt: number): void {
    this.frame.boost = this.frame.time % DEMO.cycleS < DEMO.boostsForS;
    this.demoSpark -= dt;
    if (this.demoSpark > 0) return;
    this.demoSpark = DEMO.grazeEveryS;
    this.burst(eitherSide());
  }
}
