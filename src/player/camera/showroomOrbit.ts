/** The showroom camera: it circles the car by itself, can be dragged and zoomed, and swings round to a chosen part. */
import { clamp, damp, lerp } from '@/base/maths';
import { ROAD_EDGE_X } from '@/track/tuning';
import type { CameraRig } from './CameraRig';
import type { CameraPose } from './chasePose';
import { GARAGE_FOCUS_POSES, SHOWROOM_POSE, SHOWROOM_POSE_WIDE, type ShowroomPose } from './garagePoses';

const ORBIT = { start: 0.75, rate: 0.28, holdSeconds: 2.5, perPixel: 0.012 } as const;
const FOCUS = { rate: 3.2, perPixel: 0.008, reach: 1.2, sway: 0.06, swayRate: 0.45 } as const;
const ZOOM = { min: 0.55, max: 1.35 } as const;
const FLOAT = { aimM: 0.03, orbitM: 0.04, rate: 0.6, heightByDistance: 0.4 } as const;
/** Distance and field of view by screen: a part of it is always covered by the tools. */
const FRAMING = {
  wide: { distance: 1.25, fov: 0.72 },
  narrowFocus: { distance: 1.9, fov: 0.95 },
  narrow: { distance: 1.2, fov: 0.9 },
} as const;
const TALL_SCREEN = { fromAspect: 0.62, leastAspect: 0.3, power: 0.85 } as const;
/** Rails, walls and shops may stand from here on: in tunnels and in the city the shoulder is narrow. */
const ROADSIDE_X = ROAD_EDGE_X - 1;
const TUNNEL = { from: 0.01, leastRoomM: 1.5, leastScale: 0.35, skyY: 40, roofY: 8.4 } as const;

export class ShowroomOrbit {
  on = false;
  orbit: number = ORBIT.start;
  /** Seconds before the camera circles on after a drag or a zoom. */
  orbitHold = 0;
  focus: ShowroomPose | null = null;
  /** How far the player has dragged the camera off the focus pose. */
  focusYaw = 0;
  zoom = 1;
}

export function setShowroom({ showroom }: CameraRig, on: boolean): void {
  showroom.on = on;
  if (on) showroom.orbit = ORBIT.start;
  showroom.zoom = 1;
  showroom.focus = null;
  showroom.focusYaw = 0;
}

/** A part without a pose of its own leaves the free orbit. */
export function setGarageFocus({ showroom }: CameraRig, part: string | null): void {
  const pose = GARAGE_FOCUS_POSES.get(part ?? '') ?? null;
  if (pose === showroom.focus) return;
  showroom.focus = pose;
  showroom.focusYaw = 0;
  // Whole turns are taken off, so that the camera goes the short way round.
  if (pose) showroom.orbit += 2 * Math.PI * Math.round((pose.a - showroom.orbit) / (2 * Math.PI));
}

export function zoomBy({ showroom }: CameraRig, factor: number): void {
  showroom.zoom = clamp(showroom.zoom * factor, ZOOM.min, ZOOM.max);
  showroom.orbitHold = ORBIT.holdSeconds;
}

export function orbitBy({ showroom }: CameraRig, dragPx: number): void {
  if (showroom.focus) {
    showroom.focusYaw = clamp(showroom.focusYaw - FOCUS.perPixel * dragPx, -FOCUS.reach, FOCUS.reach);
    return;
  }
  showroom.orbit -= ORBIT.perPixel * dragPx;
  showroom.orbitHold = ORBIT.holdSeconds;
}

export function aimShowroom(rig: CameraRig, dt: number, x: number): void {
  const { showroom, target, time, wide } = rig;
  turnOrbit(showroom, dt, time);
  const pose = showroom.focus ?? (wide ? SHOWROOM_POSE_WIDE : SHOWROOM_POSE);
  const framing = wide ? FRAMING.wide : showroom.focus ? FRAMING.narrowFocus : FRAMING.narrow;
  const scale = framing.distance * showroom.zoom * (framing === FRAMING.narrow ? tallness(rig.camera.aspect) : 1);
  const floating = Math.sin(FLOAT.rate * time);
  const acrossM = Math.sin(showroom.orbit) * pose.r * scale;
  const behindM = Math.cos(showroom.orbit) * pose.r * scale;

  target.look.fromArray(pose.look).x += x;
  if (pose.aim) target.pos.set(acrossM, pose.h * scale + FLOAT.aimM * floating, behindM).add(target.look);
  else target.pos.set(x + acrossM, pose.h * lerp(1, scale, FLOAT.heightByDistance) + FLOAT.orbitM * floating, behindM);
  if (rig.tunnel > TUNNEL.from) keepInsideTunnel(target, x, rig.tunnel);
  target.fov = pose.fov * framing.fov;
}

/** How deep what lines the road reaches into the view of a camera beyond it. Left in the picture, it would hide the car. */
export function roadsideDepth({ camera, pos, look, wide }: CameraRig): number {
  // A nearly square window has the same distant view, but its tools beside it: the ground before the car is to be seen.
  if (!wide && camera.aspect > 1) return 0;
  return ((Math.abs(pos.x) - ROADSIDE_X) / Math.abs(pos.x - look.x)) * pos.distanceTo(look);
}

function turnOrbit(showroom: ShowroomOrbit, dt: number, time: number): void {
  if (showroom.focus) {
    const wanted = showroom.focus.a + showroom.focusYaw + FOCUS.sway * Math.sin(FOCUS.swayRate * time);
    showroom.orbit = damp(showroom.orbit, wanted, FOCUS.rate, dt);
  } else if (showroom.orbitHold > 0) {
    showroom.orbitHold -= dt;
  } else {
    showroom.orbit += ORBIT.rate * dt;
  }
}

function tallness(aspect: number): number {
  return Math.max(1, TALL_SCREEN.fromAspect / Math.max(TALL_SCREEN.leastAspect, aspect)) ** TALL_SCREEN.power;
}

function keepInsideTunnel({ pos }: CameraPose, x: number, tunnel: number): void {
  const acrossM = pos.x - x;
  const roomM = Math.max(TUNNEL.leastRoomM, ROADSIDE_X - (acrossM >= 0 ? x : -x));
  const scale = lerp(1, clamp(roomM / Math.abs(acrossM), TUNNEL.leastScale, 1), tunnel);
  pos.set(x + acrossM * scale, Math.min(pos.y, lerp(TUNNEL.skyY, TUNNEL.roofY, tunnel)), pos.z * scale);
}
