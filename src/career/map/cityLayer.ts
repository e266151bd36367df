/** Puts the procedural city into the map: what its builder is told of the road, and the meshes that its answer becomes. */
import {
  MeshBasicMaterial,
  MeshLambertMaterial,
  type MeshLambertMaterialParameters,
  type Texture,
  Vector3,
} from 'three';
import { mergeGeometries } from 'three/addons/utils/BufferGeometryUtils.js';
import { seededXorshift } from '@/base/seededGenerators';
import type { RegionKey } from '../rules/mapRegions';
import type { CarreiraMap3d } from './CarreiraMap3d';
import type { City, CityOptions } from './city/cityRecords';
import { facadeMaterial } from './city/facadeMaterial';
import { praiaList } from './land/beaches';
import { spotList } from './land/spots';
import type { Planting } from './mapScenery';
import { addMerged } from './meshes/mapObjects';
import { ang, at, offX, ROAD, roadX, STEP_M } from './roadCurve';

const SEED = 777;
const BUILT_UP: ReadonlySet<RegionKey> = new Set(['aurora', 'expressa', 'litoranea', 'capital']);
/** Of the pavement, and of the light that falls on it. */
const HEIGHTS = { kerb: 0.16, pool: 0.2 } as const;

/** No two trees are alike: how high one is, as a factor, and how it is turned follow from where it stands. */
const TREE_SHAPE = { least: 0.9, range: 0.3, perX: 7.3, turnPerZ: 1.7 } as const;
/** The camera takes this share of the road's bends, and flies so far behind what it looks at. */
const FLIGHT = { share: 0.85, behindM: [30, 36] } as const;
/** How high a house may be that stands closer than so many metres to the camera's way. */
const CAPS = [
  [16, 22],
  [28, 30],
  [40, 48],
] as const;
const HIGHEST_M = 90;
/** The card's picture is taken from the right, where a taller house at this kerb would hide the player's car. */
const BESIDE_CAR = { alongM: 10, acrossM: 35, highestM: 13 } as const;

/** What the city's builder is told, or null where no city is in view. */
export function cityOptions(map: CarreiraMap3d): CityOptions | null {
  const fases = spotList(map)
    .filter(({ nd }) => BUILT_UP.has(nd.reg))
    .map(({ z, nd, i }) => ({ z, reg: nd.reg, i }));
  if (fases.length === 0) return null;
  const carZ = at(map, map.o.atual, new Vector3()).z;
  return {
    fases,
    step: STEP_M,
    inner: ROAD.inner,
    low: map.o.low,
    roadX: (z) => roadX(map, z),
    offX: (z, side, d) => offX(map, z, side, d),
    ang: (z) => ang(map, z),
    rnd: seededXorshift(SEED),
    praia: (z, side, margin) => side < 0 && praiaList(map).some(({ z0, z1 }) => z - margin < z0 && z + margin > z1),
    capAt: (x, z) => {
      const across = x - roadX(map, z);
      const isBesideCar = Math.abs(z - carZ) < BESIDE_CAR.alongM && across > 0 && across < BESIDE_CAR.acrossM;
      if (isBesideCar) return BESIDE_CAR.highestM;
      const aside = Math.min(...FLIGHT.behindM.map((behind) => Math.abs(x - FLIGHT.share * roadX(map, z - behind))));
      return CAPS.find(([withinM]) => aside < withinM)?.[1] ?? HIGHEST_M;
    },
  };
}

/** What repeats joins the other scenery's families; the rest is one mesh for each material. */
export function* addCity({ map, families, cars }: Planting, city: City, signs: Texture): Generator<void> {
  cars.push(...city.carros);
  for (const { x, z, s, c } of city.arvores) {
    const wave = TREE_SHAPE.perX * x;
    const stretch = TREE_SHAPE.least + TREE_SHAPE.range * (wave - Math.floor(wave));
    families.cityTrees.push({ x, y: HEIGHTS.kerb, z, sx: s, sy: s * stretch, sz: s, ry: TREE_SHAPE.turnPerZ * z, c });
  }
  for (const lamp of city.postes) families.cityLamps.push({ ...lamp, y: HEIGHTS.kerb });
  for (const { s, ...pool } of city.pocas) families.pools.push({ ...pool, y: HEIGHTS.pool, sx: s, sz: s });

  const lit = (options: MeshLambertMaterialParameters = {}) =>
    new MeshLambertMaterial({ vertexColors: true, ...options });
  const raised = (by: number) => ({ polygonOffset: true, polygonOffsetFactor: -by, polygonOffsetUnits: -by });
  yield* addMerged(map, yield* city.fachadas.geometry(), facadeMaterial(), 'prédio');
  yield* addMerged(map, yield* city.pecas.geometry(), lit(), 'peça de prédio/semáforo');
  yield* addMerged(map, yield* city.luzes.geometry(), new MeshBasicMaterial({ vertexColors: true }), 'luz da cidade');
  yield* addMerged(map, yield* city.chao.geometry(), lit({ map: map.grain, ...raised(1) }), 'calçada/lote');
  yield* addMerged(map, yield* city.pintura.geometry(), lit(raised(2)), 'faixa pintada da rua');
  const letters = city.letreiros.length > 0 ? mergeGeometries([...city.letreiros]) : null;
  for (const sign of city.letreiros) sign.dispose();
  yield* addMerged(map, letters, new MeshBasicMaterial({ map: map.own(signs) }), 'letreiro');
}
