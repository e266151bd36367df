/**
 * The announced restart of the relay. It counts down where it concerns the player, and ends when the relay has been
 * seen down and back again, since its next announcement may still be about the same restart.
 */
import { elById, setShown } from '@/base/dom/elements';
import { html, setText } from '@/base/dom/html';
import { redraw } from '@/base/dom/redraw';
import { clockText } from '@/base/maths';
import type { Game } from '@/core/Game';
import { isBetweenRuns } from '@/core/gameStates';
import { moveToHudStack } from '@/hud/hudStack';
import { registerTexts, trHtml } from '@/shell/text/texts';

registerTexts({
  'soc.fr.restartIn': '<b>Servidor reinicia em {tempo}</b><span> · seu progresso fica salvo</span>',
  'soc.fr.restarting': '<b>Reiniciando…</b><span> volta em instantes</span>',
});

const MS = {
  tick: 1000,
  /** The relay closes its rooms a moment before the time. */
  closesBefore: 5000,
  /** Two announcements this close are about the same restart. */
  sameRestart: 20_000,
  /** A relay that is down longer before the time is down for another reason. */
  downBefore: 300_000,
  urgentBelow: 60_000,
  lapsesAfter: 180_000,
} as const;
const FAILS_WHEN_DOWN = 2;

export class RestartNotice {
  /** The announced restart, and the last one that is over. On the wall clock; 0 for none. */
  restartAt = 0;
  restartDoneAt = 0;
  /** The relay was seen down for the announced restart. */
  sawDown = false;
  /** Status polls that failed in a row. */
  fails = 0;
  timer: ReturnType<typeof setTimeout> | undefined;

  get pending(): boolean {
    return this.restartAt !== 0;
  }

  /** The relay is down, or will be in a moment. */
  get restarting(): boolean {
    return this.pending && Date.now() > this.restartAt - MS.closesBefore;
  }
}

/** The relay announces a restart, or says that there is none. */
export function setRestart(game: Game, inMs: number, isPlanned: boolean): void {
  const { restart } = game;
  const at = isPlanned ? Date.now() + Math.max(0, inMs) : 0;
  const isOver = at > 0 && Math.abs(at - restart.restartDoneAt) < MS.sameRestart;
  restart.fails = 0;
  if (at > 0 && !isOver && restart.sawDown) restart.restartDoneAt = at;
  restart.restartAt = isOver || (at > 0 && restart.sawDown) ? 0 : at;
  if (!isOver) restart.sawDown = false;
  renderRestart(game);
}

/** A status poll may also fail by chance, but not twice in a row. A relay that drops a room is down. */
export function restartServerDown({ restart }: Game, sign: 'failedPoll' | 'droppedRoom'): void {
  if (!restart.pending || restart.restartAt - Date.now() > MS.downBefore) return;
  restart.fails = sign === 'droppedRoom' ? FAILS_WHEN_DOWN : restart.fails + 1;
  if (restart.fails >= FAILS_WHEN_DOWN) restart.sawDown = true;
}

/** A rejoin has succeeded. */
export function restartDone(game: Game): void {
  const { restart } = game;
  if (!restart.sawDown) return;
  restart.restartDoneAt = restart.restartAt || restart.restartDoneAt;
  restart.restartAt = 0;
  restart.sawDown = false;
  renderRestart(game);
}

function renderRestart(game: Game): void {
  const { restart } = game;
  const banner = elById('restart-banner');
  const leftMs = restart.restartAt - Date.now();
  if (leftMs < -MS.lapsesAfter) restart.restartAt = 0;
  clearTimeout(restart.timer);
  if (restart.pending) restart.timer = setTimeout(renderRestart, MS.tick, game);

  setShown(banner, restart.pending && concernsPlayer(game));
  if (!restart.pending) return;
  const isAhead = leftMs > 0;
  // The time is written into the drawn text, so that it is not read aloud every second.
  const tempo = html`<i role="timer"></i>`;
  redraw(banner, isAhead ? trHtml('soc.fr.restartIn', { tempo }) : trHtml('soc.fr.restarting'));
  const time = banner.querySelector('i');
  if (time) setText(time, clockText(Math.ceil(leftMs / 1000)));
  banner.classList.toggle('now', leftMs <= MS.urgentBelow);
  moveToHudStack(banner, game.hud.current === 'race');
}

function concernsPlayer({ state, online, mp }: Game): boolean {
  return isBetweenRuns(state) || online.match !== null || mp.searching;
}
