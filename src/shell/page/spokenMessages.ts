/**
 * Tells screen readers what a screen answers to a press. They read out what changes in a live region, but not all of
 * them a text that comes into the page together with its region, as it does wherever a screen is drawn anew. Such a
 * text is marked `data-spoken` instead, and repeated in a region that has been there from the start.
 */
import { isLaidOut, pageRoot } from '@/base/dom/elements';
import { html, setHtml } from '@/base/dom/html';

const MESSAGE = '[data-spoken]';

export function installSpokenMessages(): void {
  const observer = new MutationObserver((records) => speak(...newMessages(records)));
  observer.observe(pageRoot(), { childList: true, subtree: true });
}

/** Says what these show, or these words; also when they are the same as before. */
export function speak(...messages: (Node | string)[]): void {
  const words = messages.map((message) => (typeof message === 'string' ? message : wordsOf(message))).join(' ');
  const region = document.getElementById('spoken');
  if (region && words) setHtml(region, html`<span>${words}</span>`);
}

/** What shows now, and did not say the same before it was drawn anew. */
function newMessages(records: readonly MutationRecord[]): Element[] {
  const gone = new Set(records.flatMap(({ removedNodes }) => [...removedNodes]));
  // A dialog that opens is moved to the end of the page, and says nothing new by that.
  const isMoved = (node: Node) => gone.has(node) && node.isConnected;
  const come = records.flatMap(({ addedNodes }) => [...addedNodes]).filter((node) => !isMoved(node));
  const rewritten = records.flatMap(({ target }) => (target as Element).closest(MESSAGE) ?? []);
  const drawn = new Set([...messagesIn(come), ...rewritten]);
  if (drawn.size === 0) return [];
  const replaced = messagesIn([...gone].filter((node) => !node.isConnected)).filter((message) => !drawn.has(message));
  const known = new Set(replaced.map(wordsOf));
  return [...drawn].filter((message) => message.isConnected && isLaidOut(message) && !known.has(wordsOf(message)));
}

function messagesIn(nodes: readonly Node[]): Element[] {
  const elements = nodes.filter((node) => node instanceof Element);
  return elements.flatMap((element) => [
    ...(element.matches(MESSAGE) ? [element] : []),
    ...element.querySelectorAll(MESSAGE),
  ]);
}

/** Amounts of money have a wording of their own, and pictures may have none. */
function wordsOf(node: Node): string {
  if (!(node instanceof Element)) return node.nodeValue ?? '';
  if (node.getAttribute('aria-hidden') === 'true') return '';
  const words = node.getAttribute('aria-label') ?? [...node.childNodes].map(wordsOf).join(' ');
  return words
    .replace(/\s+/g, ' ')
    .replace(/ (?=[.,:;!?])/g, '')
    .trim();
}
