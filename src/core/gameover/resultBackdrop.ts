/** Fetches the petrol station ahead of the summary, lends it the game's scene, and tells it when to show. */
import { Color } from 'three';
import { luminance } from '@/base/cssColor';
import { CAR_SPECS } from '@/cars/catalogue/carCatalogue';
import { colorEntry } from '@/cars/cosmetics/colorEntry';
import { PAINTS } from '@/cars/cosmetics/paints';
import { paintOf } from '@/cars/look/carLook';
import type { ContainerTier } from '@/economy/containers/containerRecords';
import { snapRig } from '@/player/camera/CameraRig';
import { setLobbyGlare } from '@/player/carLights';
import { prepareObject } from '@/render/warmup/shaderWarmup';
import { setLobbyFrontKey, setLobbyLight } from '@/scenery/sky/skyLights';
import type { ResultHost, ResultPosto } from '@/scenery/stages/ResultPosto';
import { a11yState } from '@/shell/a11y/a11yState';
import type { Game } from '../Game';
import { isNewPlayer } from '../gameQueries';
import type { RunState } from '../run/RunState';

const FETCH_AFTER = { raceS: 10, bootMs: 6000 } as const;
const PREPARE_LIMIT_MS = 4000;
const DARK_PAINT_LUMINANCE = 0.05;
/** Factors on the night's lights and on what the paint reflects. */
const POSING_LIGHT = { usual: { hemi: 2.8, moon: 3, env: 1.9 }, dark: { hemi: 3.4, moon: 3, env: 3.2 } } as const;

export class ResultBackdrop {
  resultPosto: ResultPosto | null = null;
  resultPostoLoading = false;
  /** The run in which the stage's module last failed to load. */
  resultPostoFail: RunState | null = null;
  /** The scene's own environment intensity, while the stage has raised it. */
  resultEnvBase: number | null = null;
  /** What the run has won, until its summary and its replay are left. */
  container: ContainerTier | null = null;

  get on(): boolean {
    return this.resultPosto?.on ?? false;
  }
}

/** Every step, before the camera moves. */
export function resultFrame(game: Game, dt: number): void {
  const { backdrop, state, hud, run, online } = game;
  const eligible = state === 'gameover' && hud.current === 'gameover';
  if (state !== 'gameover' && state !== 'replay') backdrop.container = null;
  if (backdrop.resultPosto) {
    if (backdrop.container) backdrop.resultPosto.showContainer(backdrop.container);
    else backdrop.resultPosto.clearContainer();
    backdrop.resultPosto.frame(dt, tooWeakForBackdrop(game) ? 'never' : eligible ? 'on' : 'off');
    return;
  }
  if (backdrop.resultPostoLoading || backdrop.resultPostoFail === run || tooWeakForBackdrop(game)) return;
  // An online race has other results.
  const mayCome = !online.match && state === 'running' && run.raceTime > FETCH_AFTER.raceS;
  if (eligible || mayCome || resultMenuIdle(game)) void loadStage(game);
}

/** Before anything is reset for a run or the menu: given back later, the scene's old state would undo the reset. */
export function leaveBackdrop({ backdrop }: Game): void {
  backdrop.resultPosto?.frame(0, 'off');
}

export function tooWeakForBackdrop({ renderer, graphics }: Game): boolean {
  return renderer.quality === 'low' || graphics.micro || graphics.weakDev;
}

/** A newcomer has yet to choose the graphics, and may choose those that go without the station. */
function resultMenuIdle(game: Game): boolean {
  const { state, hud, rig, warm, online } = game;
  const inLobby = state === 'menu' && hud.current === 'menu' && !rig.showroom.on && !online.match;
  return inLobby && !isNewPlayer(game) && performance.now() - warm.bootAt > FETCH_AFTER.bootMs;
}

async function loadStage(game: Game): Promise<void> {
  const { backdrop } = game;
  backdrop.resultPostoLoading = true;
  try {
    const { ResultPosto } = await import('@/scenery/stages/ResultPosto');
    backdrop.resultPosto = new ResultPosto(hostOf(game));
    backdrop.resultPosto.preload();
  } catch {
    backdrop.resultPostoFail = game.run;
  } finally {
    backdrop.resultPostoLoading = false;
  }
}

function hostOf(game: Game): ResultHost {
  const { scene, renderer, player, rig } = game;
  return {
    scene,
    prepare: (object) => prepareObject(renderer, object, PREPARE_LIMIT_MS),
    keep: () => [player.root],
    car: () => (player.model && !player.slot.building ? player : null),
    setCam(pose) {
      rig.override = pose;
      // The station is no place on the road that the camera could glide back from.
      if (!pose) snapRig(rig, player);
    },
    getCam: () => rig.override,
    darkCar: () => hasDarkPaint(game),
    light: (on, dark) => (on ? raiseLights(game, dark) : lowerLights(game)),
    canvas: () => game.canvas,
    panel: () => document.querySelector('#gameover .go-layout'),
    calm: () => a11yState.reduceMotion,
    high: () => renderer.quality === 'high',
  };
}

function hasDarkPaint({ look }: Game): boolean {
  const paint = new Color(colorEntry(PAINTS, paintOf(look, CAR_SPECS[look.model]?.fixedPaint)).hex);
  return luminance(paint) < DARK_PAINT_LUMINANCE;
}

function raiseLights({ backdrop, env, scene, player }: Game, dark: boolean): void {
  const factors = dark ? POSING_LIGHT.dark : POSING_LIGHT.usual;
  setLobbyLight(env, factors.hemi, factors.moon);
  setLobbyFrontKey(env, true);
  // The camera looks into the headlights.
  setLobbyGlare(player, true);
  backdrop.resultEnvBase ??= scene.environmentIntensity;
  scene.environmentIntensity = backdrop.resultEnvBase * factors.env;
}

function lowerLights({ backdrop, env, scene, player }: Game): void {
  setLobbyLight(env, 1, 1);
  setLobbyFrontKey(env, false);
  setLobbyGlare(player, false);
  scene.environmentIntensity = backdrop.resultEnvBase ?? scene.environmentIntensity;
  backdrop.resultEnvBase = null;
}
