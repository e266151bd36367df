/** Under which name, and in which car, the player goes online. */
import { guestName } from '@/account/guestName';
import type { Game } from '@/core/Game';
import { shownLook } from '@/garage/look/shownLook';
import { registerTexts, tr } from '@/shell/text/texts';
import type { Entrant } from '../relay/MpClient';

// Puts together what a player goes online with: a name, the look of the car and the account's
// token.
registerTexts({ 'race.pilot': 'Piloto' });

export function onlineName({ account: { user } }: Game): string {
  // An empty guest name also gives way to the stock word, hence || and not ??.
  return user?.name ?? (guestName() || tr('race.pilot'));
}

export function entrantOf(game: Game): Entrant {
  return { name: onlineName(game), look: shownLook(game), token: game.account.token };
}
