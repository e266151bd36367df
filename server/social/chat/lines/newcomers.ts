// Accounts that have hardly driven share what room one address has in the global chat, or a hundred that were made in an
// hour would own it. A phone network has as many honest newcomers: half of the room is kept for whoever has said nothing
// lately, and a few minutes on the road free anybody.
import type { Account } from '../../../account/accounts';
import type { BackEnd } from '../../../BackEnd';
import { type Count, countsFrom } from '../../../http/Tally';
import { runTotals } from '../../../runs/runLog';
import { MINUTE_MS, SECOND_MS } from '../../../time/calendar';
import type { Channel } from '../channels';
import { chatReason } from '../chatTexts';
import { type Fault, hasSpokenWithin } from './lineRules';

const FREE_FROM_KM = 10;
/** In lines: a third of what makes a channel crowded. */
const ROOM = { max: 20, perMs: 30 * SECOND_MS, ofAddress: true } as const;
const LATELY_MS = MINUTE_MS;

function roomOf(address: string, max: number): Count[] {
  return countsFrom(address, { ...ROOM, max }, (network) => `chat newcomers ${network}`);
}

function isNewcomer(backEnd: BackEnd, channel: Channel, { id }: Account): boolean {
  return channel.kind === 'global' && runTotals(backEnd, id).odo < FREE_FROM_KM * 1000;
}

/** Why a newcomer has to wait, or null. */
export function newcomerFault(backEnd: BackEnd, channel: Channel, writer: Account, address: string): Fault | null {
  if (!isNewcomer(backEnd, channel, writer)) return null;
  const most = hasSpokenWithin(backEnd, writer.id, LATELY_MS) ? ROOM.max / 2 : ROOM.max;
  const isFull = backEnd.tally.isAnySpent(roomOf(address, most));
  return isFull ? { why: chatReason('chat.newcomers', { km: FREE_FROM_KM }) } : null;
}

/** One more line. */
export function countNewcomer(backEnd: BackEnd, channel: Channel, writer: Account, address: string): void {
  if (isNewcomer(backEnd, channel, writer)) backEnd.tally.addAll(roomOf(address, ROOM.max));
}
