/** Which scene stands behind the lobby, how it ends, and how the film's camera gets onto the bent road. */
import { readText, writeText } from '@/base/storage';
import type { Game } from '@/core/Game';
import { exitQnPit } from '@/group/meet/pitBackdrop';
import { bendWithRoad } from '@/render/bend/worldBend';
import { switchOn } from '@/shell/launch/launchSwitches';
import { stopFilm } from './attractRun';
import { cineClear } from './cameraClearance';
import { dropCerco, exitCerco, type LobbyPick } from './SiegeBackdrop';

/** Which scene it was last, for players who want them in turn. */
const LAST_PICK_KEY = 'corvena.lobbyAlt';

/** On every return to the menu, and whenever the setting or the server's switch has changed. */
export function pickLobby(game: Game): void {
  const { siege, settings } = game;
  siege.lobbyPick = choosePick(game);
  siege.pickedWith = switchOn('cerco');
  // Whoever sees them in turn will want it again after the next race.
  const keeps = siege.wantCerco || (settings.lobbyScene === 'alt' && switchOn('cerco'));
  if (!keeps) dropCerco(game);
}

function choosePick({ settings }: Game): LobbyPick {
  const { lobbyScene, quality } = settings;
  if (!switchOn('cerco')) return 'chase';
  if (lobbyScene === 'auto') return quality === 'low' ? 'cerco' : 'chase';
  if (lobbyScene !== 'alt') return lobbyScene;
  const pick = readText(LAST_PICK_KEY) === 'cerco' ? 'chase' : 'cerco';
  writeText(LAST_PICK_KEY, pick);
  return pick;
}

/** Alternating begins with the next return to the menu. */
export function onLobbySetting(game: Game): void {
  if (game.settings.lobbyScene === 'alt') writeText(LAST_PICK_KEY, game.siege.lobbyPick);
  else pickLobby(game);
}

/** The server has switched the siege on or off. A film that is running is not cut short for it. */
export function followLobbySwitch(game: Game): void {
  const { siege, cine, state } = game;
  if (siege.pickedWith !== switchOn('cerco') && (!switchOn('cerco') || (state === 'menu' && !cine.active)))
    pickLobby(game);
}

/** Leaves whatever scene stands behind the lobby. */
export function stopCinematic(game: Game): void {
  exitQnPit(game);
  exitCerco(game);
  stopFilm(game);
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
