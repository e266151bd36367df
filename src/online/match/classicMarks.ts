/** The marks of a classic race: everybody sees them, and whoever has to pass one is told. */
import type { Game } from '@/core/Game';
import { showToast } from '@/hud/race/Notices';
import { fmtInt } from '@/shell/text/formats';
import { registerTexts, trHtml } from '@/shell/text/texts';
import type { ClassicMarkInfo } from '../relay/relayRecords';

registerTexts({ 'race.mp.markToast': '<strong>Passe a marca dos {d} m</strong> em {s} s' });

export function onClassicMark({ online: { match }, screens, hud }: Game, mark: ClassicMarkInfo): void {
  if (!match) return;
  screens.classicMark.ui.show(mark, match.id);
  if (mark.surv !== match.id) return;
  const [d, s] = [fmtInt(Math.round(mark.d)), Math.round(mark.in / 1000)];
  showToast(hud, trHtml('race.mp.markToast', { d, s }));
}
