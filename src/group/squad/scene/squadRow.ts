/** The parking places of a squad: where each is, and what of the screen they take. */
import { Box3, type Camera, Vector3 } from 'three';

const SPACING_M = 2.4;
/** By seat; the player's own is the second from the left. */
const SLOT_XS = [0, SPACING_M, -SPACING_M, 2 * SPACING_M] as const;
export const SQUAD_SLOTS = SLOT_XS.map((x) => ({ x, z: 0 }));
/** The middle of the row. */
export const SQUAD_MID = SPACING_M / 2;

/** The room that any car takes in its place. */
const PLACE = new Box3(new Vector3(-1, 0, -2.25), new Vector3(1, 1.3, 2.25));
const CORNERS = SQUAD_SLOTS.flatMap(({ x, z }) =>
  [PLACE.min.x, PLACE.max.x].flatMap((dx) =>
    [PLACE.min.y, PLACE.max.y].flatMap((y) => [PLACE.min.z, PLACE.max.z].map((dz) => new Vector3(x + dx, y, z + dz))),
  ),
);

/** Shares of the screen, from its upper left corner. */
export interface ScreenBox {
  l: number;
  t: number;
  r: number;
  b: number;
}

const projected = new Vector3();

/** Where the camera sees a point, in shares of the screen. The answer is written into `out`. */
export function onScreen(x: number, y: number, z: number, camera: Camera, out: { x: number; y: number }): void {
  projected.set(x, y, z).project(camera);
  out.x = 0.5 + 0.5 * projected.x;
  out.y = 0.5 - 0.5 * projected.y;
}

const corner = { x: 0, y: 0 };

/** What all places together take. */
export function rowOnScreen(camera: Camera, out: ScreenBox): ScreenBox {
  out.l = out.t = Infinity;
  out.r = out.b = -Infinity;
  for (let i = 0; i < CORNERS.length; i++) {
    const { x, y, z } = CORNERS[i];
    onScreen(x, y, z, camera, corner);
    out.l = Math.min(out.l, corner.x);
    out.r = Math.max(out.r, corner.x);
    out.t = Math.min(out.t, corner.y);
    out.b = Math.max(out.b, corner.y);
  }
  return out;
}
