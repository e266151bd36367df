/** The lit block that every roadside building starts from. */
import type { Material } from 'three';
import type { Point } from '@/scenery/chunk/ChunkBuilder';
import { FACES_SIDES } from '@/scenery/chunk/sizedBox';
import { facadeBox, facadePick } from '@/scenery/city/StreetKit';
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
