/** Names a cabin by all that it is built from, so that whoever wants another one finds out by comparing texts. */
import { CAR_SPECS } from '@/cars/catalogue/carCatalogue';
import { rq } from '@/core/graphics/GraphicsState';
import type { CockpitDirector } from '../director/CockpitDirector';
import type { CabinDetail } from '../interior/interiorRecords';
import { lookNow } from '../view/carSpace';

const DETAIL = { high: 'high', medium: 'mid', low: 'low' } as const;

/** The last name asked for and what it was made from: it is asked for in every frame, and seldom changes. */
export class CabinKey {
  text = '';
  model = '';
  stance = '';
  detail: CabinDetail = 'low';
  /** The player's choices count only in the player's own car. */
  changes = -1;
  micro = false;
  watched = false;
}

export function detailOf({ game }: CockpitDirector): CabinDetail {
  return DETAIL[rq(game)];
}

/** Empty for a model that has no cabin. */
export function cabinKey(director: CockpitDirector): string {
  const { watched, game, choices } = director;
  const last = director.cabin.wanted;
  const { model, stance } = lookNow(director);
  const detail = detailOf(director);
  const isWatched = watched.spec !== null;
  const changes = isWatched ? -1 : choices.overrideVer;
  const micro = !isWatched && game.graphics.micro;
  const sameCar = last.model === model && last.stance === stance && last.watched === isWatched;
  if (sameCar && last.detail === detail && last.changes === changes && last.micro === micro) return last.text;

  last.model = model;
  last.stance = stance;
  last.detail = detail;
  last.changes = changes;
  last.micro = micro;
  last.watched = isWatched;
  const own = `${model}|${stance}|${detail}|${changes}${micro ? '|micro' : ''}`;
  last.text = isWatched ? `spec|${model}|${stance}|${detail}` : own;
  if (!CAR_SPECS[model]) last.text = '';
  return last.text;
}
