/** The furnished hollow under the lid: carpet, lined walls, rubber seal, latch and hooks, lit by one small lamp. */
import { type BufferGeometry, type Color, Vector3, type Vector3Tuple } from 'three';
import { clamp, lerp } from '@/base/maths';
import { seededRandom } from '@/base/seededGenerators';
import { ColouredFaces, type Tint } from './ColouredFaces';

/** The interior's bounds in the car's frame: x runs across, z from the cabin to the rear, y from the floor to the lid. */
export interface TrunkBox {
  x0: number;
  x1: number;
  z0: number;
  z1: number;
  /** The height of the floor. */
  yB: number;
  /** The height of the lid. */
  yT: number;
  /** Under the lowest place of the shut lid. */
  roomM: number;
}

/**
 * May give a number that is not finite; callers test for that before they use the height.
 */
type HeightAt = (x: number, z: number) => number;

export const TUB_COLOURS = {
  carpet: [0.026, 0.023, 0.034],
  wall: [0.018, 0.017, 0.024],
  seal: [0.008, 0.008, 0.01],
  metal: [0.62, 0.66, 0.72],
  skirting: [0.02, 0.02, 0.024],
} as const satisfies Record<string, Tint>;

/**
 * The lamp adds 1.1 right beside it, and about 0.4 where the squared distance equals the softness,
 * at roughly 0.47 m.
 */
const LIGHT = { gain: 1.1, softness: 0.22 } as const;
/**
 * Makes 32 tiles, each with a shade between 0.92 and 1.06.
 */
const FLOOR = { across: 8, along: 4, seed: 91, darkest: 0.92, varies: 0.14, base: 0.95 } as const;
const RIM = { pieceM: 0.06, liftM: 0.002, missingM: 0.3 } as const;
/**
 * The shade climbs from 0.55 at the floor to 1.15 at the rim, before the lamp is counted.
 */
const WALL = { darkest: 0.55, lighter: 0.6, base: 0.9, leastM: 0.05 } as const;
/** The strip of the car's own paint round the opening. */
const BAND = { heightM: 0.032, share: 0.55, base: 0.85 } as const;
/** Stands proud of the wall, or the two would flicker. */
const SKIRTING = { heightM: 0.025, proudM: 0.003 } as const;
/**
 * The lip starts 6 mm above the rim and hangs 12 mm, so it ends 6 mm below the rim.
 */
const SEAL = { widthM: 0.02, liftM: 0.006, lipM: 0.012 } as const;
/** The band of paint ends where the seal's lip hides it. */
const LIP_BELOW = SEAL.lipM - SEAL.liftM;
const BOX_SHADES = { top: 1.1, rear: 0.85, front: 0.7, side: 0.8 } as const;

/** A point of the opening's edge, and the way out of the box from there. */
interface RimPoint {
  x: number;
  z: number;
  y: number;
  outX: number;
  outZ: number;
}

/**
 * Collects all faces of the hollow in one list, with the light worked into each corner's shade.
 * The geometry is taken once everything has been added.
 */
class Tub {
  readonly faces = new ColouredFaces();
  private readonly lamp: Vector3;
  /**
   * Scratch vector for lightAt, which overwrites it on each call; nothing may keep hold of it.
   */
  private readonly at = new Vector3();

  constructor(
    private readonly box: TrunkBox,
    private readonly heightAt: HeightAt,
    private readonly paint: Tint,
  ) {
    const { x0, yT, z0, z1 } = box;
    // The 0.32 matches the share of the depth at which the lamp model is placed among the props.
    // Change both together, or the glow will part from its lamp.
    this.lamp = new Vector3(x0 + 0.05, yT - 0.08, lerp(z0, z1, 0.32));
  }

  addFloor(): void {
    const { x0, x1, z0, z1, yB } = this.box;
    // The fixed seed gives the same carpet pattern on every build.
    const random = seededRandom(FLOOR.seed);
    for (let column = 0; column < FLOOR.across; column++) {
      // Neighbouring tiles work out their common edge from the same n, so they meet without gaps.
      const [left, right] = [column, column + 1].map((n) => lerp(x0, x1, n / FLOOR.across));
      for (let row = 0; row < FLOOR.along; row++) {
        const [front, rear] = [row, row + 1].map((n) => lerp(z0, z1, n / FLOOR.along));
        const shade = FLOOR.darkest + FLOOR.varies * random();
        this.quad(
          [
            [left, yB, front],
            [left, yB, rear],
            [right, yB, rear],
            [right, yB, front],
          ],
          TUB_COLOURS.carpet,
          (point) => shade * this.lightAt(point, FLOOR.base),
        );
      }
    }
  }

  addWalls(): void {
    const { yB } = this.box;
    const rim = this.rim();
    for (let n = 0; n + 1 < rim.length; n++) {
      const [from, to] = [rim[n], rim[n + 1]];
      // The least height keeps the division below from zero when the rim lies at or near the
      // floor.
      const height = Math.max(WALL.leastM, from.y - yB);
      const wallShade = (point: Vector3Tuple) =>
        (WALL.darkest + WALL.lighter * clamp((point[1] - yB) / height, 0, 1)) * this.lightAt(point, WALL.base);
      // From the floor up to 32 mm under the rim; the paint band takes over there and runs on to
      // the seal's lip.
      this.strip(from, to, [yB, yB], [from.y - BAND.heightM, to.y - BAND.heightM], TUB_COLOURS.wall, wallShade);
      this.strip(
        from,
        to,
        [from.y - BAND.heightM, to.y - BAND.heightM],
        [from.y - LIP_BELOW, to.y - LIP_BELOW],
        this.paint,
        (point) => BAND.share * this.lightAt(point, BAND.base),
      );
      // Uses points moved in from the wall, so that the skirting stands in front of it.
      this.strip(
        this.inside(from),
        this.inside(to),
        [yB, yB],
        [yB + SKIRTING.heightM, yB + SKIRTING.heightM],
        TUB_COLOURS.skirting,
        (point) => this.lightAt(point, 1),
      );
      this.addSeal(from, to);
    }
  }

  addFittings(): void {
    const { x0, x1, yB, z0, z1 } = this.box;
    const middle = (x0 + x1) / 2;
    const measured = this.heightAt(middle, z1);
    // Without a measured height the latch hangs from the same assumed rim, 0.3 m above the floor,
    // that the walls fall back to.
    const top = Number.isFinite(measured) ? measured : yB + RIM.missingM;
    const { metal, skirting } = TUB_COLOURS;
    for (const x of [middle - 0.022, middle + 0.022])
      this.addBox([0.008, 0.03, 0.02], [x, top - 0.05, z1 - 0.012], metal);
    this.addBox([0.052, 0.006, 0.02], [middle, top - 0.037, z1 - 0.012], metal);
    this.addBox([0.11, 0.05, 0.006], [middle, top - 0.06, z1 - 0.004], skirting);
    for (const x of [x0 + 0.006, x1 - 0.006]) {
      // Four hooks, two on each side wall, 5 cm above the floor.
      for (const depth of [0.28, 0.72]) this.addBox([0.012, 0.03, 0.045], [x, yB + 0.05, lerp(z0, z1, depth)], metal);
    }
  }

  private lightAt(point: Vector3Tuple, base: number): number {
    return base + LIGHT.gain * Math.exp(-this.at.fromArray(point).distanceToSquared(this.lamp) / LIGHT.softness);
  }

  private quad(corners: readonly Vector3Tuple[], colour: Tint, shadeAt: (point: Vector3Tuple) => number): void {
    // Shades are taken per corner, so light varies across a large face only as finely as its
    // corners allow.
    this.faces.quad(corners, colour, corners.map(shadeAt));
  }

  private strip(
    from: RimPoint,
    to: RimPoint,
    low: readonly [number, number],
    high: readonly [number, number],
    colour: Tint,
    shadeAt: (point: Vector3Tuple) => number,
  ): void {
    // Both pairs are ordered from, to. The corners go along the bottom and back along the top, so
    // the quad does not cross itself.
    this.quad(
      [
        [from.x, low[0], from.z],
        [to.x, low[1], to.z],
        [to.x, high[1], to.z],
        [from.x, high[0], from.z],
      ],
      colour,
      shadeAt,
    );
  }

  /** Once round the opening, its first point again at the end. */
  private rim(): RimPoint[] {
    const { x0, x1, z0, z1 } = this.box;
    const corners = [
      [x0, z0],
      [x1, z0],
      [x1, z1],
      [x0, z1],
    ] as const;
    const points = corners.flatMap(([x, z], n) => {
      const [nextX, nextZ] = corners[(n + 1) % corners.length];
      // Rounding up keeps pieces at 6 cm or less: a 0.4 m side gives 0.4 / 0.06 = 6.7, hence 7
      // pieces of 5.7 cm. Each side omits its last corner, which the next side begins with.
      const pieces = Math.max(1, Math.ceil(Math.hypot(nextX - x, nextZ - z) / RIM.pieceM));
      return Array.from({ length: pieces }, (_, i) =>
        this.rimPoint(lerp(x, nextX, i / pieces), lerp(z, nextZ, i / pieces)),
      );
    });
    return [...points, points[0]];
  }

  private rimPoint(x: number, z: number): RimPoint {
    const { x0, x1, z0, z1 } = this.box;
    // The comparisons are exact, so a point even slightly off a bound counts as not lying on that
    // side. A corner lies on two sides and points out diagonally, about 0.71 each way.
    const sideways = Number(x === x1) - Number(x === x0);
    const lengthways = Number(z === z1) - Number(z === z0);
    const distance = Math.hypot(sideways, lengthways) || 1;
    return {
      x,
      z,
      y: this.edgeHeight(x, z) ?? this.box.yB + RIM.missingM,
      outX: sideways / distance,
      outZ: lengthways / distance,
    };
  }

  private edgeHeight(x: number, z: number): number | null {
    const height = this.heightAt(x, z);
    // A height at or below the floor counts as missing, since a wall up to it would be flat or
    // upside down. The caller then assumes a rim.
    return Number.isFinite(height) && height > this.box.yB ? height + RIM.liftM : null;
  }

  private inside(point: RimPoint): RimPoint {
    const { x0, x1, z0, z1 } = this.box;
    const { proudM } = SKIRTING;
    // Only points on a wall move, by 3 mm; corners move along both axes, which keeps the skirting
    // closed there.
    return { ...point, x: clamp(point.x, x0 + proudM, x1 - proudM), z: clamp(point.z, z0 + proudM, z1 - proudM) };
  }

  private addSeal(from: RimPoint, to: RimPoint): void {
    const edge = ({ x, y, z }: RimPoint): Vector3Tuple => [x, y + SEAL.liftM, z];
    const pushed = ({ x, y, z, outX, outZ }: RimPoint): Vector3Tuple => {
      // The outer edge follows the bodywork 2 cm out, so the seal lies along a curved panel. Where
      // no usable height is found it stays level with the rim.
      const [farX, farZ] = [x + SEAL.widthM * outX, z + SEAL.widthM * outZ];
      const height = this.heightAt(farX, farZ);
      return [farX, (Number.isFinite(height) && height > this.box.yB ? height : y) + SEAL.liftM, farZ];
    };
    const lip = ({ x, y, z }: RimPoint): Vector3Tuple => [x, y + SEAL.liftM - SEAL.lipM, z];
    this.faces.quad([edge(from), edge(to), pushed(to), pushed(from)], TUB_COLOURS.seal);
    this.faces.quad([edge(from), edge(to), lip(to), lip(from)], TUB_COLOURS.seal);
  }

  /** Without a bottom, which nobody sees. */
  private addBox([width, height, depth]: Vector3Tuple, [x, y, z]: Vector3Tuple, colour: Tint): void {
    const [left, right, low, high] = [x - width / 2, x + width / 2, y - height / 2, y + height / 2];
    const [front, rear] = [z - depth / 2, z + depth / 2];
    const { top, rear: behind, front: ahead, side } = BOX_SHADES;
    // The bottom edge runs from a to b. The calls below choose that direction so that each face
    // goes counter-clockwise as seen from outside, which three.js takes as the front.
    const upright = (ax: number, az: number, bx: number, bz: number, shade: number) =>
      this.faces.quad(
        [
          [ax, low, az],
          [bx, low, bz],
          [bx, high, bz],
          [ax, high, az],
        ],
        colour,
        shade,
      );
    this.faces.quad(
      [
        [left, high, rear],
        [right, high, rear],
        [right, high, front],
        [left, high, front],
      ],
      colour,
      top,
    );
    upright(left, rear, right, rear, behind);
    upright(right, front, left, front, ahead);
    upright(left, front, left, rear, side);
    upright(right, rear, right, front, side);
  }
}

export function buildTub(box: TrunkBox, heightAt: HeightAt, { r, g, b }: Color): BufferGeometry {
  const tub = new Tub(box, heightAt, [r, g, b]);
  tub.addFloor();
  tub.addWalls();
  tub.addFittings();
  return tub.faces.geometry();
}
