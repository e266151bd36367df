// A full online room on the page: what its cars cost beside a solo run, how they arrive, whether strangers are
// forgotten when they leave, and how far a car is drawn from where it really is.
import { randRange } from '@/base/maths';
import { seededRandom, withRandom } from '@/base/seededGenerators';
import { feedRemoteState, RemoteMotion, stepRemoteDisplay } from '@/online/cars/motion/remoteSmoothing';
import { stateRate } from '@/online/relay/relayTuning';
import type { frameCosts } from '../../../../workbench/game/measures/measurements';
import type { resourcesOverStrangers, roomArrival } from '../../../../workbench/game/measures/roomMeasures';
import { type Studio, withStudio } from '../../../browser/studio';
import { type Figure, type Measure, percentile } from '../../figure';
import { FRAME_BUDGETS, measure, type ReportOf, SCRIPT_MS } from './frame';

const FULL_ROOM = 16;
/** Each car has a plate, lamps, a tag and stripes of its own, which share no draw. */
const ROOM_BUDGETS = { ...FRAME_BUDGETS, low: { ...FRAME_BUDGETS.low, calls: 100 } };
const MOST_DRAWN = { usual: 8, lite: 4 } as const;
/** A build's slices stay under 8 ms. The rest is the frame itself, and a software GPU that links the new programs. */
const LONGEST_FRAME_MS = 40;
/** Of textures, geometries or megabytes: less than a hundredth of what as many strangers bring. */
const MOST_GAINED = 5;

/** Each way, in ms; the jitter is a quarter of it. */
const LINK_DELAYS = [20, 60, 120, 200];
const DRIVE = { seconds: 60, settles: 5, frame: 1 / 60 } as const;

async function costFigures(studio: Studio, tier: keyof typeof ROOM_BUDGETS): Promise<Figure[]> {
  const costs = await measure<ReportOf<typeof frameCosts>>(studio, {
    what: 'frames',
    tier,
    zone: 'city',
    room: FULL_ROOM,
  });
  const { calls, triangles } = ROOM_BUDGETS[tier];
  const name = `a full room, ${tier}`;
  return [
    { name: `${name}: draw calls, at most`, value: Math.max(...costs.calls), unit: '', budget: calls },
    { name: `${name}: triangles, at most`, value: Math.max(...costs.triangles), unit: '', budget: triangles },
    { name: `${name}: script, median`, value: percentile(costs.ms, 0.5), unit: 'ms', budget: SCRIPT_MS.median },
    { name: `${name}: script, 99 %`, value: percentile(costs.ms, 0.99), unit: 'ms', budget: SCRIPT_MS.worst },
  ];
}

async function arrivalFigures(studio: Studio, mode: keyof typeof MOST_DRAWN): Promise<Figure[]> {
  const lite = Number(mode === 'lite');
  const { drawn, built, faded, late, ms } = await measure<ReportOf<typeof roomArrival>>(studio, { what: 'room', lite });
  if (!built || !faded) throw new Error('No car was built, or none was in the way.');
  for (const program of late) console.error(`Compiled by a draw: ${program}`);
  const name = `fifteen cars arrive (${mode})`;
  return [
    { name: `${name}: drawn, at most`, value: drawn, unit: '', budget: MOST_DRAWN[mode] },
    { name: `${name}: programs compiled by a draw`, value: late.length, unit: '', budget: 0 },
    {
      name: `${name}: frame with its slice of building, 99 %`,
      value: percentile(ms, 0.99),
      unit: 'ms',
      budget: LONGEST_FRAME_MS,
    },
  ];
}

async function strangerFigures(studio: Studio): Promise<Figure[]> {
  const { before, after } = await measure<ReportOf<typeof resourcesOverStrangers>>(studio, { what: 'strangers' });
  const gained = (what: keyof typeof after, unit: string): Figure => ({
    name: `gained by the last 300 of 600 strangers: ${what}`,
    value: after[what] - before[what],
    unit,
    budget: MOST_GAINED,
  });
  return [gained('geometries', ''), gained('textures', ''), gained('heapMb', 'MB')];
}

/** Between 40 and 60 m/s, weaving over a lane. */
const truth = (t: number) => ({ d: 50 * t - 10 * Math.cos(t), v: 50 + 10 * Math.sin(t), x: 2 * Math.sin(t) });

/** How far a car of a full room is drawn from where it is, in metres. */
function errorsOver(delayMs: number): number[] {
  const delay = delayMs / 1000;
  const car = new RemoteMotion(truth(0).d, 0);
  const errors: number[] = [];
  let sentAt = 0;
  let arrival = 2 * delay;
  for (let t = 0; t < DRIVE.seconds; t += DRIVE.frame) {
    while (arrival <= t) {
      const state = { ...truth(sentAt), l: delayMs, ka: arrival - sentAt };
      feedRemoteState(car, arrival, state, true, true, delay);
      sentAt += 1 / stateRate(FULL_ROOM, 60, 0);
      arrival = Math.max(arrival, sentAt + 2 * delay + randRange(-delay / 4, delay / 4));
    }
    stepRemoteDisplay(car, t, DRIVE.frame, true, false);
    if (t > DRIVE.settles) errors.push(Math.abs(car.vis.d - truth(t).d));
  }
  return errors;
}

function delayFigures(): Figure[] {
  return withRandom(seededRandom(1), () =>
    LINK_DELAYS.map((delayMs) => ({
      name: `error of a drawn car at ${delayMs} ms each way, 99 %`,
      value: percentile(errorsOver(delayMs), 0.99),
      unit: 'm',
    })),
  );
}

export default (() =>
  withStudio(async (studio) => [
    ...(await costFigures(studio, 'medium')),
    ...(await costFigures(studio, 'low')),
    ...(await arrivalFigures(studio, 'usual')),
    ...(await arrivalFigures(studio, 'lite')),
    ...(await strangerFigures(studio)),
    ...delayFigures(),
  ])) satisfies Measure;
