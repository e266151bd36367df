// A creator's prizes for bringing friends.
import type { BackEnd } from '../BackEnd';
import { sendLetter } from '../economy/letters';
import { defineReasons } from '../http/reasons';
import { CREATOR_RULES, creatorOf } from './creators';

const reason = defineReasons({
  'milestone.title': '{n} amigos vieram pelo seu link!',
  'milestone.text': 'Sua galera está crescendo. Este prêmio é do programa de criadores.',
});

/** Sends every prize that is due and was not sent before. `friends` counts those who finished their first runs. */
export function payFriendMilestones(backEnd: BackEnd, inviterId: number, friends: number): void {
  if (creatorOf(backEnd, inviterId)?.off !== false) return;
  for (const { n, gold } of CREATOR_RULES.milestones.filter((milestone) => friends >= milestone.n)) {
    sendLetter(backEnd, inviterId, {
      source: `friends:${n}`,
      title: reason('milestone.title', { n }),
      text: reason('milestone.text'),
      reward: { gold },
    });
  }
}
