/** The lines of the room chat on the page: the newest stand in the race for a few seconds, the open chat shows all. */
import { setShown } from '@/base/dom/elements';
import { html, setHtml } from '@/base/dom/html';
import type { ChatEvent } from '@/online/relay/relayRecords';
import type { ChatDrop } from '@/social/chat/chatRecords';
import { mentionHtml, mentionsMe } from '@/social/chat/mentions/mentions';
import { isDropOpen } from '@/social/chat/staffDrops';

export type ChatMessage = Extract<ChatEvent, { a: 'msg' }>;

const MOST = { kept: 30, inRace: 5 } as const;
/** How long a line stands in the race, and from when on it fades. */
const LINE_MS = { shown: 9000, fading: 7500 } as const;
/** What was read in the open chat stays a moment after it closes. */
const READ_AGE_MS = 6500;
const NAME_HUES = [268, 200, 140, 40, 330, 20, 180, 90] as const;

interface Line {
  readonly message: ChatMessage;
  readonly element: HTMLElement;
  at: number;
}

/** Everybody keeps one colour, in every room. */
export function nameHue(name: string): number {
  let sum = 7;
  for (const character of name.toLowerCase()) sum = (Math.imul(sum, 31) + character.charCodeAt(0)) >>> 0;
  return NAME_HUES[sum % NAME_HUES.length];
}

export class ChatLog {
  private lines: Line[] = [];

  constructor(private readonly list: HTMLElement) {}

  get isEmpty(): boolean {
    return this.lines.length === 0;
  }

  /** Answers whether the line is new. */
  add(message: ChatMessage, me: { id: number; name: string }): boolean {
    const { mid, id, n, x, bc, d } = message;
    const called = message.mn?.map((name) => ({ n: name })) ?? [];
    if (this.lines.some((line) => line.message.mid === mid)) return false;
    const element = document.createElement('li');
    element.className = id === me.id ? 'me' : mentionsMe(called, me.name, bc) ? 'tome' : '';
    element.translate = false;
    element.classList.toggle('is-drop', d !== undefined);
    const words = d ? html`<div class="rc-dp"></div>` : mentionHtml(x, called, me.name, bc);
    setHtml(element, html`<b style="--hue:${nameHue(n)}">${n}</b> ${words}`);
    this.list.append(element);
    this.lines.push({ message, element, at: performance.now() });
    if (this.lines.length > MOST.kept) this.lines.shift()?.element.remove();
    return true;
  }

  /** The staff's giveaways, each with the place for its card. */
  get drops(): { drop: ChatDrop; place: Element }[] {
    return this.lines.flatMap(({ message: { d }, element }) =>
      d && element.lastElementChild ? [{ drop: d, place: element.lastElementChild }] : [],
    );
  }

  /** Takes away what these players have said. */
  forget(isUnwanted: (message: ChatMessage) => boolean): void {
    for (const { message, element } of this.lines) if (isUnwanted(message)) element.remove();
    this.lines = this.lines.filter(({ message }) => !isUnwanted(message));
  }

  messageAt(target: Element): ChatMessage | undefined {
    return this.lines.find(({ element }) => element.contains(target))?.message;
  }

  showAll(): void {
    for (const { element } of this.lines) {
      setShown(element, true);
      element.classList.remove('old');
    }
    this.list.scrollTop = this.list.scrollHeight;
  }

  /** Only what has just come, and what can still be claimed. */
  showNewest(): void {
    const now = performance.now();
    const isWanted = ({ message: { d } }: Line) => d !== undefined && isDropOpen(d);
    const newest = this.lines.filter((line) => now - line.at < LINE_MS.shown || isWanted(line)).slice(-MOST.inRace);
    for (const line of this.lines) {
      setShown(line.element, newest.includes(line));
      line.element.classList.toggle('old', now - line.at > LINE_MS.fading && !isWanted(line));
    }
  }

  keepAfterReading(): void {
    const readAt = performance.now() - READ_AGE_MS;
    for (const line of this.lines) line.at = Math.max(line.at, readAt);
  }

  clear(): void {
    this.lines = [];
    this.list.replaceChildren();
  }
}
