/**
 * The stage that covers the containers room while one is opened, and the card with what was in it. The hall behind
 * opens the container in 3D; without it, a box in the page does.
 */
import { type HtmlValue, html, type Markup } from '@/base/dom/html';
import { mountMarkup } from '@/base/dom/mountMarkup';
import { COIN_ICON_HTML, fmtAmount } from '@/economy/currency';
import { rarityLabel, rarityLine } from '@/economy/reveal/rarities';
import { revealQuick } from '@/economy/reveal/revealKit';
import { revealAudioOf } from '@/economy/reveal/revealVoices';
import { cardHtml, cardSide, followSide, itemHtml, showCard, skipHtml } from '@/scenery/stages/prize/revealOverlay';
import { a11yState } from '@/shell/a11y/a11yState';
import { dataText } from '@/shell/text/dataTexts';
import { tr, trHtml } from '@/shell/text/texts';
import type { ContainersPanel, RoomPrize } from './ContainersPanel';
import { cxIconSvg, cxItemIcon, cxTierColor } from './containerIcons';
import { type ContainerOpenResult, type ContainerPrizeItem, isGold } from './containerRecords';
import { cxOpenChime } from './containerSounds';
import { refreshContainers } from './containersView';
import './openingStage.lazy.css';

/**
 * The order matters: the index becomes the class `t0` to `t3` and is handed to the chime.
 * 'container' gives 2, and a name that is not listed gives -1, which is raised to 0.
 */
const TIERS = ['mochila', 'caixote', 'container', 'cheio'] as const;
const CALM_S = 0.01;
const TIMES_MS = { card: 380, leave: 220 } as const;
/**
 * Stands in for a prize without a category, both on the card and in the hall, so that the two show
 * the same one.
 */
const OLD_CATEGORY = 'paint';

export function playOpen(panel: ContainersPanel, result: ContainerOpenResult, id: string): void {
  // One stage at a time: the earlier one goes without its fade and without a request for the list,
  // before anything of the new one is set up.
  closeStage(panel, { atOnce: true, refresh: false });
  const { reduceMotion: calm } = a11yState;
  const tier = Math.max(0, TIERS.indexOf(result.r));
  // This one length drives the style's `--open`, the hall's reveal and the timer of the card,
  // which keeps them in step. With reduced motion the chime is not called at all.
  const lengthS = calm ? CALM_S : cxOpenChime(revealAudioOf(panel.game.audio), tier);
  const { room3d } = panel;
  const classes = `t${tier} ${calm ? 'calm' : ''} ${room3d ? 'gl' : ''}`;
  const name = dataText(result.name);
  const parent = panel.el?.closest('.cx-room') ?? document.body;
  const stage = mountMarkup(
    html`<div class="st3-stage cx-opening ${classes}" role="dialog" aria-modal="true" aria-label="${tr('cx.opening', { name })}"
      style="--st3:${cxTierColor(result.r)};--open:${lengthS}s">${!room3d && boxHtml(result.r)}${skipHtml()}${prizeCard(panel, result, name)}</div>`,
    parent,
  );
  // A single listener serves the whole stage. A tap anywhere but on the continue button shows the
  // prize, and once it is shown further taps do nothing, since `showPrize` returns early.
  stage.addEventListener('click', ({ target }) => {
    if ((target as Element).closest('.st3-go')) closeStage(panel);
    else showPrize(panel, stage, result);
  });
  followSide(stage);
  // Needs the stage to be mounted already, because the room is found as its parent.
  coverRoom(stage, true);
  panel.stage = stage;
  room3d?.reveal(id, result.r, floating(result), lengthS, cardSide);
  // The class comes a frame after mounting, so that styles depending on it can move from a first
  // state instead of starting in the last one.
  requestAnimationFrame(() => stage.classList.add('go'));
  // A chime of 1.9 s gives 1900 + 380 = 2280 ms; reduced motion gives 10 + 0 = 10 ms.
  const cardMs = Math.round(1000 * lengthS) + (calm ? 0 : TIMES_MS.card);
  // The comparison keeps a timer from acting for a stage that has been closed or replaced in the
  // meantime.
  panel.stageTimer = setTimeout(() => panel.stage === stage && showPrize(panel, stage, result, true), cardMs);
  stage.querySelector<HTMLElement>('.st3-skip')?.focus({ preventScroll: true });
}

/** `automatic` when the opening has run to its end; a tap cuts it short. */
function showPrize(panel: ContainersPanel, stage: HTMLElement, result: ContainerOpenResult, automatic = false): void {
  // Both the timer and a tap lead here, and the prize may be shown only once.
  if (stage.classList.contains('shown')) return;
  clearTimeout(panel.stageTimer);
  if (!automatic) {
    panel.room3d?.skip();
    stage.classList.add('skip');
  }
  showCard(stage);
  const content = stage.querySelector<HTMLElement>('.st3-card');
  // Only an opening that ran to its end gets this reveal; after a tap the card simply stands
  // there.
  if (automatic && content) void revealQuick(content, result.rarity, null);
}

/**
 * @param atOnce without the moment in which it fades
 * @param refresh asks the server for the list anew
 */
export function closeStage(panel: ContainersPanel, { atOnce = false, refresh = true } = {}): void {
  const { stage, room3d } = panel;
  if (!stage) return;
  // Cleared first, so that a second call finds no stage and returns.
  panel.stage = null;
  clearTimeout(panel.stageTimer);
  // Has to come before the stage is removed: a detached element has no parent, and the room would
  // stay inert. It also has to precede the focus below, as nothing inert can take it.
  coverRoom(stage, false);
  room3d?.endReveal(atOnce);
  if (atOnce) stage.remove();
  else {
    stage.classList.add('bye');
    // The timer holds on to this very element, so a stage opened during the fade is left alone.
    setTimeout(() => stage.remove(), TIMES_MS.leave);
  }
  if (refresh) void refreshContainers(panel);
  // Without the fade the focus stays where it is; `playOpen` moves it to the skip button of the
  // next stage itself.
  if (atOnce) return;
  const next =
    panel.el?.querySelector<HTMLElement>('.cx-bays .primary') ?? panel.el?.querySelector<HTMLElement>('#cx-chances');
  next?.focus({ preventScroll: true });
}

/** The cards and buttons of the room fade out, and cannot be reached. */
function coverRoom({ parentElement: room }: HTMLElement, covered: boolean): void {
  if (!room || room === document.body) return;
  room.classList.toggle('cx-staged', covered);
  // Only direct children named `.cx-room-ui` are covered. The stage is their sibling, so it stays
  // within reach.
  for (const part of room.querySelectorAll<HTMLElement>(':scope > .cx-room-ui')) part.inert = covered;
}

const boxHtml = (tier: string): Markup => html`<div class="cx-box" aria-hidden="true"><i class="cx-box-beam"></i>
  <div class="cx-box-case"><i class="cx-box-glow"></i><i class="cx-door"></i><i class="cx-door"></i></div>
  <span class="cx-box-icon">${cxIconSvg(tier)}</span></div>`;

function prizeCard(panel: ContainersPanel, result: ContainerOpenResult, title: string): Markup {
  const { r, rarity, capped } = result;
  // Stays undefined while the panel has no info, or when no rarity there has this container's id.
  const chance = panel.info?.rarities.find(({ id }) => id === r)?.pct;
  // A panel marked `fixed` shows its own note alone, without the chance or the daily limit.
  // Otherwise the parts that are empty or false drop out, and the rest stand on a line each.
  const note = panel.fixed
    ? tr('cx.fixedNote')
    : [rarityLine(rarity, chance, tr('cx.dropChance')), capped && tr('cx.capped')].filter(Boolean).join('\n');
  return cardHtml({
    title,
    tag: rarityLabel(rarity),
    lines: prizeHtml(result),
    note,
    button: tr('cx.continue'),
  });
}

function prizeHtml({ items }: ContainerOpenResult): HtmlValue {
  return items.map((prize) => itemHtml(isGold(prize) ? goldLine(prize) : itemLine(prize)));
}

function goldLine({ kind, amount, name }: ContainerPrizeItem) {
  const owned = name ? dataText(name) : tr('cx.theItem');
  const small = kind === 'dupe' ? tr('cx.dupe', { name: owned }) : tr('cx.prizeGoldSub');
  return { icon: COIN_ICON_HTML, big: trHtml('cx.prizeGold', { v: fmtAmount(amount) }), small, kind: 'gold' };
}

function itemLine({ name, cat = OLD_CATEGORY, tk }: ContainerPrizeItem) {
  // The `html` template escapes the name, so a name with tags in it appears as text.
  const big = html`${name ? dataText(name) : tr('cx.newItem')}`;
  return { icon: cxItemIcon(cat), big, small: tr(tk ? 'cx.newItemTrunk' : 'cx.newItemSub'), kind: 'item' };
}

/** What the hall lets out of the container. */
function floating({ items }: ContainerOpenResult): RoomPrize {
  // Just the first prize that is not gold gets an icon, however many there are; with gold alone it
  // is null. A duplicate of 120 gold and a wheel give `gold: true` and the wheel's icon.
  const item = items.find((prize) => !isGold(prize));
  const itemSvg = item ? cxIconSvg(item.cat ?? OLD_CATEGORY).toString() : null;
  return { gold: items.some(isGold), itemSvg };
}
