/** Joins the live shows to the game: the client that hears of them, and their pieces over the menu and every other screen. */
import { sleep } from '@/base/frames';
import { gateTurn, warmTimed } from '@/base/loading/warmGate';
import type { Game } from '@/core/Game';
import { offerStaffHandle } from '@/hud/touch/layoutStore';
import { startLive } from '@/live/liveClient';
import { isLiveStaff, liveDone, liveShows, onLiveChange } from '@/live/liveState';
import { queueIdleTask } from '@/shell/idleTasks';

const PREPARE_MS = { afterMenu: 2100, apart: 250, outsideMenu: 3000 } as const;

export function bindLiveNight(game: Game): void {
  const { liveNight } = game.screens;
  onLiveChange(() => {
    if (liveShows().length + liveDone().length > 0) void liveNight.warm();
  });
  startLive(game.account);
  offerStaffHandle(isLiveStaff);
  // It goes on for as long as it takes; the jobs behind it need not wait.
  queueIdleTask(PREPARE_MS.afterMenu, () => void prepareShowPieces(game));
}

async function prepareShowPieces(game: Game): Promise<void> {
  const { liveNight } = game.screens;
  await liveNight.warm();
  for (let isDone = !liveNight.inst; !isDone; ) {
    await sleep(PREPARE_MS.apart);
    while (game.state !== 'menu') await sleep(PREPARE_MS.outsideMenu);
    await gateTurn(2);
    isDone = warmTimed(() => liveNight.inst?.warmup.step() ?? true);
  }
}
