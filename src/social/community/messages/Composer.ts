/**
 * Where the player writes: their line with its reply and picture, or the reason why they may not. What is typed belongs
 * to its channel, and waits there while they look at another one.
 */
import { randomId } from '@/account/client/deviceId';
import { flagImg } from '@/account/names/countryFlags';
import { badgeChipsHtml, clanTagHtml } from '@/account/tags/playerName';
import { elById, setShown } from '@/base/dom/elements';
import { html, type Markup, setText } from '@/base/dom/html';
import { mountMarkup } from '@/base/dom/mountMarkup';
import { redraw } from '@/base/dom/redraw';
import { serverNow } from '@/base/serverClock';
import { switchOn } from '@/shell/launch/launchSwitches';
import { icon } from '@/shell/look/icon';
import { DAY_MONTH, fmtTimeOfDay } from '@/shell/text/formats';
import { registerTexts, tr, trHtml } from '@/shell/text/texts';
import { funnel } from '@/site/funnelSteps';
import { MentionAutocomplete } from '@/social/chat/mentions/MentionAutocomplete';
import { trTarget } from '../../chat/ChatTranslator';
import { type ChatMessage, type ChatSelf, LONGEST_LINE } from '../../chat/chatRecords';
import { isForGood } from '../../staff/staffRecords';
import type { ChatChannel } from '../channels/ChatChannel';
import type { CommunityPanel } from '../panel/CommunityPanel';
import { chatNameHtml } from './authorHtml';
import { pickImage, pictureAddress } from './chatImages';
import markup from './composer.lazy.html?raw';
import { replyPreview } from './messageHtml';

registerTexts({
  'soc.cm.mutedUntil': 'Você está silenciado no chat até {hora}.',
  'soc.cm.muted': 'Você está silenciado no chat.',
  'soc.cm.cantWrite': 'Você ainda não pode escrever aqui.',
  'soc.cm.cantWriteHere': 'Você não pode escrever neste canal agora.',
  'soc.cm.connectingChat': 'Conectando ao chat…',
  'soc.cm.noConnRetry': 'Sem conexão com o chat. Tentando de novo…',
  'soc.cm.phTeam': 'Mensagem para a equipe',
  'soc.cm.phDm': 'Mensagem para {nome}',
  'soc.cm.phAll': 'Mensagem para todos',
  'soc.cm.callParty': 'Chamar para o grupo',
  'soc.cm.newDrop': 'Soltar drop (equipe)',
  'soc.cm.addImage': 'Anexar imagem (equipe)',
  'soc.cm.dropImage': 'Tirar a imagem',
  'soc.cm.appearAs': 'Você aparece como <b>{nome}</b>{tag}<span>trocar</span>',
  'soc.cm.noTag': 'sem tag',
  'soc.cm.replyingTo': 'Respondendo a {nome}',
  'soc.cm.yourself': 'você mesmo',
  'soc.cm.cancelReply': 'Cancelar resposta',
  'soc.cm.cancelEsc': 'Cancelar (Esc)',
});

/** From here on the rest is counted in red. */
const FEW_LEFT = 20;
/**
 * Length of the id that send() makes for each line.
 */
const CID_LENGTH = 8;
/**
 * Offered next to the real names, to leads only; see names().
 */
const CALLS_OF_STAFF = ['all', 'here'] as const;

/**
 * A mute is the time at which the silence ends, on the server's clock. None counts as 0, which is
 * long past, and a mute that equals the present is over. Without a self record the answer is no.
 */
export const mayWrite = ({ me }: ChatChannel): boolean => me?.post === true && (me.mute ?? 0) <= serverNow();

/**
 * Takes null, so that callers may ask before the channel has told who the player is.
 */
const isLead = (me: ChatSelf | null): boolean => me?.r === 'ceo' || me?.r === 'admin';

/**
 * Draft, reply and picture live in the ChatChannel; this class shows them and writes changes back.
 * Until draw() has been given a channel, the methods that need one do nothing.
 */
export class Composer {
  readonly root: HTMLElement;
  private readonly input: HTMLInputElement;
  private readonly picker: HTMLInputElement;
  private readonly mentions: MentionAutocomplete;
  /** Whose draft is in the field. */
  private channel: ChatChannel | undefined;

  /**
   * The markup is mounted first, since the lookups after it find its elements by id. The names are
   * handed over as a function, so they are worked out from the channel and tab of that moment.
   */
  constructor(
    private readonly panel: CommunityPanel,
    /** What stands above has less room, or more. */
    private readonly onResize: () => void,
  ) {
    this.root = mountMarkup(markup, panel.foot);
    this.input = elById('cm-input');
    this.input.maxLength = LONGEST_LINE;
    this.picker = elById('cm-imgfile');
    this.mentions = new MentionAutocomplete(this.input, () => this.names());
    this.picker.addEventListener('change', () => void this.attach());
  }

  /**
   * May be called as often as wanted, also while the player types: the field is written only when
   * it differs from the draft, which leaves the caret alone. ChannelView does so on a timer, and
   * that is how an expired silence gives the field back.
   */
  draw(channel: ChatChannel): void {
    const { input } = this;
    const { me, draft } = channel;
    const why = lockOf(channel);
    // Names offered for one channel may not fit the next, so the list closes on a switch.
    if (channel !== this.channel) this.mentions.close();
    // Must be set before the field can be hidden, because follow() stores whatever the field holds
    // as the draft of this channel.
    this.channel = channel;
    // Before the field may vanish: it then reports what is in it.
    if (input.value !== draft) input.value = draft;
    // With neither a reason nor a self record, which happens when the connection is on but the
    // record has not come, the whole composer stays hidden.
    setShown(this.root, why !== '' || me !== null);
    const locked = elById('cm-locked');
    setShown(locked, why !== '');
    setText(locked.lastElementChild as Element, why);
    setShown(elById('cm-write'), why === '');
    if (why || !me) return;

    this.drawReply();
    redraw(elById('cm-tools'), this.toolsHtml(me));
    redraw(elById('cm-as'), selfHtml(me));
    input.placeholder = this.placeholder;
    // Setting the field's value from code fires no input event, so the counter is brought up to
    // date here.
    this.count();
  }

  /** The player types. */
  follow(): void {
    // Saved at each change, so draw() finds the draft equal to the field and does not overwrite
    // it.
    if (this.channel) this.channel.draft = this.input.value;
    this.count();
  }

  /**
   * Sends text, picture or both, with the reply and the chosen mentions. Channel state is cleared
   * only after the connection has taken the line; if it refuses, draft, reply and picture stay for
   * another try.
   */
  send(): void {
    const { channel, input, panel } = this;
    if (!channel) return;
    // A line of nothing but spaces counts as empty, and without a picture it just puts the focus
    // back in the field.
    const text = input.value.trim();
    const { replyTo, pendingImg, conn, sent } = channel;
    if (!text && !pendingImg) {
      input.focus();
      return;
    }
    // The same id travels with the line and is the key under which its text and reply are kept in
    // sent.
    const cid = randomId(CID_LENGTH);
    const mn = this.mentions.chosen;
    const isSent = conn.send({
      t: 'say',
      text,
      cid,
      ...(replyTo && { replyTo: replyTo.id }),
      ...(mn.length > 0 && { mn }),
      ...(pendingImg && { img: pendingImg.data }),
      ...(switchOn('chatTradutor') && { lg: trTarget() }),
    });
    if (!isSent) {
      panel.say(tr('soc.cm.noConnRetry'), 'bad');
      return;
    }
    sent.set(cid, { text, replyTo });
    if (conn.ch === 'global') funnel('ch');
    // The channel is emptied, not the field: draw() then sees that the two differ and clears the
    // field, the reply slot and the counter.
    channel.draft = '';
    channel.replyTo = null;
    channel.pendingImg = null;
    this.draw(channel);
  }

  /**
   * Replaces an earlier reply, if there was one. The right to write is checked again here, since
   * it may have ended after the reply button was drawn.
   */
  startReply(message: ChatMessage): void {
    const { channel, input, panel } = this;
    if (!channel) return;
    if (!mayWrite(channel)) {
      panel.say(channel.me?.why || tr('soc.cm.cantWriteHere'), 'bad');
      return;
    }
    channel.replyTo = message;
    this.drawReply();
    // The message list keeps its place while the field takes the focus.
    input.focus({ preventScroll: true });
  }

  /** Escape closes first the names that are offered, and then the reply. Answers whether there was either. */
  cancel(): boolean {
    const { root, channel, mentions } = this;
    // On a tab without messages the reply waits in its channel.
    if (!root.isConnected) return false;
    if (mentions.isOpen) mentions.close();
    else if (channel?.replyTo) this.cancelReply();
    else return false;
    return true;
  }

  /**
   * Clears the reply in the channel but leaves the typed text and the picture.
   */
  cancelReply(): void {
    if (this.channel) this.channel.replyTo = null;
    this.drawReply();
  }

  /**
   * Opens the file dialog of the hidden picker; the choice comes back through its change event to
   * attach().
   */
  pickImage(): void {
    this.picker.click();
  }

  /**
   * Redraws everything and not just the slot, because the button for adding a picture returns as
   * well.
   */
  removeImage(): void {
    if (!this.channel) return;
    this.channel.pendingImg = null;
    this.draw(this.channel);
  }

  /**
   * The channel is taken before the wait. A player who switches meanwhile still gets the picture
   * in the channel where they chose it, and the composer is redrawn only if that channel is the
   * one on show.
   */
  private async attach(): Promise<void> {
    const { channel, panel, picker } = this;
    const file = picker.files?.[0];
    if (!file || !channel) return;
    const image = await pickImage(file);
    // The same file may be picked again.
    picker.value = '';
    if ('error' in image) {
      panel.say(image.error, 'bad');
      return;
    }
    channel.pendingImg = image;
    if (channel === this.channel) this.draw(channel);
  }

  /**
   * Counts in the units of the field's own length limit. With 21 left the counter looks normal,
   * and from 20 down it is marked as low.
   */
  private count(): void {
    const left = LONGEST_LINE - this.input.value.length;
    const counter = elById('cm-left');
    setText(counter, String(left));
    counter.classList.toggle('is-low', left <= FEW_LEFT);
  }

  private get placeholder(): string {
    const { tab, player } = this.panel.ui;
    if (tab === 'clan') return tr('soc.cm.phTeam');
    return tab === 'dm' ? tr('soc.cm.phDm', { nome: player.dms.peer?.name ?? '' }) : tr('soc.cm.phAll');
  }

  /**
   * Fills one slot with the reply, the picture, both or neither. Its height may change, so
   * onResize runs each time and lets the message list stay at its end.
   */
  private drawReply(): void {
    const { channel, panel } = this;
    if (!channel) return;
    const { replyTo, pendingImg } = channel;
    const isMe = replyTo !== null && panel.ui.player.isMe(replyTo.n);
    const nome = html`<b translate="no">${replyTo?.n}</b>`;
    redraw(
      elById('cm-replyslot'),
      html`${
        replyTo &&
        html`<div class="cm-reply">${icon('reply')}
          <p>${trHtml('soc.cm.replyingTo', { nome: isMe ? tr('soc.cm.yourself') : nome })}<small translate="no">${replyPreview(replyTo)}</small></p>
          ${removeHtml('reply-x', tr('soc.cm.cancelReply'), tr('soc.cm.cancelEsc'))}</div>`
      }${
        pendingImg &&
        html`<div class="cm-reply"><img src="${pictureAddress(pendingImg)}" alt="">${removeHtml('img-cancel', tr('soc.cm.dropImage'))}</div>`
      }`,
    );
    this.onResize();
  }

  /**
   * Everybody gets the party button. Leads also get the drop button outside private chats, and the
   * image button as long as no picture is waiting, so a line carries one at most.
   */
  private toolsHtml(me: ChatSelf): Markup {
    const isStaff = isLead(me);
    return html`${toolHtml('party', 'party', tr('soc.cm.callParty'))}
      ${isStaff && this.panel.ui.tab !== 'dm' && toolHtml('drop-new', 'gift', tr('soc.cm.newDrop'))}
      ${isStaff && !this.channel?.pendingImg && toolHtml('img-pick', 'image', tr('soc.cm.addImage'))}`;
  }

  /** Who might be meant: whoever wrote last comes first. */
  private names(): string[] {
    const { tab, player } = this.panel.ui;
    const { dms, mine } = player;
    // In a private chat the other person is the one name to offer, and the calls of the staff are
    // left out.
    if (tab === 'dm') return dms.peer ? [dms.peer.name] : [];
    // map() makes a new array, so reverse() turns that copy round and leaves the channel's
    // messages in order.
    const writers = this.channel?.msgs.map(({ n }) => n).reverse() ?? [];
    // After the writers come the clan's members on the clan tab, and the people of the private
    // conversations elsewhere. Either list may not be loaded yet and then adds nothing.
    const others = tab === 'clan' ? mine?.clan?.members.map(({ n }) => n) : dms.list?.map(({ name }) => name);
    const names = [...writers, ...(others ?? [])].filter((name) => !player.isMe(name) && !player.isBlocked(name));
    // Added after the filter and at the end, so real names come first.
    return isLead(this.channel?.me ?? null) ? [...names, ...CALLS_OF_STAFF] : names;
  }
}

/** Why there is nothing to write in; empty when there is. */
function lockOf({ me, deniedWhy, conn }: ChatChannel): string {
  // Without a self record, a refusal is told first, then that the chat is still connecting. Once
  // connected the answer is empty although nobody can write yet; draw() tests the record itself
  // for that case.
  if (!me) return deniedWhy || (conn.on ? '' : tr('soc.cm.connectingChat'));
  if (!me.post) return me.why || tr('soc.cm.cantWrite');
  const { mute = 0 } = me;
  // The same comparison as in mayWrite, so the lock and the right to write change at the same
  // moment.
  if (mute <= serverNow()) return '';
  // A silence for good has no end worth showing, so its text names no time.
  return isForGood(mute) ? tr('soc.cm.muted') : tr('soc.cm.mutedUntil', { hora: endOfSilence(new Date(mute)) });
}

/** An hour, with its day when that is another one. */
function endOfSilence(end: Date): string {
  // Compares calendar days in local time, not hours: at 23:50, a silence that ends at 00:10 gets
  // its day as well.
  const isToday = end.toDateString() === new Date().toDateString();
  return fmtTimeOfDay(end.getTime(), isToday ? {} : DAY_MONTH);
}

/**
 * Shows the player as others see them, with clan, flag, name and badge, or a note that they have
 * no tag.
 */
function selfHtml(me: ChatSelf): Markup {
  const nome = html`${clanTagHtml({ clan: me.cl })}${flagImg(me.cc)}${chatNameHtml(me)}`;
  const tag = me.tg ? badgeChipsHtml([me.tg]) : html` <em>${tr('soc.cm.noTag')}</em>`;
  return trHtml('soc.cm.appearAs', { nome, tag });
}

/**
 * The press name serves twice: "party" gives the id cm-t-party and the data-cm value by which the
 * panel finds the handler. Renaming one here means renaming its handler.
 */
const toolHtml = (press: string, symbol: string, label: string): Markup =>
  html`<button type="button" class="ico-btn" id="cm-t-${press}" data-cm="${press}" aria-label="${label}" title="${label}">${icon(symbol)}</button>`;

/**
 * The tooltip repeats the label unless another is given, as the reply does to mention Escape.
 */
const removeHtml = (press: string, label: string, title = label): Markup =>
  html`<button type="button" class="ico-btn" data-cm="${press}" aria-label="${label}" title="${title}">${icon('x')}</button>`;
