// Who belongs to the staff, and who is a partner creator.
import { isOneOf } from '@/base/fields';
import { STAFF_ROLES, updateAccount } from '../../account/accounts';
import { giveStanding, STANDINGS } from '../../creator/standing';
import { type AdminCommand, namedAccount, oneOfArgument } from '../adminCommand';

const CHOICES = [...STAFF_ROLES, 'none', ...STANDINGS] as const;

export const role: AdminCommand = {
  usage: `<player> ${CHOICES.join('|')} [<a partner's gifts, such as paint:matte trail:heat>]`,
  about: 'Gives a role, or takes it away.',
  run(backEnd, [name, argument, ...gifts]) {
    const account = namedAccount(backEnd, name);
    const choice = oneOfArgument(argument, CHOICES);
    if (isOneOf(choice, STANDINGS)) {
      return [`${account.name}, with the code ${giveStanding(backEnd, account, choice, gifts)}: ${choice}.`];
    }
    updateAccount(backEnd, account.id, { role: choice === 'none' ? null : choice });
    return [`The role of ${account.name}: ${choice}.`];
  },
};
