/** The colour of the nitro's flame: the four free ones, and with the server's switch those of the shop and the prizes. */
import { cssColor } from '@/base/cssColor';
import { onClickIn } from '@/base/dom/elements';
import { html, type Markup } from '@/base/dom/html';
import { redraw } from '@/base/dom/redraw';
import { nitroColorFor } from '@/cars/cosmetics/nitroChoice';
import type { Game } from '@/core/Game';
import { gemsHtml } from '@/economy/currency';
import { showToast } from '@/hud/race/Notices';
import { NITRO_COLORS, type NitroColor } from '@/render/exhaust/nitroColors';
import { switchOn } from '@/shell/launch/launchSwitches';
import { icon } from '@/shell/look/icon';
import type { Settings } from '@/shell/settings/settings';
import { dataText } from '@/shell/text/dataTexts';
import { registerTexts, type TextKey, tr } from '@/shell/text/texts';
import { loadPrices, priceOf } from '@/shop/prices';
import { openShop } from '@/shop/shopEntrance';
import { action, type BlockView, block, type Row } from '../rows/rowKinds';
import { disableRow } from '../rows/rowViews';
import './colourTiles.lazy.css';

registerTexts({
  'garh.ncLabel': 'Cor do fogo',
  'garh.ncDesc': 'A cor da chama do nitro. Precisa do Fogo do nitro ligado.',
  'garh.ncDescOn':
    'A cor da chama do nitro. Os outros pilotos veem a sua cor no online. Precisa do Fogo do nitro ligado.',
  'garh.ncFree': 'Grátis',
  'garh.ncShop': 'Da loja',
  'garh.ncChall': 'Só para Challenger',
  'garh.shop': 'Loja',
  'garh.ncAria': '{name}: na Loja',
  'garh.ncAriaPrice': '{name}: na Loja, {n} diamantes',
  'garh.ncBuy': 'Compre esta cor na Loja, na seção Cor do nitro.',
});

/**
 * The colour has nothing to tint while the flames are switched off, so both the heading row and
 * the tiles are disabled by this one test.
 */
const noFlames = ({ settings }: Game): boolean => !settings.nitroFlames;

export const NITRO_COLOR_ROWS: readonly Row[] = [
  action({
    label: 'garh.ncLabel',
    desc: () => (switchOn('corNitro') ? 'garh.ncDescOn' : 'garh.ncDesc'),
    disabled: noFlames,
  }),
  block('nitro-colours', mountColours),
];

function mountColours(root: HTMLElement, game: Game): BlockView {
  // The markup knows nothing of the disabled state, so disabling has to follow the redraw and be
  // repeated with each one.
  const refreshNitro = (): void => {
    redraw(root, coloursMarkup(game));
    disableRow(root, noFlames(game));
  };
  onClickIn(root, 'button', (button) => {
    // The class that tile gives to a colour not owned decides here: such a press leads to an offer
    // and leaves the setting untouched.
    if (button.classList.contains('locked')) offerColour(game, button.dataset.value);
    else game.commands.applySetting('nitroColor', button.dataset.value as Settings['nitroColor']);
  });
  // Prices are asked for only while the switch is on, since without it no colour that has an item
  // is listed.
  return { paint: refreshNitro, show: () => switchOn('corNitro') && void loadPrices(game.account) };
}

/** The shop lies in the menu: in the middle of a race there is only the advice. */
function offerColour(game: Game, id: string | undefined): void {
  // An unknown id, or a colour without an item, finds nothing to open in the shop and ends in the
  // advice too.
  const colour = NITRO_COLORS.find((candidate) => candidate.id === id);
  if (game.state === 'menu' && colour?.item) void openShop(game, colour.item);
  else showToast(game.hud, tr('garh.ncBuy'));
}

/** A prize is listed only for who has it, and a theme's colour also while its line is on sale. */
function isListed({ item, p2, excl }: NitroColor, owned: readonly string[]): boolean {
  // A colour without an item is free and is listed whatever the switches say.
  if (!item) return true;
  // With the first switch off, even an owned item is left out. With it on, an owned one is listed
  // in any case; one not owned must not be exclusive, and if marked p2 it needs the second switch
  // as well.
  return switchOn('corNitro') && (owned.includes(item) || (!excl && (!p2 || switchOn('perso2Temas'))));
}

/**
 * The exclusive mark is asked first, so a prize that also has an item gets the prize heading and
 * not the shop's.
 */
const headingOf = ({ item, excl }: NitroColor): TextKey =>
  excl ? 'garh.ncChall' : item ? 'garh.ncShop' : 'garh.ncFree';

function coloursMarkup({ account: { owned }, settings }: Game): Markup {
  // The active tile is the one that nitroColorFor answers for the setting and the owned items,
  // which is why the raw setting is not compared with the ids.
  const active = nitroColorFor(settings.nitroColor, owned);
  const listed = NITRO_COLORS.filter((color) => isListed(color, owned));
  const tiles = listed.map((color, i) => {
    // A heading opens where it differs from that of the tile before, so the groups rely on the
    // order of the table. For free, free, shop the headings stand at the first and third tile.
    // Comparing within the filtered list keeps hidden colours from swallowing a heading.
    const opensGroup = switchOn('corNitro') && (i === 0 || headingOf(listed[i - 1]) !== headingOf(color));
    return html`${opensGroup && html`<h4>${tr(headingOf(color))}</h4>`}${tile(color, color.id === active, owned)}`;
  });
  return html`<div class="colour-tiles" data-setting="nitroColor" role="group" aria-label="${tr('garh.ncLabel')}"
    >${tiles}</div>`;
}

function tile(color: NitroColor, active: boolean, owned: readonly string[]): Markup {
  const { id, item, hex, excl } = color;
  const name = dataText(color.name);
  const locked = item !== undefined && !owned.includes(item);
  // Stays undefined for an owned colour and while no price is known. A locked tile then shows the
  // word for the shop instead of a number.
  const n = locked ? priceOf(item)?.gems : undefined;
  // The spoken label replaces the tile's content for a screen reader, so it has to carry the name,
  // the lock's meaning and the price by itself.
  const spoken = locked ? (n ? tr('garh.ncAriaPrice', { name, n }) : tr('garh.ncAria', { name })) : name;
  return html`<button type="button" id="nitro-${id}" data-value="${id}" style="--c:${cssColor(hex)}"
    class="${active && 'active'} ${locked && 'locked'} ${id === 'rgb' && 'nc-rgb'} ${excl && 'nc-chall'}"
    aria-pressed="${String(active)}" aria-label="${spoken}">
    <i></i><b>${name}</b><small>${locked && [icon('lock'), n ? gemsHtml(n) : tr('garh.shop')]}</small></button>`;
}
