/** What the game does when the page changes size, goes to the background or is closed. */
import { resume as resumeSound, suspend as suspendSound } from '@/sound/SoundCore';
import type { Game } from '../Game';
import { resize } from '../graphics/applyGraphics';
import { stashRecord } from '../run/localBests';
import { pause } from '../run/pause';

export function installPageHandlers(game: Game): void {
  new ResizeObserver(() => resize(game)).observe(game.app);
  resize(game);
  addEventListener('pagehide', () => stashRecord(game));
  document.addEventListener('visibilitychange', () => (document.hidden ? onHidden : onVisible)(game));
}

function onHidden(game: Game): void {
  stashRecord(game);
  pause(game);
  suspendSound(game.audio);
}

/** A paused run stays paused, and silent, until the player resumes it. */
function onVisible(game: Game): void {
  if (game.state !== 'paused') resumeSound(game.audio);
}
