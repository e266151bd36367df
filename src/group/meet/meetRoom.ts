/** Hears the room of the meet for the game, and opens its screen, which is downloaded on first use. */
import type { Game } from '@/core/Game';
import { qnSend } from '@/online/relay/roomLinks';
import { qnRouteSpec } from '@/road/route/meetRoads';
import { isIosApp } from '@/shell/appShell';
import { switchOn } from '@/shell/launch/launchSwitches';
import { trialOfRoom } from './meetPlaces';
import type { MeetRoom } from './meetRecords';
import { disposeVenues, syncPit } from './meetVenues';
import type { QuintaGlue } from './QuintaGlue';
import type { MeetMsg } from './readMeet';

/** Whether this player can see the meet at all. */
export const qnEntryShown = (): boolean => (isIosApp() ? switchOn('quintaIos') : switchOn('quinta'));

export function openMeet({ screens }: Game): void {
  if (qnEntryShown()) screens.meet.ui.open();
}

/** After a heat, the panel of the room that the player is still in. Answers whether there is one. */
export function showMeet({ mp, screens }: Game): boolean {
  if (!mp.qn) return false;
  screens.meet.ui.show();
  return true;
}

export function onQuinta(game: Game, msg: MeetMsg): void {
  const { qnGlue: glue, screens, mp } = game;
  if (mp.qn && mp.qn === glue.leaving) return;
  if (msg.ev === 'caiu') glue.wasCut = true;
  else if (msg.ev === 'sala') {
    queueAgain(game, msg);
    enterRoom(glue, msg);
  } else if (msg.ev === 'pit') {
    glue.pit = msg.list;
    syncPit(glue);
  } else if (msg.ev === 'saiu' || msg.ev === 'erro') leaveRoom(glue);
  screens.meet.ui.onMsg(msg);
}

/** A server that has started anew knows of nobody who waits. */
function queueAgain({ mp, qnGlue: glue }: Game, { prova: now }: MeetRoom): void {
  const prova = glue.sala?.prova;
  if (glue.wasCut && prova && !now) qnSend(mp, 'fila', { prova });
  glue.wasCut = false;
}

function enterRoom(glue: QuintaGlue, sala: MeetRoom): void {
  const seed = sala.seed || 1;
  const trial = trialOfRoom(sala);
  const isSameRoad =
    glue.sala?.seed === sala.seed && glue.trial?.prova === trial.prova && glue.trial.goal === trial.goal;
  glue.sala = sala;
  if (isSameRoad) return;
  glue.trial = trial;
  glue.road = qnRouteSpec(trial.prova, seed, trial.goal);
  void glue.kit.load();
}

export function leaveRoom(glue: QuintaGlue): void {
  glue.sala = glue.trial = glue.road = null;
  glue.pit = [];
  syncPit(glue);
  disposeVenues(glue);
}
