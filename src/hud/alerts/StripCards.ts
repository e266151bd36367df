/** The cards of the alert strip: an icon each, with a number and a bar where it has them. Only changes are written. */
import { elById } from '@/base/dom/elements';
import { html, setText } from '@/base/dom/html';
import { mountMarkup } from '@/base/dom/mountMarkup';
import { registerTexts, tr } from '@/shell/text/texts';
import { type CardIcon, cardIconHtml } from './cardIcons';

registerTexts({
  'race.hs.police': 'Polícia atrás de você',
  'race.hs.rival': 'Piloto atrás de você',
  'race.hs.radar': 'Radar à frente',
  'race.hs.next': 'Próximo trecho',
  'race.hs.zone': 'Trecho',
  'race.hs.nitro': 'Nitro',
  'race.hs.combo': 'Raspão',
  'race.hs.escape': 'Fugiu',
  'race.hs.cop': 'Polícia',
  'race.hs.goal': 'Meta do ranking',
  'race.hs.room': 'Sua posição na sala',
  'race.hs.free': 'Sua posição agora',
  'race.hs.toast': 'Aviso',
  'race.hs.ghost': 'Atravessar',
});

/** Every card and its icon. Its title is the text `race.hs.<key>`. */
const CARDS = {
  police: 'police',
  rival: 'rival',
  heli: 'heli',
  heat: 'heat',
  chase: 'siren',
  radar: 'radar',
  next: 'fork',
  zone: 'road',
  nitro: 'bolt',
  combo: 'combo',
  escape: 'ok',
  cop: 'siren',
  goal: 'trophy',
  room: 'flag',
  free: 'flag',
  toast: 'bell',
  ghost: 'ghost',
} as const satisfies Record<string, CardIcon>;

export type CardKey = keyof typeof CARDS;
type Tone = '' | 'hs-hot' | 'hs-warn' | 'hs-gold' | 'hs-purple';

/** What a card says besides its icon. */
export interface CardLook {
  text?: string;
  tone?: Tone;
  /** How full its bar is, from 0 to 1; without it there is none. */
  fill?: number;
  /** For a card that is named after what it shows. */
  title?: string;
}

const NO_BAR = -1;
const FILL_STEPS = 20;

interface Card {
  el: HTMLElement;
  txt: Element;
  bar: HTMLElement;
  tone: Tone;
  fill: number;
}

export class StripCards {
  readonly root = Object.assign(document.createElement('div'), { id: 'hs-strip', ariaHidden: 'true' });
  private readonly cards = new Map<CardKey, Card>();

  constructor() {
    elById('hud-lcol').prepend(this.root);
  }

  /** Null while it is off. A card is made when it first comes on, so the strip grows in the order in which things happen. */
  paintCard(key: CardKey, look: CardLook | null): void {
    if (!look && !this.cards.has(key)) return;
    const card = this.cardOf(key);
    const { classList } = card.el;
    classList.toggle('hs-off', !look);
    if (!look) return;
    const { text = '', tone = '', fill = NO_BAR, title } = look;
    classList.toggle('has-t', text !== '');
    classList.toggle('has-b', fill >= 0);
    setText(card.txt, text);
    if (title && card.el.title !== title) card.el.title = title;
    if (tone !== card.tone) {
      if (card.tone) classList.remove(card.tone);
      if (tone) classList.add(tone);
      card.tone = tone;
    }
    const stepped = Math.round(fill * FILL_STEPS) / FILL_STEPS;
    if (stepped !== card.fill) card.bar.style.transform = `scaleX(${Math.max(0, stepped)})`;
    card.fill = stepped;
  }

  private cardOf(key: CardKey): Card {
    const known = this.cards.get(key);
    if (known) return known;
    const el = mountMarkup(
      html`<div class="hs-card" data-k="${key}" title="${tr(`race.hs.${key}`)}">${cardIconHtml(CARDS[key])}<b></b><span class="hs-bar"><i></i></span></div>`,
      this.root,
    );
    const [, txt, track] = el.children;
    const card: Card = { el, txt, bar: track.firstElementChild as HTMLElement, tone: '', fill: NO_BAR };
    this.cards.set(key, card);
    return card;
  }
}
