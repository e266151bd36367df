// The table of the chat's lines, with their pictures. Lines are kept for a week, and in each channel only the latest.
import { type ChatMessage, LINES_KEPT } from '@/social/chat/chatRecords';
import type { BackEnd } from '../../../BackEnd';
import { TALK_AROUND } from '../../../online/reports';
import { DAY_MS, MINUTE_MS } from '../../../time/calendar';
import { addMentions } from './chatMentions';

/**
 * The age counts when reading as well as when clearing up, while the number is kept by each new
 * line in its channel.
 */
const KEPT = { ms: LINES_KEPT.days * DAY_MS, inChannel: 200 } as const;
const ID_DIGITS = 12;
const REPEATS_WITHIN_MS = 2 * MINUTE_MS;

/** What a call or a giveaway shows, as far as it stays the same. */
export interface Card {
  mode?: string;
  size?: number;
  code?: string;
  /** How a call ended. */
  end?: 'go' | 'end';
  /** The giveaway's id. */
  drop?: string;
}

/**
 * Only what is needed to make room for it. The data lies in its own table, so that reading lines
 * does not load it.
 */
export interface Picture {
  w: number;
  h: number;
  mime: string;
}

export interface Line {
  seq: number;
  id: string;
  channel: string;
  accountId: number;
  at: number;
  kind: ChatMessage['k'];
  text: string;
  lang: string;
  replyTo: string | null;
  broadcast: 'all' | 'here' | null;
  card: Card | null;
  picture: Picture | null;
  /** Only the staff still sees it. */
  deleted: boolean;
  /** The staff has let it stand after a review. */
  approved: boolean;
}

type Needed = 'channel' | 'accountId' | 'kind';

/**
 * Three fields must be given; the others fall back on the defaults in `addLine`. `seq`, `id` and
 * `at` cannot be given at all, since they are made there.
 */
export interface NewLine extends Pick<Line, Needed>, Partial<Omit<Line, Needed | 'seq' | 'id' | 'at'>> {
  /** The accounts that it names. */
  named?: readonly number[];
  pictureData?: string;
}

export function addLine(backEnd: BackEnd, { named = [], pictureData, ...line }: NewLine): Line {
  const { store, clock, random } = backEnd;
  const id = random.hex(ID_DIGITS);
  const rest = {
    text: '',
    lang: '',
    replyTo: null,
    broadcast: null,
    card: null,
    picture: null,
    deleted: false,
    approved: false,
  };
  // `id` and `at` stand last, so that nothing in the line can replace them.
  const row = { ...rest, ...line, id, at: clock.now() };
  // The line, its picture, its mentions and the trimming come about together or not at all.
  return store.transaction(() => {
    const seq = store.insert('chat_messages', row);
    if (pictureData) store.insert('chat_pictures', { messageId: id, data: pictureData });
    addMentions(backEnd, id, named);
    // The offset finds the 201st line from the end, and it goes with all before it. In a channel
    // with 200 or fewer the inner query is empty, and nothing is deleted. Lines marked as deleted
    // take up places too.
    store.run`
      DELETE FROM chat_messages WHERE channel = ${row.channel} AND seq <= (
        SELECT seq FROM chat_messages WHERE channel = ${row.channel} ORDER BY seq DESC LIMIT 1 OFFSET ${KEPT.inChannel})`;
    return { ...row, seq };
  });
}

/** Oldest first. */
export function latestLines({ store, clock }: BackEnd, channel: string, count: number): Line[] {
  // Takes the newest by sorting backwards, and the turn below puts them in reading order. Lines
  // past their age are left out even if they have not been cleared away yet.
  const lines = store.all<Line>`
    SELECT * FROM chat_messages
    WHERE channel = ${channel} AND NOT deleted AND at > ${clock.now() - KEPT.ms} ORDER BY seq DESC LIMIT ${count}`;
  return lines.reverse();
}

/**
 * The id must belong to that very channel. Deleted lines are found too, so callers have to look at
 * `deleted` themselves.
 */
export function lineById({ store }: BackEnd, channel: string, id: string): Line | null {
  return store.get<Line>`SELECT * FROM chat_messages WHERE id = ${id} AND channel = ${channel}` ?? null;
}

/**
 * Only a mark: the row stays, so that `approveLine` can bring it back.
 */
export function deleteLine({ store }: BackEnd, { seq }: Line): void {
  store.run`UPDATE chat_messages SET deleted = 1 WHERE seq = ${seq}`;
}

/** A review has brought it back. */
export function approveLine({ store }: BackEnd, id: string): void {
  store.run`UPDATE chat_messages SET deleted = 0, approved = 1 WHERE id = ${id}`;
}

/** Answers the channels in which there were any. */
export function deleteLinesOf({ store }: BackEnd, accountId: number): string[] {
  // Lines deleted earlier count too, so a channel may be named in which nothing changes now.
  const channels = store.column<string>`SELECT DISTINCT channel FROM chat_messages WHERE account_id = ${accountId}`;
  store.run`UPDATE chat_messages SET deleted = 1 WHERE account_id = ${accountId}`;
  return channels;
}

/**
 * Replaces the card as a whole; fields that are not passed are lost.
 */
export function saveCard({ store }: BackEnd, id: string, card: Card): void {
  store.run`UPDATE chat_messages SET card = ${card} WHERE id = ${id}`;
}

/**
 * The same words by the same account in the same channel within two minutes, with "Oi" and "OI" as
 * equals. Ask before `addLine`, or the new line will find itself. Deleted lines count as said.
 */
export function hasSaidLately({ store, clock }: BackEnd, { channel, accountId, text }: NewLine): boolean {
  return (
    store.count`
      SELECT COUNT(*) FROM chat_messages WHERE channel = ${channel} AND account_id = ${accountId}
      AND at > ${clock.now() - REPEATS_WITHIN_MS} AND LOWER(text) = LOWER(${text})` > 0
  );
}

/**
 * Each half is sorted and cut by itself, the earlier one backwards so that the nearest lines
 * remain; the outer order then joins them for reading. The one extra place before is for the line
 * itself. Deleted lines are included.
 */
export function talkAround({ store }: BackEnd, { channel, seq }: Line): { n: string; x: string }[] {
  return store.all`
    SELECT name AS n, text AS x FROM (
      SELECT * FROM (
        SELECT seq, account_id, text FROM chat_messages
        WHERE channel = ${channel} AND seq <= ${seq} ORDER BY seq DESC LIMIT ${TALK_AROUND.before + 1})
      UNION SELECT * FROM (
        SELECT seq, account_id, text FROM chat_messages
        WHERE channel = ${channel} AND seq > ${seq} ORDER BY seq LIMIT ${TALK_AROUND.after})
    ) JOIN accounts ON accounts.id = account_id ORDER BY seq`;
}

export function pictureData({ store }: BackEnd, id: string): string | undefined {
  return store.column<string>`SELECT data FROM chat_pictures WHERE message_id = ${id}`[0];
}

/** With a channel that has ended. */
export function forgetChannel({ store }: BackEnd, channel: string): void {
  store.run`DELETE FROM chat_messages WHERE channel = ${channel}`;
}

/**
 * Uses the same age as `latestLines`, so what goes here had already vanished from what players
 * read.
 */
export function forgetOldLines({ store, clock }: BackEnd): boolean {
  return store.deleteSome`DELETE FROM chat_messages WHERE at < ${clock.now() - KEPT.ms}`;
}
