/**
 * An account made with Google or Apple has no password, and so cannot sign in where those are missing. Once its
 * player has raced, this asks for one in the idle menu.
 */
import { hasPlayed } from '@/cars/owned/starterCar';
import type { Game } from '@/core/Game';
import { isMenuFree } from '@/core/gameQueries';
import { switchOn } from '@/shell/launch/launchSwitches';
import { racesStarted } from '@/site/raceCounter';
import type { PasswordPopup } from './PasswordPopup';

const CHECK_EVERY_MS = 1500;
const AFTER_LOSS_MS = 60_000;

function needsPassword({ account: { user } }: Game): boolean {
  return switchOn('senhaObrig') && user?.hasPassword === false && (hasPlayed(user) || racesStarted() > 0);
}

export function installSenhaObrig(game: Game): { check(): Promise<void>; isOpen(): boolean } {
  let popup: PasswordPopup | null = null;
  /** Who chose "Agora não", and is not asked again while the page lives. */
  let postponedBy = '';
  /** A popup that could not be downloaded is not asked for again with every check. */
  let restsUntil = 0;

  const isOpen = () => popup !== null && !popup.signal.aborted;
  const isWanted = () => needsPassword(game) && game.account.user?.name !== postponedBy;
  const isDue = () =>
    !isOpen() && isWanted() && performance.now() >= restsUntil && isMenuFree(game) && !document.hidden;

  async function check(): Promise<void> {
    if (isOpen()) return popup?.closeIfSettled();
    if (!isDue()) return;
    const loaded = await import('./PasswordPopup').catch(() => null);
    if (!loaded) restsUntil = performance.now() + AFTER_LOSS_MS;
    if (!loaded || !isDue()) return;
    popup = new loaded.PasswordPopup(game.account, (name) => {
      postponedBy = name;
    });
  }

  setInterval(check, CHECK_EVERY_MS);
  return { check, isOpen };
}
