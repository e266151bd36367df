// Calls the ghost car, which otherwise comes when it likes.

import { callTo } from '../../../store/staffCalls';
import { type AdminCommand, namedAccount } from '../../adminCommand';

export const ghost: AdminCommand = {
  usage: '<player>',
  about: 'The ghost car challenges the player at once, if they drive in free roam within the next minute.',
  run(backEnd, [name]) {
    const account = namedAccount(backEnd, name);
    callTo(backEnd, 'ghost', account.id);
    return [`The ghost car is on its way to ${account.name}.`];
  },
};
