/** What a live adds to the HUD: how full the goal is, and how near the arrest. The page is written only on a change. */
import { elById, setShown } from '@/base/dom/elements';
import { html, setText } from '@/base/dom/html';
import { mountMarkup } from '@/base/dom/mountMarkup';
import { registerTexts, tr } from '@/shell/text/texts';
import type { Procurado } from '../Procurado';
import type { StreamGoal } from '../StreamGoal';
import './streamHud.lazy.css';

registerTexts({
  'stream.hud.goal': 'Meta da live',
  'stream.hud.now': 'Agora!',
  'stream.hud.wanted': 'Procurado',
  'stream.hud.lives': '{n} vidas',
  'stream.hud.life': '1 vida',
});

/**
 * The bar of the arrest moves in steps of 4 percent, so small changes of the danger do not write
 * to the page.
 */
const DANGER_STEPS = 25;

/** A word, a figure, and a bar below them. */
class Gauge {
  readonly root: HTMLElement;
  /** What it shows, as one number. */
  private key = -1;

  /**
   * show() finds the parts by their position, so this markup and the indexes there have to change
   * together.
   */
  constructor(className: string, columnId: string) {
    const markup = html`<div class="${className} hidden"><p><span></span><b></b></p><div class="bar"><i></i></div></div>`;
    this.root = mountMarkup(markup, elById(columnId));
  }

  /**
   * Remembers the key in the same call, so a caller that hears true has to show the new state at
   * once: the next call with that key answers false.
   */
  isNews(key: number): boolean {
    const isNews = key !== this.key;
    this.key = key;
    return isNews;
  }

  show(word: string, figure: string, fill: number): void {
    const [text, bar] = this.root.children;
    setText(text.children[0], word);
    setText(text.children[1], figure);
    (bar as HTMLElement).style.setProperty('--v', `${100 * fill}%`);
    setShown(this.root, true);
  }

  hide(): void {
    // No real state has the key -1, so the first frame after hiding counts as news and shows the
    // gauge again.
    this.key = -1;
    setShown(this.root, false);
  }
}

export class StreamHud {
  private readonly meta = new Gauge('st-meta', 'hud-lcol');
  private readonly wanted = new Gauge('st-wanted', 'hud-stack');

  frame(goal: StreamGoal, proc: Procurado | null): void {
    const isNow = goal.phase !== 'build';
    // 101 lies outside the 0 to 100 of the filling, so the festival differs from a full goal that
    // still waits for a race. Rounding down keeps 1999 of 2000 points at 99%.
    const percent = isNow ? 101 : Math.floor(100 * goal.fill);
    if (this.meta.isNews(percent)) {
      this.meta.root.classList.toggle('live-now', isNow);
      this.meta.show(tr('stream.hud.goal'), isNow ? tr('stream.hud.now') : `${percent}%`, isNow ? 1 : goal.fill);
    }
    if (!proc) return;
    const danger = Math.round(DANGER_STEPS * proc.danger);
    // Lives and danger share one key without collisions as long as the danger stays between 0 and
    // 1. Two lives with 0.5 give 2 * 26 + 13 = 65; two with full danger give 77, and three with
    // none give 78.
    if (!this.wanted.isNews(proc.lives * (DANGER_STEPS + 1) + danger)) return;
    const lives = proc.lives === 1 ? tr('stream.hud.life') : tr('stream.hud.lives', { n: proc.lives });
    this.wanted.show(tr('stream.hud.wanted'), lives, danger / DANGER_STEPS);
  }

  hide(): void {
    this.meta.hide();
    this.wanted.hide();
  }
}
