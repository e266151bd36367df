/** Draws the panel, lets its countdowns run, and asks the server for the list. */
import { containersState } from '@/account/api/money/economy';
import { html, type Markup, setText } from '@/base/dom/html';
import { redraw } from '@/base/dom/redraw';
import { refreshAdsConfig } from '@/economy/ads/rewardedAds';
import { fmtAmount } from '@/economy/currency';
import { icon } from '@/shell/look/icon';
import { dataText } from '@/shell/text/dataTexts';
import { tr } from '@/shell/text/texts';
import { type BayDescriptor, type ContainersPanel, costOf, followPlayer, leftOf, stillPlays } from './ContainersPanel';
import { card, freeCard, openedShare } from './containerCards';
import { cxIconSvg } from './containerIcons';
import type { ContainerRecord, ContainerTier } from './containerRecords';
import { containerTimeText } from './containerTexts';
import { sheetHtml } from './oddsSheets';

/**
 * How many bays are drawn until the server's info says how many slots there are.
 */
const DEFAULT_BAYS = 4;

/** The parts are drawn apart, so that a card that changes does not scroll an open sheet back to its top. */
export const PANEL_PARTS = html`<div class="cx-top"></div>
  <ul class="cx-bays"></ul>
  <div class="cx-foot"></div>
  <div class="cx-sheets"></div>`;

/** @param msg stays over the list, such as why an act was refused */
export async function refreshContainers(panel: ContainersPanel, msg = ''): Promise<void> {
  // Comes before the check for a session, so a guest's panel is brought up to date as well.
  if (followPlayer(panel)) renderContainers(panel);
  if (!panel.game.account.hasSession) return;
  const reply = await containersState(panel.game.account);
  // The answer may come after the panel was left, when el is null, or when stillPlays no longer
  // holds. It is then dropped whole.
  if (!panel.el || !stillPlays(panel)) return;
  // After a failure the list and its stamp stay as they were, so the countdowns go on. The
  // caller's message wins over the server's error, and that over the general text.
  if (!reply.ok) panel.msg = msg || reply.error || tr('cx.errNet');
  else if (reply.on) {
    const { containers = [], info, next, speedUpAd, cxAd } = reply;
    panel.list = containers;
    panel.stamp = Date.now();
    panel.msg = msg;
    // Info is kept when the answer has none, whereas next and cxAd fall back to null.
    panel.info = info ?? panel.info;
    panel.next = next ?? null;
    panel.speedUpAd = speedUpAd === true;
    panel.cxAd = cxAd ?? null;
    // This redraw may come after the player has left; renderContainers returns at once when el is
    // null.
    if (cxAd && !cxAd.ios && !cxAd.skip) void refreshAdsConfig().then(() => renderContainers(panel));
  }
  renderContainers(panel);
}

/** Takes the list of an answer, if it has one. */
export function applyReply(panel: ContainersPanel, { containers }: { containers?: ContainerRecord[] }): void {
  // An answer without a list leaves list and stamp untouched, and what the caller changed on the
  // panel is still drawn.
  if (containers) {
    panel.list = containers;
    panel.stamp = Date.now();
  }
  renderContainers(panel);
}

/**
 * Draws the four parts from the panel's state, so callers change the state first and then call
 * this. Containers of the pass are kept out of the bays: they are counted on the foot's button and
 * listed in their sheet.
 */
export function renderContainers(panel: ContainersPanel): void {
  const { el, list, sheet } = panel;
  if (!el) return;
  const raceContainers = list.filter(({ from }) => from !== 'Passe');
  const passContainers = list.filter(({ from }) => from === 'Passe');
  const draw = (part: string, content: Markup) => {
    const root = el.querySelector<HTMLElement>(part);
    if (root) redraw(root, content);
  };
  draw('.cx-top', topHtml(panel));
  draw('.cx-bays', baysHtml(panel, raceContainers));
  draw('.cx-foot', footHtml(panel, passContainers.length));
  draw('.cx-sheets', html`${sheet && sheetHtml(panel, passContainers)}`);
  el.querySelector('.cx-bays')?.setAttribute('aria-label', baysLabel(list));
  // While a sheet is open, what lies behind it takes no clicks or focus. The sheets' own part is
  // not in the selector and stays usable. With sheet null the same loop sets the parts free again.
  const behindSheet = el.parentElement?.querySelectorAll<HTMLElement>(':scope > header, .cx-top, .cx-bays, .cx-foot');
  for (const part of behindSheet ?? []) part.inert = sheet !== null;
  // Has to follow the drawing, because it reads the cards from the page.
  syncBays(panel);
}

function topHtml({ info, msg }: ContainersPanel): Markup {
  const rule = info?.free ? dataText(info.free) : tr('cx.rule');
  return html`<p class="cx-rule">${cxIconSvg('lock')}<span>${rule}</span></p>
    ${msg && html`<p class="cx-msg" data-spoken>${msg}</p>`}`;
}

function baysHtml(panel: ContainersPanel, records: readonly ContainerRecord[]): Markup {
  // With 4 slots and 3 containers one free card is drawn, as number 4. More containers than slots
  // give 0 free cards, not a negative count.
  const freeBays = Math.max(0, (panel.info?.drop.slots ?? DEFAULT_BAYS) - records.length);
  const waiting = records.some(({ state }) => state === 'opening');
  // One card at most stands out: the first that is ready; failing that, none while another is
  // opening; otherwise the first in the list.
  const main = records.find(({ state }) => state === 'ready') ?? (waiting ? null : records[0]);
  const cards = records.map((record, i) => card(panel, record, i + 1, record === main));
  return html`${cards}${Array.from({ length: freeBays }, (_, i) => freeCard(panel, records.length + i + 1))}`;
}

/** The containers of the pass are counted too, though they take no bay. */
function baysLabel(list: readonly ContainerRecord[]): string {
  const count = list.filter(({ state }) => state === 'ready').length;
  if (count === 0) return tr('cx.baysAria');
  return count === 1 ? tr('cx.baysAria1') : tr('cx.baysAriaN', { count });
}

/** Nobody tells a guest when containers drop, or what they hold. */
function footHtml({ fixed, game, sheet }: ContainersPanel, passCount: number): Markup {
  // A guest gets the sign-in button alone, so there is no chances button in the foot.
  if (!game.account.hasSession) {
    return html`<button type="button" class="primary" id="cx-sign-in">${tr('cx.signIn')}</button>`;
  }
  const pass = html`<button type="button" class="btn" id="cx-passe" data-act="passe" aria-haspopup="dialog">${cxIconSvg('caixote')}<span>${tr('cx.passL')}${tr('cx.pass')} <b>${passCount}</b></span></button>`;
  return html`${passCount > 0 && pass}
    <button type="button" class="btn" id="cx-chances" data-act="chances" aria-haspopup="dialog" aria-expanded="${String(sheet === 'chances')}">${icon(fixed ? 'clock' : 'dice')}<span>${tr(fixed ? 'cx.whenWhat' : 'cx.seeOdds')}</span></button>`;
}

/** Tells the hall which bay stands where. */
export function syncBays({ el, room3d }: ContainersPanel): void {
  if (!el || !room3d) return;
  // Direct children of the bays only, so cards in the pass sheet are not reported to the hall. A
  // card without a container is keyed by its place, counted from 0: the fourth card becomes
  // vazia:3.
  const cards = [...el.querySelectorAll<HTMLElement>('.cx-bays > .cx-card')];
  room3d.setBays(
    cards.map((bay, i) => ({
      key: bay.dataset.cx ?? `vazia:${i}`,
      r: (bay.dataset.r as ContainerTier | undefined) ?? null,
      state: (bay.dataset.st as BayDescriptor['state'] | undefined) ?? 'empty',
      el: bay.querySelector<HTMLElement>('.cxs-stage') ?? bay,
    })),
  );
}

/** Every second. Only what the clock changes is written, until a container becomes ready. */
export function tickContainers(panel: ContainersPanel): void {
  const { el, list, stage } = panel;
  // The timer may fire once the body is out of the page; there is nothing to write to then.
  if (!el?.isConnected) return;
  const opening = list.filter(({ state }) => state === 'opening');
  let becameReady = false;
  for (const record of opening) {
    const left = leftOf(panel, record);
    if (left <= 0) {
      // Written into the list's own record, so the next tick no longer counts it as opening and
      // the redraw happens once.
      record.state = 'ready';
      becameReady = true;
    } else writeCountdown(panel, record, left);
  }
  // An open stage is not disturbed by a redraw. The record is already ready in the list, so the
  // next renderContainers shows it.
  if (becameReady && !stage) renderContainers(panel);
}

function writeCountdown(panel: ContainersPanel, record: ContainerRecord, left: number): void {
  // Looks through the whole panel, so a container that is opening in the pass sheet counts down as
  // well as one in a bay. Parts that a card lacks are passed over.
  for (const shown of panel.el?.querySelectorAll<HTMLElement>('[data-st="opening"]') ?? []) {
    if (shown.dataset.cx !== record.id) continue;
    const [time, cost] = [shown.querySelector('[data-left]'), shown.querySelector('[data-cost]')];
    if (time) setText(time, tr('cx.opensIn', { time: containerTimeText(left) }));
    if (cost) setText(cost, fmtAmount(costOf(panel, record)));
    // The share is a fraction and the bar wants a percentage: 0.25 becomes 25%.
    shown.querySelector<HTMLElement>('.bar > i')?.style.setProperty('--v', `${100 * openedShare(left, record.total)}%`);
  }
}
