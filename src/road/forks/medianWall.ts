/** The concrete wall between a carriageway and the median. On the ramps it grows out of the ground as the gap opens. */
import type { BufferGeometry } from 'three';
import { clamp, smoothstep } from '@/base/maths';
import { MID_Z } from '@/road/chunk/roadShapes';
import { every, type Site } from '@/road/pieces/roadFurniture';
import { FACES_X_TOP } from '@/scenery/chunk/sizedBox';
import { indexedGeometry, markNoSlice } from '@/scenery/kit/kitGeometry';
import { CHUNK_LENGTH, type Side } from '@/track/routeModel';
import { FORK_RAMP_M, FORK_TUNING } from './ForkPlanner';
import type { ForkChunk } from './forkChunkRecord';

const { band, wallIn, wallOut, half, playerX } = FORK_TUNING;
const WALL = { height: 0.8, thickness: wallOut - wallIn, capHeight: 0.14, capShare: 0.55 } as const;
/** The face keeps half a car and a little more from where the player may be, as the car's tail passes it. */
const CLEAR_OF_CAR = { acrossM: 0.98, alongM: 2.4 } as const;
/** The wall starts once its face is this far from the median's middle, and has its full size at `fullAtM`. */
const GROWTH = { fromM: 0.01, fullAtM: 2 } as const;
const SAMPLE_M = { fine: 1.5, low: 3 } as const;
const REFLECTOR = { everyM: 16, leastFaceX: 0.22 } as const;

/** A cut through the wall, measured outward from the carriageway's inner edge. */
interface Section {
  z: number;
  /** How far the bend moves this side here. */
  opening: number;
  face: number;
  back: number;
  /** From 0 (no wall) to 1. */
  size: number;
}

export function addMedianWall(site: Site, side: Side, chunk: ForkChunk): void {
  if (chunk.rj < 0) addFullWall(site, side);
  else addGrowingWall(site, side, chunk);
  for (const z of every(REFLECTOR.everyM)) {
    const { face, size } = chunk.rj < 0 ? { face: wallOut, size: 1 } : sectionAt(chunk, z);
    if (size >= 1 && face >= REFLECTOR.leastFaceX)
      site.b.box([0.05, 0.1, 0.2], site.k.amber, [side * (face + 0.02), 0.6, z]);
  }
}

function addFullWall({ b, k }: Site, side: Side): void {
  const { height, thickness, capHeight, capShare } = WALL;
  const x = (side * (wallIn + wallOut)) / 2;
  const options = { faces: FACES_X_TOP };
  b.box([thickness, height, CHUNK_LENGTH], k.concrete, [x, height / 2, MID_Z], options);
  b.box([capShare * thickness, capHeight, CHUNK_LENGTH], k.concreteLight, [x, height + capHeight / 2, MID_Z], options);
}

function addGrowingWall({ b, k }: Site, side: Side, chunk: ForkChunk): void {
  const zs = [...every(chunk.low ? SAMPLE_M.low : SAMPLE_M.fine, 0), -CHUNK_LENGTH];
  const sections = zs.map((z) => sectionAt(chunk, z)).filter(({ size }) => size > 0);
  if (sections.length < 2) return;
  b.add(sweep(sections, side, 1, 0, WALL.height), k.concrete, [0, 0, 0]);
  b.add(sweep(sections, side, WALL.capShare, WALL.height, WALL.height + WALL.capHeight), k.concreteLight, [0, 0, 0]);
}

function sectionAt({ rj, rc }: ForkChunk, z: number): Section {
  const fromEndM = rj * CHUNK_LENGTH + (rc ? CHUNK_LENGTH + z : -z);
  const opening = half * smoothstep(0, FORK_RAMP_M, fromEndM);
  const carX = playerX * smoothstep(0, FORK_RAMP_M, fromEndM - CLEAR_OF_CAR.alongM);
  const face = Math.min(wallOut, carX - CLEAR_OF_CAR.acrossM);
  const size = face + opening > GROWTH.fromM ? clamp((face + opening) / GROWTH.fullAtM, 0, 1) : 0;
  return { z, opening, face, back: Math.max(GROWTH.fromM / 2 - opening, face - WALL.thickness * size), size };
}

/** Where a point must be modelled for the bend, which stretches the band, to draw it at `x`. */
function beforeStretch(x: number, opening: number): number {
  return x >= band ? x : (x + opening) / (1 + opening / band);
}

/** The face, top and back of a bar that takes a share of the wall's thickness, between two heights. */
function sweep(sections: readonly Section[], side: Side, share: number, bottom: number, top: number): BufferGeometry {
  const normals = [
    [side, 0, 0],
    [0, 1, 0],
    [-side, 0, 0],
  ];
  const positions: number[] = [];
  const uvs: number[] = [];
  const index: number[] = [];
  sections.forEach(({ z, opening, face, back, size }, row) => {
    const inset = ((face - back) * (1 - share)) / 2;
    const outline = [
      [face - inset, bottom],
      [face - inset, top],
      [back + inset, top],
      [back + inset, bottom],
    ];
    normals.forEach((_, strip) => {
      const near = positions.length / 3;
      const far = near + 2 * normals.length;
      for (const [x, y] of outline.slice(strip, strip + 2)) {
        positions.push(side * beforeStretch(x, opening), y * size, z);
        uvs.push(y, -z / CHUNK_LENGTH);
      }
      const triangles = [near, far, near + 1, near + 1, far, far + 1];
      if (row < sections.length - 1) index.push(...(side > 0 ? triangles : triangles.reverse()));
    });
  });
  // Before the stretch the wall is a sliver, whose own faces would give useless normals.
  const bar = indexedGeometry(positions, uvs, index);
  const normal = bar.getAttribute('normal');
  for (let vertex = 0; vertex < normal.count; vertex++) {
    const [x, y, z] = normals[(vertex >> 1) % normals.length];
    normal.setXYZ(vertex, x, y, z);
  }
  return markNoSlice(bar);
}
