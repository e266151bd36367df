// The volunteers of Support: whom the team invites or lets go, and what it adds to their terms.
import { accountById } from '../../../account/accounts';
import { writeOfSupport } from '../../../social/staff/measureLetters';
import { endMembership, invite, members, supportState } from '../../../social/staff/suporte/members';
import { addTerm, termsVersion } from '../../../social/staff/suporte/terms';
import { type AdminCommand, AdminError, namedAccount, oneOfArgument } from '../../adminCommand';

export const support: AdminCommand = {
  usage: '[<player> invite|end | terms "<what is new in them>"]',
  about: 'Lists the members. New terms must be accepted by all of them.',
  isOneStep: true,
  run(backEnd, [first, second]) {
    if (first === 'terms') {
      if (!second) throw new AdminError('Say what is new in the terms: the members read it.');
      addTerm(backEnd, second);
      for (const { accountId, terms } of members(backEnd)) {
        if (terms !== null) writeOfSupport(backEnd, accountId, 'newTerms');
      }
      return [`The terms are at version ${termsVersion(backEnd)}.`];
    }
    if (first) {
      const { id, name } = namedAccount(backEnd, first);
      if (oneOfArgument(second, ['invite', 'end']) === 'end') {
        return [endMembership(backEnd, id) ? `${name} is no longer of Support.` : `${name} was not of Support.`];
      }
      if (supportState(backEnd, id) !== 'none') throw new AdminError(`${name} has been invited before.`);
      invite(backEnd, id);
      writeOfSupport(backEnd, id, 'invite');
      return [`${name} has the invitation in the mail.`];
    }
    const lines = members(backEnd).map(
      ({ accountId }) => `${accountById(backEnd, accountId).name}: ${supportState(backEnd, accountId)}`,
    );
    return lines.length > 0 ? lines : ['Support has no members.'];
  },
};
