// The gift that every new account finds in its mailbox. Its gems are for the owner alone: or whoever makes up accounts
// would have them all, by selling to them or by their gifts.
import { WELCOME_GEMS, WELCOME_GIFT } from '@/economy/promisedGifts';
import type { BackEnd } from '../BackEnd';
import { defineReasons, refuse } from '../http/reasons';
import { switchOn } from '../status/switches';
import { gemsSpentOnSelf, spend, type WhyForOthers, walletOf } from '../wallet/ledger';
import { collectedReward, sendLetter } from './letters';

const SOURCE = 'account:welcome';

// The client knows this letter by the start of its title.
const reason = defineReasons({
  'welcome.title': 'Bem-vindo ao Corvena!',
  'welcome.text': 'Sua conta está pronta, e este presente é para a primeira volta na garagem. Boa estrada!',
  'welcome.ownOnly': 'Os diamantes de boas-vindas são só para você, na Loja. Para isto faltam {need}.',
});

export function sendWelcomeLetter(backEnd: BackEnd, accountId: number): void {
  const gems = switchOn(backEnd, 'semDiamanteGratis') ? WELCOME_GEMS.gems : WELCOME_GIFT.gems;
  sendLetter(backEnd, accountId, {
    source: SOURCE,
    title: reason('welcome.title'),
    text: reason('welcome.text'),
    reward: { ...WELCOME_GIFT, gems },
  });
}

/** Those that the account has collected, and not given away while that was still possible. */
function welcomeGemsOf(backEnd: BackEnd, accountId: number): number {
  const { gems = 0 } = collectedReward(backEnd, accountId, SOURCE) ?? {};
  return gems - backEnd.store.count`SELECT SUM(gems) FROM welcome_gems_given WHERE account_id = ${accountId}`;
}

/** For what brings another player something. Players spend the welcome gems first when they buy for themselves. */
export function spendOnOthers(backEnd: BackEnd, accountId: number, gems: number, why: WhyForOthers): void {
  spend(backEnd, accountId, 'gems', gems, why);
  const left = walletOf(backEnd, accountId).gems;
  const welcomeGems = welcomeGemsOf(backEnd, accountId);
  if (left >= welcomeGems) return;
  const need = welcomeGems - gemsSpentOnSelf(backEnd, accountId) - left;
  if (need > 0) throw refuse(reason('welcome.ownOnly', { need }), { need, currency: 'gems' });
}
