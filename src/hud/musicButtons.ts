/** The two buttons that switch the music, in the lobby and in the race. They always show the same. */
import { elById } from '@/base/dom/elements';

export function paintMusicButtons(on: boolean): void {
  for (const id of ['btn-music', 'btn-music-hud']) {
    const button = elById(id);
    button.classList.toggle('is-off', !on);
    button.setAttribute('aria-pressed', String(on));
  }
}
