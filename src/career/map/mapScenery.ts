/** Plants each region beside the road: what grows there, what lights it, and who waits at the kerb. */
import { BoxGeometry, DoubleSide, Mesh, MeshBasicMaterial, MeshLambertMaterial, PlaneGeometry, Vector3 } from 'three';
import { drawSign, drawWithin, type Random, seededXorshift } from '@/base/seededGenerators';
import { GradTex, radialTexture } from '@/render/textures/GradTex';
import type { RegionKey } from '../rules/mapRegions';
import type { CarreiraMap3d } from './CarreiraMap3d';
import { buildCity } from './city/buildCity';
import type { CityCar } from './city/cityRecords';
import { facadeMaterial } from './city/facadeMaterial';
import { instanceParkedCars } from './city/parkedCars';
import { signAtlasTexture } from './city/roofSigns';
import { addCity, cityOptions } from './cityLayer';
import { type MapSpot, spotList } from './land/spots';
import { addMerged, asPainted, FULL_TURN, glow, inst, OVER_ROAD, type Scatter } from './meshes/mapObjects';
import { FacadeBuilder, PieceBuilder } from './meshes/meshBuilders';
import {
  addGantry,
  cityTreeGeometry,
  deadTreeGeometry,
  lampGeometry,
  mountainGeometry,
  palmGeometry,
  pineGeometry,
  rockGeometry,
} from './meshes/sceneryModels';
import { REGION_LOOKS } from './regionLooks';
import { ang, dirAt, offX, roadX, STEP_M } from './roadCurve';

/** Everything that is drawn as instances, by its kind. */
type Family =
  | 'palms'
  | 'pines'
  | 'snowyPines'
  | 'deadTrees'
  | 'cityTrees'
  | 'mountains'
  | 'snowyMountains'
  | 'rocks'
  | 'cubes'
  | 'avenueLamps'
  | 'cityLamps'
  | 'pools';

/**
 * What the planters gather for the whole map. Nothing here is drawn while it fills up;
 * `buildProps` turns the lists and builders into meshes once the spots are planted.
 */
export interface Planting {
  readonly map: CarreiraMap3d;
  readonly families: Record<Family, Scatter[]>;
  readonly cars: CityCar[];
  readonly gantries: PieceBuilder;
  readonly towers: FacadeBuilder;
  /** Where the snow begins, and the northern lights with it. */
  auroraZ: number | null;
}

/** One spot's share of the planting, with random numbers of its own. */
interface Bed extends Planting {
  readonly spot: MapSpot;
  readonly random: Random;
}

const SEED = { base: 9000, offset: 1000, step: 131 } as const;
const LOW_DENSITY = 0.5;

/**
 * `from` and `to` are the limits of the sideways distance that `scatter` draws and hands to
 * `offX`.
 */
const PALMS = { count: 8, from: 10.32, to: 13.92 } as const;
const GANTRY_NEARER_M = 3.12;
const PINES = { count: 18, from: 6.92, to: 46, tint: 0xcfe0c8 } as const;
const ROCKS = { count: 5, from: 6.42, to: 20, snowy: 0x9aa6b6, plain: 0x4a463e } as const;
const MOUNTAINS = { missing: 0.3, missingOnLow: 0.48, snowAbove: 52 } as const;
const DEAD_TREES = { count: 12, from: 5.92, to: 34 } as const;
const CUBES = { count: 12, from: 5, to: 32, colours: [0xff3ddc, 0x3dffd0] } as const;
const TOWERS = { count: 4, from: 12, to: 40, wall: 0x2a1650, roof: 0x9d5cff, lit: 0.5 } as const;
const LAMPS = { each: 4, at: 4.62, pool: { at: 2.22, y: 0.04, size: 6.5 } } as const;
const POLICE = {
  ahead: 6,
  apart: 6.5,
  at: 2.65,
  paint: 0x16181c,
  skew: [-0.06, 0.12],
  light: [0x2f6bff, 0xff2a3a],
  pool: { size: 8, y: 0.05 },
} as const;
const AURORA = { width: 150, height: 34, wave: 10, left: 20, y: 40, beyond: 70 } as const;

const travel = new Vector3();

/** Draws the places of `count` things first; what each is like is drawn afterwards. */
function scatter({ map, spot, random }: Bed, count: number, side: -1 | 0 | 1, from: number, to: number) {
  // Low quality halves the counts, rounded: 18 pines become 9, and 5 rocks become 3.
  const density = map.o.low ? LOW_DENSITY : 1;
  // The numbers come from the spot's own sequence, so one more draw here changes everything
  // planted later at this spot, but nothing at the others.
  return Array.from({ length: Math.round(count * density) }, () => {
    const z = spot.z + STEP_M * (random() - 0.5);
    // Side 0 lets each thing draw its own side. A fixed side skips that draw and uses up no random
    // number.
    const chosen = side || drawSign(random);
    return { z, x: offX(map, z, chosen, drawWithin(random, [from, to])) };
  });
}

function plantCoast(bed: Bed): void {
  const { random, families } = bed;
  for (const place of scatter(bed, PALMS.count, -1, PALMS.from, PALMS.to)) {
    families.palms.push({ ...place, y: 0, sy: 0.8 + 0.5 * random(), ry: FULL_TURN * random() });
  }
}

function plantExpressway({ map, spot, gantries }: Bed): void {
  // A gantry stands at every second spot only. Comparing with 0 also works for a negative index,
  // where the remainder can be −1.
  if (spot.i % 2 !== 0) return;
  const z = spot.z + GANTRY_NEARER_M;
  addGantry(gantries, { x: roadX(map, z), z, ry: ang(map, z) + Math.PI });
}

/**
 * Serves both `serra` and `neve`; the region only decides which lists and colours are used, so the
 * two draw their random numbers in the same order.
 */
function plantHills(bed: Bed): void {
  const { map, spot, random, families } = bed;
  const snowy = spot.nd.reg === 'neve';
  const pines = snowy ? families.snowyPines : families.pines;
  for (const place of scatter(bed, PINES.count, 0, PINES.from, PINES.to)) {
    pines.push({
      ...place,
      y: 0,
      sx: 0.9 + 0.3 * random(),
      sy: 0.75 + 0.9 * random(),
      sz: 0.9 + 0.3 * random(),
      ry: FULL_TURN * random(),
      c: random() < 0.5 ? 0xffffff : PINES.tint,
    });
  }
  for (const place of scatter(bed, ROCKS.count, 0, ROCKS.from, ROCKS.to)) {
    families.rocks.push({
      ...place,
      y: -0.25,
      sx: 0.5 + 0.9 * random(),
      sy: 0.35 + 0.5 * random(),
      sz: 0.5 + 0.9 * random(),
      ry: FULL_TURN * random(),
      c: snowy ? ROCKS.snowy : ROCKS.plain,
    });
  }
  for (const side of [-1, 1]) {
    // Each side decides for itself, so a spot has none, one or two mountains. A skipped side draws
    // no further numbers, which is why low quality also changes the shape of mountains that
    // remain.
    if (random() < (map.o.low ? MOUNTAINS.missingOnLow : MOUNTAINS.missing)) continue;
    const z = spot.z + STEP_M * (random() - 0.5);
    const radius = 30 + 30 * random();
    const height = 24 + 36 * random();
    const x = offX(map, z, side, 95 + 70 * random());
    const mountain = { x, y: -2, z, sx: radius, sy: height, sz: radius * (0.8 + 0.4 * random()) };
    // Heights run from 24 to 60, so outside the snow region a mountain gets a white top when its
    // draw is above 28 / 36, roughly two in nine.
    const kind = snowy || height > MOUNTAINS.snowAbove ? 'snowyMountains' : 'mountains';
    families[kind].push({ ...mountain, ry: FULL_TURN * random() });
  }
}

function plantHaunted(bed: Bed): void {
  const { random, families } = bed;
  for (const place of scatter(bed, DEAD_TREES.count, 0, DEAD_TREES.from, DEAD_TREES.to)) {
    families.deadTrees.push({ ...place, y: 0, sy: 0.9 + 0.6 * random(), ry: FULL_TURN * random() });
  }
}

function plantGlitch(bed: Bed): void {
  const { random, families, towers } = bed;
  for (const place of scatter(bed, CUBES.count, 0, CUBES.from, CUBES.to)) {
    // A function, so that each axis gets a draw of its own, between 0.8 and 3.2.
    const size = () => 0.8 + 2.4 * random();
    families.cubes.push({
      ...place,
      y: 2 + 9 * random(),
      sx: size(),
      sy: size(),
      sz: size(),
      ry: FULL_TURN * random(),
      c: CUBES.colours[random() < 0.5 ? 0 : 1],
    });
  }
  // These towers float: their base is 3 to 8 above the ground. They go into one shared builder and
  // become a single geometry at the end of `buildProps`.
  for (const place of scatter(bed, TOWERS.count, 0, TOWERS.from, TOWERS.to)) {
    towers.box({
      ...place,
      h: 8 + 14 * random(),
      y0: 3 + 5 * random(),
      w: 4,
      d: 4,
      ry: random(),
      col: TOWERS.wall,
      style: 'vidro',
      seed: random(),
      lit: TOWERS.lit,
      roof: TOWERS.roof,
    });
  }
}

/**
 * A region without an entry gets only lamps and police from `plantSpot`.
 */
const PLANTERS: Readonly<Partial<Record<RegionKey, (bed: Bed) => void>>> = {
  litoranea: plantCoast,
  expressa: plantExpressway,
  serra: plantHills,
  neve: plantHills,
  terror: plantHaunted,
  glitch: plantGlitch,
};

function addLamps({ map, spot, families }: Bed): void {
  const { low } = map.o;
  const c = REGION_LOOKS[spot.nd.reg].lamp;
  // On low quality `j` is 0 and 2, which leaves two lamps, both on side −1.
  for (let j = 0; j < LAMPS.each; j += low ? 2 : 1) {
    // The four lamps stand at 3/8, 1/8, −1/8 and −3/8 of a step from the spot. That leaves half a
    // gap at either end, so the spacing carries on evenly into a neighbour one step away.
    const z = spot.z + STEP_M / 2 - (STEP_M * (j + 0.5)) / LAMPS.each;
    const side = j % 2 === 0 ? -1 : 1;
    dirAt(map, z, travel);
    // Turns the lamps of the two sides to face each other. With a travel direction of (0, 0, −1),
    // side −1 gives a turn of π and side 1 gives 0.
    const ry = Math.atan2(-side * travel.x, -side * travel.z);
    families.avenueLamps.push({ x: offX(map, z, side, LAMPS.at), y: 0, z, ry, c });
    if (low) continue;
    const { at, y, size } = LAMPS.pool;
    // The light lies 4.62 − 2.22 = 2.4 nearer the road than the post, the same 2.4 that
    // `addFamilies` gives to the avenue lamp's geometry.
    families.pools.push({ x: offX(map, z, side, at), y, z, sx: size, sz: size, c });
  }
}

function addPolice({ map, spot, families, cars }: Bed): void {
  const { modo } = spot.nd.f.policia;
  if (modo === 'sem') return;
  const { size, y } = POLICE.pool;
  // A chase has two cars, 6 and 12.5 beyond the spot, and any other mode but `sem` has one. `j`
  // also picks the skew and the light, so a third car would need a third entry in both.
  for (let j = 0; j < (modo === 'perseguicao' ? 2 : 1); j++) {
    const z = spot.z - POLICE.ahead - POLICE.apart * j;
    const x = offX(map, z, 1, POLICE.at);
    cars.push({ x, z, ry: ang(map, z) + Math.PI + POLICE.skew[j], cor: POLICE.paint, tipo: 5 });
    if (!map.o.low) families.pools.push({ x, y, z, sx: size, sz: size, c: POLICE.light[j] });
  }
}

function plantSpot(planting: Planting, spot: MapSpot): void {
  // The seed depends on the spot's index alone: spot 0 gets 140000 and spot 1 gets 140131. A spot
  // therefore looks the same whatever is planted around it, and the offset keeps seeds positive
  // for indices somewhat below zero.
  const random = seededXorshift(SEED.base + (spot.i + SEED.offset) * SEED.step);
  const bed: Bed = { ...planting, spot, random };
  PLANTERS[spot.nd.reg]?.(bed);
  // Written to `planting` and not to `bed`: the bed is a copy that shares the lists and builders,
  // but a number set on it would be lost. `??=` keeps the first snowy spot of the list.
  if (spot.nd.reg === 'neve') planting.auroraZ ??= spot.z;
  addLamps(bed);
  addPolice(bed);
}

/**
 * Works in two passes, first collecting and then building meshes. Each `yield` is a point where
 * the caller may pause, so the work can be spread over frames.
 */
export function* buildProps(map: CarreiraMap3d): Generator<void> {
  const planting: Planting = {
    map,
    families: {
      palms: [],
      pines: [],
      snowyPines: [],
      deadTrees: [],
      cityTrees: [],
      mountains: [],
      snowyMountains: [],
      rocks: [],
      cubes: [],
      avenueLamps: [],
      cityLamps: [],
      pools: [],
    },
    cars: [],
    gantries: new PieceBuilder(),
    towers: new FacadeBuilder(),
    auroraZ: null,
  };
  for (const spot of spotList(map)) {
    yield;
    plantSpot(planting, spot);
  }
  const options = cityOptions(map);
  // The city receives `planting` too, so it has to come before the families and parked cars are
  // built; whatever it added afterwards would not be drawn. No planter in this module fills
  // `cityTrees` or `cityLamps`.
  if (options) yield* addCity(planting, yield* buildCity(options), yield* signAtlasTexture());
  yield* addFamilies(planting);
  yield* addMerged(map, yield* planting.towers.geometry(), facadeMaterial());
  yield* instanceParkedCars(map, planting.cars);
  // Without a snowy spot, or on low quality, `map.aurora` is not set here, and `animate` in
  // mapCamera checks for that.
  if (planting.auroraZ !== null && !map.o.low) addAurora(map, planting.auroraZ);
}

/**
 * Makes a new material at each call, so changing one family's material leaves the others alone.
 */
const solid = (flatShading = false) => new MeshLambertMaterial({ vertexColors: true, flatShading });

function* addFamilies({ map, families, gantries }: Planting): Generator<void> {
  // Drawn from both sides, because a flat leaf would vanish when seen from behind.
  const leaves = new MeshLambertMaterial({ vertexColors: true, side: DoubleSide });
  yield;
  inst(map, palmGeometry(), leaves, families.palms, 'coqueiro');
  yield;
  inst(map, pineGeometry(false), solid(true), families.pines, 'pinheiro');
  yield;
  inst(map, pineGeometry(true), solid(true), families.snowyPines, 'pinheiro com neve');
  yield;
  inst(map, deadTreeGeometry(), solid(), families.deadTrees, 'árvore morta');
  yield;
  inst(map, cityTreeGeometry(), solid(true), families.cityTrees, 'árvore da cidade');
  yield;
  inst(map, mountainGeometry(false), solid(true), families.mountains);
  yield;
  inst(map, mountainGeometry(true), solid(true), families.snowyMountains);
  yield;
  // Unlike the materials above, this one and the cubes' read no vertex colours; their colour comes
  // from each instance's `c`.
  inst(map, rockGeometry(), new MeshLambertMaterial({ flatShading: true }), families.rocks);
  const ghostly = new MeshBasicMaterial({ transparent: true, opacity: 0.75 });
  yield;
  inst(map, new BoxGeometry(1, 1, 1), ghostly, families.cubes);
  yield* addMerged(map, yield* gantries.geometry(), solid(), 'placa');
  // Basic materials ignore the scene's lights, so the lamps stay bright at night.
  const unlit = () => new MeshBasicMaterial({ vertexColors: true });
  yield;
  inst(map, lampGeometry(6.2, 2.4), unlit(), families.avenueLamps, 'poste da avenida');
  yield;
  inst(map, lampGeometry(4.4, 1.2), unlit(), families.cityLamps, 'poste da cidade');
  const pool = new PlaneGeometry(1, 1).rotateX(-Math.PI / 2);
  const light = glow({ map: map.own(poolTexture()), opacity: 0.3, ...OVER_ROAD });
  yield;
  inst(map, pool, light, families.pools, 'luz no chão');
  // Lamplight takes the tone curve of the game's streets, which makes it warm; plain, it is a grey haze.
  light.toneMapped = true;
}

/**
 * Falls off quickly from the middle. With the material's opacity of 0.3, the alpha is 0.3 at the
 * centre and 0.45 × 0.3 = 0.135 at about a third of the way out.
 */
function poolTexture() {
  return radialTexture(
    128,
    [
      [0, 'rgba(255,255,255,1)'],
      [0.35, 'rgba(255,255,255,0.45)'],
      [1, 'rgba(255,255,255,0)'],
    ],
    { srgb: false },
  );
}

/** Northern lights, as a curtain over the first snow. */
function addAurora(map: CarreiraMap3d, z: number): void {
  const { width, height, wave, left, y, beyond } = AURORA;
  const curtain = new PlaneGeometry(width, height, 12, 1);
  const position = curtain.getAttribute('position');
  // Bends the flat plane into folds. It needs the 12 segments across, one every 12.5; a wave is
  // about 126 long, so the width of 150 shows a little more than one. Both rows of points move
  // alike, which keeps the curtain upright.
  for (let i = 0; i < position.count; i++) position.setZ(i, wave * Math.sin(0.05 * position.getX(i)));
  const picture = new GradTex(8, 128).linear(0, 128, 0, 0, [
    [0, 'rgba(120,255,200,0)'],
    [0.45, 'rgba(90,255,190,0.55)'],
    [0.75, 'rgba(150,90,255,0.35)'],
    [1, 'rgba(150,90,255,0)'],
  ]);
  const material = map.own(asPainted(glow({ map: map.own(picture.texture()), side: DoubleSide, fog: false })));
  map.aurora = new Mesh(map.own(curtain), material);
  // The curtain hangs from y 23 to 57, and 70 beyond the first snowy spot, since the road runs
  // toward negative z.
  map.aurora.position.set(roadX(map, z) - left, y, z - beyond);
  map.scene.add(map.aurora);
}
