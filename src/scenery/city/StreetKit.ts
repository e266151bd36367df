/** What makes a row of boxes a street: lit facades, shop fronts under their awnings, bus shelters and telephones. */
import {
  type BufferGeometry,
  CylinderGeometry,
  type Material,
  type MeshBasicMaterial,
  PlaneGeometry,
  SphereGeometry,
  type Texture,
} from 'three';
import { LruMap } from '@/base/collections/LruMap';
import { hash2 } from '@/base/hashes';
import { lightPoolDisc } from '@/render/effects/groundLights';
import { facadeTexture, shopFrontTexture } from '@/render/textures/cityTextures';
import { FACADE_STYLE } from '@/render/textures/facadePainter';
import { kitGeometry } from '@/scenery/kit/geometryCache';
import { facingRoad, remapUv } from '@/scenery/kit/kitGeometry';
import { standard, unlit } from '@/scenery/kit/kitMaterials';
import { STORE_SIGNS, storePoster } from '@/scenery/kit/signAtlas';
import { type ChunkBuilder, TIER } from '../chunk/ChunkBuilder';
import {
  BOX_FACE,
  boxPart,
  FACES_ALL,
  FACES_NO_BOTTOM,
  FACES_X,
  innerFace,
  outerFace,
  type Shape,
} from '../chunk/sizedBox';

const FACADE = {
  styles: Object.values(FACADE_STYLE),
  firstSeed: 3,
  bays: 8,
  repeatAcrossM: 16,
  repeatUpM: 32,
} as const;
const STOREFRONT = { columns: 4, rows: 2, bayM: 5.2, heightM: 3, mullionM: 0.36, cachedPanels: 256 } as const;
const SIDEWALK_Y = 0.18;

export class StreetKit {
  /** Buildings beside the open road, by style. */
  readonly facades: MeshBasicMaterial[];
  /** The facades of `facades`, dimmer, where a whole street of them would outshine the road. */
  readonly cityFacades: MeshBasicMaterial[];
  readonly storefront: MeshBasicMaterial;
  readonly marquee = standard(0x2b2d33, 0.7, 0.3);
  /** The strip of light under an awning. */
  readonly strip = unlit([1.25, 1, 0.72]);
  readonly mullion = standard(0x1d1f24, 0.5, 0.6);
  readonly adPanel = unlit([0.62, 0.7, 0.82]);
  /** The hood of a public telephone. */
  readonly orelhao = standard(0xd88a1c, 0.45, 0.1);
  readonly bin = standard(0x1f4a2c, 0.6, 0.2);
  readonly pool: Material;

  constructor(anisotropy: number, pool: Material, lowScenery: boolean) {
    const { facades, shops } = paintStreet(lowScenery);
    for (const texture of [...facades, shops]) texture.anisotropy = anisotropy;
    this.facades = facades.map((texture) => unlit([1.1, 1.1, 1.1], texture));
    this.cityFacades = facades.map((texture) => unlit([0.72, 0.72, 0.76], texture));
    this.storefront = unlit([0.72, 0.68, 0.64], shops);
    this.pool = pool;
  }
}

let painted: { facades: Texture[]; shops: Texture } | null = null;

/** Painting takes a while, so the start does it in a step of its own, before the kit is made. */
export function paintStreet(lowScenery: boolean): { facades: Texture[]; shops: Texture } {
  painted ??= {
    facades: FACADE.styles.map((style) => facadeTexture(style, FACADE.firstSeed + style, lowScenery)),
    shops: shopFrontTexture(lowScenery),
  };
  return painted;
}

let sharedKit: StreetKit | null = null;

/** The page's one street kit. Only the arguments of the first call count. */
export function streetKit(anisotropy = 4, pool?: Material, lowScenery = false): StreetKit {
  if (sharedKit) return sharedKit;
  if (!pool) throw new Error('streetKit: pool');
  sharedKit = new StreetKit(anisotropy, pool, lowScenery);
  return sharedKit;
}

/** The facade of the building at a spot, and the window column at which it starts. */
export function facadePick(x: number, z: number): { style: number; bay: number } {
  return {
    style: Math.floor(hash2(0.37 * x, 1.13 * z) * FACADE.styles.length),
    bay: Math.floor(hash2(z, x) * FACADE.bays),
  };
}

/** A building's body whose windows keep their real size, however large it is. */
export function facadeBox(w: number, h: number, d: number, faces: number, bay: number): Shape {
  const firstColumn = (Math.floor(bay) % FACADE.bays) / FACADE.bays;
  return boxPart(w, h, d, { faces, su: -FACADE.repeatAcrossM, sv: -FACADE.repeatUpM, uo: firstColumn });
}

const panels = new LruMap<string, BufferGeometry>(STOREFRONT.cachedPanels);

function storefrontPanel(cell: number, width: number): BufferGeometry {
  const key = `${cell}:${width.toFixed(2)}`;
  const cached = panels.get(key);
  if (cached) return cached;
  const { columns, rows, heightM } = STOREFRONT;
  const u0 = (cell % columns) / columns;
  const v0 = 1 - (Math.floor(cell / columns) + 1) / rows;
  const panel = remapUv(new PlaneGeometry(width, heightM), 1 / columns, 1 / rows, u0, v0);
  panels.set(key, panel);
  return panel;
}

/** A building's face, which stands `x` from the road's centre and runs `length` about `z`. */
interface StreetFront {
  side: number;
  x: number;
  z: number;
  length: number;
}

function addStorefronts(builder: ChunkBuilder, kit: StreetKit, { side, x, z, length }: StreetFront): void {
  const outFromWall = (metres: number) => side * (x - metres);
  const bays = Math.max(1, Math.round(length / STOREFRONT.bayM));
  const bayLength = length / bays;
  const addMullion = (atZ: number) =>
    builder.box([0.22, 3.3, STOREFRONT.mullionM], kit.mullion, [outFromWall(0.1), 1.65, atZ], {
      faces: FACES_NO_BOTTOM & ~outerFace(side),
    });
  for (let bay = 0; bay < bays; bay++) {
    const bayZ = z + length / 2 - bayLength * (bay + 0.5);
    const cell = Math.floor(hash2(0.71 * bayZ, 0.3 * x + bay) * STOREFRONT.columns * STOREFRONT.rows);
    const panel = storefrontPanel(cell, bayLength - STOREFRONT.mullionM);
    builder.add(panel, kit.storefront, [outFromWall(0.04), 1.65, bayZ], { yaw: facingRoad(side) });
    addMullion(bayZ + bayLength / 2);
  }
  addMullion(z - length / 2 + STOREFRONT.mullionM / 2);
  builder.box([0.12, 0.3, length], kit.mullion, [outFromWall(0.06), 0.15, z], { faces: BOX_FACE.py | innerFace(side) });

  // The awning, and its light on the pavement.
  builder.box([1.6, 0.22, length - 0.2], kit.marquee, [outFromWall(0.8), 3.45, z], {
    faces: FACES_ALL & ~outerFace(side),
  });
  builder.box([0.1, 0.05, length - 0.6], kit.strip, [outFromWall(1.35), 3.32, z], { faces: BOX_FACE.ny | FACES_X });
  builder.add(lightPoolDisc(3.6, 0.95 * length), kit.pool, [outFromWall(1.4), 0.2, z]);
}

/** Shop fronts under an awning, drawn only while they are close enough to be told from the facade. */
export function storefrontRow(builder: ChunkBuilder, kit: StreetKit, front: StreetFront): void {
  builder.atTier(TIER.mid, () => addStorefronts(builder, kit, front));
}

/** A place on the pavement: `back` answers the x that lies so many metres further from the road. */
interface Pitch {
  side: number;
  back: (metres: number) => number;
  y: number;
  z: number;
}

/** What the street's furniture borrows: the metal of its smaller parts, and the sign atlas for its posters. */
interface BorrowedMaterials {
  metal: Material;
  signs: Material;
}

function addBusShelter(builder: ChunkBuilder, kit: StreetKit, { metal, signs }: BorrowedMaterials, pitch: Pitch): void {
  const { back, y, z } = pitch;
  for (const postX of [back(2.2), back(0.5)]) {
    for (const postZ of [z + 1.9, z - 1.9]) {
      builder.box([0.08, 2.4, 0.08], kit.mullion, [postX, y + 1.2, postZ], { faces: FACES_NO_BOTTOM });
    }
  }
  // Roof, back wall, bench, and the posters whose light falls on the pavement.
  builder.box([2.3, 0.1, 4.2], kit.marquee, [back(1.35), y + 2.45, z]);
  builder.box([0.06, 1.9, 4], kit.mullion, [back(2.2), y + 1.15, z]);
  builder.box([0.5, 0.08, 3], metal, [back(1.85), y + 0.48, z]);
  builder.box([1.66, 1.7, 0.12], kit.adPanel, [back(1.35), y + 1.15, z - 1.9]);
  for (const facing of [1, -1]) {
    const poster = storePoster(Math.floor(hash2(back(facing), z) * STORE_SIGNS.length));
    builder.add(poster, signs, [back(1.35), y + 1.15, z - 1.9 + 0.08 * facing], { yaw: facing > 0 ? 0 : Math.PI });
  }
  builder.add(lightPoolDisc(3, 4), kit.pool, [back(1.4), y + 0.02, z - 2.6]);
}

function addTelephone(builder: ChunkBuilder, kit: StreetKit, { metal }: BorrowedMaterials, pitch: Pitch): void {
  const { side, back, y, z } = pitch;
  const hood = kitGeometry('orelhao', () => new SphereGeometry(0.5, 12, 8, 0, 1.25 * Math.PI, 0, 0.62 * Math.PI));
  const bin = kitGeometry('bin', () => new CylinderGeometry(0.22, 0.19, 0.7, 10));
  builder.box([0.08, 1.9, 0.08], kit.mullion, [back(0.6), y + 0.95, z], { faces: FACES_NO_BOTTOM });
  builder.add(hood, kit.orelhao, [back(0.6), y + 1.75, z], { yaw: (side > 0 ? 1.375 : 0.375) * Math.PI });
  builder.box([0.2, 0.32, 0.12], metal, [back(0.6), y + 1.5, z]);
  builder.add(bin, kit.bin, [back(0.5), y + 0.35, z - 3.5]);
}

/** Stands on the pavement, from `x` on away from the road. */
export function addStreetFurniture(
  builder: ChunkBuilder,
  kit: StreetKit,
  borrowed: BorrowedMaterials,
  { side, x, z, kind }: { side: number; x: number; z: number; kind: 'shelter' | 'telephone' },
): void {
  const addPiece = kind === 'shelter' ? addBusShelter : addTelephone;
  addPiece(builder, kit, borrowed, { side, back: (metres) => side * (x + metres), y: SIDEWALK_Y, z });
}
