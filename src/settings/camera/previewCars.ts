/** The cars of the camera's preview: boxes with shaded faces and tail lights. */
import { Vector3 } from 'three';
import { LANE_WIDTH, PLAYER_CAR_TUNING } from '@/track/tuning';
import { newQuad, type Quad } from './flatPolygons';

const TRAFFIC = {
  width: 1.85,
  bottom: 0.2,
  top: 1.45,
  length: 4.3,
  colour: '#3a3f4c',
  loopM: 260,
  nearestM: 12,
} as const;
/** In lane widths from the middle of the road, and in metres along the loop. */
// biome-ignore format: one line
const TRAFFIC_PLACES = [[-1.5, 40], [-0.5, 95], [1.5, 70], [0.5, 160], [-1.5, 210]] as const;
const BODY = { bottom: 0.18, top: 0.85 } as const;
const CABIN = { widthShare: 0.78, lengthShare: 0.42, top: 1.28, backM: 0.25, shade: 0.55 } as const;
const LAMP = { width: 0.3, inset: 0.12, belowTop: [0.32, 0.14] } as const;

/** Corners as signs along x, y and z. */
// biome-ignore format: a table
const SIDES = [
  { normal: [0, 1, 0],  shade: 1,    corners: [[-1, 1, -1], [1, 1, -1], [1, 1, 1], [-1, 1, 1]] },
  { normal: [0, 0, 1],  shade: 0.62, corners: [[-1, -1, 1], [1, -1, 1], [1, 1, 1], [-1, 1, 1]] },
  { normal: [0, 0, -1], shade: 0.5,  corners: [[-1, -1, -1], [1, -1, -1], [1, 1, -1], [-1, 1, -1]] },
  { normal: [1, 0, 0],  shade: 0.78, corners: [[1, -1, -1], [1, -1, 1], [1, 1, 1], [1, 1, -1]] },
  { normal: [-1, 0, 0], shade: 0.78, corners: [[-1, -1, -1], [-1, -1, 1], [-1, 1, 1], [-1, 1, -1]] },
] as const;

interface BoxSize {
  width: number;
  bottom: number;
  top: number;
  length: number;
}

/** Its points are measured from the `origin` of its box, which moves. */
export interface Face {
  readonly origin: Vector3;
  readonly normal: Vector3;
  readonly centre: Vector3;
  readonly corners: Quad;
  readonly lamps: readonly Quad[];
  readonly shade: number;
  fill: string;
  /** From the camera, as of the last sorting. */
  distance: number;
}

function boxFaces(origin: Vector3, size: BoxSize, { lit = true, shade = 1 } = {}): Face[] {
  const half = new Vector3(size.width, size.top - size.bottom, size.length).multiplyScalar(0.5);
  const middle = new Vector3(0, size.bottom + half.y, 0);
  const place = (point: Vector3, signs: readonly number[]) => point.fromArray(signs).multiply(half).add(middle);
  return SIDES.map((side) => {
    const corners = newQuad();
    for (const [index, signs] of side.corners.entries()) place(corners[index], signs);
    const normal = new Vector3().fromArray(side.normal);
    const lamps = lit && normal.z > 0 ? [tailLamp(size, -1), tailLamp(size, 1)] : [];
    const centre = place(new Vector3(), side.normal);
    return { origin, normal, centre, corners, lamps, shade: shade * side.shade, fill: '', distance: 0 };
  });
}

function tailLamp({ width, top, length }: BoxSize, side: number): Quad {
  const outer = side * (width / 2 - LAMP.inset);
  const inner = outer - side * LAMP.width;
  const [low, high] = LAMP.belowTop;
  const at = (x: number, belowTop: number) => new Vector3(x, top - belowTop, length / 2);
  return [at(inner, low), at(outer, low), at(outer, high), at(inner, high)];
}

/** `colour` is "#rrggbb". */
export function paintFaces(faces: readonly Face[], colour: string): void {
  const channels = [1, 3, 5].map((start) => Number.parseInt(colour.slice(start, start + 2), 16));
  for (const face of faces) face.fill = `rgb(${channels.map((channel) => Math.round(channel * face.shade)).join(' ')})`;
}

export class PreviewCars {
  readonly own: readonly Face[];
  /** Of all cars, in the order of drawing. */
  readonly faces: Face[];
  private readonly traffic = TRAFFIC_PLACES.map(([lane]) => new Vector3(lane * LANE_WIDTH, 0, 0));

  constructor() {
    const { width, length } = PLAYER_CAR_TUNING;
    const cabin = {
      width: width * CABIN.widthShare,
      bottom: BODY.top,
      top: CABIN.top,
      length: length * CABIN.lengthShare,
    };
    this.own = [
      ...boxFaces(new Vector3(), { width, length, ...BODY }),
      ...boxFaces(new Vector3(0, 0, CABIN.backM), cabin, { lit: false, shade: CABIN.shade }),
    ];
    const others = this.traffic.flatMap((origin) => boxFaces(origin, TRAFFIC));
    paintFaces(others, TRAFFIC.colour);
    this.faces = [...others, ...this.own];
  }

  /** The traffic drives at half the player's speed, so it comes slowly nearer. */
  moveTraffic(scrollM: number): void {
    const { loopM, nearestM } = TRAFFIC;
    for (let i = 0; i < this.traffic.length; i++) {
      this.traffic[i].z = -(((((TRAFFIC_PLACES[i][1] - scrollM / 2) % loopM) + loopM) % loopM) + nearestM);
    }
  }
}
