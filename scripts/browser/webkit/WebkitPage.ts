// A page in WebKit that follows the orders which the workbench and the walks give to a page of Playwright's.
import { EventEmitter } from 'node:events';
import { writeFileSync } from 'node:fs';
import { setTimeout as sleep } from 'node:timers/promises';
import type { Aim } from '../pressing/inPage/sight';
import type { WebkitWindow } from './webkitDriver';

/**
 * Also the least time a click takes, since it needs two looks that agree.
 */
const LOOK_AGAIN_MS = 100;
/** Without tags, so that nothing runs in it. */
const EMPTY_PLACE = '/nothing-here';

/** Runs an expression in the page. What went wrong there since the last order comes along. */
const RUN = `const [expression, done] = arguments;
const problems = () => (window.pageProblems ?? []).splice(0);
(async () => (0, eval)(expression))().then(
  (value) => done({ value, problems: problems() }),
  (fault) => done({ fault: String(fault) + '\\n' + fault?.stack, problems: problems() }),
);`;

/**
 * Runs first among the init scripts, so it hears faults in the later ones. Its array also serves
 * `goto` as the sign that the new document has begun.
 */
const WATCH = `window.pageProblems = [];
addEventListener('error', ({ error, message }) => pageProblems.push(message + '\\n' + error?.stack));
addEventListener('unhandledrejection', ({ reason }) => pageProblems.push(reason + '\\n' + reason?.stack));
console.error = (...words) => pageProblems.push(words.join(' '));`;

/**
 * What `RUN` hands to `done`: a value or a fault, and in both cases the problems gathered since
 * the last order, which are thereby cleared in the page.
 */
interface Outcome {
  value?: unknown;
  fault?: string;
  problems: string[];
}

/**
 * A function travels as its source text, so it can use nothing from the scope around it, only its
 * one argument and what the page has.
 */
type Work = string | ((value: never) => unknown);
type Patience = { timeout?: number };

/**
 * `(n) => n + 1` with 2 becomes `((n) => n + 1)(2)`. The value must survive JSON; a string is sent
 * as it stands and ignores the value.
 */
function expressionOf(work: Work, value: unknown): string {
  return typeof work === 'string' ? work : `(${work})(${JSON.stringify(value)})`;
}

/** As text, since the test runner would rewrite the import for Node. */
const aimAt = (selector: string): string => `import('/scripts/browser/pressing/inPage/sight.ts').then((sight) => {
  const element = document.querySelector(${JSON.stringify(selector)});
  return element && sight.bringIntoView(element);
})`;

/** In the page. */
function isInState({ selector, state }: { selector: string; state: string }): boolean {
  const element = document.querySelector(selector);
  const shows = element?.checkVisibility({ visibilityProperty: true }) === true && element.getClientRects().length > 0;
  // A missing element counts as hidden as well as detached. An unknown state is never reached, so
  // waiting for it ends in the timeout.
  return { attached: element !== null, detached: element === null, visible: shows, hidden: !shows }[state] === true;
}

/**
 * Problems in the page are heard only when an order is answered: `evaluate` brings them along and
 * emits them as `pageerror`, console errors included. Those that come after the last order stay
 * unheard.
 */
export class WebkitPage extends EventEmitter {
  private readonly initScripts = [WATCH];
  private patienceMs = 30_000;

  readonly mouse = { click: (x: number, y: number) => this.pressAt(x, y) };
  readonly touchscreen = { tap: (x: number, y: number) => this.pressAt(x, y) };

  constructor(private readonly window: WebkitWindow) {
    super();
  }

  setDefaultTimeout(ms: number): void {
    this.patienceMs = ms;
  }

  async setViewportSize(size: { width: number; height: number }): Promise<void> {
    await this.window.order('POST', '/window/rect', size);
  }

  /**
   * Takes effect at the next `goto`; the page that is open now does not run it.
   */
  async addInitScript(work: Work, value?: unknown): Promise<void> {
    this.initScripts.push(expressionOf(work, value));
  }

  /** WebDriver can run nothing before a page's own scripts, so the page is written anew, with ours at its head. */
  async goto(url: string, { waitUntil = 'load' } = {}): Promise<void> {
    // An empty page of the same origin lets the script below fetch the address and put it in the
    // location bar. It also removes the last page's `pageProblems`, which would end the first wait
    // too early.
    await this.window.order('POST', '/url', { url: new URL(EMPTY_PLACE, url).href });
    const scripts = this.initScripts.map((script) => `<script>${script}</script>`).join('');
    await this.evaluate(
      async ([address, first]: string[]) => {
        const page = await (await fetch(address)).text();
        history.replaceState(null, '', address);
        // Put off, so that this order is answered before the document that it runs in is replaced.
        setTimeout(() => {
          document.open();
          // The replacement is a function because a plain string would have `$&` and the like in
          // the scripts expanded. Only a bare `<head>` is found; without one the wait for
          // `pageProblems` runs out.
          document.write(page.replace('<head>', () => `<head>${first}`));
          document.close();
        });
      },
      [url, scripts],
    );
    // Must come before the look at `readyState`, which may still be that of the empty page. An
    // empty array is truthy, so this ends as soon as the first script has run.
    await this.waitForFunction('window.pageProblems');
    if (waitUntil === 'load') await this.waitForFunction('document.readyState === "complete"');
  }

  async evaluate(work: Work, value?: unknown): Promise<unknown> {
    const args = [expressionOf(work, value)];
    const outcome = await this.window.order<Outcome>('POST', '/execute/async', { script: RUN, args });
    // Emitted before the fault is thrown, so whoever catches it already has the problems that led
    // up to it.
    for (const problem of outcome.problems) this.emit('pageerror', new Error(problem));
    if (outcome.fault) throw new Error(outcome.fault);
    return outcome.value;
  }

  /**
   * An undefined `timeout`, as `waitForSelector` may pass on, means the page's own patience. An
   * expression that throws ends the wait at once.
   */
  async waitForFunction(work: Work, value?: unknown, { timeout = this.patienceMs }: Patience = {}): Promise<void> {
    const expression = expressionOf(work, value);
    const giveUpAt = performance.now() + timeout;
    while (performance.now() < giveUpAt) {
      // What is waited for may be an object that the driver cannot hand over.
      if (await this.evaluate(`(async () => Boolean(await (${expression})))()`)) return;
      await sleep(LOOK_AGAIN_MS);
    }
    throw new Error(`WebKit waited in vain for ${expression}`);
  }

  async waitForSelector(selector: string, { state = 'visible', timeout }: Patience & { state?: string } = {}) {
    await this.waitForFunction(isInState, { selector, state }, { timeout });
  }

  waitForTimeout(ms: number): Promise<void> {
    return sleep(ms);
  }

  /** Once it stands still and nothing lies over it. */
  async click(selector: string): Promise<void> {
    const giveUpAt = performance.now() + this.patienceMs;
    for (let before = ''; ; ) {
      const aim = (await this.evaluate(aimAt(selector))) as Aim | null;
      const now = JSON.stringify(aim);
      // The first look never presses, as `before` is still empty. With x at 10, 14 and 14 the
      // third look does. A missing element gives null, whose `covered` is undefined, so the search
      // goes on.
      if (aim?.covered === null && now === before) return this.pressAt(aim.x, aim.y);
      if (performance.now() > giveUpAt) throw new Error(`WebKit cannot press ${selector}: ${now}`);
      before = now;
      await sleep(LOOK_AGAIN_MS);
    }
  }

  /**
   * The same function under another name; it needs to be called on the page, for the sake of
   * `this`.
   */
  tap = this.click;

  check = this.click;

  async fill(selector: string, text: string): Promise<void> {
    await this.waitForSelector(selector);
    await this.evaluate(
      ([wanted, value]: string[]) => {
        const field = document.querySelector<HTMLInputElement>(wanted);
        field?.focus();
        if (field) field.value = value;
        // Setting `value` from a script fires no event, so listeners, also those further up the
        // tree, would miss the new text.
        field?.dispatchEvent(new Event('input', { bubbles: true }));
      },
      [selector, text],
    );
  }

  async addStyleTag({ content }: { content: string }): Promise<void> {
    await this.evaluate(
      (text: string) => document.head.append(Object.assign(document.createElement('style'), { textContent: text })),
      content,
    );
  }

  locator(selector: string) {
    // Looks the element up anew for every call and hands it over inside the page, as a live
    // element cannot pass through JSON.
    const onElement = async (work: string): Promise<unknown> => {
      await this.waitForSelector(selector, { state: 'attached' });
      return this.evaluate(`(${work})(document.querySelector(${JSON.stringify(selector)}))`);
    };
    return {
      evaluate: (work: Work) => onElement(String(work)),
      scrollIntoViewIfNeeded: () => onElement("(element) => element.scrollIntoView({ block: 'center' })"),
    };
  }

  /**
   * Reads only `path`; the `style` and `scale` that `photograph` gives are ignored here.
   */
  async screenshot({ path }: { path?: string } = {}): Promise<Buffer> {
    const picture = Buffer.from(await this.window.order<string>('GET', '/screenshot'), 'base64');
    if (path) writeFileSync(path, picture);
    return picture;
  }

  async close(): Promise<void> {
    await this.window.close();
    // Frees the drawing slot that `openPage` took and strikes the page off the browser's list, so
    // it comes once the window is gone.
    this.emit('close');
  }

  private async pressAt(x: number, y: number): Promise<void> {
    // Whole pixels from the window's top left corner: 10.6 becomes 11. Taps come this way too, and
    // reach the page as a mouse.
    const at = { x: Math.round(x), y: Math.round(y), duration: 0, origin: 'viewport' };
    const steps = [
      { type: 'pointerMove', ...at },
      { type: 'pointerDown', button: 0 },
      { type: 'pointerUp', button: 0 },
    ];
    const pointer = { type: 'pointer', id: 'mouse', parameters: { pointerType: 'mouse' }, actions: steps };
    await this.window.order('POST', '/actions', { actions: [pointer] });
  }
}
