/** The second pass's screen, as its host, the classic one, steers it. */
export interface Passe2Screen {
  open(tab?: 'levels' | 'missions'): void;
  close(): void;
  /** After every change of the account, of its progress or of the language. */
  refresh(): void;
  readonly isOpen: boolean;
  /** The game's own scene is hidden behind it. */
  readonly covers: boolean;
}
