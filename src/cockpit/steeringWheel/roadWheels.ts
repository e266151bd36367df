/** The two sporty wheels of a road car, with thumb rests, paddles and switches: round, or flat at the bottom. */
import { CylinderGeometry, Group, type Material, MathUtils, Mesh, Vector3 } from 'three';
import { roundedBox, sweepSection } from '../cabinShapes';
import { interiorMaterial } from '../materials/interiorMaterials';
import { AXIS, nearestAngleIndex, type Rim, type RimRange, rimOutline } from './rim';
import { PIANO, type Place, type WheelDraft } from './WheelDraft';

/**
 * Metres throughout; the corner and the bulge are handed to `roundedBox` along with the three
 * sides.
 */
const HUB = { width: 0.128, height: 0.094, depth: 0.046, corner: 0.02, bulge: 0.004 } as const;
const STITCH_ANGLE = 0.55;
/** Shift lights along the top of the flat wheel's rim, in degrees. */
const LIGHTS = { count: 9, from: 116, sweep: -52, inward: 0.004, radius: 0.0034, z: 0.0172 } as const;
/**
 * Begins and ends 3 degrees beyond the outer lamps: 119 to 61 against 116 to 64, both centred on
 * 12 o'clock. The strip's `z` plus its half depth is 0.0167, so lamps centred at 0.0172 stand just
 * in front of it. Change the two records together.
 */
const LIGHT_STRIP = { points: 24, from: 119, sweep: -58, halfWidth: 0.0065, halfDepth: 0.0045, z: 0.0122 } as const;
const POD = { x: 0.083, y: -0.006, z: 0.014, tilt: 0.08 } as const;

/** Thicker at the sides, with rests for the thumbs a little above them. */
function tubeSize({ x, y }: Vector3): readonly [number, number] {
  // The cosine of the point's angle, whatever the rim's radius: 0 at 12 and 6 o'clock, 1 at 3 and
  // 9. A point at the wheel's centre would give NaN.
  const across = Math.abs(x) / Math.hypot(x, y);
  const side = across ** 6;
  // A bump that peaks where `across` is 0.9, about 26 degrees above the horizontal, and only in
  // the upper half. There the half section grows to about 0.0174 by 0.020, from 0.0138 by 0.0168
  // at 12 o'clock.
  const rest = y > 0 ? Math.exp(-(((across - 0.9) / 0.06) ** 2)) : 0;
  return [0.0138 + 0.0018 * side + 0.0026 * rest, 0.0168 + 0.0022 * side + 0.002 * rest];
}

/**
 * Splits the rim into six stretches that begin where the one before ends, so neighbours share a
 * ring of points and no gap opens. The first runs from -48 to 48 degrees, past 3 o'clock, so its
 * `from` is the larger index and `sweepRim` adds a full turn to `to`.
 */
function flatRanges({ path, materials }: WheelDraft, { points }: Rim): RimRange[] {
  const { grip, rim, marker } = materials;
  const at = (degrees: number) => nearestAngleIndex(points, degrees);
  const top = at(90);
  // At least one step to each side: with 80 points 0.48 rounds to 0, and a range whose ends are
  // equal would be swept all the way around in the marker's material.
  const half = Math.max(1, Math.round(0.006 * path));
  return [
    { from: at(-48), to: at(48), material: grip },
    { from: at(48), to: top - half, material: rim },
    { from: top - half, to: top + half, material: marker },
    { from: top + half, to: at(132), material: rim },
    { from: at(132), to: at(228), material: grip },
    { from: at(228), to: at(-48), material: rim },
  ];
}

/**
 * Nothing is built until the generator is run, and the wheel is complete only when it has run to
 * its end; each `yield` lets the caller pause between parts. The rim's points come first, since
 * the spokes look up their ends on them.
 */
export function* buildRoadWheel(draft: WheelDraft, shape: 'flat' | 'round'): Generator<void, void> {
  const isFlat = shape === 'flat';
  const { radius, path, seg, materials } = draft;
  const points = rimOutline(shape, radius, path);
  const rim: Rim = { points, sizes: points.map(tubeSize), seg };
  // From 0 to `path` is one ring more than there are points, and the last ring is the first again,
  // which closes the loop.
  draft.rim(rim, isFlat ? flatRanges(draft, rim) : [{ from: 0, to: path, material: materials.rim }]);
  draft.stitch(rim, STITCH_ANGLE);
  yield;

  const { width, height, depth, corner, bulge } = HUB;
  draft.add(roundedBox(width, height, depth, corner, 7, bulge), materials.hubLeather, [0, 0.004, 0.012]);
  draft.add(roundedBox(0.1, 0.006, 0.006, 0.0028), materials.trim, [0, -0.026, 0.037]);
  yield;
  const metal = isFlat ? materials.carbon : materials.alu;
  addSpokes(draft, rim, metal);
  draft.paddles(0.075, metal);
  yield;
  for (const side of [-1, 1]) addSwitches(draft, side);
  yield;
  if (isFlat) addTopLights(draft);
}

/**
 * Side spokes end 8 degrees below the horizontal, at 188 and -8, which mirror each other.
 */
function addSpokes(draft: WheelDraft, { points }: Rim, material: WheelDraft['materials']['alu']): void {
  for (const side of [-1, 1]) {
    const end = points[nearestAngleIndex(points, side < 0 ? 188 : -8)].clone();
    // Ends 9 mm short of the tube's centre line, less than the tube's half width of at least 13.8
    // mm, so the end is buried in the rim. `setLength` writes to the vector, hence the clone: the
    // rim still owns its point.
    end.setLength(end.length() - 0.009);
    const to: Place = [end.x, end.y + 0.002, 0];
    draft.spoke({ from: [0.05 * side, -0.012, 0.004], to, widths: [0.05, 0.034], thickness: 0.013, material });
  }
  const bottom = points[nearestAngleIndex(points, -90)];
  const to: Place = [bottom.x, bottom.y + 0.01, 0];
  draft.spoke({ from: [0, -0.04, 0.004], to, widths: [0.046, 0.03], thickness: 0.012, material });
}

/** Four buttons and a thumb roller, where a thumb reaches them. */
function addSwitches({ spin, materials }: WheelDraft, side: number): void {
  // The group carries place and tilt, so what is put in it is placed from the pod's own centre and
  // turns with `spin`. Opposite signs of `side` make the two pods mirror images.
  const pod = new Group();
  pod.position.set(side * POD.x, POD.y, POD.z);
  pod.rotation.z = -side * POD.tilt;
  spin.add(pod);
  const put = (shape: ReturnType<typeof roundedBox>, material: Material, at: Place) => {
    const mesh = new Mesh(shape, material);
    mesh.position.set(...at);
    pod.add(mesh);
  };
  put(roundedBox(0.046, 0.032, 0.007, 0.003, 4), interiorMaterial('piano', { color: PIANO.pod }), [0, 0, 0]);
  const cap = interiorMaterial('plastic', { color: 0x2a2c31, roughness: 0.45, fill: 1.6 });
  for (const x of [-0.011, 0.011]) {
    for (const y of [-0.007, 0.007]) {
      // A cylinder stands along y; the quarter turn lays it along the wheel's axis with its
      // narrower end towards the driver.
      put(new CylinderGeometry(0.0052, 0.0056, 0.004, 16).rotateX(Math.PI / 2), cap, [x, y, 0.0045]);
    }
  }
  // Turned to lie along x, on the pod's edge nearest the hub: `-0.0215 * side` points inwards on
  // both sides.
  const roller = new CylinderGeometry(0.0062, 0.0062, 0.009, 16).rotateZ(Math.PI / 2);
  put(roller, materials.alu, [-0.0215 * side, 0, 0.001]);
}

/**
 * Places everything on a true circle, which suits the flat wheel because its outline is cut off
 * only near the bottom.
 */
function addTopLights(draft: WheelDraft): void {
  const reach = draft.radius - LIGHTS.inward;
  const onRim = (degrees: number, z: number) =>
    new Vector3(reach, 0, z).applyAxisAngle(AXIS, MathUtils.DEG2RAD * degrees);

  const { points, from, sweep, halfWidth, halfDepth, z } = LIGHT_STRIP;
  const line = Array.from({ length: points }, (_, i) => onRim(from + (sweep * i) / (points - 1), z));
  const strip = sweepSection(line, false, 12, () => [halfWidth, halfDepth], { squircle: 3, normalRef: () => AXIS });
  draft.add(strip, interiorMaterial('piano', { color: PIANO.strip }));

  const { count } = LIGHTS;
  // Dividing by one less than the count puts a lamp on both ends: 116, 109.5 and so on to 64
  // degrees, with the fifth at 90. The negative sweep lists them from the driver's left to right.
  const lamps = Array.from({ length: count }, (_, i) =>
    onRim(LIGHTS.from + (LIGHTS.sweep * i) / (count - 1), LIGHTS.z),
  );
  draft.light(lamps, LIGHTS.radius);
}
