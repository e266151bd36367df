/**
 * The map as it is looked at: the camera over its focus, dragging and flinging, what moves by itself, and the pictures
 * that are drawn of it. The owner calls `frame` every frame, and `render` only when that says so.
 */
import { Vector3, type WebGLRenderer } from 'three';
import { clamp } from '@/base/maths';
import type { SnapTile } from '@/core/graphics/tiledSnapshot';
import { withFlatWorld } from '@/render/bend/worldBend';
import type { CarreiraMap3d, CarreiraMapNode } from './CarreiraMap3d';
import { buildVeil, placeVeil } from './fogVeil';
import { setDone } from './land/roadRibbon';
import { atmAt, easeAtmosphere } from './mapAtmosphere';
import { carIndex, placeCar } from './mapCar';
import { paintMarkers } from './mapMarkers';
import { at } from './roadCurve';

/**
 * Height and distance behind the focus, and how far ahead of it the camera looks. Beyond `seesM` the land is out of the
 * picture, or deep in the fog.
 */
const VIEWS = {
  portrait: { fov: 62, height: 40, behind: 36, ahead: 16, seesM: 225 },
  landscape: { fov: 46, height: 36, behind: 30, ahead: 12, seesM: 130 },
} as const;
/** The camera follows the road's bends only in part. */
const FOLLOW = { camera: 0.85, aim: 0.9 } as const;

const FLING = { decayPerS: 3.2, least: 0.01 } as const;
const EASE = { perS: 6, closeEnough: 0.001 } as const;
const DRIVE_S = 1.8;
/** A drag over the height of a view moves so many fases; lower views count as this high. */
const DRAG = { fases: 3.2, leastHeight: 320 } as const;
const VEIL_FOLLOWS_M = 25;

/** In seconds. A timer that is a hair short must not cost a whole frame. */
const IDLE = { every: 1 / 30, everyBehindSheet: 1 / 12, slack: 0.002 } as const;
const AURORA = { usual: 0.7, swing: 0.25, rate: 0.6 } as const;
const BEAMS = { usual: 0.09, swing: 0.03, rate: 2.4 } as const;
const SEA_DRIFT = { x: 0.004, y: 0.012 } as const;

const BUTTON = { distance: 46, least: 0.8, most: 1.12 } as const;

/** The picture on the menu's card, from high above and from the right. */
const SHOT = {
  fov: 34,
  from: [46, 98, 4],
  before: 0.5,
  fog: 0.45,
  veil: 0.4,
  car: 2.2,
  margin: 0.05,
  /** The picture shows as much of the land behind the focus as ahead of it. */
  sees: { nearer: 60, m: 200, spread: 100 },
} as const;

/** Markers lie in the card's picture at a share of its size. */
const WHOLE: MapViewSize = { width: 1, height: 1 };

const focusPoint = new Vector3();
const aim = new Vector3();
const projected = new Vector3();

/** Moves the map on by `dt` seconds, for a view of `w` × `h`. True when it has to be drawn. */
export function frame(map: CarreiraMap3d, dt: number, w: number, h: number): boolean {
  map.time += dt;
  map.sinceRender += dt;
  const still = map.o.low || map.o.calm;
  moveFocus(map, dt);
  if (map.car) placeCar(map);
  at(map, map.focus, focusPoint);
  if (Math.abs(focusPoint.z - map.veil.placedZ) > VEIL_FOLLOWS_M) placeVeil(map);
  aimCamera(map, w, h);
  atmAt(map, map.focus, map.o.calm);
  if (easeAtmosphere(map, dt)) map.dirty = true;
  map.fog.color.copy(map.atm);
  if (!still) animate(map);
  return map.dirty;
}

function moveFocus(map: CarreiraMap3d, dt: number): void {
  if (Math.abs(map.vel) > FLING.least) {
    map.target = clampFocus(map, map.target + map.vel * dt);
    map.vel *= Math.exp(-FLING.decayPerS * dt);
    map.dirty = true;
  } else map.vel = 0;
  const left = map.target - map.focus;
  if (Math.abs(left) > EASE.closeEnough) {
    map.focus += left * Math.min(1, EASE.perS * dt);
    map.dirty = true;
  }
  const { drive } = map;
  if (!drive) return;
  drive.t = Math.min(1, drive.t + dt / DRIVE_S);
  map.focus = map.target = carIndex(map);
  if (drive.t === 1) {
    map.carAt = drive.to;
    map.drive = null;
  }
  map.dirty = true;
}

function aimCamera(map: CarreiraMap3d, w: number, h: number): void {
  const { camera } = map;
  const aspect = w / Math.max(1, h);
  const { fov, height, behind, ahead, seesM } = aspect < 1 ? VIEWS.portrait : VIEWS.landscape;
  if (Math.abs(aspect - camera.aspect) > 0.001 || fov !== camera.fov) {
    camera.aspect = aspect;
    camera.fov = fov;
    camera.updateProjectionMatrix();
    map.dirty = true;
  }
  const { x, z } = focusPoint;
  map.window.moveTo(x, z, seesM, aspect * Math.tan((fov * Math.PI) / 360));
  camera.position.set(FOLLOW.camera * x, height, z + behind);
  camera.lookAt(aim.set(FOLLOW.aim * x, 0, z - ahead));
  camera.updateMatrixWorld();
}

/** What moves by itself, at no more than 30 pictures a second. */
function animate(map: CarreiraMap3d): void {
  const every = map.behindSheet ? IDLE.everyBehindSheet : IDLE.every;
  if (map.sinceRender < every - IDLE.slack) return;
  const { time, aurora, beams, seaTex } = map;
  if (aurora) aurora.material.opacity = AURORA.usual + AURORA.swing * Math.sin(AURORA.rate * time);
  if (beams) beams.material.opacity = BEAMS.usual + BEAMS.swing * Math.sin(BEAMS.rate * time);
  seaTex?.offset.set((SEA_DRIFT.x * time) % 1, (SEA_DRIFT.y * time) % 1);
  placeVeil(map);
  map.dirty = true;
}

function clampFocus({ maxFocus }: CarreiraMap3d, f: number): number {
  return clamp(f, 0, Math.max(0, maxFocus));
}

/** Goes to a fase; without `smooth` at once. */
export function focusOn(map: CarreiraMap3d, i: number, smooth = true): void {
  map.target = clampFocus(map, i);
  map.vel = 0;
  if (!smooth || map.o.calm) map.focus = map.target;
  map.dirty = true;
}

const fasesPerPx = (viewHeight: number): number => DRAG.fases / Math.max(DRAG.leastHeight, viewHeight);

/** Down is toward later fases. */
export function drag(map: CarreiraMap3d, dy: number, viewHeight: number): void {
  map.focus = map.target = clampFocus(map, map.target + dy * fasesPerPx(viewHeight));
  map.dirty = true;
}

/** Lets go of the map at a speed in pixels per second. */
export function fling(map: CarreiraMap3d, speed: number, viewHeight: number): void {
  if (!map.o.calm) map.vel = speed * fasesPerPx(viewHeight);
}

/** Takes what has changed since the map was built: the fases' states and the current one. */
export function update(map: CarreiraMap3d, nodes: readonly CarreiraMapNode[], atual: number, animated: boolean): void {
  for (let i = 0; i < Math.min(nodes.length, map.nodes.length); i++) map.nodes[i] = nodes[i];
  paintMarkers(map);
  setDone(map, atual);
  buildVeil(map);
  const from = carIndex(map);
  if (animated && !map.o.calm && atual > from) map.drive = { from, to: atual, t: 0 };
  else {
    map.drive = null;
    map.carAt = atual;
  }
  map.dirty = true;
}

/** Draws the map to the canvas. The race's curves would bend it. */
export function render(map: CarreiraMap3d, renderer: WebGLRenderer): void {
  const { autoClear } = renderer;
  const target = renderer.getRenderTarget();
  renderer.autoClear = true;
  renderer.setRenderTarget(null);
  try {
    withFlatWorld(() => renderer.render(map.scene, map.camera));
  } finally {
    renderer.autoClear = autoClear;
    renderer.setRenderTarget(target);
  }
  map.dirty = false;
  map.sinceRender = 0;
}

/** Which fases the card's picture shows: it is taken around the current one. */
export interface ShotFases {
  readonly current: number;
  readonly first: number;
  readonly last: number;
}

/** Where a fase's marker lies in the picture, as fractions of it. */
export interface ShotMarker {
  /** The index of the fase. */
  readonly i: number;
  readonly x: number;
  readonly y: number;
}

/** Draws one tile of the card's picture, and tells where the fases lie in the whole of it. */
export function shot(
  map: CarreiraMap3d,
  renderer: WebGLRenderer,
  tile: SnapTile,
  { current, first, last }: ShotFases,
): ShotMarker[] {
  const { camera, fog, veil, carGroup } = map;
  const { fullWidth, fullHeight } = tile;
  settle(map, current, fullWidth, fullHeight);
  frameShot(map, fullWidth / fullHeight);
  const saved = { fog: fog.density, veil: veil.material?.opacity ?? 0, car: carGroup.scale.x };
  fog.density *= SHOT.fog;
  if (veil.material) veil.material.opacity *= SHOT.veil;
  carGroup.scale.multiplyScalar(SHOT.car);
  camera.setViewOffset(fullWidth, fullHeight, tile.x, tile.y, tile.width, tile.height);
  try {
    render(map, renderer);
  } finally {
    fog.density = saved.fog;
    if (veil.material) veil.material.opacity = saved.veil;
    carGroup.scale.setScalar(saved.car);
    camera.clearViewOffset();
  }
  return markersIn(map, first, last);
}

/** Brings everything to rest around the fase. */
function settle(map: CarreiraMap3d, index: number, w: number, h: number): void {
  if (map.drive) map.carAt = map.drive.to;
  map.drive = null;
  map.vel = 0;
  map.focus = map.target = clampFocus(map, index - SHOT.before);
  frame(map, 0, w, h);
  atmAt(map, map.focus, true);
  map.fog.color.copy(map.atm);
  placeCar(map);
}

function frameShot({ camera, window }: CarreiraMap3d, aspect: number): void {
  const { x, z } = focusPoint;
  const { from, sees } = SHOT;
  const [right, up, behind] = from;
  window.moveTo(x, z + sees.nearer, sees.m, sees.spread);
  camera.fov = SHOT.fov;
  camera.aspect = aspect;
  camera.position.set(x + right, up, z + behind);
  camera.lookAt(focusPoint);
  camera.updateProjectionMatrix();
  camera.updateMatrixWorld();
}

function markersIn(map: CarreiraMap3d, first: number, last: number): ShotMarker[] {
  const markers: ShotMarker[] = [];
  const isInside = (share: number) => share >= -SHOT.margin && share <= 1 + SHOT.margin;
  for (let i = Math.max(0, first); i <= Math.min(map.stages.length - 1, last); i++) {
    if (!project(map, map.stages[i].p, WHOLE, projected)) continue;
    const { x, y } = projected;
    if (isInside(x) && isInside(y)) markers.push({ i, x, y });
  }
  return markers;
}

/** The size of what the map is seen in, in the unit that its points are wanted in. */
export interface MapViewSize {
  readonly width: number;
  readonly height: number;
}

/** Where a point lies in the view, with its depth in `z`. False when the camera can't see that far or near. */
export function project({ camera }: CarreiraMap3d, point: Vector3, view: MapViewSize, out: Vector3): boolean {
  out.copy(point).project(camera);
  if (!(Math.abs(out.z) <= 1)) return false;
  out.x = (out.x * 0.5 + 0.5) * view.width;
  out.y = (0.5 - out.y * 0.5) * view.height;
  return true;
}

/** The size of a button that lies over this point. */
export function scaleAt({ camera }: CarreiraMap3d, point: Vector3): number {
  return clamp(BUTTON.distance / camera.position.distanceTo(point), BUTTON.least, BUTTON.most);
}
