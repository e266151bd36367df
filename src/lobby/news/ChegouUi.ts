/** "Chegou no Corvena": one taped box for each thing that is new, which the player tears open. */
import { dropDialog, openDialog } from '@/base/dom/dialogs';
import { html, type Markup } from '@/base/dom/html';
import { mountMarkup } from '@/base/dom/mountMarkup';
import { sleep } from '@/base/frames';
import { scanThumbs } from '@/cars/thumbs/carThumbs';
import type { Game } from '@/core/Game';
import { rarityColor } from '@/economy/reveal/rarities';
import { revealCard } from '@/economy/reveal/revealKit';
import { tickSound, whooshSound } from '@/economy/reveal/revealSounds';
import { revealAudioOf } from '@/economy/reveal/revealVoices';
import { icon } from '@/shell/look/icon';
import { motionCalm } from '@/shell/menu/motionGates';
import { registerTexts, tr } from '@/shell/text/texts';
import { openShop } from '@/shop/shopEntrance';
import { type Box, boxesOf, type ChegouRecord } from './arrivalBoxes';
import { openNews } from './newsButton';
import './chegou.lazy.css';
import './newsItems.lazy.css';

registerTexts({
  'ch.title': 'Chegou no Corvena',
  'ch.skip': 'Pular',
  'ch.hint': { one: 'Toque na caixa para abrir.', other: 'Toque nas caixas para abrir.' },
  'ch.face': '{title}: toque para abrir',
  'ch.all': 'Abrir tudo',
});

const TIMING_MS = { entranceStep: 70, betweenReveals: 90, leave: 180 } as const;

/**
 * Shows the boxes of one record in a dialog. Clicks are caught at its root; a box leaves the
 * sealed ones when its reveal begins, and its face gives way to the content in the middle of that
 * reveal.
 */
export class ChegouUi {
  /**
   * Null while nothing is open. A running revealAll() also compares it, to notice that its dialog
   * is gone.
   */
  private root: HTMLElement | null = null;
  /** The cards that nobody has touched yet, in their order. */
  private sealed = new Map<HTMLElement, Box>();
  private revealingAll = false;

  constructor(private readonly game: Game) {}

  open(record: ChegouRecord): void {
    // The markup has fixed ids, so an earlier dialog must be out of the page before the new one is
    // mounted. It goes even if the new record has no boxes.
    this.close({ atOnce: true });
    const boxes = boxesOf(record);
    if (boxes.length === 0) return;
    const root = mountMarkup(dialogHtml(boxes));
    const cards = [...root.querySelectorAll<HTMLElement>('.ch-card')];
    const close = () => this.close();
    this.root = root;
    // Paired by position: dialogHtml() writes one card for each box, in the same order.
    this.sealed = new Map(cards.map((card, place) => [card, boxes[place]]));
    const signal = openDialog(root, { focus: cards[0].querySelector('button'), onEscape: close, onBackdrop: close });
    // One listener at the root also serves the buttons that come with a box's content later. The
    // signal ends it with the dialog.
    root.addEventListener('click', (event) => this.click(event), { signal });
    // Error events of pictures do not bubble, so they can be caught up here only while capturing.
    root.addEventListener('error', dropBrokenPicture, { signal, capture: true });
  }

  close({ atOnce = false } = {}): void {
    const { root } = this;
    if (!root) return;
    // Cleared before the delay, so a second call does nothing and a running revealAll() stops.
    this.root = null;
    // Holds on to this root, because another dialog may be open by the time the delay is over.
    const remove = () => dropDialog(root);
    root.classList.add('ch-bye');
    if (atOnce || motionCalm()) remove();
    else setTimeout(remove, TIMING_MS.leave);
  }

  private click({ target }: Event): void {
    // The press may land on an icon or a word inside the button.
    const button = target instanceof Element ? target.closest<HTMLElement>('[data-a]') : null;
    const card = button?.closest<HTMLElement>('.ch-card');
    const action = button?.dataset.a;
    if (action === 'close') this.close();
    else if (action === 'all') void this.revealAll();
    else if (action === 'reveal' && card) void this.reveal(card);
    else if (action) this.leaveFor(action);
  }

  private leaveFor(place: string): void {
    const { game } = this;
    // At once, so that the boxes do not lie over the place that opens next.
    this.close({ atOnce: true });
    if (place === 'news') void openNews(game);
    else if (place === 'shop') void openShop(game);
    else if (place === 'galpao') void game.screens.galpao.ui.open();
    else game.commands.openAccount();
  }

  private async reveal(card: HTMLElement): Promise<void> {
    const box = this.sealed.get(card);
    if (!box) return;
    // Taken out before anything is awaited: a second press, or revealAll() reaching the same card,
    // then finds no box and returns.
    this.sealed.delete(card);
    const audio = revealAudioOf(this.game.audio);
    tickSound(audio);
    whooshSound(audio);
    card.classList.add('is-opening');
    // The content appears at onHit, but the promise is awaited to its end, which keeps the boxes
    // of revealAll() one after the other.
    await revealCard(card, { rarity: box.r, audio, onHit: () => showContent(card, box) });
    // Nothing is sealed any more once the last reveal has begun, so the button to open all has no
    // work left.
    if (this.sealed.size === 0) this.dropOpenAll();
  }

  private async revealAll(): Promise<void> {
    if (this.revealingAll) return;
    const { root, sealed } = this;
    this.revealingAll = true;
    // A map may shrink while it is walked: cards that the player opens in the meantime are passed
    // over.
    for (const card of sealed.keys()) {
      // The dialog may have been closed, or replaced by another, during the last wait.
      if (this.root !== root) break;
      card.scrollIntoView?.({ block: 'nearest' });
      await this.reveal(card);
      if (!motionCalm()) await sleep(TIMING_MS.betweenReveals);
    }
    this.revealingAll = false;
  }

  private dropOpenAll(): void {
    const button = this.root?.querySelector('[data-a="all"]');
    // Focus moves first; removing the focused button would drop it to the page's body, outside the
    // dialog.
    if (button === document.activeElement) this.root?.querySelector<HTMLElement>('#ch-close')?.focus();
    button?.remove();
    this.root?.classList.add('all-open');
  }
}

function showContent(card: HTMLElement, box: Box): void {
  const face = card.querySelector('.ch-face');
  // Asked before the face is replaced, since focus is lost with it.
  const hadFocus = face === document.activeElement;
  const content = mountMarkup(html`<div class="ch-content" tabindex="-1">${box.content()}</div>`, card);
  card.classList.replace('is-opening', 'is-open');
  // The content was mounted inside the card and is moved from there into the place of the face.
  face?.replaceWith(content);
  scanThumbs(content);
  // Not its button: a second press of the key that opened the box would lead away unread.
  if (hadFocus) content.focus({ preventScroll: true });
}

function dropBrokenPicture({ target }: Event): void {
  // Takes away just the picture; the words around it stay.
  if (target instanceof HTMLImageElement) target.remove();
}

function dialogHtml(boxes: readonly Box[]): Markup {
  // The number picks singular or plural for the hint, goes into the list's class and decides
  // whether there is a button to open all.
  const n = boxes.length;
  return html`<div class="support cv-ch hidden" id="chegou" translate="no" role="dialog" aria-modal="true" aria-labelledby="ch-title">
    <div class="ch-panel">
      <header class="ch-head">
        <h2 id="ch-title">${tr('ch.title')}</h2>
        <p class="ch-hint">${tr('ch.hint', { n })}</p>
        <button type="button" class="ghost" id="ch-close" data-a="close">${tr('ch.skip')}${icon('x')}</button>
      </header>
      <ul class="ch-cards n${n}">${boxes.map(cardHtml)}</ul>
      ${n > 1 && html`<button type="button" class="primary" data-a="all">${tr('ch.all')}</button>`}
    </div>
  </div>`;
}

function cardHtml({ k, r, icon: sign, title, sub }: Box, place: number): Markup {
  // The boxes enter one after the other: the first at once, the third after 2 × 70 = 140 ms.
  const style = `--rv:${rarityColor(r)};--delay:${TIMING_MS.entranceStep * place}ms`;
  return html`<li class="ch-card" data-k="${k}" data-r="${r}" style="${style}">
    <button type="button" class="ch-face" data-a="reveal" aria-label="${tr('ch.face', { title })}">
      <i class="ch-tape"></i>
      <span class="ch-label">${icon(sign)}<b>${title}</b><small>${sub}</small></span>
    </button>
  </li>`;
}
