/** What the parts of the community panel offer it. */
import type { ChatEvent } from '../../chat/ChatConn';
import type { ChatMessage } from '../../chat/chatRecords';
import type { ChatChannel } from '../channels/ChatChannel';

export interface PanelPart {
  /** What the buttons do, by their `data-cm`. */
  readonly presses: Readonly<Record<string, (button: HTMLElement) => void>>;
  /** What sending a form does, by its id. */
  readonly forms: Readonly<Record<string, (form: HTMLFormElement) => void>>;
  /** A field has changed; `event.type` tells an input from a change. */
  onField?(field: HTMLInputElement, event: Event): void;
}

/** Draws the current channel into `panel.body` and `panel.foot`, and changes only what an event has changed. */
export interface ChannelPart extends PanelPart {
  /** The banner, the list and the foot. */
  draw(): void;
  drawList(): void;
  /** The composer with the channel's draft and reply, or the reason why there is none. It keeps the focus. */
  drawFoot(): void;
  append(message: ChatMessage): void;
  /** One message has changed: its card, its translation, its quote. */
  redraw(id: string): void;
  translated(channel: ChatChannel, reply: Extract<ChatEvent, { t: 'tr' }>): void;
  /** Its picture has come, or, with an error, will not. */
  showImage(id: string, error?: string): void;
  /** Scrolls there and marks it. */
  goTo(id: string): void;
  /** The player's settings or blocks have changed: the sheet that shows them follows. */
  followSettings(): void;
  /** Escape, before it closes the panel: answers whether there was a reply to cancel. */
  cancelReply(): boolean;
  /** The panel closes. The next time it begins at the newest message. */
  rest(): void;
}

/** Draws the clan's panes, all but its chat, into `panel.body`. */
export interface ClanPart extends PanelPart {
  draw(): void;
  /**
   * The clan has changed by itself: the page on screen follows, and so does the bar above the chat. That is a
   * `<div id="cm-clanbar">` in the channel's banner, with `clanBarHtml` of `clans/clanBar` in it.
   */
  follow(): void;
}
