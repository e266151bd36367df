/** Opens the second pass in the classic one's place. */
import type { Game } from '@/core/Game';
import type { Passe2Screen } from './passe2/passe2Host';

/** Null when it cannot be downloaded. */
export async function openPasse2(game: Game, element: HTMLElement): Promise<Passe2Screen | null> {
  const module = await import('./passe2/Passe2Ui').catch(() => null);
  return module && new module.Passe2Ui(element, game);
}
