// What it costs to jump about in a long replay.
import { encodeReplay } from '@/replay/file/replayCodec';
import { listReplays, saveReplay } from '@/replay/file/replayStore';
import { seek } from '@/replay/ReplayPlayer';
import { watchSaved } from '@/replay/savedReplay';
import { realNow } from '../BenchClock';
import type { Drive } from '../Drive';
import { madeRace } from '../madeRace';

const RACE_S = 300;
const SEEKS = 20;

/** Each from one end of the race to the other, with the frame that shows it. */
export async function seekCosts(drive: Drive) {
  const { game } = drive;
  const race = madeRace({ seconds: RACE_S });
  await saveReplay(await encodeReplay(race), race.header);
  const [meta] = await listReplays();
  await watchSaved(game, race, meta);
  const { saved } = game.replay;
  if (!saved) throw new Error('The replay does not play.');
  await drive.advance(2);
  drive.clock.realWithinFrame = true;
  const ms: number[] = [];
  for (let nth = 0; nth < SEEKS; nth++) {
    const startedAt = realNow();
    seek(saved.sr, nth % 2 === 0 ? RACE_S - 10 - nth : 5 + nth);
    await drive.frame(true);
    ms.push(realNow() - startedAt);
    await drive.advance(0.5);
  }
  return { ms, bytes: meta.size };
}
