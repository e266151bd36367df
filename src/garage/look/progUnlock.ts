/** Paying gems for a car that would come by itself with a later account level. */
import { progUnlock } from '@/account/api/carPerformance';
import type { Game } from '@/core/Game';
import { showToast } from '@/hud/race/Notices';
import { isStoreBuild } from '@/shell/appShell';
import { switchOn } from '@/shell/launch/launchSwitches';
import { registerTexts, tr, trHtml } from '@/shell/text/texts';
import { openGemShop } from '@/shop/shopEntrance';

registerTexts({
  'gar.prog.done': '<strong>Carro liberado!</strong> · é seu para sempre',
  'gar.prog.failed': 'Não deu para liberar agora. Tente de novo.',
  'gar.prog.toShop': '<strong>{error}</strong> · pegue diamantes na Loja',
  'gar.prog.short': '<strong>Faltam diamantes</strong> · ganhe no 7º dia seguido, nos marcos de corridas e no Passe',
  'gar.prog.shortSdg': '<strong>Faltam diamantes</strong> · toque na carteira para ver como conseguir',
});

export async function onProgUnlock(game: Game, model: string): Promise<void> {
  // The server's reply settles everything below: this code checks neither the price nor the
  // balance first.
  const reply = await progUnlock(game.account, model);
  // A refusal with `need` set goes to the gem offer, and returning here keeps the general toast
  // below from showing as well.
  if (!reply.ok && reply.need) return offerGems(game, reply.error);
  // `||` and not `??`, so a refusal with an empty error text also falls back to the general
  // message.
  showToast(game.hud, reply.ok ? trHtml('gar.prog.done') : reply.error || tr('gar.prog.failed'));
}

/** An app store's build sells none here, and says how they are earned. */
async function offerGems(game: Game, error: string): Promise<void> {
  if (isStoreBuild())
    showToast(game.hud, trHtml(switchOn('semDiamanteGratis') ? 'gar.prog.shortSdg' : 'gar.prog.short'));
  else {
    // The toast goes up before the shop is awaited, so the reason can already be read while the
    // shop opens.
    showToast(game.hud, trHtml('gar.prog.toShop', { error }));
    await openGemShop(game);
  }
}
