/**
 * The browser's "back" asks the game before it leaves. A second entry of the history lies over the page's own: whoever
 * goes back lands on the one below, still in the same page, and from there is sent on, either way.
 */
import { inAppShell } from '../appShell';
import { isIosDevice } from '../device';

const ON_TOP = 'game';

/** `goBack` answers whether the game used the press. */
export function followBrowserBack(goBack: () => boolean): void {
  // An app's shell asks by itself. An iPhone has only a swipe, and that needs a page to go back to.
  if (inAppShell() || (isIosDevice() && history.length === 1)) return;
  // What is laid without a press of the player's is passed over by browsers.
  for (const type of ['pointerup', 'keydown']) addEventListener(type, layEntry, { capture: true, passive: true });
  addEventListener('popstate', () => {
    if (history.state === ON_TOP) return;
    if (goBack()) history.forward();
    else history.back();
  });
}

function layEntry(): void {
  if (history.state !== ON_TOP) history.pushState(ON_TOP, '');
}
