/** The store's closed test: a card in the lobby while testers are wanted, and their bonus in the store's own build. */
import type { Game } from '@/core/Game';
import { isPlayBuild, isStoreBuild } from '@/shell/appShell';
import { isIosDevice } from '@/shell/device';
import { call } from '../client/serverCall';
import { request } from '../client/session';

const ASK_AFTER_START_MS = 1500;

/** The card is downloaded only when there is a test, and only for a device that could take part. */
export function lookForClosedTest(game: Game): void {
  if (isStoreBuild() || isIosDevice()) return;
  setTimeout(async () => {
    const reply = await call(game.account, 'GET /api/tester');
    if (reply.ok && !reply.closed) void game.screens.tester.ui.take(reply);
  }, ASK_AFTER_START_MS);
}

/** For whoever has signed in. */
export async function claimTesterBonus({ account, screens }: Game): Promise<void> {
  if (!account.user || !isPlayBuild()) return;
  const reply = await request(account, 'POST /api/tester/claim', { play: true });
  if (reply.ok && reply.paid) void screens.tester.ui.announceBonus();
}
