/**
 * A mobile network can die without closing its sockets. A relay that says nothing for seconds, although it is asked and
 * frames keep coming on a visible page, counts as lost, and what follows a closed socket begins.
 */
import { isOpen } from '../clientMessages';
import type { MpClient } from '../MpClient';
import type { RankedLink } from '../ranked/RankedLink';
import { canReturnToDuel } from '../ranked/rankedReturn';
import { askForWord } from '../stateStream';
import { giveUpSilentLink } from './connection';

const WATCH = {
  silentMs: 6000,
  /** The place in a duel is soon lost. Elsewhere the line may still recover, or the relay only stand still for a while. */
  sureMs: { inDuel: 1000, elsewhere: 39_000 },
  stallMs: 500,
  gapKeptMs: 30_000,
} as const;

/** Called every frame, in every state of the game. */
export function watchLink(mp: MpClient): void {
  const now = performance.now();
  const gap = noteFrame(mp.ranked, now);
  const isWatched = isOpen(mp) && isSomewhere(mp) && !document.hidden;
  if (isWatched) askForWord(mp);

  if (!isWatched || now - mp.heardAt < WATCH.silentMs || gap > WATCH.stallMs) mp.deadAt = 0;
  else if (mp.deadAt === 0) mp.deadAt = now;
  else if (now - mp.deadAt >= WATCH.sureMs[canReturnToDuel(mp) ? 'inDuel' : 'elsewhere']) {
    mp.deadAt = 0;
    giveUpSilentLink(mp);
  }
}

/** An idle socket is closed by the relay before long, and nobody misses it. */
function isSomewhere({ searching, match, proom, tn, qn }: MpClient): boolean {
  return searching || match !== null || proom !== null || tn !== null || qn !== null;
}

/** Answers how long the last frame took. */
function noteFrame(ranked: RankedLink, now: number): number {
  const gap = ranked.rkFrameAt > 0 ? now - ranked.rkFrameAt : 0;
  if (gap > ranked.rkGap || now - ranked.rkGapAt > WATCH.gapKeptMs) {
    ranked.rkGap = gap;
    ranked.rkGapAt = now;
  }
  ranked.rkFrameAt = now;
  return gap;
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
