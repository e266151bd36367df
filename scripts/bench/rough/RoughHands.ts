// A player without sense or patience: hits keys, taps whatever shows, drags, writes nonsense, turns the phone, puts it
// away and takes it up again. Everything is drawn from one seed.
import type { Random } from '@/base/seededGenerators';
import { resizeHeadlessPage } from '../../../tests/support/game/headlessPage';

const DRIVING = [
  'ArrowUp',
  'ArrowLeft',
  'ArrowRight',
  'ArrowDown',
  'Space',
  'ShiftLeft',
  'KeyA',
  'KeyD',
  'KeyW',
  'KeyS',
];
/**
 * Shares no key with DRIVING, so the driving keys get 20 of the 64 moves to themselves and the
 * rest of the keyboard 8.
 */
const OTHERS = [
  ...'BCEFGHIJKLMNOPQRTUVXYZ'.split('').map((letter) => `Key${letter}`),
  ...'0123456789'.split('').map((digit) => `Digit${digit}`),
  ...['Escape', 'Enter', 'Tab', 'Backspace', 'Backquote', 'Slash', 'F1', 'F2', 'F3', 'Home', 'End', 'Delete'],
];
const SIZES = [
  [844, 390],
  [390, 844],
  [1280, 720],
  [320, 568],
  [1024, 1366],
];
const NONSENSE = [
  '',
  ' ',
  '0',
  '-1',
  '1e99',
  '<b>oi</b>',
  'ÀÉÎõü 🚗🚓',
  "'; --",
  '%00%',
  'a@b.co',
  'segredo-longo',
  'x'.repeat(4000),
];
const LAYERS = '.support:not(.hidden), #app > .screen:not(.hidden)';
const CONTROLS = 'button, a[href], summary, select, input, textarea, [role="button"], [role="tab"], [role="switch"]';
/**
 * File inputs are left out because a script that sets their value to text gets an exception.
 * Checkboxes and radio buttons are reached by taps, through CONTROLS.
 */
const FIELDS = 'select, textarea, input:not([type="radio"], [type="checkbox"], [type="file"], [type="hidden"])';
/**
 * Matched against a control and its ancestors, so a button in a closed dialog counts as hidden
 * too.
 */
const HIDDEN = '.hidden, [hidden], [inert], [aria-hidden="true"], dialog:not([open]), [disabled]';
const LONGEST_HOLD_S = 1.5;

/** As often as each is made. */
const MOVES = [
  ...Array<'drive'>(20).fill('drive'),
  ...Array<'tap'>(24).fill('tap'),
  ...Array<'hitKey'>(8).fill('hitKey'),
  ...(['write', 'write', 'write', 'write', 'drag', 'drag', 'drag', 'drag', 'back', 'back', 'turn', 'putAway'] as const),
];
type Move = (typeof MOVES)[number];

export class RoughHands {
  /** The last moves, to tell what led to a fault. */
  readonly lately: string[] = [];
  private readonly held = new Map<string, number>();

  /**
   * The caller may draw from the same generator. One draw more or fewer anywhere shifts the later
   * choices for a given seed.
   */
  constructor(private readonly random: Random) {}

  /** One move, and the release of the keys that have been held long enough. */
  act(now: number): void {
    // Releases come first, so a key that is due gets its keyup before this move can press it
    // again. A key due at 11.2 s stays down until the first call at or after that time.
    for (const [code, until] of this.held) if (until <= now) this.release(code);
    const move = this.pick(MOVES);
    this.note(move, this.moves[move](now));
  }

  private readonly moves: Record<Move, (now: number) => string> = {
    drive: (now) => this.hold(this.pick(DRIVING), now),
    hitKey: (now) => this.hold(this.pick(OTHERS), now),
    tap: () => {
      const control = this.anyControl();
      if (!control) return 'nothing';
      // Dispatched pointer events bring no click of their own, so focus and click are called as
      // well.
      for (const type of ['pointerdown', 'pointerup']) this.point(type, control);
      control.focus();
      control.click();
      return nameOf(control);
    },
    write: () => {
      const field = this.anyControl(FIELDS) as HTMLInputElement | null;
      if (!field) return 'nowhere';
      if (field instanceof HTMLSelectElement) field.selectedIndex = Math.floor(this.random() * field.options.length);
      else if (field.type === 'range') {
        // Missing bounds become 0 and 100. With min 10, max 50 and a draw of 0.25 the value is 10
        // + 0.25 × 40 = 20.
        const [from, to] = [Number(field.min), Number(field.max || 100)];
        field.value = String(from + this.random() * (to - from));
      } else field.value = this.pick(NONSENSE);
      // A value set by script fires no events; without these two the page's listeners would not
      // hear of the change.
      for (const type of ['input', 'change']) field.dispatchEvent(new Event(type, { bubbles: true }));
      if (this.random() < 0.3) field.form?.requestSubmit();
      return nameOf(field);
    },
    drag: () => {
      const target = this.random() < 0.5 ? this.anyControl() : document.getElementById('game');
      if (!target) return 'nothing';
      this.point('pointerdown', target);
      // The pointer jumps about the window, but each event goes to the element where the drag
      // began.
      for (let moves = 0; moves < 4; moves++) this.point('pointermove', target);
      this.point(this.random() < 0.2 ? 'pointercancel' : 'pointerup', target);
      return nameOf(target);
    },
    back: () => String(window.__corvenaBack?.()),
    turn: () => {
      const [width, height] = this.pick(SIZES);
      resizeHeadlessPage(width, height);
      dispatchEvent(new Event('orientationchange'));
      return `${width} × ${height}`;
    },
    putAway: () => {
      const hidden = !document.hidden;
      // An own property shadows the document's getter. It has to be configurable, since the next
      // putAway defines it again with the opposite value. Both properties are set before the
      // events, so that listeners read the new state.
      Object.defineProperty(document, 'hidden', { value: hidden, configurable: true });
      Object.defineProperty(document, 'visibilityState', { value: hidden ? 'hidden' : 'visible', configurable: true });
      dispatchEvent(new Event(hidden ? 'blur' : 'focus'));
      document.dispatchEvent(new Event('visibilitychange', { bubbles: true }));
      return hidden ? 'hidden' : 'shown';
    },
  };

  private hold(code: string, now: number): string {
    this.key('keydown', code);
    // Pressing a held key again sends a second keydown and replaces its time, which may then come
    // sooner.
    this.held.set(code, now + this.random() * LONGEST_HOLD_S);
    return code;
  }

  private release(code: string): void {
    this.held.delete(code);
    this.key('keyup', code);
  }

  private key(type: string, code: string): void {
    // KeyA gives A, Digit5 gives 5 and Space a blank; a code such as ArrowUp passes unchanged.
    const key = code.replace(/^(Key|Digit)/, '').replace('Space', ' ');
    const target = document.activeElement ?? document.body;
    target.dispatchEvent(new KeyboardEvent(type, { code, key, bubbles: true, cancelable: true }));
  }

  private point(type: string, target: Element): void {
    const at = { clientX: this.random() * innerWidth, clientY: this.random() * innerHeight };
    const pointer = { pointerId: 1, pointerType: this.random() < 0.7 ? 'touch' : 'mouse', isPrimary: true };
    target.dispatchEvent(new PointerEvent(type, { ...at, ...pointer, bubbles: true, cancelable: true }));
  }

  /** Mostly of the dialog or screen on top; a toast or a late tap may lie anywhere. */
  private anyControl(kinds = CONTROLS): HTMLElement | null {
    // The last match in document order counts as the top. With no layer shown, or in one case of
    // ten, the whole document is searched.
    const top = this.random() < 0.9 ? [...document.querySelectorAll(LAYERS)].at(-1) : undefined;
    const shown = [...(top ?? document).querySelectorAll<HTMLElement>(kinds)].filter(
      (control) => !control.closest(HIDDEN) && control.style.display !== 'none',
    );
    return shown.length > 0 ? this.pick(shown) : null;
  }

  private pick<Item>(items: readonly Item[]): Item {
    // The draw must stay below 1: 0.5 of the five SIZES gives index 2, so 1280 × 720. An empty
    // list would give undefined, hence the length check in anyControl.
    return items[Math.floor(this.random() * items.length)];
  }

  private note(move: string, what: string): void {
    this.lately.push(`${move} ${what}`);
    if (this.lately.length > 12) this.lately.shift();
  }
}

const nameOf = (element: Element): string =>
  element.id || `${element.localName}.${element.className} "${element.textContent?.trim().slice(0, 20)}"`;
