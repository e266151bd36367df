/** As whom the player goes to the party service: the name, the session, and the car that the others see. */
import type { Game } from '@/core/Game';
import { shownLook, signInPending } from '@/garage/look/shownLook';
import { onlineName } from '@/online/queue/entrant';
import { lookToSend } from '@/online/relay/hello';
import { registerTexts, tr } from '@/shell/text/texts';
import { tellOfParty } from '../partySigns';
import { createParty, identifyTo, resumeParty } from './partyLink';

registerTexts({ 'soc.party.loginCreate': 'entre na sua conta para criar um grupo' });

/** Before a party is looked for, so that the service knows who asks. */
export function identifyParty(game: Game): void {
  if (signInPending(game)) return;
  identifyTo(game.party, { token: game.account.token, name: onlineName(game), look: partyLook(game) });
}

export const partyLook = (game: Game) => lookToSend(shownLook(game));

/** Makes a party for whoever has none. Answers whether there is one already; a guest has to sign in first. */
export function ensureParty(game: Game): boolean {
  const { party, account, commands } = game;
  if (party.inParty) return true;
  if (!account.user) {
    tellOfParty(game, tr('soc.party.loginCreate'));
    void commands.openAccount();
    return false;
  }
  identifyParty(game);
  if (!party.wantOpen && !resumeParty(party)) createParty(party);
  return false;
}
