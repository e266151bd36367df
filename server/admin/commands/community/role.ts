// Who belongs to the staff, who may hold tournaments, who is a partner creator, and who has the golden ticket of an
// invited influencer.
import { isOneOf } from '@/base/fields';
import { ROLES, updateAccount } from '../../../account/accounts';
import { giveStanding, STANDINGS } from '../../../creator/standing';
import { type AdminCommand, namedAccount, oneOfArgument } from '../../adminCommand';

const GOLDEN = ['golden', 'no-golden'] as const;
const CHOICES = [...ROLES, 'none', ...STANDINGS, ...GOLDEN] as const;

export const role: AdminCommand = {
  usage: `<player> ${CHOICES.join('|')} [<a partner's gifts, such as paint:matte trail:heat>]`,
  about: 'Gives a role, or takes it away.',
  run(backEnd, [name, argument, ...gifts]) {
    const account = namedAccount(backEnd, name);
    const choice = oneOfArgument(argument, CHOICES);
    if (isOneOf(choice, STANDINGS)) {
      return [`${account.name}, with the code ${giveStanding(backEnd, account, choice, gifts)}: ${choice}.`];
    }
    if (isOneOf(choice, GOLDEN)) {
      updateAccount(backEnd, account.id, { goldenSince: choice === 'golden' ? backEnd.clock.now() : null });
      return [`The golden ticket of ${account.name}: ${choice === 'golden' ? 'handed out' : 'taken back'}.`];
    }
    updateAccount(backEnd, account.id, { role: choice === 'none' ? null : choice });
    return [`The role of ${account.name}: ${choice}.`];
  },
};
