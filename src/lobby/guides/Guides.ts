/**
 * The dialogs of the two guides. Each is drawn when it opens and leaves the page when it closes, so it always speaks
 * the language, and tells the rules, of that moment.
 */
import { closeDialog, openDialog } from '@/base/dom/dialogs';
import { onClick } from '@/base/dom/elements';
import { html, type Markup } from '@/base/dom/html';
import { mountMarkup } from '@/base/dom/mountMarkup';
import { icon } from '@/shell/look/icon';
import { tr } from '@/shell/text/texts';
import { guideIcon } from './guideIcons';
import { escapeGuideItems, type GuideItem, playGuideItems } from './guideItems';
import './guides.lazy.css';

const policeLink = () =>
  html`<button type="button" class="cv-sec" id="pg-police">${tr('dica.pg.police')}${icon('right')}</button>`;
const tutorialLink = () =>
  html`<button type="button" class="cv-sec pg-tutorial" id="pg-tutorial">${tr('dica.pg.tutorial')}${icon('right')}</button>`;

function itemHtml(item: GuideItem): Markup {
  return html`<li>${guideIcon(item.icon)}<div>
    <strong>${item.lead}</strong><p>${item.html}</p>${item.police && policeLink()}
  </div></li>`;
}

export class Guides {
  private root: HTMLElement | null = null;

  /** `opener` gets the focus back afterwards. */
  openPlayGuide(opener: HTMLElement): void {
    this.open('play-guide', tr('dica.pg.title'), playGuideItems(), opener, tutorialLink());
    onClick('pg-police', () => this.openEscapeGuide(opener));
    onClick('pg-tutorial', () => {
      this.close();
      // The run must not start under the dialog that led here.
      const below = opener.closest<HTMLElement>('.support');
      if (below) closeDialog(below);
      dispatchEvent(new Event('corvena:tutorial'));
    });
  }

  openEscapeGuide(opener: HTMLElement): void {
    this.open('escape-guide', tr('dica.eg.title'), escapeGuideItems(), opener);
  }

  /** Answers whether a guide was open. */
  close(): boolean {
    const { root } = this;
    if (root) closeDialog(root);
    return root !== null;
  }

  private open(id: string, title: string, items: readonly GuideItem[], opener: HTMLElement, link?: Markup): void {
    this.close();
    const root = mountMarkup(html`<div class="support guide hidden" id="${id}">
      <div class="dialog" role="dialog" aria-modal="true" aria-labelledby="${id}-title">
        <h2 id="${id}-title">${title}</h2>
        <ul class="eg-list" tabindex="0" aria-labelledby="${id}-title">${items.map(itemHtml)}</ul>
        <div class="guide-acts">${link}<button type="button" class="primary" id="${id}-no">${tr('dica.gotIt')}</button></div>
      </div>
    </div>`);
    const close = () => this.close();
    onClick(`${id}-no`, close);
    // Safari gives a pressed button no focus, and the dialog returns it to whatever had it.
    opener.focus({ preventScroll: true });
    this.root = root;
    openDialog(root, { onEscape: close, onBackdrop: close }).addEventListener('abort', () => {
      root.remove();
      this.root = null;
    });
  }
}
