/** Stopping a run and going on with it. */
import { skipExit } from '@/coach/film/TutorialFilm';
import type { Game } from '@/core/Game';
import { stashRecord } from '@/core/run/localBests';
import { changeState } from '@/core/stateChange';
import { paintVoice } from '@/group/voice/GameVoice';
import { restDist } from '@/hud/distance/counterSlot';
import { showScreen } from '@/hud/Hud';
import { showToast } from '@/hud/race/Notices';
import { showAutoContinueToggle } from '@/online/crashSheet/crashSheetOptions';
import { rearmInput, suspendInput } from '@/player/input/InputHub';
import { adaptQuiet } from '@/render/quality/governor/adaptation';
import { switchOn } from '@/shell/launch/launchSwitches';
import { registerTexts, trHtml } from '@/shell/text/texts';
import { suspendSound } from '@/sound/soundCore';

registerTexts({
  'race.noPause': '<strong>Partida online</strong> · não dá para pausar: os outros continuam correndo',
});

const QUIET_AFTER_PAUSE_MS = 2000;

export function pause(game: Game): void {
  if (game.state !== 'running' && game.state !== 'countdown') return;
  if (game.film.phase === 'exit') {
    skipExit(game.film);
    return;
  }
  // A player who cannot see the road is paused all the same.
  if (game.online.timed && !document.hidden) {
    showToast(game.hud, trHtml('race.noPause'));
    return;
  }
  showAutoContinueToggle(game.online.mode === 'free' && switchOn('telaBateu'));
  game.run.pausedFrom = game.state;
  changeState(game, 'paused');
  suspendInput(game.input);
  // A hidden page never hears the key go up, and the headlights would go on flashing.
  game.hud.lightGesture.cancel();
  restDist(game.hud);
  suspendSound(game.audio);
  if (game.online.match || game.screens.pauseRoom.ready) game.screens.pauseRoom.ui.paint();
  paintVoice(game);
  showScreen(game.hud, 'pause');
}

export function resume(game: Game): void {
  const isReporting = game.screens.roadmap.inst?.isReporting === true;
  if (game.state !== 'paused' || isReporting || game.screens.guides.ui.close()) return;
  changeState(game, game.run.pausedFrom);
  suspendInput(game.input);
  rearmInput(game.input);
  adaptQuiet(game.renderer, QUIET_AFTER_PAUSE_MS);
}

/** The player cannot see the road any more, and the page may not come back: keep the record and stop the car. */
export function onGpuLost(game: Game): void {
  // A race with others goes on all the same.
  if (game.online.timed) return;
  stashRecord(game);
  pause(game);
}
