// Invitations into a party, requests to be let in, and their refusals. They reach a player who has no party socket yet,
// over a request that the server holds until there is something to tell.
import { clearTimeout, setTimeout } from 'node:timers';
import { findAccountById } from '../../account/accounts';
import type { BackEnd } from '../../BackEnd';
import { isBlocked } from '../../social/blocks';
import { areFriends } from '../../social/friends/friendships';
import { MINUTE_MS, SECOND_MS } from '../../time/calendar';

const ID_DIGITS = 12;
/** A friend who drives, or is away, finds the invitation afterwards. A stranger's is soon in the way. */
export const LIVES_MS = { invite: 30 * MINUTE_MS, ask: 3 * MINUTE_MS, no: 3 * MINUTE_MS } as const;
const FROM_STRANGER_MS = 2 * MINUTE_MS;
const HELD_MS = 25 * SECOND_MS;
/** If the game is open more often, the page that has waited longest asks again only after a while. */
const MOST_WAITING = 4;
const ASK_LATER_MS = 20 * SECOND_MS;

interface Note {
  kind: keyof typeof LIVES_MS;
  to: number;
  from: number;
  /** Of an invitation: into which party, and whether it answers the receiver's own request. */
  code?: string;
  acc?: boolean;
}

/** How far a game has read. */
export interface Bookmark {
  /** The inbox's own id: after a restart there is a new one. */
  si: string;
  /** The number of the last note that was read. */
  sq: number;
}

export class PartyInbox {
  private readonly id: string;
  /** 0 is for a game that has read nothing yet. */
  private last = 1;
  private notes: (Note & { sq: number; at: number })[] = [];
  private readonly waiting = new Map<number, Set<(askAfterMs?: number) => void>>();

  constructor(private readonly backEnd: BackEnd) {
    this.id = backEnd.random.hex(ID_DIGITS);
  }

  /** A newer note of the same kind takes the older one's place. */
  put(note: Note): void {
    this.drop(note);
    this.notes.push({ ...note, sq: ++this.last, at: this.backEnd.clock.now() });
    for (const wake of this.waiting.get(note.to) ?? []) wake();
  }

  /** Answers whether there was such a note, still good. */
  drop({ kind, to, from }: Note): boolean {
    const now = this.backEnd.clock.now();
    const live = this.notes.filter((note) => now - note.at < LIVES_MS[note.kind]);
    this.notes = live.filter((note) => note.kind !== kind || note.to !== to || note.from !== from);
    return this.notes.length < live.length;
  }

  /** The account has answered, or come in by another way. What it says to a stranger is no answer to a friend. */
  settle(accountId: number, code: string, toStranger = false): void {
    const isOpen = ({ to, from, code: its }: Note) =>
      to !== accountId || its !== code || (toStranger && areFriends(this.backEnd, accountId, from));
    this.notes = this.notes.filter(isOpen);
  }

  read(accountId: number, { si, sq }: Bookmark) {
    const { backEnd, last, id } = this;
    const now = backEnd.clock.now();
    const readUpTo = si === id ? sq : 0;
    // Whoever has called may have left the party since.
    const stands = ({ kind, from, code = '' }: Note) => kind !== 'invite' || backEnd.parties.find(code)?.has(from);
    const fresh = this.notes.filter(
      (note) => note.to === accountId && note.sq > readUpTo && now - note.at < LIVES_MS[note.kind] && stands(note),
    );
    const listed = (kind: Note['kind']) =>
      fresh.flatMap(({ kind: its, from, at, code = '', acc = false }) => {
        // An account may have been deleted since.
        const sender = its === kind && !isBlocked(backEnd, accountId, from) && findAccountById(backEnd, from);
        return sender ? [{ from: sender.name, at, code, acc, friend: areFriends(backEnd, accountId, from) }] : [];
      });
    const invites = listed('invite').filter(({ friend, at }) => friend || now - at < FROM_STRANGER_MS);
    return { invites, asks: listed('ask'), nos: listed('no'), si: id, sq: last };
  }

  /** Resolves when there is something new, or after a while. Answers how long to wait before asking again, in ms. */
  async wait(accountId: number, bookmark: Bookmark, mostMs = HELD_MS): Promise<number> {
    const hasNews = this.notes.some(({ to, sq }) => to === accountId && sq > bookmark.sq);
    if (bookmark.si !== this.id || bookmark.sq === 0 || hasNews) return 0;
    const waiting = this.waiting.get(accountId) ?? new Set();
    const [oldest] = waiting;
    // Mostly that of a page which has been closed since.
    if (waiting.size >= MOST_WAITING) oldest(ASK_LATER_MS);
    this.waiting.set(accountId, waiting);
    return new Promise((resolve) => {
      const wake = (askAfterMs = 0) => {
        clearTimeout(timer);
        waiting.delete(wake);
        if (waiting.size === 0) this.waiting.delete(accountId);
        resolve(askAfterMs);
      };
      const timer = setTimeout(wake, Math.min(mostMs, HELD_MS)).unref();
      waiting.add(wake);
    });
  }
}
