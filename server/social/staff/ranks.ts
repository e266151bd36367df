// Who may do what to whom. It is asked at every act, so a role that was taken away ends at once.
import { type ActorRole, SILENCE_TERMS, type SilenceTerm } from '@/social/staff/staffRecords';
import { type Account, type StaffRole, staffRole } from '../../account/accounts';
import type { BackEnd } from '../../BackEnd';
import { defineReasons, type Reason } from '../../http/reasons';
import { isMember } from './suporte/members';

interface Powers {
  durs: readonly SilenceTerm[];
  actsHour: number;
  /** Nicknames that may be taken away in a day; as many as there are acts unless given. */
  namesDay?: number;
}

export const POWERS: Readonly<Record<StaffRole, Powers>> = {
  mod: { durs: ['1h', '24h', '7d'], actsHour: 30, namesDay: 10 },
  admin: { durs: SILENCE_TERMS, actsHour: 120 },
  ceo: { durs: SILENCE_TERMS, actsHour: 300 },
};

const RANK: Readonly<Record<ActorRole, number>> = { sup: 1, mod: 2, admin: 3, ceo: 4, panel: 5 };

/** Somebody who acts on others. The admin tool has no account. */
export interface Actor {
  id: number | null;
  role: ActorRole;
}

const reason = defineReasons({
  'staff.own': 'Ninguém age sobre a própria conta.',
  'staff.owner': 'É uma conta do dono do jogo.',
  'staff.rank': 'Quem tem cargo igual ou maior só responde à administração.',
});

export const isAdministration = ({ role }: Actor): boolean => role === 'admin' || role === 'ceo' || role === 'panel';

/** Why the actor may do nothing to that player, or null. */
export function guardOf(backEnd: BackEnd, actor: Actor, target: Account): Reason | null {
  if (actor.id === target.id) return reason('staff.own');
  const role = staffRole(target) ?? (isMember(backEnd, target.id) ? 'sup' : null);
  if (role === 'ceo') return reason('staff.owner');
  return role && RANK[role] >= RANK[actor.role] ? reason('staff.rank') : null;
}

/** Whether the actor may lift or change what somebody of that role has given. Support has only its own. */
export function mayUndo(actor: Actor, given: { byId: number | null; role: ActorRole }): boolean {
  if (actor.role === 'sup') return given.role === 'sup' && given.byId === actor.id;
  return isAdministration(actor) || RANK[actor.role] >= RANK[given.role];
}
