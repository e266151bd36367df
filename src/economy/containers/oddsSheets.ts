/** The two sheets that rise over the containers room: the odds, and what the season pass brought. */
import { html, type Markup } from '@/base/dom/html';
import { trunkList } from '@/cars/owned/ownedItems';
import { icon } from '@/shell/look/icon';
import { dataText } from '@/shell/text/dataTexts';
import { fmtNumber } from '@/shell/text/formats';
import { tr } from '@/shell/text/texts';
import type { ContainersPanel } from './ContainersPanel';
import { card } from './containerCards';
import { cxIconSvg, cxTierColor } from './containerIcons';
import type { ContainerRecord, ContainersInfo, ContainerTierInfo } from './containerRecords';

/**
 * Called while a sheet is open; anything other than 'passe' gets the odds or the schedule.
 */
export function sheetHtml(panel: ContainersPanel, passContainers: readonly ContainerRecord[]): Markup {
  const { fixed, sheet } = panel;
  const [title, body] =
    sheet === 'passe'
      ? [tr('cx.passSaved'), passHtml(panel, passContainers)]
      : [tr(fixed ? 'cx.whenWhat' : 'cx.odds'), chancesHtml(panel)];
  // The room's press handler knows the backdrop by cx-over and the close button by
  // data-close-chances, and openSheet moves the focus to that button. Renaming either here would
  // leave the sheet without that way out.
  return html`<div class="cx-over">
    <section class="sheet cx-sheet" role="dialog" aria-modal="true" aria-labelledby="cx-sheet-title">
      <header>
        <h2 id="cx-sheet-title">${title}</h2>
        <button type="button" class="ico-btn" id="cx-sheet-close" data-close-chances aria-label="${tr('cx.close')}">${icon('x')}</button>
      </header>
      <div class="cx-sheet-body">${body}</div>
    </section>
  </div>`;
}

function passHtml(panel: ContainersPanel, containers: readonly ContainerRecord[]): Markup {
  // The cards get null where the bays pass a number, since these containers have no bay.
  return html`<p class="cx-note">${tr('cx.passNote')}</p>
    <ul class="cx-saved">${containers.map((record) => card(panel, record, null))}</ul>`;
}

/** The schedule that is the same for everybody, or the odds of every draw. */
export function chancesHtml(panel: ContainersPanel): Markup {
  // When panel.fixed is set, the sheet shows times and contents without percentages; otherwise the
  // odds are drawn.
  if (!panel.fixed) return chancesHtmlOld(panel);
  const { game, info } = panel;
  // Info is null until the server has sent it. The sheet can be open by then, and the redraw after
  // the answer fills it in.
  if (!info) return html`<p class="cx-note">${tr('cx.loading')}</p>`;
  const items = trunkList(game.account.user) ? tr('cx.itemsTrunk') : tr('cx.itemsAll');
  const tierHtml = (tier: ContainerTierInfo) => {
    const { minutes, hours, when = '' } = tier;
    // A tier of 45 minutes reads "45 min". From 60 minutes on the separate hours field is shown
    // instead, so the two fields have to agree.
    const time = minutes < 60 ? `${minutes} min` : `${fmtNumber(hours)} h`;
    const contents = tier.contents.map(({ label }) => html`<li>${dataText(label)}</li>`);
    // A tier without a when passes the empty text on as it is, without looking it up.
    return tierBlock(tier, tr('cx.when', { when: when && dataText(when), time }), contents);
  };
  return html`<p class="cx-note">${tr('cx.newOdds', { dist: fmtNumber(info.drop.minDistance) })}</p>
    <div class="cx-tiers">${info.rarities.map(tierHtml)}</div>
    <p class="cx-note">${dupeText(info)} ${items}</p>`;
}

function chancesHtmlOld({ info }: ContainersPanel): Markup {
  if (!info) return html`<p class="cx-note">${tr('cx.loadingOdds')}</p>`;
  // Chance, pity and dayMax may be missing from the drop and then count as 0.
  const { minDistance, chance = 0, pity = 0, dayMax = 0, slots } = info.drop;
  // Takes a value that is already a percentage; a missing one is shown as 0%.
  const percent = (value = 0) => html`<b>${fmtNumber(value)}%</b>`;
  // Chance, by contrast, is a fraction. 0.29 times 100 falls just short of 29 in floating point,
  // and rounding makes it 29.
  const rule = { dist: fmtNumber(minDistance), pct: Math.round(100 * chance), pity, max: dayMax, slots };
  const tierHtml = (tier: ContainerTierInfo) => {
    const time = tier.minutes < 60 ? `${tier.minutes} min` : `${tier.hours} h`;
    const contents = tier.contents.map(({ label, pct }) => html`<li>${dataText(label)}${percent(pct)}</li>`);
    return tierBlock(tier, tr('cx.selfOpenDot', { time }), contents, percent(tier.pct));
  };
  return html`<p class="cx-note">${tr('cx.oldOdds', rule)}</p>
    <div class="cx-tiers">${info.rarities.map(tierHtml)}</div>
    <p class="cx-note">${dupeText(info)} ${tr('cx.oldItems')}</p>`;
}

/**
 * An empty dupe text is returned as it is, and a filled one goes through dataText.
 */
const dupeText = ({ dupe }: ContainersInfo): string => dupe && dataText(dupe);

/**
 * Shared by both sheets' tiers. The schedule passes no share, so its heading holds just icon and
 * name, while the odds add the tier's percentage.
 */
function tierBlock({ id, name }: ContainerTierInfo, line: string, contents: Markup[], share?: Markup): Markup {
  return html`<section class="cx-tier" style="--cx:${cxTierColor(id)}">
    <h3>${cxIconSvg(id)}<span>${dataText(name)}</span>${share}</h3>
    <p>${line}</p>
    <ul>${contents}</ul>
  </section>`;
}
