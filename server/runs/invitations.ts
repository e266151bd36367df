// An invitation pays both friends, once the newcomer has really played and is not the inviter again.
import { INVITATION_GOAL, INVITATION_REWARD } from '@/account/invitationReward';
import { type Account, accountById, hasBrought, paidInvitations, updateAccount } from '../account/accounts';
import { wasSignedIn } from '../account/sessions';
import type { BackEnd } from '../BackEnd';
import { payFriendMilestones } from '../creator/milestones';
import { sendLetter } from '../economy/letters';
import { defineReasons } from '../http/reasons';
import { DAY_MS } from '../time/calendar';
import { type Run, racesDriven } from './runLog';

/** Of one inviter, from one address. Further ones are paid on the next days. */
const PAID_FROM_ADDRESS = { max: 5, perMs: DAY_MS, ofAddress: true } as const;

const reason = defineReasons({
  'invite.title': 'Convite aceito!',
  'invite.toNewcomer': 'Você entrou pelo convite de {name} e já fez {races} corridas. Os dois ganham este presente.',
  'invite.toInviter': '{name} entrou pelo seu convite e já fez {races} corridas. Os dois ganham este presente.',
});

/** Who shares a device with the inviter, or with a friend who has been paid for, may be made up. */
function isSomebodyElse(backEnd: BackEnd, inviter: Account, { dev }: Account): boolean {
  const isKnown = dev === inviter.dev || wasSignedIn(backEnd, inviter.id, dev) || hasBrought(backEnd, inviter.id, dev);
  return dev === '' || !isKnown;
}

/** After every run, which came from that address. */
export function rewardInvitation(backEnd: BackEnd, { accountId }: Run, address: string): void {
  const newcomer = accountById(backEnd, accountId);
  if (newcomer.invitedBy === null || newcomer.invitationPaid) return;
  const { races } = INVITATION_GOAL;
  if (racesDriven(backEnd, accountId, races) < races) return;
  const inviter = accountById(backEnd, newcomer.invitedBy);
  if (!isSomebodyElse(backEnd, inviter, newcomer)) return;
  if (!backEnd.tally.takeFrom(address, PAID_FROM_ADDRESS, `invitations ${inviter.id}`)) return;
  updateAccount(backEnd, newcomer.id, { invitationPaid: true });
  const letter = { source: `invite:${accountId}`, title: reason('invite.title'), reward: INVITATION_REWARD } as const;
  sendLetter(backEnd, newcomer.id, { ...letter, text: reason('invite.toNewcomer', { name: inviter.name, races }) });
  sendLetter(backEnd, inviter.id, { ...letter, text: reason('invite.toInviter', { name: newcomer.name, races }) });
  payFriendMilestones(backEnd, inviter.id, paidInvitations(backEnd, inviter.id));
}

export function invitationFields(backEnd: BackEnd, accountId: number) {
  return { refCount: paidInvitations(backEnd, accountId) };
}
