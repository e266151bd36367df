// The gift that every new account finds in its mailbox.
import type { BackEnd } from '../BackEnd';
import { defineReasons } from '../http/reasons';
import { switchOn } from '../status/switches';
import { sendLetter } from './letters';

const WELCOME_GIFT = { gold: 1000, tickets: 2, gems: 20 } as const;
/** While play earns no gems, these are the only free ones. */
const GEMS_WHEN_NONE_ARE_FREE = 40;

// The client knows this letter by the start of its title.
const reason = defineReasons({
  'welcome.title': 'Bem-vindo ao Corvena!',
  'welcome.text': 'Sua conta está pronta, e este presente é para a primeira volta na garagem. Boa estrada!',
});

export function sendWelcomeLetter(backEnd: BackEnd, accountId: number): void {
  const gems = switchOn(backEnd, 'semDiamanteGratis') ? GEMS_WHEN_NONE_ARE_FREE : WELCOME_GIFT.gems;
  sendLetter(backEnd, accountId, {
    source: 'account:welcome',
    title: reason('welcome.title'),
    text: reason('welcome.text'),
    reward: { ...WELCOME_GIFT, gems },
  });
}
