/** What never stops in a terror stretch: a drone that beats slowly, and a wind that wanders. */
import { chain, filterNode, gainNode, runningLoop, runningOscillator } from '@/sound/graph/nodes';
import type { HorrorGraph } from './HorrorGraph';

const DRONE = { sawHz: 41, sineHz: 41.7, lowpassHz: 180, level: 0.2 } as const;
const WIND = { hz: 420, q: 0.8, level: 0.09, gainTau: 0.5, hzTau: 0.6 } as const;
/** The wind's slow turns: levels and Hz from `least` to `least + more`, at these rates a second. */
const TURNS = {
  level: { least: 0.06, more: 0.09, rates: [0.37, 0.11] },
  hz: { least: 300, more: 260, rate: 0.23 },
} as const;

export class TerrorLoops {
  private readonly sources: readonly AudioScheduledSourceNode[];
  private readonly nodes: readonly AudioNode[];
  private readonly wind: GainNode;
  private readonly windBand: BiquadFilterNode;

  constructor({ ctx, noise, bus }: HorrorGraph) {
    const saw = runningOscillator(ctx, 'sawtooth', DRONE.sawHz);
    const sine = runningOscillator(ctx, 'sine', DRONE.sineHz);
    const low = filterNode(ctx, 'lowpass', DRONE.lowpassHz);
    const drone = gainNode(ctx, DRONE.level);
    saw.connect(low);
    chain(sine, low, drone, bus);

    const air = runningLoop(ctx, noise);
    this.windBand = filterNode(ctx, 'bandpass', WIND.hz, WIND.q);
    this.wind = gainNode(ctx, WIND.level);
    chain(air, this.windBand, this.wind, bus);
    this.sources = [saw, sine, air];
    this.nodes = [...this.sources, low, drone, this.windBand, this.wind];
  }

  /** `clock` is how long the stretch has lasted, in seconds. */
  update(clock: number): void {
    const now = this.wind.context.currentTime;
    const { level, hz } = TURNS;
    const gust = 0.5 + 0.5 * Math.sin(level.rates[0] * clock) * Math.sin(level.rates[1] * clock);
    const turn = 0.5 + 0.5 * Math.sin(hz.rate * clock);
    this.wind.gain.setTargetAtTime(level.least + level.more * gust, now, WIND.gainTau);
    this.windBand.frequency.setTargetAtTime(hz.least + hz.more * turn, now, WIND.hzTau);
  }

  stop(): void {
    for (const source of this.sources) source.stop();
    for (const node of this.nodes) node.disconnect();
  }
}
