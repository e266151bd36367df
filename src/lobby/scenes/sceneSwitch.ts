/** Where the film behind the menu meets the rest of the game: how it ends, and how its camera gets onto the bent road. */
import type { Game } from '@/core/Game';
import { snapRig } from '@/player/camera/CameraRig';
import { setLightsOff } from '@/player/carLights';
import { resetCar } from '@/player/carPhysics';
import { bendWithRoad } from '@/render/bend/worldBend';
import { resetPolice } from '@/traffic/police/PoliceManager';
import { clearTraffic } from '@/traffic/trafficSpawning';
import { cineClear } from './cameraClearance';

const TUNNEL_SAMPLE_M = 4;

export function stopCinematic({ cine, rig, player, traffic, police, settings, powers }: Game): void {
  if (!cine.active) return;
  cine.active = cine.raw = false;
  rig.override = null;
  player.rules.assist = settings.steerAssist;
  setLightsOff(player, powers.lightsOff);
  clearTraffic(traffic);
  resetPolice(police);
  resetCar(player);
  snapRig(rig, player);
}

/** Shots are laid out on a straight road. Call it once the step's bend is sampled, before the rig moves. */
export function cineView(game: Game): void {
  const { cine } = game;
  if (!cine.raw) return;
  cine.raw = false;
  cineClear(game, cine.out.pos);
  bendWithRoad(cine.out.pos);
  bendWithRoad(cine.out.look);
}

/** Whether a tunnel lies anywhere between two distances ahead of the car; negative ones are behind it. */
export function tunnelNear({ route, worldDistance }: Game, fromM: number, toM: number): boolean {
  for (let aheadM = fromM; aheadM < toM + TUNNEL_SAMPLE_M; aheadM += TUNNEL_SAMPLE_M) {
    if (route.segmentAt(worldDistance + Math.min(aheadM, toM)).type === 'tunnel') return true;
  }
  return false;
}
