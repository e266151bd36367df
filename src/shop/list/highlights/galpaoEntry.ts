/** The way from the highlights into the warehouse. Where its strip can be shown, that takes the place of the entry. */
import { galpaoAct } from '@/account/api/money/economy';
import { type HtmlValue, html } from '@/base/dom/html';
import { mountMarkup } from '@/base/dom/mountMarkup';
import { GALPAO_OFFERS } from '@/economy/galpao/galpaoState';
import { mercadoOn } from '@/economy/luckGate';
import { switchOn } from '@/shell/launch/launchSwitches';
import { icon } from '@/shell/look/icon';
import { registerTexts, tr } from '@/shell/text/texts';
import type { ShopUi } from '@/shop/ShopUi';

registerTexts({
  'loja.open': 'Abrir',
});
// The entry asks for these texts without values, so {off} and {count} have to be filled from the
// GALPAO_OFFERS given here.
registerTexts(
  {
    'loja.galpao': 'Galpão · -{off}%',
    'loja.galpao.merito': '{count} ofertas à vista, de quinta a domingo · nada sorteado',
    'loja.galpao.sub': '{count} ofertas só suas, de quinta a domingo · revelar é grátis',
  },
  GALPAO_OFFERS,
);

/**
 * The least time between two questions to the server. Drawings in between show the count that is
 * remembered.
 */
const ASK_EVERY_MS = 20_000;

/**
 * False while the market is off. galpaoBadge finds the title through both data attributes and the
 * direct nesting of the button, so these must change together.
 */
export function galpaoEntryHtml(): HtmlValue {
  return (
    mercadoOn() &&
    html`<div data-galpao-strip><button type="button" class="lj-go is-alone" data-open-galpao>${icon('garage')}
      <span><b>${tr('loja.galpao')}</b><small>${tr(switchOn('merito') ? 'loja.galpao.merito' : 'loja.galpao.sub')}</small></span>
      <em>${tr('loja.open')}</em></button></div>`
  );
}

/** The next drawing of the list counts anew. */
export function toGalpao({ game, list }: ShopUi): void {
  // The time since a question at -Infinity is infinite, so the next galpaoBadge asks at once,
  // however recent the last reply is.
  list.galpao.askedAt = -Infinity;
  void game.screens.galpao.ui.open();
}

/** How many offers are still sealed, on the entry. */
export async function galpaoBadge({ account, list, root }: ShopUi): Promise<void> {
  const { galpao } = list;
  if (!mercadoOn() || !account.loggedIn) return;
  // The time is noted before the await, so a second drawing during the request does not ask again.
  // A reply that fails or says closed sets the count to 0, and that stands for the next 20 seconds
  // too.
  if (performance.now() - galpao.askedAt >= ASK_EVERY_MS) {
    galpao.askedAt = performance.now();
    const reply = await galpaoAct(account, { act: 'state' });
    galpao.sealed = reply.ok && reply.open ? (reply.offers ?? []).filter(({ rev }) => !rev).length : 0;
  }
  // Looked up only after the await, since the list may have been drawn anew meanwhile. The old tag
  // goes first, or repeated calls would put several side by side.
  const name = root.querySelector('[data-galpao-strip] > [data-open-galpao] b');
  name?.querySelector('.tag')?.remove();
  if (name && galpao.sealed > 0) mountMarkup(html`<span class="tag">${galpao.sealed}</span>`, name);
}
