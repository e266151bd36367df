/**
 * Two ways of looking back from the driver's seat, by turns: a close look into the mirror, and one over the shoulder at
 * whoever is nearest behind.
 */
import { MathUtils, Matrix4, type Mesh, Quaternion, Vector3 } from 'three';
import { clamp, damp, lerp, smoothstep } from '@/base/maths';
import { a11yState } from '@/shell/a11y/a11yState';
import type { CockpitDirector } from '../director/CockpitDirector';
import type { InteriorParts } from '../interior/interiorRecords';
import { nearestBehind } from '../roadSignals';
import { carMatrix } from './carSpace';
import { closeTempRear, openTempRear } from './mirrorPass';

const BLEND = { rate: 7, calmRate: 16, gone: 0.002 } as const;
const STRAIGHT_BACK = { yaw: -Math.PI, pitch: -0.08 } as const;
const AIM = { rate: 5, yawMost: 0.85, pitchRaise: 0.04, pitchMin: -0.28, pitchMax: 0.06 } as const;
/** How far the eye goes towards the glass, and how the glass then fills the picture. */
const ZOOM = { closer: 0.3, glassShare: 0.62, minDeg: 10, maxDeg: 70, glassWidthM: 0.24, proudM: 0.017 } as const;
const NARROWEST_ASPECT = 0.3;

export class LookBackView {
  mode: 'shoulder' | 'mirror' = 'shoulder';
  /** How far the head has turned, 0 to 1, and the same with soft ends. */
  k = 0;
  e = 0;
  /** The key was held at the last step. */
  was = false;
  /** Over the shoulder, in the cabin's space. */
  yaw: number = STRAIGHT_BACK.yaw;
  pitch: number = STRAIGHT_BACK.pitch;
  /** The first aim after the key is taken at once. */
  aimed = false;
}

/** `active`: the player drives from inside. */
export function updateBack(director: CockpitDirector, active: boolean, dt: number): void {
  const { back, game, cabin } = director;
  const held = active && game.rig.lookBack;
  if (held && !back.was) {
    back.mode = back.mode === 'shoulder' ? 'mirror' : 'shoulder';
    back.aimed = false;
  }
  back.was = held;
  back.k = damp(back.k, held ? 1 : 0, a11yState.reduceMotion ? BLEND.calmRate : BLEND.rate, dt);
  if (!held && back.k < BLEND.gone) back.k = 0;
  back.e = smoothstep(0, 1, back.k);
  if (back.mode === 'shoulder' && back.k > 0 && carMatrix(director)) aimOverShoulder(director, dt);
  if (cabin.parts) lendMirror(director, cabin.parts);
}

const target = new Vector3();

function aimOverShoulder({ back, game, car, cabin }: CockpitDirector, dt: number): void {
  let yaw: number = STRAIGHT_BACK.yaw;
  let pitch: number = STRAIGHT_BACK.pitch;
  if (cabin.parts && !a11yState.reduceMotion && nearestBehind(game, target)) {
    const { eye, dy } = cabin.parts.layout;
    const { x, y, z } = target.applyMatrix4(car.carInv).sub(eye);
    const turned = Math.atan2(-x, -z);
    const { yawMost, pitchRaise, pitchMin, pitchMax } = AIM;
    yaw = clamp(turned > 0 ? turned - 2 * Math.PI : turned, -Math.PI - yawMost, -Math.PI + yawMost);
    pitch = clamp(Math.atan2(y - dy, Math.hypot(x, z)) + pitchRaise, pitchMin, pitchMax);
  }
  back.yaw = back.aimed ? damp(back.yaw, yaw, AIM.rate, dt) : yaw;
  back.pitch = back.aimed ? damp(back.pitch, pitch, AIM.rate, dt) : pitch;
  back.aimed = true;
}

/** A cabin without live mirrors gets one for as long as the player looks into it. */
function lendMirror(director: CockpitDirector, parts: InteriorParts): void {
  const { back, mirrors } = director;
  const looking = back.mode === 'mirror' && back.k > 0;
  if (looking && !mirrors.rear) openTempRear(director, parts);
  else if (!looking && mirrors.tempRear) closeTempRear(director, parts);
}

function glassWidth({ geometry }: Mesh): number {
  if (!geometry.boundingBox) geometry.computeBoundingBox();
  const width = geometry.boundingBox ? geometry.boundingBox.max.x - geometry.boundingBox.min.x : 0;
  return width > 0 ? width : ZOOM.glassWidthM;
}

const glass = new Vector3();
const closer = new Vector3();
const carUp = new Vector3();
const facing = new Matrix4();
const turned = new Quaternion();

/** Brings the eye up to the mirror, and answers the field of view. */
export function mirrorZoom(
  { back, cabin, car }: CockpitDirector,
  pos: Vector3,
  rotation: Quaternion,
  fovDeg: number,
  aspect: number,
): number {
  const { parts } = cabin;
  const blend = back.mode === 'mirror' ? back.e : 0;
  if (blend <= 0 || !parts) return fovDeg;
  const { mirror, mirrorGlass, layout } = parts;
  const { x, y, z } = mirror.position;
  glass.set(x, y + layout.dy, z + ZOOM.proudM).applyMatrix4(car.carM);
  closer.lerpVectors(pos, glass, ZOOM.closer);
  carUp.set(0, 1, 0).transformDirection(car.carM);
  turned.setFromRotationMatrix(facing.lookAt(closer, glass, carUp));

  const width = glassWidth(mirrorGlass) * mirror.scale.x;
  const across = (ZOOM.glassShare * width) / Math.max(0.05, closer.distanceTo(glass));
  const closeDeg = 2 * Math.atan(across / Math.max(NARROWEST_ASPECT, aspect)) * MathUtils.RAD2DEG;
  pos.lerp(closer, blend);
  rotation.slerp(turned, blend);
  return lerp(fovDeg, clamp(closeDeg, ZOOM.minDeg, ZOOM.maxDeg), blend);
}
