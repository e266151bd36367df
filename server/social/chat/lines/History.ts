// What somebody who opens a channel reads first. After a restart everybody opens the global one at once, so its latest
// lines are put together once for all of them.
import type { ChatMessage } from '@/social/chat/chatRecords';
import type { BackEnd } from '../../../BackEnd';
import { SECOND_MS } from '../../../time/calendar';
import { strangersTo } from '../../blocks';
import type { Channel } from '../channels';
import { dropView } from '../drops/drops';
import { type Line, latestLines } from './chatLines';
import { messagesOf } from './chatMessages';

const LINES_SHOWN = 60;
/** A name or a tag that changes meanwhile may be shown as it was. */
const KEPT_MS = SECOND_MS;

type Shown = readonly { line: Line; message: ChatMessage }[];

export class History {
  private readonly kept = new Map<string, { at: number; shown: Shown }>();

  constructor(private readonly backEnd: BackEnd) {}

  /** Something has changed there. */
  forget(channel: string): void {
    this.kept.delete(channel);
  }

  /** Oldest first, without the lines of those with whom the reader has a block. */
  read(channel: Channel, readerId: number): ChatMessage[] {
    const strangers = strangersTo(this.backEnd, readerId);
    return this.shownIn(channel)
      .filter(({ line }) => !strangers.has(line.accountId))
      .map(({ line: { card }, message }) =>
        card?.drop ? { ...message, d: dropView(this.backEnd, card.drop, readerId) ?? undefined } : message,
      );
  }

  private shownIn({ name, kind }: Channel): Shown {
    const now = this.backEnd.clock.now();
    const kept = this.kept.get(name);
    if (kept && Math.abs(now - kept.at) < KEPT_MS) return kept.shown;
    const lines = latestLines(this.backEnd, name, LINES_SHOWN);
    const messages = messagesOf(this.backEnd, lines);
    const shown = lines.map((line, index) => ({ line, message: messages[index] }));
    if (kind === 'global' || kind === 'influ') this.kept.set(name, { at: now, shown });
    return shown;
  }
}
