// Who is called by name in a line ("@Ana"), and the table of those calls, from which a player who was away learns later.
import { type Account, accountByName, isStaffLead } from '../../../account/accounts';
import type { BackEnd } from '../../../BackEnd';
import { isBlocked } from '../../blocks';
import { type Channel, channelCalled, closedFor } from '../channels';

const MOST_LISTED = 50;
/** So many players can be told by one line. */
const MOST_NAMED = 5;

/** An address such as "eu@ana" calls nobody. */
const UNJOINED = String.raw`(?<![\p{L}\p{N}_.@-])`;
const WORD_ENDS = String.raw`(?![\p{L}\p{N}_])`;
const TYPED_NAME = new RegExp(String.raw`${UNJOINED}@([\w.\- \u00c0-\u00ff]{3,16})`, 'gu');
const EVERYBODY = new RegExp(String.raw`(?<!\S)@(?:(all|todos)|here|aqui)${WORD_ENDS}`, 'giu');

const callOf = (name: string): RegExp =>
  new RegExp(`${UNJOINED}@${name.replace(/[.*+?^${}()|[\]\\]/g, String.raw`\$&`)}${WORD_ENDS}`, 'giu');

/** A name may have blanks, and the line goes on after it: "Ana", "Ana vem", "Ana vem logo". */
function beginningsOf(words: string): string[] {
  const all = words.trim().split(' ');
  return all.map((_, index) =>
    all
      .slice(0, index + 1)
      .join(' ')
      .replace(/[.-]+$/, ''),
  );
}

interface CallToAll {
  broadcast: 'all' | 'here' | null;
  /** The line without the calls, for the word filter, which would take each for a way to reach somebody elsewhere. */
  rest: string;
}

interface Calls extends CallToAll {
  /** Who is told. */
  named: number[];
}

/** Only the heads of the staff call everybody; in anybody else's line the word is no call. */
export function callToAll(writer: Account | null, text: string): CallToAll {
  const calls = writer && isStaffLead(writer) ? [...text.matchAll(EVERYBODY)] : [];
  if (calls.length === 0) return { broadcast: null, rest: text };
  return { broadcast: calls.some(([, all]) => all) ? 'all' : 'here', rest: text.replace(EVERYBODY, ' ') };
}

/** @param picked the names that the writer chose from the game's list; others that they typed tell nobody */
export function callsIn(
  backEnd: BackEnd,
  { channel, writer, text }: { channel: Channel; writer: Account; text: string },
  picked: readonly string[],
): Calls {
  const called = (names: readonly string[]) => names.flatMap((name) => accountByName(backEnd, name) ?? []);
  const isCalled = ({ name }: Account) => callOf(name).test(text);
  const hears = ({ id }: Account) =>
    id !== writer.id && !isBlocked(backEnd, writer.id, id) && closedFor(backEnd, channel, id) === null;
  const chosen = called(picked).filter(isCalled);
  const typed = called([...text.matchAll(TYPED_NAME)].flatMap(([, words]) => beginningsOf(words)));

  // Of "Ana" and "Ana 2" the longer one is meant.
  const names = [...chosen, ...typed].map(({ name }) => name).sort((a, b) => b.length - a.length);
  const unnamed = names.reduce((rest, name) => rest.replace(callOf(name), ' '), text);
  const { broadcast, rest } = callToAll(channel.kind === 'dm' ? null : writer, unnamed);
  return {
    named: [...new Set(chosen.filter(hears).map(({ id }) => id))].slice(0, MOST_NAMED),
    broadcast,
    rest,
  };
}

export function addMentions({ store }: BackEnd, messageId: string, accountIds: readonly number[]): void {
  for (const accountId of accountIds) store.insert('chat_mentions', { messageId, accountId });
}

/** The accounts that each of the lines names, in the order in which it names them. */
export function namedIn({ store }: BackEnd, lines: readonly { id: string }[]): Map<string, number[]> {
  const named = new Map<string, number[]>();
  for (const { id } of lines) {
    const ids = store.column<number>`SELECT account_id FROM chat_mentions WHERE message_id = ${id} ORDER BY id`;
    if (ids.length > 0) named.set(id, ids);
  }
  return named;
}

interface Mention {
  id: string;
  /** The channel. */
  ch: string;
  from: string;
  /** The text. */
  x: string;
  seen: boolean;
}

const mayRead = (backEnd: BackEnd, accountId: number) => {
  const open = new Map<string, boolean>();
  return ({ ch }: { ch: string }) => {
    const channel = channelCalled(ch);
    const isOpen = open.get(ch) ?? (channel !== null && closedFor(backEnd, channel, accountId) === null);
    open.set(ch, isOpen);
    return isOpen;
  };
};

/** The latest calls of the player, the oldest first. In a conversation its own mark tells of new lines. */
export function mentionsOf(backEnd: BackEnd, accountId: number): Mention[] {
  const latest = backEnd.store.all<Mention & { by: number }>`
    SELECT line.id, channel AS ch, name AS "from", text AS x, seen, line.account_id AS by
    FROM chat_mentions AS mention
    JOIN chat_messages AS line ON line.id = message_id
    JOIN accounts ON accounts.id = line.account_id
    WHERE mention.account_id = ${accountId} AND NOT deleted AND channel NOT GLOB 'dm-*'
    ORDER BY mention.id DESC LIMIT ${MOST_LISTED}`;
  return latest
    .filter(mayRead(backEnd, accountId))
    .filter(({ by }) => !isBlocked(backEnd, accountId, by))
    .map(({ by: _, ...mention }) => mention)
    .reverse();
}

export function unseenMentions(backEnd: BackEnd, accountId: number): number {
  return mentionsOf(backEnd, accountId).filter(({ seen }) => !seen).length;
}

export function markMentionsSeen({ store }: BackEnd, accountId: number): void {
  store.run`UPDATE chat_mentions SET seen = 1 WHERE account_id = ${accountId} AND NOT seen`;
}

/** What the staff last told everybody, as far as the player may read it. */
export function latestNotice(backEnd: BackEnd, accountId: number): Omit<Mention, 'seen'> | null {
  const notices = backEnd.store.all<Omit<Mention, 'seen'>>`
    SELECT line.id, channel AS ch, name AS "from", text AS x FROM chat_messages AS line
    JOIN accounts ON accounts.id = account_id
    WHERE broadcast = 'all' AND NOT deleted AND account_id <> ${accountId} ORDER BY seq DESC LIMIT ${MOST_LISTED}`;
  return notices.find(mayRead(backEnd, accountId)) ?? null;
}
