/** All that the apps' title screen may ask of the game behind it. */
import type { AccountClient } from '@/account/AccountClient';
import { guestName, setGuestName } from '@/account/guestName';
import type { Game } from '@/core/Game';
import { recommendedQuality } from '@/core/graphics/deviceBench';
import { renderFrame } from '@/render/GameRenderer';

export interface BootApi {
  readonly account: AccountClient;
  guestName(): string;
  setGuestName(name: string): void;
  /** While it is on, the frame loop neither steps nor draws. */
  pauseScene(on: boolean): void;
  /** The device is too weak for a live scene behind the title. */
  lowGfx(): boolean;
  /** The scene as it is now, as the address of a picture; null when it cannot be drawn. */
  stillFrame(): string | null;
  /** Brings the account screen into the page, for its sign-in form. It never fails. */
  warmAccount(): Promise<void>;
  reportBug(): void;
}

const STILL_QUALITY = 0.82;

export function bootApi(game: Game): BootApi {
  return {
    account: game.account,
    guestName,
    setGuestName,
    pauseScene(on) {
      game.loop.bootPaused = on;
    },
    lowGfx: () => game.graphics.micro || recommendedQuality(game).rec === 'low',
    stillFrame: () => stillFrame(game),
    async warmAccount() {
      await game.screens.account.warm();
      game.screens.account.inst?.warmGoogle();
    },
    reportBug: () => void game.screens.roadmap.ui.openBugReport({ over: true }),
  };
}

/** A canvas can be read only in the task that drew it. */
function stillFrame({ renderer, canvas }: Game): string | null {
  try {
    renderFrame(renderer);
    return canvas.toDataURL('image/jpeg', STILL_QUALITY);
  } catch {
    return null;
  }
}
