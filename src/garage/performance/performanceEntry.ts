/** What the lobby and the modes screen show of tuning. The tab itself comes with the garage. */
import { levelsOf } from '@/account/api/carPerformance';
import { elById, setShown } from '@/base/dom/elements';
import { setHtml } from '@/base/dom/html';
import { CAR_SPECS } from '@/cars/catalogue/carCatalogue';
import { perfLineHtml } from '@/cars/upgrades/perfTexts';
import type { Game } from '@/core/Game';
import { switchOn } from '@/shell/launch/launchSwitches';
import { registerTexts, tr } from '@/shell/text/texts';

registerTexts({ 'gar.pf.modesLabel': '{car} · Desempenho' });

export function paintModes({ account, look: { model } }: Game): void {
  setShown(elById('modes-tuning'), switchOn('perf'));
  const label = tr('gar.pf.modesLabel', { car: CAR_SPECS[model].name });
  setHtml(elById('modes-perf'), perfLineHtml(levelsOf(account, model), label));
}
