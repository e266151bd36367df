/**
 * The editor of the touch controls. Turning the device brings up the other orientation's layout, and all that was
 * edited in one visit is saved together, or not at all.
 */
import { closeDialog, openDialog } from '@/base/dom/dialogs';
import { elById, onClick, pageRoot, setShown } from '@/base/dom/elements';
import { setText } from '@/base/dom/html';
import { mountMarkup } from '@/base/dom/mountMarkup';
import { screenBox } from '@/base/dom/screenBox';
import { sleep } from '@/base/frames';
import type { Game } from '@/core/Game';
import {
  type CtlId,
  type CtlLayout,
  type CtlLayoutKey,
  ctlLabel,
  ctlLayoutKey,
  loadCtlLayouts,
  saveCtlLayouts,
} from '@/hud/touch/layoutStore';
import { applyCtlLayout, measureUsualLayout } from '@/hud/touch/touchLayout';
import { liveTokenChanged, refreshLive } from '@/live/liveClient';
import { safeAreaInsets } from '@/shell/safeArea';
import { type TextKey, tr } from '@/shell/text/texts';
import { renderSettings } from '../../settingsEntry';
import { dock } from './barDock';
import { EditorGestures, type Point } from './EditorGestures';
import { type EditorSlider, editorMarkup } from './editorMarkup';
import { addCopy, addGhost, placeBox } from './editorStage';
import {
  boxOf,
  factorOf,
  firstHit,
  LayoutDraft,
  mirror,
  placingOf,
  setScale,
  setSize,
  settleAll,
  settleOrReturn,
  toLayout,
} from './layoutDraft';
import './hudEditor.lazy.css';

/**
 * Each `solid` entry becomes an obstacle that controls are pushed off; the others are drawn only
 * as outlines. `load` pairs the measured boxes with these entries by index, so the selectors must
 * be measured in this order.
 */
const GHOSTS = [
  { selector: '#hud .hud-top', label: 'ctl.ed.gTop', solid: false },
  { selector: '#btn-pause', label: 'ctl.ed.gPause', solid: true },
  { selector: '#btn-music-hud', label: 'ctl.ed.gMusic', solid: true },
] as const;

/**
 * The longest that `open` waits for the rights. When the sleep wins the race the editor opens with
 * what is known by then.
 */
const RIGHTS_WAIT_MS = 1200;

/** One layout on the stage. */
interface Sheet {
  /**
   * Taken when the sheet was loaded. The device may have been turned since, so `stash` files the
   * edits under this key and not under the current one.
   */
  readonly key: CtlLayoutKey;
  readonly draft: LayoutDraft;
  /**
   * Bound to this sheet's draft. A new sheet therefore starts with nothing selected, and ignores
   * fingers that were pressed on the old one.
   */
  readonly gestures: EditorGestures;
  /**
   * `fontPx` is the font size as measured in the usual layout. `paint` multiplies it afresh each
   * time, so repeated painting does not add up.
   */
  readonly copies: ReadonlyMap<CtlId, { element: HTMLElement; fontPx: number }>;
}

export class HudEditor {
  constructor(private readonly game: Game) {}

  async open(): Promise<void> {
    // Staff have a handle of their own to place.
    if (liveTokenChanged()) await Promise.race([refreshLive(true), sleep(RIGHTS_WAIT_MS)]);
    // The chat brings its own button.
    await this.game.screens.roomChat.fetch();
    // The download may have taken long enough for the player to leave, or to press again.
    if (!this.game.settingsUi.settingsOpen || document.getElementById('ctl-editor')) return;
    // The instance needs no variable: its listeners keep it alive for as long as the dialog is
    // open.
    new EditorVisit(() => renderSettings(this.game));
  }
}

/**
 * The field initialisers run from top to bottom, so the markup is already mounted when the stage
 * and the bar are looked up by id.
 */
class EditorVisit {
  private readonly root = mountMarkup(editorMarkup());
  private readonly stage = elById('ctl-ed-stage');
  private readonly bar = elById('ctl-ed-bar');
  /** The stored layouts, with the edits of every sheet that has left the stage. */
  private readonly layouts = loadCtlLayouts();
  /**
   * Replaced as a whole by a turn, a resize or a reset. Handlers must read it anew at each event,
   * or they would go on editing a draft that has left the stage.
   */
  private sheet: Sheet;

  constructor(onClosed: () => void) {
    const signal = openDialog(this.root, { onEscape: () => this.close() });
    signal.addEventListener('abort', () => {
      this.root.remove();
      onClosed();
    });
    // Must come before the first render, which reads the sheet.
    this.sheet = this.load();
    this.listenToStage(signal);
    this.listenToBar();
    this.render();
  }

  /**
   * Stores nothing. Unless `save` has run, the edits in `layouts` go with the visit.
   */
  private close(): void {
    closeDialog(this.root);
  }

  private save(): void {
    // The sheet on the stage is not in `layouts` yet. If it cannot be stashed, nothing is stored
    // for the other orientation either, and the editor stays open with the warning.
    if (!this.stash()) {
      this.render('ctl.ed.apart');
      return;
    }
    saveCtlLayouts(this.layouts);
    applyCtlLayout();
    this.close();
  }

  /** A layout whose controls cannot be set apart is not kept, and the answer is false. */
  private stash(): boolean {
    const { key, draft, gestures } = this.sheet;
    // A control still held by a finger must first settle or go back, or its passing place would be
    // stashed.
    gestures.finish();
    // An untouched draft skips the settling, so the style sheet's own layout is never nudged or
    // turned into a stored one.
    if (!draft.isDefault && !settleAll(draft)) return false;
    this.keep(key, toLayout(draft));
    return true;
  }

  /**
   * Null removes the entry, so that the next `load` under this key starts from the style sheet's
   * layout.
   */
  private keep(key: CtlLayoutKey, layout: CtlLayout | null): void {
    if (layout) this.layouts[key] = layout;
    else delete this.layouts[key];
  }

  /**
   * Builds the sheet for the current orientation from three sources: the usual boxes as measured
   * now, the edits in `layouts`, and the size of the page. It does not stash the sheet it
   * replaces; a caller that wants those edits must do so first.
   */
  private load(): Sheet {
    const { stage } = this;
    const key = ctlLayoutKey();
    const { rects, extra } = measureUsualLayout(GHOSTS.map(({ selector }) => selector));
    // A HUD part without a measured box gets neither an outline nor an obstacle.
    const ghosts = GHOSTS.flatMap((ghost, index) => (extra[index] ? [{ ...ghost, box: extra[index] }] : []));
    const obstacles = ghosts.filter(({ solid }) => solid).map(({ box }) => box);
    const { clientWidth: width, clientHeight: height } = pageRoot();
    const screen = { width, height, safe: safeAreaInsets(), hudScale: 1 };
    const draft = new LayoutDraft(rects, this.layouts[key] ?? null, obstacles, screen);

    stage.replaceChildren();
    for (const { box, label, solid } of ghosts) addGhost(stage, box, label, solid);
    const copies = new Map([...rects].map(([id, { fontPx }]) => [id, { element: addCopy(stage, id), fontPx }]));
    nameLayout(key);
    return { key, draft, copies, gestures: new EditorGestures(draft) };
  }

  /**
   * Presses count only on the stage, but moves and releases are heard on the window, so a finger
   * that slides off the stage keeps its control. The window's listeners need the signal, as they
   * would outlive the removed markup.
   */
  private listenToStage(signal: AbortSignal): void {
    this.root.addEventListener('contextmenu', (event) => event.preventDefault());
    this.stage.addEventListener('pointerdown', (event) => this.onPress(event));
    // Has to be non-passive, or `preventDefault` in `onMove` would have no effect.
    addEventListener('pointermove', (event) => this.onMove(event), { signal, passive: false });
    for (const type of ['pointerup', 'pointercancel'] as const) {
      addEventListener(type, (event) => this.onRelease(event), { signal });
    }
    let request = 0;
    const onResize = (): void => {
      cancelAnimationFrame(request);
      // A burst of events leads to one check in the next frame. That frame may come after the
      // dialog has closed, hence the look at the signal.
      request = requestAnimationFrame(() => signal.aborted || this.followScreen());
    };
    addEventListener('resize', onResize, { signal });
    // A phone that has been turned gives the page its final size only after a while.
    const watcher = new ResizeObserver(onResize);
    // An observer also reports once when it starts; `followScreen` then finds nothing changed and
    // returns.
    watcher.observe(pageRoot());
    signal.addEventListener('abort', () => watcher.disconnect());
  }

  /**
   * A turn from 390 x 844 to 844 x 390 stashes the old sheet and loads the other one, and turning
   * back finds the edits in `layouts`. The answer of `stash` is not looked at: if the controls
   * could not be set apart, the entry that was there before stays.
   */
  private followScreen(): void {
    const { key, draft } = this.sheet;
    const { clientWidth, clientHeight } = pageRoot();
    if (key === ctlLayoutKey() && clientWidth === draft.screen.width && clientHeight === draft.screen.height) return;
    this.stash();
    this.sheet = this.load();
    this.render('');
  }

  /**
   * Measured from the stage's top left corner, as are the boxes that `placeBox` sets, so the
   * gestures can compare fingers with control centres directly.
   */
  private pointOf({ clientX, clientY }: PointerEvent): Point {
    const { left, top } = screenBox(this.stage);
    return { x: clientX - left, y: clientY - top };
  }

  private onPress(event: PointerEvent): void {
    const { draft, gestures, copies } = this.sheet;
    const target = event.target as Element;
    // The target may be the handle or something inside the copied button, so the holder that
    // contains it decides. A first finger on the empty stage finds null, which clears the
    // selection.
    const control = draft.controls.find(({ id }) => copies.get(id)?.element.contains(target)) ?? null;
    gestures.press(event.pointerId, this.pointOf(event), control, target.matches('.ctl-ed-handle'));
    this.render();
  }

  private onMove(event: PointerEvent): void {
    // Moves that edit nothing, such as a finger pulling a slider in the bar, keep their default
    // action.
    if (!this.sheet.gestures.move(event.pointerId, this.pointOf(event))) return;
    event.preventDefault();
    this.render('');
  }

  private onRelease({ pointerId }: PointerEvent): void {
    // Also runs for fingers that never pressed the stage. `release` answers true for them, and
    // undefined leaves a warning from a slider standing.
    this.render(this.sheet.gestures.release(pointerId) ? undefined : 'ctl.ed.noRoom');
  }

  private listenToBar(): void {
    this.onSlide('size', (s) => {
      const { draft, gestures } = this.sheet;
      if (!gestures.selected) return;
      // Taken anew at each step of the slider, so a size without room falls back only to the step
      // before.
      const before = placingOf(gestures.selected);
      setSize(draft, gestures.selected, s);
      settleOrReturn(draft, gestures.selected, before);
    });
    // After a refusal the draft still has its old scale, and the painting that follows puts the
    // slider back there.
    this.onSlide('scale', (scale) => (setScale(this.sheet.draft, scale) ? undefined : 'ctl.ed.tooBig'));
    // Clearing `isDefault` matters: `toLayout` would otherwise answer null and the opacity would
    // be lost.
    this.onSlide('opacity', (opacity) => void Object.assign(this.sheet.draft, { opacity, isDefault: false }));
    onClick('ctl-ed-toggle', () => this.toggleBar());
    onClick('ctl-ed-mirror', () => {
      mirror(this.sheet.draft);
      this.render('');
    });
    onClick('ctl-ed-reset', () => {
      // Drops only this orientation's edits. The stored layouts stay as they are until `save`.
      this.keep(this.sheet.key, null);
      this.sheet = this.load();
      this.render('ctl.ed.wasReset');
    });
    onClick('ctl-ed-cancel', () => this.close());
    onClick('ctl-ed-save', () => this.save());
  }

  /** `change` may answer a warning. The bar holds still until the slider is let go, or it would flee from the finger. */
  private onSlide(name: EditorSlider, change: (factor: number) => TextKey | undefined): void {
    const input = elById<HTMLInputElement>(`ctl-ed-${name}`);
    // The sliders count in percent, the draft in factors: 150 becomes 1.5. No warning turns into
    // an empty text, which clears the line.
    input.addEventListener('input', () => this.paint(change(Number(input.value) / 100) ?? ''));
    input.addEventListener('change', () => this.render());
  }

  private toggleBar(): void {
    const folded = this.bar.classList.toggle('is-min');
    const toggle = elById('ctl-ed-toggle');
    setText(toggle, tr(folded ? 'ctl.ed.show' : 'ctl.ed.hide'));
    toggle.setAttribute('aria-expanded', String(!folded));
    // Folding changes the bar's height, which `dock` needs to choose the place again.
    this.render();
  }

  private render(warning?: TextKey | ''): void {
    const { draft, gestures } = this.sheet;
    // Comes before the height is read below, since the hint and the warning can change how tall
    // the bar is.
    this.paint(warning);
    // While a gesture runs the bar stays where it is; the render after the last release docks it.
    if (this.bar.classList.toggle('is-ghost', gestures.mode !== 'none')) return;
    const place = dock(draft, gestures.selected, this.bar.offsetHeight);
    this.bar.classList.toggle('at-bottom', place === 'bottom');
    // An empty value removes the pixels of an earlier place in the gap, and the style sheet
    // decides again.
    this.bar.style.top = typeof place === 'number' ? `${Math.round(place)}px` : '';
  }

  /** `warning` is a text's key, or empty for none. Without it the line stays as it is. */
  private paint(warning?: TextKey | ''): void {
    const { draft, gestures, copies } = this.sheet;
    const { selected } = gestures;
    for (const control of draft.controls) {
      const copy = copies.get(control.id);
      if (!copy) continue;
      placeBox(copy.element, boxOf(draft, control));
      copy.element.style.fontSize = `${(copy.fontPx * factorOf(draft, control)).toFixed(1)}px`;
      copy.element.classList.toggle('is-sel', control === selected);
      // Overlaps are allowed during a gesture and only marked here; letting go resolves them.
      copy.element.classList.toggle('is-bad', firstHit(draft, control) !== undefined);
    }
    this.stage.style.setProperty('--ctl-op', String(draft.opacity));
    const sizeLabel = selected ? tr('ctl.ed.sizeOf', { nome: ctlLabel(selected.id) }) : tr('ctl.ed.btnSize');
    setText(elById('ctl-ed-size-label'), sizeLabel);
    // The slider stands at the control's own factor, while the number shows the drawn one. With
    // `s` 1.5 and scale 1.2 they are 150 and 180%, if the control's limits allow that.
    paintSlider('size', selected?.s ?? 1, selected && factorOf(draft, selected));
    paintSlider('scale', draft.scale, draft.scale);
    paintSlider('opacity', draft.opacity, draft.opacity);
    setShown(elById('ctl-ed-hint'), !selected);
    if (warning !== undefined) setText(elById('ctl-ed-warn'), warning && tr(warning));
  }
}

/** `reads` is the factor beside the label; null disables the slider. */
function paintSlider(name: EditorSlider, factor: number, reads: number | null): void {
  const input = elById<HTMLInputElement>(`ctl-ed-${name}`);
  const [min, max] = [Number(input.min), Number(input.max)];
  input.value = String(Math.round(factor * 100));
  input.disabled = reads === null;
  input.parentElement?.classList.toggle('disabled', reads === null);
  // Reads the value back because a range input rounds it to its step and limits. A size of 100
  // between 50 and 200 fills 33.3%.
  input.style.setProperty('--fill', `${((Number(input.value) - min) / (max - min)) * 100}%`);
  setText(elById(`ctl-ed-${name}-value`), reads === null ? '-' : `${Math.round(reads * 100)}%`);
}

function nameLayout(key: CtlLayoutKey): void {
  // Both halves of the key matter: its start gives the orientation and its end the kind of
  // acceleration.
  const orientation = key.startsWith('portrait') ? 'portrait' : 'landscape';
  const chip = elById('ctl-ed-chip');
  const a = tr(key.endsWith('auto') ? 'ctl.ed.auto' : 'ctl.ed.manual');
  setText(chip, tr('ctl.ed.chip', { o: tr(`ctl.ed.${orientation}`), a }));
  chip.title = tr('ctl.ed.chipTitle', { o: tr(`ctl.ed.${orientation}L`), a });
}
