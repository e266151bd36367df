/**
 * What shows through an open rim: a drilled and slotted disc, and the caliper that grips its front edge.
 * Both are sized by the rim radius; x = 0 is the middle of the disc.
 */
import { type BufferGeometry, MeshStandardMaterial, ShapeUtils, Vector2 } from 'three';
import { mergeGeometries, toCreasedNormals } from 'three/addons/utils/BufferGeometryUtils.js';
import { joinShapes } from '@/cars/geometry/shapes/joinShapes';
import { type Corner, orientedGeometry, quadCorners } from '@/cars/geometry/shapes/orientedGeometry';
import { sharedPiece } from '@/cars/geometry/sharing/sharedPiece';
import { paintedTexture } from '@/cars/paint/paintedTexture';
import { axleDisc, axleLathe, axleTube, FULL_TURN, type Section } from './axleShapes';
import type { WheelOptions } from './wheelOptions';

type BrakeDetail = WheelOptions['brakes'];
type Pen = CanvasRenderingContext2D;

/** Radii are shares of the rim radius, the rest metres. */
const DISC = { radius: 0.8, hatRadius: 0.42, faceX: 0.01, hatX: 0.024, creaseAngle: 0.6 } as const;
const CALIPER = {
  innerRadius: 0.56,
  outerRadius: 0.875,
  /** Half the angle that the body spans. */
  reach: 0.68,
  backX: -0.0215,
  pistonRing: 0.675,
  boltRing: 0.6975,
  boltAngle: 0.59,
  creaseAngle: 0.9,
} as const;
/** Angle from the front and radius of each piston cap; the trailing one is the largest. */
const PISTONS = [
  [-0.368, 0.07],
  [0, 0.078],
  [0.368, 0.086],
] as const;
/** The caliper's angles run from +y toward the car's front, so this one points at -z. */
const FRONT = Math.PI / 2;

const DISC_PX = 128;
const HAT_PX = (DISC_PX * DISC.hatRadius) / DISC.radius;

let discMaterial: MeshStandardMaterial | null = null;

function mapUv(shape: BufferGeometry, uvAt: (y: number, z: number) => [number, number]): BufferGeometry {
  const { position, uv } = shape.attributes;
  for (let i = 0; i < uv.count; i++) uv.setXY(i, ...uvAt(position.getY(i), position.getZ(i)));
  return shape;
}

export function discGeometry(rim: number, detail: BrakeDetail): BufferGeometry {
  return sharedPiece(`disc:${rim.toFixed(4)}:${detail}`, () => {
    const lite = detail === 'lite';
    const sectors = lite ? 16 : 24;
    const outer = DISC.radius * rim;
    const hat = DISC.hatRadius * rim;
    const planar = (y: number, z: number): [number, number] => [0.5 - z / (2 * outer), 0.5 + y / (2 * outer)];
    const parts = [
      mapUv(axleDisc(outer, sectors, hat).translate(DISC.faceX, 0, 0), planar),
      mapUv(axleTube(outer, 2 * DISC.faceX, sectors), () => [0.01, 0.01]),
      mapUv(axleDisc(hat, sectors).translate(lite ? DISC.faceX : DISC.hatX, 0, 0), planar),
    ];
    if (!lite) {
      const band = axleTube(hat, DISC.hatX - DISC.faceX, sectors).translate((DISC.hatX + DISC.faceX) / 2, 0, 0);
      parts.push(mapUv(band, () => [0.5, 0.5]));
    }
    return toCreasedNormals(mergeGeometries(parts), DISC.creaseAngle);
  });
}

/** Starts a path: a circle of `size` whose centre lies at this radius and angle of the disc. */
function circle(pen: Pen, size: number, radius = 0, angle = 0): void {
  pen.beginPath();
  pen.arc(radius * Math.cos(angle), radius * Math.sin(angle), size, 0, FULL_TURN);
}

function stroke(pen: Pen, style: string, width: number): void {
  pen.strokeStyle = style;
  pen.lineWidth = width;
  pen.stroke();
}

function fill(pen: Pen, style: string | CanvasGradient): void {
  pen.fillStyle = style;
  pen.fill();
}

function paintFrictionFace(pen: Pen): void {
  const steel = pen.createRadialGradient(0, 0, HAT_PX, 0, 0, DISC_PX);
  steel.addColorStop(0, '#6f7279');
  steel.addColorStop(0.55, '#868990');
  steel.addColorStop(1, '#777a80');
  circle(pen, DISC_PX - 1);
  fill(pen, steel);
  for (let radius = HAT_PX + 3; radius < 125; radius += 2.5) {
    circle(pen, radius);
    stroke(pen, `rgba(255,255,255,${0.04 + ((13 * radius) % 7) / 120})`, 1);
  }
}

function paintSlotsAndHoles(pen: Pen): void {
  pen.lineCap = 'round';
  for (let slot = 0; slot < 6; slot++) {
    pen.beginPath();
    for (let along = 0; along <= 1; along += 1 / 8) {
      const radius = HAT_PX + 10 + (110 - HAT_PX) * along;
      const angle = (FULL_TURN * slot) / 6 + 0.17 + 0.32 * along;
      pen.lineTo(radius * Math.cos(angle), radius * Math.sin(angle));
    }
    stroke(pen, '#1d1e22', 2.6);
  }
  for (let row = 0; row < 18; row++) {
    for (let hole = 0; hole < 3; hole++) {
      circle(pen, 3.1, HAT_PX + 14 + 17.4 * hole, (FULL_TURN * row) / 18 + 0.1 * hole);
      fill(pen, '#121316');
      stroke(pen, 'rgba(210,212,218,0.55)', 0.9);
    }
  }
}

function paintDisc(pen: Pen): void {
  pen.fillStyle = '#3c3e43';
  pen.fillRect(0, 0, 2 * DISC_PX, 2 * DISC_PX);
  pen.translate(DISC_PX, DISC_PX);
  paintFrictionFace(pen);
  paintSlotsAndHoles(pen);
  circle(pen, 125.5);
  stroke(pen, 'rgba(30,31,35,0.6)', 3);
  circle(pen, HAT_PX);
  fill(pen, '#34363b');
  circle(pen, HAT_PX - 2);
  stroke(pen, '#5b5e64', 2.5);
  for (let bolt = 0; bolt < 10; bolt++) {
    circle(pen, 2.6, HAT_PX + 1, (FULL_TURN * bolt) / 10);
    fill(pen, '#c8cbd1');
  }
}

export function discMat(): MeshStandardMaterial {
  if (!discMaterial) {
    const map = paintedTexture(2 * DISC_PX, 2 * DISC_PX, 4, paintDisc);
    discMaterial = new MeshStandardMaterial({
      map,
      color: map ? 0xffffff : 0x5a5d63,
      metalness: 0.85,
      roughness: 0.42,
    });
  }
  return discMaterial;
}

/** A point of the caliper's outline: u toward the car's front, v up. */
function outlinePoint(radius: number, angle: number): Vector2 {
  return new Vector2(radius * Math.sin(angle), radius * Math.cos(angle));
}

function cornerAt({ x: u, y: v }: Vector2, x: number): Corner {
  return [x, v, -u];
}

/**
 * A counter-clockwise arc of `steps` segments on each side. The sculpted form draws its ends out into noses that
 * carry the bolts; the plain one ends square.
 */
function caliperOutline(rim: number, steps: number, sculpted = false): Vector2[] {
  const reach = sculpted ? CALIPER.reach - 0.14 : CALIPER.reach - 0.05;
  const arc = (share: number, direction: number) =>
    Array.from({ length: steps + 1 }, (_, k) =>
      outlinePoint(share * rim, FRONT + direction * reach * ((2 * k) / steps - 1)),
    );
  const nose = (direction: number) =>
    (sculpted ? [0.77, 0.64] : []).map((share) => outlinePoint(share * rim, FRONT + direction * CALIPER.reach));
  return [...arc(CALIPER.outerRadius, -1), ...nose(-1), ...arc(CALIPER.innerRadius, 1), ...nose(1).reverse()];
}

/** A face at x1 with chamfered walls back to x0. The back stays open: the disc hides it. */
function extrudeOutline(outline: Vector2[], x0: number, x1: number, chamfer: number): BufferGeometry[] {
  const after = (i: number) => (i + 1) % outline.length;
  const face = outline.map((point, i) => {
    const along = outline[after(i)].clone().sub(outline[(i + outline.length - 1) % outline.length]);
    return new Vector2(-along.y, along.x).setLength(chamfer).add(point);
  });
  const faceCorners = ShapeUtils.triangulateShape(face, []).flatMap((ids) => ids.map((i) => cornerAt(face[i], x1)));
  const walls = outline.map((from, i) => {
    const to = outline[after(i)];
    const edge = [cornerAt(to, x1 - chamfer), cornerAt(from, x1 - chamfer)] as const;
    const corners = quadCorners(cornerAt(from, x0), cornerAt(to, x0), ...edge);
    if (chamfer > 0) corners.push(...quadCorners(cornerAt(face[i], x1), cornerAt(face[after(i)], x1), ...edge));
    return orientedGeometry(corners, () => [0, from.x - to.x, from.y - to.y]);
  });
  return [orientedGeometry(faceCorners, () => [1, 0, 0]), ...walls];
}

/** A block that joins the two halves over the disc's edge, between two angles from the front. */
function bridge(rim: number, from: number, to: number, steps: number): BufferGeometry {
  const inner = DISC.radius * rim + 0.004;
  const outer = CALIPER.outerRadius * rim - 0.002;
  const outerX = 0.0135;
  const rings = Array.from({ length: steps + 1 }, (_, k): [Corner, Corner, Corner, Corner] => {
    const angle = FRONT + from + ((to - from) * k) / steps;
    const low = outlinePoint(inner, angle);
    const high = outlinePoint(outer, angle);
    return [cornerAt(low, CALIPER.backX), cornerAt(high, CALIPER.backX), cornerAt(high, outerX), cornerAt(low, outerX)];
  });
  const corners = [...quadCorners(...rings[0]), ...quadCorners(...rings[steps])];
  for (let k = 0; k < steps; k++) {
    for (let a = 0; a < 4; a++) {
      const b = (a + 1) % 4;
      corners.push(...quadCorners(rings[k][a], rings[k][b], rings[k + 1][b], rings[k + 1][a]));
    }
  }
  const centre = cornerAt(outlinePoint((inner + outer) / 2, FRONT + (from + to) / 2), (CALIPER.backX + outerX) / 2);
  return orientedGeometry(corners, ({ x, y, z }) => [x - centre[0], y - centre[1], z - centre[2]]);
}

/** Piston caps and bolt heads on the caliper's outer face. */
function studs(rim: number, faceX: number): BufferGeometry[] {
  const stud = (section: Section, sides: number, ring: number, angle: number) =>
    axleLathe(section, sides).translate(...cornerAt(outlinePoint(ring * rim, FRONT + angle), faceX - 0.0005));
  const caps = PISTONS.map(([angle, share]) => {
    const size = share * rim;
    // biome-ignore format: a section reads best as one line
    const cap: Section = [[1.04 * size, 0], [size, 0.001], [size - 0.001, 0.002], [0, 0.002]];
    return stud(cap, 8, CALIPER.pistonRing, angle);
  });
  // biome-ignore format: a section reads best as one line
  const head: Section = [[0.0065, 0], [0.0065, 0.003], [0, 0.003]];
  return [...caps, ...[-1, 1].map((end) => stud(head, 6, CALIPER.boltRing, end * CALIPER.boltAngle))];
}

function caliperParts(rim: number, lite: boolean): BufferGeometry[] {
  const chamfer = lite ? 0 : 0.003;
  const faceX = 0.0185 + 2 * chamfer;
  const outerHalf = extrudeOutline(caliperOutline(rim, lite ? 4 : 6, !lite), 0.011, faceX, chamfer);
  if (lite) return [...outerHalf, bridge(rim, -0.1, 0.1, 1)];
  return [
    ...outerHalf,
    ...extrudeOutline(caliperOutline(rim, 3), CALIPER.backX, -0.0115, 0),
    bridge(rim, -0.5, -0.34, 2),
    bridge(rim, -0.07, 0.07, 2),
    bridge(rim, 0.34, 0.5, 2),
    ...studs(rim, faceX),
  ];
}

export function caliperGeometry(rim: number, detail: BrakeDetail): BufferGeometry {
  return sharedPiece(`caliper:${rim.toFixed(4)}:${detail}`, () =>
    toCreasedNormals(joinShapes(caliperParts(rim, detail === 'lite')), CALIPER.creaseAngle),
  );
}
