/** Turns the table's groups and rows into elements, listens to them, and paints them from the game. */
import { setShown } from '@/base/dom/elements';
import { html, type Markup, setText } from '@/base/dom/html';
import { mountMarkup } from '@/base/dom/mountMarkup';
import { redraw } from '@/base/dom/redraw';
import type { Game } from '@/core/Game';
import { dataText } from '@/shell/text/dataTexts';
import { isTextKey, registerTexts, trHtml } from '@/shell/text/texts';
import type { ActionRow, BlockView, ChoiceRow, Group, Row, RowFace, RowText, SliderRow } from './rowKinds';

// Mounts each entry as mostly empty elements and adds to the pane the painters that fill them in.
// `mountEntry` is the way in for every entry, and groups, folds and sections call it again for
// their rows. Texts, visibility and chosen states are set only by painters, so a freshly mounted
// pane needs a `paintPane` before it shows them. A pressed button changes the game first and then
// has the whole pane painted, whereas a slider paints only itself.
registerTexts({
  'cfg.standard': 'Padrão',
  'cfg.reset': 'Restaurar padrão',
  'gfxp.cost0': 'deixa mais leve',
  'gfxp.cost1': 'pesa pouco',
  'gfxp.cost2': 'pesa médio',
  'gfxp.cost3': 'pesa muito',
});

/**
 * A key that is not listed gives undefined, which `chooseByArrow` leaves alone.
 */
const ARROW_STEPS: Readonly<Record<string, number>> = { ArrowLeft: -1, ArrowRight: 1 };

/** All that stands in one tab. */
export class PaneView {
  /**
   * Run in the order in which they were added, which matters where two of them touch the same
   * element.
   */
  readonly painters: (() => void)[] = [];
  /**
   * Kept apart from the painters because a view may also have a `show`, which `paintPane` does not
   * call.
   */
  readonly blocks: BlockView[] = [];

  constructor(readonly game: Game) {}
}

export function paintPane({ painters, blocks }: PaneView): void {
  for (const paint of painters) paint();
  for (const view of blocks) view.paint?.();
}

/**
 * Nested rows are mounted within `mountKind`, so their painters stand before that of the entry
 * around them.
 */
export function mountEntry(pane: PaneView, entry: Group | Row, parent: Element): void {
  const root = mountKind(pane, entry, parent);
  // A slider's id belongs to its range input, and giving it to the root too would put it in the
  // page twice.
  if (entry.id && entry.kind !== 'slider') root.id = entry.id;
  pane.painters.push(() => setShown(root, isShown(entry, pane.game)));
}

/** A group or a fold goes with its last row. */
function isShown(entry: Group | Row, game: Game): boolean {
  // The entry's own condition comes first. After that, anything with rows needs at least one that
  // is shown, so a group whose rows are all hidden, or that has none, disappears with its heading.
  if (entry.shown && !entry.shown(game)) return false;
  return !('rows' in entry) || entry.rows.some((row) => isShown(row, game));
}

function mountKind(pane: PaneView, entry: Group | Row, parent: Element): HTMLElement {
  switch (entry.kind) {
    case 'choice':
      return mountChoice(pane, entry, parent);
    case 'slider':
      return mountSlider(pane, entry, parent);
    case 'action':
      return mountAction(pane, entry, parent);
    case 'fold': {
      const root = mountMarkup(html`<details class="set-fold"></details>`, parent);
      keepText(pane, mountMarkup(html`<summary tabindex="0"></summary>`, root), entry.label);
      for (const row of entry.rows) mountEntry(pane, row, root);
      return root;
    }
    case 'section': {
      const root = mountMarkup(html`<div class="set-block set-section"></div>`, parent);
      for (const row of entry.rows) mountEntry(pane, row, root);
      return root;
    }
    case 'block': {
      // The root is in the page, with its id, before the block's `mount` runs, as `Block`
      // promises.
      const root = mountMarkup(html`<div class="set-block" id="${entry.id}"></div>`, parent);
      // A block that returns no view gets an empty one, so `paintPane` needs no special case.
      pane.blocks.push(entry.mount(root, pane.game) ?? {});
      return root;
    }
    // A group is the entry without a `kind`.
    default:
      return mountGroup(pane, entry, parent);
  }
}

function mountGroup(pane: PaneView, { title, tag, rows }: Group, parent: Element): HTMLElement {
  const root = mountMarkup(html`<section class="set-group"></section>`, parent);
  // The tag sits in the heading, so a group without a title shows no tag either.
  if (title) {
    const heading = mountMarkup(html`<h3 class="kicker"></h3>`, root);
    addText(pane, heading, html`<span></span>`, title);
    addText(pane, heading, html`<span class="tag"></span>`, tag);
  }
  for (const row of rows) mountEntry(pane, row, root);
  return root;
}

export function wording(text: string): Markup {
  // An empty text stays empty and is not looked up.
  return isTextKey(text) ? trHtml(text) : html`${text && dataText(text)}`;
}

/** The text is looked up at every paint, so it follows the state and the language. */
function keepText({ painters, game }: PaneView, element: HTMLElement, text: RowText): void {
  painters.push(() => redraw(element, wording(typeof text === 'string' ? text : text(game))));
}

/** For a block's own markup: every element with `data-words` gets the text that it names there. */
export function paintWords(root: Element): void {
  for (const element of root.querySelectorAll<HTMLElement>('[data-words]')) {
    redraw(element, wording(element.dataset.words ?? ''));
  }
}

function addText(pane: PaneView, parent: Element, holder: Markup, text: RowText | undefined): void {
  // Undefined makes no element at all. A function that returns an empty text still gets its
  // element, which can fill at a later paint.
  if (text !== undefined) keepText(pane, mountMarkup(holder, parent), text);
}

/** The words of a row around its `control`. The label's id is `<name>-l`, the description's `<name>-d`. */
function mountFace(pane: PaneView, face: RowFace, name: string, control: Markup, parent: Element): HTMLElement {
  // The words come first and the control second: `mountChoice` and `mountAction` find the control
  // as `children[1]`. Whatever is added to the root must come after it.
  const root = mountMarkup(html`<div class="setting"><span class="setting-label"></span>${control}</div>`, parent);
  const head = root.children[0];
  // Action rows pass an empty name and so get no ids.
  const idOf = (part: string) => name && html`id="${name}-${part}"`;
  addText(pane, head, html`<span ${idOf('l')}></span>`, face.label);
  addText(pane, head, html`<span class="tag"></span>`, face.tag);
  // Compared with undefined because 0 is a real cost, "deixa mais leve".
  if (face.cost !== undefined) {
    addText(pane, head, html`<span class="set-cost" data-cost="${face.cost}"></span>`, `gfxp.cost${face.cost}`);
  }
  // Without a label, the description stands in its place.
  addText(pane, face.label ? root : head, html`<small class="setting-desc" ${idOf('d')}></small>`, face.desc);
  addText(pane, root, html`<small class="setting-note"></small>`, face.note);
  const { disabled } = face;
  if (disabled) pane.painters.push(() => disableRow(root, disabled(pane.game)));
  return root;
}

/** The class stops a finger; only `disabled` stops a key or a pad. */
export function disableRow(row: Element, disabled: boolean): void {
  row.classList.toggle('disabled', disabled);
  for (const control of row.querySelectorAll('button, input')) control.toggleAttribute('disabled', disabled);
}

/** A change may move other rows of the tab, which is why all of it is painted again. */
function onPress(pane: PaneView, button: HTMLElement, press: () => void): void {
  button.addEventListener('click', () => {
    // The change must come before the paint, which reads everything back from the game.
    press();
    paintPane(pane);
  });
}

function mountChoice(pane: PaneView, row: ChoiceRow, parent: Element): HTMLElement {
  const { game } = pane;
  // For the field `tagShow` this is `setting-tagShow`, so the label's id is `setting-tagShow-l`,
  // which the control's `aria-labelledby` points to.
  const name = `${row.store}-${row.key}`;
  const control = html`<div class="seg" data-${row.store}="${row.key}" role="${row.radio ? 'radiogroup' : 'group'}"
    aria-labelledby="${name}-l" ${row.desc && html`aria-describedby="${name}-d"`}></div>`;
  const root = mountFace(pane, row, name, control, parent);
  const seg = root.children[1] as HTMLElement;
  for (const [value, label, shown] of row.options) {
    const role = row.radio && html`role="radio"`;
    const button = mountMarkup(html`<button type="button" data-value="${value}" ${role}></button>`, seg);
    keepText(pane, button, label);
    onPress(pane, button, () => row.set(game, value));
    pane.painters.push(() => {
      // When `get` gives null, no button matches and none is active.
      const chosen = row.get(game) === value;
      button.classList.toggle('active', chosen);
      button.setAttribute(row.radio ? 'aria-checked' : 'aria-pressed', String(chosen));
      if (shown) setShown(button, shown());
    });
  }
  if (row.radio) seg.addEventListener('keydown', (event) => chooseByArrow(seg, event));
  return root;
}

/** Up and down are left to the menus: a player who walks down a tab must not change each row on the way. */
function chooseByArrow(seg: HTMLElement, event: KeyboardEvent): void {
  const step = ARROW_STEPS[event.key];
  if (!step) return;
  // The arrow is used up here, so neither the browser nor a listener further up acts on it too.
  event.preventDefault();
  event.stopPropagation();
  const buttons = [...seg.querySelectorAll('button')];
  // Wraps at both ends. With three buttons, right from the last gives (2 + 1) % 3 = 0, the first;
  // left from the first gives −1, which `at` reads as the last.
  const next = buttons.at((buttons.indexOf(event.target as HTMLButtonElement) + step) % buttons.length);
  next?.focus();
  // The click goes through `onPress`, so an arrow sets the value and paints the pane just as a
  // press does.
  next?.click();
}

function mountSlider(pane: PaneView, row: SliderRow, parent: Element): HTMLElement {
  const { game } = pane;
  // `reads` scales the raw value for display only: with 2, a stored 40 reads as "80%". A row with
  // its own `says` bypasses it.
  const { id, range, standard, reads = 1, says = (value) => `${value * reads}%` } = row;
  const [min, max, step] = range;
  const control = html`<output id="${id}-value" for="${id}" aria-hidden="true"></output>
    ${row.resets && html`<button type="button" class="cv-sec" id="btn-${id}-reset"></button>`}
    <span class="set-track">${standard && html`<i class="mix-mid"></i>`}
      <input type="range" id="${id}" min="${min}" max="${max}" step="${step}" aria-labelledby="${id}-l"></span>`;
  const root = mountFace(pane, row, id, control, parent);
  const [input] = root.getElementsByTagName('input');
  const [output] = root.getElementsByTagName('output');
  // Where a value lies between the ends, from 0 to 1: in a range of 0 to 100, 25 gives 0.25 and a
  // fill of "25.00%". `max` must be greater than `min`.
  const shareOf = (value: number): number => (value - min) / (max - min);
  const paint = (): void => {
    const value = row.get(game);
    input.value = String(value);
    input.style.setProperty('--fill', `${(shareOf(value) * 100).toFixed(2)}%`);
    input.setAttribute('aria-valuetext', says(value));
    setText(output, says(value));
    // Without a `standard` this compares with undefined, so the row never counts as being at its
    // default.
    root.classList.toggle('is-default', value === standard?.());
    if (standard) root.style.setProperty('--mid', shareOf(standard()).toFixed(4));
  };
  root.classList.add('slide');
  pane.painters.push(paint);
  input.addEventListener('input', () => {
    // `paint` reads the value back through `get`, so the thumb and the number show what was
    // stored, not what was dragged to.
    row.set(game, Number(input.value));
    paint();
  });
  // The browser sends `change` once a value is settled, after the `input` events, so `release`
  // finds it already set.
  input.addEventListener('change', () => row.release?.(game));
  const reset = root.querySelector('button');
  // The button exists only if the row `resets`, and it needs a `standard` to go back to.
  if (reset && standard) {
    keepText(pane, reset, 'cfg.standard');
    onPress(pane, reset, () => row.set(game, standard()));
  }
  return root;
}

function mountAction(pane: PaneView, row: ActionRow, parent: Element): HTMLElement {
  const { game } = pane;
  // Without buttons there is no container, and the loop below, which looks for it, does not run.
  const root = mountFace(pane, row, '', html`${row.buttons.length > 0 && html`<div class="acts"></div>`}`, parent);
  for (const { id, label, shown, disabled, press } of row.buttons) {
    const button = mountMarkup(html`<button type="button" class="btn"></button>`, root.children[1]);
    if (id) button.id = id;
    keepText(pane, button, label);
    onPress(pane, button, () => press(game));
    if (shown) pane.painters.push(() => setShown(button, shown(game)));
    // Added after the row's own painter from `mountFace`, so for a button with its own condition
    // that condition has the last word on the attribute.
    if (disabled) pane.painters.push(() => button.toggleAttribute('disabled', disabled(game)));
  }
  return root;
}
