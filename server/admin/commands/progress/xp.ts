// XP from staff. The levels that it reaches bring their gifts, as after a run.
import { levelOf } from '../../../progress/levels/accountLevels';
import { addXp } from '../../../progress/levels/earnXp';
import { type AdminCommand, countArgument, namedAccount } from '../../adminCommand';

export const xp: AdminCommand = {
  usage: '<player> <amount>',
  about: "Gives XP, whatever the day's limit says.",
  run(backEnd, [name, amount]) {
    const account = namedAccount(backEnd, name);
    addXp(backEnd, account.id, countArgument(amount));
    return [`${account.name} is at level ${levelOf(backEnd, account.id)}.`];
  },
};
