/** What the parts of the community panel offer it. */
export interface PanelPart {
  /** What the buttons do, by their `data-cm`. */
  readonly presses: Readonly<Record<string, (button: HTMLElement) => void>>;
  /** What sending a form does, by its id. */
  readonly forms: Readonly<Record<string, (form: HTMLFormElement) => void>>;
  /** A field has changed; `event.type` tells an input from a change. */
  onField?(field: HTMLInputElement, event: Event): void;
}
