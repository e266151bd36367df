/** The day's reward and missions, which belong to the classic pass, as the second one shows them. */
import { html, type Markup } from '@/base/dom/html';
import { gemsHtml, goldHtml } from '@/economy/currency';
import { dailyWeekHtml, streakText, takenDays } from '@/progress/daily/dailyWeek';
import { dayDestination } from '@/progress/pass/goalDestination';
import { dayWaits } from '@/progress/pass/passClaims';
import { rewardIcon } from '@/progress/pass/passe2/rewards/rewardIcons';
import type { DailyMission, ProgressState } from '@/progress/pass/passRecords';
import { goalProgress } from '@/progress/pass/tabs/missionsTab';
import { dataText } from '@/shell/text/dataTexts';
import { fmtInt } from '@/shell/text/formats';
import { tr, trHtml } from '@/shell/text/texts';

/**
 * The null check comes first because `dayWaits` needs a loaded state. A visitor who is not signed
 * in gets no dot, even when a reward waits.
 */
export function dailyDot(progress: ProgressState | null, isSignedIn: boolean): boolean {
  return progress !== null && isSignedIn && dayWaits(progress);
}

/**
 * Being signed in is checked before anything else: a guest is offered the login whatever the day's
 * state is. After that `can` decides between a button that claims and a disabled one that points
 * to tomorrow.
 */
function dayButton({ daily }: ProgressState, isSignedIn: boolean): Markup {
  if (!isSignedIn) return html`<button type="button" class="primary" data-p2act="login">${tr('passe.login')}</button>`;
  // `pos` is the index of the current day in the week's list of gold amounts.
  const gold = goldHtml(daily.week[daily.pos]);
  return daily.can
    ? html`<button type="button" class="primary" data-p2act="daily"><span>${trHtml('passe.claimGold', { gold })}</span></button>`
    : html`<button type="button" class="btn" disabled>${tr('passe.tomorrow')}</button>`;
}

/**
 * `claimed` is tested before `done`, both for the action and for the row's class, so a mission
 * that is both shows the tick and cannot be collected again from here. One that is not done gets a
 * button leading to where it can be played.
 */
function missionRow(mission: DailyMission): Markup {
  const { id, text, value, goal, gold, xp, done, claimed } = mission;
  const name = dataText(text);
  // Progress past the goal still fills the bar exactly: 1 of 3 gives 33.3, and 5 of 3 is held at
  // 100.0. The text beside the bar gets the raw `value`.
  const share = Math.min(100, (value / goal) * 100).toFixed(1);
  const action = claimed
    ? html`<span class="p2m-got">${rewardIcon('check')}${tr('p2m.collected')}</span>`
    : done
      ? html`<button type="button" class="btn p2m-collect" data-oldmission="${id}">${tr('p2m.collect')}</button>`
      : html`<button type="button" class="btn" data-p2go="${dayDestination(mission)}">${tr('p2m.go')}</button>`;
  return html`<li class="p2m-row ${claimed ? 'claimed' : done && 'ready'}">
    <span class="p2m-pay"><b>${tr('p2m.xp', { n: fmtInt(xp) })}</b>${goldHtml(gold)}</span>
    <span class="p2m-what"><b>${name}</b><span class="bar"><i style="--v:${share}%"></i></span><small>${goalProgress(value, goal)}</small></span>
    ${action}</li>`;
}

/**
 * Without a loaded state there is only the offline note. Otherwise the week, the streak and the
 * button come first, then the missions in the order given, and the milestone line only if there is
 * one. The buttons carry data attributes and no handlers, so whoever puts this markup in the page
 * has to act on them.
 */
export function dailyHtml(progress: ProgressState | null, isSignedIn: boolean): Markup {
  if (!progress) return html`<div class="p2-body"><p class="p2-note" role="alert">${tr('passe.offline')}</p></div>`;
  const { daily, missions, milestone } = progress;
  const taken = takenDays(daily, isSignedIn);
  return html`<div class="p2-body p2-daily">
    <div class="p2-stage"><div class="p2m-feature"><h2>${tr('passe.daily')}</h2>
      <ol class="day-week">${dailyWeekHtml(daily, { taken })}</ol>
      <p class="p2-note">${streakText(daily, tr('passe.comeDaily'))}</p>${dayButton(progress, isSignedIn)}</div></div>
    <section class="p2-list"><h3>${tr('passe.todayMissions')} <small>${tr('passe.renew')}</small></h3>
      <ul>${missions.map(missionRow)}</ul>${
        milestone &&
        html`<p class="p2-note">${trHtml('passe.milestone', { done: milestone.done, runs: milestone.runs, gems: gemsHtml(milestone.gems) })}</p>`
      }</section></div>`;
}
