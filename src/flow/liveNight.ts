/** Joins the live shows to the game: the client that hears of them, and their pieces over the menu and every other screen. */
import { sleep } from '@/base/frames';
import { once } from '@/base/loading/once';
import { gateTurn, warmTimed } from '@/base/loading/warmGate';
import type { Game } from '@/core/Game';
import { isDriving } from '@/core/gameQueries';
import { offerStaffHandle } from '@/hud/touch/layoutStore';
import { startLive } from '@/live/liveClient';
import { activeLiveMods, isLiveStaff, liveDone, liveShows, onLiveChange } from '@/live/liveState';
import { makeWhenIdle, queueIdleTask } from '@/shell/idleTasks';

const PREPARE_MS = { afterMenu: 12_000, apart: 250, outsideMenu: 3000 } as const;

export function bindLiveNight(game: Game): void {
  const { live, screens } = game;
  const prepare = once(() => {
    // It goes on for as long as it takes; the jobs behind it need not wait.
    void prepareShowPieces(game);
    return live.warm();
  });
  onLiveChange(() => {
    if (liveShows().length + liveDone().length > 0) {
      // Its banner writes dates, and a browser's first one holds up the start.
      if (game.warm.bootAt > 0) void screens.liveNight.warm();
      else makeWhenIdle(0, screens.liveNight, true);
      queueIdleTask(0, prepare);
    }
    if (!live.ready && activeLiveMods().length > 0) bringLayer(game);
  });
  startLive(game.account);
  offerStaffHandle(isLiveStaff);
  // Staff may surprise any race. Where the work can ill be spared, it waits until there is something to prepare for.
  queueIdleTask(PREPARE_MS.afterMenu, prepare, 'metered');
}

/** A run that is under way is greeted as one that starts. */
function bringLayer(game: Game): void {
  if (isDriving(game)) void game.live.ui.raceStart();
  else void game.live.warm();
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
