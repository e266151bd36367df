// The shop's pictures of what furnishes the inside of a car.
import {
  Group,
  LatheGeometry,
  type Material,
  Mesh,
  MeshBasicMaterial,
  MeshStandardMaterial,
  PlaneGeometry,
  SphereGeometry,
  Vector2,
  type Vector3Tuple,
} from 'three';
import { runSync } from '@/base/loading/slicedJobs';
import { CHARMS } from '@/cockpit/charms/charmCatalogue';
import { charmGeometry } from '@/cockpit/charms/charmShapes';
import { PLAQUES } from '@/cockpit/displays/plaqueCatalogue';
import { PLAQUE_ASPECT, plaqueTexture } from '@/cockpit/displays/plaques';
import { INTERIOR_ITEMS, type InteriorKey, interiorItemOf } from '@/cockpit/interior/interiorItems';
import { buildSeatItem } from '@/cockpit/interior/parts/seatItems';
import { inMetres } from '@/cockpit/materials/inMetres';
import { interiorMaterial, type SurfaceKind } from '@/cockpit/materials/interiorMaterials';
import { buildSteeringWheel } from '@/cockpit/steeringWheel/buildSteeringWheel';
import { makeCanvas } from '@/render/textures/canvasTextures';
import { type PictureStudio, type View, wholeView } from './PictureStudio';
import { SOUND_PICTURE_SIZE as SIZE } from './soundPictures';

/**
 * Makes, for the shop's cabin items, functions that take their pictures when handed a studio.
 * TAKE_OF turns an option's value into such a function, and the loop at the end, which runs once
 * as the module loads, stores the results in INTERIOR_TAKES by item. Nothing is modelled or drawn
 * until a stored function is called. Most of them build a small group and photograph it framed by
 * wholeView, while the steering wheel has a fixed view and the plaque is drawn on a flat canvas
 * without the studio.
 */
type Take = (studio: PictureStudio) => HTMLCanvasElement;

const WHEEL = {
  rim: 0x33353a,
  grip: 'suede',
  gripColor: 0x3d3f45,
  stitch: 0xe0102a,
  marker: 0xe0102a,
  trim: 'alu',
} as const;
const WHEEL_RADIUS = 0.18;
const WHEEL_FINENESS = { path: 150, seg: 18 };
const ACCENT = 0xe0102a;

/** A surface is shown on a sheet that bulges like a cushion. */
const SHEET = { width: 0.24, height: 0.18, bulge: 0.05, steps: 48 } as const;
/** With its colour, and that of its seams or veins. */
const SURFACES: Readonly<Record<string, readonly [SurfaceKind, number, number?]>> = {
  quilted: ['quilted', 0x7a4626, 0xe6d6b4],
  suede: ['suede', 0x26282d],
  carbon: ['carbon', 0x30333a],
  wood: ['wood', 0x3a1d0e, 0x7a4624],
  piano: ['piano', 0x0a0a0c],
};

/** Each horn by its trumpets: length, width of the mouth, height, and colour. */
const TRUMPETS: Readonly<Record<string, readonly (readonly [number, number, number, number])[]>> = {
  truck: [
    [0.5, 0.08, 0.09, 0xd7dbe2],
    [0.4, 0.07, -0.08, 0xd7dbe2],
  ],
  duck: [[0.24, 0.1, 0, 0xf07a1a]],
  clown: [[0.34, 0.09, 0, 0xd8a93a]],
  melody: [
    [0.44, 0.05, 0.15, 0xe0102a],
    [0.38, 0.05, 0.05, 0xf2c21b],
    [0.32, 0.05, -0.05, 0x3ddc84],
    [0.26, 0.05, -0.15, 0x4fb4ff],
  ],
};
/** Some are squeezed. */
const BULB_COLOURS: Readonly<Record<string, number>> = { duck: 0xf2c21b, clown: 0xb3161c };
const BULB_RADIUS = 0.07;

const photographed =
  (make: () => Group, from: Vector3Tuple): Take =>
  (studio) => {
    // Built inside the take, so each call starts from a fresh subject, and the same object is both
    // measured for the view and photographed.
    const subject = make();
    return studio.photograph(subject, wholeView(subject, from, SIZE), SIZE);
  };

function cushion(kind: string): Group {
  const { width, height, bulge, steps } = SHEET;
  // The kind must be a key of SURFACES, or this destructuring throws when the picture is taken.
  // Suede, carbon and piano list no second colour, so color2 is undefined for them.
  const [surface, color, color2] = SURFACES[kind];
  const shape = inMetres(new PlaneGeometry(width, height, steps, steps), width, height);
  const { position } = shape.attributes;
  for (let nth = 0; nth < position.count; nth++) {
    const [x, y] = [(2 * position.getX(nth)) / width, (2 * position.getY(nth)) / height];
    // Here x and y run from -1 to 1, so the bulge is zero on the border. The fourth powers keep
    // the middle almost flat and drop steeply near the edges: at x = 0.5, y = 0 the height is 0.05
    // * (1 - 0.0625), about 0.047.
    position.setZ(nth, bulge * (1 - x ** 4) * (1 - y ** 4));
  }
  // The plane's normals still point straight ahead after its points have moved. Without new ones
  // the light would shade the sheet as if it were flat.
  shape.computeVertexNormals();
  return new Group().add(new Mesh(shape, interiorMaterial(surface, { color, color2 })));
}

function seatItem(kind: string): Group {
  const alu = interiorMaterial('alu', { color: 0xc4c9d1 });
  return buildSeatItem(kind, ACCENT, { alu, darkPlastic: interiorMaterial('plastic', { color: 0x0e0f12 }) });
}

function charm(id: string): Group {
  // An id that is not in the catalogue is treated as 'none'. A null geometry becomes undefined
  // because only undefined makes Mesh fall back on its own empty geometry.
  const shape = charmGeometry(CHARMS.find((listed) => listed.id === id)?.id ?? 'none') ?? undefined;
  return new Group().add(new Mesh(shape, new MeshBasicMaterial({ vertexColors: true })));
}

function horn(id: string): Group {
  const root = new Group();
  for (const [length, mouth, y, color] of TRUMPETS[id]) {
    // The profile runs from the narrow end to the mouth, and the mouth figure serves as a radius.
    // The fifth power keeps the tube thin until close to the end: for the first truck trumpet the
    // radius is about 0.014 half way along and 0.08 at the mouth.
    const outline = Array.from({ length: 24 }, (_, nth) => {
      const along = nth / 23;
      return new Vector2(0.012 + (mouth - 0.012) * along ** 5, length * along);
    });
    // Side 2 is three's DoubleSide. The lathed shape is an open shell, so its inner wall would
    // vanish at the mouth if only front faces were drawn.
    const metal: Material = new MeshStandardMaterial({ color, metalness: 0.85, roughness: 0.22, side: 2 });
    const trumpet = new Mesh(new LatheGeometry(outline, 40), metal);
    // A lathe turns its outline around the y axis, and this quarter turn lays it down with the
    // mouth towards +x.
    trumpet.rotation.z = -Math.PI / 2;
    trumpet.position.set(-0.2, y, 0);
    root.add(trumpet);
    if (!Object.hasOwn(BULB_COLOURS, id)) continue;
    const bulb = new Mesh(
      new SphereGeometry(BULB_RADIUS, 32, 20),
      new MeshStandardMaterial({ color: BULB_COLOURS[id], roughness: 0.5 }),
    );
    // With a radius of 0.07 the bulb reaches x = -0.18, a little past the trumpet's start at -0.2,
    // so the two join without a gap.
    bulb.position.set(-0.25, y, 0);
    root.add(bulb);
  }
  return root;
}

function plaque(id: string): Take {
  return () => {
    const [canvas, brush] = makeCanvas(SIZE.width, SIZE.height);
    const listed = PLAQUES.find((one) => one.id === id) ?? PLAQUES[0];
    // The plaque fills 96% of the width and takes its height from its own proportions, so it is
    // not stretched.
    const [width, height] = [0.96 * SIZE.width, (0.96 * SIZE.width) / PLAQUE_ASPECT];
    brush.imageSmoothingQuality = 'high';
    const picture = plaqueTexture(listed).image as HTMLCanvasElement;
    brush.drawImage(picture, (SIZE.width - width) / 2, (SIZE.height - height) / 2, width, height);
    return canvas;
  };
}

/** All in one scale, since some have lamps whose shapes are far larger before they are put in place. */
function wheelTake(style: string): Take {
  const view = { from: [-0.35, 0.2, 1], at: [0, 0, 0], span: 0.54 } satisfies View;
  // The wheel is built in slices, and runSync drives them to the end at once so that the take can
  // return a canvas and not a promise.
  return (studio) =>
    studio.photograph(runSync(buildSteeringWheel({ ...WHEEL, style }, WHEEL_RADIUS, WHEEL_FINENESS)).mount, view, SIZE);
}

/**
 * A key that is absent here gets no pictures: the optional call in the loop below yields undefined
 * and its items are skipped.
 */
const TAKE_OF: Partial<Record<InteriorKey, (value: string) => Take>> = {
  insert: (kind) => photographed(() => cushion(kind), [-0.25, 0.4, 1]),
  shell: (kind) => photographed(() => cushion(kind), [-0.25, 0.4, 1]),
  trim: (kind) => photographed(() => cushion(kind), [-0.25, 0.4, 1]),
  wheel: wheelTake,
  item: (kind) => photographed(() => seatItem(kind), [-0.6, 0.45, -1]),
  plaque,
  charm: (id) => photographed(() => charm(id), [-0.2, 0.1, 1]),
  horn: (id) => photographed(() => horn(id), [0.55, 0.25, 1]),
};

/** By item. */
export const INTERIOR_TAKES = new Map<string, Take>();
for (const [key, items] of Object.entries(INTERIOR_ITEMS)) {
  for (const value of Object.keys(items)) {
    const item = interiorItemOf(key as InteriorKey, value);
    const take = TAKE_OF[key as InteriorKey]?.(value);
    if (item && take) INTERIOR_TAKES.set(item, take);
  }
}
