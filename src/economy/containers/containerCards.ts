/** The cards of the containers room: one for each container, and one for each bay that waits for the next. */
import { type HtmlValue, html, type Markup } from '@/base/dom/html';
import { COIN_ICON_HTML, fmtAmount, walletAmount } from '@/economy/currency';
import { rarityLabel } from '@/economy/reveal/rarities';
import { dataText } from '@/shell/text/dataTexts';
import { fmtNumber } from '@/shell/text/formats';
import { tr, trHtml } from '@/shell/text/texts';
import { type ContainersPanel, costOf, leftOf } from './ContainersPanel';
import { cxIconSvg, cxTierColor } from './containerIcons';
import type { ContainerContents, ContainerRecord } from './containerRecords';
import { containerTimeText } from './containerTexts';
import { adButtonHtml } from './videoOpening';

/** Neighbouring crates turn this much apart. */
const TURN_OFFSET_S = 2.3;
/**
 * The faces of a drawn crate. Each name ends a `cxs-` class, and the top is the one that gets no
 * icon.
 */
const FACES = ['front', 'right', 'back', 'left', 'top'];

/** The share of the wait that is over, for the bar. */
export function openedShare(left: number, total: number): number {
  // The cap keeps the bar at full once `left` has gone below zero. With 15 of 60 minutes left the
  // share is 1 - 0.25 = 0.75.
  return Math.min(1, 1 - left / total);
}

/** `bay` counts from 1; null stands for the list of the pass, whose containers take no bay. */
export function card(panel: ContainersPanel, record: ContainerRecord, bay: number | null, isMain = false): Markup {
  const { id, r, name, rarity, state, from } = record;
  const fromPass = from === 'Passe' && html` · ${tr('cx.fromPass')}`;
  // A crate in a bay bears the icon of its tier only under the fixed schedule, and a lock
  // otherwise. The list of the pass has no stage, just a flat icon.
  const art =
    bay === null ? html`<span class="cx-art">${cxIconSvg(r)}</span>` : stageHtml(panel, bay, panel.fixed ? r : 'lock');
  return html`<li class="cx-card" data-cx="${id}" data-r="${r}" data-st="${state}" style="--cx:${cxTierColor(r)}">
    ${art}
    <div class="cx-plate">
      <h3>${dataText(name)}</h3>
      <p class="cx-rar">${rarityLabel(rarity)}${fromPass}</p>
      ${contentsHtml(panel, record)}
      ${STATES[state](panel, record, isMain)}
    </div>
  </li>`;
}

/**
 * A bay without a container keeps the stage and plate of `card`, but has no id, tier or colour of
 * its own. Its note tells when the next container drops.
 */
export function freeCard(panel: ContainersPanel, bay: number): Markup {
  return html`<li class="cx-card" data-st="empty">
    ${stageHtml(panel, bay, 'lock')}
    <div class="cx-plate">
      <h3>${tr('cx.freeBay')}</h3>
      <p class="cx-note">${nextDropText(panel)}</p>
    </div>
  </li>`;
}

/** Where the 3D hall stands a crate. Without the hall, the page draws one of its own. */
function stageHtml({ room3d }: ContainersPanel, bay: number, icon: string): Markup {
  // A function, so that the faces are built only when a crate is really drawn.
  const faces = () => FACES.map((face) => html`<i class="cxs-${face}">${face !== 'top' && cxIconSvg(icon)}</i>`);
  // The offset is negative and grows with the bay: -2.3s for bay 1, -6.9s for bay 3.
  const crate = !room3d && html`<span class="cxs-crate" style="--turn:${-TURN_OFFSET_S * bay}s">${faces()}</span>`;
  return html`<div class="cxs-stage" aria-hidden="true">${crate}</div>`;
}

/**
 * The order of the checks matters. The text for drops by chance needs nothing from the server, and
 * a missing `next` means "done for today" only once `info` is there. The other way round, a page
 * that is still loading would say that today's containers have all dropped.
 */
function nextDropText({ fixed, next, info }: ContainersPanel): string {
  if (!fixed) return tr('cx.dropOld');
  // Before the server's first answer nobody knows.
  if (!info) return '';
  if (!next?.day) return tr('cx.doneToday');
  const { r, run, left } = next.day;
  const tier = info.rarities.find(({ id }) => id === r);
  // A tier that the server's list lacks still gets a full sentence, with the plain word for a
  // container in place of its name.
  const name = tier ? dataText(tier.name) : tr('cx.containerLow');
  // `left` counts the runs still missing and also decides between singular and plural. Run 3 with
  // 2 left ends in "(faltam 2)"; at 0 the shorter text without the bracket is used.
  const drop = tr(left ? 'cx.nextLeft' : 'cx.next', { name, run, n: left });
  return `${drop} ${tr('cx.validRun', { dist: fmtNumber(info.drop.minDistance) })}`;
}

/** What a container of the fixed schedule holds, which is no secret. */
function contentsHtml({ fixed }: ContainersPanel, { contents }: ContainerRecord): Markup | false {
  return fixed && contents !== undefined && html`<p class="cx-has">${tr('cx.has', { v: contentsText(contents) })}</p>`;
}

function contentsText({ gold = 0, alt = 0, options = [] }: ContainerContents): string {
  const goldText = (amount: number) => tr('cx.goldAmt', { v: fmtAmount(amount) });
  // `alt` is the gold in place of an item, and reads as "mais" only after a sure amount. Gold 40,
  // alt 400 and three options give "40 de ouro + mais 400 de ouro ou 1 item à sua escolha (3
  // opções)".
  const choice = gold > 0 ? tr('cx.more', { v: goldText(alt) }) : goldText(alt);
  const items = options.length === 1 ? tr('cx.orItem1') : tr('cx.orItemN', { count: options.length });
  // Without sure gold the first part is false and the filter below removes it, so that no plus
  // sign is left at the front.
  const parts = [gold > 0 && goldText(gold), options.length > 0 ? `${choice} ${items}` : choice];
  return parts.filter(Boolean).join(' + ');
}

/** One action of the whole screen stands out: the first that moves the player on. */
function actionHtml(id: string, action: string, label: string, isMain: boolean, blockedBy?: string | false): Markup {
  // `blockedBy` does two things at once: it disables the button and becomes the title that gives
  // the reason.
  return html`<button type="button" class="${isMain ? 'primary' : 'btn'}" id="cx-act-${id}" data-act="${action}" ${blockedBy && html`disabled title="${blockedBy}"`}>${label}</button>`;
}

/**
 * Draws the lower part of a card according to its state. The Record type demands an entry for each
 * state, so a new one in ContainerState does not compile until it is drawn here.
 */
const STATES: Readonly<
  Record<ContainerRecord['state'], (panel: ContainersPanel, record: ContainerRecord, isMain: boolean) => Markup>
> = {
  ready(panel, record, isMain) {
    return html`<p class="cx-state cx-ok">${tr('cx.readyOpen')}</p>
      ${pickHtml(panel, record)}
      ${actionHtml(record.id, 'open', tr(panel.fixed ? 'cx.openTake' : 'cx.open'), isMain)}`;
  },

  // There is no main action while a container opens: the player can only wait or hurry, so
  // `isMain` is not taken.
  opening(panel, record) {
    const left = leftOf(panel, record);
    return html`<p class="cx-state" data-left>${tr('cx.opensIn', { time: containerTimeText(left) })}</p>
      <div class="bar lamp"><i style="--v:${100 * openedShare(left, record.total)}%"></i></div>
      ${hurryHtml(panel, record)}`;
  },

  idle(panel, record, isMain) {
    // One container opens at a time. While one in the list is opening, the start button of an idle
    // card is disabled and a note says why. The note speaks of gold only where `cxAd` has not
    // hidden the button for gold.
    const blocked = panel.list.some(({ state }) => state === 'opening');
    const hint = blocked && tr(panel.cxAd ? 'cx.ad.oneAtATime' : 'cx.ad.oneAtATimeGold');
    return html`<p class="cx-state">${tr('cx.selfOpen', { time: containerTimeText(record.total) })}</p>
      ${actionHtml(record.id, 'start', tr('cx.start'), isMain, blocked && tr('cx.busy'))}
      ${hurryHtml(panel, record)}
      ${hint && html`<p class="cx-note">${hint}</p>`}`;
  },
};

/** The ways to wait less: gold, or a video in its place. */
function hurryHtml(panel: ContainersPanel, record: ContainerRecord): HtmlValue {
  const { cxAd, game, speedUpAd } = panel;
  return [
    speedBtn(panel, record.id, walletAmount(game.account.user, 'gold'), costOf(panel, record)),
    adButtonHtml(cxAd, record, speedUpAd),
  ];
}

/**
 * Offered only for a price above zero and without `cxAd`. Too little gold does not hide the button
 * but disables it: with 30 gold and a price of 50, the title says that 20 are missing.
 */
function speedBtn({ cxAd }: ContainersPanel, id: string, gold: number, price: number): Markup | false {
  const lack = gold < price && tr('cx.goldLack', { v: fmtAmount(price - gold) });
  return (
    price > 0 &&
    !cxAd &&
    html`<button type="button" class="ghost cx-speed" id="cx-speed-${id}" data-act="speed" ${lack && html`disabled title="${lack}"`}>${COIN_ICON_HTML}<span>${trHtml('cx.speed', { v: html`<b data-cost>${fmtAmount(price)}</b>` })}</span></button>`
  );
}

/** An item of the player's choice, or gold in its place. */
function pickHtml({ fixed, picks }: ContainersPanel, { id, contents }: ContainerRecord): Markup | false {
  // A choice needs the fixed schedule and at least one item. With gold alone there is nothing to
  // pick, and the card shows no list.
  if (!fixed || !contents?.options?.length) return false;
  // The choice is kept under the container's id, so a card that is drawn again selects it again.
  // Until the player has chosen, gold is selected.
  const picked = picks.get(id) ?? 'gold';
  const option = (value: string, label: string) =>
    html`<option value="${value}" ${value === picked && 'selected'}>${label}</option>`;
  return html`<label class="cx-pick"><span>${tr('cx.take')}</span>
    <select class="field" id="cx-pick-${id}" data-pick="${id}">
      ${option('gold', tr('cx.goldAmt', { v: fmtAmount(contents.alt) }))}
      ${contents.options.map((item) => option(item.id, dataText(item.name)))}
    </select>
  </label>`;
}
