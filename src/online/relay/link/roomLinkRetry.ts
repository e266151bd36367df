/**
 * The socket of a tournament or of the weekly meet lasts from race to race. When it is lost it is opened again for as
 * long as the player stays, since a race may begin at any moment. The screen hears of each loss and of the end.
 */
import type { MpClient, Timer } from '../MpClient';

export const ROOM_ROUTES = { tn: '/torneio', qn: '/quinta' } as const;
type RoomKind = keyof typeof ROOM_ROUTES;
/** The wait doubles with each loss. */
const RETRY = { firstWaitMs: 2000, longestWaitMs: 15_000 } as const;

export interface RoomLink {
  /** Losses since the room last spoke. */
  tries: number;
  timer?: Timer;
  /** Whose room it is. */
  token: string | null;
  join(): void;
}

/** Answers whether the socket that was just lost was one of these. */
export function retryRoomLink(mp: MpClient): boolean {
  const kind = (['tn', 'qn'] as const).find((each) => leadsTo(mp, each));
  const link = kind && mp[kind];
  if (!link) return false;

  if (mp.match?.[kind]) mp.match = null;
  const waitMs = Math.min(RETRY.longestWaitMs, RETRY.firstWaitMs * 2 ** link.tries);
  link.tries++;
  clearTimeout(link.timer);
  link.timer = setTimeout(() => {
    if (mp[kind] === link) link.join();
  }, waitMs);
  tell(mp, kind, { ev: 'caiu' });
  return true;
}

const leadsTo = ({ route }: MpClient, kind: RoomKind): boolean => route.startsWith(ROOM_ROUTES[kind]);

function tell({ events }: MpClient, kind: RoomKind, news: { ev: 'caiu' } | { ev: 'erro'; text: string }): void {
  if (kind === 'tn') events.onTorneio?.({ t: kind, ...news });
  else events.onQuinta?.({ t: kind, ...news });
}

/** The socket is wanted for something else, which takes the player out of the room that it led to. */
export function leaveOtherRooms(mp: MpClient): void {
  const { tn, qn } = mp;
  if (tn && !leadsTo(mp, 'tn')) {
    clearTimeout(tn.timer);
    mp.tn = null;
  }
  if (qn && !leadsTo(mp, 'qn')) {
    clearTimeout(qn.timer);
    mp.qn = null;
    mp.events.onQuinta?.({ t: 'qn', ev: 'saiu' });
  }
}

/** All online play has ended, and the rooms with it. */
export function closeRooms(mp: MpClient, text: string): void {
  const { tn, qn } = mp;
  clearTimeout(tn?.timer);
  clearTimeout(qn?.timer);
  mp.tn = mp.qn = null;
  if (tn) tell(mp, 'tn', { ev: 'erro', text });
  if (qn) tell(mp, 'qn', { ev: 'erro', text });
}
