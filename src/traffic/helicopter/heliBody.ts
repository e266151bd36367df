/**
 * The helicopter's shape, as a table of simple solids merged into one mesh. Each vertex carries its colour, its glow
 * and the channel that makes it blink. The nose points to −z, and the rotor's hub is the origin.
 */
import {
  BoxGeometry,
  BufferAttribute,
  type BufferGeometry,
  CircleGeometry,
  Color,
  CylinderGeometry,
  Euler,
  PlaneGeometry,
  Quaternion,
  SphereGeometry,
} from 'three';
import { mergeGeometries } from 'three/addons/utils/BufferGeometryUtils.js';
import { getOrMake } from '@/base/collections/getOrMake';

type Triple = readonly [number, number, number];

/** What scales a vertex's glow. The shader knows them by these numbers. */
const CHANNEL = { steady: 0, beacon: 1, strobe: 2, barRed: 3, barBlue: 4 } as const;

/** The livery texture's height, and that of the white strip at its bottom, which every plain part samples. */
export const LIVERY_ROWS = { all: 72, white: 8 } as const;
/**
 * In metres from the hub: below the cabin and ahead of the rotor. The lens part sits here, and the
 * model hands out the same point as the searchlight's place, so moving it moves both.
 */
export const LAMP_AT: Triple = [0, -2.05, -1.55];

/**
 * How a part looks. The lamps have a black `color`, so what they show comes almost wholly from
 * `glow`.
 */
interface Finish {
  color: number;
  /** An sRGB colour, or linear values for a lamp. */
  glow: number | Triple;
  /**
   * Left out, it counts as steady, and the shader then multiplies the glow by 1.
   */
  channel?: number;
}

// biome-ignore format: a table
const FINISHES = {
  hull:    { color: 0x2c3850, glow: 0x121a2a },
  unlit:   { color: 0x2c3850, glow: 0 },
  glass:   { color: 0x0c1622, glow: 0x0d2c3a },
  livery:  { color: 0xffffff, glow: 0x5a5f68 },
  navRed:  { color: 0, glow: [4, 0.2, 0.2] },
  navGreen:{ color: 0, glow: [0.2, 4, 0.6] },
  lens:    { color: 0, glow: [3, 2.9, 2.6] },
  beacon:  { color: 0, glow: 0xffffff,        channel: CHANNEL.beacon },
  strobe:  { color: 0, glow: 0xffffff,        channel: CHANNEL.strobe },
  barRed:  { color: 0, glow: [1, 0.05, 0.04], channel: CHANNEL.barRed },
  barBlue: { color: 0, glow: [0.1, 0.3, 1.6], channel: CHANNEL.barBlue },
} as const satisfies Record<string, Finish>;

/**
 * The turn is in radians about the shape's own origin and happens before the move to `at`.
 */
type Part = readonly [finish: keyof typeof FINISHES, shape: BufferGeometry, at: Triple, turn?: Triple];

const QUARTER = Math.PI / 2;

const box = (width: number, height: number, length: number) => new BoxGeometry(width, height, length);
/**
 * Stands along y. A quarter turn about x lays it along z with `top` to the rear, so the boom
 * tapers from 0.42 at the cabin to 0.18 at the tail.
 */
const tube = (top: number, bottom: number, length: number, sides: number) =>
  new CylinderGeometry(top, bottom, length, sides);
/**
 * A cap of the unit sphere around +y, reaching `latitude` radians down from the pole: `QUARTER`
 * gives half a sphere.
 */
const dome = (sides: number, latitude: number) => new SphereGeometry(1, sides, 6, 0, 2 * Math.PI, 0, latitude);
const lampCube = () => box(0.16, 0.16, 0.16);
/**
 * An ellipse 1.4 × `width` wide and 0.75 high: 0.85 gives 1.19 by 0.75. It faces +z until it is
 * turned outward.
 */
const sideWindow = (width: number) => new CircleGeometry(0.5, 12).scale(1.4 * width, 0.75, 1);

// biome-ignore format: a table
function centreParts(lite: boolean): Part[] {
  const sides = lite ? 8 : 12;
  const cabin = new SphereGeometry(1, sides, Math.max(6, sides - 3)).scale(1.15, 1.05, 2.35);
  // The cap's axis is later tipped forward and 0.3 radians up, so the y scale of 1.62 becomes its
  // reach toward the nose and the z scale its height.
  const canopy = dome(sides, Math.PI / 2.4).scale(1.17, 1.62, 1);
  return [
    ['hull',   cabin,                               [0, -1.05, -0.2]],
    ['glass',  canopy,                              [0, -0.85, -0.95], [0.3 - QUARTER, 0, 0]],
    ['hull',   tube(0.18, 0.42, 5.4, lite ? 6 : 8), [0, -0.7, 4.3],    [QUARTER + 0.06, 0, 0]], // tail boom
    ['hull',   box(0.12, 1.5, 0.9),                 [0, -0.05, 6.9],   [-0.35, 0, 0]], // fin
    ['hull',   box(2.1, 0.08, 0.55),                [0, -0.6, 5.9]], // stabiliser
    ['hull',   box(1.1, 0.55, 2),                   [0, -0.2, 0.55]], // engine
    ['hull',   tube(0.1, 0.12, 0.45, 6),            [0, 0.15, 0]], // mast
    ['beacon', lampCube(),                          [0, 0.1, 1.2]],
    ['strobe', lampCube(),                          [0, 0.7, 7.15]],
    ['strobe', lampCube(),                          [0, -2.1, 0.6]],
    ['lens',   tube(0.22, 0.26, 0.3, 10),           LAMP_AT,           [QUARTER - 0.5, 0, 0]],
    ['unlit',  box(1.36, 0.16, 0.3),                [0, -2.06, -0.45]], // under the light bar
  ];
}

// biome-ignore format: a table
function sideParts(side: number): Part[] {
  // With the nose at −z, negative x is the left: red there and green on the right, as is usual on
  // aircraft.
  const nav = side < 0 ? 'navRed' : 'navGreen';
  const bar = side < 0 ? 'barRed' : 'barBlue';
  // `side` is −1 or 1 and mirrors places and angles, never the shapes. The livery is turned to
  // face outward instead of being scaled by −1, so its lettering reads the right way round on both
  // flanks.
  return [
    ['hull',   tube(0.06, 0.06, 4, 5),       [side * 1.05, -2.35, -0.1], [QUARTER, 0, 0]], // skid
    ['hull',   box(0.07, 0.75, 0.07),        [side * 0.9, -1.95, -1.1],  [0, 0, side * 0.35]], // struts
    ['hull',   box(0.07, 0.75, 0.07),        [side * 0.9, -1.95, 0.9],   [0, 0, side * 0.35]],
    ['livery', new PlaneGeometry(2.6, 0.62), [side * 1.17, -1.05, 0.05], [0, side * QUARTER, 0]],
    [nav,      lampCube(),                   [side * 1.05, -0.62, 5.9]],
    [bar,      box(0.62, 0.18, 0.34),        [side * 0.34, -2.13, -0.45]],
    [bar,      box(0.15, 0.13, 0.2),         [side * 1.05, -2.35, -2.14]],
    [bar,      box(0.15, 0.13, 0.2),         [side * 1.05, -2.35, 1.94]],
  ];
}

// biome-ignore format: a table
function fineParts(): Part[] {
  const onSide = (side: number): Part[] => [
    ['hull',  tube(0.11, 0.13, 0.5, 8), [side * 0.32, -0.12, 1.65],  [QUARTER - 0.25, 0, 0]], // exhaust
    ['hull',  box(0.42, 0.04, 0.32),    [side * 1.05, -2, -0.2]], // step
    ['glass', sideWindow(0.85),         [side * 1.13, -0.55, -0.95], [0, side * QUARTER, 0]],
    ['glass', sideWindow(0.7),          [side * 1.13, -0.55, 0.15],  [0, side * QUARTER, 0]],
  ];
  return [
    ['hull', dome(10, QUARTER).scale(0.6, 0.38, 1.25), [0, -0.05, 0.4]], // cowling
    ['hull', box(0.1, 0.7, 0.55),                      [0, -1.15, 6.6], [0.4, 0, 0]], // ventral fin
    ['hull', new SphereGeometry(0.24, 10, 8),          [0.45, -2, -1.75]], // camera
    ['hull', box(0.03, 0.32, 0.12),                    [0, -2.2, 0.2],  [0.3, 0, 0]], // antennas
    ['hull', box(0.03, 0.32, 0.12),                    [0, -2.2, 1.4],  [0.3, 0, 0]],
    ...onSide(-1),
    ...onSide(1),
  ];
}

/**
 * Merging needs the same attributes on every part, so each leaves here without an index and with
 * colour, glow, blink and uv set.
 */
function paintHeliPart([name, shape, at, turn = [0, 0, 0]]: Part): BufferGeometry {
  const { color, glow, channel = CHANNEL.steady }: Finish = FINISHES[name];
  const part = shape.toNonIndexed();
  // Turn first, then move: the other way round, the part would swing about the hub.
  part.applyQuaternion(new Quaternion().setFromEuler(new Euler(...turn))).translate(...at);
  const { uv } = part.attributes;
  const fill = (attribute: string, values: readonly number[]): void => {
    // Repeats `values` for each vertex: three numbers for a colour, one for the channel.
    const array = Float32Array.from({ length: uv.count * values.length }, (_, i) => values[i % values.length]);
    part.setAttribute(attribute, new BufferAttribute(array, values.length));
  };
  fill('color', new Color(color).toArray());
  // A number is converted from sRGB to linear and stays within 1; a triple goes in as it is, so a
  // lamp can exceed 1, as `navRed` does with 4.
  fill('heliEmis', typeof glow === 'number' ? new Color(glow).toArray() : glow);
  fill('heliBlink', [channel]);

  const strip = LIVERY_ROWS.white / LIVERY_ROWS.all;
  // The strip is 8 / 72, about 0.11 of the height. Livery v from 0 to 1 is squeezed into 0.11 to
  // 1, so 0.5 lands at 0.56. Other parts sample the middle of the strip, away from the dark paint,
  // and white leaves their colour and glow unchanged.
  if (name === 'livery') for (let i = 0; i < uv.count; i++) uv.setY(i, strip + uv.getY(i) * (1 - strip));
  else fill('uv', [0.5, strip / 2]);
  return part;
}

function buildGeometry(lite: boolean) {
  const parts = [...centreParts(lite), ...sideParts(-1), ...sideParts(1), ...(lite ? [] : fineParts())];
  // The rotors stay out of the body because they spin on their own. They are centred on the
  // origin, and the model places their meshes; moved here, they would circle the hub instead of
  // turning in place.
  return {
    body: mergeGeometries(parts.map(paintHeliPart)),
    disc: new CircleGeometry(5.3, lite ? 18 : 28).rotateX(-QUARTER),
    tail: new CircleGeometry(0.8, 12).rotateY(QUARTER),
    blades: mergeGeometries([box(10.4, 0.05, 0.3), box(0.3, 0.05, 10.4)]),
  };
}

/**
 * Keyed by `lite`, so it holds two entries at most. Changing or disposing a geometry from here
 * affects every helicopter that uses it.
 */
const built = new Map<boolean, ReturnType<typeof buildGeometry>>();

/** Shared by every helicopter of its variant, and kept for the life of the page. */
export function heliGeometry(lite: boolean) {
  return getOrMake(built, lite, buildGeometry);
}
