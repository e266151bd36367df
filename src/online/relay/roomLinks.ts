/** The way into a tournament and into a room of the weekly meet, what is said there, and the way out. */
import { roundTo } from '@/base/maths';
import type { CarLook } from '@/cars/look/carLook';
import { send } from './clientMessages';
import { lookToSend } from './hello';
import { connect } from './link/connection';
import { ROOM_ROUTES, type RoomLink } from './link/roomLinkRetry';
import type { Entrant, MpClient } from './MpClient';
import type { Outgoing } from './relayRecords';
import { dropOtherPlay, leave } from './requests';

export interface TournamentLink extends RoomLink {
  id: string;
}

export interface MeetLink extends RoomLink {
  sala: number;
}

/** Who enters a room of the meet, with the id of their device; `ios` in the iPhone app. */
export interface MeetEntrant extends Pick<Entrant, 'token' | 'look'> {
  dev?: string;
  ios?: 1;
}

type MeetAct = Exclude<Outgoing<'qn'>['act'], 'join'>;

/** After a loss nobody has pressed for the return, and the relay takes no other device out of the player's hands for it. */
const byItself = (tries: number) => (tries > 0 ? 1 : undefined);

export function joinTorneio(mp: MpClient, id: string, { token, look }: Pick<Entrant, 'token' | 'look'>): void {
  dropOtherPlay(mp);
  clearTimeout(mp.tn?.timer);
  const tries = mp.tn?.id === id ? mp.tn.tries : 0;
  mp.tn = { id, tries, token, join: () => joinTorneio(mp, id, { token, look }) };
  connect(mp, `${ROOM_ROUTES.tn}?id=${encodeURIComponent(id)}`, () => {
    send(mp, { t: 'tn', act: 'join', token, look: lookToSend(look), re: byItself(tries) });
  });
}

/** The owner starts before the time. */
export function tnStart(mp: MpClient): void {
  send(mp, { t: 'tn', act: 'start' });
}

export function leaveTorneio(mp: MpClient): void {
  if (!mp.tn) return;
  clearTimeout(mp.tn.timer);
  mp.tn = null;
  if (mp.match?.tn) leave(mp);
  hangUp(mp);
}

export function joinQuinta(mp: MpClient, sala: number, entrant: MeetEntrant): void {
  dropOtherPlay(mp);
  clearTimeout(mp.qn?.timer);
  const tries = mp.qn?.sala === sala ? mp.qn.tries : 0;
  mp.qn = { sala, tries, token: entrant.token, join: () => joinQuinta(mp, sala, entrant) };
  connect(mp, `${ROOM_ROUTES.qn}?s=${sala}`, () => {
    send(mp, { t: 'qn', act: 'join', ...entrant, look: lookToSend(entrant.look), re: byItself(tries) });
  });
}

/** `prova` goes with `fila`, `look` with a changed car. */
export function qnSend(
  mp: MpClient,
  act: MeetAct,
  fields: { prova?: Extract<Outgoing<'qn'>, { act: 'fila' }>['prova']; look?: CarLook } = {},
): void {
  if (!mp.qn) return;
  if (act === 'look') send(mp, { t: 'qn', act, look: fields.look && lookToSend(fields.look) });
  else if (act === 'fila') send(mp, { t: 'qn', act, prova: fields.prova });
  else send(mp, { t: 'qn', act });
}

/** A lap of a heat, its seconds, and the distance so far. */
export function qnLap(mp: MpClient, k: number, time: number, d: number): void {
  if (mp.match?.qn) send(mp, { t: 'lap', k, time: roundTo(time, 2), d: roundTo(d, 2) });
}

export function leaveQuinta(mp: MpClient): void {
  if (!mp.qn) return;
  clearTimeout(mp.qn.timer);
  mp.qn = null;
  if (mp.match?.qn) leave(mp);
  hangUp(mp);
}

/** A socket that is no longer `ws` closes without a word. */
function hangUp(mp: MpClient): void {
  const socket = mp.ws;
  mp.ws = null;
  mp.route = '';
  socket?.close();
}
