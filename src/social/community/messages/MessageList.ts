/**
 * The messages of one channel on the page. Each has an element of its own, which is drawn anew only when something in
 * it differs: a new message costs one element, however many there are.
 */
import { getOrMake } from '@/base/collections/getOrMake';
import { elById, setShown } from '@/base/dom/elements';
import { html, type Markup, setHtml, setText } from '@/base/dom/html';
import { redraw } from '@/base/dom/redraw';
import { icon } from '@/shell/look/icon';
import { registerTexts, type TextKey, tr } from '@/shell/text/texts';
import type { ChatMessage } from '../../chat/chatRecords';
import { msgTime } from '../../chat/messageTime';
import type { ChatChannel } from '../channels/ChatChannel';
import { pictureAddress } from './chatImages';
import { type MessageReader, messageClass, messageHtml } from './messageHtml';

registerTexts({
  'soc.cm.emptyStart': 'Comece a conversa',
  'soc.cm.emptyInflu': 'Nenhum aviso ainda',
  'soc.cm.emptyGlobal': 'Diga oi, chame a galera para correr.',
  'soc.cm.emptyClan': 'Combine um treino, chame a equipe para a pista livre.',
  'soc.cm.emptyInfluSub': 'Quando um criador parceiro postar, aparece aqui.',
  'soc.cm.emptyDm': 'Chame para correr junto na pista livre.',
  'soc.cm.connectingChat': 'Conectando ao chat…',
  'soc.cm.rulesMini':
    'Nunca passe telefone, endereço, escola, senha ou foto. Tocou num nome: dá para denunciar e bloquear.',
});

const MOST_SHOWN = 120;
/** Nearer to the end than this, the list follows what comes. */
const NEAR_END_PX = 60;
const FLASH_MS = 1700;

export class MessageList {
  readonly root = elById('cm-list');
  private readonly jump = elById('cm-jump');
  private readonly items = new Map<string, HTMLElement>();
  private channel: ChatChannel | undefined;
  private isAtEnd = true;
  private flashTimer: ReturnType<typeof setTimeout> | undefined;

  constructor(private readonly reader: () => MessageReader) {
    this.root.addEventListener('scroll', () => {
      this.isAtEnd = this.isNearEnd;
      if (this.isAtEnd) setShown(this.jump, false);
    });
  }

  /** All of a channel. Whoever reads further up stays there, unless the channel is another one. */
  draw(channel: ChatChannel): void {
    if (channel !== this.channel) {
      this.channel = channel;
      this.items.clear();
      this.isAtEnd = true;
    }
    const { player, translator } = this.reader();
    const messages = channel.msgs.filter(({ n }) => !player.isBlocked(n)).slice(-MOST_SHOWN);
    translator.auto(channel.conn, messages);
    const ids = new Set(messages.map(({ id }) => id));
    for (const id of this.items.keys()) if (!ids.has(id)) this.items.delete(id);
    const elements = messages.map((message) => this.drawItem(message));
    this.place(elements.length > 0 ? elements : [emptyItem(channel)]);
    this.requestPictures(channel);
    this.keepEnd();
  }

  append(message: ChatMessage): void {
    const { channel, root, items } = this;
    if (!channel) return;
    const { player, translator } = this.reader();
    const isMine = player.isMe(message.n);
    const follows = this.isAtEnd || isMine;
    if (items.size === 0) root.replaceChildren();
    if (!isMine) translator.auto(channel.conn, [message]);
    root.append(this.drawItem(message));
    for (const [id, item] of items) {
      if (items.size <= MOST_SHOWN) break;
      items.delete(id);
      item.remove();
    }
    if (message.im) this.requestPictures(channel);
    if (follows) this.toEnd();
    else setShown(this.jump, true);
  }

  redraw(id: string): void {
    const message = this.items.has(id) && this.channel?.find(id);
    if (message) this.drawItem(message);
    this.keepEnd();
  }

  /** The times and the calls go on by themselves, and a translation that has not come can be asked for again. */
  tick(): void {
    const { translator } = this.reader();
    for (const message of this.channel?.msgs ?? []) {
      const item = this.items.get(message.id);
      const time = item?.querySelector('time');
      if (time) setText(time, msgTime(message.at));
      if (item && (message.k !== 't' || translator.isMissing(message))) this.drawItem(message);
    }
  }

  toEnd(): void {
    this.isAtEnd = true;
    setShown(this.jump, false);
    this.root.scrollTop = this.root.scrollHeight;
  }

  /** Answers whether it is still there. */
  goTo(id: string): boolean {
    const item = this.items.get(id);
    if (!item) return false;
    item.scrollIntoView({ behavior: 'smooth', block: 'center' });
    item.classList.remove('is-lit');
    // The layout in between starts the flash anew.
    void item.offsetWidth;
    item.classList.add('is-lit');
    clearTimeout(this.flashTimer);
    this.flashTimer = setTimeout(() => item.classList.remove('is-lit'), FLASH_MS);
    return true;
  }

  /** What stands below has grown or shrunk. */
  keepEnd(): void {
    if (this.isAtEnd) this.toEnd();
  }

  /** The next time it is looked at, it begins at the end. */
  rest(): void {
    this.isAtEnd = true;
  }

  showPicture(message: ChatMessage): void {
    const picture = this.items.get(message.id)?.querySelector<HTMLImageElement>('.cm-img > img');
    if (!picture || !message.im?.data || picture.src) return;
    picture.src = pictureAddress(message.im);
    setShown(picture, true);
  }

  private get isNearEnd(): boolean {
    const { scrollHeight, scrollTop, clientHeight } = this.root;
    return scrollHeight - scrollTop - clientHeight < NEAR_END_PX;
  }

  private drawItem(message: ChatMessage): HTMLElement {
    const { id } = message;
    const reader = this.reader();
    const item = getOrMake(this.items, id, () => document.createElement('li'));
    item.dataset.id = id;
    const isLit = item.classList.contains('is-lit');
    item.className = messageClass(message, reader.player);
    item.classList.toggle('is-lit', isLit);
    redraw(item, messageHtml(message, reader));
    this.showPicture(message);
    return item;
  }

  /** Moves only what is not in its place: the reader keeps theirs. */
  private place(elements: readonly HTMLElement[]): void {
    const { root } = this;
    const wanted = new Set<Element>(elements);
    for (const child of [...root.children]) if (!wanted.has(child)) child.remove();
    for (const [index, element] of elements.entries()) {
      const there = root.children[index];
      if (there !== element) root.insertBefore(element, there ?? null);
    }
  }

  /** Pictures come without their data, and each is asked for once on a connection. */
  private requestPictures({ msgs, conn, imgReq }: ChatChannel): void {
    for (const { id, im } of msgs) {
      if (im && !im.data && !imgReq.has(id) && conn.send({ t: 'img', id })) imgReq.add(id);
    }
  }
}

export function rulesHtml(): Markup {
  return html`<p class="cm-rules">${icon('shield')}${tr('soc.cm.rulesMini')}</p>`;
}

function emptyItem({ conn }: ChatChannel): HTMLElement {
  const item = document.createElement('li');
  item.className = 'cm-first';
  const [title, text] = emptyTexts(conn.ch);
  setHtml(
    item,
    html`${conn.on ? html`<h3>${tr(title)}</h3><p>${tr(text)}</p>` : html`<p>${tr('soc.cm.connectingChat')}</p>`}${rulesHtml()}`,
  );
  return item;
}

function emptyTexts(ch: string): [title: TextKey, text: TextKey] {
  if (ch === 'influ') return ['soc.cm.emptyInflu', 'soc.cm.emptyInfluSub'];
  if (ch.startsWith('clan-')) return ['soc.cm.emptyStart', 'soc.cm.emptyClan'];
  return ['soc.cm.emptyStart', ch.startsWith('dm-') ? 'soc.cm.emptyDm' : 'soc.cm.emptyGlobal'];
}
