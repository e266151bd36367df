/** How the steps of the journey and their rewards are put into words. */
import { type HtmlValue, html, type Markup } from '@/base/dom/html';
import { carName } from '@/cars/catalogue/carCatalogue';
import { fmtAmount } from '@/economy/currency';
import { dataText } from '@/shell/text/dataTexts';
import { registerTexts, tr } from '@/shell/text/texts';
import type { JourneyRecord, JourneyStep } from './journeyRecords';
import { JOURNEY, LOAN_DAYS } from './journeySteps';

registerTexts({
  'fr.j.title': 'Jornada',
  'fr.j.step.r': 'Corrida {n}',
  'fr.j.step.on': 'Corra online',
  'fr.j.rw.gold': '{gold} de ouro',
  'fr.j.rw.car': '{car} emprestado por {days} dias',
  'fr.j.left': { one: 'falta {n} corrida', other: 'faltam {n} corridas' },
  'fr.j.onNow': 'agora: 1 corrida online',
});
registerTexts({ 'fr.j.aria': 'Jornada das {steps} corridas' }, { steps: JOURNEY.length });

/** For a record without the item's name. */
const ITEM_NAMES: Readonly<Record<string, string>> = {
  'rim:star5': 'Roda Estrela 5 raios fundo',
  'neon:rgb': 'Neon RGB',
  'paint:chameleon': 'Pintura camaleão',
};

export function rewardName(item: string, name?: string): string {
  return dataText(name || (Object.hasOwn(ITEM_NAMES, item) ? ITEM_NAMES[item] : item));
}

/** A lent car is named as a model or as an item. */
export const modelOf = (car: string): string => car.replace(/^car:/, '');

export function loanText(car: string, days: number): string {
  const model = modelOf(car);
  return tr('fr.j.rw.car', { car: carName(model), days });
}

export function stepTitle({ online, at }: JourneyStep): string {
  return online ? tr('fr.j.step.on') : tr('fr.j.step.r', { n: at ?? 0 });
}

export function stepReward({ gold, item, name, car, days = LOAN_DAYS }: JourneyStep): string {
  return [
    gold && tr('fr.j.rw.gold', { gold: fmtAmount(gold) }),
    item && rewardName(item, name),
    car && loanText(car, days),
  ]
    .filter(Boolean)
    .join(' + ');
}

export function currentStep({ steps, next }: JourneyRecord): JourneyStep | undefined {
  return steps.find(({ id }) => id === next);
}

export const racesLeftText = ({ left }: JourneyRecord): string => tr('fr.j.left', { n: left });

/** "Corrida 3: Neon RGB, falta 1 corrida"; nothing when the journey names a step that it does not have. */
export function currentStepHtml(journey: JourneyRecord): HtmlValue {
  const step = currentStep(journey);
  return step && stepLine(step, step.online ? tr('fr.j.onNow') : racesLeftText(journey));
}

const stepLine = (step: JourneyStep, wait: string): Markup =>
  html`${stepTitle(step)}: ${stepReward(step)}, <small>${wait}</small>`;
