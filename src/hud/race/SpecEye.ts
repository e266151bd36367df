/** How many people are watching the player: an eye that blinks whenever the number changes. */
import { elById } from '@/base/dom/elements';
import { html, setHtml } from '@/base/dom/html';
import { drawnIcon } from '@/shell/look/icon';
import { registerTexts, tr } from '@/shell/text/texts';
import './specEye.lazy.css';

registerTexts({
  'race.spec.watching': { one: '{n} pessoa assistindo você', other: '{n} pessoas assistindo você' },
});

const EYE = drawnIcon(
  html`<path d="M2.5 12S6 5.5 12 5.5 21.5 12 21.5 12 18 18.5 12 18.5 2.5 12 2.5 12z"/><circle cx="12" cy="12" r="3"/>`,
);

export class SpecEye {
  private readonly root = document.createElement('div');

  constructor() {
    this.root.className = 'spec-eye';
    this.root.role = 'status';
    elById('hud-stack').prepend(this.root);
  }

  /** Only called when the number has changed. */
  set(count: number): void {
    const { root } = this;
    root.classList.toggle('on', count > 0);
    if (count === 0) return;
    root.ariaLabel = tr('race.spec.watching', { n: count });
    // New markup starts the blink anew.
    setHtml(root, html`${EYE}<b>${count}</b>`);
  }
}
