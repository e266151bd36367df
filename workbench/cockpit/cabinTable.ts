// What a cabin is made of, one kind of thing at a time, laid out in rows before the camera.
import { Color, Group, Mesh, MeshStandardMaterial, type Object3D, PlaneGeometry } from 'three';
import { runSync } from '@/base/loading/slicedJobs';
import { roundedBox } from '@/cockpit/cabinShapes';
import { CharmPendulum } from '@/cockpit/charms/CharmPendulum';
import { CHARMS } from '@/cockpit/charms/charmCatalogue';
import { DISPLAY_ASPECT, displayMaterial, displayValues } from '@/cockpit/displays/displayMaterials';
import { PLAQUES } from '@/cockpit/displays/plaqueCatalogue';
import { PLAQUE_ASPECT, plaqueTexture } from '@/cockpit/displays/plaques';
import { cabinPalette } from '@/cockpit/interior/cabinPalette';
import type { InteriorChoice } from '@/cockpit/interior/interiorChoice';
import { buildSeatItem } from '@/cockpit/interior/parts/seatItems';
import { interiorMaterial, type MaterialOptions, type SurfaceKind } from '@/cockpit/materials/interiorMaterials';
import { buildSteeringWheel } from '@/cockpit/steeringWheel/buildSteeringWheel';
import { WHEEL_STYLES } from '@/cockpit/steeringWheel/wheelStyles';

/**
 * What each table function returns. The things come without a place in the grid; `columns` and
 * `pitch` are what a caller needs to work it out.
 */
export interface Layout {
  things: Object3D[];
  /**
   * How many stand side by side before a new row starts: the 14 swatches at 5 columns make rows of
   * 5, 5 and 4.
   */
  columns: number;
  /** Between the middles of two things, in metres. */
  pitch: readonly [across: number, up: number];
}

/** What the screens and the shift lights show. */
export interface Gauges {
  kmh: number;
  /**
   * A share of the full scale and not turns a minute: `setGauges` raises its first flag from
   * 0.985.
   */
  rpm: number;
  gear: number;
  nitro: number;
  time: number;
}

/**
 * The order here is the order on the table. Quilted and wood take a second colour.
 */
const SURFACES: readonly (readonly [SurfaceKind, MaterialOptions])[] = [
  ['leather', { color: 0x8a5532 }],
  ['perforated', { color: 0x7e1418 }],
  ['quilted', { color: 0x7c4a2c, color2: 0xe6d6b4 }],
  ['suede', { color: 0x2e2f34 }],
  ['carbon', { color: 0x2b2e34 }],
  ['alu', { color: 0xb9bec6 }],
  ['piano', { color: 0x040405 }],
  ['wood', { color: 0x2a160c, color2: 0x4a2a16 }],
  ['plastic', { color: 0x1b1c1f }],
  ['rubber', { color: 0x121316 }],
  ['carpet', { color: 0x1e1f22 }],
  ['grille', { color: 0x3a3d44 }],
  ['chrome', { color: 0xdfe3ea }],
  ['headliner', { color: 0x8d8f94 }],
];

/**
 * An empty `only` keeps every surface, 'wood' gives a single pad, and an unknown name gives an
 * empty table. The unused parameters hold the places that `wheels` gives to its own.
 */
function swatches(_choice: InteriorChoice, _: Gauges, only: string): Layout {
  const things = SURFACES.filter(([kind]) => !only || kind === only).map(([kind, options]) => {
    const pad = new Mesh(roundedBox(0.17, 0.17, 0.05, 0.02, 8, 0.012), interiorMaterial(kind, options));
    // About 20 degrees, with the top edge leaning back so that the face looks slightly upward.
    pad.rotation.x = -0.35;
    return pad;
  });
  return { things, columns: 5, pitch: [0.19, 0.19] };
}

/**
 * `style` filters as `only` does in `swatches`, and `turn` is the steering angle in radians.
 */
function wheels(choice: InteriorChoice, { rpm, time }: Gauges, style: string, turn: number): Layout {
  const ids = WHEEL_STYLES.map(({ id }) => id).filter((id) => !style || id === style);
  const things = ids.map((id) => {
    const spec = {
      style: id,
      rim: choice.leather,
      grip: id === 'round' ? 'leather' : id === 'gt' ? 'suede' : 'perforated',
      gripColor: id === 'round' ? choice.leather : 0x1a1b1f,
      stitch: choice.stitch,
      marker: choice.accent,
      trim: 'alu',
    } as const;
    // The builder is a job in slices; `runSync` finishes it at once, so the wheel is complete
    // before it is turned and updated below.
    const wheel = runSync(buildSteeringWheel(spec, 0.182, { path: 150, seg: 18 }));
    // The turn goes on `spin` and the lean on `mount`, so that changing one leaves the angles of
    // the other alone.
    wheel.spin.rotation.z = turn;
    wheel.update(rpm, false, time);
    wheel.mount.rotation.x = -0.2;
    return wheel.mount;
  });
  return { things, columns: 4, pitch: [0.46, 0.42] };
}

function placards(): Layout {
  const things = PLAQUES.map((plaque) => {
    const map = plaqueTexture(plaque);
    const silver = plaque.style === 'silver';
    // The same picture serves as colour and as glow, and white `emissive` lets its own colours
    // through. Neon glows five times as strongly as the others, 1.6 against 0.32. `alphaTest`
    // drops pixels under half alpha, which cuts out the outline without blending or sorting.
    const material = new MeshStandardMaterial({
      map,
      emissive: 0xffffff,
      emissiveMap: map,
      emissiveIntensity: plaque.style === 'neon' ? 1.6 : 0.32,
      roughness: silver ? 0.32 : 0.42,
      metalness: silver ? 0.55 : 0,
      alphaTest: 0.5,
    });
    // The width is fixed and the height follows the picture: an aspect of 4 would give 0.0425. At
    // a pitch of 0.18 across, 0.01 stays free between neighbours.
    return new Mesh(new PlaneGeometry(0.17, 0.17 / PLAQUE_ASPECT), material);
  });
  return { things, columns: 3, pitch: [0.18, 0.06] };
}

function charms(): Layout {
  const things = CHARMS.filter(({ id }) => id !== 'none').map(({ id }) => {
    const { group } = new CharmPendulum(id);
    group.position.y = 0.09;
    return group;
  });
  return { things, columns: 6, pitch: [0.095, 0.2] };
}

/**
 * `turn` is added to the resting yaw of 0.6, so 0 shows the usual side. The three items share one
 * palette.
 */
function seatItems(choice: InteriorChoice, _: Gauges, _style: string, turn: number): Layout {
  const palette = cabinPalette(choice, new Color(choice.led));
  const things = ['helmet', 'bag', 'toolbox'].map((item) => {
    // The view angle goes on a group of its own, so a rotation that the item brings along is not
    // overwritten.
    const stand = new Group();
    stand.add(buildSeatItem(item, choice.accent, palette));
    // Seen from the driver's seat: from above and from the side.
    stand.rotation.set(0.5, 0.6 + turn, 0);
    return stand;
  });
  return { things, columns: 3, pitch: [0.44, 0.4] };
}

function screens(): Layout {
  // All are 0.1 high, and each width follows from its aspect, so the pictures are not stretched.
  const things = (['cluster', 'gt', 'center'] as const).map(
    (kind) => new Mesh(new PlaneGeometry(0.1 * DISPLAY_ASPECT[kind], 0.1), displayMaterial(kind)),
  );
  return { things, columns: 1, pitch: [0.3, 0.11] };
}

export const TABLES = { wheels, swatches, placards, charms, seatItems, screens } as const;

/**
 * Writes into the shared `displayValues` in place; the vectors must stay the same objects for
 * whatever already holds them.
 */
export function setGauges({ kmh, rpm, gear, nitro, time }: Gauges): void {
  displayValues.uDispVals.value.set(kmh, rpm, gear, nitro);
  // The first flag is 1 at an rpm of 0.985 and 0 at 0.98. The second and the last are constant
  // here.
  displayValues.uDispFlags.value.set(Number(rpm >= 0.985), 0, time, 1);
}
