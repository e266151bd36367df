// Shows a player the live-stream mode, and unlocks it for whom the count of followers does not.
import { keysOf } from '@/base/fields';
import { setByStaff, standingOf } from '../../../site/stream/streamers';
import { endSession } from '../../../site/stream/streamSessions';
import { type AdminCommand, namedAccount, oneOfArgument } from '../../adminCommand';

const RIGHTS = {
  card: { card: true, byTeam: false },
  unlock: { card: true, byTeam: true },
  none: { card: false, byTeam: false },
} as const;

export const streamer: AdminCommand = {
  usage: '<player> [card | unlock | none]',
  about: 'Corvena Live: "card" shows the mode, which enough followers unlock; "unlock" does that by hand.',
  isOneStep: true,
  run(backEnd, [name, argument]) {
    const account = namedAccount(backEnd, name);
    if (argument !== undefined) {
      const choice = oneOfArgument(argument, keysOf(RIGHTS));
      setByStaff(backEnd, account.id, RIGHTS[choice]);
      // A running server notices, and ends the sockets.
      if (!standingOf(backEnd, account.id).unlocked) endSession(backEnd, account.id);
    }
    const { card, unlocked, followers } = standingOf(backEnd, account.id);
    const state = card ? `sees the mode, ${unlocked ? `unlocked by ${unlocked}` : 'locked'}` : 'does not see the mode';
    return [`${account.name} ${state}${followers === null ? '' : ` (${followers} followers)`}.`];
  },
};
