/** The wheel of a touring car: a carbon plate between two grips, with a screen, shift lights and coloured buttons. */
import { Shape, type Vector3 } from 'three';
import { extrudeShape, roundedBox } from '../cabinShapes';
import { interiorMaterial } from '../materials/interiorMaterials';
import { nearestAngleIndex, type Rim, rimOutline } from './rim';
import type { WheelDraft } from './WheelDraft';

/**
 * Builds the racing wheel on a draft, from the rim inwards: grips and carbon around the edge, a
 * plate cut to follow that edge, then screen, lamps, buttons and knobs on its face, and the
 * paddles behind. The plate is derived from the rim's own points, so a change to the outline
 * changes both. The yields between these stages let the caller pause, and the wheel is complete
 * only when the generator has ended.
 */
const RIM_SHARE = 0.86;
/** How far the plate stays inside the rim: more at the grips, which hands close around. */
const PLATE = { points: 64, middle: 0.9, sides: 0.82, sidesFrom: 0.7, height: 0.92 } as const;
// biome-ignore format: a table
const BUTTONS = [
  { color: 0xd8262e, x: -0.085, y: 0.022 },
  { color: 0xf0b81c, x: -0.085, y: -0.008 },
  { color: 0x2f7df6, x: 0.085, y: 0.022 },
  { color: 0x2fbf5a, x: 0.085, y: -0.008 },
  { color: 0xe9edf2, x: -0.06, y: -0.04 },
  { color: 0xd8262e, x: 0.06, y: -0.04 },
] as const;

export function* buildRacingWheel(draft: WheelDraft): Generator<void, void> {
  const { path, seg, materials } = draft;
  const { grip, carbon, marker, alu } = materials;
  const reach = RIM_SHARE * draft.radius;
  const points = rimOutline('gt', reach, path);
  const sizes = points.map(({ x }) => {
    // The sixth power keeps the growth to the far sides: halfway out it is 1/64, at the full reach
    // 1, where the sizes become 0.020 and 0.025.
    const grown = (Math.abs(x) / reach) ** 6;
    return [0.012 + 0.008 * grown, 0.016 + 0.009 * grown] as const;
  });
  const at = (degrees: number) => nearestAngleIndex(points, degrees);
  const top = at(90);
  const half = Math.max(1, Math.round(0.005 * path));
  // Each range starts where the one before it ends, and the last closes the ring at -40 degrees.
  // An angle has to change in both ranges that share it, or a gap or an overlap appears.
  draft.rim({ points, sizes, seg }, [
    { from: at(-40), to: at(40), material: grip },
    { from: at(40), to: top - half, material: carbon },
    { from: top - half, to: top + half, material: marker },
    { from: top + half, to: at(140), material: carbon },
    { from: at(140), to: at(220), material: grip },
    { from: at(220), to: at(-40), material: carbon },
  ]);
  yield;
  draft.add(extrudeShape(plateOutline(points, reach), 0.016, 0.004), carbon, [0, 0, -0.006]);
  yield;

  // This also sets draft.screen, by which buildSteeringWheel picks the smaller turn.
  draft.display(0.105, 0.012, 0.0145, { border: 0.012, corner: 0.006, depth: 0.006 });
  // The lamps stand 0.132 / 14, about 9.4 mm, apart and are 7.2 mm wide, so they don't touch.
  draft.lightBar({ count: 15, radius: 0.0036, reach: 0.066, y: 0.056, strip: [0.146, 0.012, 0.006] });
  yield;
  for (const { color, x, y } of BUTTONS) {
    draft.ring(0.0085, 0.0018, alu, [x, y, 0.011]);
    const cap = interiorMaterial('plastic', { color, roughness: 0.35, fill: 2 });
    draft.peg(0.0074, 0.0078, 0.006, cap, [x, y, 0.012]);
  }
  for (const x of [-0.028, 0.028]) {
    draft.peg(0.009, 0.0095, 0.012, alu, [x, -0.034, 0.012]);
    // A pointer from the knob's middle to near its upper edge, sunk half a millimetre into its
    // front at 0.018.
    draft.add(roundedBox(0.0022, 0.008, 0.002, 0.0008, 2), materials.hubPlastic, [x, -0.03, 0.0185]);
  }
  yield;
  draft.paddles(0.11, carbon);
}

function plateOutline(points: Rim['points'], reach: number): Shape {
  const inside = ({ x, y }: Vector3) => {
    // With a reach of 0.15 the limit is 0.105: a point at x = 0.10 moves in to 0.09, one at 0.12
    // to 0.0984.
    const share = Math.abs(x) > PLATE.sidesFrom * reach ? PLATE.sides : PLATE.middle;
    return [share * x, PLATE.height * y] as const;
  };
  const outline = new Shape();
  for (let i = 0; i < PLATE.points; i++) {
    // Picks points evenly from a rim of whatever length: of 160 it takes 0, 2, 5, 7 and so on, and
    // the index stays below the length.
    const [x, y] = inside(points[Math.floor((i * points.length) / PLATE.points)]);
    if (i === 0) outline.moveTo(x, y);
    else outline.lineTo(x, y);
  }
  outline.closePath();
  return outline;
}
