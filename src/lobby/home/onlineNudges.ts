/** Small invitations onto the free-roam road: two notes in the lobby's dock, and a button on the first summaries. */
import { elById, setShown } from '@/base/dom/elements';
import { setText } from '@/base/dom/html';
import { markSeen, seenItem } from '@/coach/firstRun';
import type { Game } from '@/core/Game';
import { enterFree } from '@/online/queue/queueEntry';
import { registerTexts } from '@/shell/text/texts';

/** Onto a road or into a room; the same word on an account's button means signing in. */
registerTexts({ 'lobby.enter': 'Entrar' });

/** Fewer drivers than this are no reason to come. */
const HOT_MODE_MIN = 4;
/** The races after which a player who has never looked at online play is told of it. */
const GO_MP_RACES = { first: 2, last: 15 } as const;
const ENTRY = 'btn-multiplayer';

export function goOnline(game: Game): void {
  markSeen(game.onb, ENTRY);
  enterFree(game);
}

/** From the summary of a run. */
export function leaveForOnline(game: Game): void {
  if (game.state !== 'gameover') return;
  game.commands.toMenu();
  goOnline(game);
}

/** How many drive on the free-roam roads, as the server has just said. */
export function setHotMode(drivers: number): void {
  const isHot = drivers >= HOT_MODE_MIN;
  if (isHot) setText(elById('hot-mode-count'), String(drivers));
  setShown(elById('hot-mode'), isHot);
}

/** At the end of every solo run that counts. */
export function setGoMp({ onb }: Game): void {
  const { first, last } = GO_MP_RACES;
  setShown(elById('go-mp'), onb.races >= first && onb.races <= last && !seenItem(onb, ENTRY));
}
