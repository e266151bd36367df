/** Turns the road behind the menu into a showroom, and back: the circling camera, the lamps and a brighter sky. */
import { smoothstep } from '@/base/maths';
import type { Game } from '@/core/Game';
import { setShowroom } from '@/player/camera/showroomOrbit';
import { attachShowroomLights } from '@/render/bend/showroomLights';
import { NIGHT_ENV } from '@/render/surfaces/envMaps';
import { prewarmAsync } from '@/render/warmup/shaderWarmup';
import { setStudioBoost } from '@/scenery/sky/skyLights';
import { settleCar } from '../look/accountCar';

const ENVIRONMENT_GAIN = 1.45;
const WARM_LIMIT_MS = 1500;
/** The first two are cosines of the angle between the car's nose and the way to the camera. */
const FACING = { from: 0.45, full: 0.92, nearestM: 0.01 } as const;

export function buildShowroomLights({ garage: { lamps }, player, scene }: Game): void {
  player.root.add(lamps.group);
  lamps.patched = attachShowroomLights(scene, lamps.group);
}

export function setStudio(game: Game, on: boolean): void {
  setShowroom(game.rig, on);
  game.scene.environmentIntensity = NIGHT_ENV.intensity * (on ? ENVIRONMENT_GAIN : 1);
  setShowroomLights(game, on);
  if (!on) settleCar(game);
}

/** The weakest devices get a brighter moon in place of three more lights. */
export function setShowroomLights(game: Game, on: boolean): void {
  const { lamps } = game.garage;
  const { micro } = game.graphics;
  lamps.showroomWant = on;
  setStudioBoost(game.env, on && micro);
  if (micro || !on || lamps.patched) lamps.group.visible = on && !micro;
  else if (!lamps.group.visible) void showWhenCompiled(game);
}

/** Real lights change every shader of the scene. */
async function showWhenCompiled({ garage: { lamps }, renderer, scene, graphics }: Game): Promise<void> {
  lamps.group.visible = true;
  const compiled = prewarmAsync(renderer, scene, WARM_LIMIT_MS);
  lamps.group.visible = false;
  await compiled;
  lamps.group.visible = lamps.showroomWant && !graphics.micro;
}

/** 1 when the camera looks straight into the headlamps, which are then dimmed; 0 outside the showroom. */
export function lampFacing({ rig, player: { root } }: Game): number {
  if (!rig.showroom.on) return 0;
  const acrossM = rig.camera.position.x - root.position.x;
  const behindM = rig.camera.position.z - root.position.z;
  const aheadM = -acrossM * Math.sin(root.rotation.y) - behindM * Math.cos(root.rotation.y);
  return smoothstep(FACING.from, FACING.full, aheadM / Math.max(FACING.nearestM, Math.hypot(acrossM, behindM)));
}
