// The picture of the game that goes with a bug report: how long painting the interface again holds up the page, over
// the menu and over a paused race, and what it weighs.
import { openPlayer, type Player } from '../../../browser/player';
import { withStudio } from '../../../browser/studio';
import { loadWalk } from '../../../browser/walks';
import { type Figure, type Measure, percentile } from '../../figure';

/** A slice ends with the element that passes 12 ms. */
const SLICE_MS = 16;
const PAINTING_MS = { free: 3000, paused: 700 } as const;
const MOST_BYTES = 199_680;

/** In the page. The painter ends a slice by asking for a timer, and begins the next when that fires. */
async function timeShot(isPaused: boolean) {
  const { captureBugShot } = await import('/src/shell/bugShot/bugShot.ts' as string);
  const slices: number[] = [];
  const { setTimeout: plainTimeout } = window;
  let [began, ended, wokenAt] = [0, 0, 0];
  const timeout = (wake: () => void, ms?: number) => {
    if (ms !== 0 || !new Error().stack?.includes('paintPage')) return plainTimeout(wake, ms);
    ended = performance.now();
    if (wokenAt > 0) slices.push(ended - wokenAt);
    began ||= ended;
    return plainTimeout(() => {
      wokenAt = performance.now();
      wake();
    }, 0);
  };
  window.setTimeout = timeout as typeof window.setTimeout;
  const hook = () => {
    began = performance.now();
    return () => {
      ended = performance.now();
    };
  };
  const calledAt = performance.now();
  const shot = await captureBugShot([], isPaused ? hook : undefined);
  // A small page is painted before the second slice has begun: then it is the whole capture that counts.
  if (!isPaused && slices.length === 0) [began, ended] = [calledAt, performance.now()];
  window.setTimeout = plainTimeout;
  return { slices, paintingMs: ended - began, bytes: Number(shot?.blob.size) };
}

async function figuresOf({ page }: Player, place: string, isPaused: boolean): Promise<Figure[]> {
  const { slices, paintingMs, bytes } = await page.evaluate(timeShot, isPaused);
  const budget = isPaused ? PAINTING_MS.paused : PAINTING_MS.free;
  const name = `a bug's picture of the ${place}`;
  const slice = { name: `${name}: slice of painting, median`, value: percentile(slices, 0.5), unit: 'ms' };
  return [
    ...(slices.length === 0 ? [] : [{ ...slice, budget: SLICE_MS }]),
    { name: `${name}: painting${isPaused ? ' in one go' : ''}`, value: paintingMs, unit: 'ms', budget },
    { name: `${name}: size`, value: bytes, unit: 'bytes', budget: MOST_BYTES },
  ];
}

export default (() =>
  withStudio(async (studio) => {
    const player = await openPlayer(studio, { width: 844, height: 390, touch: true });
    const menu = await figuresOf(player, 'menu', false);
    await (await loadWalk('drive.pause'))(player, studio);
    return [...menu, ...(await figuresOf(player, 'paused race', true))];
  })) satisfies Measure;
