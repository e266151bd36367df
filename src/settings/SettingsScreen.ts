/** The screen "Ajustes". It is made from the table of rows, and paints only the tab that is on screen. */
import { privacyPageUrl, termsPageUrl } from '@/account/terms/termsPages';
import { endUiColourPreview } from '@/account/uiColours/uiColours';
import { getOrMake } from '@/base/collections/getOrMake';
import { elById, isUnhidden, onClick, onClickIn } from '@/base/dom/elements';
import { html } from '@/base/dom/html';
import { mountMarkup } from '@/base/dom/mountMarkup';
import type { Game } from '@/core/Game';
import { addScreen, showScreen } from '@/hud/Hud';
import { watchGfx } from '@/render/quality/gfxOptions';
import { onA11yChange } from '@/shell/a11y/a11yState';
import { onEventsChange } from '@/shell/launch/currentEvent';
import { onLaunchApplied } from '@/shell/launch/launchSwitches';
import { onLangChange } from '@/shell/text/texts';
import { onPrices } from '@/shop/prices';
import type { Tab } from './rows/rowKinds';
import { mountEntry, PaneView, paintPane } from './rows/rowViews';
import { SettingsTabs } from './SettingsTabs';
import { closeSettings } from './settingsEntry';
import { openSettingsTab } from './settingsJump';
import { SETTINGS_TABS } from './settingsRows';
import markup from './settingsScreen.lazy.html?raw';
import './settingsScreen.lazy.css';

export class SettingsScreen {
  readonly root = mountMarkup(markup);
  /** Filled when their tab is first chosen. */
  private readonly panes = new Map<string, PaneView>();
  private readonly tabs: SettingsTabs;
  /** Aborts when the tab that is on screen leaves it. */
  private showing: AbortController | null = null;
  private focusedBefore: HTMLElement | null = null;

  constructor(private readonly game: Game) {
    for (const { id } of SETTINGS_TABS) {
      mountMarkup(
        html`<div class="set-pane hidden" id="set-pane-${id}" data-set-pane="${id}" role="tabpanel"
          aria-labelledby="set-tab-${id}"></div>`,
        elById('set-panes'),
      );
    }
    elById<HTMLAnchorElement>('set-privacy').href = privacyPageUrl();
    elById<HTMLAnchorElement>('set-terms').href = termsPageUrl();
    this.tabs = new SettingsTabs(SETTINGS_TABS, () => this.showPane());
    addScreen(game.hud, 'settings', this.root);
    this.listen();
  }

  open(): void {
    const { hud, settingsUi } = this.game;
    // The download may have taken long enough for the player to go elsewhere.
    if (hud.current !== 'menu' && hud.current !== 'pause') return;
    settingsUi.settingsFrom = hud.current;
    showScreen(hud, 'settings');
    this.showPane();
    this.tabs.onShow();
  }

  /** At a row of a tab; `selector` finds it, or anything in it. */
  openAt(tab: string, selector: string): void {
    this.open();
    openSettingsTab(tab, selector);
  }

  renderSettings(): void {
    const pane = this.showing && this.panes.get(this.tabs.current);
    if (pane) paintPane(pane);
  }

  /** During the exhaust test the screen steps aside, so that the car can be seen. */
  setPreviewing(on: boolean): void {
    if (on) this.focusedBefore = this.root.querySelector(':focus');
    this.root.classList.toggle('previewing', on);
    elById('settings-panel').inert = on;
    if (!on) this.focusedBefore?.focus({ preventScroll: true });
  }

  private listen(): void {
    onClick('btn-settings-back', () => closeSettings(this.game));
    onClickIn(this.root, '.setting-desc', ({ classList }) => classList.toggle('is-open'));
    const followed = [watchGfx, onA11yChange, onLaunchApplied, onLangChange, onEventsChange, onPrices];
    for (const follow of followed) follow(() => this.renderSettings());
    // Any other screen may take its place, and not all of them ask first.
    const watcher = new MutationObserver(() => isUnhidden(this.root) || this.onHidden());
    watcher.observe(this.root, { attributes: true, attributeFilter: ['class'] });
  }

  private onHidden(): void {
    this.leavePane();
    endUiColourPreview(this.game.settingsUi.colour);
  }

  private showPane(): void {
    this.leavePane();
    const tab = SETTINGS_TABS.find(({ id }) => id === this.tabs.current);
    if (!tab || !isUnhidden(this.root)) return;
    const pane = getOrMake(this.panes, tab.id, () => fillPane(tab, this.game));
    this.showing = new AbortController();
    for (const view of pane.blocks) view.show?.(this.showing.signal);
    paintPane(pane);
  }

  private leavePane(): void {
    this.showing?.abort();
    this.showing = null;
  }
}

function fillPane({ id, left, right }: Tab, game: Game): PaneView {
  const pane = new PaneView(game);
  for (const entries of [left, right]) {
    const column = mountMarkup(html`<div class="set-column"></div>`, elById(`set-pane-${id}`));
    for (const entry of entries) mountEntry(pane, entry, column);
  }
  return pane;
}
