/** Wheels around a wide screen: the closed one of a hypercar, and a yoke without a top. */
import { Vector3 } from 'three';
import { curvePoints, extrudeShape, roundedBox, roundedRectShape, sweepSection } from '../cabinShapes';
import { DISPLAY_ASPECT } from '../displays/displayMaterials';
import { interiorMaterial } from '../materials/interiorMaterials';
import { AXIS, rimOutline } from './rim';
import type { WheelDraft } from './WheelDraft';

/**
 * Share of the wheel's radius on which both styles are laid out: 0.18 becomes 0.162. The rims
 * themselves bulge a little beyond it at the sides.
 */
const REACH = 0.9;
/** The yoke's line from its upper left end to the bottom, in shares of its reach and of the wheel's radius. */
const YOKE = {
  across: 1.05,
  line: [
    [-0.78, 0.42],
    [-1, 0.252],
    [-1.02, 0],
    [-0.95, -0.372],
    [-0.7, -0.62],
  ],
  endsRiseM: 0.01,
  bottomSinksM: 0.006,
} as const;
/**
 * Height of the rim's top in shares of `reach`. It repeats the hyper outline's height in `rim.ts`
 * and the first point of `YOKE.line`, so change them together.
 */
const TOP = { hyper: 0.66, yoke: 0.42 } as const;
const LIGHTS = { count: 17, radius: 0.0032, belowTopM: 0.018, overScreenM: 0.012 } as const;

/**
 * Both styles differ only in the rim and in how high the lights may sit; plate, spokes, screen,
 * keys and paddles are common. Like the road wheels, it must be run to its end.
 */
export function* buildScreenWheel(draft: WheelDraft, style: 'hyper' | 'yoke'): Generator<void, void> {
  const reach = REACH * draft.radius;
  if (style === 'hyper') addClosedRim(draft, reach);
  else addYokeRim(draft, reach);
  yield;

  const { carbon, alu } = draft.materials;
  const plate = extrudeShape(roundedRectShape(1.5 * reach, 0.8 * reach, 0.026), 0.014, 0.004);
  draft.add(plate, carbon, [0, -0.004, -0.006]);
  for (const side of [-1, 1]) {
    // Starts inside the plate, whose half width is 0.75 of `reach`, and stops at `reach`, while
    // the rim's line passes at about 1.07 to 1.08 of it. For a radius of 0.18 that leaves some 12
    // mm, less than the tube's half width there, so no gap shows.
    const from = [0.63 * reach * side, -0.004, 0] as const;
    draft.spoke({ from, to: [reach * side, 0, 0], widths: [0.05, 0.034], thickness: 0.012, material: carbon });
  }
  yield;

  const width = 1.05 * reach;
  draft.display(width, -0.004, 0.0135, { border: 0.01, corner: 0.007, depth: 0.005 });
  const { count, radius, belowTopM, overScreenM } = LIGHTS;
  // Sits 12 mm above half the screen's height, unless that comes closer than 18 mm to the rim's
  // top line. With a `reach` of 0.162 the limit is about 0.089 for the hypercar and 0.050 for the
  // yoke.
  const y = Math.min(TOP[style] * reach - belowTopM, width / DISPLAY_ASPECT.gt / 2 + overScreenM);
  draft.lightBar({ count, radius, reach: 0.46 * width, y, strip: [0.98 * width, 0.011, 0.005] });
  yield;

  const key = interiorMaterial('plastic', { color: 0x2b2d33, roughness: 0.35, fill: 1.6 });
  for (const x of [-1, 1]) {
    for (const keyY of [0.014, -0.012]) {
      draft.add(roundedBox(0.014, 0.014, 0.004, 0.002, 3), key, [x * (width / 2 + 0.018), keyY, 0.009]);
    }
  }
  draft.paddles(0.12, alu);
}

const rimLeather = ({ spec }: WheelDraft) => interiorMaterial('perforated', { color: spec.rim });

function addClosedRim(draft: WheelDraft, reach: number): void {
  const points = rimOutline('hyper', reach, draft.path);
  const sizes = points.map(({ x }) => {
    // Reaches 1 at the outline's widest point, as 1.08 is the hyper shape's half width in
    // `rim.ts`. The sixth power keeps the thickening at the sides: halfway out it is only 1/64.
    const grown = (Math.abs(x) / (1.08 * reach)) ** 6;
    return [0.0105 + 0.006 * grown, 0.014 + 0.007 * grown] as const;
  });
  draft.rim({ points, sizes, seg: draft.seg }, [{ from: 0, to: draft.path, material: rimLeather(draft) }]);
}

/**
 * Swept directly instead of through `draft.rim`, because this line is open and `sweepRim` joins
 * the last point to the first.
 */
function addYokeRim(draft: WheelDraft, reach: number): void {
  const across = YOKE.across * reach;
  const left = YOKE.line.map(([x, y], i) => new Vector3(x * across, y * reach + (i === 0 ? YOKE.endsRiseM : 0), 0));
  // Mirrored and then reversed, so that the curve runs down the left side, through the bottom and
  // up the right without doubling back.
  const right = left.map(({ x, y }) => new Vector3(-x, y, 0)).reverse();
  const bottom = new Vector3(0, -0.62 * reach - YOKE.bottomSinksM, 0);
  const line = curvePoints([...left, bottom, ...right], draft.path);
  const size = (i: number) => {
    // Thickest at the grips and 0.012 by 0.016 at the bottom, where x is 0. It slightly exceeds 1
    // where the line goes beyond `across`.
    const grown = (Math.abs(line[i].x) / across) ** 4;
    return [0.012 + 0.008 * grown, 0.016 + 0.008 * grown] as const;
  };
  // Turned away from the driver, the join of the leather lies on the outside.
  const away = AXIS.clone().negate();
  draft.add(sweepSection(line, false, draft.seg, size, { normalRef: () => away }), rimLeather(draft));
}
