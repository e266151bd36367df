// Calls the ghost car, which otherwise comes when it likes.
import { callGhost } from '../../group/ghostDuel/ghostCalls';
import { type AdminCommand, namedAccount } from '../adminCommand';

export const ghost: AdminCommand = {
  usage: '<player>',
  about: 'The ghost car challenges the player at once, if they drive in free roam within the next minute.',
  run(backEnd, [name]) {
    const account = namedAccount(backEnd, name);
    callGhost(backEnd, account.id);
    return [`The ghost car is on its way to ${account.name}.`];
  },
};
