/**
 * The six sculpted rims: lathed lips, dished and bevelled spokes, bolts and a centre cap. Each comes out as at most
 * three geometries (rim colour, chrome, dark), built once for every size and tier. `r` is the rim radius throughout.
 */
import { BoxGeometry, type BufferGeometry, ExtrudeGeometry, Path, Shape, Vector2 } from 'three';
import { toCreasedNormals } from 'three/addons/utils/BufferGeometryUtils.js';
import { getOrMake } from '@/base/collections/getOrMake';
import { clamp } from '@/base/maths';
import { joinShapes } from '@/cars/geometry/shapes/joinShapes';
import { aroundAxle, axleDisc, axleDome, axleLathe, axleTorus, axleTube, FULL_TURN, type Section } from './axleShapes';
import type { SegmentTier } from './wheelOptions';

export interface RimStyleParts {
  painted: BufferGeometry;
  chrome: BufferGeometry;
  dark: BufferGeometry;
  /** Where the brake disc sits behind this rim's face. */
  discOffset: number;
}

/** Points of a spoke seen from outside. */
type SpokeOutline = readonly (readonly [across: number, along: number])[];
/** How far a spoke stands out along the axle at a distance from the centre. */
type Dish = (radius: number) => number;

const DETAIL_BY_TIER: Record<SegmentTier, number> = { micro: 0.35, lite: 0.5, low: 0.6, mid: 0.75 };
const LIP_SEGMENTS = 56;
/** Low enough to keep the bevels crisp, high enough to smooth a dished face. */
const SPOKE_CREASE = 0.4;

/** Collects one rim's shapes by finish and scales their roundness to the tier. */
class RimBuilder {
  readonly painted: BufferGeometry[] = [];
  readonly chrome: BufferGeometry[] = [];
  readonly dark: BufferGeometry[] = [];

  constructor(private readonly detail: number) {}

  segments(full: number): number {
    return this.detail === 1 ? full : Math.max(this.detail < 0.4 ? 10 : 12, Math.round(full * this.detail));
  }

  /** Steps of a curve that has few to begin with. */
  curveSteps(full: number): number {
    return Math.max(4, Math.round(full * this.detail));
  }

  lathe(section: Section, segments = LIP_SEGMENTS): BufferGeometry {
    return axleLathe(section, this.segments(segments));
  }

  reversedLathe(section: Section, segments = LIP_SEGMENTS): BufferGeometry {
    return this.lathe([...section].reverse(), segments);
  }

  addDome(radius: number, flatten: number, x: number): void {
    this.chrome.push(axleDome(radius, flatten, this.segments(16), this.detail === 1 ? 6 : 4).translate(x, 0, 0));
  }

  addBolts(count: number, ringRadius: number, x: number, size: number): void {
    const head = axleDisc(size, 6)
      .rotateX(Math.PI / 2)
      .translate(0.011, 0, 0);
    const bolt = joinShapes([axleTube(size, 0.022, 6), head]).translate(x, ringRadius, 0);
    this.chrome.push(...aroundAxle(bolt, count));
  }

  addCentreCap(x: number, radius: number): void {
    // biome-ignore format: a section reads best as one line
    const dish: Section = [[0.001, x + 0.012], [0.55 * radius, x + 0.012], [0.8 * radius, x + 0.008], [radius, x - 0.004], [radius, x - 0.02]];
    this.painted.push(this.reversedLathe(dish, 28));
    this.dark.push(axleDisc(0.5 * radius, this.segments(20)).translate(x + 0.0135, 0, 0));
    this.addDome(0.36 * radius, 0.4, x + 0.014);
    this.addBolts(5, 0.66 * radius, x + 0.014, 0.0085);
  }
}

/** Extrudes a shape of the wheel plane along the axle, from 0 to `depth`. */
function extrudeAlongAxle(shape: Shape, depth: number, bevel: number, bevelSize: number, curveSegments: number) {
  const settings = { depth, bevelThickness: bevel, bevelSize, bevelSegments: 1, curveSegments };
  return new ExtrudeGeometry(shape, settings).rotateY(Math.PI / 2);
}

function extrudeSpoke(outline: SpokeOutline, depth: number, dish: Dish, bevel: number): BufferGeometry {
  const shape = new Shape(outline.map(([across, along]) => new Vector2(across, along)));
  const spoke = extrudeAlongAxle(shape, depth, bevel, 0.8 * bevel, 4);
  const { position } = spoke.attributes;
  for (let i = 0; i < position.count; i++) {
    position.setX(i, position.getX(i) - depth / 2 + dish(Math.hypot(position.getY(i), position.getZ(i))));
  }
  return toCreasedNormals(spoke, SPOKE_CREASE);
}

/** A whole spoke from its one side, given from the hub outward. */
function symmetric(side: SpokeOutline): SpokeOutline {
  return [...side.map(([across, along]) => [-across, along] as const), ...[...side].reverse()];
}

/** Stands `top` proud at the hub and sinks by `sink` toward the tip. */
function sinkingDish(top: number, sink: number, hub: number, tip: number, curve: number): Dish {
  return (radius) => top - clamp((radius - hub) / (tip - hub), 0, 1) ** curve * sink;
}

// biome-ignore format: outlines and sections read best as rows
function star5(rim: RimBuilder, r: number): void {
  const face = 0.76 * r;
  const dish = sinkingDish(0.016, 0.024, 0.07, face, 1.4);
  const spoke = extrudeSpoke(symmetric([[0.042, 0.05], [0.03, 0.55 * face], [0.024, face + 0.004]]), 0.026, dish, 0.005);
  const rib = extrudeSpoke(symmetric([[0.006, 0.07], [0.004, face - 0.01]]), 0.006, (at) => dish(at) + 0.015, 0.002);
  rim.painted.push(...aroundAxle(spoke, 5), ...aroundAxle(rib, 5));
  rim.chrome.push(rim.lathe([
    [0.99 * r, 0.012], [r + 0.01, 0.022], [r + 0.012, 0.032], [r + 0.004, 0.038], [0.95 * r, 0.039],
    [face + 0.012, 0.037], [face, 0.03], [face - 0.002, 0], [face - 0.002, -0.008],
  ]));
  rim.addCentreCap(0.012, 0.085);
}

// biome-ignore format: outlines and sections read best as rows
function split10(rim: RimBuilder, r: number): void {
  const tip = 0.93 * r;
  for (const side of [-1, 1]) {
    const outline: SpokeOutline = [[0.006 * side, 0.06], [0.02 * side, tip], [0.04 * side, tip], [0.03 * side, 0.06]];
    rim.painted.push(...aroundAxle(extrudeSpoke(outline, 0.022, sinkingDish(0.022, 0.02, 0, r, 1), 0.0035), 5));
  }
  rim.painted.push(rim.reversedLathe([
    [0.9 * r, 0], [0.9 * r, 0.012], [0.95 * r, 0.016], [0.99 * r, 0.03], [r + 0.012, 0.034], [r + 0.012, 0.024],
  ]));
  rim.addCentreCap(0.02, 0.078);
}

/** A thin bar between two points of the wheel plane, each given as radius and angle. */
function strut(fromRadius: number, fromAngle: number, toRadius: number, toAngle: number, x: number): BufferGeometry {
  const from = new Vector2(Math.cos(fromAngle), Math.sin(fromAngle)).multiplyScalar(fromRadius);
  const span = new Vector2(Math.cos(toAngle), Math.sin(toAngle)).multiplyScalar(toRadius).sub(from);
  const bar = new BoxGeometry(0.016, span.length(), 0.011).rotateX(span.angle());
  return bar.translate(x, from.x + span.x / 2, from.y + span.y / 2);
}

// biome-ignore format: outlines and sections read best as rows
function mesh3(rim: RimBuilder, r: number): void {
  const face = 0.84 * r;
  const hub = 0.075;
  const tip = face - 0.008;
  const middle = (hub + tip) / 2;
  for (const lean of [-Math.PI / 10, Math.PI / 10]) {
    rim.painted.push(...aroundAxle(strut(hub, 0, middle, 0.55 * lean, 0.018), 10));
    rim.painted.push(...aroundAxle(strut(middle, 0.55 * lean, tip, lean, 0.013), 10));
  }
  rim.painted.push(
    axleTorus(middle, 0.006, 4, rim.segments(36)).translate(0.016, 0, 0),
    rim.reversedLathe([[face - 0.012, 0.004], [face - 0.012, 0.02], [face + 0.002, 0.022], [face + 0.002, 0]], 48),
  );
  rim.chrome.push(rim.reversedLathe([
    [face, -0.004], [face, 0.02], [face + 0.008, 0.026], [0.97 * r, 0.028], [r + 0.008, 0.03], [r + 0.012, 0.024],
    [r + 0.004, 0.012],
  ]));
  rim.addBolts(24, face + 0.014, 0.03, 0.0045);
  rim.addCentreCap(0.02, 0.08);
}

// biome-ignore format: outlines and sections read best as rows
function blade(rim: RimBuilder, r: number): void {
  const hub = 0.06;
  const tip = 0.96 * r;
  const edge = (side: number): SpokeOutline =>
    Array.from({ length: 11 }, (_, step) => {
      const along = step / 10;
      const radius = hub + (tip - hub) * along;
      const sweep = 0.62 * along ** 2;
      const half = side * (0.026 * (1 - along) + 0.011 * along);
      return [radius * Math.sin(sweep) + half * Math.cos(sweep), radius * Math.cos(sweep) - half * Math.sin(sweep)];
    });
  const outline = [...edge(1), ...[...edge(-1)].reverse()];
  rim.painted.push(
    ...aroundAxle(extrudeSpoke(outline, 0.02, sinkingDish(0.028, 0.036, hub, tip, 0.8), 0.004), 7),
    rim.reversedLathe([[0.93 * r, -0.004], [0.93 * r, 0.004], [0.97 * r, 0.016], [r + 0.01, 0.03], [r + 0.012, 0.022]]),
  );
  rim.addCentreCap(0.028, 0.07);
}

// biome-ignore format: outlines and sections read best as rows
function deep3(rim: RimBuilder, r: number): void {
  const face = 0.66 * r;
  const outline = symmetric([[0.05, 0.045], [0.042, 0.6 * face], [0.036, face + 0.006]]);
  const spoke = extrudeSpoke(outline, 0.03, sinkingDish(0.006, 0.05, 0.06, face, 1.2), 0.006);
  rim.painted.push(...aroundAxle(spoke, 3, Math.PI / 6));
  rim.chrome.push(rim.lathe([
    [0.99 * r, 0.012], [r + 0.01, 0.024], [r + 0.012, 0.034], [r + 0.004, 0.04], [0.94 * r, 0.041],
    [face + 0.014, 0.038], [face, 0.03], [face - 0.004, -0.06],
  ]));
  rim.addBolts(18, face + 0.012, 0.036, 0.004);
  rim.addCentreCap(0.008, 0.09);
}

// biome-ignore format: outlines and sections read best as rows
function steelie(rim: RimBuilder, r: number): void {
  const plate = new Shape().absarc(0, 0, 0.9 * r, 0, FULL_TURN);
  plate.holes.push(new Path().absarc(0, 0, 0.42 * r, 0, FULL_TURN, true));
  for (let hole = 0; hole < 8; hole++) {
    const angle = (FULL_TURN * (hole + 0.5)) / 8;
    const vent = new Path().absarc(0.66 * r * Math.cos(angle), 0.66 * r * Math.sin(angle), 0.11 * r, 0, FULL_TURN, true);
    plate.holes.push(vent);
  }
  rim.painted.push(
    extrudeAlongAxle(plate, 0.008, 0.003, 0.003, rim.curveSteps(16)),
    rim.reversedLathe([[0.88 * r, 0.004], [0.92 * r, -0.004], [0.97 * r, 0.008], [r + 0.008, 0.022], [r + 0.01, 0.014]], 48),
    rim.lathe([[0.44 * r, 0.004], [0.42 * r, 0.018], [0.36 * r, 0.024], [0.001, 0.026]], 40),
  );
  rim.addBolts(5, 0.26 * r, 0.03, 0.009);
  rim.addDome(0.15 * r, 0.45, 0.026);
}

const SCULPTED_RIMS = new Map([
  ['star5', { build: star5, discOffset: -0.058 }],
  ['split10', { build: split10, discOffset: -0.05 }],
  ['mesh3', { build: mesh3, discOffset: -0.05 }],
  ['blade', { build: blade, discOffset: -0.05 }],
  ['steelie', { build: steelie, discOffset: -0.05 }],
  ['deep3', { build: deep3, discOffset: -0.098 }],
]);

const builtRims = new Map<string, RimStyleParts>();

/** The shared parts of a sculpted rim, or null when the style is not one. */
export function rimStyleParts(style: string, r: number, tier?: SegmentTier): RimStyleParts | null {
  const design = SCULPTED_RIMS.get(style);
  if (!design) return null;
  return getOrMake(builtRims, `${style}:${r.toFixed(4)}:${tier}`, () => {
    const rim = new RimBuilder(tier ? DETAIL_BY_TIER[tier] : 1);
    design.build(rim, r);
    // biome-ignore format: a section reads best as one line
    rim.dark.push(rim.lathe([[0.985 * r, -0.02], [0.985 * r, -0.1]], 32));
    return {
      painted: joinShapes(rim.painted),
      chrome: joinShapes(rim.chrome),
      dark: joinShapes(rim.dark),
      discOffset: design.discOffset,
    };
  });
}
