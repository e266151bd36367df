// Lets a player try items for a while.
import { lend } from '../../../garage/loans';
import { unpacked } from '../../../shop/catalogue';
import { type AdminCommand, countArgument, namedAccount } from '../../adminCommand';
import { itemArgument } from '../../itemArgument';

export const loan: AdminCommand = {
  usage: '<player> <kind:id>[,<kind:id>…] <seconds>',
  about: 'Lends an item, or several together.',
  run(backEnd, [name, list = '', time]) {
    const account = namedAccount(backEnd, name);
    const items = list.split(',').flatMap((item) => unpacked(itemArgument(item)));
    const seconds = countArgument(time);
    lend(backEnd, account.id, items, seconds * 1000);
    return [`Lent ${account.name}: ${items.join(', ')} for ${seconds} s.`];
  },
};
