// The eyes of the button walk, inside the page: which controls a player could press now, what a press has done, and
// texts that nobody wrote for players.

export interface SeenControl {
  /** The same for the same control of a screen that is drawn anew. */
  key: string;
  /** What controls alike share, such as the cards of a list. */
  family: string;
  /** What the player reads on it. */
  name: string;
  kind: 'press' | 'slide' | 'choose' | 'write';
  /** An option that is chosen already: pressing it again may do nothing. */
  chosen: boolean;
}

export interface Sight {
  controls: SeenControl[];
  /** The screens and dialogs that show, from the lowest to the topmost. */
  layers: string[];
  /** What has changed since the last press; empty when nothing has. */
  effects: string[];
  /** Bare text keys, "undefined", pictures that are missing, and controls without a name. */
  flaws: string[];
}

export interface Aim {
  x: number;
  y: number;
  /** What lies over the control at every point that was tried. */
  covered: string | null;
}

export interface PageProbe {
  /** Waits until the page has come to rest, and looks. */
  look(patienceMs: number): Promise<Sight>;
  /** Brings the control into view; null when it has gone. */
  aim(key: string): Aim | null;
  /** Moves a slider, chooses another entry of a list, or writes into a field. */
  set(key: string): void;
  /** Plugs a gamepad in, presses one of its buttons, and pulls it out again. */
  pressPad(button: number): Promise<void>;
}

declare global {
  interface Window {
    probe: PageProbe;
  }
}

/** The browser receives this function as text, so it may use nothing from outside itself. */
export function installPageProbe(): void {
  const CONTROLS = `button, a[href], summary, select, textarea, input:not([type="hidden"]), [role="button"],
    [role="tab"], [role="switch"], [role="radio"], [role="option"], [role="menuitem"]`;
  const LAYERS = '#app > .screen:not(.hidden), .support:not(.hidden), [role="dialog"]:not(.hidden), dialog[open]';
  const CHOSEN = `[aria-selected="true"], [aria-pressed="true"], [aria-checked="true"], [aria-current], :checked,
    .active, .on, .selected, .is-on`;
  const STATE_CLASSES = /^(active|on|off|selected|is-.*|has-.*|hidden|new|nv-.*|locked|owned|\d.*)$/;
  const QUIET_MS = 180;
  const RESTLESS_AFTER = 3;
  /** The server holds such a request until it has news. Nobody waits for its answer. */
  const HELD_MS = 8000;
  const BAD_TEXT = /\bundefined\b|\bNaN\b|\[object |\bnull\b|\$\{|\{\w+\}|Infinity/;
  const BARE_KEY = /^[a-z][\w-]*(\.[\w-]+){1,5}$/;
  const NO_KEY = /^(v\d|www\.|.*\.(com|br|gg|app|tv|net|live)$)/;
  const SAMPLES: Record<string, string> = {
    email: 'piloto@example.com',
    password: 'segredo-longo',
    number: '5',
    tel: '11999990000',
    date: '2000-01-01',
    url: 'https://example.com/',
    color: '#336699',
  };

  const seen = new Map<string, HTMLElement>();
  /** How often a part has changed while nobody pressed anything: clocks and counters do so by themselves. */
  const ownChanges = new WeakMap<Node, number>();
  let requests = 0;
  const effects = new Set<string>();
  let acting = false;
  let changedAt = performance.now();

  const labelOf = (element: Element | null): string => {
    if (!element) return 'nothing';
    const id = element.id ? `#${element.id}` : '';
    const name = [...element.classList].filter((one) => !STATE_CLASSES.test(one)).slice(0, 2);
    return element.localName + (id || name.map((one) => `.${one}`).join(''));
  };

  /** What happens by itself, such as a poll, is no effect of a press; but these answer one all the same. */
  const ANSWERS = ['scrolled', 'content of div#toast'];
  const ownEffects = new Set<string>();
  const note = (effect: string): void => {
    if (!acting && !ANSWERS.includes(effect)) ownEffects.add(effect);
    if (ownEffects.has(effect)) return;
    changedAt = performance.now();
    effects.add(effect);
  };

  const watcher = new MutationObserver((records) => {
    for (const { target, type, attributeName, addedNodes } of records) {
      const part = type === 'characterData' ? (target.parentNode ?? target) : target;
      if ((part as Element).id === 'toast') {
        if (addedNodes.length > 0) note('content of div#toast');
        continue;
      }
      const alone = ownChanges.get(part) ?? 0;
      if (alone > RESTLESS_AFTER) continue;
      if (!acting) ownChanges.set(part, alone + 1);
      else note(`${type === 'attributes' ? attributeName : 'content'} of ${labelOf(part as Element)}`);
    }
  });
  const watch = () =>
    watcher.observe(document.body, { subtree: true, childList: true, attributes: true, characterData: true });
  if (document.body) watch();
  else addEventListener('DOMContentLoaded', watch);

  const spy = (owner: object, name: string, effect: (...args: never[]) => string): void => {
    const known = Reflect.get(owner, name);
    if (typeof known !== 'function') return;
    Reflect.set(owner, name, function (this: unknown, ...args: never[]) {
      note(effect(...args));
      return known.apply(this, args);
    });
  };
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
  spy(window, 'open', (url: unknown) => `window ${url}`);
  spy(WebSocket.prototype, 'send', () => 'message to the relay');
  spy(Storage.prototype, 'setItem', (key: string) => `stored ${key}`);
  spy(Storage.prototype, 'removeItem', (key: string) => `removed ${key}`);
  spy(Element.prototype, 'requestFullscreen', () => 'full screen');
  spy(HTMLInputElement.prototype, 'click', () => 'file dialog');
  if (navigator.clipboard) spy(Clipboard.prototype, 'writeText', () => 'clipboard');
  // Another tab opens without a word to this page.
  addEventListener('click', ({ target }) => {
    const link = target instanceof Element && target.closest<HTMLAnchorElement>('a[href]');
    if (link) note(`link to ${link.href}`);
  });
  // A list may still glide when the next button is looked for.
  addEventListener('scroll', () => acting && note('scrolled'), { capture: true, passive: true });
  // A tick in a form is seen, though the page's markup stays as it was.
  addEventListener('change', () => acting && note('changed'), { capture: true });

  const shows = (element: Element): boolean =>
    element.checkVisibility({ visibilityProperty: true, opacityProperty: true }) && !element.closest('[inert]');

  const hitAt = (x: number, y: number): Element | null => document.elementFromPoint(x, y);
  const isHit = (element: Element, hit: Element | null): boolean =>
    hit !== null && (element.contains(hit) || hit.closest('label')?.contains(element) === true);

  const inView = (x: number, y: number): boolean => x >= 0 && y >= 0 && x < innerWidth && y < innerHeight;

  const scrollerOf = (element: Element): Element | null => {
    for (let at = element.parentElement; at; at = at.parentElement) {
      const { overflowX, overflowY } = getComputedStyle(at);
      if (/auto|scroll/.test(overflowY) && at.scrollHeight > at.clientHeight + 1) return at;
      if (/auto|scroll/.test(overflowX) && at.scrollWidth > at.clientWidth + 1) return at;
    }
    return null;
  };

  /** Without scrolling: what lies outside the view counts when its pane can be scrolled. */
  const canBeReached = (element: Element): boolean => {
    const box = element.getBoundingClientRect();
    if (box.width < 2 || box.height < 2) return false;
    const [x, y] = [box.left + box.width / 2, box.top + box.height / 2];
    if (inView(x, y) && isHit(element, hitAt(x, y))) return true;
    const pane = scrollerOf(element);
    if (!pane) return false;
    const frame = pane.getBoundingClientRect();
    const hit = hitAt(frame.left + frame.width / 2, frame.top + frame.height / 2);
    return hit !== null && pane.contains(hit);
  };

  const nameOf = (element: HTMLElement): string => {
    const labelled = document.getElementById(element.getAttribute('aria-labelledby') ?? '');
    const [label] = (element as HTMLInputElement).labels ?? [];
    const own = element.ariaLabel || element.textContent || element.title || element.getAttribute('placeholder');
    const name = own || labelled?.textContent || label?.textContent || element.querySelector('img')?.alt || '';
    return name.replace(/\s+/g, ' ').trim().slice(0, 60);
  };

  const kindOf = (element: Element): SeenControl['kind'] => {
    if (element instanceof HTMLSelectElement) return 'choose';
    if (element instanceof HTMLTextAreaElement) return 'write';
    if (!(element instanceof HTMLInputElement)) return 'press';
    if (element.type === 'range') return 'slide';
    return /checkbox|radio|button|submit|file|image/.test(element.type) ? 'press' : 'write';
  };

  const describe = (element: HTMLElement): SeenControl => {
    const owner = element.parentElement?.closest('[id]')?.id ?? '';
    const data = Object.entries(element.dataset).filter(([name]) => !/^(nv|anim)/.test(name));
    const shape = [...element.classList].filter((name) => !STATE_CLASSES.test(name)).join('.');
    const name = nameOf(element);
    const from = `#${owner} ${element.localName}${shape && '.'}${shape}`;
    const values = data.map(([key, value]) => `[${key}=${value}]`).join('');
    return {
      key: element.id ? `#${element.id}` : `${from}${values || `"${name}"`}`,
      family: element.id ? `#${element.id.replace(/\d+/g, '0')}` : `${from}${data.map(([key]) => `[${key}]`).join('')}`,
      name,
      kind: kindOf(element),
      chosen: element.matches(CHOSEN),
    };
  };

  const findControls = (): SeenControl[] => {
    seen.clear();
    const controls: SeenControl[] = [];
    for (const element of document.querySelectorAll<HTMLElement>(CONTROLS)) {
      if (element.matches(':disabled, [aria-disabled="true"]') || !shows(element) || !canBeReached(element)) continue;
      const control = describe(element);
      if (seen.has(control.key)) continue;
      seen.set(control.key, element);
      controls.push(control);
    }
    return controls;
  };

  const findFlaws = (): string[] => {
    const flaws = new Set<string>();
    const texts = document.createTreeWalker(document.body, NodeFilter.SHOW_TEXT);
    while (texts.nextNode()) {
      const text = texts.currentNode.nodeValue?.trim() ?? '';
      const parent = texts.currentNode.parentElement;
      const odd = BAD_TEXT.test(text) || (BARE_KEY.test(text) && !NO_KEY.test(text));
      if (odd && parent && !parent.closest('script, style, template') && shows(parent)) {
        flaws.add(`text "${text.slice(0, 80)}" in ${labelOf(parent)} of ${labelOf(parent.closest('[id]'))}`);
      }
    }
    for (const element of document.querySelectorAll('[title], [aria-label], [placeholder], img[alt]')) {
      for (const name of ['title', 'aria-label', 'placeholder', 'alt']) {
        const text = element.getAttribute(name) ?? '';
        if (BAD_TEXT.test(text) || (BARE_KEY.test(text) && !NO_KEY.test(text))) {
          flaws.add(`${name} "${text.slice(0, 80)}" on ${labelOf(element)} of ${labelOf(element.closest('[id]'))}`);
        }
      }
    }
    for (const image of document.images) {
      if (image.complete && image.naturalWidth === 0 && image.getAttribute('src') && shows(image)) {
        flaws.add(`picture ${image.getAttribute('src')?.slice(0, 80)} missing`);
      }
    }
    for (const [key, element] of seen) if (!nameOf(element)) flaws.add(`no name on ${key}`);
    return [...flaws];
  };

  const pause = (ms: number) => new Promise((resolve) => setTimeout(resolve, ms));

  const plug = (pads: object[]) => {
    Object.defineProperty(navigator, 'getGamepads', { value: () => pads, configurable: true });
    dispatchEvent(new Event(pads.length > 0 ? 'gamepadconnected' : 'gamepaddisconnected'));
  };

  window.probe = {
    async pressPad(button) {
      const buttons = Array.from({ length: 17 }, () => ({ pressed: false, value: 0 }));
      plug([
        { id: 'Walk (STANDARD GAMEPAD)', index: 0, connected: true, mapping: 'standard', axes: [0, 0, 0, 0], buttons },
      ]);
      for (const pressed of [false, true, false]) {
        buttons[button] = { pressed, value: Number(pressed) };
        await pause(250);
      }
      plug([]);
    },
    async look(patienceMs) {
      const giveUpAt = performance.now() + patienceMs;
      do await pause(QUIET_MS / 2);
      while ((requests > 0 || performance.now() - changedAt < QUIET_MS) && performance.now() < giveUpAt);
      const sight = {
        controls: findControls(),
        layers: [...document.querySelectorAll(LAYERS)].filter(shows).map(labelOf),
        effects: [...effects],
        flaws: findFlaws(),
      };
      acting = effects.size === 0;
      return sight;
    },
    aim(key) {
      const element = seen.get(key);
      if (!element?.isConnected || !shows(element)) return null;
      const middle = () => {
        const box = element.getBoundingClientRect();
        return { box, x: box.left + box.width / 2, y: box.top + box.height / 2 };
      };
      const { x, y } = middle();
      if (!inView(x, y) || !isHit(element, hitAt(x, y))) {
        element.scrollIntoView({ block: 'center', inline: 'center', behavior: 'instant' });
      }
      const { box } = middle();
      let covered: string | null = null;
      for (const [across, down] of [
        [0.5, 0.5],
        [0.25, 0.5],
        [0.75, 0.5],
        [0.5, 0.2],
        [0.5, 0.8],
      ]) {
        const at = { x: box.left + box.width * across, y: box.top + box.height * down };
        const hit = hitAt(at.x, at.y);
        if (isHit(element, hit)) {
          watcher.takeRecords();
          effects.clear();
          acting = true;
          changedAt = performance.now();
          return { ...at, covered: null };
        }
        covered ??= inView(at.x, at.y) ? labelOf(hit) : 'the edge of the screen';
      }
      return { x, y, covered };
    },
    set(key) {
      const element = seen.get(key);
      const tell = () => {
        for (const type of ['input', 'change']) element?.dispatchEvent(new Event(type, { bubbles: true }));
      };
      if (element instanceof HTMLSelectElement) {
        element.selectedIndex = (element.selectedIndex + 1) % element.options.length;
        tell();
      } else if (element instanceof HTMLInputElement && element.type === 'range') {
        const before = element.value;
        element.stepUp();
        if (element.value === before) element.stepDown();
        tell();
      } else if (element instanceof HTMLInputElement || element instanceof HTMLTextAreaElement) {
        element.focus();
        element.value = SAMPLES[element.type] ?? 'Noite na serra';
        tell();
      }
    },
  };
}
