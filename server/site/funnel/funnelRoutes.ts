// Where every page reports how far its device has come. Nobody reads the answer.
import * as v from 'valibot';
import { STARTERS } from '@/cars/owned/starters';
import { ONCE_STEPS, OTHER_STEPS } from '@/site/funnelTable';
import { wholeNumber } from '../../http/fields';
import { route } from '../../http/route';
import { DAY_MS, SECOND_MS } from '../../time/calendar';
import { isKnownDevice, noteStep } from './funnelDevices';
import { campaignField, originField } from './originFields';

const LARGEST_REPORT_BYTES = 4096;
/** From one address. */
const NEW_DEVICES = { max: 2000, perMs: DAY_MS } as const;

export const funnelRoutes = {
  'POST /api/fx': route({
    access: 'anyone',
    maxBytes: LARGEST_REPORT_BYTES,
    body: v.object({
      step: v.picklist([...ONCE_STEPS, ...OTHER_STEPS]),
      dev: v.pipe(v.string(), v.regex(/^[a-z0-9]{10,32}$/)),
      seg: originField,
      utm: campaignField,
      /** How long the game took to start. */
      ms: v.optional(wholeNumber(0, DAY_MS)),
      /** How long the first race was, in seconds. */
      s: v.optional(wholeNumber(0, DAY_MS / SECOND_MS)),
      /** The first car. */
      m: v.fallback(v.optional(v.picklist(STARTERS.map(({ model }) => model))), undefined),
    }),
    handle({ backEnd, body: { ms, s, m: car, ...report }, address }) {
      const isWelcome = isKnownDevice(backEnd, report.dev) || backEnd.tally.takeFrom(address, NEW_DEVICES, 'funnel');
      if (isWelcome) noteStep(backEnd, { ...report, car, took: ms ?? (s === undefined ? undefined : s * SECOND_MS) });
      return {};
    },
  }),
};
