/** The lines of the room chat on the page: the newest stand in the race for a few seconds, the open chat shows all. */
import { setShown } from '@/base/dom/elements';
import { html, setHtml } from '@/base/dom/html';
import { mentionHtml, mentionsMe } from '@/social/chat/mentions';
import type { ChatEvent } from '../relay/relayRecords';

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
    const { mid, id, n, x, bc } = message;
    const called = message.mn?.map((name) => ({ n: name })) ?? [];
    if (this.lines.some((line) => line.message.mid === mid)) return false;
    const element = document.createElement('li');
    element.className = id === me.id ? 'me' : mentionsMe(called, me.name, bc) ? 'tome' : '';
    element.translate = false;
    setHtml(element, html`<b style="--hue:${nameHue(n)}">${n}</b> ${mentionHtml(x, called, me.name, bc)}`);
    this.list.append(element);
    this.lines.push({ message, element, at: performance.now() });
    if (this.lines.length > MOST.kept) this.lines.shift()?.element.remove();
    return true;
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

  /** Only what has just come. */
  showNewest(): void {
    const now = performance.now();
    const newest = this.lines.slice(-MOST.inRace);
    for (const line of this.lines) {
      const ageMs = now - line.at;
      setShown(line.element, ageMs < LINE_MS.shown && newest.includes(line));
      line.element.classList.toggle('old', ageMs > LINE_MS.fading);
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
