/**
 * A screen that cannot be downloaded: an update has taken its files from the site, or there is no connection. The
 * bundler tells here of every `import()` that fails, whoever made it.
 */
import { screenOnItsWay } from '@/base/loading/lazyUi';
import type { Game } from '@/core/Game';
import { canReloadForGpu, overlayOpen } from '@/core/gameQueries';
import { showToast } from '@/hud/race/Notices';
import { registerTexts, trHtml } from '@/shell/text/texts';
import { askWebVersion, reloadForNewer } from '@/shell/update/webVersion';

registerTexts({ 'boot.noScreen': 'Essa tela não carregou. Recarregue a página e tente de novo.' });

export function watchMissingScreens(game: Game): void {
  window.addEventListener('vite:preloadError', async () => {
    // What was only fetched ahead is fetched again when it is needed.
    const isAwaited = screenOnItsWay();
    const reason = await reloadOrReason(game);
    if (reason && isAwaited) showToast(game.hud, trHtml(reason));
  });
}

async function reloadOrReason(game: Game): Promise<string | null> {
  const site = await askWebVersion();
  if (site === 'unknown') return 'conta.noServer';
  if (site === 'newer' && !canReload(game)) return 'race.upd.ready';
  return site === 'newer' && reloadForNewer() ? null : 'boot.noScreen';
}

/** In a race, a queue, a payment or a form the page stays. It reloads by itself once the player is back in the menu. */
function canReload(game: Game): boolean {
  return canReloadForGpu(game) && !game.mp.searching && !overlayOpen();
}
