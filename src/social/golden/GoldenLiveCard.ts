/** The card in the menu that tells of a golden ticket's holder who is in free roam just now, with the way to them. */
import { goldenNameHtml } from '@/account/tags/goldenTicket';
import { onClickIn } from '@/base/dom/elements';
import { html } from '@/base/dom/html';
import { mountMarkup } from '@/base/dom/mountMarkup';
import type { Game } from '@/core/Game';
import { enterFree } from '@/online/queue/queueEntry';
import { icon } from '@/shell/look/icon';
import { registerTexts, tr } from '@/shell/text/texts';
import { meetGolden } from './goldenPlayers';

registerTexts({
  'gt.live': 'Bilhete Dourado · na Pista livre agora',
  'gt.close': 'Fechar',
});

const MS = { shown: 12_000, leaving: 260 } as const;

export interface GoldenGuest {
  /** The name. */
  n: string;
  room: number;
}

export class GoldenLiveCard {
  private card: HTMLElement | null = null;
  private timer: ReturnType<typeof setTimeout> | undefined;

  constructor(private readonly game: Game) {}

  /** The first one whom this player has not been told of. */
  offer(guests: readonly GoldenGuest[]): void {
    if (this.card) return;
    const guest = guests.find(({ n }) => meetGolden('l', n));
    if (guest) this.show(guest);
  }

  /** At once, as when a race begins. */
  close(): void {
    clearTimeout(this.timer);
    this.card?.remove();
    this.card = null;
  }

  private show({ n, room }: GoldenGuest): void {
    const card = mountMarkup(html`<div class="notice gt-live">
      <p class="live" data-spoken>${goldenNameHtml(n)}<small>${tr('gt.live')}</small></p>
      <button type="button" class="btn" value="enter">${tr('lobby.enter')}</button>
      <button type="button" class="ico-btn" value="close" aria-label="${tr('gt.close')}">${icon('x')}</button>
    </div>`);
    onClickIn(card, 'button', ({ value }) => {
      this.leave();
      if (value === 'enter') enterFree(this.game, { room });
    });
    this.card = card;
    this.timer = setTimeout(() => this.leave(), MS.shown);
  }

  private leave(): void {
    const { card } = this;
    clearTimeout(this.timer);
    this.card = null;
    card?.classList.add('out');
    setTimeout(() => card?.remove(), MS.leaving);
  }
}
