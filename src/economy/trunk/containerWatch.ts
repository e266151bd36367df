/**
 * The containers that the player holds, as far as the game's buttons show them. Every user record brings them; the
 * server is asked besides, since a countdown ends without one.
 */
import { containersState } from '@/account/api/money/economy';
import { asRecord } from '@/base/fields';
import type { Game } from '@/core/Game';
import type { ContainerRecord } from '@/economy/containers/containerRecords';
import { refreshGarage } from '@/garage/look/applyLook';
import { containersOn } from '../luckGate';
import { paintContainersEntry } from './containersEntry';

const ASK_EVERY_MS = 20_000;

export class ContainerWatch {
  list: readonly ContainerRecord[] = [];
  /** When the server was last asked, on the monotonic clock. */
  askedAt = Number.NEGATIVE_INFINITY;
}

/** After every change of the account, and of the server's switches. */
export function followContainers(game: Game): void {
  const { containers } = asRecord(game.account.user);
  take(game, Array.isArray(containers) ? containers : []);
  void askForContainers(game);
}

/** @param force after a run that brought one, or a change that the player has just made */
export async function askForContainers(game: Game, force = false): Promise<void> {
  const { account, containerWatch: watch } = game;
  const name = account.user?.name;
  if (!name || !containersOn() || (!force && performance.now() - watch.askedAt < ASK_EVERY_MS)) return;
  watch.askedAt = performance.now();
  const reply = await containersState(account).catch(() => null);
  // Another player's containers are none of this one's.
  if (account.user?.name === name && reply?.ok) take(game, reply.on ? reply.containers : []);
}

function take(game: Game, list: readonly ContainerRecord[]): void {
  game.containerWatch.list = containersOn() ? list : [];
  paintContainersEntry(game);
  refreshGarage(game);
}
