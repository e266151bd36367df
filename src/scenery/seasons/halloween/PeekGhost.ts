/** A ghost in a sheet that rises out of the ground beside the road and shouts at the player. */
import {
  type BufferGeometry,
  Float32BufferAttribute,
  Group,
  LatheGeometry,
  Mesh,
  MeshBasicMaterial,
  PlaneGeometry,
  SphereGeometry,
  type Texture,
  Vector2,
} from 'three';
import { mergeGeometries } from 'three/addons/utils/BufferGeometryUtils.js';
import { clamp } from '@/base/maths';
import { fillPolygon } from '@/render/textures/brush';
import { atlasTexture, makeCanvas } from '@/render/textures/canvasTextures';
import { type LinearRgb, SIDES } from '@/track/routeModel';
import { ROAD_EDGE_X } from '@/track/tuning';
import type { Point } from '../../chunk/ChunkBuilder';
import { farSide, type Surprise, type VisitContext, VisitSchedule } from '../visits';

const RHYTHM = { seed: 2816, first: [60, 60], again: [90, 90], mostTunnel: 0.1, leastSpeed: 12 } as const;
/**
 * The visit ends at 16, which is past the 2 + 10 = 12 where the ghost has sunk completely.
 */
const SPOT = { x: ROAD_EDGE_X + 2.6, fromZ: -75, toZ: 16, yaw: 0.5, scale: 1.8 } as const;
/**
 * Rising runs from z = -50 to -28. At 1.8 m tall, the buried ghost would still show 0.1 m above
 * ground, but its opacity is then 0.
 */
const RISE = {
  fromZ: -50,
  overM: 22,
  sinksFromZ: 2,
  sinksOverM: 10,
  buriedY: -1.7,
  heightM: 1.75,
  shoutsFrom: 0.7,
} as const;
const SHEET: LinearRgb = [0.66, 0.72, 0.84];
const HOLLOW: LinearRgb = [0.03, 0.02, 0.06];

function dyed(shape: BufferGeometry, colour: LinearRgb): BufferGeometry {
  // Every vertex needs its own three numbers, so the colour is repeated once per vertex and
  // flattened.
  const colours = Array.from({ length: shape.attributes.position.count }, () => colour).flat();
  return shape.setAttribute('color', new Float32BufferAttribute(colours, 3));
}

function blob(radius: number, stretch: Point, at: Point, colour: LinearRgb): BufferGeometry {
  // The stretch must come before the move, or it would scale the distance from the origin as well.
  return dyed(new SphereGeometry(radius, 8, 6).scale(...stretch).translate(...at), colour);
}

function sheetShape(): BufferGeometry {
  // Nine points make a quarter circle, from radius 0.3 at height 0.7 up to the crown at height 1.
  const head = Array.from({ length: 9 }, (_, step) => {
    const angle = (step * Math.PI) / 16;
    // The floor of 0.001 keeps the crown's radius just above zero, so the ring there does not
    // shrink to a single point.
    return new Vector2(Math.max(0.001, 0.3 * Math.cos(angle)), 0.7 + 0.3 * Math.sin(angle));
  });
  const sheet = new LatheGeometry(
    [new Vector2(0.38, 0.04), new Vector2(0.34, 0.2), new Vector2(0.31, 0.45), ...head],
    14,
  );
  const { position } = sheet.attributes;
  for (let i = 0; i < position.count; i++) {
    // Only the lowest ring, at 0.04, is under 0.1. It is moved by up to 0.05 in six waves around
    // the sheet, which gives a ragged hem.
    const hem = position.getY(i) < 0.1 ? 0.05 * Math.sin(6 * Math.atan2(position.getZ(i), position.getX(i))) : 0;
    position.setY(i, position.getY(i) + hem);
  }
  return dyed(sheet, SHEET);
}

/** One metre tall, looking toward +z. The riders on the traffic have the same shape. */
export function littleGhostShape(): BufferGeometry {
  // Merging needs the same attributes on every part, so each one, the sheet included, has been
  // given its colours beforehand.
  return mergeGeometries([
    sheetShape(),
    ...SIDES.map((side) => blob(0.09, [1, 0.7, 0.8], [0.33 * side, 0.48, 0.05], SHEET)),
    ...SIDES.map((side) => blob(0.055, [1, 1.35, 0.5], [0.1 * side, 0.78, 0.275], HOLLOW)),
    blob(0.05, [1, 1.2, 0.45], [0, 0.62, 0.29], HOLLOW),
  ]);
}

function shoutTexture(): Texture {
  const [canvas, context] = makeCanvas(192, 120);
  const paper = '#fffaf0';
  Object.assign(context, { fillStyle: paper, strokeStyle: '#1a0d24', lineWidth: 6 });
  context.ellipse(96, 54, 86, 44, 0, 0, 2 * Math.PI);
  context.fill();
  context.stroke();
  // The tail is filled after the outline is drawn and covers it where the two meet, so that bubble
  // and tail look like one piece.
  fillPolygon(context, paper, [
    [72, 92],
    [58, 116],
    [94, 96],
  ]);
  const font = '900 58px "Arial Black", Arial, sans-serif';
  Object.assign(context, { font, fillStyle: '#ff6a12', textAlign: 'center', textBaseline: 'middle' });
  context.fillText('BU!', 96, 57);
  return atlasTexture(canvas);
}

/**
 * The schedule opens a visit, lieInWait places the ghost far ahead, and rise then derives
 * everything from how near the road has brought it. Position, not time, drives the show, so a
 * faster player sees it rise faster.
 */
export class PeekGhost {
  readonly root = new Group();
  readonly schedule = new VisitSchedule(RHYTHM);
  readonly texture = shoutTexture();
  private readonly ghost: Mesh<BufferGeometry, MeshBasicMaterial>;
  private readonly bubble = new Mesh(
    new PlaneGeometry(1.6, 1),
    new MeshBasicMaterial({ map: this.texture, transparent: true, opacity: 0, depthWrite: false }),
  );
  private shouted = false;

  constructor(shape: BufferGeometry) {
    this.ghost = new Mesh(shape, new MeshBasicMaterial({ vertexColors: true, transparent: true, opacity: 0 }));
    this.ghost.scale.setScalar(SPOT.scale);
    this.root.add(this.ghost, this.bubble);
    this.root.visible = false;
  }

  /** The ghost stands by the road, and so moves by `delta` as the road does. */
  visit(delta: number, ctx: VisitContext): Surprise | null {
    const { schedule } = this;
    // Calm mode keeps a visit from beginning, and the next line breaks off one that is under way.
    if (schedule.begins(ctx, !ctx.calm)) this.lieInWait(farSide(ctx));
    schedule.active &&= ctx.running && !ctx.calm;
    const shouts = schedule.active && this.rise(delta, ctx);
    this.root.visible = schedule.active;
    return shouts ? 'boo' : null;
  }

  private lieInWait(side: number): void {
    this.shouted = false;
    this.root.position.set(side * SPOT.x, 0, SPOT.fromZ);
    // The shape looks toward +z, so this turn points its face at the road from either side. The
    // bubble is shifted the same way.
    this.root.rotation.y = -SPOT.yaw * side;
    this.bubble.position.set(-0.35 * side, 2.55, 0.15);
  }

  /** Answers whether it shouts now. */
  private rise(delta: number, ctx: VisitContext): boolean {
    const { root, ghost, bubble } = this;
    root.position.z += delta;
    const { z } = root.position;
    // Rise and sinking are multiplied: z = -39 gives 0.5 * 1, z = -10 gives 1 and z = 7 gives 1 *
    // 0.5.
    const up = clamp((z - RISE.fromZ) / RISE.overM, 0, 1) * (1 - clamp((z - RISE.sinksFromZ) / RISE.sinksOverM, 0, 1));
    // The bubble stays hidden until the ghost is 70% up; at 85% this reaches 0.5.
    const shout = clamp((up - RISE.shoutsFrom) / (1 - RISE.shoutsFrom), 0, 1);
    ghost.position.y = RISE.buriedY + RISE.heightM * up;
    ghost.material.opacity = Math.min(1, 1.4 * up) * (1 - ctx.tunnel);
    bubble.material.opacity = shout * (1 - ctx.tunnel);
    bubble.scale.setScalar(0.6 + 0.4 * shout);
    if (z > SPOT.toZ) this.schedule.finish(ctx);
    // The shout falls just past 85% of the rise, near z = -31. The flag holds it to one per visit,
    // until lieInWait clears it.
    if (this.shouted || shout <= 0.5) return false;
    this.shouted = true;
    return true;
  }
}
