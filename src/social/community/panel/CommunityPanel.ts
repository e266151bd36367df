/**
 * The community's panel: its head, its tabs, the friends' conversations, and the sheet that opens over them. The rest
 * is drawn by its parts: `messages/` draws a channel with its composer, and `clans/` the screens of the clans. Each
 * fills `body` and `foot`, names what its buttons and forms do, and is a `PanelPart`.
 *
 * The state is in `CommunityUi` (what is open) and in its `player` (channels, settings, clan, conversations).
 */
import { closeDialog, openDialog } from '@/base/dom/dialogs';
import { elById, isTouchDevice, isUnhidden, onSubmit, setShown } from '@/base/dom/elements';
import { html, type Markup, setHtml, setText } from '@/base/dom/html';
import { mountMarkup } from '@/base/dom/mountMarkup';
import { isOneOf } from '@/base/fields';
import { icon } from '@/shell/look/icon';
import { registerTexts, tr } from '@/shell/text/texts';
import { ClanPanes } from '../../clans/ClanPanes';
import type { CommunityTab, CommunityUi } from '../CommunityUi';
import { syncChannels } from '../channels/channelSet';
import { readChannel } from '../channels/readChannel';
import { leaveDm, loadDm, openDm } from '../conversations';
import { type CommunityNews, countText, paintBadge } from '../menu/menuBadges';
import { ChannelView } from '../messages/ChannelView';
import markup from './community.lazy.html?raw';
import { conversationsHtml } from './conversationList';
import { liveHtml, panelTitle } from './panelHead';
import type { PanelPart } from './panelPart';
import './community.lazy.css';

registerTexts({
  'soc.cm.loginTitle': 'Entre para conversar',
  'soc.cm.loginText': 'O chat é só para quem tem conta: assim a gente consegue manter a comunidade segura.',
  'soc.cm.loginBtn': 'Entrar na conta',
  'soc.cm.loading': 'Carregando…',
});

const TABS: readonly CommunityTab[] = ['global', 'clan', 'dm', 'influ'];
const MS = { note: 3500, bad: 6000, focus: 50, goTo: 1200 } as const;

export class CommunityPanel implements PanelPart {
  readonly root = mountMarkup(markup);
  readonly body = elById('cm-body');
  readonly foot = elById('cm-foot');
  private readonly sheet = elById('cm-sheet');
  private readonly note = elById('cm-note');
  private noteTimer: ReturnType<typeof setTimeout> | undefined;

  readonly messages = new ChannelView(this);
  readonly clans = new ClanPanes(this);

  readonly forms = {};
  readonly presses: PanelPart['presses'] = {
    close: () => this.ui.close(),
    'sheet-close': () => this.closeSheet(),
    login: () => {
      this.ui.close();
      void this.ui.game.commands.openAccount();
    },
    'dm-open': ({ dataset }) => openDm(this.ui, dataset.name ?? ''),
    'dm-back': () => leaveDm(this.ui),
    'dm-friends': () => {
      this.ui.close();
      void this.ui.game.screens.friends.ui.openFriends();
    },
  };

  constructor(readonly ui: CommunityUi) {
    this.root.addEventListener('click', ({ target }) => target instanceof Element && this.press(target));
    onSubmit(this.root, (form) => {
      for (const { forms } of this.parts) forms[form.id]?.(form);
    });
    for (const type of ['input', 'change']) {
      this.root.addEventListener(type, (event) => {
        for (const part of this.parts) part.onField?.(event.target as HTMLInputElement, event);
      });
    }
  }

  private get parts(): PanelPart[] {
    return [this, this.messages, this.clans];
  }

  show(): void {
    const close = () => this.ui.close();
    const visit = openDialog(this.root, {
      focus: elById('cm-close'),
      onEscape: () => this.stepBack(),
      onBackdrop: close,
    });
    // Whatever else closes the panel must not leave its channel open: what is said there would count as read.
    visit.addEventListener('abort', close);
  }

  hide(): void {
    this.closeSheet();
    this.messages.rest();
    closeDialog(this.root);
  }

  /** Everything, after a change of tab, pane or player. */
  draw(): void {
    const { ui, root } = this;
    const { player, tab, channel } = ui;
    if (!ui.openNow) return;
    root.dataset.view = tab;
    for (const button of root.querySelectorAll('[data-tab]')) {
      button.setAttribute('aria-selected', String(button.getAttribute('data-tab') === tab));
    }
    const tag = (player.mine ? player.mine.clan : player.settings?.clan)?.tag;
    setText(elById('cm-tab-tag'), tag ? `[${tag}]` : '');
    if (channel && ui.isShown(ui.curCh)) readChannel(ui, channel);
    paintBadge(ui);
    this.drawHead();
    this.drawBody();
  }

  drawHead(): void {
    const { title, kicker } = panelTitle(this.ui);
    setText(elById('cm-title'), title);
    setText(elById('cm-kicker'), kicker);
    setHtml(elById('cm-live'), liveHtml(this.ui));
  }

  private drawBody(): void {
    const { ui, body, foot } = this;
    const { player, tab } = ui;
    const { dms, mine } = player;
    if (player.name && tab === 'clan' && mine) {
      if (!mine.clan && (ui.pane === 'chat' || ui.pane === 'invite')) ui.pane = 'hub';
      if (ui.pane !== 'chat') {
        foot.replaceChildren();
        this.clans.draw();
        return;
      }
    }
    if (ui.isShown(ui.curCh) && player.name) {
      this.messages.draw();
      return;
    }
    foot.replaceChildren();
    if (!player.name) setHtml(body, loginHtml());
    else if (tab === 'dm') {
      if (!dms.list) void loadDm(ui);
      setHtml(body, conversationsHtml(player));
      dms.fault = '';
    } else setHtml(body, html`<p class="nothing">${tr('soc.cm.loading')}</p>`);
  }

  /** What waits on each tab. The one that is open tells for itself. */
  drawCounts({ clanLines, clanAsks, dm, global, influ }: CommunityNews): void {
    const { tab } = this.ui;
    const write = (id: string, count: number) => {
      setText(elById(id), countText(count));
      setShown(elById(id), count > 0);
    };
    write('cm-new-clan', clanLines + clanAsks);
    write('cm-new-dm', dm);
    setShown(elById('cm-new-global'), global && tab !== 'global');
    setShown(elById('cm-new-influ'), influ && tab !== 'influ');
  }

  /** A line over the composer, for a few seconds. */
  say(text: string, tone: 'note' | 'bad' = 'note'): void {
    setText(this.note, text);
    setShown(this.note, text !== '');
    this.note.classList.toggle('is-bad', tone === 'bad');
    clearTimeout(this.noteTimer);
    this.noteTimer = setTimeout(setShown, MS[tone], this.note, false);
  }

  /** One at a time: a player's card, the settings, a form. */
  openSheet(content: Markup): void {
    setHtml(this.sheet, html`<div class="sheet">${content}</div>`);
    setShown(this.sheet, true);
    this.sheet.querySelector<HTMLElement>('button, input')?.focus({ preventScroll: true });
  }

  closeSheet(): void {
    this.ui.player.sheetFor = null;
    setShown(this.sheet, false);
    this.sheet.replaceChildren();
  }

  /** Not on a touch screen, where the keyboard would cover what there is to read. */
  focusComposer(): void {
    if (isTouchDevice()) return;
    setTimeout(() => document.getElementById('cm-input')?.focus({ preventScroll: true }), MS.focus);
  }

  /** Once the channel has told its history. */
  goToSoon(id: string): void {
    setTimeout(() => this.ui.openNow && this.messages.goTo(id), MS.goTo);
  }

  private stepBack(): void {
    if (isUnhidden(this.sheet)) this.closeSheet();
    else if (!this.messages.cancelReply()) this.ui.close();
  }

  private press(target: Element): void {
    const tab = target.closest('[data-tab]')?.getAttribute('data-tab');
    const button = target.closest<HTMLElement>('[data-cm]');
    if (isOneOf(tab, TABS)) this.pickTab(tab);
    else if (button) for (const { presses } of this.parts) presses[button.dataset.cm ?? '']?.(button);
    else if (target === this.sheet) this.closeSheet();
  }

  private pickTab(tab: CommunityTab): void {
    const { ui } = this;
    const { player } = ui;
    const isOther = ui.tab !== tab;
    if (tab === 'clan') {
      if (player.clanCh) ui.pane = 'chat';
      else if (!isOther || ui.pane !== 'create') ui.pane = 'hub';
      if (isOther) player.clans.clanList = null;
    } else if (tab === 'dm') {
      player.dms.peer = null;
      player.dms.list = null;
    }
    ui.tab = tab;
    syncChannels(ui);
    this.draw();
  }
}

function loginHtml(): Markup {
  return html`<div class="nothing">
    ${icon('lock')}
    <h3>${tr('soc.cm.loginTitle')}</h3>
    <p>${tr('soc.cm.loginText')}</p>
    <button type="button" class="primary" data-cm="login">${tr('soc.cm.loginBtn')}</button>
  </div>`;
}
