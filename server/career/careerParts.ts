// The career's parts. Each lasts a few runs, and one of each kind can be in the car.
import type { CarreiraPosse, WornPart } from '@/career/careerRecords';
import { CARREIRA_PECAS } from '@/career/rules/careerTables';
import type { PartEffects, PartSlot, PartType } from '@/career/rules/phaseRecord';
import type { BackEnd } from '../BackEnd';
import { defineReasons, refuse } from '../http/reasons';

export interface CareerPart {
  id: number;
  type: PartType;
  usesLeft: number;
  equipped: boolean;
}

/** Of those that are worn out, only the latest are shown. */
const SPENT_SHOWN = 6;

const reason = defineReasons({ 'career.partGone': 'Essa peça não está mais na sua lista.' });

/** All that the account ever had, the newest first. */
export function partsOf({ store }: BackEnd, accountId: number): CareerPart[] {
  return store.all<CareerPart>`SELECT * FROM career_parts WHERE account_id = ${accountId} ORDER BY id DESC`;
}

export function withoutLongSpent(parts: readonly CareerPart[]): CareerPart[] {
  const longSpent = parts.filter(({ usesLeft }) => usesLeft === 0).slice(SPENT_SHOWN);
  return parts.filter((part) => !longSpent.includes(part));
}

export function addPart({ store }: BackEnd, accountId: number, type: PartType): void {
  store.insert('career_parts', { accountId, type, usesLeft: CARREIRA_PECAS[type].usos, equipped: false });
}

/** Puts a part into its slot, or leaves that empty. */
export function equipPart(backEnd: BackEnd, accountId: number, slot: PartSlot, id: string): void {
  const { store } = backEnd;
  const ofSlot = partsOf(backEnd, accountId).filter(({ type }) => CARREIRA_PECAS[type].slot === slot);
  const chosen = ofSlot.find((part) => String(part.id) === id && part.usesLeft > 0);
  if (id && !chosen) throw refuse(reason('career.partGone'), { status: 404 });
  for (const part of ofSlot) store.update('career_parts', part.id, { equipped: part === chosen });
}

/** One run more. A part that is worn out leaves the car. */
export function wearParts({ store }: BackEnd, accountId: number, ids: readonly number[]): void {
  for (const id of ids) {
    store.run`
      UPDATE career_parts SET uses_left = MAX(0, uses_left - 1), equipped = equipped AND uses_left > 1
      WHERE id = ${id} AND account_id = ${accountId}`;
  }
}

export function effectsOf(parts: readonly CareerPart[]): PartEffects {
  return Object.assign({}, ...parts.map(({ type }) => CARREIRA_PECAS[type].efeito));
}

export function tellWear({ type, usesLeft }: CareerPart): WornPart {
  const { nome, usos } = CARREIRA_PECAS[type];
  return { t: type, nome, left: usesLeft, max: usos };
}

export function tellPart(part: CareerPart): CarreiraPosse {
  const st = part.usesLeft > 0 ? 'boa' : 'gasta';
  return { ...tellWear(part), id: String(part.id), slot: CARREIRA_PECAS[part.type].slot, st };
}
