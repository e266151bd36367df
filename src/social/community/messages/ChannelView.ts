/**
 * A channel in the community's panel: what hangs over its messages, the messages, and the composer. It changes only
 * what an event has changed, so a line that is being typed and a place that is being read outlive everything.
 */
import { badgeChipsHtml } from '@/account/tags/playerName';
import { elById } from '@/base/dom/elements';
import { html, type Markup } from '@/base/dom/html';
import { mountMarkup } from '@/base/dom/mountMarkup';
import { redraw } from '@/base/dom/redraw';
import { icon } from '@/shell/look/icon';
import { registerTexts, tr } from '@/shell/text/texts';
import type { ChatEvent } from '../../chat/ChatConn';
import { ChatTranslator } from '../../chat/ChatTranslator';
import type { ChatMessage } from '../../chat/chatRecords';
import { LINES_KEPT } from '../../chat/chatRecords';
import { clanBarHtml } from '../../clans/clanBar';
import type { CommunityUi } from '../CommunityUi';
import type { ChatChannel } from '../channels/ChatChannel';
import { callParty } from '../chatCalls';
import type { CommunityPanel } from '../panel/CommunityPanel';
import type { PanelPart } from '../panel/panelPart';
import { ChatSettingsSheet } from '../sheets/ChatSettingsSheet';
import { StaffTools } from '../sheets/StaffTools';
import { WhoCard } from '../sheets/WhoCard';
import { Composer, mayWrite } from './Composer';
import { followCall } from './callWays';
import markup from './channel.lazy.html?raw';
import { ImageViewer } from './chatImages';
import { MessageList } from './MessageList';
import type { MessageReader } from './messageHtml';
import { SwipeToReply } from './swipeToReply';
import './channel.lazy.css';

registerTexts({
  'soc.cm.dmBackAria': 'Voltar para a lista de amigos',
  'soc.cm.dmWarn': 'Pediram telefone, foto ou endereço? Toque no nome e denuncie.',
  'soc.cm.influBanner':
    'Canal dos criadores parceiros do Corvena. Todo mundo lê; só quem tem a tag INFLUENCIADOR escreve.',
  'soc.cm.origGone': 'A mensagem original não está mais no histórico.',
});
registerTexts({ 'soc.cm.dmPrivate': 'Privado · some em {days} dias' }, LINES_KEPT);

/** How often the times and the calls are looked after while they are on screen. */
const TICK_MS = 5000;

export class ChannelView implements PanelPart {
  readonly presses: PanelPart['presses'];
  readonly forms: PanelPart['forms'];
  private readonly page: HTMLElement;
  private readonly list: MessageList;
  private readonly composer: Composer;
  private readonly swipe: SwipeToReply;
  private readonly settings: ChatSettingsSheet;
  private readonly staff: StaffTools;
  private readonly viewer = new ImageViewer();
  private readonly translator = new ChatTranslator();

  constructor(private readonly panel: CommunityPanel) {
    const reply = (message: ChatMessage) => this.composer.startReply(message);
    this.page = mountMarkup(markup, panel.body);
    this.list = new MessageList(() => this.reader);
    this.composer = new Composer(panel, () => this.list.keepEnd());
    this.swipe = new SwipeToReply(
      this.list.root,
      () => this.canWrite,
      (id) => this.onMessage(id, reply),
    );
    this.settings = new ChatSettingsSheet(panel, () => this.drawList());
    this.staff = new StaffTools(panel, (id) => this.redraw(id));
    const who = new WhoCard(panel, reply);
    this.presses = {
      ...who.presses,
      ...this.settings.presses,
      ...this.staff.presses,
      ...this.ownPresses((message) => who.open(message, this.canWrite)),
    };
    this.forms = { ...this.staff.forms, 'cm-form': () => this.composer.send() };
    setInterval(() => this.tick(), TICK_MS);
  }

  /** The banner, the list and the foot. */
  draw(): void {
    const { page, list, composer, panel } = this;
    const { body, foot } = panel;
    if (page.parentElement !== body) {
      body.replaceChildren(page);
      list.rest();
    }
    if (composer.root.parentElement !== foot) foot.replaceChildren(composer.root);
    redraw(elById('cm-banner'), bannerHtml(this.ui));
    this.drawFoot();
    this.drawList();
  }

  drawList(): void {
    const { channel } = this.ui;
    if (channel) this.list.draw(channel);
  }

  /** The composer with the channel's draft and reply, or the reason why there is none. It keeps the focus. */
  drawFoot(): void {
    const { channel } = this.ui;
    if (channel) this.composer.draw(channel);
  }

  append(message: ChatMessage): void {
    this.list.append(message);
  }

  /** One message has changed: its card, its translation, its quote. */
  redraw(id: string): void {
    this.list.redraw(id);
  }

  translated({ conn }: ChatChannel, reply: Extract<ChatEvent, { t: 'tr' }>): void {
    if (this.translator.take(reply) && this.ui.isShown(conn.ch)) this.redraw(reply.id);
  }

  /** Its picture has come, or, with an error, will not. */
  showImage(id: string, error?: string): void {
    const message = this.ui.channel?.find(id);
    if (!message) return;
    this.list.showPicture(message);
    this.viewer.take(message, Boolean(error));
  }

  /** Scrolls there and marks it. */
  goTo(id: string): void {
    if (!this.list.goTo(id)) this.panel.say(tr('soc.cm.origGone'));
  }

  /** The player's settings or blocks have changed: the sheet that shows them follows. */
  followSettings(): void {
    this.settings.follow();
  }

  /** Escape, before it closes the panel: answers whether there was a reply to cancel. */
  cancelReply(): boolean {
    return this.composer.cancel();
  }

  /** The panel closes. The next time it begins at the newest message. */
  rest(): void {
    this.list.rest();
  }

  onField(field: HTMLInputElement, { type }: Event): void {
    if (field.id === 'cm-input') this.composer.follow();
    else if (type === 'change') {
      this.settings.onChange(field);
      this.staff.onChange(field);
    }
  }

  private get ui(): CommunityUi {
    return this.panel.ui;
  }

  private get canWrite(): boolean {
    const { channel } = this.ui;
    return channel !== undefined && mayWrite(channel);
  }

  private get reader(): MessageReader {
    return { player: this.ui.player, canWrite: this.canWrite, translator: this.translator };
  }

  private ownPresses(openWho: (message: ChatMessage) => void): PanelPart['presses'] {
    const { composer, list, translator, viewer } = this;
    const onMessage =
      (act: (message: ChatMessage, channel: ChatChannel) => void): ((button: HTMLElement) => void) =>
      (button) => {
        // The tap that ends a swipe means nothing.
        if (!this.swipe.isFresh) this.onMessage(button.closest<HTMLElement>('li[data-id]')?.dataset.id, act);
      };
    return {
      jump: () => list.toEnd(),
      who: onMessage(openWho),
      reply: onMessage((message) => composer.startReply(message)),
      'reply-x': () => composer.cancelReply(),
      goto: ({ dataset }) => !this.swipe.isFresh && this.goTo(dataset.to ?? ''),
      tr: onMessage((message, { conn }) => {
        translator.request(conn, message);
        this.redraw(message.id);
      }),
      'tr-orig': onMessage(({ id }) => {
        translator.toggleOriginal(id);
        this.redraw(id);
      }),
      img: onMessage((message) => viewer.open(message)),
      'img-pick': () => composer.pickImage(),
      'img-cancel': () => composer.removeImage(),
      party: () => callParty(this.ui),
      join: onMessage((message) => followCall(this.ui, message)),
    };
  }

  private onMessage(id = '', act: (message: ChatMessage, channel: ChatChannel) => void): void {
    const { channel } = this.ui;
    const message = channel?.find(id);
    if (channel && message) act(message, channel);
  }

  /** A silence ends by itself, a call runs out, and what was just said grows old. */
  private tick(): void {
    if (!this.ui.isShown(this.ui.curCh)) return;
    this.list.tick();
    this.drawFoot();
  }
}

function bannerHtml({ tab, player }: CommunityUi): Markup {
  const { dms, mine } = player;
  if (tab === 'dm') {
    return html`<div class="cm-friend"><button type="button" class="ico-btn" id="cm-dm-back" data-cm="dm-back" aria-label="${tr('soc.cm.dmBackAria')}">${icon('left')}</button>
      <p><b translate="no">${dms.peer?.name}</b><small>${icon('lock')} ${tr('soc.cm.dmPrivate')}</small></p></div>
      <p class="cm-fine">${tr('soc.cm.dmWarn')}</p>`;
  }
  if (tab === 'influ')
    return html`<p class="cm-fine">${badgeChipsHtml(['influencer'])} ${tr('soc.cm.influBanner')}</p>`;
  return html`${tab === 'clan' && mine?.clan && html`<div id="cm-clanbar">${clanBarHtml(mine.clan)}</div>`}`;
}
