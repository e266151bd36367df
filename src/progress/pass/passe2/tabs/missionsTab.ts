/** The missions of the day and of the weeks, with the swaps, the day's bonus and each week's pack. */
import { type HtmlValue, html, type Markup } from '@/base/dom/html';
import { HOUR_MS, MINUTE_MS } from '@/base/durations';
import { twoDigits } from '@/base/maths';
import { gemsHtml, goldHtml } from '@/economy/currency';
import { goalDestination } from '@/progress/pass/goalDestination';
import type { Passe2Mission, Passe2Missions, Passe2State, Passe2Week } from '@/progress/pass/passe2/passe2Records';
import { rewardIcon } from '@/progress/pass/passe2/rewards/rewardIcons';
import { rewardName, rewardPicture, spinsText, unpacked } from '@/progress/pass/passe2/rewards/rewardViews';
import { fmtDayMonth, fmtInt, fmtNumber } from '@/shell/text/formats';
import { tr } from '@/shell/text/texts';

/**
 * Missions timed in seconds are divided by this to be told in minutes.
 */
const MINUTE_S = 60;
/** A longer use of the nitro is told in minutes. */
const BOOST_MINUTES_FROM = 120;

/**
 * The unit in which a mission is told. `count` means that the raw number is shown as it is.
 */
type Measure = 'km' | 'min' | 'count';

/**
 * Goal and progress both take their unit from here, and it depends on the goal alone, never on the
 * value reached. That keeps the two halves of "1/3" in the same unit.
 */
function measureOf({ stat, goal }: Passe2Mission): Measure {
  if (stat === 'dist' || stat === 'classic') return 'km';
  // A boost goal of 120 is told in minutes, while one of 119 keeps its raw number.
  return stat === 'secs' || (stat === 'boost' && goal >= BOOST_MINUTES_FROM) ? 'min' : 'count';
}

/**
 * Converts the goal for display. A distance keeps its fraction, so 2500 becomes 2.5, while a time
 * is rounded to whole minutes, so 300 becomes 5.
 */
function goalNumber(mission: Passe2Mission): number {
  const { goal } = mission;
  const measure = measureOf(mission);
  if (measure === 'km') return goal / 1000;
  return measure === 'min' ? Math.round(goal / MINUTE_S) : goal;
}

export function missionText(mission: Passe2Mission): string {
  const { stat } = mission;
  // Any other stat names its text directly, so a new one needs a text under `p2m.` with the same
  // name.
  const key = stat === 'boost' && measureOf(mission) === 'min' ? 'boostMin' : stat;
  return tr(`p2m.${key}`, { n: fmtNumber(goalNumber(mission)) });
}

/** "2,3/5", cut down and never rounded up. */
export function missionProgress(mission: Passe2Mission): string {
  const { value } = mission;
  const measure = measureOf(mission);
  // Dividing by 100, flooring and dividing by 10 keeps one decimal without rounding up: 2390
  // becomes 23 and then 2.3. For a time, 119 seconds count as 1 minute. The result is not capped
  // at the goal.
  const done =
    measure === 'km' ? Math.floor(value / 100) / 10 : Math.floor(measure === 'min' ? value / MINUTE_S : value);
  return `${fmtNumber(done)}/${fmtNumber(goalNumber(mission))}`;
}

// ---- Something waits to be collected

const hasDone = (list: readonly Passe2Mission[]) => list.some(({ done, claimed }) => done && !claimed);
/**
 * The bonus counts as well, so the day can be ready when each of its missions has been claimed.
 */
const dailyReady = ({ daily }: Passe2Missions) => hasDone(daily.list) || daily.bonus.ready;
/**
 * A week that is not open is never ready, whatever its missions or its pack say.
 */
const weekReady = ({ open, list, pack }: Passe2Week) => open && (hasDone(list) || pack.state === 'ready');

/**
 * Built from the same two tests as the dots in the navigation, so the button that collects
 * everything is enabled exactly when the day or some week has its dot.
 */
export function missionsReady({ missions }: Passe2State): boolean {
  return missions !== undefined && (dailyReady(missions) || missions.weeks.some(weekReady));
}

// ---- The list on the left

const dot = (shown: boolean) => shown && html`<i class="p2-dot"></i>`;

/**
 * `mtab` is "d" for the day, or the number of a week as a string, which is why `k` is converted
 * before it is compared.
 */
function navigation(missions: Passe2Missions, mtab: string): Markup {
  const week = (one: Passe2Week) => {
    const name = tr('p2m.week', { k: one.k });
    // A closed week is disabled, carries no `data-p2m` and tells the date on which it opens.
    return one.open
      ? html`<button type="button" class="p2m-tab" data-p2m="${one.k}" aria-pressed="${String(mtab === String(one.k))}">${name}${dot(weekReady(one))}</button>`
      : html`<button type="button" class="p2m-tab closed" disabled>${rewardIcon('lock')}<span>${name}<small>${tr('p2m.opens', { when: fmtDayMonth(one.at) })}</small></span></button>`;
  };
  return html`<nav class="p2m-nav"><button type="button" class="p2m-tab" data-p2m="d" aria-pressed="${String(mtab === 'd')}">${tr('p2m.daily')}${dot(dailyReady(missions))}</button>
    <h3>${tr('p2m.weekly')}</h3>${missions.weeks.map(week)}</nav>`;
}

// ---- The missions

/** What is shown: the day, or an open week. */
interface Period {
  kind: 'd' | 'w';
  /**
   * 0 for the day, which has no week number.
   */
  week: number;
  list: Passe2Mission[];
  /**
   * Swaps that remain, out of the allowance in `swaps`. At 0 the rows lose their swap buttons.
   */
  swapsLeft: number;
  swaps: number;
  /**
   * Set for a week that is not open, which can still be the one on screen. Its missions can then
   * be read but not acted on.
   */
  blocked: boolean;
}

/**
 * Gold and tickets appear only above 0, and a kit only when there is one, so a mission that pays
 * nothing but XP gets no extra markup.
 */
function extras({ gold = 0, tickets = 0, kit }: Passe2Mission): Markup {
  return html`${gold > 0 && goldHtml(gold)}${tickets > 0 && html`<small>${rewardIcon('ticket')}${spinsText(tickets)}</small>`}${
    kit && html`<small>${rewardIcon('kit')}${tr('p2.kit', { s: kit[0] })}</small>`
  }`;
}

/**
 * The order of the tests matters. `blocked` overrules everything, and `claimed` has to come before
 * `done`, because a mission can be both and would otherwise offer its reward again.
 */
function missionAction(mission: Passe2Mission, { kind, week, blocked }: Period): Markup {
  const { id, stat, done, claimed } = mission;
  if (blocked) return html`<button type="button" class="btn" disabled>${tr('p2m.blocked')}</button>`;
  if (claimed) return html`<span class="p2m-got">${rewardIcon('check')}${tr('p2m.collected')}</span>`;
  return done
    ? html`<button type="button" class="btn p2m-collect" data-p2claim="${id}" data-kind="${kind}" data-week="${week}">${tr('p2m.collect')}</button>`
    : html`<button type="button" class="btn" data-p2go="${goalDestination(stat)}">${tr('p2m.go')}</button>`;
}

function missionRow(mission: Passe2Mission, period: Period): Markup {
  const { id, goal, value, xp, done, claimed, slot } = mission;
  const { kind, week, blocked, swapsLeft } = period;
  const [name, progress] = [missionText(mission), missionProgress(mission)];
  // Capped because the value can pass the goal: 750 of 500 still fills the bar to 100.0. The goal
  // must be above 0, or the division gives no usable width.
  const share = Math.min(100, (value / goal) * 100).toFixed(1);
  // A mission can be swapped only while it is unfinished and a swap is left. The button carries
  // both the slot and the id, besides the kind and the week.
  const swap =
    !blocked &&
    !done &&
    !claimed &&
    swapsLeft > 0 &&
    html`<button type="button" class="ico-btn" data-p2swap="${slot}" data-id="${id}" data-kind="${kind}" data-week="${week}" aria-label="${tr('p2m.swapAria', { name })}">${rewardIcon('swap')}</button>`;
  // `claimed` is asked first here too, so a collected row does not keep its ready look.
  return html`<li class="p2m-row ${claimed ? 'claimed' : done && 'ready'}">
    <span class="p2m-pay"><b>${tr('p2m.xp', { n: fmtInt(xp) })}</b>${extras(mission)}</span>
    <span class="p2m-what"><b>${name}</b><span class="bar" role="progressbar" aria-valuemin="0" aria-valuemax="${goal}" aria-valuenow="${Math.min(value, goal)}" aria-label="${name}"><i style="--v:${share}%"></i></span><small>${progress}</small></span>
    ${swap}${missionAction(mission, period)}</li>`;
}

// ---- The card in the middle

/** "5h07" */
function hoursLeft(until: number, now: number): string {
  // Once the time has passed, the countdown stays at "0h00".
  const left = Math.max(0, until - now);
  // Only the part beyond the full hours counts, and a started minute is dropped: 18,450,000 ms are
  // 5 hours and 7.5 minutes, hence "5h07". The hours do not wrap at a day, so 30 hours read
  // "30h00".
  const minutes = Math.floor((left % HOUR_MS) / MINUTE_MS);
  return `${Math.floor(left / HOUR_MS)}h${twoDigits(minutes)}`;
}

const collected = () => html`<span class="p2m-got">${rewardIcon('check')}${tr('p2m.collected')}</span>`;

function bonusCard({ daily: { bonus, resetAt } }: Passe2Missions, now: number): Markup {
  const { xp, tickets, done: a, need: b, ready, claimed } = bonus;
  // Ready offers the button, and claimed shows the tick. While the bonus is neither, the card has
  // no action and only tells how many missions are finished.
  const action = ready
    ? html`<button type="button" class="primary" data-p2act="bonus">${tr('p2m.collect')}</button>`
    : claimed && collected();
  return html`<div class="p2m-feature"><h2>${tr('p2m.bonus')}</h2>
    <p class="p2m-prize">${rewardIcon('star')}<b>${tr('p2m.xp', { n: fmtInt(xp) })}</b><span>${spinsText(tickets)}</span></p>
    <p>${tr('p2m.finished', { a, b })}</p>${action}
    <p class="p2-note">${rewardIcon('clock')}${tr('p2m.renews', { h: hoursLeft(resetAt, now) })}</p></div>`;
}

function packAction({ k, pack }: Passe2Week, { premium, prices }: Passe2State): HtmlValue {
  // A ready pack can be collected whatever the player owns, so this comes before any look at
  // Premium.
  if (pack.state === 'ready') {
    return html`<button type="button" class="primary" data-p2pack="${k}">${tr('p2m.collect')}</button>`;
  }
  if (pack.state === 'claimed') return collected();
  // Two cases go on to the Premium offer: a pack in the `locked` state, and a premium pack for a
  // player without Premium. A pack that is merely unfinished gets no button.
  if (pack.state !== 'locked' && !(pack.prem && !premium)) return null;
  const price = prices?.premium ?? 0;
  return html`<button type="button" class="btn p2-offer" data-p2buy="premium" data-price="${price}"
    ><span>${tr('p2m.packPremium')}<small>${tr('p2m.unlock')}</small></span>${gemsHtml(price)}</button>`;
}

function packCard(week: Passe2Week, state: Passe2State): Markup {
  const { pack } = week;
  // Unpacked once, so that the picture and the name describe the same contents.
  const contents = unpacked(pack);
  return html`<div class="p2m-feature"><h2>${tr('p2m.pack')}</h2>
    <div class="p2m-pack">${rewardPicture(contents, state)}</div><h3>${rewardName(contents, state)}</h3>
    <p>${tr('p2m.packDone', { a: pack.done, b: pack.need })}</p>${packAction(week, state)}
    <p class="p2-note">${tr('p2m.noEnd')}</p></div>`;
}

export function missionsHtml(state: Passe2State, mtab: string, now: number): Markup | null {
  const { missions } = state;
  if (!missions) return null;
  const { daily, weeks, cfg } = missions;
  // A tab that matches no week falls back to the first one. With "d", or without any weeks, this
  // stays undefined and the day is shown.
  const week = mtab === 'd' ? undefined : (weeks.find(({ k }) => String(k) === mtab) ?? weeks.at(0));
  // Brings the day and a week into one shape, so that the rows and the footer need not tell them
  // apart.
  const period: Period = week
    ? { kind: 'w', week: week.k, list: week.list, swapsLeft: week.swapsLeft, swaps: cfg.swapsWeek, blocked: !week.open }
    : { kind: 'd', week: 0, list: daily.list, swapsLeft: daily.swapsLeft, swaps: cfg.swapsDay, blocked: false };
  const swaps = tr('p2m.swaps', { a: period.swapsLeft, b: period.swaps });
  // The navigation gets the tab that was settled on, not `mtab`. If "9" was asked for and week 1
  // is shown instead, week 1 is also the one marked as pressed.
  return html`<div class="p2-body p2-missions">${navigation(missions, week ? String(week.k) : 'd')}
    <div class="p2-stage">${week ? packCard(week, state) : bonusCard(missions, now)}</div>
    <section class="p2-list"><ul>${period.list.map((mission) => missionRow(mission, period))}</ul>
      <footer><span>${rewardIcon('swap')}${swaps}</span>
        <button type="button" class="btn" data-p2act="mall" ${!missionsReady(state) && html`disabled`}>${tr('p2.collectAll')}</button></footer></section></div>`;
}
