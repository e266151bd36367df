// What a press has done, as far as the page can tell: its markup, requests, stored records, links. What changes by
// itself, such as a clock or a poll, is learned while nobody presses, and no longer counts.
import { labelOf } from './sight';

/** The page rests when nothing has changed for so long. */
const QUIET_MS = 180;
/** A part that has changed by itself more often is a clock or a counter. */
const RESTLESS_AFTER = 3;
/** The server holds such a request until it has news. Nobody waits for its answer. */
const HELD_MS = 8000;
/** These answer a press, however late they come. */
const TOAST = 'content of div#toast';
const SCROLLED = 'scrolled';

/** Until the first press there is one: it may have been a press that brought this page. */
const effects = new Set(['page loaded']);
const ownEffects = new Set<string>();
const ownChanges = new WeakMap<Node, number>();
const markup = new MutationObserver((records) => records.forEach(noteChange));
/** From a press until its first effects have been looked at. */
let acting = false;
let changedAt = performance.now();
let requests = 0;

export function watchEffects(): void {
  markup.observe(document.body, { subtree: true, childList: true, attributes: true, characterData: true });
  watchRequests();
  watchCalls();
  watchEvents();
}

export function beginPress(): void {
  markup.takeRecords();
  effects.clear();
  acting = true;
  changedAt = performance.now();
}

/** All since the press began. The first ones end it. */
export function effectsOfPress(): string[] {
  acting = effects.size === 0;
  return [...effects];
}

export async function untilRest(patienceMs: number): Promise<void> {
  const giveUpAt = performance.now() + patienceMs;
  const isRestless = () => requests > 0 || performance.now() - changedAt < QUIET_MS;
  do await new Promise((resolve) => setTimeout(resolve, QUIET_MS / 2));
  while (isRestless() && performance.now() < giveUpAt);
}

function note(effect: string): void {
  if (!acting && effect !== SCROLLED && effect !== TOAST) ownEffects.add(effect);
  if (ownEffects.has(effect)) return;
  changedAt = performance.now();
  effects.add(effect);
}

function noteChange({ target, type, attributeName, addedNodes }: MutationRecord): void {
  const part = target instanceof Element ? target : target.parentElement;
  if (!part) return;
  if (part.id === 'toast') {
    if (addedNodes.length > 0) note(TOAST);
    return;
  }
  const alone = ownChanges.get(part) ?? 0;
  if (alone > RESTLESS_AFTER) return;
  if (acting) note(`${type === 'attributes' ? attributeName : 'content'} of ${labelOf(part)}`);
  else ownChanges.set(part, alone + 1);
}

function watchRequests(): void {
  const { fetch } = window;
  window.fetch = async (...args) => {
    const [what] = args;
    const { pathname } = new URL(what instanceof Request ? what.url : what, document.baseURI);
    if (!pathname.startsWith('/api/')) return fetch(...args);
    const effect = `request ${pathname}`;
    note(effect);
    if (ownEffects.has(effect)) return fetch(...args);
    const sentAt = performance.now();
    requests++;
    try {
      return await fetch(...args);
    } finally {
      requests--;
      if (performance.now() - sentAt > HELD_MS) ownEffects.add(effect);
    }
  };
}

/** What leaves no trace in the markup. */
function watchCalls(): void {
  watchCall(window, 'open', (url: unknown) => `window ${url}`);
  watchCall(WebSocket.prototype, 'send', () => 'message to the relay');
  watchCall(Storage.prototype, 'setItem', (key: string) => `stored ${key}`);
  watchCall(Storage.prototype, 'removeItem', (key: string) => `removed ${key}`);
  watchCall(Element.prototype, 'requestFullscreen', () => 'full screen');
  watchCall(Document.prototype, 'exitFullscreen', () => 'full screen left');
  watchCall(HTMLInputElement.prototype, 'click', () => 'file dialog');
  if (navigator.clipboard) watchCall(Clipboard.prototype, 'writeText', () => 'clipboard');
}

function watchCall(owner: object, name: string, effect: (...args: never[]) => string): void {
  const known = Reflect.get(owner, name);
  if (typeof known !== 'function') return;
  Reflect.set(owner, name, function (this: unknown, ...args: never[]) {
    note(effect(...args));
    return known.apply(this, args);
  });
}

function watchEvents(): void {
  // Another tab opens without a word to this page.
  addEventListener('click', ({ target }) => {
    const link = target instanceof Element && target.closest<HTMLAnchorElement>('a[href]');
    if (link) note(`link to ${link.href}`);
  });
  // A list may still glide when the next button is looked for.
  addEventListener('scroll', () => acting && note(SCROLLED), { capture: true, passive: true });
  // A tick in a form is seen, though the page's markup stays as it was. So is a fold in a screen that redraws itself.
  for (const type of ['change', 'toggle']) addEventListener(type, () => acting && note(type), { capture: true });
}
