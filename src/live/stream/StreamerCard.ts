/** The live-stream mode's card on the modes screen, for accounts that stream. */
import { elById, isLaidOut } from '@/base/dom/elements';
import { mountMarkup } from '@/base/dom/mountMarkup';
import type { Game } from '@/core/Game';
import { onStreamerFlags, streamerAvailable } from '@/site/streamerSwitches';
import markup from './streamerCard.lazy.html?raw';
import './streamerCard.lazy.css';

export class StreamerCard {
  private readonly element = mountMarkup(markup);

  constructor(private readonly game: Game) {
    this.element.remove();
    this.element.addEventListener('click', () => void game.screens.streamer.ui.open());
    onStreamerFlags(() => this.followSwitches());
  }

  /** Whenever the modes screen opens. It stands last. */
  paintCard(): void {
    const list = elById('mode-list');
    if (!streamerAvailable() || !this.game.account.user?.stLive) this.element.remove();
    else if (list.lastElementChild !== this.element) list.append(this.element);
  }

  /** On an open screen nothing appears under the player's finger: a card that is allowed again waits for the next time. */
  private followSwitches(): void {
    if (!streamerAvailable()) this.game.streamer.armed = false;
    if (isLaidOut(this.element)) this.element.remove();
  }
}
