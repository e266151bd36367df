/** "Teclas": every action with its two keys. A click on one waits for the key that is to take its place. */
import { elById, onClick } from '@/base/dom/elements';
import { html, type Markup, setHtml, setText } from '@/base/dom/html';
import { redraw } from '@/base/dom/redraw';
import type { Game } from '@/core/Game';
import { showToast } from '@/hud/race/Notices';
import { clearInput } from '@/player/input/InputHub';
import {
  bindingsAreDefault,
  bindingsOf,
  clearKey,
  listActions,
  onKeymapChange,
  rebindKey,
  resetBindings,
} from '@/player/input/keyBindings';
import { keyName, loadKeyboardLayout } from '@/player/input/keyNames';
import { actionDescription, actionLabel, type KeyAction } from '@/player/input/keys/keyActions';
import { KEY_SLOTS, type KeySlot } from '@/player/input/keys/keyMap';
import { mediaMatches } from '@/shell/device';
import { onLangChange, registerTexts, tr, trHtml } from '@/shell/text/texts';
import { type BlockView, block } from '../rows/rowKinds';
import { paintWords } from '../rows/rowViews';
import { captureKeys } from './keyCapture';

// The endings 0 and 1 are slot numbers. paintKey builds `ctl.aria${slot}` and
// `ctl.ariaListen${slot}` from them, so a further slot in KEY_SLOTS would need both texts here.
// The names in braces must match the words that paintKey and movedMessage pass in.
registerTexts({
  'ctl.keys': 'Teclas',
  'ctl.keysHelp': 'Clique na tecla e aperte a nova. Esc cancela, Backspace deixa vazia.',
  'ctl.main': 'Principal',
  'ctl.alt': 'Alternativa',
  'ctl.none': 'Nenhuma',
  'ctl.noneLow': 'nenhuma',
  'ctl.pressKey': 'Aperte uma tecla',
  'ctl.aria0': '{acao}, tecla principal: {key}. Clique para trocar.',
  'ctl.aria1': '{acao}, tecla alternativa: {key}. Clique para trocar.',
  'ctl.ariaListen0': '{acao}, tecla principal: aperte a nova tecla. Esc cancela.',
  'ctl.ariaListen1': '{acao}, tecla alternativa: aperte a nova tecla. Esc cancela.',
  'ctl.movedTo': '{key} saiu de {acao}, que ficou com {nova}.',
  'ctl.moved': '{key} saiu de {acao}.',
  'ctl.movedEmpty': '{key} saiu de {acao}, que ficou sem tecla.',
  'ctl.keysReset': '<strong>Teclas</strong> voltaram ao padrão',
});

/**
 * How long a refusal, the news of a moved key, and the highlight on the row that lost it stay on
 * the screen.
 */
const LASTS_MS = { error: 6000, message: 8000, movedMark: 2400 } as const;

const MARKUP = html`<section class="set-group km-group" id="keys-group" aria-labelledby="km-title">
  <h3 class="kicker" id="km-title" data-words="ctl.keys"></h3>
  <div class="km-head">
    <small data-words="ctl.keysHelp"></small><span data-words="ctl.main"></span><span data-words="ctl.alt"></span>
  </div>
  <div id="km-rows"></div>
  <div class="km-foot"><button type="button" class="btn" id="km-reset" data-words="cfg.reset"></button></div>
</section>`;

/**
 * The one key button that is waiting. Aborting `life` gives the keyboard back and takes off the
 * pointer and blur listeners in one go.
 */
interface Listening {
  action: KeyAction;
  slot: KeySlot;
  life: AbortController;
}

/**
 * These ids are set in rowMarkup, and both lookups need the row to have been drawn by paint().
 */
const rowOf = (action: KeyAction): HTMLElement => elById(`km-${action}`);
const buttonOf = (action: KeyAction, slot: KeySlot): HTMLElement => elById(`km-${action}-${slot}`);

/**
 * The key buttons come out empty here. Their text, label and classes are put in by paintKey, so a
 * redraw of the rows has to be followed by it.
 */
function rowMarkup(action: KeyAction): Markup {
  const description = actionDescription(action);
  const keys = KEY_SLOTS.map(
    (slot) => html`<button type="button" class="km-key" id="km-${action}-${slot}" data-slot="${slot}"></button>`,
  );
  return html`<div class="km-row" id="km-${action}" data-km="${action}">
    <span>${actionLabel(action)}${description && html`<small>${description}</small>`}</span>${keys}
    <small class="km-msg" role="status"></small>
  </div>`;
}

/** What became of the action that had the key before. */
function movedMessage(code: string, loser: KeyAction, now: string | null): string {
  // Example: brake has S in its second slot and takes A from steering left, which gets S in
  // exchange. `now` is then KeyS, and the text says that A left that action, which now has S.
  const words = { key: keyName(code), acao: actionLabel(loser) };
  if (now) return tr('ctl.movedTo', { ...words, nova: keyName(now) });
  // Nothing came in exchange. The bindings are read after the change, so a main key that is still
  // there picks the short text, and an empty main slot the one that says the action has no key.
  return tr(bindingsOf(loser)[0] ? 'ctl.moved' : 'ctl.movedEmpty', words);
}

/**
 * Keeps at most one button listening. The bindings themselves live in keyBindings, and paint()
 * reads them afresh each time, so the pane holds no copy that could go stale.
 */
class KeysPane implements BlockView {
  private listening: Listening | null = null;
  private messageTimer: ReturnType<typeof setTimeout> | undefined;

  constructor(
    private readonly root: HTMLElement,
    private readonly game: Game,
  ) {
    setHtml(root, MARKUP);
    // One listener on the root serves the whole list, so rows can be redrawn without wiring up
    // their buttons again.
    root.addEventListener('click', ({ target }) => this.onClick(target));
    onClick('km-reset', () => this.reset());
    onKeymapChange(() => this.paint());
    onLangChange(() => this.stop());
    // The names of the keys may differ once the keyboard layout is known, so the pane is painted
    // again when it arrives.
    void loadKeyboardLayout().then(() => this.paint());
  }

  /**
   * Leaving the pane ends the listening. Without this the bindings would stay suspended and the
   * game would get no keys.
   */
  show(signal: AbortSignal): void {
    signal.addEventListener('abort', () => this.stop());
  }

  paint(): void {
    const actions = listActions();
    paintWords(this.root);
    // The rows come first, since paintKey looks up its buttons by id.
    redraw(elById('km-rows'), html`${actions.map(rowMarkup)}`);
    for (const action of actions) for (const slot of KEY_SLOTS) this.paintKey(action, slot);
    elById('km-reset').toggleAttribute('disabled', bindingsAreDefault());
    // The list of actions can change while one of them is listening. stop() clears `listening`
    // before it paints, so this call back into paint() happens once and does not loop.
    if (this.listening && !actions.includes(this.listening.action)) this.stop();
  }

  private isListening(action: KeyAction, slot: KeySlot): boolean {
    return this.listening?.action === action && this.listening.slot === slot;
  }

  private paintKey(action: KeyAction, slot: KeySlot): void {
    const button = buttonOf(action, slot);
    const code = bindingsOf(action)[slot];
    const name = code ? keyName(code) : '';
    const waits = this.isListening(action, slot);
    const words = { acao: actionLabel(action), key: name || tr('ctl.noneLow') };
    setText(button, waits ? tr('ctl.pressKey') : name || tr('ctl.none'));
    button.title = name;
    // The label for screen readers names the action too, since the visible text is just the key.
    // An empty slot is read out with the lower-case word, as it stands in the middle of a
    // sentence.
    button.setAttribute('aria-label', tr(waits ? `ctl.ariaListen${slot}` : `ctl.aria${slot}`, words));
    button.classList.toggle('is-listening', waits);
    // A waiting button shows a prompt in place of a key, so it gets neither the look of a single
    // character nor that of an empty slot.
    button.classList.toggle('is-char', !waits && name.length === 1);
    button.classList.toggle('is-empty', !waits && !code);
  }

  private onClick(target: EventTarget | null): void {
    for (const action of listActions()) {
      const slot = KEY_SLOTS.find((each) => buttonOf(action, each) === target);
      if (slot === undefined) continue;
      // A second click on the waiting button cancels it.
      if (this.isListening(action, slot)) this.stop();
      else this.listen(action, slot);
    }
  }

  private listen(action: KeyAction, slot: KeySlot): void {
    // The old listening must end before the new one begins. Its abort calls
    // suspendBindings(false), which would otherwise undo the suspension that captureKeys is about
    // to make.
    this.stop();
    const life = new AbortController();
    const { signal } = life;
    const button = buttonOf(action, slot);
    this.listening = { action, slot, life };
    clearInput(this.game.input);
    captureKeys(signal, (code) => this.onKey(action, slot, code));
    // A press anywhere else cancels. The button itself is left out, or its pointerdown would stop
    // the listening and the click that follows would start it again.
    addEventListener('pointerdown', ({ target }) => target === button || this.stop(), { capture: true, signal });
    addEventListener('blur', () => this.stop(), { signal });
    // The blur listener below can only fire if the button has the focus, and not all browsers give
    // it on a click.
    button.focus();
    button.addEventListener('blur', () => this.stop(), { signal });
    this.paint();
  }

  private stop(): void {
    if (!this.listening) return;
    // The abort comes before the repaint, so a blur caused by the painting finds no listener.
    // `listening` is cleared first as well, so that paintKey shows the key and not the prompt.
    this.listening.life.abort();
    this.listening = null;
    this.paint();
  }

  /** After a refusal it goes on listening. */
  private onKey(action: KeyAction, slot: KeySlot, code: string): void {
    // captureKeys leaves the default action of Tab alone, so the focus still moves on while the
    // listening ends here.
    if (code === 'Tab' || code === 'Escape') {
      this.stop();
      return;
    }
    // Backspace empties the slot, so it cannot be chosen as a key in this list.
    const result = code === 'Backspace' ? clearKey(action, slot) : rebindKey(action, slot, code);
    if (!result.ok) {
      this.say(action, result.why, true);
      return;
    }
    this.stop();
    // Only the first action that lost its key is named in the message, but each of them gets the
    // mark below. With none, an earlier refusal is wiped away.
    const [first] = result.moved;
    if (first) this.say(action, movedMessage(code, first.action, first.now));
    else this.clearMessages();
    for (const { classList } of result.moved.map((loser) => rowOf(loser.action))) {
      classList.add('is-moved');
      setTimeout(() => classList.remove('is-moved'), LASTS_MS.movedMark);
    }
  }

  private say(action: KeyAction, text: string, isError = false): void {
    // This also cancels the timer of the message before, which would otherwise cut the new one
    // short.
    this.clearMessages();
    const [line] = rowOf(action).getElementsByClassName('km-msg');
    line.textContent = text;
    line.classList.toggle('is-error', isError);
    this.messageTimer = setTimeout(() => this.clearMessages(), isError ? LASTS_MS.error : LASTS_MS.message);
  }

  private clearMessages(): void {
    clearTimeout(this.messageTimer);
    for (const line of this.root.getElementsByClassName('km-msg')) line.textContent = '';
  }

  private reset(): void {
    this.stop();
    resetBindings();
    this.clearMessages();
    // The button has just been disabled, and would take the focus with it.
    buttonOf(listActions()[0], 0).focus({ preventScroll: true });
    showToast(this.game.hud, trHtml('ctl.keysReset'));
  }
}

/**
 * The last function is false where the main pointer cannot hover, as on a phone.
 */
export const KEYS_BLOCK = block(
  'set-keys',
  (root, game) => new KeysPane(root, game),
  () => !mediaMatches('(hover: none)'),
);
