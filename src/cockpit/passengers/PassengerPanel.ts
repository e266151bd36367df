/**
 * What the people in one car can do to one another: a round button in the race, and the panel that it opens. Nothing is
 * played here. An action goes to the relay, and comes back to everybody in the car.
 */
import { onClickIn, pageRoot, setShown } from '@/base/dom/elements';
import { type HtmlValue, html, type Markup, setText } from '@/base/dom/html';
import { mountMarkup } from '@/base/dom/mountMarkup';
import { redraw } from '@/base/dom/redraw';
import { dataText } from '@/shell/text/dataTexts';
import { registerTexts, type TextKey, tr } from '@/shell/text/texts';
import { EMOTES, READY_DANCES, VOICE_PROPS } from './emotes';
import {
  ACTION_COOLDOWNS,
  type ActionKey,
  EJECTION_BAN,
  NO_PROP,
  PASSENGER_PHRASES,
  type PassengerAct,
  restKeyOf,
  type VoiceChoice,
  voicePropOrNone,
} from './passengerAction';
import './passengerPanel.lazy.css';

// `{name}` and `{w}` stay open here and are filled by the second argument of `tr` where a text is
// used.
registerTexts({
  'race.pp.title': 'Ações no carro',
  'race.pp.emotes': 'Emotes',
  'race.pp.dances': 'Dancinhas',
  'race.pp.slap': 'Tapa',
  'race.pp.driver': '{name} (piloto)',
  'race.pp.dash': 'Painel',
  'race.pp.horn': 'Buzina engraçada',
  'race.pp.air': 'Ar-condicionado',
  'race.pp.voice': 'Objeto de voz',
  'race.pp.voiceHint': 'Muda só a sua voz no chat de voz, enquanto estiver no carro. Nada é gravado.',
  'race.pp.takeOff': 'Tirar',
  'race.pp.phrases': 'Frases do piloto',
  'race.pp.devil': 'Botão do capeta',
  'race.pp.eject': 'Ejetar {name}',
  'race.pp.ejectGo': 'Ejetar',
  'race.pp.cancel': 'Cancelar',
  'race.pp.wait': 'Calma! Espere {w} s.',
  'race.pp.waitEject': 'O botão do capeta está esfriando: espere {w} s.',
});
// Registered apart from the others because `{minutes}` has to come from `EJECTION_BAN`:
// `confirmHtml` passes nothing but `name`.
registerTexts(
  {
    'race.pp.ejectAsk':
      'Apertar o botão do capeta em {name}? Sai voando pelo teto, sai do carro e só pode voltar em {minutes} min.',
  },
  EJECTION_BAN,
);

/**
 * How long a note stays up. A newer note starts the count again.
 */
const NOTE_MS = 3500;
/** After the end of a wait, so that it is surely over. */
const RECHECK_MS = 30;

interface Person {
  id: number;
  name: string;
}

export interface PanelState {
  me: number;
  driverId: number;
  /** The driver first. */
  people: readonly Person[];
}

export interface PanelHost {
  /** Null without a crew. */
  state(): PanelState | null;
  /**
   * `key` is a number for a phrase, its index in `PASSENGER_PHRASES`, and otherwise the text of
   * `data-k`, which is empty for a slap or an ejection. `to` is the id of the person meant, or
   * undefined.
   */
  send(act: PassengerAct, key?: string | number, to?: number): void;
  voice(): VoiceChoice;
  setVoice(id: VoiceChoice): void;
}

/** What a button does, as its `data-pp` says, with `data-k` or `data-to`. `ask` and `back` are about an ejection. */
type Press = PassengerAct | 'ask' | 'back';

/**
 * `k` and `to` are written into the button as `data-k` and `data-to`, and reach `press` again as
 * strings.
 */
interface ButtonLook {
  k?: string | number;
  to?: number;
  /** What must have rested before it can be pressed. */
  rests?: ActionKey;
  style?: string;
  /**
   * Left undefined, the button gets no `aria-pressed`. With false it gets `aria-pressed="false"`,
   * as a toggle that is off.
   */
  pressed?: boolean;
}

export class PassengerPanel {
  private readonly fab: HTMLElement;
  private readonly panel: HTMLElement;
  private readonly note: HTMLElement;
  private readonly body: HTMLElement;
  /**
   * Whether the panel is unfolded. `visible` is about the round button, and the panel closes when
   * that goes.
   */
  private open = false;
  private visible = false;
  /** Who is about to be ejected, once the driver confirms; 0 for nobody. */
  private confirmId = 0;
  /** Until when each kind of action rests. */
  private readonly coolUntil = new Map<ActionKey, number>();
  /**
   * At most one is pending, as `paint` clears the old one before it sets the next.
   */
  private recheck: ReturnType<typeof setTimeout> | undefined;
  private noteTimer: ReturnType<typeof setTimeout> | undefined;

  constructor(private readonly host: PanelHost) {
    const title = tr('race.pp.title');
    this.fab = mountMarkup(
      html`<button type="button" id="passenger-fab" class="hidden" aria-label="${title}" aria-expanded="false">🎭</button>`,
      pageRoot(),
    );
    this.panel = mountMarkup(
      html`<div id="passenger-panel" class="hidden" role="dialog" aria-label="${title}"></div>`,
      pageRoot(),
    );
    // Beside the body and not in it, or the next `paint` would wipe the note out.
    this.note = mountMarkup(html`<p role="status" class="hidden"></p>`, this.panel);
    this.body = mountMarkup(html`<div></div>`, this.panel);
    this.fab.addEventListener('click', () => this.toggle());
    // Listens on the body, which stays, so the buttons that `paint` draws anew need no listeners
    // of their own.
    onClickIn(this.body, 'button', ({ dataset }) => this.press(dataset));
    this.panel.addEventListener('keydown', (event) => {
      // All other keys go on driving.
      if (event.key !== 'Escape') return;
      // Escape is used up here, so that nothing further out acts on it too. The focus then goes to
      // the round button, as the element that had it is now hidden.
      event.stopPropagation();
      this.close();
      this.fab.focus();
    });
    // Presses on the button or the panel must not reach listeners further out in the page.
    // Listeners on these elements themselves still run, so `toggle` gets its click. Being passive,
    // these handlers cannot hold up a touch.
    for (const element of [this.fab, this.panel]) {
      for (const type of ['pointerdown', 'touchstart', 'click']) {
        element.addEventListener(type, (event) => event.stopPropagation(), { passive: true });
      }
    }
  }

  setVisible(on: boolean): void {
    if (on === this.visible) return;
    this.visible = on;
    setShown(this.fab, on);
    if (on) this.refresh();
    else this.close();
  }

  /** After every change of the crew. */
  refresh(): void {
    // The class `rider` marks somebody in a crew who is not its driver. Without a crew it is taken
    // off.
    const state = this.host.state();
    this.fab.classList.toggle('rider', state !== null && state.me !== state.driverId);
    if (this.open) this.paint();
  }

  /**
   * Also drops an open ejection question, so the panel does not reopen with it. The rests in
   * `coolUntil` are kept, and show again at the next `paint`.
   */
  close(): void {
    this.setOpen(false);
    this.confirmId = 0;
    clearTimeout(this.recheck);
  }

  /** The relay thinks that it was too soon. Of a gadget it does not say which. */
  refused(act: PassengerAct, seconds: number): void {
    // The relay counts in seconds and `rest` in milliseconds: 4 becomes 4000. A refusal can
    // lengthen a rest that is already running but not shorten it.
    if (act !== 'gad') this.rest(act, seconds * 1000);
    this.say(tr(act === 'ej' ? 'race.pp.waitEject' : 'race.pp.wait', { w: seconds }));
  }

  private toggle(): void {
    if (this.open) this.close();
    else {
      // Opened before it is painted, because `paint` sets its timer only for an open panel.
      this.setOpen(true);
      this.paint();
    }
  }

  private setOpen(on: boolean): void {
    this.open = on;
    setShown(this.panel, on);
    this.fab.setAttribute('aria-expanded', String(on));
  }

  private say(text: string): void {
    // Without this, the timer of an earlier note would hide the new one too soon. An empty text
    // hides the note and sets no timer, which ends the chain.
    clearTimeout(this.noteTimer);
    setText(this.note, text);
    setShown(this.note, text !== '');
    if (text) this.noteTimer = setTimeout(() => this.say(''), NOTE_MS);
  }

  private press({ pp, k, to: whom }: DOMStringMap): void {
    const press = pp as Press;
    // An empty `data-to` gives 0 and a missing one NaN, and both become undefined. An id of 0 can
    // therefore not be addressed, in keeping with `confirmId`, where 0 is nobody.
    const to = Number(whom) || undefined;
    if (press === 'ask') this.confirmId = to ?? 0;
    else if (press === 'back') this.confirmId = 0;
    else if (press === 'voz') {
      // A voice prop goes to the host by `setVoice` and not through `send`, but it rests like an
      // action.
      this.host.setVoice(voicePropOrNone(k));
      this.rest('voz');
    } else {
      // Cleared before `rest` paints, so that the usual buttons come back at once.
      if (press === 'ej') this.confirmId = 0;
      const key = press === 'fr' ? Number(k) : k;
      this.host.send(press, key, to);
      this.rest(restKeyOf(press, key));
    }
    // Needed for `ask` and `back`, which start no rest and so have not painted yet.
    this.paint();
    // The button just pressed is no longer shown. The focus moves to the first one of the
    // question, which confirms.
    if (press === 'ask') this.body.querySelector('button')?.focus();
  }

  private rest(key: ActionKey, ms: number = ACTION_COOLDOWNS[key]): void {
    // The later end wins: with 5 s still to go, a new rest of 3 s changes nothing.
    // `performance.now()` does not jump when the system clock is set.
    this.coolUntil.set(key, Math.max(this.coolUntil.get(key) ?? 0, performance.now() + ms));
    if (this.open) this.paint();
  }

  private isResting(key: ActionKey | undefined): boolean {
    // A button without a key, such as `back`, is never disabled.
    return key !== undefined && (this.coolUntil.get(key) ?? 0) > performance.now();
  }

  private paint(): void {
    const state = this.host.state();
    redraw(this.body, state ? this.contentHtml(state) : html``);
    clearTimeout(this.recheck);
    // The nearest end still ahead. With ends in 1200 and 4000 ms, the panel is painted again after
    // 1230 ms, and that call sets the timer for the second. With nothing resting, `Math.min()`
    // gives Infinity and no timer is set.
    const next = Math.min(...[...this.coolUntil.values()].filter((until) => until > performance.now()));
    if (this.open && Number.isFinite(next)) {
      this.recheck = setTimeout(() => this.paint(), next - performance.now() + RECHECK_MS);
    }
  }

  private contentHtml({ me, driverId, people }: PanelState): Markup {
    const others = people.filter(({ id }) => id !== me);
    const drives = me === driverId;
    // Looked up afresh on each painting, so the question falls away if that person has left or
    // somebody else drives now.
    const victim = drives && others.find(({ id }) => id === this.confirmId);
    if (victim) return this.confirmHtml(victim);
    // Forgotten for good, or the question would pop up again once that person came back.
    this.confirmId = 0;
    const voice = this.host.voice();
    const emotes = EMOTES.map(({ id, icon, label }) => this.choice('emo', icon, dataText(label), { k: id }));
    const dances = READY_DANCES.map(({ id, icon, label }) => this.choice('dan', icon, dataText(label), { k: id }));
    const slaps = others.map(({ id, name }) =>
      this.choice('tap', '👋', id === driverId ? tr('race.pp.driver', { name }) : name, { to: id }),
    );
    const props = VOICE_PROPS.map(({ id, icon, label }) =>
      this.choice('voz', icon, dataText(label), { k: id, pressed: id === voice }),
    );
    // Offered only while a prop is worn. It takes the same way through `press` as putting one on.
    if (voice !== NO_PROP) props.push(this.choice('voz', '🚫', tr('race.pp.takeOff'), { k: NO_PROP }));
    return html`${section('race.pp.emotes', emotes)}${section('race.pp.dances', dances)}
      ${others.length > 0 && section('race.pp.slap', slaps)}
      ${section('race.pp.dash', [
        this.choice('gad', '🦆', tr('race.pp.horn'), { k: 'buzina' }),
        this.choice('gad', '🥶', tr('race.pp.air'), { k: 'ar' }),
      ])}
      ${section('race.pp.voice', props, 'race.pp.voiceHint')}
      ${drives && this.driverHtml(others)}`;
  }

  private driverHtml(others: readonly Person[]): Markup {
    // The index is what is sent, so reordering `PASSENGER_PHRASES` changes what each number means
    // to those who receive it.
    const phrases = PASSENGER_PHRASES.map((phrase, k) =>
      this.choice('fr', '🗣️', dataText(phrase), { k, style: 'chip wide' }),
    );
    // `ask` sends nothing and only opens the question, but it waits for the rest of `ej`, so that
    // nobody is asked in vain.
    const ejections = others.map(({ id, name }) =>
      this.button('ask', '⏏️', tr('race.pp.eject', { name }), { to: id, rests: 'ej', style: 'btn danger' }),
    );
    return html`${section('race.pp.phrases', phrases)}${others.length > 0 && section('race.pp.devil', ejections)}`;
  }

  private confirmHtml({ id, name }: Person): Markup {
    return html`<p>${tr('race.pp.ejectAsk', { name })}</p><div class="pp-row">
      ${this.button('ej', '⏏️', tr('race.pp.ejectGo'), { to: id, rests: 'ej', style: 'btn danger' })}
      ${this.button('back', '✋', tr('race.pp.cancel'), { style: 'btn' })}</div>`;
  }

  private choice(press: PassengerAct, icon: string, text: string, look: ButtonLook): Markup {
    // `look` is spread last, so a `rests` given there would win over the derived one.
    return this.button(press, icon, text, { rests: restKeyOf(press, look.k), ...look });
  }

  private button(press: Press, icon: string, text: string, look: ButtonLook): Markup {
    // Defaults replace undefined but not 0, so the first phrase keeps its `k` and gets the id
    // `pp-fr-0`. Callers give `k` or `to` but not both, which keeps the joined ids distinct:
    // slapping person 7 is `pp-tap-7`.
    const { k = '', to = '', rests, style = 'chip', pressed } = look;
    return html`<button type="button" class="${style} ${pressed && 'active'}" id="pp-${press}-${k}${to}"
      data-pp="${press}" data-k="${k}" data-to="${to}" ${pressed !== undefined && html`aria-pressed="${String(pressed)}"`}
      ${this.isResting(rests) && 'disabled'}><i aria-hidden="true">${icon}</i>${text}</button>`;
  }
}

function section(title: TextKey, buttons: HtmlValue, hint?: TextKey): Markup {
  return html`<section><h3>${tr(title)}</h3>${hint && html`<p>${tr(hint)}</p>`}<div class="pp-row">${buttons}</div></section>`;
}
