/** The dark bars of a film over and under the race, with a caption for each shot of the flight over the grid. */
import { elById, within } from '@/base/dom/elements';
import { html, setHtml } from '@/base/dom/html';
import { mountMarkup } from '@/base/dom/mountMarkup';
import { afterTwoFrames } from '@/base/frames';
import type { Caption } from './entryTexts';

export class EntradaBar {
  private readonly el = mountMarkup(html`<div id="entrada-bar" translate="no"><p></p></div>`, elById('hud'));
  private readonly caption = within(this.el, 'p');

  constructor(first: Caption) {
    elById('hud').prepend(this.el);
    this.show(first);
    afterTwoFrames(() => this.el.classList.add('on'));
  }

  /** Null leaves the picture to itself. A new element plays its entrance. */
  show(caption: Caption | null): void {
    this.caption.replaceChildren();
    if (!caption) return;
    const [name, sub] = caption;
    setHtml(this.caption, html`<span><b>${name}</b><small>${sub}</small></span>`);
  }

  remove(): void {
    this.el.remove();
  }
}
