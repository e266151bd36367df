/** Up to when each player on this device has read each channel: what came later is new to them. */
import { isFiniteNumber } from '@/base/fields';
import { readRecord, writeJson } from '@/base/storage';
import type { ChatMessage } from '../../chat/chatRecords';

const KEY = 'corvena.chatSeen';
const MOST_MARKS = 20;

const markOf = (player: string, ch: string): string => `${player}:${ch}`;

function loadMarks(): Map<string, number> {
  return new Map(Object.entries(readRecord(KEY)).filter((mark): mark is [string, number] => isFiniteNumber(mark[1])));
}

/** In epoch ms; 0 for a channel that was never on screen. */
export function seenAt(player: string, ch: string): number {
  return loadMarks().get(markOf(player, ch)) ?? 0;
}

/** Up to where a channel's messages go. Whoever has seen an empty one has seen its beginning. */
export const newestAt = (messages: readonly ChatMessage[]): number => messages.at(-1)?.at ?? 1;

export function markSeen(player: string, ch: string, at: number): void {
  const marks = loadMarks();
  const mark = markOf(player, ch);
  if (at <= (marks.get(mark) ?? 0)) return;
  marks.set(mark, at);
  const newest = [...marks].sort(([, a], [, b]) => b - a).slice(0, MOST_MARKS);
  writeJson(KEY, Object.fromEntries(newest));
}
