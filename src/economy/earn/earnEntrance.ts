/** The ways to the list of how gold and gems are earned: the gold in a wallet, and whatever is marked `data-earn-open`. */
import type { Game } from '@/core/Game';
import { isBetweenRuns } from '@/core/gameStates';
import type { Currency } from '../currency';

const OPENERS = '#menu-wallet .w-gold, #shop-wallet .w-gold, [data-earn-open]';

/** The gold lies inside a button that leads to the gem packs, so this comes first and ends the click. */
export function bindEarnHelp(game: Game): void {
  const onClick = (event: MouseEvent): void => {
    const opener = event.target instanceof Element ? event.target.closest<HTMLElement>(OPENERS) : null;
    if (!opener || !isBetweenRuns(game.state)) return;
    event.preventDefault();
    event.stopPropagation();
    const tab: Currency = opener.dataset.earnOpen === 'gems' ? 'gems' : 'gold';
    void game.screens.earn.ui.open(tab);
  };
  document.addEventListener('click', onClick, { capture: true });
}
