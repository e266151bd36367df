/** How an edit of the stickers or the stripes reaches the car: painted in place when it can be, and saved once it rests. */
import type { CarLook } from '@/cars/look/carLook';
import type { Game } from '@/core/Game';
import { previewDecals, previewFaixas } from '@/player/model/liveryPreview';
import type { PlayerCar } from '@/player/PlayerCar';
import { applyLook, saveUsableLook } from '../look/applyLook';

const SAVE_AFTER_MS = 400;
const STRIPES_REBUILD_AFTER_MS = 250;

class EditorHost {
  private timer: ReturnType<typeof setTimeout> | undefined;
  private waiting: ((game: Game) => void) | null = null;

  /** @param rebuildAfterMs how long a rebuild waits for more changes, when the car cannot take one in place */
  constructor(
    private readonly game: Game,
    private readonly paintInPlace: (car: PlayerCar, look: CarLook) => boolean,
    private readonly rebuildAfterMs: number,
  ) {}

  /** For a step of a drag: it never rebuilds and never saves. */
  preview(): boolean {
    return this.paintInPlace(this.game.player, this.game.look);
  }

  /** @param rebuild the car has no layer yet to paint on */
  apply(rebuild: boolean): void {
    if (!rebuild && this.preview()) this.after(SAVE_AFTER_MS, saveUsableLook);
    else this.after(rebuild ? 0 : this.rebuildAfterMs, applyLook);
  }

  /** Does now what is still waiting. */
  flush(): void {
    const { waiting } = this;
    clearTimeout(this.timer);
    this.waiting = null;
    waiting?.(this.game);
  }

  private after(delayMs: number, action: (game: Game) => void): void {
    clearTimeout(this.timer);
    this.waiting = action;
    if (delayMs > 0) this.timer = setTimeout(() => this.flush(), delayMs);
    else this.flush();
  }
}

export type { EditorHost };

export const decalHost = (game: Game): EditorHost => new EditorHost(game, previewDecals, 0);
export const faixasHost = (game: Game): EditorHost => new EditorHost(game, previewFaixas, STRIPES_REBUILD_AFTER_MS);
