/**
 * The run behind the menu: the player's own car drives itself through thin traffic with the police on its tail. It is
 * the game's real road, traffic and pursuit, with a few rules bent so that the show never stops.
 */
import { clamp } from '@/base/maths';
import type { Game } from '@/core/Game';
import { snapRig } from '@/player/camera/CameraRig';
import { setLightsOff } from '@/player/carLights';
import { resetCar, updateCar } from '@/player/carPhysics';
import { switchOn } from '@/shell/launch/launchSwitches';
import { LANE_COUNT, laneX } from '@/track/tuning';
import { drivePilot, resetPilot } from '@/traffic/pilot/AutoPilot';
import { resetPolice, startPursuit, updatePolice } from '@/traffic/police/PoliceManager';
import { animateTraffic, updateTraffic } from '@/traffic/TrafficManager';
import { removeCar } from '@/traffic/trafficPool';
import { clearTraffic, populate, spawnAt, warmStep } from '@/traffic/trafficSpawning';
import { lobbyFarolOn } from './lobbyHeadlights';
import { updateCineCamera } from './menuCameraShots';

const START = { lane: 1, speed: 60 } as const;
const TRAFFIC = {
  /** How hard a run it drives, and the share of that run's cars. */
  progress: 0.35,
  density: 0.33,
  keptOneIn: 3,
  /** A car that closes the road may vanish beyond this, where nobody sees it go. */
  unseenZ: -150,
  /** No car cuts in between these. */
  calmFromZ: -170,
  calmToZ: 8,
} as const;
const POLICE = {
  firstAfter: 1.2,
  retryEvery: 2,
  joinAtZ: [22, 34],
  /** The cruise speed that they are told: they can just keep up. */
  leastCruise: 30,
  cruiseBelowCar: 38,
  /** Nearer than this they are slowed, by so many m/s a metre, and so stay behind. */
  keepBehindZ: 12,
  slowerPerM: 0.8,
} as const;

export function updateCinematic(game: Game, dt: number): void {
  if (!game.cine.active) beginRun(game);
  driveCar(game, dt);
  moveTraffic(game, dt);
  movePolice(game, dt);
  if (game.police.status !== 'pursuit') callPolice(game, dt);
  updateCineCamera(game, dt);
}

export function stopFilm({ cine, rig, player, traffic, police, settings, powers }: Game): void {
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

function beginRun({ cine, traffic, police, player }: Game): void {
  cine.active = true;
  cine.polT = POLICE.firstAfter;
  cine.shot = cine.shotT = cine.heliCool = 0;
  clearTraffic(traffic);
  resetPolice(police);
  resetCar(player);
  player.x = laneX(START.lane);
  player.speed = START.speed;
  setLightsOff(player, !lobbyFarolOn());
  resetPilot(cine.pilot, player.x);

  traffic.slowTrucks = switchOn('tk');
  populate(traffic, TRAFFIC.progress);
  for (const car of traffic.cars.filter((_, index) => index % TRAFFIC.keptOneIn !== 0)) removeCar(traffic, car);
}

function driveCar(game: Game, dt: number): void {
  const { player, traffic } = game;
  const { pilot } = game.cine;
  player.boost = 1;
  player.rules.assist = false;
  const input = drivePilot(pilot, dt, player, traffic.cars);
  const { wall } = pilot;
  if (wall && wall.kind !== 'police' && !wall.controlled && wall.z < TRAFFIC.unseenZ) removeCar(traffic, wall);
  updateCar(player, dt, input, pilot.cruise, true);
  game.worldDistance += player.speed * dt;
}

function moveTraffic({ traffic, player, time }: Game, dt: number): void {
  traffic.densityScale *= TRAFFIC.density;
  animateTraffic(traffic, time, dt);
  updateTraffic(traffic, dt, player, TRAFFIC.progress, true);
  warmStep(traffic);
  for (const { laneChange, z } of traffic.cars) {
    if (laneChange?.phase === 'signal' && z > TRAFFIC.calmFromZ && z < TRAFFIC.calmToZ) laneChange.t = 0;
  }
}

function movePolice({ police, traffic, player }: Game, dt: number): void {
  const cruise = Math.max(POLICE.leastCruise, player.speed - POLICE.cruiseBelowCar);
  if (updatePolice(police, dt, player, traffic, cruise).busted) resetPolice(police);
  for (const { car } of police.units) {
    const tooNearM = POLICE.keepBehindZ - car.z;
    if (tooNearM > 0) car.speed = clamp(player.speed - tooNearM * POLICE.slowerPerM, 0, car.speed);
  }
}

function callPolice({ cine, police, traffic, player }: Game, dt: number): void {
  cine.polT -= dt;
  if (cine.polT > 0) return;
  cine.polT = POLICE.retryEvery;
  for (const [rank, z] of POLICE.joinAtZ.entries()) {
    const lane = clamp(cine.pilot.lane + rank, 1, LANE_COUNT - 1);
    startPursuit(police, spawnAt(traffic, 'police', laneX(lane), z, player.speed));
  }
}
