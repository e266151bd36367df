// A frame of a streamer's race while viewers are as busy as they get: the script budget is that of any other race.
import type { frameCosts } from '../../../../workbench/game/measures/measurements';
import { withStudio } from '../../../browser/studio';
import { type Measure, percentile } from '../../figure';
import { measure, type ReportOf, SCRIPT_MS } from './frame';

const EVENTS_PER_SECOND = 50;

export default (() =>
  withStudio(async (studio) => {
    const params = { what: 'frames', tier: 'medium', zone: 'city', events: EVENTS_PER_SECOND };
    const { ms } = await measure<ReportOf<typeof frameCosts>>(studio, params);
    const busy = `${EVENTS_PER_SECOND} events a second`;
    return [
      { name: `${busy}: script, median`, value: percentile(ms, 0.5), unit: 'ms', budget: SCRIPT_MS.median },
      { name: `${busy}: script, 99 %`, value: percentile(ms, 0.99), unit: 'ms', budget: SCRIPT_MS.worst },
    ];
  })) satisfies Measure;
