/** The summary's share button: the run that has just ended, as a card with a link that brings a friend. */
import { track } from '@/account/api/telemetry';
import { elById, onClick } from '@/base/dom/elements';
import { CAR_SPECS } from '@/cars/catalogue/carCatalogue';
import { isSecretCar } from '@/cars/catalogue/exclusiveCars';
import type { Game } from '@/core/Game';
import { bestOfRun, countsForRecord } from '@/core/run/localBests';
import type { ShareRequest } from '@/hud/end/recordShareCard';
import { showToast } from '@/hud/race/Notices';
import { isStoreBuild } from '@/shell/appShell';
import { siteUrl } from '@/shell/siteLinks';
import { registerTexts, trHtml } from '@/shell/text/texts';
import { STORE_PAGE } from '@/shell/update/storeLinks';

registerTexts({
  'race.share.downloaded': '<strong>Imagem baixada</strong> · o texto com o link foi copiado',
  'race.share.copied': '<strong>Link copiado!</strong> · cole no WhatsApp ou onde quiser',
});

export function bindShareRun(game: Game): void {
  const button = elById('btn-share-run');
  onClick(button.id, async () => {
    // A second press would find the share sheet taken, and download the card instead.
    if (button.ariaBusy === 'true') return;
    button.ariaBusy = 'true';
    await shareRun(game);
    button.ariaBusy = 'false';
  });
}

async function shareRun(game: Game): Promise<void> {
  // Put together before the first wait, so that the card tells of the run as it stood at the
  // press.
  const request = requestOf(game);
  const card = await import('@/hud/end/recordShareCard').catch(() => null);
  // A card module that does not load counts as an error. That and a closed share sheet end
  // silently, and neither is tracked as a share.
  const outcome = (await card?.shareRecord(request)) ?? 'error';
  if (outcome === 'cancelled' || outcome === 'error') return;
  track(game.account, 'share');
  // The outcome is part of the text's key, so one that is added later needs its own `race.share.`
  // text.
  if (outcome !== 'shared') showToast(game.hud, trHtml(`race.share.${outcome}`));
}

function requestOf(game: Game): ShareRequest {
  const { run, runMode, look, account } = game;
  const best = bestOfRun(game);
  const ref = account.user ? `?ref=${encodeURIComponent(account.user.name)}` : '';
  // `record` accepts a distance equal to the best, because the best may already be this very run.
  // A secret car stays unnamed as "???", and a store build links to its store page, without the
  // player's `ref`.
  return {
    distance: run.distance,
    mode: runMode,
    record: countsForRecord(game) && best > 0 && run.distance >= best,
    car: isSecretCar(look.model) ? '???' : CAR_SPECS[look.model].name,
    url: isStoreBuild() ? STORE_PAGE : siteUrl(`baixar/${ref}`),
  };
}
