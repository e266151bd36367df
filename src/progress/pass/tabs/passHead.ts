/** The head of the pass: the season, how far the player has come in it, Premium, and the two tabs. */
import { html, type Markup } from '@/base/dom/html';
import { DAY_MS } from '@/base/durations';
import { COIN_ICON_HTML, fmtAmount, fmtBRL, gemsHtml, walletAmount } from '@/economy/currency';
import { isStoreBuild } from '@/shell/appShell';
import { eventNow } from '@/shell/launch/currentEvent';
import { dataText } from '@/shell/text/dataTexts';
import { fmtNumber } from '@/shell/text/formats';
import { tr, trHtml } from '@/shell/text/texts';
import type { ShopEntry } from '@/shop/catalogue/shopEntry';
import { passGoldClaims } from '../passClaims';
import type { PassState } from '../passRecords';

/**
 * The same words serve as `data-tab` in `tabsHtml`, so renaming one changes the markup too.
 */
export type PassTab = 'pass' | 'missions';

/**
 * Takes the number and, if there is one, the subtitle after the dot out of the stored name, so
 * that both can be put into the player's language.
 */
const SEASON_NAME = /^Temporada (\d+)(?: · (.+))?$/;
const FIRST_PREMIUM = 'pass:s1';

/**
 * The fallback applies only when `item` is undefined.
 */
export const premiumItem = ({ item = FIRST_PREMIUM }: PassState) => item;

/** Of the level that the player is on. */
export function xpInLevel({ xp, tier, xpPerTier }: PassState): number {
  // With 1000 XP a level, 4300 XP at tier 4 leaves 300. A tier can be ahead of the XP, as with
  // bought levels: 2500 XP at tier 4 would give -1500 and is held at 0.
  return Math.max(0, xp - tier * xpPerTier);
}

export function seasonTitle(name: string): string {
  // A name of another form matches nothing; the empty list then leaves `n` undefined, and the name
  // is returned as it came.
  const [, n, sub] = name.match(SEASON_NAME) ?? [];
  if (!n) return name;
  const season = tr('passe.seasonN', { n });
  return sub ? `${season} · ${dataText(sub)}` : season;
}

/** In real money too, where there is such a price and the app may name it. */
export function passPriceHtml(entry: ShopEntry): Markup {
  const gems = gemsHtml(walletAmount(entry, 'gems'));
  // In a store build, or for an entry without a price in money, the gems stand alone.
  if (isStoreBuild() || !entry.price) return gems;
  return trHtml('passe.priceOr', { brl: fmtBRL(entry.price), gems });
}

export function loginHtml(): Markup {
  return html`<button type="button" class="modes-login" data-act="login">
    <span><b>${tr('passe.loginTitle')}</b><small>${tr('passe.loginSub')}</small></span><b>${tr('passe.login')}</b>
  </button>`;
}

function metaText(pass: PassState): string {
  const { ends, active, tier, tiers, xpPerTier } = pass;
  // Rounded up, so a season with 1.2 days to go says 2 and its last hours still say 1. Once the
  // end has passed the count stays at 0.
  const days = Math.max(0, Math.ceil((Date.parse(ends) - eventNow()) / DAY_MS));
  const time = active ? tr('passe.ends', { n: days }) : tr('passe.seasonOver');
  const progress = `${fmtNumber(xpInLevel(pass))}/${fmtNumber(xpPerTier)} XP`;
  // On the last level the XP figures give way to the note that it has been reached.
  return `${time} · ${tier >= tiers ? tr('passe.maxLevel') : progress}`;
}

/** Beside the missions, the day's reward is the main action. */
function premiumHtml(pass: PassState, catalog: readonly ShopEntry[], isSignedIn: boolean, tab: PassTab): Markup {
  const { premium } = passGoldClaims(pass).per;
  const perLevel =
    premium > 0 && html`<small>${COIN_ICON_HTML}${tr('passe.goldPerLevel', { gold: fmtAmount(premium) })}</small>`;
  // A player who owns Premium gets a note instead of the button, so nothing is left to buy here.
  if (pass.premium) {
    return html`<p class="pass-premium is-on"><b>${tr('passe.premiumOn')} <span class="staff-badge">${tr('passe.badge')}</span></b>${perLevel}</p>`;
  }
  const entry = catalog.find(({ id }) => id === premiumItem(pass));
  // Without a matching entry in the catalogue there is no figure to show, so a general text names
  // the ways to pay; the store build names gems only.
  const price = entry ? passPriceHtml(entry) : tr(isStoreBuild() ? 'passe.withGems' : 'passe.pixOrGems');
  // The button leads on the levels tab and steps back on the missions tab. Signed out it stays
  // visible but disabled.
  return html`<button type="button" class="${tab === 'pass' ? 'primary' : 'btn'} pass-premium" data-act="buy" ${!isSignedIn && html`disabled`}>
    <span><b>${tr('passe.unlockPremium')}</b>${perLevel}</span><span class="pass-price">${price}</span></button>`;
}

export function seasonHtml(pass: PassState, catalog: readonly ShopEntry[], isSignedIn: boolean, tab: PassTab): Markup {
  const { tier, tiers, xpPerTier, name } = pass;
  // Tier 0 is shown as level 1, in line with the column that `levelsTab` marks as the current one.
  const level = Math.max(1, tier);
  // The last level shows a full bar whatever the XP; before it, XP beyond one level is held at
  // 100%.
  const share = tier >= tiers ? 100 : Math.min(100, (xpInLevel(pass) / xpPerTier) * 100);
  return html`<header class="pass-season">
    <p class="plate" aria-label="${tr('passe.levelAria', { tier: level, tiers })}"><small>${tr('passe.level')}</small><b>${level}</b></p>
    <div class="pass-title"><h2>${seasonTitle(name)}</h2><p>${metaText(pass)}</p>
      <div class="bar" role="progressbar" aria-valuemax="${xpPerTier}" aria-valuenow="${xpInLevel(pass)}" aria-label="XP"><i style="--v:${share.toFixed(1)}%"></i></div></div>
    ${premiumHtml(pass, catalog, isSignedIn, tab)}
  </header>`;
}

export function tabsHtml(chosen: PassTab, hasReward: boolean): Markup {
  // `hasDot` is off unless passed, so only the missions tab can show the dot. `aria-selected`
  // needs the words "true" or "false", hence the `String`.
  const tab = (id: PassTab, label: string, hasDot = false) =>
    html`<button type="button" role="tab" data-tab="${id}" aria-selected="${String(id === chosen)}">${label}${
      hasDot && html`<i class="pass-dot" role="img" aria-label="${tr('passe.hasReward')}"></i>`
    }</button>`;
  return html`<div class="tabs pass-tabs" role="tablist">${tab('pass', tr('passe.tabLevels'))}${tab('missions', tr('passe.tabMissions'), hasReward)}</div>`;
}
