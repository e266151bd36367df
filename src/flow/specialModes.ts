/** Features that are downloaded only when the server switches them on. */
import { refresh } from '@/account/client/session';
import type { Game } from '@/core/Game';
import { heliHost } from '@/core/race/police/helicopter';
import { prepareObject } from '@/render/warmup/shaderWarmup';
import { devOverride } from '@/shell/launch/devParams';
import { switchOn } from '@/shell/launch/launchSwitches';

const GHOST_WARM_MS = 4000;

/** Until it has loaded the game runs without a helicopter. After a failed download, the next call tries again. */
export async function initHeli(game: Game): Promise<void> {
  if (game.heli || game.warm.heliLoading || !switchOn('heli')) return;
  game.warm.heliLoading = true;
  try {
    const { HeliDirector } = await import('@/traffic/helicopter/HeliDirector');
    // It builds its model in its first step, and the player's car comes first.
    await game.player.slot.ready;
    game.heli = new HeliDirector(heliHost(game));
  } catch (error) {
    console.warn('[helicóptero]', error);
  }
  game.warm.heliLoading = false;
}

/** For the first free-roam room, whose ghost car may come after two kilometres; or for its demonstration. */
export async function initFantasma(game: Game, isDemo = devOverride('fantasmaDemo') ?? false): Promise<void> {
  const { fantasma, online, mp, scene, renderer, account } = game;
  if (fantasma.isLoading || fantasma.duel || !(isDemo || (switchOn('fantasma') && online.mode === 'free'))) return;
  fantasma.isLoading = true;
  try {
    const { FantasmaDuel, FantasmaDemoDriver, duelOverlay } = await import('@/group/ghostDuel/ghostModules');
    const duel = new FantasmaDuel(isDemo ? null : mp, scene);
    const ui = duelOverlay();
    duel.onChange = (view) => {
      ui.render(duel, view);
      if (view.result?.granted) void refresh(account);
    };
    duel.onGhostReady = (group) => void prepareObject(renderer, group, GHOST_WARM_MS, { framewise: true });
    fantasma.duel = duel;
    if (isDemo) fantasma.demo = new FantasmaDemoDriver(duel);
  } catch (error) {
    console.warn('[fantasma]', error);
  }
  fantasma.isLoading = false;
}
