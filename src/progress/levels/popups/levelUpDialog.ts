/** The moment of a new level: its number, what it brought, and a saved "2x XP" to start at once. */
import { levels, levelsBoost } from '@/account/api/progression';
import { dropDialog, openDialog } from '@/base/dom/dialogs';
import { onClickIn } from '@/base/dom/elements';
import { type HtmlValue, html, type Markup, setText } from '@/base/dom/html';
import { mountMarkup } from '@/base/dom/mountMarkup';
import type { Game } from '@/core/Game';
import { nextLevelCar } from '@/progress/levels/levelCars';
import { giftsHtml, RARITIES } from '@/progress/levels/levelGifts';
import type { LevelGift, LevelTable } from '@/progress/levels/levelRecords';
import { nextCarHtml } from '@/progress/levels/levelTexts';
import { countUp } from '@/shell/menu/countUp';
import { motionCalm } from '@/shell/menu/motionGates';
import { tr } from '@/shell/text/texts';
import { playLevelUp } from '@/sound/cues/rewardCues';
import './levelUp.lazy.css';

/**
 * The levels told of are those above `from` up to and including `to`: a rise from 3 to 5 speaks of
 * the prizes of levels 4 and 5.
 */
export interface LevelRise {
  /** The level that was last told of; 0 when none was. */
  from: number;
  to: number;
  /** The level that the account was given for its old runs, or 0. */
  credited: number;
}

/**
 * Milliseconds for the running number: `start` is the wait before it moves, the other three give
 * its duration in countLevels.
 */
const COUNT_MS = { start: 260, least: 300, perLevel: 40, most: 900 } as const;
/**
 * How long the dialog stays in the document with its is-out class before it is dropped.
 */
const LEAVE_MS = 220;

/** @param openTrail shows the trail of levels */
export async function showLevelUp(game: Game, rise: LevelRise, openTrail: () => void): Promise<void> {
  // The table may be null. The dialog then still shows the number, but neither a list of gifts nor
  // the words that there were none, since nothing is known of them.
  const table = await levels(game.account);
  // The player may have left the menu while the table was on its way, and then nothing is shown.
  if (game.state !== 'menu') return;
  // The markup uses fixed ids, so an earlier dialog must be gone before this one is mounted.
  document.getElementById('lvup')?.remove();
  const { rank, content } = riseContent(rise, table, nextCarHtml(nextLevelCar(game.account.user?.pc)));
  const root = mountMarkup(content);
  const close = () => leave(root);
  openDialog(root, { onEscape: close, isOwn: true });
  onClickIn(root, 'button', (button) => {
    // The boost leaves the dialog open because its button shows the server's answer. Every other
    // button closes it, and for the trail that happens before the trail is shown.
    if (button.id === 'lvup-boost') void boost(game, button);
    else close();
    if (button.id === 'lvup-open') openTrail();
  });
  playLevelUp(game.audio, rank);
  countLevels(root, rise);
}

function riseContent({ from, to, credited }: LevelRise, table: LevelTable | null, nextCar: HtmlValue) {
  // Rows count only when their state is 'got', so a level that was passed without its prize being
  // given adds nothing to the list or the rarity.
  const reached = table?.rows.filter(({ l, st }) => l > from && l <= to && st === 'got') ?? [];
  const gifts = withMoneyJoined(reached.flatMap(({ p = [] }) => p));
  // The rarest level sets the look. The leading 0 covers both an empty list, which would give
  // -Infinity, and a rarity missing from RARITIES, whose index is -1. A row without `r` counts as
  // 'c'.
  const rank = Math.max(0, ...reached.map(({ r = 'c' }) => RARITIES.indexOf(r)));
  const rarity = RARITIES[rank];
  // Nothing was told on this device before, and the level includes one credited for old runs: from
  // 0, credited 7 and to 8 is such a case, while from 6 is not.
  const isRetro = from === 0 && credited > 0 && to >= credited;
  // Offered only when a boost is in store and one is also among the gifts listed here, so an older
  // saved boost alone does not bring the button.
  const canBoost = (table?.me?.x2.length ?? 0) > 0 && gifts.some(({ k }) => k === 'x2');
  // From 3 to 5 names both levels. From 3 to 4, or a first telling with nothing credited, gets the
  // plain line.
  const line = isRetro
    ? tr('nivel.up.retro', { n: to })
    : from > 0 && to - from > 1
      ? tr('nivel.up.range', { a: from, b: to })
      : tr('nivel.up.new');
  const content = html`<div class="support hidden lvup r-${rarity}" id="lvup">
    <div class="lvup-in" role="dialog" aria-modal="true" aria-labelledby="lvup-n">
      <div class="lvup-top"><i class="lvup-band" aria-hidden="true"></i>
      <p class="lvup-k">${tr('nivel.word')}${rank > 0 && html` · <b>${tr(`nivel.rar.${rarity}`)}</b>`}</p>
      <p class="lvup-big"><i class="lvup-ring" aria-hidden="true"></i><b id="lvup-n">${to}</b></p>
      <p>${line}</p></div>
      ${gifts.length > 0 ? giftsHtml(gifts) : table && html`<p>${tr('nivel.up.none')}</p>`}
      ${isRetro && gifts.length > 0 && html`<p class="lvup-note">${tr('nivel.up.note')}</p>`}
      ${nextCar}
      ${actsHtml(canBoost)}
    </div>
  </div>`;
  return { rank, content };
}

/** Of each currency one sum, where the first of it was: after many levels the list would be little else. */
function withMoneyJoined(gifts: readonly LevelGift[]): LevelGift[] {
  // Gold 100, a boost, gold 50 and gems 5 become gold 150, the boost and gems 5.
  const sums = { gold: 0, gems: 0 };
  for (const gift of gifts) if (gift.k === 'gold' || gift.k === 'gems') sums[gift.k] += gift.n;
  return gifts.flatMap((gift) => {
    if (gift.k !== 'gold' && gift.k !== 'gems') return [gift];
    const n = sums[gift.k];
    // Emptied once it is handed out, so later gifts of the same currency find 0 and drop out of
    // the list.
    sums[gift.k] = 0;
    return n > 0 ? [{ k: gift.k, n }] : [];
  });
}

/**
 * One button has the primary look: the boost where it is offered, otherwise the one that opens the
 * trail.
 */
function actsHtml(canBoost: boolean): Markup {
  return html`<div class="acts">
    ${canBoost && html`<button type="button" class="primary" id="lvup-boost">${tr('nivel.up.boost')}</button>`}
    <button type="button" class="${canBoost ? 'btn' : 'primary'}" id="lvup-open">${tr('nivel.up.open')}</button>
    <button type="button" class="ghost" id="lvup-close">${tr('nivel.up.close')}</button>
  </div>`;
}

function countLevels(root: HTMLElement, { from, to }: LevelRise): void {
  // A `from` of 0 means that no level was told of, so the count begins at level 1.
  const start = Math.max(1, from);
  const number = root.querySelector('#lvup-n');
  const { start: delay, least, perLevel, most } = COUNT_MS;
  // From 3 to 5 takes 300 + 2 × 40 = 380 ms; from 15 levels on the cap of 900 ms holds.
  const duration = Math.min(most, least + (to - start) * perLevel);
  if (number) countUp(number, to, (level) => String(Math.round(level)), duration, delay, start);
}

async function boost({ account }: Game, button: HTMLButtonElement): Promise<void> {
  // Set before the request leaves, so that a second press cannot send another.
  button.disabled = true;
  const reply = await levelsBoost(account);
  // An empty error text also falls through to the general one.
  setText(button, reply.ok ? tr('nivel.up.on') : reply.error || tr('nivel.up.fail'));
}

function leave(root: HTMLElement): void {
  root.classList.add('is-out');
  // With calm motion there is no leaving phase to wait for.
  if (motionCalm()) dropDialog(root);
  else setTimeout(dropDialog, LEAVE_MS, root);
}
