// The acts of the staff's panel and of the chat's own tools: who may do which, how often, and what it answers.
import * as v from 'valibot';
import {
  type LogDetails,
  type LoggedAct,
  REASON_LENGTH,
  SILENCE_KINDS,
  SILENCE_TERMS,
} from '@/social/staff/staffRecords';
import { type Account, accountById, accountByName, type StaffRole } from '../../account/accounts';
import type { BackEnd } from '../../BackEnd';
import { nameField, text, wholeNumber } from '../../http/fields';
import { defineReasons, type Reason, refuse } from '../../http/reasons';
import { settleReports } from '../../online/reports';
import { DAY_MS, dayStart, HOUR_MS, MINUTE_MS } from '../../time/calendar';
import { channelCalled } from '../chat/channels';
import { type Line, lineById } from '../chat/lines/chatLines';
import { endSilenceBy, removeName, returnName, silence, warn, withdraw } from './measures';
import { type Actor, guardOf, isAdministration, POWERS } from './ranks';
import { countActs } from './staffLog';
import { warningsOf } from './warnings';

const MINUTES_OF = { '1h': HOUR_MS / MINUTE_MS, '24h': DAY_MS / MINUTE_MS, '7d': (7 * DAY_MS) / MINUTE_MS, perm: null };

const say = defineReasons({
  'staff.nobody': 'Ninguém com esse apelido.',
  'staff.hour': 'Você já fez muitas ações nesta hora. Espere um pouco.',
  'staff.day': 'Você já removeu os nomes de hoje.',
  'staff.reason': 'Escreva o motivo (o que a pessoa fez).',
  'staff.term': 'O seu cargo não dá um silêncio tão longo.',
  'staff.admin': 'Só a administração devolve um apelido removido.',
  'staff.ceo': 'Só o CEO retira advertências.',
  'staff.noWarning': 'Essa advertência já foi retirada.',
  'staff.lineGone': 'Essa mensagem não está mais no histórico.',
  'staff.notPublic': 'A equipe só modera os canais abertos.',
  'staff.blocked': 'O apelido já foi removido.',
  'staff.muted': '{name} foi silenciado.',
  'staff.unmuted': '{name} pode falar de novo.',
  'staff.renamed': 'Apelido removido. Agora é {name}.',
  'staff.restored': '{name} tem o apelido de volta.',
  'staff.warned': '{name} recebeu a advertência.',
  'staff.unwarned': 'Advertência retirada.',
  'staff.deleted': 'Mensagem apagada.',
});

const reasonField = v.optional(text(REASON_LENGTH.most), '');
const messageFields = { ch: text(40), id: text(24), x: v.optional(text(REASON_LENGTH.most)) };

/** Names and texts that a game sends with a message are what it showed: who wrote what is in our own history. */
export const equipeAct = v.variant('act', [
  v.object({
    act: v.literal('mute'),
    name: nameField,
    reason: reasonField,
    kind: v.picklist(SILENCE_KINDS),
    dur: v.picklist(SILENCE_TERMS),
  }),
  v.object({ act: v.literal('unmute'), name: nameField, reason: reasonField, kind: v.picklist(SILENCE_KINDS) }),
  v.object({ act: v.picklist(['rename', 'restore']), name: nameField, reason: reasonField }),
  v.object({
    act: v.literal('warn'),
    name: nameField,
    reason: reasonField,
    ...v.partial(v.object(messageFields)).entries,
    del: v.optional(v.boolean(), false),
  }),
  v.object({
    act: v.literal('unwarn'),
    name: nameField,
    wid: v.optional(wholeNumber(1, Number.MAX_SAFE_INTEGER)),
    all: v.optional(v.boolean(), false),
  }),
  v.object({ act: v.literal('delmsg'), n: v.optional(nameField), ...messageFields }),
]);

type Act = v.InferOutput<typeof equipeAct>;
type ActCalled<Name extends Act['act']> = Extract<Act, { act: Name }>;

export interface Done {
  msg: Reason;
  /** The player's name from now on. */
  name?: string;
  act?: LoggedAct;
  details?: LogDetails;
}

export const LOGGED_AS: Readonly<Record<Act['act'], LoggedAct>> = {
  mute: 'eqmute',
  unmute: 'equnmute',
  rename: 'eqname',
  restore: 'eqrestore',
  warn: 'eqwarn',
  unwarn: 'equnwarn',
  delmsg: 'eqdel',
};
/** What counts towards the hour. The last is the end of a silence that Support had given. */
const COUNTED_ACTS: readonly LoggedAct[] = [...Object.values(LOGGED_AS), 'revert'];

export function quotaOf(backEnd: BackEnd, accountId: number, role: StaffRole) {
  const { actsHour, namesDay } = POWERS[role];
  const now = backEnd.clock.now();
  const acts = Math.max(0, actsHour - countActs(backEnd, accountId, COUNTED_ACTS, now - HOUR_MS));
  if (namesDay === undefined) return { acts, names: acts };
  const today = dayStart(now);
  return { acts, names: Math.max(0, namesDay - countActs(backEnd, accountId, ['eqname'], today)) };
}

/** The message that is meant, if any: the game's word for it, looked up. */
export function lineMeant(backEnd: BackEnd, act: Act): Line | null {
  if (!('ch' in act) || !act.ch || !act.id) return null;
  return lineById(backEnd, act.ch, act.id);
}

export function targetOf(backEnd: BackEnd, act: Act, line: Line | null): Account | null {
  if (line) return accountById(backEnd, line.accountId);
  return 'name' in act ? accountByName(backEnd, act.name) : null;
}

/** What the log keeps of the wish, also when it is refused. */
export function askedFor(act: Act, line: Line | null): LogDetails {
  const x = line?.text || undefined;
  if (act.act === 'mute') return { kind: act.kind, dur: act.dur };
  return act.act === 'unmute' ? { kind: act.kind } : { x };
}

type Member = Actor & { id: number; role: StaffRole };

interface Meant {
  target: Account | null;
  line: Line | null;
}

/** Throws the refusal. */
export function actOn(backEnd: BackEnd, actor: Member, act: Act, meant: Meant): Done {
  const target = checkedTarget(backEnd, actor, act, meant);
  const { line } = meant;
  switch (act.act) {
    case 'mute':
      return mute(backEnd, actor, target, act);
    case 'unmute':
      return unmute(backEnd, actor, target, act);
    case 'rename':
      return rename(backEnd, actor, target);
    case 'restore':
      return restore(backEnd, actor, target);
    case 'warn':
      return warnFor(backEnd, actor, target, act, line);
    case 'unwarn':
      return unwarn(backEnd, actor, target, act);
    case 'delmsg':
      if (line) backEnd.chat.remove(line);
      return { msg: say('staff.deleted') };
  }
}

/** What holds for every act: whom it may concern, how often, and that it has a reason. */
function checkedTarget(backEnd: BackEnd, actor: Member, act: Act, { target, line }: Meant): Account {
  const isAboutLine = act.act === 'delmsg' || (act.act === 'warn' && Boolean(act.id));
  if (isAboutLine && !line) throw refuse(say('staff.lineGone'));
  if (!target) throw refuse(say('staff.nobody'));
  const isOwnLine = act.act === 'delmsg' && target.id === actor.id;
  const guard = isOwnLine ? null : guardOf(backEnd, actor, target);
  if (guard) throw refuse(guard, { status: 403 });
  const kind = line && channelCalled(line.channel)?.kind;
  if (line && kind !== 'global' && kind !== 'influ') throw refuse(say('staff.notPublic'), { status: 403 });
  if (quotaOf(backEnd, actor.id, actor.role).acts === 0) throw refuse(say('staff.hour'), { status: 429 });
  const needsReason = 'reason' in act && act.act !== 'warn';
  if (needsReason && act.reason.trim().length < REASON_LENGTH.least) throw refuse(say('staff.reason'));
  return target;
}

function mute(backEnd: BackEnd, actor: Member, target: Account, { kind, dur, reason }: ActCalled<'mute'>): Done {
  if (!POWERS[actor.role].durs.includes(dur)) throw refuse(say('staff.term'), { status: 403 });
  const details = silence(backEnd, actor, target, { kind, minutes: MINUTES_OF[dur], why: reason });
  settleReports(backEnd, target.id);
  return { msg: say('staff.muted', { name: target.name }), details };
}

function unmute(backEnd: BackEnd, actor: Member, target: Account, { kind }: ActCalled<'unmute'>): Done {
  const { role, details } = endSilenceBy(backEnd, actor, target, kind);
  return { msg: say('staff.unmuted', { name: target.name }), details, ...(role === 'sup' && { act: 'revert' }) };
}

function rename(backEnd: BackEnd, actor: Member, target: Account): Done {
  if (target.nameBlocked) throw refuse(say('staff.blocked'));
  if (quotaOf(backEnd, actor.id, actor.role).names === 0) throw refuse(say('staff.day'), { status: 429 });
  const name = removeName(backEnd, target);
  settleReports(backEnd, target.id);
  return { msg: say('staff.renamed', { name }), name, details: { old: target.name, new: name } };
}

function restore(backEnd: BackEnd, actor: Member, target: Account): Done {
  if (!isAdministration(actor)) throw refuse(say('staff.admin'), { status: 403 });
  const name = returnName(backEnd, target);
  return { msg: say('staff.restored', { name }), name, details: { old: target.name, new: name } };
}

function warnFor(backEnd: BackEnd, actor: Member, target: Account, act: ActCalled<'warn'>, line: Line | null): Done {
  const about = { reason: act.reason.trim(), line: line?.text ?? '', messageId: line?.id ?? null };
  const details = warn(backEnd, actor, target, about);
  if (line && act.del) backEnd.chat.remove(line);
  settleReports(backEnd, target.id);
  return { msg: say('staff.warned', { name: target.name }), details };
}

function unwarn(backEnd: BackEnd, actor: Member, target: Account, { wid, all }: ActCalled<'unwarn'>): Done {
  if (actor.role !== 'ceo') throw refuse(say('staff.ceo'), { status: 403 });
  const meant = warningsOf(backEnd, target.id).filter(({ id }) => all || id === wid);
  if (meant.length === 0) throw refuse(say('staff.noWarning'));
  withdraw(backEnd, target.id, meant);
  return { msg: say('staff.unwarned') };
}
