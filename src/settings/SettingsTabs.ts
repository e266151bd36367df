/** The strip of tabs. It remembers the last one on the device; a pad's shoulder buttons are the menus' business. */
import { elById, setShown } from '@/base/dom/elements';
import { hScroller, type Scroller } from '@/base/dom/hScroller';
import { html, setHtml } from '@/base/dom/html';
import { mountMarkup } from '@/base/dom/mountMarkup';
import { readText, writeText } from '@/base/storage';
import { a11yState } from '@/shell/a11y/a11yState';
import { onLangChange, registerTexts, tr } from '@/shell/text/texts';
import type { Tab } from './rows/rowKinds';
import { wording } from './rows/rowViews';

// Registered while the module loads, before the constructor asks for the scroller's two labels.
registerTexts({ 'cfg.tabsPrev': 'Abas anteriores', 'cfg.tabsNext': 'Mais abas', 'cfg.tabGeneral': 'Geral' });

const TAB_KEY = 'corvena.settingsTab';

/**
 * Clicks and keys both go through `select`, which keeps the buttons, the panes and the stored
 * choice in step. The panes must be in the document before this is constructed, because `mark`
 * looks each one up by its id.
 */
export class SettingsTabs {
  /**
   * The id of the chosen tab, which is one of `tabs` from the constructor on.
   */
  current: string;
  private readonly strip = elById('set-tabs');
  private readonly scroller: Scroller;

  /** `onChange` hears of every change of tab, once its pane is shown. */
  constructor(
    private readonly tabs: readonly Tab[],
    private readonly onChange: () => void,
  ) {
    // The buttons come first, since `mark` finds them by id.
    for (const tab of tabs) this.addButton(tab);
    this.scroller = hScroller(this.strip, { prev: tr('cfg.tabsPrev'), next: tr('cfg.tabsNext') });
    this.strip.addEventListener('keydown', (event) => this.onKeyDown(event));
    // A phone that is turned upright has room for fewer tabs.
    addEventListener('resize', () => this.scroller.reveal(buttonOf(this.current)));
    const stored = readText(TAB_KEY);
    // A stored id that matches no tab falls back to the first one, so the list must not be empty.
    // `onChange` is not called here; the screen fills its pane when it opens.
    this.current = (tabs.find(({ id }) => id === stored) ?? tabs[0]).id;
    this.mark();
  }

  /** The button that opened the screen is gone, and the keyboard needs a place to go on from. */
  onShow(): void {
    const button = buttonOf(this.current);
    button.focus({ preventScroll: true });
    this.scroller.reveal(button);
  }

  private select(id: string): void {
    // Comes before the early return, so that choosing the current tab again still scrolls its
    // button into view.
    this.scroller.reveal(buttonOf(id), a11yState.reduceMotion ? undefined : 'smooth');
    if (id === this.current) return;
    this.current = id;
    writeText(TAB_KEY, id);
    this.mark();
    elById('set-scroll').scrollTop = 0;
    // Comes last because the listener reads `current` and expects the pane to be unhidden already.
    this.onChange();
  }

  private addButton({ id, label }: Tab): void {
    const button = mountMarkup(
      html`<button type="button" role="tab" id="set-tab-${id}" data-set-tab="${id}"
        aria-controls="set-pane-${id}">${wording(label)}</button>`,
      this.strip,
    );
    button.addEventListener('click', () => this.select(id));
    onLangChange(() => setHtml(button, wording(label)));
  }

  private mark(): void {
    for (const { id } of this.tabs) {
      const button = buttonOf(id);
      const chosen = id === this.current;
      button.classList.toggle('active', chosen);
      button.setAttribute('aria-selected', String(chosen));
      // Only the chosen button can be reached with the Tab key; the arrow keys move between the
      // others.
      button.tabIndex = chosen ? 0 : -1;
      setShown(elById(`set-pane-${id}`), chosen);
    }
  }

  private onKeyDown(event: KeyboardEvent): void {
    const index = this.tabs.findIndex(({ id }) => id === this.current);
    // The remainder and `at` wrap both ends. With five tabs, right from index 4 gives 5 % 5 = 0,
    // and left from 0 gives -1, which `at` takes as the last. End uses the same -1.
    const targets: Record<string, number> = { ArrowRight: index + 1, ArrowLeft: index - 1, Home: 0, End: -1 };
    const tab = event.key in targets && this.tabs.at(targets[event.key] % this.tabs.length);
    if (!tab) return;
    // Home and End would otherwise scroll as well, and listeners further up would also get the
    // key.
    event.preventDefault();
    event.stopPropagation();
    buttonOf(tab.id).focus({ preventScroll: true });
    this.select(tab.id);
  }
}

function buttonOf(tab: string): HTMLElement {
  return elById(`set-tab-${tab}`);
}
