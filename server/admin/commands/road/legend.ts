// Haunts the road of a player, which otherwise happens seldom.
import { callTo } from '../../../store/staffCalls';
import { type AdminCommand, namedAccount } from '../../adminCommand';

export const zone: AdminCommand = {
  usage: '<player>',
  about: "A glitch zone in the player's free-roam room or, alone, in the next 10 km block (the first is at 30 km).",
  run(backEnd, [name]) {
    const account = namedAccount(backEnd, name);
    callTo(backEnd, 'glitch', account.id);
    return [`A glitch zone waits for ${account.name}.`];
  },
};

export const terror: AdminCommand = {
  usage: '<player>',
  about: "The player's next run that starts between 01:45 and 05:00 meets a terror stretch after 5.5 to 8 km.",
  run(backEnd, [name]) {
    const account = namedAccount(backEnd, name);
    callTo(backEnd, 'terror', account.id);
    return [`The road waits for ${account.name}.`];
  },
};
