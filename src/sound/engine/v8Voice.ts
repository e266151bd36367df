/** The main thread's side of the V8 kit: loading its processor onto the audio thread, and making voices of it. */
import { getOrMake } from '@/base/collections/getOrMake';
import { patientImport } from '@/base/loading/patientImport';
import { clamp, lerp } from '@/base/maths';
import { chain, gainNode } from '../graph/nodes';
import { V8_IDLE, V8_PROCESSOR, V8_TOP } from './V8Core';

export interface V8Voice {
  readonly node: AudioWorkletNode;
  readonly gain: GainNode;
  readonly rpm: AudioParam;
  readonly load: AudioParam;
}

/** The kit lingers in its low revs, where it sounds best. */
const RPM_CURVE = 1.7;
/** The core grows louder with its revs; this evens it out. */
const GAIN = { idle: 2, fallPerRpm: 2.5 } as const;

const loads = new WeakMap<BaseAudioContext, Promise<void>>();
const ready = new WeakSet<BaseAudioContext>();

/** Tried once for a context. Never rejects: without the processor, the oscillators go on playing. */
export function loadV8Worklet(ctx: BaseAudioContext): Promise<void> {
  return getOrMake(loads, ctx, () => addProcessor(ctx).catch((error: unknown) => giveUp(ctx, error)));
}

async function addProcessor(ctx: BaseAudioContext): Promise<void> {
  if (!ctx.audioWorklet) return;
  const { default: url } = await import('./v8Processor?worker&url');
  await patientImport(() => ctx.audioWorklet.addModule(url), [url]);
  ready.add(ctx);
}

function giveUp(ctx: BaseAudioContext, error: unknown): void {
  ready.delete(ctx);
  console.warn('[kit 03:33] sem o motor V8', error);
}

export function v8Ready(ctx: BaseAudioContext): boolean {
  return ready.has(ctx);
}

/** A silent voice into `out`; null while the processor is not there. */
export function v8Voice(out: AudioNode, seed: number): V8Voice | null {
  const ctx = out.context;
  if (!v8Ready(ctx)) return null;
  try {
    const options = { numberOfInputs: 0, outputChannelCount: [1], processorOptions: { seed } };
    const node = new AudioWorkletNode(ctx, V8_PROCESSOR, options);
    const rpm = node.parameters.get('rpm');
    const load = node.parameters.get('load');
    if (!rpm || !load) throw new Error('the processor lacks its parameters');
    const gain = gainNode(ctx, 0);
    chain(node, gain, out);
    return { node, gain, rpm, load };
  } catch (error) {
    // It would fail again in every frame.
    giveUp(ctx, error);
    return null;
  }
}

export function dropV8Voice({ node, gain }: V8Voice): void {
  node.port.postMessage('stop');
  node.disconnect();
  gain.disconnect();
}

/** The kit's turns per minute at the car's revs, 0 to 1. */
export function v8RpmOf(rpm: number): number {
  return lerp(V8_IDLE, V8_TOP, clamp(rpm, 0, 1) ** RPM_CURVE);
}

export function v8GainOf(rpm: number): number {
  return GAIN.idle / (1 + GAIN.fallPerRpm * clamp(rpm, 0, 1));
}
