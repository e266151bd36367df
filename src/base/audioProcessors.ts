/** Brings the game's own processors onto the audio thread. */
import { getOrMake } from '@/base/collections/getOrMake';
import { patientImport } from '@/base/loading/patientImport';

/** Answers whether the processor can be used on that context. It is loaded once for each, again after a failure, and never throws. */
export type ProcessorLoad = (ctx: BaseAudioContext) => Promise<boolean>;

/** @param importUrl answers the script's address: `() => import('./thing?worker&url')` */
export function processorLoader(importUrl: () => Promise<{ default: string }>): ProcessorLoad {
  const loads = new WeakMap<BaseAudioContext, Promise<boolean>>();
  const load = async (ctx: BaseAudioContext): Promise<boolean> => {
    const isThere = await addProcessor(ctx, importUrl);
    if (!isThere) loads.delete(ctx);
    return isThere;
  };
  return (ctx) => getOrMake(loads, ctx, load);
}

/** A node of a loaded processor that takes one channel and gives one, as a microphone's voice passes through it. */
export function monoProcessor(ctx: BaseAudioContext, name: string, options: AudioWorkletNodeOptions): AudioWorkletNode {
  return new AudioWorkletNode(ctx, name, {
    numberOfInputs: 1,
    numberOfOutputs: 1,
    outputChannelCount: [1],
    channelCount: 1,
    channelCountMode: 'explicit',
    channelInterpretation: 'discrete',
    ...options,
  });
}

async function addProcessor({ audioWorklet }: BaseAudioContext, importUrl: () => Promise<{ default: string }>) {
  if (!audioWorklet || typeof AudioWorkletNode !== 'function') return false;
  try {
    const { default: url } = await importUrl();
    await patientImport(() => audioWorklet.addModule(url), [url]);
    return true;
  } catch (error) {
    console.warn('[áudio] sem o processador', error);
    return false;
  }
}
