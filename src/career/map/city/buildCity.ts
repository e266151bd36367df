/**
 * Builds the night city of the career's map, for all its city spots at once. Every choice comes from one generator, and
 * the order of the steps is part of the result: the same career always has the same city, house for house.
 */
import { FacadeBuilder, FlatBuilder, PieceBuilder } from '@/career/map/meshes/meshBuilders';
import { type CityDraft, sidesOf } from './cityGrid';
import { addBlocks } from './cityPlots';
import type { City, CityOptions } from './cityRecords';
import { addCrossStreet, addParallelStreets, type CrossStreet } from './cityStreets';

/** How near the sea a block, a cross street and a single thing may come. */
const SHORE_M = { block: 12.5, street: 4, thing: 2.5 } as const;
const SAME_DEPTH_M = 0.1;

export function* buildCity(o: CityOptions): Generator<void, City> {
  const city: CityDraft = {
    o,
    fachadas: new FacadeBuilder(),
    pecas: new PieceBuilder(),
    luzes: new PieceBuilder(),
    chao: new FlatBuilder(),
    pintura: new FlatBuilder(),
    carros: [],
    arvores: [],
    postes: [],
    pocas: [],
    letreiros: [],
  };
  const landSides = o.fases.map((spot) => sidesOf(spot.reg).filter((side) => !o.praia(spot.z, side, SHORE_M.block)));
  for (const [i, spot] of o.fases.entries()) {
    for (const side of landSides[i]) yield* addBlocks(city, spot, side);
  }
  for (const street of crossStreets(o)) {
    yield;
    addCrossStreet(city, street);
  }
  for (const [i, spot] of o.fases.entries()) {
    yield;
    for (const side of landSides[i]) addParallelStreets(city, spot.z, side);
  }
  const isDry = ({ x, z }: { x: number; z: number }) => x >= o.roadX(z) || !o.praia(z, -1, SHORE_M.thing);
  return {
    ...city,
    carros: city.carros.filter(isDry),
    arvores: city.arvores.filter(isDry),
    postes: city.postes.filter(isDry),
    pocas: city.pocas.filter(isDry),
  };
}

/** One at each end of every spot. Neighbours share theirs. */
function crossStreets({ fases, step, praia }: CityOptions): readonly CrossStreet[] {
  const streets: CrossStreet[] = [];
  for (const { z: middle, reg, i } of fases) {
    for (const z of [middle + step / 2, middle - step / 2]) {
      if (streets.some((street) => Math.abs(street.z - z) < SAME_DEPTH_M)) continue;
      streets.push({ z, i, sides: sidesOf(reg).filter((side) => !praia(z, side, SHORE_M.street)) });
    }
  }
  return streets;
}
