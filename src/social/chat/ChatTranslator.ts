/**
 * Translates what others write into the language of the game: by itself, or when the player asks. It asks the server
 * for each line once, and shows what has come, what is on its way, and the way to what the author really wrote.
 */
import { LruMap } from '@/base/collections/LruMap';
import { html, type Markup } from '@/base/dom/html';
import { readText, writeText } from '@/base/storage';
import { switchOn } from '@/shell/launch/launchSwitches';
import { activeLang, registerTexts, tr } from '@/shell/text/texts';
import type { ChatConn } from './ChatConn';
import type { ChatFrame } from './chatReader';
import type { ChatMessage } from './chatRecords';

registerTexts({
  'trd.tag': 'Traduzido',
  'trd.hide': 'Ocultar original',
  'trd.orig': 'Ver original',
  'trd.label': 'Tradução',
  'trd.busy': 'Traduzindo…',
  'trd.btn': 'Traduzir',
});

type Reply = Extract<ChatFrame, { t: 'tr' }>;
type Asked = Pick<ChatMessage, 'id' | 'k' | 'x' | 'lg' | 'approved'>;

interface Translation {
  /** When it was asked for, or answered, on the page's clock. */
  at: number;
  /** Undefined while it is on its way, and when there is none. */
  text?: string;
  why?: Reply['why'];
  /** The player reads what the author wrote, too. */
  showsOriginal: boolean;
}

/** "0" switches the translation by itself off. */
const AUTO_KEY = 'corvena.chatTr';
/** After a failure, or without an answer, a line may be asked for again. */
const AGAIN_MS = 20_000;
const MOST = { kept: 600, atOnce: 25 } as const;

export const autoTrOn = (): boolean => readText(AUTO_KEY) !== '0';

export function setAutoTr(on: boolean): void {
  writeText(AUTO_KEY, on ? '1' : '0');
}

/** The language of the game, as the chat names it. */
export function trTarget(): 'pt' | 'en' | 'es' {
  const lang = activeLang();
  return lang === 'pt-BR' ? 'pt' : lang;
}

/** What the staff has approved is shown as it was approved. */
function translatable({ k, x, lg, approved }: Asked): boolean {
  return switchOn('chatTradutor') && k === 't' && x !== '' && !approved && lg !== undefined && lg !== trTarget();
}

const keyOf = (id: string): string => `${id}:${trTarget()}`;

export class ChatTranslator {
  private readonly known = new LruMap<string, Translation>(MOST.kept);

  /** Answers whether it is on its way now. */
  request(conn: Pick<ChatConn, 'send'>, message: Asked): boolean {
    const { id } = message;
    if (!translatable(message) || !this.mayAsk(id) || !conn.send({ t: 'tr', id, to: trTarget() })) return false;
    this.known.set(keyOf(id), { at: performance.now(), showsOriginal: false });
    return true;
  }

  /** The newest of them, unless the player wants to be asked. */
  auto(conn: Pick<ChatConn, 'send'>, messages: readonly Asked[]): void {
    if (!switchOn('chatTradutor') || !autoTrOn()) return;
    for (const message of messages.slice(-MOST.atOnce)) this.request(conn, message);
  }

  /** Answers whether it changes what is shown: the game may speak another language by now. */
  take({ id, to, x, why = 'fail' }: Reply): boolean {
    if (to !== trTarget()) return false;
    const key = keyOf(id);
    const answer = x ? { text: x } : { why };
    const showsOriginal = this.known.get(key)?.showsOriginal ?? false;
    this.known.set(key, { ...answer, at: performance.now(), showsOriginal });
    return true;
  }

  /** The translation was asked for and has not come: some time later the player may ask again. */
  isMissing({ id }: Asked): boolean {
    const translation = this.known.get(keyOf(id));
    return translation !== undefined && translation.text === undefined;
  }

  toggleOriginal(id: string): void {
    const translation = this.known.get(keyOf(id));
    if (translation) translation.showsOriginal = !translation.showsOriginal;
  }

  /** @param original the line as its author wrote it */
  html(message: Asked, original: Markup): Markup {
    const plain = html`<p class="cm-text" data-cm="who" translate="no">${original}</p>`;
    if (!translatable(message)) return plain;
    const { text, why, showsOriginal = false } = this.known.get(keyOf(message.id)) ?? {};
    if (text && autoTrOn()) {
      const label = tr(showsOriginal ? 'trd.hide' : 'trd.orig');
      return html`<p class="cm-text" data-cm="who" translate="no">${text}</p>
        <p class="cm-tr">${tr('trd.tag')} <button type="button" class="cv-sec cv-sec-in" data-cm="tr-orig" aria-expanded="${String(showsOriginal)}">${label}</button></p>
        ${showsOriginal && html`<p class="cm-text is-original" lang="${message.lg}" translate="no">${original}</p>`}`;
    }
    if (text) {
      return html`${plain}<p class="cm-tr" lang="${trTarget()}"><b>${tr('trd.label')}</b> <span translate="no">${text}</span></p>`;
    }
    if (this.mayAsk(message.id)) {
      return html`${plain}<p class="cm-tr"><button type="button" class="cv-sec cv-sec-in" data-cm="tr">${tr('trd.btn')}</button></p>`;
    }
    return why ? plain : html`${plain}<p class="cm-tr">${tr('trd.busy')}</p>`;
  }

  private mayAsk(id: string): boolean {
    const translation = this.known.get(keyOf(id));
    if (!translation) return true;
    const { text, why, at } = translation;
    return text === undefined && why !== 'off' && performance.now() - at >= AGAIN_MS;
  }
}
