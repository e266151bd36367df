/** The link into the party, for friends who are somewhere else. */
import { shareLink } from '@/base/dom/handOver';
import type { Game } from '@/core/Game';
import { refParam } from '@/online/queue/roomEntry';
import { isStoreBuild } from '@/shell/appShell';
import { tr } from '@/shell/text/texts';
import { inviteLink } from '@/shell/update/storeLinks';
import { tellOfParty } from './partySigns';
import './partyTexts';

/**
 * The code goes into the wording itself, so a friend can read it there as well as in the link.
 */
const textOf = ({ party: { code } }: Game): string =>
  tr(isStoreBuild() ? 'soc.party.shareApp' : 'soc.party.shareWeb', { code });
/**
 * The result of refParam is joined straight to the code, so any separator between the two has to
 * come from it.
 */
const urlOf = ({ party, account }: Game): string => inviteLink(`grupo=${party.code}${refParam(account.user?.name)}`);

/**
 * Text and link are encoded as one value, which keeps the link's own "=" and "&" from ending the
 * text parameter.
 */
export function partyWhatsApp(game: Game): string {
  return `https://wa.me/?text=${encodeURIComponent(`${textOf(game)} ${urlOf(game)}`)}`;
}

/**
 * The code is read before the wait, so a refusal names the party that was being shared even if the
 * player has changed parties meanwhile. Any outcome besides the two handled ones passes without a
 * word.
 */
export async function shareParty(game: Game): Promise<void> {
  const { code } = game.party;
  const outcome = await shareLink(textOf(game), urlOf(game));
  if (outcome === 'copied') tellOfParty(game, tr('soc.party.copied'));
  else if (outcome === 'refused') tellOfParty(game, tr('soc.party.codeIs', { code }));
}
