/** The start's side of the apps' opening. The opening is a nicety: when it fails, the game starts without it. */
import type { Game } from '@/core/Game';
import { bootApi } from '@/flow/start/bootApi';
import { applyOtaAfterTitle } from '@/shell/update/otaAtBoot';
import type { AppBoot } from './title/AppBoot';

/** Whether the title screen ran, and whether the player left it without an account. */
export interface OpeningOutcome {
  app: boolean;
  guest: boolean;
}

const NO_OPENING: OpeningOutcome = { app: false, guest: false };

/** Null unless the page's first script has marked this load for the opening. */
export async function loadOpening(): Promise<AppBoot | null> {
  const { classList } = document.documentElement;
  if (!classList.contains('app-boot')) return null;
  try {
    const { AppBoot } = await import('./title/AppBoot');
    return new AppBoot();
  } catch (error) {
    console.warn('[abertura]', error);
    classList.remove('app-boot');
    return null;
  }
}

/** Completes when the player has left the title, which is then on its way out. */
export async function passTitle(opening: AppBoot | null, game: Game, startScene: () => void): Promise<OpeningOutcome> {
  if (!opening) return NO_OPENING;
  try {
    const { guest } = await opening.run(bootApi(game), startScene);
    await applyOtaAfterTitle();
    opening.close();
    return { app: true, guest };
  } catch (error) {
    console.warn('[abertura]', error);
    opening.abort();
    return NO_OPENING;
  }
}
