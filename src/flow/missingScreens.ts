/** A screen that the player waits for and that cannot be had: an update has taken its files away, or the line is broken. */
import { onScreenLost } from '@/base/loading/lazyUi';
import type { Game } from '@/core/Game';
import { isMenuFree } from '@/core/gameQueries';
import { showToast } from '@/hud/race/Notices';
import { registerTexts, type TextKey, trHtml } from '@/shell/text/texts';
import { askWebVersion, reloadForLost, reloadForNewer } from '@/shell/update/webVersion';

registerTexts({ 'boot.noScreen': 'Essa tela não carregou. Recarregue a página e tente de novo.' });

export function watchMissingScreens(game: Game): void {
  onScreenLost(async (loss) => {
    const reason = await reloadOrReason(game, String(loss));
    if (reason) showToast(game.hud, trHtml(reason));
  });
}

/** Only from the free menu: anywhere else a reload would cost the player a run, a form or the car that they dress. */
async function reloadOrReason(game: Game, loss: string): Promise<TextKey | null> {
  const site = await askWebVersion();
  if (site === 'unknown') return 'conta.noServer';
  if (!isMenuFree(game)) return site === 'newer' ? 'race.upd.ready' : 'boot.noScreen';
  const isGone = site === 'newer' ? reloadForNewer() : reloadForLost(loss);
  return isGone ? null : 'boot.noScreen';
}
