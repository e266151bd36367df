/** The trail of levels: where the account stands, what comes next, and what every level gives. */
import { levelPercent } from '@/account/accountLevel';
import { type HtmlValue, html, type Markup } from '@/base/dom/html';
import { MINUTE_MS } from '@/base/durations';
import { fmtAmount } from '@/economy/currency';
import { eventNow } from '@/shell/launch/currentEvent';
import { icon } from '@/shell/look/icon';
import { tr, trHtml } from '@/shell/text/texts';
import type { NextCar } from './levelCars';
import { giftsHtml, rarityHtml } from './levelGifts';
import type { LevelRow, LevelTable } from './levelRecords';
import { boostLength, nextCarHtml } from './levelTexts';

/**
 * The account's own part of the table. It is missing for a visitor, so the caller checks for it
 * before drawing the trail.
 */
type OwnLevel = NonNullable<LevelTable['me']>;

/** Of the levels that are behind the player, the last ones stay open. */
const SHOWN_BEHIND = { all: 3, last: 2 } as const;
/** A long run of secret levels names only its ends. */
const SECRET_NUMBERS = { all: 12, first: 9, last: 2 } as const;
/** Further down, everything comes in together. */
const LAST_STAGGER = 8;

const isSecret = ({ st }: LevelRow): boolean => st === 'hidden';

/**
 * Splits the rows at the player's level and draws a side column beside the trail itself. The rows
 * must come in ascending order, as the first one ahead is taken for the next reward and the last
 * ones behind are kept open. The ids in the markup are looked up by the screen that shows it, for
 * clicks, messages and scrolling.
 */
export function trailHtml({ rows, max }: LevelTable, me: OwnLevel, nextCar: NextCar | undefined): Markup {
  const behind = rows.filter(({ l }) => l <= me.n);
  const ahead = rows.filter(({ l }) => l > me.n);
  // At level 10 with a row for each level, 1 to 8 are folded while 9 and 10 stay open. Three rows
  // behind are all shown; with four, two are folded, so a fold holds at least two rows and its
  // range has two different ends.
  const folded = behind.length > SHOWN_BEHIND.all ? behind.slice(0, -SHOWN_BEHIND.last) : [];
  // The player's own marker stands between what is reached and what is ahead, also when one of the
  // sides is empty.
  const items: (LevelRow[] | 'you')[] = [
    ...behind.slice(folded.length).map((row) => [row]),
    'you',
    ...secretRunsIn(ahead),
  ];
  return html`<div id="nvl-side">
      ${heroHtml(me, me.n >= max)}
      ${ahead[0] && nextRewardHtml(ahead[0], me.xp)}
      ${boostHtml(me)}
      ${nextCarHtml(nextCar)}
      ${howHtml(me)}
      <p class="acc-msg" id="nvl-msg" role="status"></p>
    </div>
    <div id="nvl-main"><h3>${tr('nivel.trail')}</h3>
      ${folded.length > 0 && foldHtml(folded)}
      <ol class="nvl-list">${placed(items).map(([item, place]) => {
        if (item === 'you') return ownPlaceHtml(me.n, place);
        return isSecret(item[0]) ? secretHtml(item, place) : markerHtml(item[0], place, item[0] === ahead[0]);
      })}</ol>
    </div>`;
}

function placed<Item>(items: readonly Item[]): [Item, place: number][] {
  // The place feeds the `--i` style of an entry. The first nine count from 0 to 8, and any after
  // them stay at 8.
  return items.map((item, index) => [item, Math.min(index, LAST_STAGGER)]);
}

/** Neighbours that are secret go together, and every other row goes alone. */
function secretRunsIn(rows: readonly LevelRow[]): LevelRow[][] {
  const runs: LevelRow[][] = [];
  for (const row of rows) {
    const last = runs.at(-1);
    // Looking at the first row of a run is enough, since a run grows past one row just when its
    // rows are secret. Levels 11 open, 12 and 13 secret and 14 open give [11], [12, 13], [14].
    if (last && isSecret(row) && isSecret(last[0])) last.push(row);
    else runs.push([row]);
  }
  return runs;
}

function heroHtml(me: OwnLevel, isHighest: boolean): Markup {
  const { n, xp, a, b } = me;
  const pct = levelPercent(me, isHighest);
  // XP values are totals, so progress within the level is counted from `a`. With xp 1300, a 1000
  // and b 1500 this reads "300 / 500 XP", and 200 are left.
  const [gained, span, next] = [fmtAmount(xp - a), fmtAmount(b - a), n + 1];
  const spoken = isHighest ? tr('nivel.maxed') : tr('nivel.prog', { a: gained, b: span, n: next });
  return html`<div class="nvl-hero">
    <p class="plate"><small>${tr('nivel.word')}</small><b>${n}</b></p>
    <div>
      <p class="nvl-xp">${isHighest ? html`<b>${tr('nivel.maxT')}</b>` : html`<b>${gained}</b> / ${span} XP`}</p>
      <div class="bar" role="progressbar" aria-valuemin="0" aria-valuemax="100" aria-valuenow="${pct}"
        aria-label="${spoken}" style="--v:${pct}%"><i></i></div>
      <p>${isHighest ? tr('nivel.maxed') : trHtml('nivel.leftTo', { n: fmtAmount(b - xp), next })}</p>
    </div>
  </div>`;
}

function nextRewardHtml(row: LevelRow, xp: number): Markup {
  // A row without `x` counts as 0, which is not above the player's XP, so the line with the
  // missing XP is left out.
  const { l, x = 0, p, r = 'c' } = row;
  const content = isSecret(row)
    ? html`<p class="is-secret"><i class="nvl-node">?</i>${tr('nivel.secretNext')}</p>`
    : html`${giftsHtml(p)}${rarityHtml(row)}`;
  return html`<section class="nvl-next r-${r}"><h3>${tr('nivel.next')} <small>${tr('nivel.lv1', { n: l })}</small></h3>
    ${content}${x > xp && html`<p>${trHtml('nivel.left', { n: fmtAmount(x - xp) })}</p>`}</section>`;
}

function boostHtml({ x2u, x2 }: OwnLevel): HtmlValue {
  const leftMs = x2u - eventNow();
  const isOn = leftMs > 0;
  // With a boost running the section stays even when none are saved, to show the time left.
  if (!isOn && x2.length === 0) return null;
  // Undefined when nothing is saved. The comparison with 0 below is then false, and no button is
  // drawn.
  const [first] = x2;
  return html`<section class="nvl-boost ${isOn && 'is-on'}">
    <h3>${icon('bolt')}${isOn ? tr('nivel.x2.on', { t: timeLeft(leftMs) }) : tr('nivel.x2.saved')}</h3>
    ${x2.length > 0 && html`<p>${x2.length === 1 ? tr('nivel.x2.kept1') : tr('nivel.x2.keptN', { n: x2.length })}</p>`}
    ${first > 0 && html`<button type="button" class="btn" id="nvl-boost">${tr(isOn ? 'nivel.x2.add' : 'nivel.x2.act', { d: boostLength(first) })}</button>`}
  </section>`;
}

function timeLeft(ms: number): string {
  // Rounded up and at least 1, so a boost that still runs does not read "0 min". With 61.5 minutes
  // left it becomes 62, shown as "1 h 2 min".
  const minutes = Math.max(1, Math.ceil(ms / MINUTE_MS));
  const [hours, rest] = [Math.floor(minutes / 60), minutes % 60];
  if (hours === 0) return `${minutes} min`;
  return rest > 0 ? `${hours} h ${rest} min` : `${hours} h`;
}

function howHtml({ day }: OwnLevel): Markup {
  const [eff, full, cap] = [day.eff, day.full, day.cap].map(fmtAmount);
  const line = (title: string, text: string) => html`<li><b>${title}</b>${text}</li>`;
  return html`<details class="nvl-how">
    <summary>${tr('nivel.how.t')} <small>${tr('nivel.how.today', { n: eff })}</small></summary>
    <ul>
      ${line(tr('nivel.how.runsT'), tr('nivel.how.runsS'))}
      ${line(tr('nivel.how.kmT'), tr('nivel.how.kmS'))}
      ${line(tr('nivel.how.winsT'), tr('nivel.how.winsS'))}
      ${line(tr('nivel.how.capT'), tr('nivel.how.day', { eff, full, cap }))}
      ${line(tr('nivel.secretT'), tr('nivel.how.secretS'))}
    </ul>
  </details>`;
}

function foldHtml(rows: readonly LevelRow[]): Markup {
  // Needs at least one row; the caller folds nothing when the list is empty.
  const range = tr('nivel.lvRange', { a: rows[0].l, b: rows[rows.length - 1].l });
  return html`<details class="nvl-old">
    <summary>${tr('nivel.oldN', { n: rows.length })} <small>${range}</small></summary>
    <ol class="nvl-list">${placed(rows).map(([row, place]) => markerHtml(row, place))}</ol>
  </details>`;
}

function ownPlaceHtml(level: number, place: number): Markup {
  // The screen finds this entry by its id to scroll the trail to it.
  return html`<li id="nvl-you" style="--i:${place}" aria-current="true"><i class="nvl-node"></i><b>${tr('nivel.you', { n: level })}</b></li>`;
}

function markerHtml(row: LevelRow, place: number, isNext = false): Markup {
  const { l, st, p, by, r = 'c' } = row;
  // Whatever is not "got" is drawn with the lock.
  const isGot = st === 'got';
  return html`<li class="nvl-mk r-${r} ${isGot ? 'is-got' : 'is-lock'} ${isNext && 'is-next'}" style="--i:${place}">
    <i class="nvl-node">${icon(isGot ? 'ok' : 'lock')}</i><b class="nvl-n">${l}</b>
    <div>${giftsHtml(p)}${rarityHtml(row)}
      ${by && html`<small>${trHtml('nivel.first', { name: html`<span translate="no">${by}</span>` })}</small>`}
      <span class="sr">${tr(isGot ? 'nivel.got' : 'nivel.locked')}</span></div>
  </li>`;
}

function secretHtml(rows: readonly LevelRow[], place: number): Markup {
  const [n, a, b] = [rows.length, rows[0].l, rows[rows.length - 1].l];
  const numbers = rows.map(({ l }) => String(l));
  // Up to 12 numbers are listed in full. Levels 30 to 44 are 15, so 30 to 38 are shown, then the
  // dots, then 43 and 44.
  const { all, first, last } = SECRET_NUMBERS;
  const shown = n > all ? [...numbers.slice(0, first), '…', ...numbers.slice(-last)] : numbers;
  return html`<li class="nvl-mk is-secret" style="--i:${place}">
    <i class="nvl-node">?</i>
    <div><b>${n === 1 ? tr('nivel.lv1', { n: a }) : tr('nivel.lvRange', { a, b })}</b>
      <p>${n === 1 ? tr('nivel.secret1') : tr('nivel.secretN', { n: fmtAmount(n) })}</p>
      <ul class="nvl-numbers" aria-label="${tr('nivel.secretT')}">${shown.map((number) => html`<li>${number}</li>`)}</ul></div>
  </li>`;
}
