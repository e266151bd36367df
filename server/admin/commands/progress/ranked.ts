// The ranked duel: whether it is open, who is kept out of it, and what is known of lost connections.
import { latestDrops } from '../../../group/ranked/duel/dropReports';
import { pledgeView, setRankedMode } from '../../../group/ranked/rankedMode';
import { rankedPlayerOf, saveRankedPlayer, setPoints } from '../../../group/ranked/rankedPlayers';
import { brasiliaTime } from '../../../time/calendar';
import { type AdminCommand, countArgument, namedAccount, oneOfArgument } from '../../adminCommand';

const ACTS = ['on', 'off', 'preview', 'ban', 'unban', 'drops'] as const;
const DROPS_SHOWN = 20;

export const ranked: AdminCommand = {
  usage: 'on | off | preview <pledges that open it> | ban <player> | unban <player> | drops',
  about: 'Opens or shuts the ranked duel, keeps a player out for the season, or lists lost connections.',
  isOneStep: true,
  run(backEnd, [act, argument]) {
    const choice = oneOfArgument(act, ACTS);
    if (choice === 'drops') {
      return latestDrops(backEnd, DROPS_SHOWN).map(
        ({ at, name, matchId, report }) => `${brasiliaTime(at)} ${name} ${matchId} ${JSON.stringify(report)}`,
      );
    }
    if (choice === 'ban' || choice === 'unban') {
      const account = namedAccount(backEnd, argument);
      saveRankedPlayer(backEnd, { ...rankedPlayerOf(backEnd, account.id), ban: choice === 'ban' });
      return [`${account.name}: ${choice === 'ban' ? 'kept out until the season ends' : 'may race again'}.`];
    }
    setRankedMode(backEnd, choice, choice === 'preview' ? Math.max(1, countArgument(argument)) : 0);
    const { mode, n, goal } = pledgeView(backEnd, null);
    return [mode === 'preview' ? `The ranked duel opens with ${goal} pledges; there are ${n}.` : `Ranked: ${mode}.`];
  },
};

export const pr: AdminCommand = {
  usage: '<player> <points>',
  about: "Sets a player's points in the ranked duel.",
  isOneStep: true,
  run(backEnd, [name, points]) {
    const account = namedAccount(backEnd, name);
    const { tier, div, pr: set } = setPoints(backEnd, rankedPlayerOf(backEnd, account.id), countArgument(points));
    return [`${account.name}: ${set} PR, ${[tier, div || ''].join(' ').trim()}.`];
  },
};
