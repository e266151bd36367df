/**
 * A mobile network can die without closing its sockets. While a duel runs, a relay that has said nothing for seconds,
 * although frames kept coming on a visible page, counts as lost, and the way back begins at once.
 */
import { isOpen } from '../clientMessages';
import { giveUpSilentLink } from '../link/connection';
import type { MpClient } from '../MpClient';
import { canReturnToDuel } from './rankedReturn';

const WATCH = { silentMs: 6000, sureMs: 1000, stallMs: 500, gapKeptMs: 30_000 } as const;

/** Called every frame of the countdown and the race. */
export function watchRankedLink(mp: MpClient): void {
  if (!canReturnToDuel(mp)) return;
  const { ranked } = mp;
  const now = performance.now();
  const gap = ranked.rkFrameAt > 0 ? now - ranked.rkFrameAt : 0;
  if (gap > ranked.rkGap || now - ranked.rkGapAt > WATCH.gapKeptMs) {
    ranked.rkGap = gap;
    ranked.rkGapAt = now;
  }
  ranked.rkFrameAt = now;

  const isWatched = !ranked.rkb && isOpen(mp) && !document.hidden && !mp.watching;
  if (!isWatched || now - ranked.rkIn < WATCH.silentMs || gap > WATCH.stallMs) ranked.rkDeadAt = 0;
  else if (ranked.rkDeadAt === 0) ranked.rkDeadAt = now;
  else if (now - ranked.rkDeadAt >= WATCH.sureMs) {
    ranked.rkDeadAt = 0;
    giveUpSilentLink(mp);
  }
}

/** Notes how long the page is hidden during duels. */
export function watchVisibility(mp: MpClient): void {
  const { ranked } = mp;
  if (ranked.rkWatch) return;
  ranked.rkWatch = true;
  document.addEventListener('visibilitychange', () => {
    const now = performance.now();
    if (document.hidden) {
      ranked.rkHidAt = now;
      return;
    }
    if (ranked.rkHidAt > 0 && mp.match?.rk) ranked.rkHidMs += now - ranked.rkHidAt;
    ranked.rkHidAt = 0;
  });
}
