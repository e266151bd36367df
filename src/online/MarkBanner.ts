/** Over the race: a distance that somebody has set, and the seconds that are left to drive past it. */
import { elById } from '@/base/dom/elements';
import { type Markup, setHtml } from '@/base/dom/html';
import './markBanner.lazy.css';

const REFRESH_MS = 250;

export class MarkBanner {
  private readonly el = Object.assign(document.createElement('div'), { className: 'rk-mark', role: 'status' });
  private timer = 0;
  private shown = '';

  /** The banner takes the place of the one before, and goes by itself. `isChase`: this player has to pass the mark. */
  show(inMs: number, isChase: boolean, words: (secondsLeft: number) => Markup): void {
    const deadline = performance.now() + Math.max(0, inMs);
    window.clearInterval(this.timer);
    this.el.classList.toggle('is-chase', isChase);
    if (!this.el.isConnected) elById('hud-stack').append(this.el);
    const refresh = (): void => {
      const seconds = Math.max(0, Math.ceil((deadline - performance.now()) / 1000));
      if (seconds > 0) this.render(words(seconds));
      else this.clear();
    };
    this.timer = window.setInterval(refresh, REFRESH_MS);
    refresh();
  }

  clear(): void {
    window.clearInterval(this.timer);
    this.el.remove();
  }

  private render(words: Markup): void {
    if (words.toString() === this.shown) return;
    this.shown = words.toString();
    setHtml(this.el, words);
  }
}
