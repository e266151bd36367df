/** What stands behind the title: the live road where the device can draw it smoothly, and a still of it elsewhere. */
import { sleep } from '@/base/frames';
import { readText, writeText } from '@/base/storage';
import type { BootApi } from '@/flow/start/bootApi';
import { a11yState } from '@/shell/a11y/a11yState';
import { connection, deviceNavigator } from '@/shell/device';
import { loadSettings } from '@/shell/settings/settings';
import type { TitleUi } from './TitleUi';

/** This device has been seen to stutter. */
const STILL_KEY = 'corvena.abStill';
const LITTLE_MEMORY_GB = 2;
const PROBE = { afterMs: 250, forMs: 1500, leastFps: 30, longestGapMs: 100 } as const;

/** `?cena=parada` and `?cena=viva` decide it by hand. */
export function useStillFrame(api: BootApi): boolean {
  const asked = new URLSearchParams(location.search).get('cena');
  if (asked === 'parada' || asked === 'viva') return asked === 'parada';
  const { deviceMemory = Infinity } = deviceNavigator();
  return (
    readText(STILL_KEY) === '1' ||
    api.lowGfx() ||
    deviceMemory <= LITTLE_MEMORY_GB ||
    connection().saveData === true ||
    a11yState.reduceMotion ||
    loadSettings().quality === 'low'
  );
}

/** Watches the live scene for a moment. One that stutters gives way to a still, now and at every later opening. */
export async function probeLive(title: TitleUi): Promise<void> {
  await sleep(PROBE.afterMs);
  const times: number[] = [];
  let wasHidden = document.hidden;
  const noteHidden = (): void => {
    wasHidden = true;
  };
  document.addEventListener('visibilitychange', noteHidden);
  do times.push(await new Promise(requestAnimationFrame));
  while (!title.finished && times[times.length - 1] - times[0] < PROBE.forMs);
  document.removeEventListener('visibilitychange', noteHidden);
  // A page in the background gets no frames, however quick the device is.
  if (title.finished || wasHidden || isSmooth(times)) return;
  writeText(STILL_KEY, '1');
  title.api.pauseScene(true);
  title.showStill(title.api.stillFrame());
}

function isSmooth(times: readonly number[]): boolean {
  const gaps = times.slice(1).map((time, index) => time - times[index]);
  const fps = (gaps.length * 1000) / (times[gaps.length] - times[0]);
  return fps >= PROBE.leastFps && Math.max(...gaps) <= PROBE.longestGapMs;
}
