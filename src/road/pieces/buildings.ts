/** The lit block that every roadside building starts from. */
import type { Material } from 'three';
import type { Point } from '@/scenery/chunk/ChunkBuilder';
import { FACES_SIDES } from '@/scenery/chunk/sizedBox';
import { facadeBox, facadePick } from '@/scenery/city/StreetKit';
import type { Range } from '@/track/routeModel';
import type { Site } from './roadFurniture';

export interface BuildingPlot {
  side: number;
  /** From the road centre to the front. */
  distance: number;
  z: number;
  /** Along the road. */
  depth: number;
  /** Away from the road. */
  width: number;
  height: number;
}

/** How the buildings along one side of a piece follow each other. In metres. */
interface BuildingRow {
  /** Of one building, along the road. One that would be shorter than `shortest` ends the row. */
  length: Range;
  shortest?: number;
  alley: Range;
  /** No building starts beyond this. */
  lastStartZ: number;
}

/** No building ends beyond this. */
const ROW_END_Z = -47.4;
/** Taller buildings carry a blinking beacon. */
const BEACON_ABOVE_M = 32;

export function addBuildingBlock(
  { b, k }: Site,
  facades: readonly Material[],
  { side, distance, z, depth, width, height }: BuildingPlot,
  beaconAbove = BEACON_ABOVE_M,
): void {
  const { style, bay } = facadePick(side * distance, z);
  const at = (y: number): Point => [side * (distance + width / 2), y, z];
  b.add(facadeBox(width, height, depth, FACES_SIDES, bay), facades[style], at(height / 2));
  b.box([width + 0.4, 0.5, depth + 0.4], k.dark, at(height + 0.25), { faces: FACES_SIDES });
  if (height > beaconAbove) b.box([0.5, 0.5, 0.5], k.beacon, at(height + 0.9), { faces: FACES_SIDES });
}

/** Builds from the near end of a piece to the far one. `draw` answers a number between two others. */
export function lineUp(
  { length: lengths, shortest = 0, alley, lastStartZ }: BuildingRow,
  draw: (min: number, max: number) => number,
  build: (startZ: number, length: number) => void,
): void {
  for (let startZ = -draw(0, 3); startZ > lastStartZ; ) {
    const length = Math.min(draw(...lengths), startZ - ROW_END_Z);
    if (length < shortest) return;
    build(startZ, length);
    startZ -= length + draw(...alley);
  }
}
