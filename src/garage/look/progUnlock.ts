/** Paying gems for a car that would come by itself with a later account level. */
import { progUnlock } from '@/account/api/carPerformance';
import type { Game } from '@/core/Game';
import { showToast } from '@/hud/race/Notices';
import { registerTexts, tr, trHtml } from '@/shell/text/texts';
import { refreshGarage } from './applyLook';

registerTexts({
  'gar.prog.done': '<strong>Carro liberado!</strong> · é seu para sempre',
  'gar.prog.failed': 'Não deu para liberar agora. Tente de novo.',
});

export async function onProgUnlock(game: Game, model: string): Promise<void> {
  const reply = await progUnlock(game.account, model);
  showToast(game.hud, reply.ok ? trHtml('gar.prog.done') : reply.error || tr('gar.prog.failed'));
  refreshGarage(game);
}
