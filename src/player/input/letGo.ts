/**
 * When held input has to be let go of, since a key may come up unheard: the window has lost the focus, the page is
 * hidden, or Cmd was down. Until Cmd is let go itself, a Mac tells of no other key's release.
 */
import { COMMAND_KEYS } from './keys/keyActions';

/** The listeners live as long as the page. */
export function onLetGo(letGo: () => void): void {
  addEventListener('blur', letGo);
  addEventListener('keyup', ({ code }) => {
    if (COMMAND_KEYS.includes(code)) letGo();
  });
  document.addEventListener('visibilitychange', () => {
    if (document.hidden) letGo();
  });
}
