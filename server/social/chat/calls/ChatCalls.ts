// Calls of the chat to a party, a queue or a convoy. Their cards follow what they call to, and are over with it. They
// live in memory, as parties and queues do, so after a restart every old card is over.
import { PARTY_PLACES } from '@/group/party/partyCode';
import type { CallState, ChatMessage } from '@/social/chat/chatRecords';
import type { Account } from '../../../account/accounts';
import type { BackEnd } from '../../../BackEnd';
import type { Party } from '../../../group/party/Party';
import { partyReason } from '../../../group/party/partyTexts';
import { Queue } from '../../../online/race/Queue';
import { Race } from '../../../online/race/Race';
import type { Duty } from '../../../sockets/service';
import { MINUTE_MS } from '../../../time/calendar';
import type { Channel } from '../channels';
import type { ChatServerFrame, HeardInChat } from '../chatFrames';
import { chatReason } from '../chatTexts';
import { type Line, type NewLine, saveCard } from '../lines/chatLines';
import type { Fault } from '../lines/lineRules';

const LIVES_MS = 10 * MINUTE_MS;
const CONVOYS = { max: 1, perMs: 3 * MINUTE_MS } as const;

export type CallFrame = HeardInChat<'party' | 'queue' | 'comboio'>;

interface State {
  st: CallState | 'gone';
  /** How many are in it. */
  n: number;
}

interface Call {
  line: Line;
  /** Its state as it was last shown. */
  told: string;
}

const OVER: State = { st: 'end', n: 0 };

export class ChatCalls {
  /** The running ones by the id of their line. */
  private readonly running = new Map<string, Call>();

  constructor(
    private readonly backEnd: BackEnd,
    private readonly tell: (line: Line, frame: ChatServerFrame) => void,
    private readonly remove: (line: Line) => void,
  ) {}

  /** The new card's line, or why there is none: whoever calls must be in what they call to. */
  check(channel: Channel, { id: accountId }: Account, frame: CallFrame): NewLine | Fault {
    const { relay, parties, tally } = this.backEnd;
    const line = { channel: channel.name, accountId };
    if (frame.t !== 'party' && channel.kind !== 'global') return { why: chatReason('chat.onlyGlobal') };
    if (frame.t === 'queue') {
      const queue = relay.find(accountId)?.queue;
      const isThere = queue instanceof Queue && queue.mode === frame.mode && queue.size === frame.size;
      if (!isThere) return { why: chatReason('chat.noQueue') };
      const { mode, size } = queue;
      return this.unlessRunning({ ...line, kind: 'q', card: { mode, size } });
    }
    const { code, mode } = frame;
    const party = parties.find(code);
    if (!party?.has(accountId)) return { why: partyReason('party.notMember') };
    if (party.isFull) return { why: partyReason('party.full') };
    if (frame.t === 'party') return this.unlessRunning({ ...line, kind: 'p', card: { code, mode } });

    const key = `convoy ${accountId}`;
    if (tally.take(key, CONVOYS)) return { ...line, kind: 'c', card: { code, mode } };
    const [last] = tally.recent(key, CONVOYS.perMs);
    return {
      why: chatReason('chat.convoyWait', { min: CONVOYS.perMs / MINUTE_MS }),
      wait: last + CONVOYS.perMs - this.backEnd.clock.now(),
    };
  }

  watch(line: Line): void {
    this.running.set(line.id, { line, told: JSON.stringify(this.stateOf(line)) });
  }

  /** The part of a line that shows its card. */
  shown(line: Line): Pick<ChatMessage, 'p' | 'fq' | 'cb'> {
    const { id, kind, card, at } = line;
    const { mode = '', size = 0, code = '' } = card ?? {};
    const { st, n } = this.running.has(id) ? this.stateOf(line) : { ...OVER, st: card?.end ?? OVER.st };
    const isOpen = st === 'open';
    const exp = isOpen || st === 'full' ? at + LIVES_MS : at;
    if (kind === 'p') return { p: { code, mode, exp: isOpen ? exp : at } };
    if (kind === 'q') return { fq: { mode, size, n, exp, done: st === 'go' || undefined } };
    return kind === 'c' ? { cb: { mode, n, max: PARTY_PLACES, st: st === 'gone' ? 'end' : st, exp } } : {};
  }

  /** The code of the party that a convoy's card leads to. */
  partyOf(id: string): string | undefined {
    const line = this.running.get(id)?.line;
    const isThere = line?.kind === 'c' && this.partyFor(line) !== undefined;
    return isThere ? line.card?.code : undefined;
  }

  /** The caller has stopped searching. */
  end(id: string, accountId: number): void {
    const line = this.running.get(id)?.line;
    if (line?.kind !== 'q' || line.accountId !== accountId) return;
    this.finish(line, this.stateOf(line).st === 'go' ? 'go' : 'gone');
  }

  *due(): Iterable<Duty> {
    for (const call of this.running.values()) {
      const caller = this.backEnd.relay.find(call.line.accountId);
      const links = this.partyFor(call.line)?.links ?? (caller ? [caller.link] : []);
      yield { of: call, links, work: (now) => this.follow(call, now) };
    }
  }

  private follow(call: Call, now: number): void {
    const { line } = call;
    // Its caller may have ended it before this turn came.
    if (!this.running.has(line.id)) return;
    const state = this.stateOf(line);
    const isOver = state.st !== 'open' && state.st !== 'full';
    if (isOver) this.finish(line, state.st);
    else if (now - line.at >= LIVES_MS) this.running.delete(line.id);
    else if (JSON.stringify(state) !== call.told) {
      call.told = JSON.stringify(state);
      this.show(line);
    }
  }

  private unlessRunning(wanted: NewLine): NewLine | Fault {
    const isSame = ({ line }: { line: Line }) =>
      line.accountId === wanted.accountId &&
      line.channel === wanted.channel &&
      line.kind === wanted.kind &&
      line.card?.code === wanted.card?.code &&
      line.card?.mode === wanted.card?.mode;
    return [...this.running.values()].some(isSame) ? { why: chatReason('chat.called') } : wanted;
  }

  private partyFor({ accountId, card }: Line): Party | undefined {
    const party = this.backEnd.parties.find(card?.code ?? '');
    return party?.has(accountId) ? party : undefined;
  }

  private stateOf(line: Line): State {
    if (line.kind === 'q') return this.queueState(line);
    const party = this.partyFor(line);
    if (!party) return OVER;
    const hasGone = line.kind === 'c' && party.startedAt >= line.at;
    return { st: hasGone ? 'go' : party.isFull ? 'full' : 'open', n: party.count };
  }

  private queueState({ accountId, card }: Line): State {
    const { queue, room } = this.backEnd.relay.find(accountId) ?? {};
    if (queue instanceof Queue && queue.mode === card?.mode && queue.size === card.size) {
      return { st: 'open', n: queue.count };
    }
    return { st: room instanceof Race ? 'go' : 'gone', n: 0 };
  }

  /** A queue that its caller has left without a race is no call any more, and no result either: the card goes. */
  private finish(line: Line, st: State['st']): void {
    this.running.delete(line.id);
    if (st === 'gone') {
      this.remove(line);
      return;
    }
    const ended: Line = { ...line, card: { ...line.card, end: st === 'go' ? 'go' : 'end' } };
    saveCard(this.backEnd, line.id, ended.card ?? {});
    this.show(ended);
  }

  private show(line: Line): void {
    const { id } = line;
    const { p, fq, cb } = this.shown(line);
    if (p) this.tell(line, { t: 'pc', id, exp: p.exp });
    if (fq) this.tell(line, { t: 'fq', id, n: fq.n, done: fq.done });
    if (cb) this.tell(line, { t: 'cb', id, n: cb.n, max: cb.max, st: cb.st });
  }
}
