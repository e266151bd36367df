// The staff's own notifications: a notice to one player, or the day's news to all.
import { brasiliaDay } from '@/base/brasilia';
import type { BackEnd } from '../../../BackEnd';
import { brasiliaHour } from '../../../push/occasions';
import { subscribers } from '../../../push/pushStore';
import { pushKey, sendPush } from '../../../push/sendPush';
import { storedValue, storeValue } from '../../../store/storedValues';
import { type AdminCommand, AdminError, namedAccount } from '../../adminCommand';

const TITLE = 'Corvena';
const NEWS = { everybody: '--all', lastDay: 'push.newsDay', fromHour: 8 } as const;

/** Players are promised one a day at most, and none in the small hours. */
function sendNews(backEnd: BackEnd, text: string): number {
  const now = backEnd.clock.now();
  if (brasiliaHour(now) < NEWS.fromHour) throw new AdminError(`No news before ${NEWS.fromHour}:00 in Brasília.`);
  if (storedValue(backEnd.store, NEWS.lastDay) === brasiliaDay(now)) throw new AdminError("Today's news is out.");
  storeValue(backEnd.store, NEWS.lastDay, brasiliaDay(now));
  return subscribers(backEnd).reduce(
    (sum, id) => sum + sendPush(backEnd, id, { topic: 'news', title: TITLE, text }),
    0,
  );
}

export const push: AdminCommand = {
  usage: `<player>|${NEWS.everybody} <text>`,
  about: 'Sends a notification: a notice of the staff to one player, or the news of the day to all.',
  run(backEnd, [name, ...words]) {
    const text = words.join(' ');
    if (!text) throw new AdminError('There is nothing to say.');
    if (!pushKey(backEnd)) throw new AdminError('Neither the push keys nor STAND_INS=1 are set.');
    const told =
      name === NEWS.everybody
        ? sendNews(backEnd, text)
        : sendPush(backEnd, namedAccount(backEnd, name).id, { topic: 'staff', title: TITLE, text });
    return [`Sent to ${told} browser(s).`];
  },
};
