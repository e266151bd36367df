// The talk of one room. Everybody reads it; only accounts that have accepted the terms write.
import { BLOCK_REASONS, chatBlockReason } from '@/account/names/filter/chatFilter';
import { cleanChatText } from '@/account/names/filter/wordKeys';
import { TERMS_VERSION } from '@/account/terms/terms';
import { ROOM_CHAT } from '@/online/roomRules';
import { defineReasons, type Reason, worded } from '../../http/reasons';
import { strangersTo } from '../../social/blocks';
import { dropById, dropView, IN_ROOM } from '../../social/chat/drops/drops';
import { callToAll } from '../../social/chat/lines/chatMentions';
import { silencedUntil } from '../../social/staff/silences';
import { SECOND_MS } from '../../time/calendar';
import type { Visitor } from '../Encounters';
import type { Heard } from '../frames/clientFrames';
import type { ServerFrame } from '../frames/serverFrames';
import { accountOfToken } from '../identity';
import { type OnlineText, saying } from '../onlineTexts';
import { fileReport, reportReason, TALK_AROUND } from '../reports';
import type { Member, Room } from './Room';

const LINE_LIMIT = { max: 1, perMs: ROOM_CHAT.seconds * SECOND_MS } as const;
/** As many as a player can still see, and so report. */
const LINES_KEPT = 30;

const phrase = defineReasons({
  'online.q0': 'Bora!',
  'online.q1': 'GG',
  'online.q2': 'Valeu!',
  'online.q3': 'Foi mal',
  'online.q4': 'Corre junto?',
  'online.q5': 'Boa!',
});
const QUICK_PHRASES = ['online.q0', 'online.q1', 'online.q2', 'online.q3', 'online.q4', 'online.q5'] as const;

function lineFault(text: string, mentioned: readonly string[]): OnlineText | null {
  if (text.length === 0 || text.length > ROOM_CHAT.letters) return 'online.chat.length';
  // The "@" before somebody of this room is no contact.
  const blocked = chatBlockReason(mentioned.reduce((rest, name) => rest.replaceAll(`@${name}`, name), text));
  if (!blocked) return null;
  return blocked === BLOCK_REASONS.contact ? 'online.chat.contact' : 'online.chat.word';
}

export class RoomChat {
  private readonly lines = new Map<number, Visitor & { text: string }>();
  private lastLine = 0;
  /** The giveaways that have been shown here. */
  private readonly drops = new Set<string>();

  constructor(private readonly room: Room) {}

  hear(member: Member, frame: Heard<'say'>): void {
    if (frame.a === 'rep') {
      const fault = this.report(member, frame);
      member.player.send({ t: 'say', a: 'reported', ok: !fault, ...(fault && worded({ text: fault })) });
      return;
    }
    const { c } = frame;
    const fault = frame.a === 'drop' ? this.giveAway(member, frame) : this.say(member, frame);
    const why = fault === 'online.chat.terms' ? 'terms' : undefined;
    member.player.send(fault ? { t: 'say', a: 'deny', c, why, ...saying(fault) } : { t: 'say', a: 'ok', c });
  }

  private say({ hello, entry }: Member, { q, x = '', mn = [] }: Heard<'say'>): OnlineText | null {
    const { backEnd, members } = this.room;
    // Asked anew for each line: the terms may have been accepted since, or the session ended.
    const account = entry.guest ? null : accountOfToken(backEnd, hello.token);
    if (!account) return 'online.chat.signIn';
    if (account.terms !== TERMS_VERSION) return 'online.chat.terms';
    if (silencedUntil(backEnd, account.id, 'chat') > 0) return 'online.chat.muted';

    const line = q === undefined ? { x: cleanChatText(x) } : worded({ x: phrase(QUICK_PHRASES[q]) });
    const mentioned = Array.from(members.values(), (other) => other.entry.name).filter((name) => mn.includes(name));
    const { broadcast, rest } = callToAll(account, line.x);
    const fault = lineFault(rest, mentioned);
    if (fault) return fault;
    if (!backEnd.tally.take(`say ${account.id}`, LINE_LIMIT)) return 'online.chat.slow';

    const mid = this.keep(account.id, entry.name, line.x);
    const bc = broadcast ?? undefined;
    this.tell(account.id, { t: 'say', a: 'msg', mid, id: entry.id, n: entry.name, ...line, mn: mentioned, bc });
    return null;
  }

  /** Shows a giveaway that its maker has made for this room. */
  private giveAway({ hello, entry }: Member, { id = '' }: Heard<'say'>): OnlineText | null {
    const { backEnd } = this.room;
    const account = entry.guest ? null : accountOfToken(backEnd, hello.token);
    const drop = dropById(backEnd, id);
    const isTheirs = drop?.channel === IN_ROOM && drop.accountId === account?.id;
    if (!account || !isTheirs || this.drops.has(id)) return 'online.chat.drop';
    this.drops.add(id);
    const d = dropView(backEnd, id) ?? undefined;
    const mid = this.keep(account.id, entry.name, '');
    this.tell(account.id, { t: 'say', a: 'msg', mid, id: entry.id, n: entry.name, x: '', d });
    return null;
  }

  private keep(accountId: number, name: string, text: string): number {
    const mid = ++this.lastLine;
    this.lines.set(mid, { name, accountId, place: this.room.place, text });
    this.lines.delete(mid - LINES_KEPT);
    return mid;
  }

  /** To everybody here but those with whom there is a block. */
  private tell(writerId: number, frame: ServerFrame<'say'>): void {
    const strangers: Set<number | null> = strangersTo(this.room.backEnd, writerId);
    for (const player of this.room.audience) if (!strangers.has(player.accountId)) player.send(frame);
  }

  private report({ accountId, player }: Member, { mid, why = 'outro' }: Heard<'say'>): Reason | null {
    const line = this.lines.get(Number(mid));
    if (!line || line.accountId === accountId) return reportReason('report.unknown');
    const talk = [...this.lines]
      .filter(([other]) => other >= Number(mid) - TALK_AROUND.before && other <= Number(mid) + TALK_AROUND.after)
      .map(([, { name, text }]) => ({ n: name, x: text }));
    const report = { target: line, why, line: line.text, talk };
    return fileReport(this.room.backEnd, { accountId, address: player.link.address }, report);
  }
}
