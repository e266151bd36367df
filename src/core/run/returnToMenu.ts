/** The one way back to the menu, from a paused run or from its summary. */

import { applyEngineSound } from '@/garage/look/engineKits';
import { showScreen } from '@/hud/Hud';
import { resumeSound } from '@/sound/SoundCore';
import type { Game } from '../Game';
import { leaveBackdrop } from '../gameover/resultBackdrop';
import { RUN_STATES } from '../gameStates';
import { applyPendingQuality, noteQualityRace } from '../graphics/autoQuality';
import { clearRoad } from './clearRoad';
import { keepQuitRecord } from './localBests';
import { refreshNightSky } from './nightSky';
import { resetRoute } from './routeReset';

export function toMenu(game: Game): void {
  leaveBackdrop(game);
  // Has to come before the state becomes 'menu' below, or the run could no longer be told from it.
  if (RUN_STATES.has(game.state)) noteQualityRace(game);
  keepQuitRecord(game);
  clearRoad(game);
  game.player.power.perfOn = true;
  applyEngineSound(game);
  // Without options the road is a random solo one: takeRoute uses the prebuilt road only if its
  // other flags are all off, and generates one otherwise.
  resetRoute(game);

  game.state = 'menu';
  refreshNightSky(game);
  resumeSound(game.audio);
  showScreen(game.hud, 'menu');
  void applyPendingQuality(game, 'menu');
}
