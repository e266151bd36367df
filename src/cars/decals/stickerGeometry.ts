/** Lays each sticker out as a flat grid on its face of the car, and presses that grid onto the body. */
import { BufferGeometry, Float32BufferAttribute, Vector3 } from 'three';
import { clamp } from '@/base/maths';
import type { Sticker } from '@/cars/look/decals';
import type { DecalAtlas } from './decalAtlas';
import { gridTriangles } from './gridTriangles';
import { ARCH_CLEARANCE_M, type DecalFace, type DecalSurface } from './paintSurfaces';
import { placeSticker } from './stickerPlacement';

/**
 * Keeps the stickers 6 mm clear of the paint, so that the two surfaces do not fight for the same
 * depth.
 */
const LIFT_M = 0.006;
const CELL_M = 0.03;
/** The least and the most cells of a text and of a picture. */
const CELLS = { T: { across: [4, 36], up: [3, 24] }, L: { across: [8, 24], up: [8, 24] } } as const;
const UPWARDS = new Vector3(0, 1, 0);
const OUTWARDS: Readonly<Record<DecalFace, Vector3>> = {
  l: new Vector3(-1, 0, 0),
  r: new Vector3(1, 0, 0),
  h: UPWARDS,
  t: UPWARDS,
  b: new Vector3(0, 0, 1),
};

/** Null off the body, and in a wheel arch. */
function project(surf: DecalSurface, face: DecalFace, u: number, v: number): Vector3 | null {
  // The rear face looks along z, so u and v are already x and y, and only the depth has to be
  // asked of the surface.
  if (face === 'b') {
    const z = surf.backZ(u, v);
    return z === null ? null : new Vector3(u, v, z + LIFT_M);
  }
  if (face === 'h' || face === 't') {
    // On the flat faces v points to the front of the car, which is negative z; the sign is turned
    // both for the question and for the point.
    const y = surf.topY(u, -v);
    return y === null ? null : new Vector3(u, y + LIFT_M, -v);
  }
  const side = OUTWARDS[face].x;
  // Makes u run to the right for someone facing that side: on the left side is -1 and z equals u,
  // on the right z equals -u. Without it the text on one side would read mirrored.
  const z = -side * u;
  const x = v < surf.archTop(z) + ARCH_CLEARANCE_M ? null : surf.sideX(side, v, z);
  return x === null ? null : new Vector3(x + side * LIFT_M, v, z);
}

function cellsOver(lengthM: number, [least, most]: readonly [number, number]): number {
  // A 0.5 m text gets ceil(16.7) = 17 cells across; one of 2 m would need 67 and is held at 36.
  return clamp(Math.ceil(lengthM / CELL_M), least, most);
}

/** A step for each row of a grid. */
export function* stickerGeometry(
  stickers: readonly Sticker[],
  surf: DecalSurface,
  atlas: DecalAtlas,
): Generator<void, BufferGeometry> {
  yield* surf.warm(stickers.map(({ f }) => f));
  const [positions, uvs, corners]: number[][] = [[], [], []];
  for (const sticker of stickers) {
    const { cu, cv, w, h, rot } = placeSticker(sticker, surf.rects[sticker.f], atlas.aspectOf(sticker));
    const [nu, nv] = [cellsOver(w, CELLS[sticker.k].across), cellsOver(h, CELLS[sticker.k].up)];
    const [cos, sin] = [Math.cos(rot), Math.sin(rot)];
    const points: (Vector3 | null)[] = [];
    for (let row = 0; row <= nv; row++) {
      // A pause before each row lets the caller spread the work over frames or give up. Until the
      // geometry is returned only local arrays have been filled, so stopping here leaves nothing
      // to undo.
      yield;
      for (let column = 0; column <= nu; column++) {
        const [du, dv] = [(column / nu - 0.5) * w, (row / nv - 0.5) * h];
        // The offset from the centre is turned by rot before it is projected, while the uv below
        // keeps to the unturned grid; that is what turns the picture with the sticker.
        points.push(project(surf, sticker.f, cu + du * cos - dv * sin, cv + du * sin + dv * cos));
        uvs.push(...atlas.uvOf(sticker, column / nu, row / nv));
      }
    }
    // Must come before the points are added: positions.length / 3 is then the index of this
    // sticker's first vertex.
    gridTriangles(corners, positions.length / 3, points, nu + 1, OUTWARDS[sticker.f]);
    // A missing point still takes a slot at the origin, since its uv is already stored and later
    // stickers count their indices from this length.
    for (const point of points) positions.push(...(point ?? [0, 0, 0]));
  }
  const geometry = new BufferGeometry()
    .setAttribute('position', new Float32BufferAttribute(positions, 3))
    .setAttribute('uv', new Float32BufferAttribute(uvs, 2))
    .setIndex(corners);
  // DecalHandle.wear passes its material in an array, and three draws a mesh with a material array
  // by its groups alone.
  geometry.addGroup(0, corners.length, 0);
  geometry.computeVertexNormals();
  geometry.computeBoundingSphere();
  return geometry;
}
