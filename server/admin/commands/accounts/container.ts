// Puts a container into a player's yard, as a run or the season pass would.
import { addContainer } from '../../../economy/containers/containers';
import { TIER_IDS } from '../../../economy/containers/tiers';
import { type AdminCommand, namedAccount, oneOfArgument } from '../../adminCommand';

export const container: AdminCommand = {
  usage: `<player> ${TIER_IDS.join('|')} [pass]`,
  about: 'Gives a container. One of the pass takes no bay.',
  run(backEnd, [name, tier, from]) {
    const account = namedAccount(backEnd, name);
    const r = oneOfArgument(tier, TIER_IDS);
    const source = from && oneOfArgument(from, ['pass']) ? 'Passe' : 'Presente';
    addContainer(backEnd, account.id, r, source);
    return [`Gave ${account.name}: a ${r}.`];
  },
};
