/**
 * The containers that the player holds, as far as the game's buttons show them. Every user record brings them; the
 * server is asked besides, since a countdown ends without one.
 */
import { containersState } from '@/account/api/money/economy';
import type { Game } from '@/core/Game';
import type { ContainerRecord } from '@/economy/containers/containerRecords';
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
  const { account, containerWatch: watch } = game;
  watch.list = (containersOn() && account.user?.containers) || [];
  paintContainersEntry(game);
  void askForContainers(game);
}

/**
 * The answer brings a new user record, which tells of them.
 * @param force after a run that brought one, or a change that the player has just made
 */
export async function askForContainers({ account, containerWatch: watch }: Game, force = false): Promise<void> {
  if (!account.user || !containersOn() || (!force && performance.now() - watch.askedAt < ASK_EVERY_MS)) return;
  watch.askedAt = performance.now();
  await containersState(account);
}
