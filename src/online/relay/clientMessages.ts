/** What the game says on a socket that is open already. Without one a frame is dropped, and nobody is told. */
import { enfeitesOn } from '@/shell/launch/launchSwitches';
import type { MpClient } from './MpClient';
import { countSent } from './netStats';
import type { ClientFrame, Outgoing, PlatformCode } from './relayRecords';
import { round2 } from './relayTuning';

type Fields<Type extends ClientFrame['t']> = Omit<Outgoing<Type>, 't'>;

export function isOpen(mp: MpClient): boolean {
  return mp.ws !== null && mp.ws.readyState === mp.ws.OPEN;
}

/** All that may come from somebody who only watches. */
const VIEWER_FRAMES: readonly ClientFrame['t'][] = ['watch', 'unwatch', 'ping'];

export function send(mp: MpClient, frame: ClientFrame): void {
  if (!isOpen(mp) || (mp.watching && !VIEWER_FRAMES.includes(frame.t))) return;
  const text = JSON.stringify(frame);
  mp.ws?.send(text);
  countSent(mp.net, text);
}

export function sendPf(mp: MpClient, code: PlatformCode): void {
  mp.platform = code;
  send(mp, { t: 'pf', c: code });
}

export function setReady(mp: MpClient, on: boolean): void {
  send(mp, { t: 'ready', on });
}

export function startRoomRace(mp: MpClient): void {
  send(mp, { t: 'proom', act: 'start' });
}

export function requestRoom(mp: MpClient): void {
  if (mp.proom) send(mp, { t: 'proom', act: 'state' });
}

/** The end of the player's run. */
export function done(mp: MpClient, metres: number, seconds: number, reason: Outgoing<'done'>['reason']): void {
  if (mp.match) send(mp, { t: 'done', d: round2(metres), time: round2(seconds), reason });
}

/** Answers whether there was a room to say it in. */
export function sendSay(mp: MpClient, line: Fields<'say'>): boolean {
  if (mp.match) send(mp, { t: 'say', ...line });
  return mp.inMatch;
}

/** The horn, or the hazard lights. */
export function sendSig(mp: MpClient, signal: Fields<'sig'>): void {
  if (mp.match && enfeitesOn()) send(mp, { t: 'sig', ...signal });
}

/** A car of the shared traffic made way for this player, so it must for everybody. `at` is the race clock. */
export function sendYield(mp: MpClient, car: number, dir: -1 | 1, at: number): void {
  if (mp.match) send(mp, { t: 'yield', car, dir, at: round2(at) });
}

export function inviteTicket({ xinv, match }: MpClient): string {
  return xinv && xinv.room === match?.room ? xinv.k : '';
}

export function requestInvite(mp: MpClient): void {
  if (mp.match?.mode === 'free' && mp.match.room && !inviteTicket(mp)) send(mp, { t: 'xinv' });
}
