/** A giant balloon in the shape of a car, which hangs high over the verge and drifts away from the road. */
import {
  type BufferGeometry,
  ConeGeometry,
  CylinderGeometry,
  Group,
  Mesh,
  type MeshLambertMaterial,
  SphereGeometry,
} from 'three';
import { mergeGeometries } from 'three/addons/utils/BufferGeometryUtils.js';
import { clamp } from '@/base/maths';
import { SIDES } from '@/track/routeModel';
import { ROAD_HALF_WIDTH } from '@/track/tuning';
import { drawFrom, type Surprise, type VisitContext, VisitSchedule } from '../visits';
import { selfLit } from './toyShapes';

const RHYTHM = { seed: 47633, first: [50, 40], again: [60, 60], mostTunnel: 0.2, leastSpeed: 0 } as const;
/**
 * Along z the balloon starts at -160, is fully opaque from -125, is heard once beyond -60 and
 * leaves after 40.
 */
const PASS = { aside: [14, 6], height: [11, 3], fromZ: -160, fadesInM: 35, heardAtZ: -60, toZ: 40, yaw: 0.5 } as const;
const DRIFT_SPEED = 0.6;
const HIDDEN_FROM_TUNNEL = 0.9;
const GLOW = 0.35;

function skin(colour: number, ...shapes: BufferGeometry[]): Mesh<BufferGeometry, MeshLambertMaterial> {
  // Every part gets its own material and starts invisible; `float` then raises the opacity of them
  // all together.
  const material = Object.assign(selfLit(colour, GLOW), { transparent: true, opacity: 0 });
  return Object.assign(new Mesh(mergeGeometries(shapes), material), { frustumCulled: false });
}

/**
 * One mesh for each colour. The knot's tip and the top of the cord both lie at y = -1.5, so they
 * must be moved together.
 */
function balloonParts() {
  const body = new SphereGeometry(1, 16, 12).scale(2.4, 1.15, 4.4);
  const knot = new ConeGeometry(0.25, 0.4, 6).rotateX(Math.PI).translate(0, -1.3, 0);
  // Scaling comes before moving, since the other order would squash the wheel's distance from the
  // middle too.
  const wheel = (x: number, z: number) => new SphereGeometry(0.75, 12, 8).scale(0.6, 1, 1).translate(x, -0.75, z);
  return [
    skin(0xff4f9a, body, knot),
    skin(0x38c6ff, new SphereGeometry(1, 14, 10).scale(1.7, 1, 2).translate(0, 1.05, 0.5)),
    skin(0xffcf2e, ...SIDES.flatMap((side) => [wheel(2.15 * side, -2.6), wheel(2.15 * side, 2.6)])),
    skin(0xe8e2f0, new CylinderGeometry(0.03, 0.03, 9, 4).translate(0, -6, 0)),
  ];
}

/**
 * A single balloon is reused for each visit: `visit` asks the schedule, `release` puts it back at
 * the start, and `float` moves it until the pass is over.
 */
export class BalloonCar {
  readonly root = new Group();
  readonly schedule = new VisitSchedule(RHYTHM);
  private readonly parts = balloonParts();
  private clock = 0;
  private side = 1;
  private sounded = false;

  constructor() {
    this.root.add(...this.parts);
    this.root.visible = false;
  }

  /** `delta` is how far the road has moved. */
  visit(dt: number, delta: number, ctx: VisitContext): Surprise | null {
    const { schedule, root } = this;
    this.clock += dt;
    if (schedule.begins(ctx)) this.release();
    // A run that stops ends the visit at once, before the balloon is moved or shown again.
    schedule.active &&= ctx.running;
    if (schedule.active) this.float(dt, delta, ctx);
    // A tunnel just hides the balloon; the visit goes on and the balloon keeps moving.
    root.visible = schedule.active && ctx.tunnel < HIDDEN_FROM_TUNNEL;
    if (!schedule.active || this.sounded || root.position.z <= PASS.heardAtZ) return null;
    this.sounded = true;
    return 'balloon';
  }

  private release(): void {
    const { random } = this.schedule;
    this.sounded = false;
    this.side = random() < 0.5 ? -1 : 1;
    const x = this.side * (ROAD_HALF_WIDTH + drawFrom(PASS.aside, random));
    this.root.position.set(x, drawFrom(PASS.height, random), PASS.fromZ);
    // The yaw takes the sign of the side, so the two sides mirror each other.
    this.root.rotation.y = PASS.yaw * this.side;
  }

  private float(dt: number, delta: number, ctx: VisitContext): void {
    const { position, rotation } = this.root;
    position.z += delta;
    position.x += DRIFT_SPEED * this.side * dt;
    if (!ctx.calm) {
      // This adds up a speed, so the swing is 0.4 / 0.8 = 0.5 m either way. The roll below is set
      // outright. Calm mode leaves out both but keeps the drift and the fade.
      position.y += 0.4 * Math.sin(0.8 * this.clock) * dt;
      rotation.z = 0.06 * Math.sin(0.6 * this.clock);
    }
    // Halfway through the fade, at z = -142.5, this gives 17.5 / 35 = 0.5.
    const opacity = clamp((position.z - PASS.fromZ) / PASS.fadesInM, 0, 1);
    for (let i = 0; i < this.parts.length; i++) this.parts[i].material.opacity = opacity;
    if (position.z > PASS.toZ) this.schedule.finish(ctx);
  }
}
