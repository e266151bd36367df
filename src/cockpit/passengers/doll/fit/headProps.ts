/** The voice props that are worn over the head, as boxes that must find room in the cabin. */
import { Box3, type Group, Matrix4, Mesh, Vector3 } from 'three';
import type { VoicePropId } from '../../emotes';
import type { Passenger } from '../Passenger';

export interface HeadProp {
  readonly prop: Group;
  /** At full size, in the frame of the head. */
  readonly corners: readonly Vector3[];
  /**
   * Turns an overshoot into a change of scale: 0.015 m too far at a half size of 0.15 m asks for
   * 0.1 less.
   */
  readonly halfSize: number;
}

const SMALLEST_HALF_M = 0.08;

export function coversHead(id: VoicePropId | 'none'): id is 'aquario' | 'robo' | 'caverna' {
  return id === 'aquario' || id === 'robo' || id === 'caverna';
}

/**
 * Measures each prop once per passenger and keeps the result under its voice id; null when nothing
 * covers the head.
 */
export function wornOnHead({ rig, voiceId, bounds }: Passenger): HeadProp | null {
  if (!coversHead(voiceId)) return null;
  let worn = bounds.headProps.get(voiceId);
  if (!worn) {
    worn = measureProp(rig.head, rig.voiceProps[voiceId]);
    bounds.headProps.set(voiceId, worn);
  }
  return worn;
}

function measureProp(head: Passenger['rig']['head'], prop: Group): HeadProp {
  // The fit may have left the prop shrunk, so full size must be restored before the matrices are
  // updated.
  prop.scale.setScalar(1);
  head.updateMatrixWorld(true);
  // What lies above the head cancels out here, so its pose in the car does not matter.
  const headFromWorld = head.matrixWorld.clone().invert();
  const box = new Box3();
  prop.traverse((piece) => {
    if (!(piece instanceof Mesh)) return;
    piece.geometry.computeBoundingBox();
    const place = new Matrix4().multiplyMatrices(headFromWorld, piece.matrixWorld);
    // Boxing a turned box can only enlarge it, so the corners never understate the prop.
    box.union(piece.geometry.boundingBox.clone().applyMatrix4(place));
  });
  const { min, max } = box;
  const corners = [min.x, max.x].flatMap((x) =>
    [min.y, max.y].flatMap((y) => [min.z, max.z].map((z) => new Vector3(x, y, z))),
  );
  const size = box.getSize(new Vector3());
  return { prop, corners, halfSize: Math.max(SMALLEST_HALF_M, size.x / 2, size.y / 2, size.z / 2) };
}
