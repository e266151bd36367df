/** What the game tells the renderer's governor, and the GPU times that the renderer gathers for it. */
import { lastHeavy, perfLogSwitch } from '@/base/perfLog';
import type { GameRenderer } from '@/render/GameRenderer';
import { type AdaptFrame, feedFrame, quietAuto, restoreAuto, setRacing } from './AutoResolution';
import { SampleList } from './SampleList';

const MOST_GPU_TIMES = 16;

/** Each reader has a list of its own, since taking empties it. */
export class GpuTimes {
  readonly gpuNew = new SampleList(MOST_GPU_TIMES);
  readonly gpuPanel = new SampleList(MOST_GPU_TIMES);
  readonly gpuOut = new SampleList(MOST_GPU_TIMES);
}

export function gatherGpuTimes({ gpu, gpuTimes }: GameRenderer): void {
  const arrived = gpu.take();
  gpuTimes.gpuNew.addAll(arrived);
  if (perfLogSwitch.on) gpuTimes.gpuPanel.addAll(arrived);
}

/** The times since the last call, for the governor. The list is reused by the next take of either kind. */
export function takeGpu({ gpuTimes }: GameRenderer): SampleList {
  return gpuTimes.gpuOut.takeFrom(gpuTimes.gpuNew);
}

export function takeGpuPanel({ gpuTimes }: GameRenderer): SampleList {
  return gpuTimes.gpuOut.takeFrom(gpuTimes.gpuPanel);
}

export function adapt({ auto }: GameRenderer, frame: AdaptFrame, racing: boolean): void {
  setRacing(auto, racing, frame.now);
  feedFrame(auto, frame, lastHeavy.at);
}

export function adaptHeavy({ auto }: GameRenderer, heavy: boolean): void {
  auto.heavy = heavy;
}

/** The next frames say nothing about the device. */
export function adaptQuiet({ auto }: GameRenderer, ms: number): void {
  quietAuto(auto, ms, performance.now());
}

/** `reason` goes into the governor's log. */
export function adaptRestore({ auto }: GameRenderer, reason: string, soft = false): void {
  restoreAuto(auto, reason, performance.now(), soft);
}
