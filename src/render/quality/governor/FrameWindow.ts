/** A second and a half of frames, and what they say: whether the game keeps up, and what holds it back. */
import { SampleList } from './SampleList';

/** What limits the frame; "misto" is both, "?" unknown. */
export type FrameBound = 'cpu' | 'gpu' | 'misto' | '?';

/** Times are in ms. `iv`, `cpu` and `gpu` are 75th percentiles, so that a few hitches decide nothing. */
export interface WindowVerdict {
  now: number;
  target: number;
  seconds: number;
  mean: number;
  iv: number;
  cpu: number;
  /** Null where the GPU's time is not known. */
  gpu: number | null;
  /** Without GPU times both can hold. */
  gpuLimited: boolean;
  cpuLimited: boolean;
  bound: FrameBound;
}

const WINDOW = { capacity: 512, lengthMs: 1500, fewestFrames: 8, fewestGpuTimes: 5, percentile: 0.75 } as const;
/** Shares of the target interval, unless named otherwise. */
const BLAME = { gpuLimits: 0.5, gpuAlone: 0.7, gpuAloneOfCpu: 0.9, cpuLimits: 0.8, idleOfInterval: 0.5 } as const;

export class FrameWindow {
  private readonly iv = new SampleList(WINDOW.capacity);
  private readonly cpu = new SampleList(WINDOW.capacity);
  private readonly gpu = new SampleList(WINDOW.capacity);
  private sumMs = 0;

  /** Answers whether the window is complete. */
  add(frame: { iv: number; cpu: number; gpu: SampleList }): boolean {
    this.iv.add(frame.iv);
    this.cpu.add(frame.cpu);
    this.gpu.addAll(frame.gpu);
    this.sumMs += frame.iv;
    return this.sumMs >= WINDOW.lengthMs && this.iv.count >= WINDOW.fewestFrames;
  }

  clear(): void {
    this.iv.clear();
    this.cpu.clear();
    this.gpu.clear();
    this.sumMs = 0;
  }

  /** Judges the frames so far and begins the next window. */
  close(target: number, now: number): WindowVerdict {
    const iv = this.iv.percentile(WINDOW.percentile);
    const cpu = this.cpu.percentile(WINDOW.percentile);
    const gpu = this.gpu.count >= WINDOW.fewestGpuTimes ? this.gpu.percentile(WINDOW.percentile) : null;
    const times = { now, target, seconds: this.sumMs / 1000, mean: this.sumMs / this.iv.count, iv, cpu, gpu };
    this.clear();
    return { ...times, ...(gpu === null ? blameByCpu(cpu, iv, target) : blameByGpu(gpu, cpu, target)) };
  }
}

type Blame = Pick<WindowVerdict, 'gpuLimited' | 'cpuLimited' | 'bound'>;

function blameByGpu(gpu: number, cpu: number, target: number): Blame {
  if (gpu <= BLAME.gpuLimits * target) return { gpuLimited: false, cpuLimited: true, bound: 'cpu' };
  const alone = gpu > BLAME.gpuAlone * target && gpu > BLAME.gpuAloneOfCpu * cpu;
  return { gpuLimited: true, cpuLimited: false, bound: alone ? 'gpu' : 'misto' };
}

/** A frame that the script does not fill must have waited for the GPU. */
function blameByCpu(cpu: number, iv: number, target: number): Blame {
  const cpuLimited = cpu >= BLAME.cpuLimits * target;
  return { gpuLimited: !cpuLimited || cpu < BLAME.idleOfInterval * iv, cpuLimited, bound: cpuLimited ? 'cpu' : '?' };
}
