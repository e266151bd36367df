/** The chip that says that the link is lost and comes back. */
import type { Game } from '@/core/Game';

/** The text is read out, and the chip shows its seconds ("12 s"); null takes the chip away. */
export function setReconnecting(_game: Game, _text: string | null): void {}
