/** The day: its reward, and today's missions with the ways to them. */
import { type HtmlValue, html, type Markup } from '@/base/dom/html';
import { gemsHtml, goldHtml } from '@/economy/currency';
import { icon } from '@/shell/look/icon';
import { dataText } from '@/shell/text/dataTexts';
import { fmtNumber } from '@/shell/text/formats';
import { tr, trHtml } from '@/shell/text/texts';
import { dailyWeekHtml, streakText, takenDays } from '../../daily/dailyWeek';
import { DESTINATION_NAMES, dayDestination } from '../goalDestination';
import type { DailyMission, ProgressState } from '../passRecords';

/**
 * Indexed by the `tier` of a mission, so that must be 0, 1 or 2.
 */
const DIFFICULTY = ['passe.easy', 'passe.medium', 'passe.hard'] as const;
/** From here on a goal is a distance in metres. */
const DISTANCE_FROM = 1000;

/** "2,3/5 km", cut down and never rounded up, or "1/3". */
export function goalProgress(value: number, goal: number): string {
  // A count is cut down too: 1.7 of 3 reads as 1/3, so the goal is not shown as met too early.
  if (goal < DISTANCE_FROM) return `${fmtNumber(Math.floor(value))}/${fmtNumber(goal)}`;
  // Dividing by 100, cutting and dividing by 10 leaves one decimal of a kilometre: 2370 m gives
  // 23, then 2.3. In the same way 4999 of 5000 m stays at 4.9.
  return `${fmtNumber(Math.floor(value / 100) / 10)}/${fmtNumber(goal / 1000)} km`;
}

function dailyHtml({ daily }: ProgressState, isSignedIn: boolean): Markup {
  // The amount for the current place in the week; the sign-in button and the claim button both
  // show it.
  const gold = goldHtml(daily.week[daily.pos]);
  const taken = takenDays(daily, isSignedIn);
  // Signing in is asked first, so a signed-out visitor is offered the login whatever `daily.can`
  // says. After the claim, a disabled button points to tomorrow.
  const button = !isSignedIn
    ? html`<button type="button" class="primary" data-act="login"><span>${trHtml('passe.loginClaim', { gold })}</span></button>`
    : daily.can
      ? html`<button type="button" class="primary" data-act="daily"><span>${trHtml('passe.claimGold', { gold })}</span></button>`
      : html`<button type="button" class="btn" disabled>${tr('passe.tomorrow')}</button>`;
  return html`<section class="pass-daily">
    <h3>${tr('passe.daily')} <small>${streakText(daily, tr('passe.comeDaily'))}</small></h3>
    <ol class="day-week ${!daily.can && isSignedIn && 'is-done'}">${dailyWeekHtml(daily, { taken })}</ol>${button}
  </section>`;
}

function missionHtml(mission: DailyMission): Markup {
  const { id, text, tier, gold, xp, value, goal, done, claimed } = mission;
  const title = dataText(text);
  const progress = goalProgress(value, goal);
  // The value may run past the goal, so the bar is held at 100%.
  const share = Math.min(100, (value / goal) * 100);
  // `claimed` is tested before `done`, so a finished mission whose reward was taken does not offer
  // its button again.
  const state: HtmlValue = claimed
    ? html`<span class="mission-state">${icon('ok')}${tr('passe.claimed')}</span>`
    : done
      ? html`<button type="button" class="btn mission-claim" data-act="mission" data-id="${id}">${tr('passe.claim')}</button>`
      : html`<span class="mission-state">${progress}</span>`;
  // Built once, because the plain row and the row that is a button share the same content.
  const content = html`<span class="mission-text"><b>${title}</b>
      <small><span class="diff d${tier}">${tr(DIFFICULTY[tier])}</span> ${goldHtml(gold)} · ${fmtNumber(xp)} XP</small>
      <span class="bar"><i style="--v:${share.toFixed(1)}%"></i></span></span>${state}`;
  // A finished mission holds a claim button, and HTML allows no button inside another. That is why
  // only an unfinished one, whose state is plain text, becomes a button as a whole.
  if (claimed || done) return html`<li class="mission ${claimed ? 'claimed' : 'ready'}">${content}</li>`;
  const to = dayDestination(mission);
  // An `aria-label` replaces the content of the button for screen readers, so it has to name both
  // the mission and where the button leads.
  const spoken = tr('passe.goAria', { text: title, label: dataText(DESTINATION_NAMES[to]) });
  return html`<li class="mission"><button type="button" class="mission-go" data-act="go" data-to="${to}" aria-label="${spoken}">${content}<span class="mission-way">${tr('passe.go')}${icon('right')}</span></button></li>`;
}

export function missionsHtml(progress: ProgressState, isSignedIn: boolean): Markup {
  const { missions, milestone } = progress;
  // The copy keeps the numbers and swaps the gems for their markup. With no milestone the value
  // stays falsy, and the line below is left out.
  const runs = milestone && { ...milestone, gems: gemsHtml(milestone.gems) };
  return html`<div class="pass-day">${dailyHtml(progress, isSignedIn)}
    <section class="pass-missions">
      <h3>${tr('passe.todayMissions')} <small>${tr('passe.renew')}</small></h3>
      <ul>${missions.map(missionHtml)}</ul>
      ${runs && html`<p class="pass-hint">${trHtml('passe.milestone', { done: runs.done, runs: runs.runs, gems: runs.gems })}</p>`}
    </section></div>`;
}
