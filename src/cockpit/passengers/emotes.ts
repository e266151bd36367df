/** What people in a car can pick for their doll: gestures, dances, and things that change the voice. */

interface Choice {
  /**
   * Goes into the `k` of an action, and `parsePassengerAction` refuses ids that are not listed. A
   * game that still sends a renamed id gets null for it.
   */
  readonly id: string;
  readonly label: string;
  readonly icon: string;
}

/**
 * `as const` keeps each id as a literal for `EmoteId`, and `satisfies` checks the fields without
 * widening them.
 */
export const EMOTES = [
  { id: 'molezinha', label: 'Mô molezinha', icon: '🦵' },
  { id: 'vento', label: 'Vento na cara', icon: '💨' },
  { id: 'para', label: 'Para, para!', icon: '😱' },
  { id: 'ihrapaz', label: 'Ihh, rapaz', icon: '😬' },
  { id: 'tacalhe', label: 'Taca-lhe pau', icon: '👊', sound: 'boing' },
  { id: 'eruim', label: 'É ruim, hein', icon: '😏' },
  { id: 'vaiqueetua', label: 'Vai que é tua', icon: '🏁' },
  { id: 'ninguem', label: 'Ninguém segura', icon: '🦸' },
  { id: 'radar', label: 'Olha o radar', icon: '📷' },
  { id: 'joinha', label: 'Joinha', icon: '👍' },
  { id: 'amor', label: 'Coração', icon: '💕' },
] as const satisfies readonly (Choice & { sound?: string })[];

export type EmoteId = (typeof EMOTES)[number]['id'];

/** A dance that is not ready is neither offered nor played. */
export const DANCES = [
  { id: 'seis-sete', label: '6 7', icon: '🤚', ready: true },
  { id: 'ombro', label: 'Ombro', icon: '🕺', ready: true },
  { id: 'maos-cima', label: 'Mãos pra cima', icon: '🙌', ready: true },
  { id: 'robo', label: 'Robô', icon: '🤖', ready: true },
  { id: 'dab', label: 'Dab', icon: '💪', ready: true },
  { id: 'cabeca', label: 'Cabeça no ritmo', icon: '🎵', ready: true },
  { id: 'manda-ver', label: 'Manda ver', icon: '👏', ready: true },
  { id: 'tuvak', label: 'Tuvak', icon: '❔', ready: false },
] as const satisfies readonly (Choice & { ready: boolean })[];

/**
 * Picks by the literal `ready: true`, so `tuvak` is no `DanceId` until its flag changes.
 */
export type ReadyDance = Extract<(typeof DANCES)[number], { ready: true }>;
export type DanceId = ReadyDance['id'];

/**
 * The same choice at run time. The parser takes its dances from here, so an action asking for
 * `tuvak` comes back as null.
 */
export const READY_DANCES: readonly ReadyDance[] = DANCES.filter((dance) => dance.ready);

/** One with `ms` wears off by itself. */
export const VOICE_PROPS = [
  { id: 'helio', label: 'Balão de hélio', icon: '🎈', ms: 20_000 },
  { id: 'aquario', label: 'Aquário na cabeça', icon: '🐠' },
  { id: 'megafone', label: 'Megafone', icon: '📢' },
  { id: 'robo', label: 'Capacete de robô', icon: '🤖' },
  { id: 'caverna', label: 'Balde na cabeça', icon: '🪣' },
] as const satisfies readonly (Choice & { ms?: number })[];

/**
 * Ids are unique only within their list: `robo` is a dance as well, and the kind of action decides
 * which is meant. `none` is not among these; `VoiceChoice` adds it.
 */
export type VoicePropId = (typeof VOICE_PROPS)[number]['id'];
