/** A walk round the lobby after the tutorial: a lamp on one button after the other, with a card that says what it is. */
import { closeDialog, openDialog } from '@/base/dom/dialogs';
import { isLaidOut, within } from '@/base/dom/elements';
import { html, setText } from '@/base/dom/html';
import { mountMarkup } from '@/base/dom/mountMarkup';
import { screenBox } from '@/base/dom/screenBox';
import { clamp } from '@/base/maths';
import { readText, writeText } from '@/base/storage';
import { registerTexts, tr } from '@/shell/text/texts';
import './lobbyTour.lazy.css';

registerTexts({
  'lobby.t.aria': 'Conheça o lobby',
  'lobby.t.next': 'Próximo',
  'lobby.t.skip': 'Pular',
  'lobby.t.gotIt': 'Entendi',
  'lobby.t.go': 'Bora!',
  'lobby.t.notice': 'Aviso',
  'lobby.t.carStep': 'Seu carro · {i}/{n}',
  'lobby.t.allStep': 'Tudo liberado · {i}/{n}',
  'lobby.t.yourCar': 'Seu carro',
  'lobby.t.play': 'Jogar',
  'lobby.t.playSub': 'Recorde, Perseguição, Desafio do dia e mais',
  'lobby.t.mp': 'Multiplayer',
  'lobby.t.mpSub': 'Corra contra gente de verdade',
  'lobby.t.rank': 'Ranking',
  'lobby.t.rankSub': 'Os recordes de todo mundo: tente entrar',
  'lobby.t.garage': 'Garagem',
  'lobby.t.garageSub': 'Pinte e melhore o seu carro',
  'lobby.t.pass': 'Passe',
  'lobby.t.passSub': 'Missões que dão prêmios jogando',
  'lobby.t.shop': 'Loja',
  'lobby.t.shopSub': 'Carros e visuais',
  'lobby.t.acc': 'Conta',
  'lobby.t.accSub': 'Salve o progresso em qualquer aparelho',
});

/**
 * Any stored value counts as seen, so under another name the tour would come once more on each
 * device.
 */
const SEEN_KEY = 'corvena.tour';
/** How long a step stays when nobody taps. */
const STAYS_MS = { car: 7000, first: 4000, other: 3200 } as const;
/**
 * How long the tour stays in the page with the class "out" before its dialog is closed.
 */
const FADE_MS = 260;
const FOLLOW_MS = 100;
/**
 * The lamp reaches aroundTarget beyond each edge of the button; margin is kept to the window's
 * edges, gap between card and button.
 */
const PX = { aroundTarget: 6, widestCard: 320, margin: 16, gap: 14 } as const;

interface Step {
  /** The id of the button. */
  at: string;
  title: string;
  text: string;
}

/** A button that the lobby does not have yet is passed over. */
const BUTTONS = [
  ['btn-start', 'play'],
  ['btn-multiplayer', 'mp'],
  ['btn-ranking', 'rank'],
  ['btn-garage', 'garage'],
  ['btn-pass', 'pass'],
  ['btn-shop', 'shop'],
  ['btn-account', 'acc'],
] as const;

/**
 * The whole tour is offered once on each device. The car's step, which goes first, comes whenever there is something
 * to say about it.
 */
export function showLobbyTour(carText = '', carTitle = ''): void {
  // One that is fading out does not count, so a new tour can begin during the fade.
  if (document.querySelector('.ltour:not(.out)')) return;
  const seen = readText(SEEN_KEY) !== null;
  // Stored before the first step is shown, so a tour that is skipped at once counts as seen too.
  if (!seen) writeText(SEEN_KEY, '1');
  const car = { at: 'btn-garage', title: carTitle || tr('lobby.t.yourCar'), text: carText };
  const tour = BUTTONS.map(([at, key]) => ({ at, title: tr(`lobby.t.${key}`), text: tr(`lobby.t.${key}Sub`) }));
  // Filtered before the tour is built, so the counter has no gaps. The garage can come twice,
  // first with the car's text and then as a stop of the tour: with five visible buttons that makes
  // six steps.
  const steps = [...(carText ? [car] : []), ...(seen ? [] : tour)].filter(({ at }) => isOnScreen(at));
  // Compared by identity: if the garage button is not on screen, the car's step is gone and the
  // tour begins with the general heading and its shorter stay.
  if (steps.length > 0) new LobbyTour(steps, steps[0] === car);
}

function isOnScreen(id: string): boolean {
  const button = document.getElementById(id);
  return button !== null && isLaidOut(button) && screenBox(button).width > 0;
}

/**
 * Runs through its steps by next(), which taps and the timer share. However the dialog ends, the
 * abort handler in the constructor does the clearing up.
 */
class LobbyTour {
  private readonly root =
    mountMarkup(html`<div class="ltour hidden" role="dialog" aria-modal="true" aria-label="${tr('lobby.t.aria')}">
    <i class="ltour-spot"></i>
    <div class="ltour-card panel" aria-live="polite">
      <p class="kicker ltour-kick"></p>
      <h2 class="ltour-title"></h2>
      <p class="ltour-text"></p>
      <div class="acts">
        <button type="button" class="cv-sec ltour-skip">${tr('lobby.t.skip')}</button>
        <button type="button" class="primary ltour-next"></button>
      </div>
    </div>
  </div>`);
  /**
   * Before the first step, so that the first call of next() lands on 0.
   */
  private current = -1;
  /**
   * At most one is pending for the steps: next() clears the old one before it sets another.
   */
  private timer: ReturnType<typeof setTimeout> | undefined;

  constructor(
    private readonly steps: readonly Step[],
    private readonly startsWithCar: boolean,
  ) {
    const next = () => this.next();
    const close = () => this.close();
    this.part('next').addEventListener('click', next);
    this.part('skip').addEventListener('click', close);
    this.part('spot').addEventListener('click', next);
    const life = openDialog(this.root, { focus: this.part('next'), onEscape: close, onBackdrop: next });
    // The lobby's cards arrive one after the other, and move the buttons.
    const follow = setInterval(() => this.place(), FOLLOW_MS);
    // A race that begins closes it too, and must not find it over its own keys.
    life.addEventListener('abort', () => {
      // Left running, it would call next() on a tour that is no longer in the page.
      clearTimeout(this.timer);
      clearInterval(follow);
      this.root.remove();
    });
    this.next();
    // One frame later, so that a transition can start from the state without the class.
    requestAnimationFrame(() => this.root.classList.add('on'));
  }

  private part(name: string): HTMLElement {
    return within(this.root, `.ltour-${name}`);
  }

  private next(): void {
    // After a tap the old timer would still fire and cut the new step short.
    clearTimeout(this.timer);
    this.current++;
    // Past the last step this is undefined, so the last button and the last timer both end the
    // tour here.
    const step = this.steps.at(this.current);
    if (!step) {
      this.close();
      return;
    }
    const isLast = this.current === this.steps.length - 1;
    setText(this.part('kick'), this.kicker());
    setText(this.part('title'), step.title);
    setText(this.part('text'), step.text);
    // The single step is tested first, because it is also the last one and would otherwise get the
    // tour's closing word.
    setText(this.part('next'), tr(this.steps.length === 1 ? 'lobby.t.gotIt' : isLast ? 'lobby.t.go' : 'lobby.t.next'));
    this.place();
    const stays = this.current > 0 ? 'other' : this.startsWithCar ? 'car' : 'first';
    this.timer = setTimeout(() => this.next(), STAYS_MS[stays]);
  }

  /**
   * Only the first step names its subject: six steps with the car give "Seu carro · 1/6", then
   * "2/6". A single step is a notice without a counter.
   */
  private kicker(): string {
    const i = this.current + 1;
    const n = this.steps.length;
    if (n === 1) return tr('lobby.t.notice');
    return i > 1 ? `${i}/${n}` : tr(this.startsWithCar ? 'lobby.t.carStep' : 'lobby.t.allStep', { i, n });
  }

  /** The card stands above or below the button, where there is more room; in a low window that has neither, beside it. */
  private place(): void {
    // After the last step the index lies past the end while the interval runs on through the fade;
    // no button is found then, and the card stays where it was.
    const button = document.getElementById(this.steps[this.current]?.at);
    if (!button) return;
    const target = screenBox(button);
    const { aroundTarget, widestCard, margin, gap } = PX;
    // A button of 200 × 50 at 100, 100 gets a lamp of 212 × 62 at 94, 94.
    const spot = this.part('spot').style;
    spot.left = `${target.left - aroundTarget}px`;
    spot.top = `${target.top - aroundTarget}px`;
    spot.width = `${target.width + 2 * aroundTarget}px`;
    spot.height = `${target.height + 2 * aroundTarget}px`;

    const card = this.part('card');
    const width = Math.min(widestCard, innerWidth - 2 * margin);
    card.style.width = `${width}px`;
    // Read after the width is set, because the text wraps by it and the height follows.
    const height = card.offsetHeight;
    const isBelow = innerHeight - target.bottom > target.top;
    // Held inside the window on the chosen side, which in a low window can push the card over the
    // button.
    const top = isBelow
      ? Math.min(innerHeight - margin - height, target.bottom + gap)
      : Math.max(margin, target.top - gap - height);
    const coversTarget = top < target.bottom && top + height > target.top;
    // The right side is tried first, then the left. If the left has no room either, the card is
    // centred on the button although it covers it.
    const right = target.right + gap;
    const beside = right + width + margin <= innerWidth ? right : target.left - gap - width;
    const left = coversTarget && beside >= margin ? beside : target.left + target.width / 2 - width / 2;
    // The width leaves a margin on both sides, so the upper limit is not below the lower one. A
    // card of 320 centred on a button from 100 to 300 begins at 200 - 160 = 40.
    card.style.left = `${clamp(left, margin, innerWidth - width - margin)}px`;
    card.style.top = `${top}px`;
  }

  private close(): void {
    // Otherwise the next step could still appear during the fade.
    clearTimeout(this.timer);
    this.root.classList.add('out');
    setTimeout(() => closeDialog(this.root), FADE_MS);
  }
}
