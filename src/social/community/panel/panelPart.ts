/** What the parts of the community panel offer it. */

export interface PanelPart {
  /** What the buttons do, by their `data-cm`. */
  readonly presses: Readonly<Record<string, (button: HTMLElement) => void>>;
  /** What sending a form does, by its id. */
  readonly forms: Readonly<Record<string, (form: HTMLFormElement) => void>>;
  /** A field has changed; `event.type` tells an input from a change. */
  onField?(field: HTMLInputElement, event: Event): void;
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
