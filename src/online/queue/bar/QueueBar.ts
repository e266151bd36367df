/** A search that has been folded away: a bar at the top of the page with its time, the way back, and how it ended. */
import { elById, isUnhidden, onClick, setShown } from '@/base/dom/elements';
import { setText } from '@/base/dom/html';
import { mountMarkup } from '@/base/dom/mountMarkup';
import { clockText } from '@/base/maths';
import type { Game } from '@/core/Game';
import { queueEtaText } from '@/online/queue/queueEta';
import { cancelMinQueue, queueTick, restoreQueue } from './minimisedQueue';
import markup from './queueBar.lazy.html?raw';
import './queueBar.lazy.css';

const ENDING_MS = 3200;

export class QueueBar {
  private readonly root = mountMarkup(markup, document.body);
  private since = 0;
  private ticker: ReturnType<typeof setInterval> | undefined;
  private hideTimer: ReturnType<typeof setTimeout> | undefined;

  constructor(private readonly game: Game) {
    onClick('qbar-open', () => restoreQueue(game));
    onClick('qbar-x', () => cancelMinQueue(game));
  }

  get visible(): boolean {
    return isUnhidden(this.root);
  }

  /** `since` is the start of the search on the wall clock; without one it starts now. */
  show(since = 0): void {
    this.stop();
    this.since = since || Date.now();
    this.setEnding('');
    this.setVisible(true);
    this.paint();
    this.ticker = setInterval(() => {
      this.paint();
      queueTick(this.game);
    }, 1000);
  }

  /** The search has ended without a match: the bar says so for a moment. */
  lost(text: string): void {
    if (!this.visible) return;
    this.stop();
    this.setEnding(text);
    this.hideTimer = setTimeout(() => this.hide(), ENDING_MS);
  }

  hide(): void {
    this.stop();
    this.setVisible(false);
  }

  private paint(): void {
    const seconds = Math.max(0, Math.floor((Date.now() - this.since) / 1000));
    const eta = queueEtaText(this.game.mp.queueEst);
    setText(elById('qbar-clock'), eta ? `${clockText(seconds)} · ${eta}` : clockText(seconds));
  }

  private stop(): void {
    clearInterval(this.ticker);
    clearTimeout(this.hideTimer);
  }

  private setEnding(text: string): void {
    this.root.classList.toggle('is-lost', text !== '');
    setText(elById('qbar-end'), text);
  }

  private setVisible(visible: boolean): void {
    setShown(this.root, visible);
    document.documentElement.classList.toggle('qbar-on', visible);
  }
}
