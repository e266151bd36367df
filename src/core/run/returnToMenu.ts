/** The one way back to the menu, from a paused run or from its summary. */
import { applyEngineSound } from '@/garage/look/engineKits';
import { showScreen } from '@/hud/Hud';
import { resume as resumeSound } from '@/sound/SoundCore';
import type { Game } from '../Game';
import { clearRoad } from './clearRoad';
import { keepQuitRecord } from './localBests';
import { resetRoute } from './routeReset';

export function toMenu(game: Game): void {
  keepQuitRecord(game);
  clearRoad(game);
  game.player.power.perfOn = true;
  applyEngineSound(game);
  resetRoute(game);

  game.state = 'menu';
  resumeSound(game.audio);
  showScreen(game.hud, 'menu');
}
