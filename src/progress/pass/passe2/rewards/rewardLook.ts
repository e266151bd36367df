/** Which car stands on the stage for the selected reward, and what it wears. */
import { CAR_SPECS } from '@/cars/catalogue/carCatalogue';
import { exclusiveVariant } from '@/cars/catalogue/exclusiveCars';
import type { CarLook } from '@/cars/look/carLook';
import { lookFrom } from '@/cars/owned/pageLooks';
import type { PassReward } from '../../passRecords';
import type { Passe2Cell, Passe2State } from '../passe2Records';

type Worn = Partial<Pick<CarLook, 'paint' | 'neon' | 'wheels' | 'laser'>>;

/**
 * A kind that is missing here changes nothing on the car. The item "wcol" is the one whose field
 * has another name, wheels.
 */
const WORN = new Map<string, keyof Worn>([
  ['paint', 'paint'],
  ['neon', 'neon'],
  ['wcol', 'wheels'],
  ['laser', 'laser'],
]);
/** The paints of a collection that are no paint of their own. */
const COLLECTION_PAINT = /^paint:col_/;

export interface Selection {
  t: number;
  side: 'prem' | 'free';
}

const knownModel = (id: string | undefined) => (id && Object.hasOwn(CAR_SPECS, id) ? id : null);

/**
 * "neon:blue" becomes { neon: 'blue' }. An unknown kind or a missing id gives an empty look, which
 * can be spread without effect.
 */
function wearing(item = ''): Worn {
  const [kind, id] = item.split(':');
  const field = WORN.get(kind);
  return field && id ? { [field]: id } : {};
}

/** The car under the season's exclusive one, which the last level gives. */
export function exclusiveBase({ cells = [] }: Passe2State): string | null {
  const last = cells.at(-1)?.prem;
  // The last reward may be several in one; then the part marked exclusive counts, or else the
  // reward itself.
  const item = (last?.multi?.find(({ excl }) => excl) ?? last)?.item ?? '';
  const [kind, id] = item.split(':');
  return kind === 'x' ? knownModel(exclusiveVariant(id)?.base) : null;
}

function collectionLook(cells: readonly Passe2Cell[]): Worn {
  const rewards = cells.flatMap(({ free, prem }) => [free, prem, ...(prem.multi ?? [])]);
  const items = rewards.flatMap(({ col, item }) => (col && item && !COLLECTION_PAINT.test(item) ? [item] : []));
  // Later cells win: two neons of the collection leave the one from the higher level.
  return Object.assign({}, ...items.map(wearing));
}

function carOf({ excl, pack, item = '' }: PassReward): string | null {
  const [kind, id] = item.split(':');
  return excl || pack || kind === 'car' || kind === 'x' ? knownModel(id) : null;
}

export function rewardLook(state: Passe2State, { t, side }: Selection, own: CarLook): CarLook | null {
  const { cells = [] } = state;
  // Levels count from 1, so level 1 is cell 0. A 0 must not come in: at(-1) would take the last
  // cell.
  const reward = cells.at(t - 1)?.[side];
  if (!reward) return null;
  const headline = reward.multi?.[0] ?? reward;
  const car = carOf(headline);
  if (car) return lookFrom({ ...CAR_SPECS[car].signature, model: car });
  const model = exclusiveBase(state) ?? own.model;
  // The order matters: the selected item is spread last, so it replaces the piece of the
  // collection in the same field.
  return lookFrom({ model, ...collectionLook(cells), ...wearing(headline.item) });
}
