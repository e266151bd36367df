/**
 * The socket of a tournament or of the weekly meet lasts from race to race. When it is lost it is opened again, ever
 * more slowly, and the screen hears of each loss and of the end.
 */
import { registerTexts, tr } from '@/shell/text/texts';
import type { MpClient, Timer } from '../MpClient';

registerTexts({
  'online.err.torneioCaiu': 'A conexão com o torneio caiu.',
  'online.err.quintaCaiu': 'A conexão com a Quinta Corvena caiu.',
});

const RETRY = { most: 10, firstWaitMs: 1000, doublings: 4, longestWaitMs: 15_000 } as const;

export interface RoomLink {
  /** Losses since the room last spoke. */
  tries: number;
  timer?: Timer;
  join(): void;
}

/** Answers whether the socket that was just lost was one of these. */
export function retryRoomLink(mp: MpClient): boolean {
  const kind = mp.route.startsWith('/torneio') ? 'tn' : mp.route.startsWith('/quinta') ? 'qn' : null;
  const link = kind && mp[kind];
  if (!link) return false;

  if (mp.match?.[kind]) mp.match = null;
  link.tries++;
  if (link.tries > RETRY.most) {
    mp[kind] = null;
    if (kind === 'tn') mp.events.onTorneio({ t: kind, ev: 'erro', text: tr('online.err.torneioCaiu') });
    else mp.events.onQuinta({ t: kind, ev: 'erro', text: tr('online.err.quintaCaiu') });
    return true;
  }
  clearTimeout(link.timer);
  const waitMs = Math.min(RETRY.longestWaitMs, RETRY.firstWaitMs * 2 ** Math.min(RETRY.doublings, link.tries));
  link.timer = setTimeout(() => {
    if (mp[kind] === link) link.join();
  }, waitMs);
  if (kind === 'tn') mp.events.onTorneio({ t: kind, ev: 'caiu' });
  else mp.events.onQuinta({ t: kind, ev: 'caiu' });
  return true;
}

/** The socket is wanted for something else, which takes the player out of the room that it led to. */
export function leaveOtherRooms(mp: MpClient): void {
  const { tn, qn, route } = mp;
  if (tn && !route.startsWith('/torneio')) {
    clearTimeout(tn.timer);
    mp.tn = null;
  }
  if (qn && !route.startsWith('/quinta')) {
    clearTimeout(qn.timer);
    mp.qn = null;
    mp.events.onQuinta({ t: 'qn', ev: 'saiu' });
  }
}

/** All online play has ended, and the rooms with it. */
export function closeRooms(mp: MpClient, text: string): void {
  const { tn, qn } = mp;
  clearTimeout(tn?.timer);
  clearTimeout(qn?.timer);
  mp.tn = mp.qn = null;
  if (tn) mp.events.onTorneio({ t: 'tn', ev: 'erro', text });
  if (qn) mp.events.onQuinta({ t: 'qn', ev: 'erro', text });
}
