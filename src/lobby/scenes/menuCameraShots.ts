/** The camera of the film behind the menu: it takes the running shot's pose, softly, and makes room for the lobby. */
import { MathUtils } from 'three';
import { damp } from '@/base/maths';
import { smoothDamp, smoothDampVec } from '@/base/smoothDamp';
import type { Game } from '@/core/Game';
import { a11yState } from '@/shell/a11y/a11yState';
import type { CineState } from './CineState';
import { cineAvoidCars, cineClear } from './cameraClearance';
import { cutShots, isPortrait } from './shotChoice';
import { FilmSet, holdByHand, SHOTS } from './shotPoses';

/** Seconds that the camera takes to follow its shot. */
const FOLLOW = { pos: 0.09, look: 0.16, lookTracking: 0.12, fov: 0.35, newShotSteps: 1.5 } as const;
/** The picture moves by these shares of the screen, into the middle of what the lobby's texts and logo leave free. */
const PORTRAIT = { fov: 1.18, shiftY: 0.125, heliShiftY: 0.1 } as const;
const WIDE = { fromAspect: 1.25, fromWidthPx: 1000, shiftX: -0.12 } as const;
const ASIDE = { x: 0.26, portraitY: 0.35 } as const;
/** Per second, as the lobby fades out and comes back. */
const SHIFT_RATE = 2.4;

/** Half of a long car with some air around it, and how far the lens opens for it. */
const WHOLE_CAR = { lengthM: 2.5, widthM: 1, mostFov: 94 } as const;

const DODGE_AHEAD_S = 0.3;

const set = new FilmSet();

export function updateCineCamera(game: Game, dt: number): void {
  const { cine, player } = game;
  const heli = game.heli?.menuView() ?? null;
  const cut = cutShots(game, heli, dt);

  set.car.x = player.x;
  set.speed = player.speed;
  set.portrait = isPortrait(game);
  set.dt = dt;
  if (heli) set.heli.copy(heli.pos);
  SHOTS[cine.kind].pose(cine, set);
  holdByHand(cine, dt);
  cineAvoidCars(game, cine.tPos, cine.kind === 'flyby' ? 0 : player.speed, DODGE_AHEAD_S);
  cineClear(game, cine.tPos);

  if (cut || cine.shotAge < FOLLOW.newShotSteps * dt) jump(cine);
  else follow(cine, dt);
  // The way from one clear place to the next may lead through a car.
  cineAvoidCars(game, cine.pos, 0, 0);
  handToRig(game, dt);
}

function jump(cine: CineState): void {
  cine.pos.copy(cine.tPos);
  cine.look.copy(cine.tLook);
  cine.fov = cine.tFov;
  cine.posV.set(0, 0, 0);
  cine.lookV.set(0, 0, 0);
  cine.fovV.v = 0;
}

function follow(cine: CineState, dt: number): void {
  const { kind, pos, tPos } = cine;
  smoothDampVec(pos, tPos, cine.posV, FOLLOW.pos, dt);
  // A camera that stands on the ground must not lag behind it.
  if (kind === 'flyby') pos.set(pos.x, tPos.y, tPos.z);
  smoothDampVec(cine.look, cine.tLook, cine.lookV, kind === 'heliTrack' ? FOLLOW.lookTracking : FOLLOW.look, dt);
  cine.fov = smoothDamp(cine.fov, cine.tFov, cine.fovV, FOLLOW.fov, dt);
}

/** An upright picture is narrower than a car is long: the lens opens until neither end is cut. */
function portraitFov({ kind, pos, fov }: CineState, aspect: number): number {
  const usual = fov * PORTRAIT.fov;
  if (!SHOTS[kind].ofCar) return usual;
  const { lengthM, widthM, mostFov } = WHOLE_CAR;
  const awayM = Math.max(1, Math.hypot(pos.x - set.car.x, pos.z));
  const aside = Math.abs(pos.x - set.car.x) / awayM;
  const along = Math.abs(pos.z) / awayM;
  const acrossM = lengthM * aside + widthM * along;
  const cornerM = Math.max(1, awayM - Math.abs(lengthM * along - widthM * aside));
  const whole = 2 * Math.atan(acrossM / cornerM / aspect) * MathUtils.RAD2DEG;
  return Math.max(usual, Math.min(whole, mostFov));
}

function handToRig({ cine, rig, menuIdle }: Game, dt: number): void {
  const { out } = cine;
  const lobbyShown = menuIdle.idle ? 0 : 1;
  cine.uiK = a11yState.reduceMotion ? lobbyShown : damp(cine.uiK, lobbyShown, SHIFT_RATE, dt);
  const raised = SHOTS[cine.kind].showsHeli ? PORTRAIT.heliShiftY : PORTRAIT.shiftY;
  const wide = rig.camera.aspect > WIDE.fromAspect && cine.viewWidth > WIDE.fromWidthPx;
  out.pos.copy(cine.pos);
  out.look.copy(cine.look);
  out.fov = set.portrait ? portraitFov(cine, rig.camera.aspect) : cine.fov;
  out.shiftY = set.portrait ? cine.uiK * raised : 0;
  out.shiftX = wide ? cine.uiK * WIDE.shiftX : 0;
  if (cine.aside && set.portrait) out.shiftY = ASIDE.portraitY;
  else if (cine.aside) out.shiftX = ASIDE.x;
  cine.raw = true;
  rig.override = out;
}
