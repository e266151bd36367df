/** What may lie on the empty seat beside the driver: a helmet, a duffel bag or a toolbox. */
import {
  type BufferGeometry,
  CapsuleGeometry,
  CylinderGeometry,
  Group,
  type Material,
  type Mesh,
  SphereGeometry,
  TorusGeometry,
  Vector3,
} from 'three';
import { curvePoints, roundedBox, sweepSection } from '../../cabinShapes';
import { inMetres } from '../../materials/inMetres';
import { interiorMaterial, type SurfaceKind } from '../../materials/interiorMaterials';
import type { CabinPalette } from '../interiorContext';
import { addPiece, type Place } from './pieces';

/**
 * Builds one loose object for the seat out of simple shapes, all in metres. `buildSeatItem` opens
 * a draft, lets one builder fill it, and returns the draft's outer group. Each builder first sets
 * how the object lies, then adds its pieces in the object's own upright frame, with the front
 * towards -z. The palette supplies the metal and dark plastic; other surfaces are made on the
 * spot.
 */
type Palette = Pick<CabinPalette, 'alu' | 'darkPlastic'>;

/**
 * Two nested groups keep two placements apart: the caller may move or turn `root` freely without
 * undoing the height and turn that `lay` gave to `inner`.
 */
class ItemDraft {
  readonly root = new Group();
  private readonly inner = new Group();

  constructor(readonly palette: Palette) {
    this.root.add(this.inner);
  }

  /** How the whole thing lies on the cushion. */
  lay(height: number, ...turn: [number, number, number]): void {
    this.inner.position.y = height;
    this.inner.rotation.set(...turn);
  }

  /**
   * Returns the mesh so that a builder can still scale it, as the helmet's skin and the bag's body
   * do.
   */
  add(shape: BufferGeometry, material: Material, at?: Place, tilt?: number): Mesh {
    return addPiece(this.inner, shape, material, at, tilt);
  }
}

const surface = (kind: SurfaceKind, color: number, roughness?: number): Material =>
  interiorMaterial(kind, { color, roughness });

/** A soft tube through a few points. */
function band(points: readonly Place[], halfWidth: number, halfDepth: number, squircle = 2): BufferGeometry {
  // Ten samples for each given point: the zip's five points become a line of 50.
  const line = curvePoints(
    points.map((point) => new Vector3(...point)),
    10 * points.length,
  );
  return sweepSection(line, false, 10, () => [halfWidth, halfDepth], { squircle });
}

const SHELL = { radius: 0.122, scale: [0.93, 0.98, 1.1] } as const;
/** Down from the crown, in radians: to the visor in front, to the neck behind. */
const STRIPE = { front: 1.12, back: 2.34, width: 0.26, pinWidth: 0.04, pinAside: 0.16 } as const;
/**
 * Angles in radians. The top equals the front end of `STRIPE`, so the stripe stops where the visor
 * begins.
 */
const VISOR = { top: 1.12, bottom: 1.74, width: 1.9, sealWidth: 1.98, sealHeight: 0.05 } as const;

/** A ribbon over the crown, from the visor to the neck; `aside` moves it off the middle. */
function crownBand(radius: number, width: number, aside: number): BufferGeometry {
  const { front, back } = STRIPE;
  const middle = Math.PI / 2 + aside - width / 2;
  // The sphere's poles are turned onto the x axis, so its longitude runs from front to back over
  // the crown and its latitude becomes the ribbon's width. For the middle stripe that is 0.26 rad
  // centred on the equator, about 3.2 cm on the shell before scaling.
  return new SphereGeometry(radius, 40, 4, -front, front + back, middle, width).rotateZ(-Math.PI / 2);
}

/** Around the face, so many radians below the crown. */
function faceBand(radius: number, width: number, top: number, height: number): BufferGeometry {
  // Longitude 1.5π points to -z, the front; half the width is taken off so that the band is
  // centred there.
  return new SphereGeometry(radius, 40, 10, 1.5 * Math.PI - width / 2, width, top, height);
}

function buildHelmet(item: ItemDraft, accent: number): void {
  item.lay(0.12, -0.08, 0.55, 0.06);
  const { radius: a, scale } = SHELL;
  const black = surface('piano', 0x0b0b0d);
  // Everything on the shell gets the same stretch, so the layers stay nested. Pieces added
  // straight through `item.add` are not stretched and must work the scale into their own
  // positions.
  const skin = (shape: BufferGeometry, material: Material) => item.add(shape, material).scale.set(...scale);

  // Stops at 0.8π and leaves the sphere open below, where its radius is about 0.59 of `a`; the
  // lining ring at 0.6 of `a` sits in that opening.
  skin(new SphereGeometry(a, 48, 32, 0, 2 * Math.PI, 0, 0.8 * Math.PI), surface('piano', accent, 0.14));
  const lining = inMetres(new TorusGeometry(0.6 * a, 0.012, 10, 36), 0.46, 0.075).rotateX(Math.PI / 2);
  item.add(lining, surface('suede', 0x1b1c20), [0, -0.0976 * scale[1], 0]);

  // Layers are kept apart by radius: stripe 1.004, pins 1.005, visor 1.018, seals 1.022. Equal
  // radii would flicker where they overlap.
  skin(crownBand(1.004 * a, STRIPE.width, 0), surface('piano', 0xf1efe9, 0.16));
  const pin = surface('piano', 0x0b0b0d, 0.2);
  for (const side of [-1, 1]) skin(crownBand(1.005 * a, STRIPE.pinWidth, side * STRIPE.pinAside), pin);

  const { top, bottom, width, sealWidth, sealHeight } = VISOR;
  skin(faceBand(1.018 * a, width, top, bottom - top), surface('piano', 0x07090f, 0.04));
  // The seals cover 1.08 to 1.13 and 1.73 to 1.78, so they overlap the visor's edges at 1.12 and
  // 1.74.
  for (const seal of [1.08, 1.73]) skin(faceBand(1.022 * a, sealWidth, seal, sealHeight), surface('rubber', 0x121316));
  addHelmetFittings(item, a, black);
}

function addHelmetFittings(item: ItemDraft, a: number, black: Material): void {
  const { alu } = item.palette;
  const [, tall, deep] = SHELL.scale;
  for (const side of [-1, 1]) {
    // The sign turns the narrower end outwards on both sides.
    const hinge = new CylinderGeometry(0.014, 0.016, 0.008, 24).rotateZ((-side * Math.PI) / 2);
    item.add(hinge, alu, [side * 0.93 * a, -0.004, -0.012]);
    const cap = new CylinderGeometry(0.009, 0.009, 0.004, 20).rotateZ(Math.PI / 2);
    // Centred 5 mm beyond the hinge, whose half thickness is 4 mm, so the cap stands 3 mm proud of
    // it.
    item.add(cap, black, [side * (0.93 * a + 0.005), -0.004, -0.012]);
    item.add(roundedBox(0.018, 0.008, 0.03, 0.003, 3), black, [side * 0.032, 0.94 * tall * a, -0.03], -0.2);
  }
  const chin: Place = [0, -0.07564, -0.8 * deep * a];
  item.add(roundedBox(0.05, 0.026, 0.012, 0.005, 4), black, chin, -0.55);
  for (const slat of [-1, 0, 1]) {
    item.add(
      roundedBox(0.042, 0.0025, 0.006, 0.001, 2),
      alu,
      [0, chin[1] + 0.007 * slat - 0.003, chin[2] + 0.004 * slat - 0.005],
      -0.55,
    );
  }
  item.add(roundedBox(0.08, 0.008, 0.03, 0.003, 4), black, [0, 0.42 * a, 0.96 * deep * a], -0.9);
}

function buildBag(item: ItemDraft): void {
  item.lay(0.088, 0, 0.35, 0);
  const { alu } = item.palette;
  const trim = surface('leather', 0x1d1612);
  const squash = 0.82;
  // The capsule stands along y when made; the turn lays it along x, 0.364 m from end to end.
  const body = inMetres(new CapsuleGeometry(0.082, 0.2, 10, 24), 0.5, 0.36).rotateZ(Math.PI / 2);
  item.add(body, surface('leather', 0x4a2e1a, 0.5)).scale.z = squash;
  for (const side of [-1, 1]) {
    // Centred where the capsule's round ends begin and 1.5 mm larger, so the darker leather covers
    // the body.
    const half = new SphereGeometry(0.0835, 24, 12, 0, 2 * Math.PI, 0, Math.PI / 2);
    const end = inMetres(half, 0.5, 0.13).rotateZ((-side * Math.PI) / 2);
    item.add(end, surface('leather', 0x1d1612, 0.55), [0.1 * side, 0, 0]).scale.z = squash;
  }
  // biome-ignore format: a line of points
  const zip: Place[] = [[-0.16, 0.05, 0], [-0.1, 0.083, 0], [0, 0.083, 0], [0.1, 0.083, 0], [0.16, 0.05, 0]];
  // At 0.083 the zip's middle runs 1 mm above the body's radius of 0.082, so it is half sunk into
  // the leather.
  item.add(band(zip, 0.0035, 0.0035), alu);
  item.add(roundedBox(0.01, 0.022, 0.004, 0.0015, 3), alu, [0.06, 0.08, 0.008]);
  for (const side of [-1, 1]) {
    // biome-ignore format: a line of points
    const handle: Place[] = [[-0.06, 0.07, 0.028], [-0.04, 0.12, 0.03], [0.04, 0.12, 0.03], [0.06, 0.07, 0.028]];
    item.add(
      band(
        handle.map(([x, y, z]) => [x, y, side * z]),
        0.007,
        0.004,
      ),
      trim,
    );
  }
  // From inside the bag, over the edge of the seat and back.
  // biome-ignore format: a line of points
  const strap: Place[] = [
    [-0.12, 0.02, 0.03], [-0.16, 0, 0.06], [-0.2, -0.06, 0.12], [0, -0.085, 0.16], [0.18, -0.06, 0.1], [0.16, 0, 0.06], [0.12, 0.02, 0.03],
  ];
  item.add(band(strap, 0.016, 0.002, 4), trim);
}

function buildToolbox(item: ItemDraft): void {
  item.lay(0, 0, 0.2, 0);
  const { alu, darkPlastic: dark } = item.palette;
  const red = surface('piano', 0xb3161d, 0.28);
  // Centred at half its height, so the underside is at 0 and rests on the cushion without any lift
  // from `lay`.
  item.add(roundedBox(0.36, 0.15, 0.17, 0.012), red, [0, 0.075, 0]);
  for (const z of [-0.087, 0.087]) {
    // The box's face is at 0.085, so each rib is sunk 1 mm and stands out 5 mm.
    for (const y of [0.04, 0.075]) item.add(roundedBox(0.31, 0.008, 0.006, 0.002, 3), red, [0, y, z]);
  }
  item.add(roundedBox(0.366, 0.026, 0.176, 0.01, 6, 0.003), surface('piano', 0x8f1117, 0.3), [0, 0.16, 0]);
  // Slightly wider and deeper than the lid, so it shows as a dark line around the joint.
  item.add(roundedBox(0.368, 0.005, 0.178, 0.002, 2), dark, [0, 0.148, 0]);

  // biome-ignore format: a line of points
  const bar: Place[] = [[-0.085, 0.174, 0], [-0.075, 0.21, 0], [0.075, 0.21, 0], [0.085, 0.174, 0]];
  item.add(band(bar, 0.007, 0.007), alu);
  // Thicker than the bar's 7 mm radius, so it wraps the bar's level stretch at the same height.
  const grip = inMetres(new CapsuleGeometry(0.0105, 0.1, 6, 16), 0.066, 0.12).rotateZ(Math.PI / 2);
  item.add(grip, surface('rubber', 0x141517), [0, 0.21, 0]);
  for (const side of [-1, 1]) {
    item.add(roundedBox(0.026, 0.012, 0.03, 0.004, 4), alu, [0.085 * side, 0.176, 0]);
    item.add(roundedBox(0.034, 0.038, 0.008, 0.002, 4), alu, [0.12 * side, 0.138, 0.089]);
    const pin = new CylinderGeometry(0.004, 0.004, 0.036, 12).rotateZ(Math.PI / 2);
    item.add(pin, dark, [0.12 * side, 0.124, 0.094]);
  }
}

/** Stands on the cushion, its front ahead. The accent colours the helmet. */
export function buildSeatItem(kind: string, accent: number, palette: Palette): Group {
  const item = new ItemDraft(palette);
  // Any kind other than these two names, even an unknown one, ends as the toolbox.
  if (kind === 'helmet') buildHelmet(item, accent);
  else if (kind === 'bag') buildBag(item);
  else buildToolbox(item);
  return item.root;
}
