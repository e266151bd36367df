/**
 * Gets a player who was cut off back into their duel: twenty seconds of quick attempts with the duel's own ticket. What
 * is known about the loss goes along, so that staff can tell a bad network from a pulled plug.
 */
import { deviceNavigator } from '@/shell/device';
import { PLACE_KEPT_MS } from '../../roomRules';
import { sayAgain } from '../clientMessages';
import { fail } from '../link/linkFailure';
import type { MpClient } from '../MpClient';
import type { RankedDrop } from './RankedLink';
import { stopRankedReturn } from './RankedLink';
import { clearRankedDq, connectionType, writeRankedDq } from './rankedDropRecords';

const RETURN = { firstWaitMs: 300, longestWaitMs: 1000 } as const;

/** Always the home relay: a duel may be far from the region that was chosen. */
export const rankedRoute = (size: number): string => `?m=ranked&s=${size}`;

/** Whether a lost link is worth restoring: there is a ticket, and no result yet. */
export function canReturnToDuel({ match, ranked }: MpClient): boolean {
  return Boolean(match?.rk?.rt) && !ranked.rkOver;
}

/** @param close none when the link has only fallen silent */
export function startRankedReturn(mp: MpClient, close?: CloseEvent): void {
  const { ranked } = mp;
  const at = Date.now();
  const dq = describeDrop(mp, close);
  stopRankedReturn(ranked);
  ranked.rkb = { at, until: at + PLACE_KEPT_MS.inDuel, tries: 0, dq };
  writeRankedDq({ ...dq, b: 0 });
  mp.net.drops++;
  mp.events.onRkDrop?.();
}

/** After a failed attempt. `attempt` makes the next one. */
export function retryRankedReturn(mp: MpClient, attempt: () => void): void {
  const { rkb } = mp.ranked;
  if (!rkb) return;
  if (Date.now() >= rkb.until) {
    stopRankedReturn(mp.ranked);
    fail(mp, 'dropped');
    return;
  }
  clearTimeout(rkb.timer);
  rkb.timer = setTimeout(attempt, Math.min(RETURN.longestWaitMs, RETURN.firstWaitMs * 2 ** Math.max(0, rkb.tries - 1)));
}

/** The relay's answer. */
export function endRankedReturn(mp: MpClient, wasLetIn: boolean, isFinished: boolean): void {
  if (!mp.ranked.rkb) return;
  stopRankedReturn(mp.ranked);
  if (!wasLetIn) {
    fail(mp, 'dropped');
    return;
  }
  clearRankedDq();
  mp.net.rejoins++;
  mp.events.onRkBack?.(isFinished);
  if (!isFinished) sayAgain(mp);
}

function describeDrop({ match, ranked, heardAt }: MpClient, close?: CloseEvent): RankedDrop {
  const now = performance.now();
  const since = (at: number): number => (at > 0 ? Math.round(now - at) : 0);
  return {
    id: match?.rk?.id ?? '',
    why: close ? 'close' : 'mudo',
    c: close?.code,
    cl: close && Number(close.wasClean),
    on: Number(deviceNavigator().onLine !== false),
    h: Number(document.hidden),
    hm: Math.round(ranked.rkHidMs) + since(ranked.rkHidAt),
    g: Math.round(ranked.rkGap),
    lg: since(ranked.rkFrameAt),
    i: since(heardAt),
    e: match?.goAt ? Math.max(0, Math.floor((Date.now() - match.goAt) / 1000)) : undefined,
    net: connectionType(),
  };
}
