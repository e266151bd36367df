/** What a run has done for the journey of the first ten races: its rewards as toasts, and one line on the summary. */
import { type HtmlValue, html, type Markup, setHtml } from '@/base/dom/html';
import { DAY_MS } from '@/base/durations';
import { carName } from '@/cars/catalogue/carCatalogue';
import { loanLeftFor } from '@/cars/owned/itemLoans';
import { itemId } from '@/cars/owned/ownedItems';
import { goldHtml } from '@/economy/currency';
import { registerTexts, tr, trHtml } from '@/shell/text/texts';
import type { JourneyGot, JourneyRecord } from './journeyRecords';
import { JOURNEY, LOAN_DAYS } from './journeySteps';
import { currentStepHtml, loanText, modelOf, rewardName } from './journeyWords';
import './journeyLine.lazy.css';

registerTexts({
  'fr.j.got.gold': '<strong>Jornada:</strong> +{gold}',
  'fr.j.got.item': '<strong>Jornada:</strong> {name} é seu! Equipe na Garagem',
  'fr.j.got.car': '<strong>Jornada:</strong> {car} emprestado por {days} dias. Teste na Garagem',
  'fr.j.got.back': '<strong>Jornada:</strong> você já tinha esse item, então ganhou {gold}',
  'fr.j.gotLine': 'Prêmio: {what}',
});

/** The line of each screen, and what it stands below. */
const LINES = { gameover: ['go-j10', 'go-coins'], mpresults: ['mpr-j10', 'mpr-list'] } as const;

/** By the account's own loan: the end that the reward names may mean nothing to the clock of this device. */
function loanDays(car: string): number {
  const leftMs = loanLeftFor(itemId('car', modelOf(car)));
  return leftMs > 0 ? Math.max(1, Math.round(leftMs / DAY_MS)) : LOAN_DAYS;
}

/** One for each part of each reward. */
export function journeyRewardToasts(rewards: readonly JourneyGot[]): Markup[] {
  return rewards.flatMap(({ gold, item, name, car, back }) =>
    [
      gold && trHtml('fr.j.got.gold', { gold: goldHtml(gold) }),
      item && trHtml('fr.j.got.item', { name: rewardName(item, name) }),
      car && trHtml('fr.j.got.car', { car: carName(modelOf(car)), days: loanDays(car) }),
      back && trHtml('fr.j.got.back', { gold: goldHtml(back) }),
    ].filter((toast) => typeof toast === 'object'),
  );
}

export function clearJourneyLines(): void {
  for (const [id] of Object.values(LINES)) document.getElementById(id)?.remove();
}

/** @param journey null once it is completed, or where there is none */
export function showJourneyLine(
  screen: keyof typeof LINES,
  journey: JourneyRecord | null,
  rewards: readonly JourneyGot[],
): void {
  clearJourneyLines();
  const [id, anchorId] = LINES[screen];
  const anchor = document.getElementById(anchorId);
  if (!anchor || (!journey && rewards.length === 0)) return;
  const line = document.createElement('p');
  line.id = id;
  line.className = 'go-j10';
  setHtml(line, lineHtml(journey, rewards));
  anchor.after(line);
}

function lineHtml(journey: JourneyRecord | null, rewards: readonly JourneyGot[]): Markup {
  const what = rewards.flatMap(rewardParts).map((part, index) => [index > 0 && ' + ', part]);
  return html`<b>${tr('fr.j.title')} ${journey?.n ?? JOURNEY.length}/${JOURNEY.length}</b>
    ${what.length > 0 && html`<span>${trHtml('fr.j.gotLine', { what })}</span>`}
    ${journey && html`<span>${currentStepHtml(journey)}</span>`}`;
}

function rewardParts({ gold, item, name, car, back }: JourneyGot): HtmlValue[] {
  return [
    gold && html`+${goldHtml(gold)}`,
    item && rewardName(item, name),
    car && loanText(car, loanDays(car)),
    back && html`+${goldHtml(back)}`,
  ].filter(Boolean);
}
