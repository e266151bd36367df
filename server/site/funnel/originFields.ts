// Schemas of what a page says about where its visitor came from.
import * as v from 'valibot';
import { CAMPAIGN_KEYS, LANDINGS, LONGEST_VALUE, PLATFORMS } from '@/site/funnelTable';
import { text } from '../../http/fields';

const value = text(LONGEST_VALUE);

export const originField = v.object({
  src: value,
  cmp: value,
  set: value,
  ad: value,
  plt: v.picklist(PLATFORMS),
  land: v.picklist(LANDINGS),
});

/** Nothing that matters fails for it. */
export const campaignField = v.fallback(
  v.optional(v.object(v.entriesFromList(CAMPAIGN_KEYS, v.optional(value)))),
  undefined,
);
