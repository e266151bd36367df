// An invitation pays both friends, once the newcomer has really played.
import { INVITATION_REWARD } from '@/account/invitationReward';
import { accountById } from '../account/accounts';
import type { BackEnd } from '../BackEnd';
import { payFriendMilestones } from '../creator/milestones';
import { sendLetter } from '../economy/letters';
import { defineReasons } from '../http/reasons';
import { invitedWithRaces, type Run, runTotals } from './runLog';

const RACES_TO_COUNT = 3;

const reason = defineReasons({
  'invite.title': 'Convite aceito!',
  'invite.toNewcomer': 'Você entrou pelo convite de {name} e já fez {races} corridas. Os dois ganham este presente.',
  'invite.toInviter': '{name} entrou pelo seu convite e já fez {races} corridas. Os dois ganham este presente.',
});

export function rewardInvitation(backEnd: BackEnd, { accountId }: Run): void {
  if (runTotals(backEnd, accountId).races !== RACES_TO_COUNT) return;
  const newcomer = accountById(backEnd, accountId);
  if (newcomer.invitedBy === null) return;
  const inviter = accountById(backEnd, newcomer.invitedBy);
  const letter = { source: `invite:${accountId}`, title: reason('invite.title'), reward: INVITATION_REWARD } as const;
  const races = RACES_TO_COUNT;
  sendLetter(backEnd, newcomer.id, { ...letter, text: reason('invite.toNewcomer', { name: inviter.name, races }) });
  sendLetter(backEnd, inviter.id, { ...letter, text: reason('invite.toInviter', { name: newcomer.name, races }) });
  payFriendMilestones(backEnd, inviter.id, invitationFields(backEnd, inviter.id).refCount);
}

export function invitationFields(backEnd: BackEnd, accountId: number) {
  return { refCount: invitedWithRaces(backEnd, accountId, RACES_TO_COUNT) };
}
