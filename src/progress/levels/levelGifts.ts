/** How the gifts of a level are shown: in the trail, and when the level has been reached. */
import { badgeChipsHtml } from '@/account/tags/playerName';
import { cssColor } from '@/base/cssColor';
import { type HtmlValue, html, type Markup } from '@/base/dom/html';
import { numberIn } from '@/base/fields';
import { COIN_ICON_HTML, fmtAmount, GEM_ICON_HTML } from '@/economy/currency';
import { icon } from '@/shell/look/icon';
import { dataText } from '@/shell/text/dataTexts';
import { tr } from '@/shell/text/texts';
import type { LevelGift, LevelRarity, LevelRow } from './levelRecords';
import { boostLength } from './levelTexts';
import './levelGifts.lazy.css';

/** From the most common to the rarest. */
export const RARITIES: readonly LevelRarity[] = ['c', 'r', 'e', 'l', 'm'];
const HIGHEST_COLOUR = 0xffffff;

export function giftsHtml(gifts: readonly LevelGift[] = []): Markup {
  return html`<ul class="nvl-gifts">${gifts.map((gift, index) => {
    const label = giftLabel(gift);
    return label && html`<li style="--i:${index}">${label}</li>`;
  })}</ul>`;
}

/** Most levels are common, which needs no word. */
export function rarityHtml({ r }: LevelRow): HtmlValue {
  return r && r !== 'c' && html`<small class="nvl-rar">${tr(`nivel.rar.${r}`)}</small>`;
}

/** Nothing for a kind that this version does not know. */
function giftLabel(gift: LevelGift): HtmlValue {
  switch (gift.k) {
    case 'gold':
      return [COIN_ICON_HTML, tr('nivel.gold', { n: fmtAmount(gift.n) })];
    case 'gems':
      return [GEM_ICON_HTML, tr('nivel.gems', { n: fmtAmount(gift.n) })];
    case 'x2':
      return [icon('bolt'), html`<span><b>2x</b> XP · ${boostLength(gift.min, Math.floor)}</span>`];
    case 'paint':
    case 'neon':
      return [swatch(gift), tr(`nivel.${gift.k}`, { name: dataText(gift.name) })];
    case 'av':
      return [swatch(gift), dataText(gift.name), html`<small>${tr('nivel.avatar')}</small>`];
    case 'tag':
      return badgeChipsHtml([gift.id]);
    case 'car':
      return [icon('car'), dataText(gift.name), gift.soon && html`<small>${tr('nivel.soon')}</small>`];
    default:
      return null;
  }
}

function swatch({ k, hex }: { k: string; hex: number }): Markup {
  const colour = cssColor(Math.floor(numberIn(hex, 0, HIGHEST_COLOUR, 0)));
  return html`<i class="nvl-sw is-${k}" style="--c:${colour}" aria-hidden="true"></i>`;
}
