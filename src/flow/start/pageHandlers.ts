/** What the game does when the page changes size, goes to the background, loses its GPU for a while or is closed. */
import { onLostPicture } from '@/base/dom/lostPicture';
import { forgetPicture } from '@/core/frame/coveredScene';
import type { Game } from '@/core/Game';
import { isDriving } from '@/core/gameQueries';
import { resize } from '@/core/graphics/graphicsChanges';
import { stashRecord } from '@/core/run/localBests';
import { catchUpWithRoom } from '@/online/freeRoam/roomClock';
import { rearmInput } from '@/player/input/InputHub';
import { adaptQuiet, adaptRestore } from '@/render/quality/governor/adaptation';
import { resumeSound, suspendSound } from '@/sound/soundCore';
import { finishUnseen } from '../run/finishRace';
import { pause } from '../run/pause';

const QUIET_AFTER_RETURN_MS = 3000;

export function installPageHandlers(game: Game): void {
  const noteResize = (): void => {
    game.loop.resizeDue = true;
  };
  new ResizeObserver(noteResize).observe(game.app);
  resize(game);
  onLostPicture(game.canvas, () => forgetPicture(game.loop));
  addEventListener('pagehide', () => stashRecord(game));
  document.addEventListener('visibilitychange', () => (document.hidden ? onHidden : onVisible)(game));
}

/** An online race goes on without the player: the car rolls with nothing pressed. */
function onHidden(game: Game): void {
  stashRecord(game);
  if (!isRacingOnline(game)) pause(game);
  finishUnseen(game);
  suspendSound(game.audio);
}

/** A paused run stays paused, and silent, until the player resumes it. */
function onVisible(game: Game): void {
  if (game.state !== 'paused') resumeSound(game.audio);
  if (isRacingOnline(game)) rearmInput(game.input);
  catchUpWithRoom(game);
  adaptRestore(game.renderer, 'volta do segundo plano');
  adaptQuiet(game.renderer, QUIET_AFTER_RETURN_MS);
}

function isRacingOnline(game: Game): boolean {
  return game.online.timed && isDriving(game);
}
