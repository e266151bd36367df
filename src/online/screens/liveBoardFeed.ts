/** Tells the live board of an online race, four times a second, how everybody stands. */
import { guestName } from '@/account/guestName';
import type { Game } from '@/core/Game';
import type { VoiceChat } from '@/group/voice/VoiceChat';
import { registerTexts, tr } from '@/shell/text/texts';
import type { RemoteCar } from '../cars/RemoteCar';
import { findRemote } from '../cars/remoteStates';
import { lifeDistance } from '../freeRoam/lifeFigures';
import { distanceOnScreen } from '../spectate/spectatedCar';
import type { BoardRow } from './liveBoardLines';

// The last resort for the player's own row, when there is neither an account name nor a guest
// name.
registerTexts({ 'race.you': 'Você' });

const REFRESH_S = 0.25;
const ASK_AGAIN_S = 10;

/** In every step of a match. The board is downloaded for the first one. */
export function updateMpBoard(game: Game, dt: number): void {
  const { online, run, screens, state } = game;
  if (!online.match) return;
  online.mpBoardTimer -= dt;
  if (online.mpBoardTimer > 0) return;
  // Set afresh and not added to, so a long step is not followed by a burst of drawings to catch
  // up.
  online.mpBoardTimer = REFRESH_S;
  const board = screens.liveBoard.inst;
  if (!board) {
    // Not awaited, as the step must go on. `fetchBoard` sets the longer wait before its first
    // pause, which replaces the quarter of a second set above.
    void fetchBoard(game);
    return;
  }
  const others = online.match.tn ? crowdRows(game) : game.remotes.cars.map((car) => rowOf(game, car));
  // Without a car of their own the player has no row; `rowOf` then marks the watched car as `me`.
  const rows = online.carless ? others : [myRow(game), ...others];
  const { goal } = online.match;
  // `sort` works in place, but `rows` is a new array on every path, so neither the cars nor the
  // standings are reordered.
  board.setBoard({
    rows: rows.sort(byOrder),
    goal,
    driven: distanceOnScreen(game) - run.startOffset,
    spectating: state === 'spectating',
  });
}

/**
 * The long wait keeps later steps from asking again during the download. Once the board is ready
 * the timer drops to 0 and the next step draws it; otherwise the ten seconds run on.
 */
async function fetchBoard({ online, screens }: Game): Promise<void> {
  online.mpBoardTimer = ASK_AGAIN_S;
  await screens.liveBoard.warm();
  if (screens.liveBoard.ready) online.mpBoardTimer = 0;
}

/** Who is still driving comes first. Level cars keep their order. */
function byOrder(a: BoardRow, b: BoardRow): number {
  // A driver out at 900 m stands below one still driving at 500 m; distance decides only between
  // equals.
  return Number(a.out) - Number(b.out) || b.d - a.d;
}

/**
 * Once out, the row keeps the final distance. A finisher is not marked `out`, so they are still
 * ranked by metres.
 */
function myRow(game: Game): BoardRow {
  const { online, account, run, freeRoam } = game;
  const id = online.match?.id ?? -1;
  const d = online.mpOut ? online.myFinalD : run.distance;
  return {
    id,
    me: true,
    name: account.user?.name ?? (guestName() || tr('race.you')),
    line: online.match?.players.find((player) => player.id === id) ?? {},
    d,
    shown: online.mode === 'free' ? lifeDistance(game) : d,
    out: online.mpOut && !hasFinished(game, id),
    fc: freeRoam.crown.rule.holder === id,
  };
}

function rowOf(game: Game, { id, name, entry, showD, st }: RemoteCar): BoardRow {
  const { online, freeRoam, voice, remotes } = game;
  const me = online.carless && id === remotes.watchId;
  const isOut = online.mpStandings.some((player) => player.id === id && player.out && !player.finished);
  // On the free-roam road the car's own state decides; in a race the standings do, and a finisher
  // is not out.
  const out = online.mode === 'free' ? st !== 'run' : isOut;
  const fc = freeRoam.crown.rule.holder === id;
  return { id, me, name, line: entry, d: showD, shown: showD, out, fc, voice: voiceOf(voice.room.inst, id) };
}

/** Of a large field only the nearest cars are reported. The others keep the gaps of the last standings. */
function crowdRows(game: Game): BoardRow[] {
  const { online, remotes, run } = game;
  const { match, mpStandings } = online;
  const mine = mpStandings.find(({ id }) => id === match?.id);
  // Until the standings list the player there is nothing to measure from, so only the reported
  // cars are shown.
  if (!mine) return remotes.cars.map((car) => rowOf(game, car));
  // With the player at 1000 m in the standings and at 1300 m now, an unreported driver goes from
  // 1200 m to 1500 m and the gap stays 200 m. Nothing is added once the player is out.
  const drivenSince = mine.out ? 0 : Math.max(0, run.distance - mine.d);
  return mpStandings.flatMap((entry) => {
    // The player's own row comes from `myRow`, so listing it here would double it.
    if (entry === mine) return [];
    const car = findRemote(remotes, entry.id);
    if (car) return rowOf(game, car);
    const { id, name, out, finished } = entry;
    const d = out ? entry.d : entry.d + drivenSince;
    return { id, me: false, name, line: entry, d, shown: d, out: out && !finished, fc: false };
  });
}

/**
 * Undefined means no voice button at all. Whoever has deafened the whole chat sees every voice as
 * `off`.
 */
function voiceOf(chat: VoiceChat | undefined, id: number): BoardRow['voice'] {
  if (!chat?.hasVoice(id)) return undefined;
  return chat.deaf || chat.isSilenced(id) ? 'off' : 'on';
}

function hasFinished({ online }: Game, id: number): boolean {
  return online.mpStandings.some((player) => player.id === id && player.finished);
}
