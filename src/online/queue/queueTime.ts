/** The line under a search that tells how long it has lasted, and how long it may still take. */
import { elById, setShown } from '@/base/dom/elements';
import { setText } from '@/base/dom/html';
import { clockText } from '@/base/maths';
import type { Game } from '@/core/Game';
import { switchOn } from '@/shell/launch/launchSwitches';
import { registerTexts, tr } from '@/shell/text/texts';
import { queueEtaText } from './queueEta';

registerTexts({
  'race.q.wait': 'Esperando {t}',
  'race.q.est': ' · estimativa {e}',
});

/** Every second. */
export function paintQueueTime({ mp, screens }: Game): void {
  if (!screens.online.ready) return;
  const isShown = mp.searching && switchOn('squad');
  setShown(elById('mp-qtime'), isShown);
  if (isShown) setText(elById('mp-qtime'), waitText((Date.now() - mp.searchSince) / 1000, mp.queueEst));
}

export function waitText(seconds: number, estimate: number): string {
  const wait = tr('race.q.wait', { t: clockText(Math.max(0, Math.floor(seconds))) });
  const eta = queueEtaText(estimate);
  if (!eta) return wait;
  return wait + (estimate < 0 ? ` · ${eta}` : tr('race.q.est', { e: eta }));
}
