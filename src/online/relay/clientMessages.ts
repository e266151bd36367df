/** What the game says on a socket that is open already. Without one a frame is dropped, and nobody is told. */
import { roundTo } from '@/base/maths';
import type { PassengerAct } from '@/cockpit/passengers/passengerAction';
import type { RadioPacket } from '@/group/radio/radioRecords';
import type { VoiceSignal } from '@/group/voice/voiceSignals';
import { switchOn } from '@/shell/launch/launchSwitches';
import { countSent } from './link/netStats';
import type { MpClient } from './MpClient';
import type { ClientFrame, Outgoing, PlatformCode } from './relayRecords';

type Fields<Type extends ClientFrame['t']> = Omit<Outgoing<Type>, 't'>;

type Untyped<Frame> = Frame extends unknown ? Omit<Frame, 't'> : never;
export type LiveAct = Untyped<Outgoing<'lv'>>;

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

/** What the relay must know even if the line breaks just then: after a return it is said again. */
export function sendForSure(mp: MpClient, frame: ClientFrame): void {
  mp.owed.set(frame.t, frame);
  send(mp, frame);
}

/** The player is back, and the relay may have missed anything. What it has heard before changes nothing. */
export function sayAgain(mp: MpClient): void {
  for (const frame of mp.owed.values()) send(mp, frame);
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
  if (!mp.match) return;
  const pts = mp.match.qn ? mp.stream.qnExtra?.p : undefined;
  sendForSure(mp, { t: 'done', d: roundTo(metres, 2), time: roundTo(seconds, 2), reason, pts });
}

/** The road of a duel is loaded; its start waits for everybody's word. */
export function startReady(mp: MpClient): void {
  if (mp.match?.rk?.lw && !mp.owed.has('lp')) sendForSure(mp, { t: 'lp' });
}

/** Answers whether there was a room to say it in. */
export function sendSay(mp: MpClient, line: Fields<'say'>): boolean {
  if (mp.match) send(mp, { t: 'say', ...line });
  return mp.inMatch;
}

/** The horn, or the hazard lights, which stay as they are. */
export function sendSig(mp: MpClient, signal: Fields<'sig'>): void {
  if (!mp.match || !switchOn('enfeites')) return;
  const say = signal.k === 'haz' ? sendForSure : send;
  say(mp, { t: 'sig', ...signal });
}

/** A car of the shared traffic made way for this player, so it must for everybody. `at` is the race clock. */
export function sendYield(mp: MpClient, car: number, dir: -1 | 1, at: number): void {
  if (mp.match) send(mp, { t: 'yield', car, dir, at: roundTo(at, 2) });
}

export function inviteTicket({ xinv, match }: MpClient): string {
  return xinv && xinv.room === match?.room ? xinv.k : '';
}

export function requestInvite(mp: MpClient): void {
  if (mp.match?.mode === 'free' && mp.match.room && !inviteTicket(mp)) send(mp, { t: 'xinv' });
}

/** To the others in the same car. */
export function sendCarAction(mp: MpClient, a: PassengerAct, k?: string | number, to?: number): void {
  if (mp.match) send(mp, { t: 'pa', a, k, to });
}

/** The driver shows a rider out. */
export function sendRideKick(mp: MpClient, id: number): void {
  send(mp, { t: 'rideKick', id });
}

/** What sets up a voice connection with another player's game, or with all of them. */
export function sendRtc(mp: MpClient, to: number | 'all', data: VoiceSignal): void {
  if (mp.match) send(mp, { t: 'rtc', to, data });
}

export function sendRadio(mp: MpClient, packet: RadioPacket): void {
  if (mp.match) send(mp, { t: 'radio', ...packet });
}

/** An item on the road, a change of the own crown, or what staff and hosts do to the room. */
export function sendLive(mp: MpClient, act: LiveAct): void {
  if (mp.match) send(mp, { t: 'lv', ...act });
}

/** The player is out of a glitch zone of the room. */
export function glitchEnd(mp: MpClient, zone: string, gems: number): void {
  if (mp.match?.mode === 'free' && mp.match.bm) send(mp, { t: 'lg', a: 'end', k: zone, n: gems });
}

/** The answer to a ghost car's challenge. */
export function fantasmaAccept(mp: MpClient): void {
  if (mp.match) sendForSure(mp, { t: 'fm', a: 'accept' });
}

export function fantasmaRefuse(mp: MpClient): void {
  if (mp.match) sendForSure(mp, { t: 'fm', a: 'refuse' });
}

/** The ghost runs on this device; the others in the room only see it. */
export function fantasmaGhostPos(mp: MpClient, d: number, x: number): void {
  if (mp.match) send(mp, { t: 'fm', a: 'ghost', d: roundTo(d, 2), x: roundTo(x, 2) });
}

/** With the metres and seconds since the duel began. */
export function fantasmaFinish(mp: MpClient, result: 'win' | 'lose', metres: number, seconds: number): void {
  if (!mp.match) return;
  sendForSure(mp, { t: 'fm', a: 'finish', result, distance: roundTo(metres, 2), seconds: roundTo(seconds, 3) });
}
