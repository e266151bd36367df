/** The link to the relay during a ranked duel: whether it is alive, and the way back when it is not. */
import type { Timer } from '../MpClient';
import type { Outgoing } from '../relayRecords';

/** What the game knows about a lost link. Only staff reads it. */
export type RankedDrop = NonNullable<Outgoing<'queue'>['dq']>;

export interface RankedReturn {
  /** When the link was lost, and when there is no more way back; on the wall clock. */
  at: number;
  until: number;
  tries: number;
  timer?: Timer;
  dq: RankedDrop;
}

/** Times are page milliseconds, and 0 while there is none. */
export class RankedLink {
  rkb: RankedReturn | null = null;
  /** The result is here, so the link may go. */
  rkOver = false;
  rkFrameAt = 0;
  /** The longest frame of the last while, and when it was. */
  rkGap = 0;
  rkGapAt = 0;
  /** Since when the page is hidden, and for how long it was in this duel. */
  rkHidAt = 0;
  rkHidMs = 0;
  /** The page's visibility is being watched. */
  rkWatch = false;
}

export function startRankedLink(link: RankedLink): void {
  link.rkOver = false;
  link.rkFrameAt = 0;
  link.rkGap = 0;
  link.rkHidMs = 0;
}

export function stopRankedReturn(link: RankedLink): void {
  clearTimeout(link.rkb?.timer);
  link.rkb = null;
}
