/** How each currency is earned and what it buys, for whoever lacks some. */
import { PRIZE_PLACES } from '@/account/ranking/boards';
import { html, type Markup } from '@/base/dom/html';
import { switchOn } from '@/shell/launch/launchSwitches';
import { registerTexts, tr } from '@/shell/text/texts';
import { COIN_ICON_HTML, GEM_ICON_HTML } from './currency';
import { goldShopClosed } from './goldPrices';
import { RUN_GOLD, WELCOME_GEMS } from './promisedGifts';

// These run as the module loads, before a function below can ask for a key. The two keys that end
// in `So` take the place of their shorter namesakes once goldShopClosed() is true.
registerTexts({
  'loja.cur.goldUseSo': 'Usa no Desempenho, nas peças da garagem, em carros, exclusivos Rubi e Ouro e no "Continuar".',
  'loja.cur.goldUse': 'Usa em carros, pinturas, rastros, rodas, peças, exclusivos Rubi e Ouro e no "Continuar".',
  'loja.cur.gemsOnlySo':
    'Pinturas, rodas, peças e sons da loja, VIP, Passe Premium, Kit Premium, hiper-carros e o Mercado são só com diamantes.',
  'loja.cur.gemsOnly': 'VIP, Passe Premium, Kit Premium, hiper-carros e o Mercado são só com diamantes.',
  'loja.cur.goldName': 'Ouro',
  'loja.cur.gemsName': 'Diamantes',
  'loja.cur.packsPix': 'E nos pacotes de diamantes (Pix).',
  'loja.cur.rule': 'Ouro e diamante não se trocam entre si.',
  'loja.cur.seeAll': 'Ver todas as formas, com os números',
});
// Each name in braces needs a key of the same name in the second argument, as `{top}` has in the
// last of these calls.
registerTexts(
  {
    'loja.cur.howGemsSdg':
      'Diamantes de presente: {gems} na conta nova (uma vez só) e nos relatos de bug que ajudam o jogo. O Passe Premium também dá diamantes nos níveis.',
  },
  WELCOME_GEMS,
);
registerTexts(
  {
    'loja.cur.howGold':
      'Ouro você ganha jogando: corridas (até {aDay} por dia), missões do dia, recompensa diária e Passe (todo nível que você sobe dá ouro).',
  },
  RUN_GOLD,
);

registerTexts(
  {
    'loja.cur.howGems':
      'Diamantes grátis: 7º dia seguido da recompensa diária, marcos de corridas, trilha grátis do Passe e top {top} do Desafio do dia.',
  },
  { top: PRIZE_PLACES },
);

export function howGoldText(): string {
  return tr('loja.cur.howGold');
}

export function howGemsText(): string {
  // The switch is asked at each call and not once at load, so a text drawn later follows a switch
  // that has changed since.
  return switchOn('semDiamanteGratis') ? tr('loja.cur.howGemsSdg') : tr('loja.cur.howGems');
}

/** A store's build may not speak of Pix. */
export function earnHelpHtml(withoutPix = false): Markup {
  // Asked once for both sentences. Asked twice around the very moment when gold prices end, the
  // gold line could still promise paint jobs while the gem line already claims them.
  const gemsOnly = goldShopClosed();
  const goldUse = gemsOnly ? tr('loja.cur.goldUseSo') : tr('loja.cur.goldUse');
  const gemsUse = gemsOnly ? tr('loja.cur.gemsOnlySo') : tr('loja.cur.gemsOnly');
  // The space at the end parts this sentence from `gemsUse`, which follows it directly in the
  // markup. With `withoutPix` set the value is `false`, not a text.
  const pix = !withoutPix && `${tr('loja.cur.packsPix')} `;
  // The button needs no handler of its own: its `data-earn-open` is caught by the click listener
  // that bindEarnHelp puts on the document, and `gold` names the tab to open.
  return html`<div class="earn-help">
    <p>${COIN_ICON_HTML} <b>${tr('loja.cur.goldName')}</b> · ${howGoldText()} ${goldUse}</p>
    <p>${GEM_ICON_HTML} <b>${tr('loja.cur.gemsName')}</b> · ${howGemsText()} ${pix}${gemsUse}</p>
    <p class="earn-rule">${tr('loja.cur.rule')}</p>
    <button type="button" class="cv-sec earn-more" data-earn-open="gold">${tr('loja.cur.seeAll')}</button>
  </div>`;
}
