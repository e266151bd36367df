// XP for the season pass that is open, as runs and missions bring it.
import { addPassXp } from '../../../progress/passXp';
import { type AdminCommand, countArgument, namedAccount } from '../../adminCommand';

export const passXp: AdminCommand = {
  usage: '<player> <amount>',
  about: 'Gives XP for the season pass that is open. A level takes 400, and Premium adds its bonus.',
  isOneStep: true,
  run(backEnd, [name, amount]) {
    const account = namedAccount(backEnd, name);
    const xp = countArgument(amount);
    addPassXp(backEnd, account.id, xp);
    return [`Gave ${account.name}: ${xp} pass XP.`];
  },
};
