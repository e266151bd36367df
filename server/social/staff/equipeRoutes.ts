// The staff's one address. Every act tests the role anew, and every attempt is logged, refused or not.
import * as v from 'valibot';
import {
  type EquipeInfo,
  type EquipeLook,
  type ModLogEntry,
  REASON_LENGTH,
  SILENCE_KINDS,
} from '@/social/staff/staffRecords';
import { type Account, accountByName, staffRole } from '../../account/accounts';
import type { BackEnd } from '../../BackEnd';
import { nameField } from '../../http/fields';
import { defineReasons, Refusal, refuse, type Worded, worded } from '../../http/reasons';
import { route } from '../../http/route';
import { actOn, askedFor, equipeAct, LOGGED_AS, lineMeant, quotaOf, targetOf } from './equipeActs';
import { lookAt, NOBODY } from './equipeLook';
import { POWERS } from './ranks';
import { logged, noteForged, sharedLog } from './staffLog';

const reason = defineReasons({ 'staff.noRole': 'Sua conta não tem cargo na equipe agora.' });

/**
 * `act` is set in the answer to a look and absent from the others, so testing it is enough to
 * narrow the type.
 */
type Reply = Partial<Worded<'msg'>> & { name?: string; list?: ModLogEntry[]; left?: EquipeInfo['left'] } & (
    | ({ act: 'look' } & EquipeLook)
    | { act?: undefined }
  );

/**
 * The name is optional for the log alone: left out, it becomes an empty string, which means no
 * filter.
 */
const request = v.variant('act', [
  v.object({ act: v.literal('look'), name: nameField }),
  v.object({ act: v.literal('log'), name: v.optional(nameField, '') }),
  ...equipeAct.options,
]);

/**
 * For an account without a role. Reading attempts are refused without a note, while attempts to
 * act are noted with an empty role. Either way the answer is the same 403.
 */
function refuseForged(backEnd: BackEnd, account: Account, body: v.InferOutput<typeof request>): Refusal {
  const refusal = refuse(reason('staff.noRole'), { status: 403 });
  if (body.act === 'look' || body.act === 'log') return refusal;
  const target = targetOf(backEnd, body, lineMeant(backEnd, body));
  const attempt = { byId: account.id, role: '', act: LOGGED_AS[body.act], targetId: target?.id ?? null } as const;
  return noteForged(backEnd, attempt, refusal);
}

export const equipeRoutes = {
  'GET /api/equipe': route({
    handle({ backEnd, account }): EquipeInfo {
      const role = staffRole(account);
      const limits = { reasonMax: REASON_LENGTH.most };
      if (!role) return { role: '', limits };
      const { durs, actsHour } = POWERS[role];
      return { role, can: { kinds: SILENCE_KINDS, durs, actsHour }, left: quotaOf(backEnd, account.id, role), limits };
    },
  }),

  'POST /api/equipe': route({
    body: request,
    handle({ backEnd, account, body }): Reply | Refusal {
      const role = staffRole(account);
      // This comes before anything is looked up, so an account without a role learns nothing of
      // the player it names.
      if (!role) return refuseForged(backEnd, account, body);
      const actor = { id: account.id, role };
      if (body.act === 'look') {
        const target = accountByName(backEnd, body.name);
        // An unknown name comes back as it was typed, and a known one as the account spells it.
        return { act: body.act, ...(target ? lookAt(backEnd, actor, target) : { ...NOBODY, name: body.name }) };
      }
      if (body.act === 'log') {
        const about = accountByName(backEnd, body.name);
        // A name that matches nobody must give an empty list here. Passed on, it would turn into
        // null, which asks for the log without a filter.
        const list = body.name && !about ? [] : sharedLog(backEnd, about?.id ?? null);
        return { list, left: quotaOf(backEnd, account.id, role) };
      }

      // The line comes before the target because it can decide who that is: a warning for a chat
      // line goes to its writer, whatever name was sent.
      const line = lineMeant(backEnd, body);
      const target = targetOf(backEnd, body, line);
      // Put together before the act runs, so a refused attempt is logged with the same role,
      // target and reason as one that succeeds.
      const attempt = {
        byId: account.id,
        role,
        act: LOGGED_AS[body.act],
        targetId: target?.id ?? null,
        reason: 'reason' in body ? body.reason.trim() : '',
        details: askedFor(body, line),
      };
      const done = logged(backEnd, attempt, () => actOn(backEnd, actor, body, { target, line }));
      if (done instanceof Refusal) return done;
      // The quota is read after the act and so includes it: a moderator's first act of the hour
      // leaves 29 of 30.
      return { ...worded({ msg: done.msg }), name: done.name, left: quotaOf(backEnd, account.id, role) };
    },
  }),
};
