/** A see-through car with a tail of fire, which overtakes the player, swerves off the road and melts into the night. */
import {
  AdditiveBlending,
  BoxGeometry,
  type BufferGeometry,
  Color,
  CylinderGeometry,
  EdgesGeometry,
  Group,
  LineBasicMaterial,
  LineSegments,
  Mesh,
  MeshBasicMaterial,
  PlaneGeometry,
} from 'three';
import { mergeGeometries } from 'three/addons/utils/BufferGeometryUtils.js';
import { clamp } from '@/base/maths';
import { glowTexture } from '@/render/textures/glowTextures';
import { SIDES } from '@/track/routeModel';
import { LANE_WIDTH, ROAD_EDGE_X } from '@/track/tuning';
import { farSide, type Surprise, type VisitContext, VisitSchedule } from '../visits';

const RHYTHM = { seed: 24663, first: [90, 60], again: [90, 90], mostTunnel: 0.2, leastSpeed: 15 } as const;
/**
 * The car's z is counted from the player, with the road ahead toward -z, so it starts 28 m behind.
 * At 24 m/s it covers the 73 m to toZ in about 3 s.
 */
const PASS = { fromZ: 28, toZ: -45, speed: 24, besideM: 1.5 * LANE_WIDTH, widestX: ROAD_EDGE_X - 1 } as const;
/** For each metre that it is ahead of the player. */
const SWERVE = { outward: 0.3, upward: 0.04, yaw: 0.02, mostYaw: 0.28 } as const;
/**
 * Full strength lasts until 6 m ahead and nothing is left at 6 + 34 = 40 m, so the car is out of
 * sight before it reaches PASS.toZ, 45 m ahead.
 */
const FADE = { inS: 0.8, fromAheadM: 6, overM: 34 } as const;
/** Any stronger, and the bloom turns body and edges into one white blot. */
const OPACITY = { body: 0.16, edges: 0.45, eyes: 0.8, flames: 0.75 } as const;
const FLAMES = { low: { count: 4, everyM: 1.1 }, usual: { count: 9, everyM: 0.6 } } as const;
/**
 * The ten sides of a wheel meet at 36 degrees and so keep their lines, while the diagonals within
 * flat faces are dropped.
 */
const CREASE_DEG = 25;

/**
 * Opacity starts at 0 and is raised by overtake alone. As nothing writes depth, no part hides
 * another, and the flames and eyes shine through the body.
 */
const spectral = (r: number, g: number, b: number) =>
  ({
    color: new Color(r, g, b),
    transparent: true,
    opacity: 0,
    blending: AdditiveBlending,
    depthWrite: false,
  }) as const;

function carShape(): BufferGeometry {
  // A cylinder stands upright, so it is laid along x like an axle and then lifted by its radius,
  // which makes the wheel touch y = 0.
  const wheel = (x: number, z: number) =>
    new CylinderGeometry(0.34, 0.34, 0.26, 10).rotateZ(Math.PI / 2).translate(x, 0.34, z);
  return mergeGeometries([
    new BoxGeometry(1.9, 0.55, 4.4).translate(0, 0.62, 0),
    new BoxGeometry(1.5, 0.45, 2.1).translate(0, 1.1, 0.25),
    ...SIDES.flatMap((side) => [wheel(0.9 * side, -1.35), wheel(0.9 * side, 1.35)]),
  ]);
}

export class GhostCar {
  readonly root = new Group();
  readonly schedule = new VisitSchedule(RHYTHM);
  private readonly body = new MeshBasicMaterial(spectral(0.25, 0.95, 0.75));
  private readonly edges = new LineBasicMaterial(spectral(0.7, 2.2, 1.6));
  private readonly eyes = new MeshBasicMaterial({ ...spectral(1.2, 2.6, 1.6), map: glowTexture() });
  private readonly flames: Mesh<BufferGeometry, MeshBasicMaterial>[];
  private t = 0;
  private side = 1;
  private laneX = 0;

  constructor(low: boolean) {
    const shape = carShape();
    // The eyes lie 5 cm before the body's front at z = -2.2. Their squares face +z, so they are
    // seen from behind, through the car.
    const eyes = mergeGeometries(SIDES.map((side) => new PlaneGeometry(0.9, 0.9).translate(0.6 * side, 0.7, -2.25)));
    const square = new PlaneGeometry();
    const { count, everyM } = low ? FLAMES.low : FLAMES.usual;
    // The flames share one square but not a material, because each has an opacity of its own. The
    // last of nine trails at 2.5 + 8 * 0.6 = 7.3 m, the last of four at 5.8 m.
    this.flames = Array.from({ length: count }, (_, k) => {
      const flame = new Mesh(
        square,
        new MeshBasicMaterial({ ...spectral(2.6, 1 - 0.07 * k, 0.15), map: glowTexture() }),
      );
      flame.position.set(0, 0.5, 2.5 + k * everyM);
      return flame;
    });
    const outline = new LineSegments(new EdgesGeometry(shape, CREASE_DEG), this.edges);
    this.root.add(new Mesh(shape, this.body), outline, new Mesh(eyes, this.eyes), ...this.flames);
    this.root.visible = false;
  }

  visit(dt: number, ctx: VisitContext): Surprise | null {
    const { schedule, root } = this;
    if (schedule.begins(ctx)) {
      this.setOut(ctx);
      return 'ghost';
    }
    if (schedule.active && ctx.running) this.overtake(dt, ctx);
    // This comes after overtake, which may just have finished the visit. It can only hide the car;
    // showing it again is left to setOut.
    root.visible &&= schedule.active && ctx.running;
    return null;
  }

  private setOut(ctx: VisitContext): void {
    this.t = 0;
    this.side = farSide(ctx);
    // The lane is fixed here for the whole pass, so the car does not follow the player's later
    // steering.
    this.laneX = clamp(ctx.playerX + this.side * PASS.besideM, -PASS.widestX, PASS.widestX);
    this.root.position.z = PASS.fromZ;
    this.root.visible = true;
    // A step of no length puts the car in place at opacity 0, so nothing of the last pass's pose
    // or strength is drawn.
    this.overtake(0, ctx);
  }

  private overtake(dt: number, ctx: VisitContext): void {
    const { root, side, flames } = this;
    this.t += dt;
    const z = root.position.z - PASS.speed * dt;
    const aheadM = Math.max(0, -z);
    root.position.set(this.laneX + SWERVE.outward * side * aheadM, SWERVE.upward * aheadM, z);
    // The nose points toward -z, so a negative angle turns it toward +x; hence the minus. The turn
    // stops growing at 0.28 / 0.02 = 14 m ahead.
    root.rotation.y = -side * Math.min(SWERVE.mostYaw, SWERVE.yaw * aheadM);

    // At 23 m ahead this gives 1 - 17 / 34 = 0.5, which is squared below to a presence of 0.25 and
    // so a body opacity of 0.04.
    const near = 1 - clamp((aheadM - FADE.fromAheadM) / FADE.overM, 0, 1);
    const presence = Math.min(1, this.t / FADE.inS) * near * near * (1 - ctx.tunnel);
    this.body.opacity = OPACITY.body * presence;
    this.edges.opacity = OPACITY.edges * presence;
    this.eyes.opacity = OPACITY.eyes * presence;

    const dwindle = 1 - 0.45 * Math.min(1, aheadM / 30);
    for (let k = 0; k < flames.length; k++) {
      const flicker = ctx.calm ? 1 : 0.85 + 0.15 * Math.sin(9 * this.t + 1.7 * k);
      const size = (1.5 - 0.11 * k) * flicker * dwindle;
      flames[k].scale.set(size, size, 1);
      // Dividing by two more than the count keeps the last flame faintly lit: of nine, it has 1 -
      // 8 / 11, about 0.27 of the first one's strength.
      flames[k].material.opacity = OPACITY.flames * presence * (1 - k / (flames.length + 2));
    }
    if (z < PASS.toZ) this.schedule.finish(ctx);
  }
}
