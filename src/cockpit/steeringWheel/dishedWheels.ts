/** Three-spoke wheels whose hub stands towards the driver: for drifting, for rallies, and in wood for a classic. */
import { CircleGeometry, type Material, MathUtils, Vector3 } from 'three';
import { lerp } from '@/base/maths';
import { roundedBox } from '../cabinShapes';
import { interiorMaterial } from '../materials/interiorMaterials';
import { nearestAngleIndex, type Rim, type RimRange, rimOutline } from './rim';
import { PIANO, type Place, type WheelDraft } from './WheelDraft';

/**
 * Builds the three dished styles from one table of measures, with a material and a hub chosen by
 * style. The rim lies in the plane z = 0 and the hub at z = depth, nearer the driver, so the
 * spokes slope from one to the other. The builder is a generator: it makes the rim, yields once,
 * then adds spokes and hub to the same draft. What lies on a spoke is placed by the same curve as
 * the spoke itself.
 */
export type DishedStyle = 'drift' | 'rally' | 'classic';

interface Dish {
  /** The rim's radius as a share of the cabin's. */
  reach: number;
  /**
   * In metres along z, from the plane of the rim to the hub.
   */
  depth: number;
  /**
   * Without a seg of its own, the spoke takes the draft's.
   */
  spoke: { widths: readonly [number, number]; thickness: number; seg?: number };
  /** Half the marker at 12 o'clock, as a share of the rim's points. */
  marker: number;
}

const DISHES: Readonly<Record<DishedStyle, Dish>> = {
  drift: { reach: 0.96, depth: 0.07, spoke: { widths: [0.034, 0.028], thickness: 0.006 }, marker: 0.006 },
  rally: { reach: 0.96, depth: 0.055, spoke: { widths: [0.04, 0.03], thickness: 0.006 }, marker: 0.014 },
  classic: { reach: 1.06, depth: 0.012, spoke: { widths: [0.016, 0.012], thickness: 0.004, seg: 8 }, marker: 0.006 },
};
const STITCH_ANGLE = 0.6;
/**
 * In degrees, counted from the driver's right towards the top: left, right and straight down.
 */
const SPOKE_ANGLES = [180, 0, 270];
/** Spokes run from here to just inside the rim's line. */
const SPOKE = { fromM: 0.03, endsInsideM: 0.008 } as const;

/**
 * Functions, so that a material is asked for only when its style is built.
 */
const rimMaterial: Readonly<Record<DishedStyle, (draft: WheelDraft) => Material>> = {
  drift: () => interiorMaterial('suede', { color: 0x1b1c20 }),
  rally: ({ spec }) => interiorMaterial('perforated', { color: spec.rim }),
  classic: () => interiorMaterial('wood', { color: 0x2c160a, color2: 0x5a3018 }),
};
const chrome = () => interiorMaterial('chrome', { color: 0xdfe3ea });
const spokeMaterial: Readonly<Record<DishedStyle, (draft: WheelDraft) => Material>> = {
  drift: ({ materials }) => materials.alu,
  rally: () => interiorMaterial('plastic', { color: 0x15161a, roughness: 0.4 }),
  classic: chrome,
};

export function* buildDishedWheel(draft: WheelDraft, style: DishedStyle): Generator<void, void> {
  const { path, seg } = draft;
  const { reach, marker } = DISHES[style];
  const thin = style === 'classic';
  const radius = reach * draft.radius;
  const points = rimOutline('round', radius, path);
  const sizes = points.map(({ x, y }) => {
    // Nearly 0 except close to 3 and 9 o'clock, so the rim swells where hands hold it: at 45
    // degrees it is 0.125. The first size thus goes from 0.0142 at the top over 0.01445 to 0.0162
    // at the side.
    const side = (Math.abs(x) / Math.hypot(x, y)) ** 6;
    return thin ? ([0.0102, 0.0118] as const) : ([0.0142 + 0.002 * side, 0.0172 + 0.002 * side] as const);
  });
  const rim: Rim = { points, sizes, seg };
  draft.rim(
    rim,
    thin ? [{ from: 0, to: path, material: rimMaterial.classic(draft) }] : markedRanges(draft, rim, style, marker),
  );
  // The wooden rim has no seam.
  if (!thin) draft.stitch(rim, STITCH_ANGLE);
  yield;
  for (const angle of SPOKE_ANGLES) addSpoke(draft, style, MathUtils.DEG2RAD * angle, radius);
  HUBS[style](draft, DISHES[style].depth);
}

function markedRanges(draft: WheelDraft, { points }: Rim, style: DishedStyle, share: number): RimRange[] {
  const top = nearestAngleIndex(points, 90);
  // At least one point to either side, or a coarse rim would lose its marker: with 96 points,
  // 0.006 gives 0.576 and rounds to 1, but with 60 it gives 0.36 and would round to 0.
  const half = Math.max(1, Math.round(share * draft.path));
  const yellow = () => interiorMaterial('leather', { color: 0xf2c21b, roughness: 0.5 });
  return [
    { from: top - half, to: top + half, material: style === 'rally' ? yellow() : draft.materials.marker },
    { from: top + half, to: top - half, material: rimMaterial[style](draft) },
  ];
}

function addSpoke(draft: WheelDraft, style: DishedStyle, angle: number, radius: number): void {
  const { depth, spoke } = DISHES[style];
  const towards = new Vector3(Math.cos(angle), Math.sin(angle), 0);
  const [start, end] = [SPOKE.fromM, radius - SPOKE.endsInsideM];
  const at = (distance: number, above = 0): Place => {
    const share = (distance - start) / (end - start);
    // The same arch that draft.spoke adds between its two ends, where this one is 0. If the two
    // differed, the pieces laid on a spoke would float or sink in. Halfway along a drift spoke, z
    // is 0.035 + 0.004 = 0.039.
    const arch = 0.004 * Math.sin(Math.PI * share);
    return [towards.x * distance, towards.y * distance, lerp(depth, 0, share) + arch + above];
  };
  draft.spoke({ ...spoke, from: at(start), to: at(end), material: spokeMaterial[style](draft) });

  const { hubPlastic } = draft.materials;
  /** Lies flat on the spoke, which falls away from the hub. */
  const lay = (shape: ReturnType<typeof roundedBox>, distance: number, above: number) => {
    // The slope goes into the geometry first, and the mesh then turns about z. That way the piece
    // tilts along its own spoke, whichever way that points.
    shape.rotateY(Math.atan2(depth, end - start));
    draft.add(shape, hubPlastic, at(distance, above), angle);
  };
  if (style === 'classic') {
    // The last number lifts a piece from the spoke's middle to its skin, which is half the
    // thickness away: 0.002 here.
    for (const share of [0.42, 0.59, 0.76])
      lay(roundedBox(0.016, 0.0055, 0.001, 0.0005, 2), lerp(start, end, share), 0.0025);
  }
  if (style === 'drift') {
    // No hole is cut: flat dark discs lie 0.6 mm above the skin, which is 0.003 from the spoke's
    // middle.
    for (const share of [0.42, 0.68]) lay(new CircleGeometry(0.0062, 20), 0.03 + share * (radius - 0.04), 0.0036);
  }
}

const HUBS: Readonly<Record<DishedStyle, (draft: WheelDraft, depth: number) => void>> = {
  /** A quick release, and the red button that holds the handbrake. */
  drift(draft, depth) {
    const { alu } = draft.materials;
    draft.peg(0.03, 0.032, 0.03, alu, [0, 0, depth - 0.012]);
    draft.ring(0.021, 0.0035, alu, [0, 0, depth + 0.006]);
    const red = interiorMaterial('plastic', { color: 0xd01822, roughness: 0.3, fill: 2.6 });
    // Reaches to depth + 0.012, so it stands out beyond the metal ring, which ends at depth +
    // 0.0095.
    draft.peg(0.0175, 0.019, 0.012, red, [0, 0, depth + 0.006]);
  },
  rally(draft, depth) {
    const pad = roundedBox(0.09, 0.07, 0.03, 0.02, 6, 0.004);
    draft.add(pad, interiorMaterial('suede', { color: 0x202126 }), [0, 0, depth]);
    // Flattened to an oval of about 47 by 37 mm from its centre, just outside the pad's 45 by 35.
    draft.ring(0.047, 0.0022, draft.materials.alu, [0, 0, depth + 0.012]).scale.y = 0.78;
  },
  classic(draft, depth) {
    draft.peg(0.034, 0.036, 0.022, chrome(), [0, 0, depth]);
    const cap = interiorMaterial('piano', { color: PIANO.cap });
    // Its back lies 2 mm inside the chrome boss, whose front is at depth + 0.011, so no gap shows.
    draft.peg(0.024, 0.025, 0.008, cap, [0, 0, depth + 0.013]);
    draft.ring(0.048, 0.0028, chrome(), [0, 0, depth + 0.004]);
  },
};
