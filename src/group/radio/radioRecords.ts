/** What the relay and the game say to each other about the push-to-talk radio. Sound is base64 of mu-law bytes, 8,000 a second. */

/** The longest that somebody talks before they have to press again. */
export const RADIO_TURN = { turnSeconds: 20 } as const;

export type RadioMsg =
  | { a: 'ok' }
  /** The player may not talk, or has talked for too long. */
  | { a: 'deny'; why?: RadioFault; text: string; i18n?: unknown }
  /** Somebody talks; with `q` they have been at it for a while, so no beep announces them. */
  | { a: 'on'; id: number; q?: 1 }
  | { a: 'au'; id: number; d: string }
  /** With `cut`, a crash has ended it. */
  | { a: 'off'; id: number; cut?: 1 };

/** What the game says of a turn of its player's, and of whether they listen. */
export type RadioPacket = { a: 'on' } | { a: 'au'; d: string } | { a: 'off'; cut?: 1 } | { a: 'ear'; on: boolean };

export type RadioFault = 'guest' | 'terms' | 'muted' | 'long';
