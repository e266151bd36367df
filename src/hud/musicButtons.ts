/** The two buttons that switch the music, in the lobby and in the race. They always show the same. */
import { elById } from '@/base/dom/elements';

export const MUSIC_BUTTONS = ['btn-music', 'btn-music-hud'] as const;

export function paintMusicButtons(on: boolean): void {
  for (const id of MUSIC_BUTTONS) {
    const button = elById(id);
    button.classList.toggle('is-off', !on);
    button.setAttribute('aria-pressed', String(on));
  }
}
