// One account at a glance.
import { userRecord } from '../../../account/userRecord';
import { type Letter, lettersOf } from '../../../economy/letters';
import { brasiliaTime } from '../../../time/calendar';
import { ledgerOf } from '../../../wallet/ledger';
import { type AdminCommand, namedAccount } from '../../adminCommand';

const LEDGER_LINES = 20;

function letterLine({ at, title, reward, claimed }: Letter): string {
  const prize = reward ? ` ${JSON.stringify(reward)} ${claimed ? 'collected' : 'waiting'}` : '';
  return `  ${brasiliaTime(at)}  ${title}${prize}`;
}

export const show: AdminCommand = {
  usage: '<player>',
  about: 'The user record, the letters and the last lines of the ledger.',
  run(backEnd, [name]) {
    const { id, createdAt } = namedAccount(backEnd, name);
    const fields = Object.entries(userRecord(backEnd, id)).filter(([, value]) => value !== undefined);
    return [
      `Account ${id}, made ${brasiliaTime(createdAt)}`,
      ...fields.map(([field, value]) => `  ${field}: ${JSON.stringify(value)}`),
      'Letters',
      ...lettersOf(backEnd, id).map(letterLine),
      'Ledger',
      ...ledgerOf(backEnd, id, LEDGER_LINES).map(
        ({ at, change, currency, balance, why }) =>
          `  ${brasiliaTime(at)}  ${change > 0 ? '+' : ''}${change} ${currency} = ${balance}  ${why}`,
      ),
    ];
  },
};
