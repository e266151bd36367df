/** Every screen that is downloaded on first use. A feature opens another's screen through its holder here. */

import type { Game } from '@/core/Game';

export class LazyScreens {
  constructor(protected readonly game: Game) {}
}
