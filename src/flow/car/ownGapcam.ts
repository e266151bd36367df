/** The pole camera on the player's own car: put on as the look says, swung by the drive, and looked through in a race. */
import { gapcamThemeOwned, hasGapcam } from '@/cars/look/accessoryCodes';
import type { GapcamView } from '@/cockpit/gapcam/GapcamView';
import { canFisheye, gapcam, gapcamShaders, neededGapcam } from '@/cockpit/gapcam/gapcamLoader';
import type { GapcamInst } from '@/cockpit/gapcam/gapcamModel';
import type { Game } from '@/core/Game';
import type { GameState } from '@/core/gameStates';
import { lateSamples } from '@/core/start/warmParts';
import { prepareObject } from '@/render/warmup/shaderWarmup';
import { isCalm } from '@/shell/a11y/a11yState';

/** A pause changes nothing: the picture stays as it was. */
const FILMED_STATES: ReadonlySet<GameState> = new Set(['countdown', 'running', 'finished']);

export function bindGapcam({ renderer }: Game): void {
  gapcamShaders.prepare = (samples) => prepareObject(renderer, samples);
  gapcam.whenLoaded(() => gapcam.module && lateSamples.push(gapcam.module.gapcamWarmMeshes));
}

/** Before the camera moves, so that it sees this step's view. */
export function gapFrame(game: Game, dt: number): void {
  const { accessories, film, online, player, rig, state } = game;
  const { gapUi } = accessories;
  const filmed = FILMED_STATES.has(state);
  gapUi.frame(filmed && !online.carless);
  const pole = wearGapcam(game);
  if (pole && gapcam.module) {
    gapcam.module.swingGapcam(pole, dt, player.speed, player.steer, isCalm());
    gapcam.module.puffGapcam(pole, dt, false);
  }
  if (state === 'paused') return;
  const view = pole && filmed && gapUi.available && !film.active ? viewOf(game) : null;
  rig.gap = gapUi.camOn ? view : null;
  rig.gapBack = view;
}

/** Again whenever the car has changed into another build. In the menu a pole shows even unowned, to be tried on. */
export function wearGapcam({ accessories, account, player, state }: Game): GapcamInst | null {
  const { model, slot } = player;
  if (!model || !slot.shown) return null;
  const { look, key } = slot.shown;
  const { gapModel, gapLookKey } = accessories;
  accessories.gapModel = model;
  accessories.gapLookKey = key;
  const poles = look.gc ? neededGapcam() : gapcam.module;
  if (!poles) return null;
  if (look.gc && gapModel && model !== gapModel && key === gapLookKey) poles.shareGapcamMap(gapModel, model);

  const inMenu = state === 'menu';
  const code = look.gc && (inMenu || hasGapcam(account.owned)) ? look.gc : null;
  const theme = look.gt && (inMenu || gapcamThemeOwned(look.gt, account.owned)) ? look.gt : null;
  return poles.fitGapcam(model, code, theme);
}

function viewOf(game: Game): GapcamView | null {
  const { accessories, lookBack, player } = game;
  if (!accessories.gapView && gapcam.module) {
    const { collectGapTargets, gapcamOf, GapcamView } = gapcam.module;
    accessories.gapView = new GapcamView({
      instance: () => gapcamOf(player.model),
      fisheye: () => canFisheye(game),
      targets: (add) => collectGapTargets(add, game),
      chaser: () => (lookBack.backPick.has ? lookBack.backPick : null),
    });
  }
  return accessories.gapView;
}
