/** The avenue's buildings: flats, showrooms, the theatre, the mall with its tower, the filling station and the deck. */
import { type Material, PlaneGeometry } from 'three';
import { hash2 } from '@/base/hashes';
import { lightPoolDisc } from '@/render/effects/groundLights';
import type { WorldMaterials } from '@/road/chunk/WorldMaterials';
import { kitGeometry } from '@/scenery/kit/geometryCache';
import { facingRoad } from '@/scenery/kit/kitGeometry';
import { type ChunkBuilder, type Point, TIER } from '../chunk/ChunkBuilder';
import {
  BOX_FACE,
  FACE_TOP,
  FACES_ALL,
  FACES_NO_BOTTOM,
  FACES_NO_TOP,
  FACES_SIDES,
  innerFace,
  outerFace,
} from '../chunk/sizedBox';
import { cityKit } from './CityKitMaterials';
import { ovalShell, TEATRO_SHELLS, TOWER_SHELLS } from './cityGeometry';
import { CITY_SHOPS, cityAtlasPlane } from './citySignAtlas';
import { addPalm, type Lot } from './cityStreetPieces';

const SIDES_ONLY = { faces: FACES_SIDES } as const;
const TOP_ONLY = { faces: FACE_TOP } as const;
const NO_BOTTOM = { faces: FACES_NO_BOTTOM } as const;
const NO_TOP = { faces: FACES_NO_TOP } as const;
const END_ONLY = { faces: BOX_FACE.pz } as const;

/** One repeat of the flats' facade covers 12 × 24 m. */
const RESIDENCE_UV = { su: -12, sv: -24 } as const;
/** Glass between posts: in one piece it would look like a board whose picture is missing. */
const ENTRANCE = { panes: [-1, 0, 1], postM: 0.35 } as const;
const SHOWROOM_DEPTH_M = 5.5;
const TEATRO_WINDOWS = 24;
const DECK = { spanM: 260, underY: 11.1, beamShares: [-0.32, 0, 0.32], balusterEveryM: 2.2 } as const;
// biome-ignore format: away from the road and along it, from the theatre's centre
const TEATRO_PALMS = [[-24, -18], [-26, 4], [-22, 22], [22, -20], [26, 12], [-8, -30], [8, 30]] as const;

/** How to build on a lot, whichever side it lies on. */
function frontage({ side, x }: Lot) {
  return {
    /** The x that lies so many metres behind the lot's front. */
    back: (metres: number) => side * (x + metres),
    /** For a sign that faces the road. */
    toRoad: { yaw: facingRoad(side) },
    /** For a pane of which only the face toward the road is seen. */
    pane: { faces: innerFace(side) },
  };
}

/** A block of flats: `width` away from the road, `depth` along it. */
export function addResidence(
  builder: ChunkBuilder,
  beacon: Material,
  lot: Lot & { width: number; depth: number; height: number; white: boolean },
): void {
  const { x, z, width, depth, height, white } = lot;
  const { back, pane } = frontage(lot);
  const { residWhite, residBeige, frame, glassLit } = cityKit();
  const centreX = back(width / 2);
  const skin = { ...SIDES_ONLY, ...RESIDENCE_UV, uo: (Math.abs(7 * z + x) % 1) * 0.5 };
  builder.box([width, height, depth], white ? residWhite : residBeige, [centreX, height / 2, z], skin);
  const paneM = Math.min(8, depth / 2) / ENTRANCE.panes.length;
  for (const place of ENTRANCE.panes) {
    builder.box([0.1, 2.6, paneM - ENTRANCE.postM], glassLit, [back(-0.06), 1.4, z + place * paneM], pane);
  }
  // Roof slab, lift house and aircraft light.
  builder.box([width + 0.6, 0.6, depth + 0.6], frame, [centreX, height + 0.3, z], SIDES_ONLY);
  builder.box([0.4 * width, 3.2, 0.35 * depth], frame, [centreX, height + 1.6, z], SIDES_ONLY);
  builder.box([0.45, 0.45, 0.45], beacon, [centreX, height + 3.5, z], SIDES_ONLY);
}

/** A showroom with a glass front, a neon line and its name on the roof; `shop` picks name and colour. */
export function addStoreBlock(
  builder: ChunkBuilder,
  trim: Material,
  lot: Lot & { length: number; shop: number },
): void {
  const { side, z, length, shop } = lot;
  const { back, toRoad, pane } = frontage(lot);
  const { frame, glassLit, neon, atlas } = cityKit();
  const [nearZ, farZ] = [z + length / 2, z - length / 2];
  builder.box([18, 7.2, length], frame, [back(9), 3.6, z], { faces: FACES_SIDES & ~innerFace(side) });
  // The glass itself is not drawn: the cars stand against the lit walls of the room behind it.
  builder.box([0.1, 7.2, length - 0.2], glassLit, [back(SHOWROOM_DEPTH_M), 3.6, z], pane);
  builder.box([SHOWROOM_DEPTH_M, 7.2, 0.1], glassLit, [back(SHOWROOM_DEPTH_M / 2), 3.6, farZ + 0.1], END_ONLY);
  builder.box([SHOWROOM_DEPTH_M, 0.1, length - 0.2], glassLit, [back(SHOWROOM_DEPTH_M / 2), 0.2, z], TOP_ONLY);
  builder.box([0.1, 1.4, length], frame, [back(0), 6.5, z], pane);
  for (let mullionZ = farZ + 0.5; mullionZ <= nearZ - 0.4; mullionZ += 3) {
    builder.box([0.16, 5.8, 0.14], trim, [back(-0.1), 2.9, mullionZ], { faces: FACES_NO_BOTTOM & ~outerFace(side) });
  }
  builder.box([19.2, 0.7, length + 1], frame, [back(8.4), 7.55, z], NO_TOP);
  builder.box([0.12, 0.12, length + 0.8], neon[shop % neon.length], [back(-1.25), 7.25, z], {
    faces: FACES_ALL & ~outerFace(side),
  });

  const signWidth = Math.min(0.8 * length, 12);
  const sign = cityAtlasPlane(CITY_SHOPS[shop % CITY_SHOPS.length].cell, signWidth, signWidth / 4);
  builder.add(sign, atlas, [back(0.2), 7.9 + signWidth / 8, z], toRoad);

  for (let carZ = nearZ - 4; carZ > farZ + 3; carZ -= 6) {
    builder.box([1.8, 0.75, 4.2], trim, [back(3), 0.75, carZ], NO_BOTTOM);
    builder.box([1.6, 0.55, 2.2], trim, [back(3), 1.38, carZ + 0.2], NO_BOTTOM);
  }
}

/** Where a deck crosses the avenue. */
interface Crossing {
  z: number;
  width: number;
  /** Distances from the road's centre to the carriageway's left and right edge. */
  edges: readonly [left: number, right: number];
  medianX: number;
  /** The far edge of the opposite carriageway. */
  farX: number;
}

function addDeckSlab(builder: ChunkBuilder, road: WorldMaterials, { z, width }: Crossing): void {
  const { blue } = cityKit();
  const { spanM } = DECK;
  builder.box([spanM, 1.5, width], road.concrete, [0, 11.5, z]);
  for (const share of DECK.beamShares) {
    builder.box([spanM, 0.7, 0.8], road.concreteLight, [0, 10.5, z + share * width], NO_TOP);
  }
  for (const edgeZ of [z + width / 2 - 0.2, z - width / 2 + 0.2]) {
    builder.box([spanM, 0.55, 0.3], road.concreteLight, [0, 12.5, edgeZ], NO_BOTTOM);
    builder.box([spanM, 0.1, 0.1], blue, [0, 13.6, edgeZ]);
    builder.box([spanM, 0.07, 0.07], blue, [0, 13.15, edgeZ]);
    builder.atTier(TIER.near, () => {
      for (let x = 1 - spanM / 2; x < spanM / 2; x += DECK.balusterEveryM) {
        builder.box([0.07, 0.85, 0.07], blue, [x, 13.2, edgeZ], SIDES_ONLY);
      }
    });
  }
}

/** Pairs of legs that spread from one footing, like a V. */
function addDeckPiers(builder: ChunkBuilder, road: WorldMaterials, crossing: Crossing): void {
  const { z, width, edges, medianX, farX } = crossing;
  const [left, right] = edges;
  const piers = [
    { footX: right + 6.5, headsX: [right + 1, right + 12] },
    { footX: -left - 3.2, headsX: [-left - 0.6] },
    { footX: medianX, headsX: [medianX - 4.5, medianX + 4.5] },
    { footX: farX - 5, headsX: [farX - 0.5, farX - 11] },
  ];
  for (const { footX, headsX } of piers) {
    builder.box([2.2, 0.6, width - 1.5], road.concreteLight, [footX, 0.3, z], NO_BOTTOM);
    for (const headX of headsX) {
      const length = Math.hypot(headX - footX, DECK.underY);
      const lean = { ...NO_BOTTOM, roll: -Math.atan2(headX - footX, DECK.underY) };
      for (const legZ of [z + width / 2 - 2.2, z - width / 2 + 2.2]) {
        builder.box([1.1, length, 1.6], road.concrete, [(footX + headX) / 2, DECK.underY / 2, legZ], lean);
      }
    }
  }
}

/** Another avenue passing overhead, with graffiti on its abutments. */
export function addDeck(builder: ChunkBuilder, road: WorldMaterials, crossing: Crossing): void {
  const { z, width, edges, farX } = crossing;
  addDeckSlab(builder, road, crossing);
  addDeckPiers(builder, road, crossing);

  const mural = kitGeometry(`graffiti:${width}`, () => new PlaneGeometry(width - 2, 3.4));
  for (const x of [edges[1] + 20, farX - 18]) {
    const side = Math.sign(x);
    builder.box([0.6, 10.2, width - 1], road.concrete, [x, 5.1, z], SIDES_ONLY);
    builder.add(mural, cityKit().graffiti, [x - 0.32 * side, 1.9, z], { yaw: facingRoad(side) });
  }
  for (let lamp = -4; lamp <= 4; lamp++) builder.box([0.7, 0.08, 0.5], road.tunnelLight, [3.2 * lamp, 10.1, z]);
  for (let car = 0; car < 5; car++) {
    const x = (hash2(car, z + width) - 0.5) * 140;
    builder.box([0.3, 0.12, 0.1], road.amber, [x, 12.7, z + ((hash2(z, car + 3) - 0.5) * width) / 1.6]);
  }
}

/** The round municipal theatre in its park. Here the lot's `x` is the distance to the hall's centre. */
export function addTeatro(builder: ChunkBuilder, road: WorldMaterials, pool: Material, lot: Lot): void {
  const { z } = lot;
  const { back, toRoad } = frontage(lot);
  const { white, frame, glassLit, lawn, atlas } = cityKit();
  const centreX = back(0);
  // The park begins at the building line, 42 m before the hall; any further and it would cover the carriageway.
  builder.box([110, 0.08, 70], lawn, [back(13), 0.05, z], TOP_ONLY);
  builder.add(ovalShell(TEATRO_SHELLS.hall), white, [centreX, 0, z]);
  builder.add(ovalShell(TEATRO_SHELLS.roof), frame, [centreX, 16, z]);
  builder.add(ovalShell(TEATRO_SHELLS.band), road.dark, [centreX, 2.6, z]);
  builder.add(ovalShell(TEATRO_SHELLS.foyer), white, [back(-15), 0, z + 9]);
  for (let slit = 0; slit < TEATRO_WINDOWS; slit++) {
    const yaw = (2 * Math.PI * slit) / TEATRO_WINDOWS;
    const { rx } = TEATRO_SHELLS.band;
    const at: Point = [centreX + rx * Math.sin(yaw), 9.5, z + rx * Math.cos(yaw)];
    builder.box([0.5, 9, 0.1], road.tunnelStrip, at, { ...END_ONLY, yaw });
  }
  builder.box([2, 4.2, 9], glassLit, [back(-16.4), 2.1, z - 6]);
  builder.box([3.6, 0.4, 11], frame, [back(-16.4), 4.4, z - 6]);
  for (let light = 0; light < 6; light++) {
    const angle = (light * Math.PI) / 3;
    builder.add(lightPoolDisc(9, 9), pool, [centreX + 20 * Math.cos(angle), 0.1, z + 20 * Math.sin(angle)]);
  }
  for (const [away, along] of TEATRO_PALMS) {
    const height = 12 + (Math.abs(away + along) % 4);
    addPalm(builder, road.palm, { x: back(away), z: z + along, height, yaw: 0.3 * away });
  }
  builder.box([0.6, 3.2, 6], road.dark, [back(-34), 1.6, z - 2], NO_BOTTOM);
  builder.add(cityAtlasPlane('teatro', 5.6, 1.4), atlas, [back(-34.31), 2.4, z - 2], toRoad);
}

function addOfficeTower(builder: ChunkBuilder, road: WorldMaterials, lot: Lot): void {
  const { back, toRoad } = frontage(lot);
  const { bands, frame, neon, led } = cityKit();
  const x = back(18);
  const z = lot.z - 10;
  builder.add(ovalShell(TOWER_SHELLS.shaft), bands, [x, 15, z]);
  builder.add(ovalShell(TOWER_SHELLS.neonRing), neon[0], [x, 106.8, z]);
  builder.add(ovalShell(TOWER_SHELLS.cornice), frame, [x, 107, z]);
  builder.add(ovalShell(TOWER_SHELLS.top), bands, [x, 108.2, z]);
  builder.box([0.6, 0.6, 0.6], road.beacon, [x, 114.6, z]);
  builder.add(cityAtlasPlane('logo', 9, 9), led, [back(2.75), 99, z], toRoad);
}

/** The mall, with an oval office tower on its roof and a row of palms in front. */
export function addShopping(builder: ChunkBuilder, road: WorldMaterials, pool: Material, lot: Lot): void {
  const { z } = lot;
  const { back, toRoad, pane } = frontage(lot);
  const { frame, glassLit, glassDark, neon, atlas } = cityKit();
  const centreX = back(23);
  builder.box([10, 0.05, 70], road.dark, [back(-5), 0.03, z], TOP_ONLY);
  builder.box([46, 15, 70], frame, [centreX, 7.5, z], SIDES_ONLY);
  builder.box([47, 0.8, 71], frame, [centreX, 15.4, z], NO_TOP);
  // The front, along the road.
  builder.box([0.1, 3.4, 64], glassLit, [back(-0.06), 2.2, z], pane);
  builder.box([0.1, 2.2, 68], glassDark, [back(-0.06), 10.2, z], pane);
  builder.box([0.12, 0.25, 68], glassLit, [back(-0.08), 11.4, z], pane);
  builder.box([0.14, 0.18, 68], neon[1], [back(-0.12), 14.4, z], pane);
  // The end that drivers see first. Its sign is white: as a screen, the bloom would swallow the letters.
  builder.box([42, 3.4, 0.1], glassLit, [centreX, 2.2, z + 35.06], END_ONLY);
  builder.box([44, 2.2, 0.1], glassDark, [centreX, 10.2, z + 35.06], END_ONLY);
  builder.add(cityAtlasPlane('shopping', 22, 5.5), atlas, [centreX, 7, z + 35.12]);
  // The entrance.
  builder.box([5, 0.5, 18], frame, [back(-2.5), 4.4, z + 8]);
  builder.add(cityAtlasPlane('shopping', 16, 4), atlas, [back(-0.12), 7.3, z + 8], toRoad);
  builder.add(lightPoolDisc(10, 22), pool, [back(-4), 0.08, z + 8]);

  addOfficeTower(builder, road, lot);
  for (let palmZ = z + 31; palmZ > z - 35; palmZ -= 9) {
    addPalm(builder, road.palm, { x: back(-7.5), z: palmZ, height: 9 + (Math.abs(palmZ) % 3), yaw: palmZ });
  }
}

/** A filling station: canopy, pumps, shop and price totem. */
export function addPosto(builder: ChunkBuilder, road: WorldMaterials, pool: Material, lot: Lot): void {
  const { z } = lot;
  const { back, toRoad, pane } = frontage(lot);
  const { frame, navy, orange, canopyLight, glassLit, atlas, led } = cityKit();
  const canopyX = back(13);
  builder.box([34, 0.06, 42], road.concreteLight, [back(17), 0.03, z], TOP_ONLY);

  for (const columnX of [canopyX - 5, canopyX + 5]) {
    for (const columnZ of [z - 8, z + 8]) builder.box([0.6, 5.6, 0.6], frame, [columnX, 2.8, columnZ], SIDES_ONLY);
  }
  builder.box([16, 1.1, 26], navy, [canopyX, 6.1, z], NO_BOTTOM);
  builder.box([16.1, 0.35, 26.1], orange, [canopyX, 5.75, z], SIDES_ONLY);
  builder.box([15.4, 0.06, 25.4], canopyLight, [canopyX, 5.52, z], { faces: BOX_FACE.ny });
  builder.add(lightPoolDisc(18, 28), pool, [canopyX, 0.09, z]);

  for (const pumpZ of [z - 7, z, z + 7]) {
    builder.box([1.4, 0.25, 4.2], road.concreteLight, [canopyX, 0.12, pumpZ], NO_BOTTOM);
    builder.box([0.8, 1.8, 1], frame, [canopyX, 1, pumpZ], NO_BOTTOM);
    builder.add(cityAtlasPlane('pump', 0.7, 0.7), atlas, [back(12.59), 1.3, pumpZ], toRoad);
  }

  builder.box([10, 4.2, 16], frame, [back(28), 2.1, z - 6], NO_BOTTOM);
  builder.box([0.1, 2.6, 12], glassLit, [back(22.94), 1.6, z - 6], pane);
  builder.add(cityAtlasPlane('posto', 8, 2), atlas, [back(22.86), 3.4, z - 6], toRoad);

  builder.box([0.5, 6.4, 2.6], navy, [back(1.5), 3.2, z + 17], NO_BOTTOM);
  builder.add(cityAtlasPlane('price', 2.2, 4.4), led, [back(1.23), 3.6, z + 17], toRoad);
}
