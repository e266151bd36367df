/** Leads whoever opened the app by a link to the place that it names. */
import { awaitLobby } from '@/core/awaitLobby';
import type { Game } from '@/core/Game';
import { openRankedHub } from '@/group/ranked/rankedEntry';
import { listenDeepLinks } from '@/shell/deepLinks';
import { openLinkedContainers } from './containerNotices';
import { openLinkedEvent } from './limitedEvents';

/**
 * A link whose kind has no case here is ignored.
 */
export function bindAppLinks(game: Game): void {
  listenDeepLinks((link) => {
    switch (link.kind) {
      case 'containers':
        return openLinkedContainers();
      case 'evento':
        return openLinkedEvent(game, link.ev);
      case 'ranqueada':
        return openLinkedRanked(game);
    }
  });
}

/**
 * The hub opens only once the wait for the lobby has ended with a truthy answer. After a falsy one
 * the link is dropped silently, and it is not tried again later.
 */
async function openLinkedRanked(game: Game): Promise<void> {
  if (await awaitLobby(game)) openRankedHub(game);
}
