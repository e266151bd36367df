// What a member of Support may do to a player: a short silence in the chat or by voice, the end of an own one, and the
// suggestion of a suspension, on which the team decides.
import * as v from 'valibot';
import { isOneOf } from '@/base/fields';
import { type LoggedAct, SUPPORT_LIMITS } from '@/social/staff/staffRecords';
import type { Account } from '../../../account/accounts';
import type { BackEnd } from '../../../BackEnd';
import { nameField, text, wholeNumber } from '../../../http/fields';
import { defineReasons, refuse } from '../../../http/reasons';
import { settleReports } from '../../../online/reports';
import { dayStart, HOUR_MS } from '../../../time/calendar';
import type { Done } from '../equipeActs';
import { endSilenceBy, silence } from '../measures';
import { type Actor, guardOf } from '../ranks';
import { addReview, isWaiting } from '../reviews';
import { countActs } from '../staffLog';

/**
 * Both limits hold at once: a mute counts towards mutes and towards acts, while an unmute or a
 * suggestion uses up acts only.
 */
const PER_HOUR = { acts: SUPPORT_LIMITS.actsHour, mutes: 10 } as const;
const SUGGESTIONS_PER_DAY = 5;
const SILENCES = ['mute', 'vmute'] as const;
/**
 * What counts towards the hourly acts. An act left out of this list would be free of that limit.
 */
const ACTS: readonly LoggedAct[] = [...SILENCES, 'unmute', 'vunmute', 'suggest'];

const say = defineReasons({
  'sup.nobody': 'Ninguém com esse apelido.',
  'sup.hour': 'Você já fez muitas ações nesta hora. Espere um pouco.',
  'sup.day': 'Você já mandou as sugestões de hoje.',
  'sup.reason': 'Escreva o motivo (o que a pessoa fez).',
  'sup.term': 'O Suporte não dá um prazo assim.',
  'sup.waits': 'A equipe já está vendo uma sugestão sobre esse jogador.',
  'sup.muted': '{name} foi silenciado.',
  'sup.unmuted': 'Silêncio desfeito.',
  'sup.suggested': 'Sugestão enviada. A equipe decide.',
});

/** The report that led to it, as the panel knows it: empty for none. */
const reportField = v.optional(v.union([v.literal(''), wholeNumber(1, Number.MAX_SAFE_INTEGER)]), '');
const becauseFields = { name: nameField, reason: text(SUPPORT_LIMITS.reasonMax), report: reportField };

/**
 * The ranges here are only outer bounds. A term such as 7 minutes passes them, and mute and
 * suggest then hold it against the exact lists in SUPPORT_LIMITS, so that a wrong one gets a
 * worded refusal.
 */
export const suporteAct = v.variant('act', [
  v.object({ act: v.picklist(SILENCES), minutes: wholeNumber(1, 10_080), ...becauseFields }),
  v.object({ act: v.literal('suggest'), days: wholeNumber(1, 365), ...becauseFields }),
  v.object({ act: v.picklist(['unmute', 'vunmute']), name: nameField }),
]);

type Act = v.InferOutput<typeof suporteAct>;
type Member = Actor & { id: number };

/**
 * Counted from the staff log, where refused acts do not count. Acts and mutes look back over the
 * last hour, suggestions to the start of the day. After 4 mutes in the hour, 6 are left; the floor
 * of 0 is what lets the callers test for exactly 0.
 */
export function supportQuota(backEnd: BackEnd, accountId: number) {
  const now = backEnd.clock.now();
  const today = dayStart(now);
  const left = (most: number, acts: readonly LoggedAct[], since: number) =>
    Math.max(0, most - countActs(backEnd, accountId, acts, since));
  return {
    acts: left(PER_HOUR.acts, ACTS, now - HOUR_MS),
    mutes: left(PER_HOUR.mutes, SILENCES, now - HOUR_MS),
    sugs: left(SUGGESTIONS_PER_DAY, ['suggest'], today),
  };
}

/** Throws the refusal. */
export function supportActOn(backEnd: BackEnd, actor: Member, act: Act, target: Account | null): Done {
  if (!target) throw refuse(say('sup.nobody'));
  // The guard comes back as a reason, null when the actor may go on. It needs an account, so the
  // unknown name is refused before it.
  const guard = guardOf(backEnd, actor, target);
  if (guard) throw refuse(guard, { status: 403 });
  // The act in hand is logged only after it is done, so this counts the earlier ones alone.
  if (supportQuota(backEnd, actor.id).acts === 0) throw refuse(say('sup.hour'), { status: 429 });
  // Only the two acts that end a silence have no reason field, so they finish here. Any new act
  // without one would be taken for them.
  if (!('reason' in act)) {
    const { details } = endSilenceBy(backEnd, actor, target, act.act === 'unmute' ? 'chat' : 'voz');
    return { msg: say('sup.unmuted'), details };
  }

  // Trimmed before it is measured, so spaces cannot make up the least length.
  const why = act.reason.trim();
  if (why.length < SUPPORT_LIMITS.reasonMin) throw refuse(say('sup.reason'));
  const done = 'days' in act ? suggest(backEnd, actor, target, act.days, why) : mute(backEnd, actor, target, act);
  // Reached only when the act went through, since suggest and mute throw their refusals. An empty
  // report is skipped; real ids start at 1, so none is lost to this test.
  if (act.report) settleReports(backEnd, target.id, act.report);
  return done;
}

/**
 * Does nothing to the player but put a review before the team. The check for a waiting one goes by
 * the player, not by who suggested it, so two members cannot have a suspension of the same player
 * waiting at once.
 */
function suggest(backEnd: BackEnd, { id: byId }: Member, { id: accountId }: Account, days: number, note: string): Done {
  if (supportQuota(backEnd, byId).sugs === 0) throw refuse(say('sup.day'), { status: 429 });
  if (!isOneOf(days, SUPPORT_LIMITS.suspDays)) throw refuse(say('sup.term'));
  if (isWaiting(backEnd, accountId, 'suspension')) throw refuse(say('sup.waits'));
  addReview(backEnd, { accountId, byId, days, note });
  return { msg: say('sup.suggested') };
}

function mute(
  backEnd: BackEnd,
  actor: Member,
  target: Account,
  { act, minutes, reason }: Extract<Act, { minutes: number }>,
): Done {
  // Silences in the chat and by voice draw on the same count.
  if (supportQuota(backEnd, actor.id).mutes === 0) throw refuse(say('sup.hour'), { status: 429 });
  if (!isOneOf(minutes, SUPPORT_LIMITS.muteMin)) throw refuse(say('sup.term'));
  const kind = act === 'mute' ? 'chat' : 'voz';
  const details = silence(backEnd, actor, target, { kind, minutes, why: reason });
  return { msg: say('sup.muted', { name: target.name }), details };
}
