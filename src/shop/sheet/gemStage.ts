/** Gems that were bought come out of a vault, the larger the pack the larger the vault. */
import { isUnhidden } from '@/base/dom/elements';
import { GEM_ICON_HTML, walletAmount } from '@/economy/currency';
import { vaultFor } from '@/scenery/stages/rewardStage';
import { revealPrize } from '@/scenery/stages/stageHold';
import { a11yState } from '@/shell/a11y/a11yState';
import { fmtNumber } from '@/shell/text/formats';
import { registerTexts, tr, trHtml } from '@/shell/text/texts';
import type { ShopUi } from '../ShopUi';

registerTexts({
  'loja.gems.title': 'Diamantes',
  'loja.gems.tag': 'Compra confirmada',
  'loja.gems.got': '+{qty} <em>diamantes</em>',
  'loja.gems.balance': 'Saldo: {qty} diamantes',
});

/** @param credited what the player has got, with every bonus; `pack` is what the pack holds */
export function onGems({ account, root }: ShopUi, credited: number, pack: number): void {
  // The store may take so long that the player is on the road by now.
  if (!isUnhidden(root)) return;
  const big = trHtml('loja.gems.got', { qty: fmtNumber(credited) });
  const small = tr('loja.gems.balance', { qty: fmtNumber(walletAmount(account.user, 'gems')) });
  const content = { title: tr('loja.gems.title'), tag: tr('loja.gems.tag') };
  const items = [{ kind: 'gems', icon: GEM_ICON_HTML, big, small }];
  void revealPrize({ ...vaultFor(pack), ...content, items }, a11yState.reduceMotion ? 0 : undefined);
}
