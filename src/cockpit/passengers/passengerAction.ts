/** What the people in one car do to one another, as it travels between them. */

export type PassengerAct = 'emo' | 'dan' | 'gad' | 'voz' | 'fr' | 'tap' | 'ej';

export interface PassengerAction {
  a: PassengerAct;
  /** The sender's id. */
  f: number;
  /** An emote, a dance, a gadget or a voice prop; of a phrase, its number. */
  k?: string | number;
  /** Whom it is done to. */
  to?: number;
}
