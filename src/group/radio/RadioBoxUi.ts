/** The radio's controls in a race: a button, a key and a pad button to hold, and the pill that tells who is on the air. */
import { answerTermsDemand } from '@/account/terms/termsGate';
import { elById, setShown } from '@/base/dom/elements';
import { html, type Markup, setHtml } from '@/base/dom/html';
import type { Game } from '@/core/Game';
import { showToast } from '@/hud/race/Notices';
import { followHeldKey } from '@/player/input/heldKeys';
import { bindingsOf, onKeymapChange } from '@/player/input/keyBindings';
import { keyName } from '@/player/input/keyNames';
import { onLetGo } from '@/player/input/letGo';
import { vibrate } from '@/shell/device';
import { icon } from '@/shell/look/icon';
import { onLangChange, registerTexts, tr, trHtml } from '@/shell/text/texts';
import type { RadioBoxAudio } from './RadioBoxAudio';
import { RadioMenu } from './RadioMenu';
import './radio.lazy.css';

registerTexts({
  'ctl.radioKey': 'Rádio: segure para falar (tecla {key})',
  'ctl.radioNoKey': 'Rádio: segure para falar',
  'voz.rGuest': '<strong>Rádio</strong> · entre na sua conta para falar. Sem conta, dá para ouvir.',
  'voz.rDenied': '<strong>Rádio</strong> · {text}',
  'voz.rTx': 'Transmitindo',
  'voz.rOnAir': 'No rádio: {names}',
  'voz.rDriver': 'Piloto',
  'voz.rDeaf': 'Rádio silenciado',
  'voz.rDeafAria': 'Rádio da sala silenciado',
  'voz.rName': 'Rádio',
});

const NAMES_SHOWN = 3;
const PRESS_VIBRATION_MS = 15;

/**
 * Key, pad and pointer can overlap, so a release has to say which of them it comes from.
 */
type Holder = 'key' | 'pad' | 'pointer';

/**
 * Turns three kinds of press into one turn on the air. Each goes through hold, which asks the
 * audio to start, and through release, which ends the turn only for the holder that began it. The
 * audio reports back through its host, and paint then draws button, pill and menu from the state
 * as it is.
 */
export class RadioBoxUi {
  private readonly button = elById('btn-radio');
  private readonly pill = elById('radio-on');
  private readonly menu: RadioMenu;
  /** What keeps the player on the air; the first one counts. */
  private holder: Holder | null = null;
  /**
   * Stays at -1 while no pointer holds the button.
   */
  private pointerId = -1;
  private padWasHeld = false;
  private linked = false;
  private ids: readonly number[] = [];
  /**
   * The markup last written to the pill, for comparison in paint.
   */
  private painted = '';

  constructor(
    private readonly game: Game,
    private readonly audio: RadioBoxAudio,
    private readonly nameOf: (id: number) => string,
  ) {
    // The menu reports its changes to paint, which draws the pill and then the menu again.
    this.menu = new RadioMenu(game, audio, this.pill, () => this.paint());
    this.followPointer();
    // Letting go is passed on without asking mayTalk, so a turn can still end after talking has
    // been switched off.
    followHeldKey('radio', (down) => {
      if (!down) this.release('key');
      else if (this.mayTalk()) this.hold('key');
    });
    // Ends the turn whoever holds it, unlike release.
    onLetGo(() => this.letGo());
    const paintTitle = () => {
      const [key] = bindingsOf('radio');
      this.button.title = key ? tr('ctl.radioKey', { key: keyName(key) }) : tr('ctl.radioNoKey');
    };
    paintTitle();
    onKeymapChange(paintTitle);
    onLangChange(paintTitle);
    onLangChange(() => this.paint());
  }

  /**
   * Runs on every sync, also for an unchanged match, so a change of the talk setting takes effect
   * here: the button disappears and a turn under way ends.
   */
  setLinked(linked: boolean): void {
    this.linked = linked;
    const canTalk = this.mayTalk();
    setShown(this.button, canTalk);
    this.button.classList.toggle('is-guest', canTalk && !this.game.account.loggedIn);
    if (!canTalk) this.letGo();
    this.paint();
  }

  /**
   * Leaves the pill unpainted if the menu was closed; the setLinked call that follows in sync
   * paints it.
   */
  forgetRoom(): void {
    this.ids = [];
    this.menu.forget();
  }

  showTalkers(ids: readonly number[]): void {
    this.ids = ids;
    for (const id of ids) this.menu.note(this.nameOf(id));
    this.paint();
  }

  /**
   * Called every frame, so only a change counts. The state is noted even when talking is not
   * allowed, and a button held since then must be pressed anew. Guests are turned away before
   * hold, so the pad shows them no toast.
   */
  pad(held: boolean): void {
    if (held === this.padWasHeld) return;
    this.padWasHeld = held;
    if (!held) this.release('pad');
    else if (this.mayTalk() && this.game.account.loggedIn) this.hold('pad');
  }

  tellDenied(why: string | undefined, text: string): void {
    const { account, hud } = this.game;
    showToast(hud, trHtml('voz.rDenied', { text }));
    if (why === 'guest') this.button.classList.add('is-guest');
    if (why === 'terms') void answerTermsDemand(account);
  }

  /**
   * The pill is rewritten only when its markup differs, since each rewrite replaces the button
   * inside it. Empty markup hides the pill.
   */
  paint(): void {
    const { talk } = this.audio;
    this.button.classList.toggle('is-live', talk === 'live');
    this.button.classList.toggle('is-opening', talk === 'opening');
    this.button.setAttribute('aria-pressed', String(talk !== 'idle'));
    const markup = this.linked ? this.pillMarkup() : html``;
    const source = markup.toString();
    setShown(this.pill, source !== '');
    if (source !== this.painted) setHtml(this.pill, markup);
    this.painted = source;
    this.menu.paint(this.linked);
  }

  private mayTalk(): boolean {
    return this.linked && this.game.settings.radioTalk;
  }

  private pillMarkup(): Markup {
    const own = this.audio.talk === 'live' && html`<span class="radio-tx">${tr('voz.rTx')}</span>`;
    return html`${own}${this.airMarkup()}`;
  }

  /**
   * Talkers come first, then the silenced room. The plain name shows only while the menu is open,
   * because the menu is placed by the pill and needs it on screen.
   */
  private airMarkup(): Markup | false {
    const names = this.ids.map((id) => this.nameOf(id) || tr('voz.rDriver'));
    if (names.length > 0) {
      // Five talkers give three names and "+2", while the label reads out all five. With three or
      // fewer this is zero or less and nothing is added.
      const more = names.length - NAMES_SHOWN;
      const shown = names
        .slice(0, NAMES_SHOWN)
        .map((name, at) => html`${at > 0 && ' · '}<b translate="no">${name}</b>`);
      const label = tr('voz.rOnAir', { names: names.join(', ') });
      return this.menuButton(label, html`<i class="radio-bars"></i><span>${shown}</span>${more > 0 && `+${more}`}`);
    }
    if (this.audio.roomDeaf) return this.menuButton(tr('voz.rDeafAria'), html`${tr('voz.rDeaf')}`, 'is-deaf');
    return this.menu.isOpen && this.menuButton(tr('voz.rName'), html`${tr('voz.rName')}`);
  }

  private menuButton(label: string, content: Markup, mark = ''): Markup {
    return html`<button type="button" class="${mark}" data-ro="menu" aria-label="${label}" aria-expanded="${String(this.menu.isOpen)}">${icon('radio')}${content}</button>`;
  }

  private followPointer(): void {
    const { button } = this;
    button.addEventListener('pointerdown', (event) => {
      event.preventDefault();
      event.stopPropagation();
      if (this.holder || !this.mayTalk()) return;
      this.pointerId = event.pointerId;
      // Capture keeps the pointer's events coming to the button when the finger slides off it.
      button.setPointerCapture?.(event.pointerId);
      this.hold('pointer');
    });
    // One lift can arrive as several events. The first resets pointerId to -1, so the rest no
    // longer match, and other fingers do not match either.
    const release = ({ pointerId }: PointerEvent) => {
      if (pointerId === this.pointerId) this.release('pointer');
    };
    for (const type of ['pointercancel', 'lostpointercapture'] as const) button.addEventListener(type, release);
    // On the window, so that a lift outside the button counts even without capture.
    addEventListener('pointerup', release);
    // A long hold would otherwise bring up the context menu.
    for (const type of ['contextmenu', 'click']) button.addEventListener(type, (event) => event.preventDefault());
  }

  /**
   * A guest gets the toast and never becomes holder. For others the holder stays set even if the
   * audio declines or ends the turn, so the same press does not start another.
   */
  private hold(holder: Holder): void {
    const { account, hud } = this.game;
    if (this.holder) return;
    if (!account.loggedIn) {
      showToast(hud, trHtml('voz.rGuest'));
      return;
    }
    this.holder = holder;
    if (holder === 'pointer') vibrate(PRESS_VIBRATION_MS);
    void this.audio.startTalking();
  }

  private release(holder: Holder): void {
    if (this.holder === holder) this.letGo();
  }

  /**
   * Can be called at any time: the audio's release does nothing when no turn is wanted or running.
   */
  private letGo(): void {
    this.holder = null;
    this.pointerId = -1;
    this.audio.release();
  }
}
