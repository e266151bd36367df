// How far an account has come on the journey of its first races, and what each step gives.
import { CAR_SPECS } from '@/cars/catalogue/carCatalogue';
import { itemId } from '@/cars/owned/ownedItems';
import type { JourneyGot, JourneyRecord } from '@/progress/goals/journeyRecords';
import { JOURNEY } from '@/progress/goals/journeySteps';
import type { BackEnd } from '../../BackEnd';
import { lend } from '../../garage/loans';
import { type Run, runTotals } from '../../runs/runLog';
import { catalogueEntry, itemHeld } from '../../shop/catalogue';
import { switchOn } from '../../status/switches';
import { DAY_MS } from '../../time/calendar';
import { ownedItems } from '../../wallet/items';
import { grant } from '../../wallet/rewards';

type PlannedStep = (typeof JOURNEY)[number];

/** In place of an item or a car that the player has already. */
const GOLD_INSTEAD = 300;

const idOf = ({ at }: PlannedStep) => `r${at}`;
const nameOf = (item: string) => catalogueEntry(item)?.name;

function doneSteps({ store }: BackEnd, accountId: number): string[] | undefined {
  return store.column<string[]>`SELECT done FROM journeys WHERE account_id = ${accountId}`[0];
}

/** The user record's `j10`. Nothing once it is over, and for those who had raced before it existed. */
export function journeyOf(backEnd: BackEnd, accountId: number): JourneyRecord | undefined {
  if (!switchOn(backEnd, 'jornada10')) return undefined;
  const { races } = runTotals(backEnd, accountId);
  const done = doneSteps(backEnd, accountId) ?? (races === 0 ? [] : undefined);
  const next = done && JOURNEY.find((step) => !done.includes(idOf(step)));
  if (!next) return undefined;
  const steps = JOURNEY.map((step) => ({
    id: idOf(step),
    ...step,
    name: step.item && nameOf(step.item),
    done: done.includes(idOf(step)),
  }));
  return { steps, next: idOf(next), n: done.length, left: next.online ? 1 : Math.max(1, next.at - races) };
}

/** To be called once the run has been logged. */
export function travelOn(
  backEnd: BackEnd,
  { accountId, mode }: Run,
): { got: JourneyGot[]; view?: JourneyRecord } | undefined {
  if (!switchOn(backEnd, 'jornada10')) return undefined;
  const { races } = runTotals(backEnd, accountId);
  const done = doneSteps(backEnd, accountId) ?? (races === 1 ? [] : undefined);
  if (!done || done.length === JOURNEY.length) return undefined;
  const reached = JOURNEY.filter((step) => {
    return !done.includes(idOf(step)) && (step.online ? mode === 'online' : step.at <= races);
  });
  backEnd.store.run`INSERT OR REPLACE INTO journeys VALUES (${accountId}, ${[...done, ...reached.map(idOf)]})`;
  const got = reached.map((step) => giveStep(backEnd, accountId, step));
  return { got, view: journeyOf(backEnd, accountId) };
}

function giveStep(backEnd: BackEnd, accountId: number, step: PlannedStep): JourneyGot {
  const why = `journey:${idOf(step)}` as const;
  const { gold, item, car, days = 0 } = step;
  const held = item ?? (car && itemId('car', car));
  if (held && itemHeld(held, ownedItems(backEnd, accountId))) {
    grant(backEnd, accountId, { gold: GOLD_INSTEAD }, why);
    return { back: GOLD_INSTEAD };
  }
  if (car && held) {
    lend(backEnd, accountId, [held], days * DAY_MS, true);
    return { car, name: CAR_SPECS[car].name, until: backEnd.clock.now() + days * DAY_MS };
  }
  grant(backEnd, accountId, { gold, item }, why);
  return { gold, item, name: item && nameOf(item) };
}
