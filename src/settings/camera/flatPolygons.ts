/** Just enough 3D for a 2D canvas: flat four-cornered shapes, cut at the near plane and put in perspective. */
import { type PerspectiveCamera, Vector3 } from 'three';

export type Quad = readonly [Vector3, Vector3, Vector3, Vector3];

export const newQuad = (): Quad => [new Vector3(), new Vector3(), new Vector3(), new Vector3()];

/**
 * Scratch space shared by all calls and overwritten by each, so that drawing a quad creates no new
 * vectors.
 */
const inView = newQuad();
const point = new Vector3();

export function fillQuad(pen: CanvasRenderingContext2D, camera: PerspectiveCamera, quad: Quad): void {
  // The camera looks along negative z, so a point counts as seen when its z is at or below this.
  const nearZ = -camera.near;
  for (let i = 0; i < quad.length; i++) inView[i].copy(quad[i]).applyMatrix4(camera.matrixWorldInverse);
  pen.beginPath();
  for (let i = 0; i < quad.length; i++) {
    const from = inView[i];
    const to = inView[(i + 1) % quad.length];
    const seen = from.z <= nearZ;
    if (seen) addCorner(pen, camera, point.copy(from));
    // An edge that crosses the near plane gets a corner at the crossing. With near at 1, an edge
    // from z -3 to z 1 is cut at (-1 + 3) / (1 + 3) = 0.5, which is z -1. The divisor cannot be
    // zero, as the ends lie on different sides.
    if (seen !== to.z <= nearZ) addCorner(pen, camera, point.lerpVectors(from, to, (nearZ - from.z) / (to.z - from.z)));
  }
  pen.fill();
}

function addCorner(pen: CanvasRenderingContext2D, camera: PerspectiveCamera, corner: Vector3): void {
  // Changes the vector in place, so callers hand over a scratch copy. The projection gives -1 to 1
  // across the picture: x 0.5 on a canvas 400 pixels wide lands at 300. The y is turned round
  // because a canvas counts downwards.
  corner.applyMatrix4(camera.projectionMatrix);
  pen.lineTo(((1 + corner.x) / 2) * pen.canvas.width, ((1 - corner.y) / 2) * pen.canvas.height);
}
