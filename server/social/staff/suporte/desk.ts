// What Support reads: the reports of players with the talk around them, and what players have written to the team.
import type { FeedbackReport, ReportedPlayer, SeenMark, SuporteLook, SuporteReport } from '@/social/staff/staffRecords';
import { type Account, findAccountById } from '../../../account/accounts';
import type { BackEnd } from '../../../BackEnd';
import { feedbackStateText, type Report } from '../../../feedback/feedback';
import { type FiledReport, openReports, openReportsOf } from '../../../online/reports';
import { type Actor, guardOf, mayUndo } from '../ranks';
import { endOf, isSuspended, silencedUntil, silenceOf } from '../silences';

/**
 * Handed to openReports as its limit; the feedback list takes its limit from a constant of its own
 * in suporteRoutes, so a change here leaves that one alone.
 */
const LISTED = 50;

/**
 * Keyed by the code a report carries. A code that is not an own key here is shown as OTHER, so a
 * new one reads as that until it gets its words.
 */
const REASONS: Readonly<Record<string, string>> = {
  name: 'Apelido ofensivo',
  voice: 'Ofensa na voz ou no rádio',
  cheat: 'Trapaça',
  plot: 'Plotagem ou texto no carro',
  ofensa: 'Ofensa ou preconceito',
  contato: 'Pediu contato, foto ou endereço',
  sexual: 'Conteúdo sexual',
  golpe: 'Golpe ou spam',
};
const OTHER = 'Outro motivo';

const CHANNELS: Readonly<Record<string, string>> = {
  global: 'chat Global',
  influ: 'chat dos Influenciadores',
  clan: 'chat de um clã',
  dm: 'conversa de amigos',
};

/** A report keeps its place as "chat clan-7", or as the room's own name. */
function whereText(place: string): string {
  // The word ends at the hyphen, so "chat clan-7" gives "clan". A room's own name does not match,
  // gives an empty channel and ends up as the room's chat.
  const channel = /^chat (\w+)/.exec(place)?.[1] ?? '';
  return CHANNELS[channel] ?? 'chat da sala';
}

type Seen = Pick<Report, 'seenById' | 'seenAt' | 'seenNote'>;

/** Whoever looked at it may have deleted the account since. */
export function markOf(backEnd: BackEnd, { seenById, seenAt, seenNote }: Seen): SeenMark | undefined {
  // The time alone decides whether it was seen; a missing reader or note only changes what the
  // mark says.
  if (seenAt === null) return undefined;
  const reader = seenById === null ? null : findAccountById(backEnd, seenById);
  return { by: reader?.name ?? 'Suporte', at: seenAt, note: seenNote ?? '' };
}

/**
 * A report without talk leaves out the whole chat, its place included. No targetId means that the
 * one reported was a guest.
 */
function reportOf(backEnd: BackEnd, report: FiledReport): SuporteReport {
  const { id, target, targetId, reason, line, at, place, talk } = report;
  return {
    id,
    target,
    at,
    text: line,
    guest: targetId === null,
    reason: Object.hasOwn(REASONS, reason) ? REASONS[reason] : OTHER,
    chat: talk.length > 0 ? { where: whereText(place), ctx: talk } : undefined,
    seen: markOf(backEnd, report),
  };
}

export function reportsFor(backEnd: BackEnd, actor: Actor) {
  const reports = openReports(backEnd, LISTED);
  const who: Record<string, ReportedPlayer> = {};
  for (const { target, targetId } of reports) {
    const account = targetId === null ? null : findAccountById(backEnd, targetId);
    // Names differing only in case share an entry, and the first report of a name settles it: what
    // stands on the right is worked out only while the entry is missing. A guest gets no guard, no
    // silence, no open reports and account false.
    who[target.toLowerCase()] ??= {
      guard: account !== null && guardOf(backEnd, actor, account) !== null,
      muteUntil: account ? silencedUntil(backEnd, account.id, 'chat') : 0,
      suspended: isSuspended(backEnd, targetId),
      open: account ? openReportsOf(backEnd, account.id) : 0,
      account: account !== null,
    };
  }
  return { list: reports.map((report) => reportOf(backEnd, report)), who };
}

/**
 * A name nobody has is an answer too, not a refusal: found is false, the name comes back as typed,
 * and the rest is false or 0.
 */
export function lookUp(backEnd: BackEnd, actor: Actor, name: string, target: Account | null): SuporteLook {
  const [chat, voice] = target
    ? [silenceOf(backEnd, target.id, 'chat'), silenceOf(backEnd, target.id, 'voz')]
    : [null, null];
  // A chat silence whose until is null has no end, and only that sets chatBan; one that ends at
  // some time shows in muteUntil alone.
  return {
    found: target !== null,
    name: target?.name ?? name,
    guard: target !== null && guardOf(backEnd, actor, target) !== null,
    chatBan: chat !== null && chat.until === null,
    muteUntil: chat ? endOf(chat) : 0,
    voiceUntil: voice ? endOf(voice) : 0,
    suspended: target !== null && isSuspended(backEnd, target.id),
    openReports: target ? openReportsOf(backEnd, target.id) : 0,
    mineMute: chat !== null && mayUndo(actor, chat),
    mineVMute: voice !== null && mayUndo(actor, voice),
  };
}

/** Pictures and devices are for the team alone. */
export function feedbackView(backEnd: BackEnd, report: Report): FeedbackReport {
  const { id, type, accountId, guestName, status, at, text, repro } = report;
  const writer = accountId === null ? null : findAccountById(backEnd, accountId);
  // An account's present name goes first, then the name the guest gave; an empty one also falls
  // through to "Convidado".
  return {
    id,
    type,
    at,
    text,
    repro,
    name: writer?.name ?? (guestName || 'Convidado'),
    status: feedbackStateText(status),
    seen: markOf(backEnd, report),
  };
}
