/**
 * The siege behind the lobby as the menu knows it: whether it is wanted, fetched and ready. All of the scene itself is
 * downloaded and built on first use, and until it stands the world idles behind the car.
 */
import { nextFrame } from '@/base/frames';
import type { Game } from '@/core/Game';
import { rq } from '@/core/graphics/GraphicsState';
import { untilMenu } from '@/core/start/idleWarmups';
import { prepareObject } from '@/render/warmup/shaderWarmup';
import type { VenueTier } from '@/scenery/venueTier';
import { switchOn } from '@/shell/launch/launchSwitches';
import { stopFilm } from './attractRun';
import type { SiegeStage } from './siege/SiegeStage';

const PREPARE_LIMIT_MS = 4000;

/** The film of a pursuit, or the siege. */
export type LobbyPick = 'chase' | 'cerco';

export class SiegeBackdrop {
  lobbyPick: LobbyPick = 'chase';
  /** The squad's lobby is open, which has a scene of its own here. */
  squadOpen = false;
  /** Whether the server allowed the siege when that was chosen. */
  pickedWith = false;
  cerco: SiegeStage | null = null;
  cercoLoading = false;
  /** Its shaders are compiled. */
  cercoReady = false;

  /** The squad's scene could not be had. Its lobby does without. */
  squadFailed = false;

  get wantCerco(): boolean {
    return this.squadOpen ? !this.squadFailed : this.lobbyPick === 'cerco' && switchOn('cerco');
  }

  /** The siege is on screen. */
  get cercoOn(): boolean {
    return this.cerco?.on ?? false;
  }
}

export function cercoTier(game: Game): VenueTier {
  if (game.graphics.micro) return 'micro';
  const tier = rq(game);
  return tier === 'medium' ? 'mid' : tier;
}

/** The scene is the right one for this quality, and for what stands before it. */
function fits(game: Game, stage = game.siege.cerco): boolean {
  return stage?.tier === cercoTier(game) && Boolean(stage.scene.squad) === game.siege.squadOpen;
}

/** Nothing stays of a scene that comes too late: the player may have chosen another, or another quality. */
async function loadCerco(game: Game): Promise<void> {
  const { siege, renderer } = game;
  if (siege.cerco && !fits(game)) dropCerco(game);
  if (siege.cerco || siege.cercoLoading) return;
  siege.cercoLoading = true;
  try {
    const { buildStage } = siege.squadOpen
      ? await import('@/group/squad/scene/squadStage')
      : await import('./siege/SiegeStage');
    const betweenFrames = () => untilMenu(game).then(nextFrame);
    const stage = siege.wantCerco ? await buildStage(game, cercoTier(game), betweenFrames) : null;
    siege.cercoLoading = false;
    if (!stage) return;
    if (!siege.wantCerco || !fits(game, stage)) {
      stage.dispose();
      return;
    }
    siege.cerco = stage;
    await untilMenu(game);
    await Promise.all(stage.drawn.map((object) => prepareObject(renderer, object, PREPARE_LIMIT_MS)));
    if (siege.cerco === stage) siege.cercoReady = true;
  } catch (error) {
    console.warn('[cerco]', error);
    siege.cercoLoading = false;
    if (siege.squadOpen) siege.squadFailed = true;
    else siege.lobbyPick = 'chase';
  }
}

export function dropCerco({ siege }: Game): void {
  siege.cerco?.dispose();
  siege.cerco = null;
  siege.cercoReady = false;
}

export function exitCerco({ siege }: Game): void {
  siege.cerco?.exit();
}

/** Every step of the menu. Answers whether the siege is what the player sees. */
export function cercoFrame(game: Game, dt: number): boolean {
  const { siege, rig, player } = game;
  if (!siege.wantCerco || rig.showroom.on || player.slot.building) {
    exitCerco(game);
    return false;
  }
  if (!fits(game)) void loadCerco(game);
  if (!siege.cerco || !siege.cercoReady) return false;
  if (!siege.cerco.on) stopFilm(game);
  siege.cerco.frame(dt);
  return true;
}
