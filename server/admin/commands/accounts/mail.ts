// A letter from the staff, with whatever it brings.
import { sendLetter } from '../../../economy/letters';
import { asWritten } from '../../../http/reasons';
import type { Reward } from '../../../wallet/rewards';
import { type AdminCommand, AdminError, namedAccount } from '../../adminCommand';
import { rewardOf } from './give';

const SOURCE_DIGITS = 12;

function rewardsOf(words: readonly string[]): Reward | undefined {
  if (words.length === 0) return undefined;
  return Object.assign({}, ...words.map((word) => rewardOf(...(word.split('=') as [string, string?]))));
}

export const mail: AdminCommand = {
  usage: '<player> "<title>" "<text>" [gold=500] [gems=20] [spins=2] [vip=3] [item=<kind:id>] [tag=<id>]',
  about: 'Sends a letter, with a reward to collect.',
  run(backEnd, [name, title, text, ...rewards]) {
    const account = namedAccount(backEnd, name);
    if (!title || !text) throw new AdminError('A letter needs a title and a text.');
    sendLetter(backEnd, account.id, {
      source: `staff:${backEnd.random.hex(SOURCE_DIGITS)}`,
      title: asWritten(title),
      text: asWritten(text),
      reward: rewardsOf(rewards),
    });
    return [`Sent to ${account.name}: ${title}`];
  },
};
