// A letter to whoever has something to lose by now, and no address by which the account could be recovered.
import type { BackEnd } from '../../BackEnd';
import { sendLetter } from '../../economy/letters';
import { defineReasons } from '../../http/reasons';
import { mailOn } from '../../mail/sendMail';
import { runTotals } from '../../runs/runLog';
import { recoveryMailOf } from './recoveryMail';

const FROM_RACE = 10;

const reason = defineReasons({
  'recovery.remindTitle': 'Proteja a sua conta',
  'recovery.remindText':
    'Você já tem {n} corridas nesta conta. Vincule um e-mail: se um dia esquecer a senha, é por ele que você volta.',
});

/** After every run. The letter comes once. */
export function remindOfAddress(backEnd: BackEnd, accountId: number): void {
  if (!mailOn(backEnd) || runTotals(backEnd, accountId).races < FROM_RACE) return;
  const { email, pendingEmail } = recoveryMailOf(backEnd, accountId);
  if (email || pendingEmail) return;
  sendLetter(backEnd, accountId, {
    source: 'account:link-email',
    title: reason('recovery.remindTitle'),
    text: reason('recovery.remindText', { n: FROM_RACE }),
    action: 'link-email',
  });
}
