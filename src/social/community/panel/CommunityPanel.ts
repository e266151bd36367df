/**
 * The community's panel: its head, its tabs, and the sheet that opens over them. What stands between is drawn by its
 * parts: `messages/` draws a channel with its composer, and `clans/` the screens of the clans. Each fills `body` and
 * `foot`, names what its buttons and forms do, and is a `PanelPart`.
 *
 * The state is in `CommunityUi` (what is open) and its `player` (channels, settings, clan, conversations).
 */
import { closeDialog, openDialog } from '@/base/dom/dialogs';
import { elById, isUnhidden, setShown } from '@/base/dom/elements';
import { type Markup, setHtml, setText } from '@/base/dom/html';
import { mountMarkup } from '@/base/dom/mountMarkup';
import type { CommunityUi } from '../CommunityUi';
import markup from './community.lazy.html?raw';
import type { ChannelPart, ClanPart, PanelPart } from './panelPart';
import './community.lazy.css';

export class CommunityPanel {
  readonly root = mountMarkup(markup);
  readonly body = elById('cm-body');
  readonly foot = elById('cm-foot');
  private readonly sheet = elById('cm-sheet');

  /** `new ChannelView(this)` of `messages/ChannelView`. */
  readonly messages: ChannelPart | null = null;
  /** `new ClanPanes(this)` of `clans/ClanPanes`. */
  readonly clans: ClanPart | null = null;

  constructor(readonly ui: CommunityUi) {}

  /** Everything, after a change of tab, pane or player. */
  draw(): void {}

  /** A line under the list, for a few seconds. */
  say(text: string, isBad = false): void {}

  /** One at a time: a player's card, the settings, a form. */
  openSheet(content: Markup): void {
    setHtml(this.sheet, content);
    setShown(this.sheet, true);
  }

  closeSheet(): void {
    this.ui.player.sheetFor = null;
    setShown(this.sheet, false);
    this.sheet.replaceChildren();
  }
}
