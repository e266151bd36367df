/** The group in which the interface's colour is picked. A locked colour is worn on trial, and can be bought there. */
import { buyUiColour, chooseUiColour, uiColourName } from '@/account/uiColours/uiColourChoice';
import { endUiColourPreview, previewUiColour } from '@/account/uiColours/uiColours';
import {
  ownsPaidUiColour,
  UI_COLOUR_PACK,
  UI_COLOURS,
  type UiColour,
  uiColourOwned,
} from '@/account/uiColours/uiColourTable';
import { onClickIn } from '@/base/dom/elements';
import { html, type Markup } from '@/base/dom/html';
import { redraw } from '@/base/dom/redraw';
import type { Game } from '@/core/Game';
import { gemsHtml } from '@/economy/currency';
import { switchOn } from '@/shell/launch/launchSwitches';
import { icon } from '@/shell/look/icon';
import { registerTexts, tr, trHtml } from '@/shell/text/texts';
import { loadPrices, priceOf } from '@/shop/prices';
import { action, type BlockView, block, type Group } from '../rows/rowKinds';
import './colourTiles.lazy.css';

registerTexts({
  'uic.title': 'Interface',
  'uic.label': 'Cor da interface',
  'uic.desc':
    'Muda a cor de destaque do menu, dos botões, das abas e do HUD da corrida. Só você vê, e vale em todos os aparelhos da sua conta.',
  'uic.free': 'Grátis',
  'uic.owned': 'Sua',
  'uic.inUse': 'Em uso',
  'uic.preview': 'Prévia da cor <b>{nome}</b>. Gostou? Fica sua por {preco}.',
  'uic.buy': 'Comprar',
  'uic.buying': 'Comprando…',
  'uic.back': 'Voltar',
  'uic.packTitle': 'Todas as cores',
  'uic.packBuy': 'Levar todas',
  'uic.ariaLocked': '{nome}: {n} diamantes. Toque para ver a prévia',
  'uic.ariaOwned': '{nome}: usar esta cor',
});
// The number of paid colours is counted from the table when the text is registered, so it follows
// the table. The price is left open until packOffer fills it in.
registerTexts(
  { 'uic.pack': 'As {paid} cores de uma vez por {preco}.' },
  { paid: UI_COLOURS.filter(({ item }) => item).length },
);

/** Once a colour is bought, the pack's button moves up under the finger. A second tap this soon was not meant for it. */
const DOUBLE_PRESS_MS = 1000;

export const UI_COLOUR_GROUP: Group = {
  id: 'uic-group',
  title: 'uic.title',
  // Whoever owns a paid colour keeps the group even with the switch off, and can still change
  // between the colours owned.
  shown: ({ account }) => switchOn('perso2') || ownsPaidUiColour(account.owned),
  rows: [action({ label: 'uic.label', desc: 'uic.desc' }), block('uic-picker', mountPicker)],
};

/** The shop's price, or the table's until the shop has answered. */
function uiColourPrice({ item = '', gems = 0 }: Pick<UiColour, 'item' | 'gems'>): number {
  // A shop price of 0 also falls back to the table's, because || passes over zero where ?? would
  // not.
  return priceOf(item)?.gems || gems;
}

/**
 * Turns the id of the colour on trial into its table entry, or undefined when there is no trial or
 * the id is not in the table.
 */
function previewed({ settingsUi }: Game): UiColour | undefined {
  return UI_COLOURS.find(({ id }) => id === settingsUi.colour.preview);
}

function mountPicker(root: HTMLElement, game: Game): BlockView {
  const { colour } = game.settingsUi;
  const paint = (): void => {
    // With the switch off, a colour not owned has no tile, so a trial of it is ended. This comes
    // before the markup is built, which reads the preview.
    if (colour.preview && !switchOn('perso2')) endUiColourPreview(colour);
    redraw(root, pickerMarkup(game));
  };
  // Minus infinity makes the time since the last purchase infinite, so a first press on the pack
  // is never taken for a second tap.
  let boughtAt = -Infinity;
  onClickIn(root, 'button', (button) => {
    // The time counts from the press on the buy button, not from the end of the purchase. After a
    // press at 5000 ms, one on the pack at 5600 is dropped without effect, and one at 6100 goes
    // through.
    if (button.id === 'uic-pack' && performance.now() - boughtAt < DOUBLE_PRESS_MS) return;
    if (button.id === 'uic-buy') boughtAt = performance.now();
    press(game, button);
    // A purchase or choice started by press is not awaited, so this paint shows only what has
    // changed by now, such as a new trial.
    paint();
    // The offer comes into being with the paint above, so it can be scrolled to only afterwards.
    // Without a trial there is none, and nothing scrolls.
    root.querySelector('#uic-offer')?.scrollIntoView({ block: 'nearest' });
  });
  return { paint, show: () => void loadPrices(game.account) };
}

function press(game: Game, button: HTMLElement): void {
  const { colour } = game.settingsUi;
  // Only the colour tiles carry a value. The buttons for the pack, buying and going back have none
  // and are told apart by their ids below.
  const id = button.dataset.value;
  const tried = previewed(game);
  // An owned colour is put to use at once, while the next branch merely tries on one that is not
  // owned. The pack is bought with null in place of a colour id.
  if (id && uiColourOwned(id, game.account.owned)) void chooseUiColour(game, id);
  else if (id) previewUiColour(colour, id);
  else if (button.id === 'uic-pack') void buyUiColour(game, UI_COLOUR_PACK.item, null);
  else if (button.id === 'uic-buy' && tried?.item) void buyUiColour(game, tried.item, tried.id);
  else endUiColourPreview(colour);
}

function pickerMarkup(game: Game): Markup {
  // With the switch off the tiles shrink to the colours already owned, so nothing locked is on
  // show.
  const offered = UI_COLOURS.filter(({ id }) => switchOn('perso2') || uiColourOwned(id, game.account.owned));
  return html`<div class="colour-tiles" role="group" aria-label="${tr('uic.label')}">
    ${offered.map((entry) => colourButton(game, entry))}</div>${previewOffer(game)}${packOffer(game)}`;
}

function colourButton({ account, settingsUi }: Game, entry: UiColour): Markup {
  const { id, item, accent, light } = entry;
  const { current, preview } = settingsUi.colour;
  const owned = uiColourOwned(id, account.owned);
  const [nome, n] = [uiColourName(id), uiColourPrice(entry)];
  // Shown only on owned tiles. Being in use counts before being bought, and a colour without an
  // item reads as free.
  const word = id === current ? 'uic.inUse' : item ? 'uic.owned' : 'uic.free';
  // The pressed state follows the trial while there is one, but the active class stays with the
  // colour in use. If blue is in use and red is tried, red is announced as pressed and blue keeps
  // its active look.
  return html`<button type="button" id="uic-${id}" data-value="${id}" style="--c:${accent};--c-light:${light}"
    class="${id === current && 'active'} ${id === preview && 'preview'} ${!owned && 'locked'}"
    aria-pressed="${String(id === (preview ?? current))}"
    aria-label="${owned ? tr('uic.ariaOwned', { nome }) : tr('uic.ariaLocked', { nome, n })}">
    <i></i><b>${nome}</b><small>${owned ? tr(word) : [icon('lock'), gemsHtml(n)]}</small></button>`;
}

function previewOffer(game: Game): Markup | undefined {
  const tried = previewed(game);
  // While a purchase is running, the button is disabled and its text says so, which keeps it from
  // being started twice.
  const buying = game.settingsUi.colour.purchase.busy;
  if (!tried) return undefined;
  const offer = trHtml('uic.preview', { nome: uiColourName(tried.id), preco: gemsHtml(uiColourPrice(tried)) });
  return html`<div class="setting" id="uic-offer"><span class="setting-label">${offer}</span>
    <div class="acts">
      <button type="button" class="ghost" id="uic-stop">${tr('uic.back')}</button>
      <button type="button" class="primary" id="uic-buy" ${buying && 'disabled'}
        >${tr(buying ? 'uic.buying' : 'uic.buy')}</button>
    </div></div>`;
}

/** Only while the pack is the cheaper way to what is still locked. */
function packOffer({ account, settingsUi }: Game): Markup | undefined {
  const locked = UI_COLOURS.filter(({ id }) => !uiColourOwned(id, account.owned));
  const price = uiColourPrice(UI_COLOUR_PACK);
  // What the locked colours would cost one by one, with owned ones left out, so the sum shrinks
  // with each purchase.
  const singly = locked.reduce((sum, entry) => sum + uiColourPrice(entry), 0);
  // With three colours locked at 100 each, a pack at 250 is offered. Once one is bought the rest
  // cost 200, and the offer goes. An equal price hides it too, as does having fewer than two
  // colours left.
  if (!switchOn('perso2') || locked.length < 2 || price >= singly) return undefined;
  return html`<div class="setting">
    <span class="setting-label">${tr('uic.packTitle')}<small>${trHtml('uic.pack', { preco: gemsHtml(price) })}</small></span>
    <div class="acts"><button type="button" class="btn" id="uic-pack" ${settingsUi.colour.purchase.busy && 'disabled'}
      >${tr('uic.packBuy')}</button></div></div>`;
}
