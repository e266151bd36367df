/** The editor in which the frame counter is dragged to its place. Nothing is stored until the player saves. */
import { closeDialog, openDialog } from '@/base/dom/dialogs';
import { elById, onClick } from '@/base/dom/elements';
import { html, type Markup } from '@/base/dom/html';
import { mountMarkup } from '@/base/dom/mountMarkup';
import { screenBox } from '@/base/dom/screenBox';
import { clamp } from '@/base/maths';
import { fpsHudPrefs, setFpsHudPrefs, setFpsHudVisible } from '@/hud/fps/fpsHud';
import { type FpsHudPrefs, snapEdgeFraction } from '@/hud/fps/fpsHudPrefs';
import { safeAreaInsets } from '@/shell/safeArea';
import { registerTexts, tr } from '@/shell/text/texts';
import './fpsPlacer.lazy.css';

// Opens a modal editor over the page and lets the real frame counter be dragged, moved with the
// arrow keys or resized in it. Every change goes through `edit`, which applies it without storing;
// the abort handler in `openFpsPlacer` then sets the outcome that `close` has noted. A place is a
// pair of fractions, from 0 to 1, of the area in which the counter's top left corner may lie, so
// it carries over to other screen sizes. For the session the counter itself is moved into the
// dialog, and it must be back in the body before the dialog is removed.
registerTexts({
  'fpsc.small': 'Pequeno',
  'fpsc.medium': 'Médio',
  'fpsc.large': 'Grande',
  'fpsc.reset': 'Padrão',
  'fpsc.edTitle': 'Lugar do FPS',
  'fpsc.edHint': 'Arraste o FPS para onde quiser. Perto da borda ou do meio, ele encaixa.',
  'fpsc.cancel': 'Cancelar',
  'fpsc.save': 'Salvar',
});

/**
 * The first entry is the stored value and also the end of a button's id, as in `fps-size-s`. The
 * settings row uses the same list.
 */
export const FPS_SIZES = [
  ['s', 'fpsc.small'],
  ['m', 'fpsc.medium'],
  ['l', 'fpsc.large'],
] as const;

const MARGIN_PX = 8;
/**
 * Fractions of the free area, not pixels: with 1000 px of free width an arrow key moves the
 * counter by 20 px, and by 100 px with Shift.
 */
const KEY_STEP = { fine: 0.02, coarse: 0.1 } as const;
const ARROWS: Readonly<Record<string, readonly [x: number, y: number]>> = {
  ArrowLeft: [-1, 0],
  ArrowRight: [1, 0],
  ArrowUp: [0, -1],
  ArrowDown: [0, 1],
};

/**
 * Leaves `x` and `y` out altogether; a missing `x` is what marks the default place elsewhere.
 */
export function withoutPlace({ on, k, ms }: FpsHudPrefs): FpsHudPrefs {
  return { on, k, ms };
}

export function openFpsPlacer(onClosed: () => void): void {
  const before = fpsHudPrefs();
  // Read before the dialog opens, since opening it may move the focus.
  const opener = document.querySelector<HTMLElement>(':focus');
  const root = mountMarkup(editorMarkup());
  const counter = setFpsHudVisible(true);
  // Starts as the earlier preferences, so an end that nobody has decided on changes nothing.
  let outcome = before;
  const close = (saved = before): void => {
    outcome = saved;
    closeDialog(root);
  };
  // Outside the dialog it would become inert, like the rest of the page.
  root.append(counter);
  const signal = openDialog(root, { onEscape: close });
  document.body.classList.add('fps-editing');
  // A counter in its default place has no fractions yet, so they are measured from where it now
  // stands. That needs it visible and laid out, hence this late step. Otherwise the empty change
  // only brings the bar and the size buttons up to date.
  edit(before.x === undefined ? presentPlace(counter) : {});

  for (const [k] of FPS_SIZES) onClick(`fps-size-${k}`, () => edit({ k }));
  // Closes at once and drops only the place; a size picked in the editor is kept.
  onClick('fps-editor-reset', () => close(withoutPlace(fpsHudPrefs())));
  onClick('fps-editor-no', close);
  onClick('fps-editor-save', () => close(fpsHudPrefs()));
  followDrag(counter, signal);
  // Listens on the window in the capture phase, so it gets the key before any element in the
  // dialog does. The signal removes it with the dialog.
  addEventListener('keydown', (event) => onKeyDown(event, () => close(fpsHudPrefs())), { signal, capture: true });
  signal.addEventListener('abort', () => {
    // Must come before `root.remove()`, which would otherwise take the counter out of the page
    // along with the dialog.
    document.body.append(counter);
    document.body.classList.remove('fps-editing');
    root.remove();
    setFpsHudPrefs(outcome);
    setFpsHudVisible(false);
    onClosed();
    // It was still hidden when the dialog tried to give the focus back.
    opener?.focus({ preventScroll: true });
  });
}

function editorMarkup(): Markup {
  const sizes = FPS_SIZES.map(([k, label]) => html`<button type="button" id="fps-size-${k}">${tr(label)}</button>`);
  return html`<div class="support hidden" id="fps-editor">
    <i class="fps-guide"></i>
    <div class="dialog" id="fps-editor-bar" role="dialog" aria-modal="true" aria-labelledby="fps-editor-title">
      <div><h2 id="fps-editor-title">${tr('fpsc.edTitle')}</h2><small>${tr('fpsc.edHint')}</small></div>
      <div class="seg" role="group" aria-label="${tr('fpsc.size')}">${sizes}</div>
      <div class="acts">
        <button type="button" class="btn" id="fps-editor-reset">${tr('fpsc.reset')}</button>
        <button type="button" class="ghost" id="fps-editor-no">${tr('fpsc.cancel')}</button>
        <button type="button" class="primary" id="fps-editor-save">${tr('fpsc.save')}</button>
      </div>
    </div>
  </div>`;
}

/** Shows a change without storing it. The bar keeps to the half of the screen that the counter is not in. */
function edit(change: Partial<FpsHudPrefs>): void {
  setFpsHudPrefs({ ...fpsHudPrefs(), ...change }, false);
  const { k, y = 0 } = fpsHudPrefs();
  // A missing `y` counts as 0, the top, and exactly 0.5 still counts as the upper half.
  elById('fps-editor-bar').classList.toggle('at-top', y > 0.5);
  for (const [size] of FPS_SIZES) {
    const button = elById(`fps-size-${size}`);
    button.classList.toggle('active', size === k);
    button.setAttribute('aria-pressed', String(size === k));
  }
}

/** Where the counter's top left corner may be. */
function freeArea(counter: HTMLElement): { left: number; top: number; width: number; height: number } {
  // The counter's own size is taken off as well, so that a fraction of 1 still leaves it wholly
  // inside. On a screen 1000 px wide, without insets and with a counter of 100 px, the width is
  // 1000 - 16 - 100 = 884; at 1 the counter runs from 892 to 992. The result can be zero or
  // negative if the counter hardly fits.
  const { l: left, r: right, t: top, b: bottom } = safeAreaInsets();
  return {
    left: left + MARGIN_PX,
    top: top + MARGIN_PX,
    width: innerWidth - left - right - 2 * MARGIN_PX - counter.offsetWidth,
    height: innerHeight - top - bottom - 2 * MARGIN_PX - counter.offsetHeight,
  };
}

/**
 * Turns pixels back into fractions: with the 884 px from above, a left edge at 450 gives (450 - 8)
 * / 884 = 0.5. Without free room the division makes no sense, and the top right corner is assumed.
 */
function presentPlace(counter: HTMLElement): Pick<FpsHudPrefs, 'x' | 'y'> {
  const [box, free] = [screenBox(counter), freeArea(counter)];
  return {
    x: free.width > 0 ? clamp((box.left - free.left) / free.width, 0, 1) : 1,
    y: free.height > 0 ? clamp((box.top - free.top) / free.height, 0, 1) : 0,
  };
}

function followDrag(counter: HTMLElement, signal: AbortSignal): void {
  // Which pointer holds the counter, and how far from its corner it took hold. A second pointer
  // that presses takes over, and the moves of the first are then ignored.
  let grab: { pointerId: number; x: number; y: number } | null = null;
  const listen = (type: `pointer${'down' | 'move' | 'up' | 'cancel'}`, listener: (event: PointerEvent) => void) =>
    counter.addEventListener(type, listener, { signal });
  const release = ({ pointerId }: PointerEvent): void => {
    if (pointerId === grab?.pointerId) grab = null;
  };
  listen('pointerdown', ({ pointerId, clientX, clientY }) => {
    const { left, top } = screenBox(counter);
    grab = { pointerId, x: clientX - left, y: clientY - top };
    // Keeps the moves coming to the counter even when the pointer runs ahead of it.
    counter.setPointerCapture(pointerId);
  });
  listen('pointermove', ({ pointerId, clientX, clientY }) => {
    if (pointerId !== grab?.pointerId) return;
    // Measured at each move, so a turned screen or a resized counter is taken into account.
    const free = freeArea(counter);
    edit({
      x: snapEdgeFraction(clientX - grab.x - free.left, free.width),
      y: snapEdgeFraction(clientY - grab.y - free.top, free.height),
    });
  });
  listen('pointerup', release);
  listen('pointercancel', release);
}

function onKeyDown(event: KeyboardEvent, save: () => void): void {
  const arrow = ARROWS[event.key];
  // Enter on a focused button has to press that button, so it saves only from elsewhere.
  const saves = event.key === 'Enter' && !(event.target instanceof HTMLButtonElement);
  if (!arrow && !saves) return;
  event.preventDefault();
  // Keeps the key from all later listeners, which might otherwise move the focus as well.
  event.stopImmediatePropagation();
  const { x = 1, y = 0 } = fpsHudPrefs();
  const step = event.shiftKey ? KEY_STEP.coarse : KEY_STEP.fine;
  // An arrow is certain in the second branch, since a key that is neither an arrow nor a save has
  // already returned.
  if (saves) save();
  else edit({ x: x + arrow[0] * step, y: y + arrow[1] * step });
}
