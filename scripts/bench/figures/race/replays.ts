// The replays: what the recorders take of a frame, whether half an hour of recording holds more than five minutes of it,
// how large a stored race is, and how long a seek across it takes.
import { setFlagsFromString } from 'node:v8';
import { runInNewContext } from 'node:vm';
import { seededRandom, withRandom } from '@/base/seededGenerators';
import { ReplayMarks } from '@/core/effects/replayMarks';
import { captureFrame, clearReplay, InstantReplay, tickReplay } from '@/replay/instant/InstantReplay';
import { RoadCast } from '@/replay/instant/RoadCast';
import { CrowdedRoad } from '../../../../tests/support/driving/crowdedRoad';
import { installCanvas } from '../../../../tests/support/standIns/canvas';
import type { frameCosts } from '../../../../workbench/game/measures/measurements';
import type { seekCosts } from '../../../../workbench/game/measures/replayMeasures';
import { withStudio } from '../../../browser/studio';
import { type Measure, percentile } from '../../figure';
import { measure, type ReportOf, SCRIPT_MS } from './frame';

const STEPS_A_MINUTE = 3600;
const RUN = { settledAfterMin: 5, min: 30 } as const;
const DT = 1 / 60;

function heapKiB(): number {
  // The flag does not add `gc` to a context that already exists, hence the new one, whose `gc` is
  // taken out and called. Without a collection, garbage would count as growth.
  setFlagsFromString('--expose-gc');
  runInNewContext('gc')();
  return process.memoryUsage().heapUsed / 1024;
}

/** Half an hour of traffic, pursuits, rivals and roadblocks. Answers by how much the heap has grown after its start. */
function longRun(recording: boolean): number {
  const road = new CrowdedRoad(1, false);
  const homes = [road.traffic.group, road.rivals.group, road.blitz.group];
  road.blitz.batchParent = road.traffic.group;
  const host = { onCrash() {}, onSound() {}, onEnd() {} };
  // Made in both runs, so that the recording itself is what tells them apart.
  const replay = new InstantReplay(new RoadCast(homes, road.rivals), host);
  const marks = new ReplayMarks();
  clearReplay(replay);
  // Each call drives on with the same road and replay: first 5 * 3600 = 18,000 steps, then 25 *
  // 3600 = 90,000.
  const drive = (minutes: number) => {
    for (let step = 0; step < minutes * STEPS_A_MINUTE; step++) {
      road.step(DT);
      // `tickReplay` has to run in each recorded step, as it is given the time that passed; its
      // answer decides whether this step is captured.
      if (recording && tickReplay(replay, DT, marks)) captureFrame(replay, marks);
    }
    return heapKiB();
  };
  const settled = drive(RUN.settledAfterMin);
  // What was reached in the first five minutes is taken off: 50,000 KiB then and 50,300 at the end
  // are a growth of 300.
  return drive(RUN.min - RUN.settledAfterMin) - settled;
}

export default (async () => {
  installCanvas();
  // Both runs start from seed 1 and are over before the studio opens, so what it keeps in this
  // process is not in their heaps.
  const [bare, recorded] = [false, true].map((recording) => withRandom(seededRandom(1), () => longRun(recording)));
  const minutes = `minute ${RUN.settledAfterMin} to ${RUN.min}`;
  return withStudio(async (studio) => {
    // `recorders` is what sets this apart from the medium frames in frame.ts. The script limits
    // are the same, so the recorders have no allowance of their own.
    const params = { what: 'frames', tier: 'medium', zone: 'city', recorders: 1 };
    const { ms } = await measure<ReportOf<typeof frameCosts>>(studio, params);
    const seeks = await measure<ReportOf<typeof seekCosts>>(studio, { what: 'seek', tier: 'medium' });
    return [
      { name: 'both recorders: script, median', value: percentile(ms, 0.5), unit: 'ms', budget: SCRIPT_MS.median },
      { name: 'both recorders: script, 99 %', value: percentile(ms, 0.99), unit: 'ms', budget: SCRIPT_MS.worst },
      { name: `heap grown from ${minutes} of a run`, value: recorded, unit: 'KiB' },
      { name: 'the same without the recorder', value: bare, unit: 'KiB' },
      { name: 'a race of five minutes and four cars', value: seeks.bytes / 1024, unit: 'KiB' },
      { name: 'a seek across it, median', value: percentile(seeks.ms, 0.5), unit: 'ms' },
      { name: 'a seek across it, slowest', value: Math.max(...seeks.ms), unit: 'ms' },
    ];
  });
}) satisfies Measure;
