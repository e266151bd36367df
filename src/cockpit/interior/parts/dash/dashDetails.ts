/** What sits on the dashboard: air vents, the placard, speakers and light strips. */
import { CylinderGeometry, MeshStandardMaterial, PlaneGeometry, Vector3 } from 'three';
import { extrudeShape, roundedBox, roundedRectShape } from '../../../cabinShapes';
import { plaqueOf } from '../../../displays/plaqueCatalogue';
import { PLAQUE_ASPECT, plaqueTexture } from '../../../displays/plaques';
import { inMetres } from '../../../materials/inMetres';
import type { InteriorContext } from '../../interiorContext';
import { addLedStrip, stepsBetween } from '../ledStrips';
import { addGroup, addPiece, addSpeaker, discShape, layOn, ringShape, SIDES } from '../pieces';
import type { DashBand } from './dashSurface';

/**
 * Fixes the small parts to a dashboard whose shape differs from car to car. No height or depth is
 * stored here: each part picks a band, a share along its profile and an x, and takes its place
 * from `dashPoint`. Parts that must lie flat also take two nearby profile points through
 * `surfaceAt`, which yields the outward direction, and each caller then settles its sign. The
 * parts don't depend on one another, so their order is free. Vents are left out where the cabin is
 * too narrow or the driver too close.
 */
const CENTRE_VENTS = { leastHalfM: 0.5, offsetM: 0.062, louvres: 4, tilt: -0.25 } as const;
const SIDE_VENTS = { wallM: 0.085, fromDriverM: 0.25, turn: 0.25, vanes: 5 } as const;
const SPEAKER = { wallM: 0.13, size: { radius: 0.034, tube: 0.0035, segments: 36, ringZ: 0.001 } } as const;
/**
 * The lift exceeds the radius by 1 mm, which keeps the strip from sinking into the knee panel.
 */
const KNEE_STRIP = { stepM: 0.03, fromDriverM: 0.23, wallM: 0.14, liftM: 0.0032, radiusM: 0.0022 } as const;

export function addDashDetails(cabin: InteriorContext): void {
  addCentreVents(cabin);
  addSideVents(cabin);
  addPlaque(cabin);
  addDashSpeakers(cabin);
  addKneeStrips(cabin);
}

function addCentreVents({ inner, layout, palette, choice, dash }: InteriorContext): void {
  if (layout.half <= CENTRE_VENTS.leastHalfM) return;
  const frame = extrudeShape(roundedRectShape(0.105, 0.048, 0.012), 0.012, 0.003, 4);
  const depth = inMetres(new PlaneGeometry(0.094, 0.037), 0.094, 0.037);
  const louvre = roundedBox(0.092, 0.003, 0.014, 0.0012, 2);
  // Both vents take their height from the middle of the car so that they stay level, while their
  // depth is read at their own x.
  const y = dash.dashPoint(1, 0.45, 0).y + 0.002;
  for (const side of SIDES) {
    // The pair shifts slightly towards the driver. With `driverX` at -0.35 the shift is -0.042,
    // which puts the vents at -0.104 and 0.02. Their centres stay 124 mm apart, enough for frames
    // 105 mm wide.
    const x = side * CENTRE_VENTS.offsetM + 0.12 * layout.driverX;
    const vent = addGroup(inner, [x, y, dash.dashPoint(1, 0.45, x).z + 0.004]);
    addPiece(vent, frame, choice.trim === 'wood' ? palette.alu : palette.piano, [0, 0, -0.006]);
    addPiece(vent, depth, palette.darkPlastic, [0, 0, 0.0065]);
    // The louvres lie at about -13, -4.3, 4.4 and 13.1 mm, evenly about the middle of a backing 37
    // mm high.
    for (let k = 0; k < CENTRE_VENTS.louvres; k++) {
      addPiece(vent, louvre, palette.alu, [0, -0.013 + 0.0087 * k, 0.004], CENTRE_VENTS.tilt);
    }
  }
}

/** Round, and turned towards the middle of the cabin. */
function addSideVents({ inner, layout, palette, dash }: InteriorContext): void {
  const ring = ringShape(0.036, 0.0055, 10, 40);
  const depth = discShape(0.034, 32);
  const vane = roundedBox(0.032, 0.0024, 0.01, 0.001, 2);
  const hub = new CylinderGeometry(0.009, 0.01, 0.012, 16).rotateX(Math.PI / 2);
  for (const side of SIDES) {
    const x = side * (layout.half - SIDE_VENTS.wallM);
    // A vent this near would run into the instruments' hood. With a half-width of 0.7 and
    // `driverX` at -0.37, the left vent at -0.615 is 0.245 away and is skipped, while the right
    // one stays.
    if (Math.abs(x - layout.driverX) < SIDE_VENTS.fromDriverM) continue;
    const { y, z } = dash.dashPoint(1, 0.3, x);
    const vent = addGroup(inner, [x, y, z + 0.006]);
    // A vent faces the rear, so a negative turn about y points the right one to the left, and the
    // left one gets the opposite turn.
    vent.rotation.y = -side * SIDE_VENTS.turn;
    addPiece(vent, ring, palette.alu);
    addPiece(vent, depth, palette.darkPlastic, [0, 0, -0.006]);
    // A vane is a bar through the middle, so five of them at steps of 36 degrees look like ten
    // spokes.
    for (let k = 0; k < SIDE_VENTS.vanes; k++) {
      addPiece(vent, vane, palette.alu, [0, 0, -0.002]).rotation.z = (k / SIDE_VENTS.vanes) * Math.PI;
    }
    addPiece(vent, hub, palette.alu);
  }
}

/** Between two points of a profile, and the way out of the surface there, which leans along the car only. */
function surfaceAt({ dash }: InteriorContext, band: DashBand, from: number, to: number, x: number) {
  // The normal is the step from `a` to `b` turned by a right angle in the y-z plane. Its sign
  // follows the direction of the profile, so callers check it before they use it. `dashPoint`
  // returns new vectors, which is why callers may change `a` in place.
  const a = dash.dashPoint(band, from, x);
  const b = dash.dashPoint(band, to, x);
  const normal = new Vector3(0, b.z - a.z, a.y - b.y).normalize();
  return { a, b, normal };
}

/** On the passenger's side. */
function addPlaque(cabin: InteriorContext): void {
  const { inner, layout, choice, materials, textures } = cabin;
  const plaque = plaqueOf(choice.plaque);
  if (!plaque) return;
  // Mirrors the driver's place at 95 per cent. With `driverX` at -0.36 and a half-width of 0.7
  // this is 0.342. A driver in the middle gives 0.12, and the outer limit wins if the two limits
  // cross.
  const x = Math.min(layout.half - 0.2, Math.max(0.12, -0.95 * layout.driverX));
  const { a, b, normal } = surfaceAt(cabin, 1, 0.35, 0.6, x);
  if (normal.z < 0) normal.negate();
  const width = Math.min(0.17, 0.26 * layout.half);
  const map = plaqueTexture(plaque);
  const isSilver = plaque.style === 'silver';
  // The picture serves as its own emissive map, so its colours glow rather than the whole
  // rectangle. The alpha test cuts out its transparent parts, and the polygon offset favours the
  // plaque in the depth test against the surface just 2.5 mm beneath it.
  const material = new MeshStandardMaterial({
    name: 'interior:aviso',
    map,
    emissive: 0xffffff,
    emissiveMap: map,
    emissiveIntensity: plaque.style === 'neon' ? 1.6 : 0.32,
    roughness: isSilver ? 0.32 : 0.42,
    metalness: isSilver ? 0.55 : 0,
    alphaTest: 0.5,
    polygonOffset: true,
    polygonOffsetFactor: -2,
  });
  // This material and its texture are made here and not taken from the palette, so they are
  // entered in the cabin's lists.
  materials.push(material);
  textures.push(map);
  const at = a.lerp(b, 0.5).addScaledVector(normal, 0.0025);
  layOn(addPiece(inner, new PlaneGeometry(width, width / PLAQUE_ASPECT), material, at.toArray()), normal);
}

function addDashSpeakers(cabin: InteriorContext): void {
  const { inner, layout, palette } = cabin;
  for (const side of SIDES) {
    const { a, normal } = surfaceAt(cabin, 0, 0.22, 0.3, side * (layout.half - SPEAKER.wallM));
    // The speakers lie on the top, so the normal has to point up, both for the lift and for the
    // turn of the group.
    if (normal.y < 0) normal.negate();
    const speaker = addGroup(inner, a.addScaledVector(normal, 0.0015).toArray());
    layOn(speaker, normal);
    addSpeaker(speaker, palette, SPEAKER.size);
  }
}

/** Right of the driver, then left. */
function addKneeStrips(cabin: InteriorContext): void {
  const { driverX, half } = cabin.layout;
  const { fromDriverM, wallM, stepM, liftM, radiusM } = KNEE_STRIP;
  // Leaves 0.46 m free around the driver. With `driverX` at -0.35 and a half-width of 0.8 the
  // stretches run from -0.12 to 0.66 and from -0.66 to -0.58.
  const stretches = [
    [driverX + fromDriverM, half - wallM],
    [wallM - half, driverX - fromDriverM],
  ];
  for (const [from, to] of stretches) {
    const line = stepsBetween(from, to, stepM).map((x) => {
      const { a, normal } = surfaceAt(cabin, 2, 0.03, 0.07, x);
      // A normal that points forwards is followed backwards, so the strip ends up on the cabin's
      // side of the panel either way.
      return a.addScaledVector(normal, normal.z < 0 ? -liftM : liftM);
    });
    addLedStrip(cabin, line, radiusM);
  }
}
