/**
 * What the game knows of the ranked duel while its screens are closed. The lobby's emblem, the online screen's card and
 * the hub all show this one record.
 */
import type { AccountClient } from '@/account/AccountClient';
import { fetchRanked } from '@/account/api/company/ranked';
import { Listeners } from '@/base/collections/Listeners';
import type { Game } from '@/core/Game';
import { PledgeStore } from './pledge/PledgeStore';
import type { RankedView } from './rankedRecords';

export class RankedState {
  /** As the server last told it; null before that, and while the mode is off. */
  view: RankedView | null = null;
  readonly changes = new Listeners();
  readonly pledges: PledgeStore;
  /** A stored session still waits for the server to say whose it is. */
  isPlayerPending: boolean;

  constructor(account: AccountClient) {
    this.pledges = new PledgeStore(account);
    this.isPlayerPending = account.hasSession;
  }
}

/** Answers late for an account that has changed since are dropped. */
export async function refreshRanked({ account, ranked }: Pick<Game, 'account' | 'ranked'>): Promise<void> {
  const { token } = account;
  const view = await fetchRanked(account);
  if (token !== account.token) return;
  ranked.view = view;
  if (view?.pledge) ranked.pledges.fromHub(view.pledge);
  // The drive has begun, or ended, since its own record was read.
  if (view && view.mode !== ranked.pledges.view?.mode) void ranked.pledges.load();
  ranked.changes.tell();
}

/** Another player has come, or none is left. */
export function followRanked({ account, ranked }: Pick<Game, 'account' | 'ranked'>): void {
  const isFirst = ranked.isPlayerPending;
  ranked.isPlayerPending = false;
  // Until the server has answered, nobody shows the last player's rank.
  if (!isFirst && ranked.view) ranked.view = { ...ranked.view, me: undefined };
  ranked.changes.tell();
  if (isFirst) return;
  ranked.pledges.forget();
  void ranked.pledges.load();
  void refreshRanked({ account, ranked });
}
