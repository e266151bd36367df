/** The audio thread's entry of the pitch shifter, whose `ratio` is the factor on the voice's pitch. */
import { PitchShifter } from './PitchShifter';

declare const AudioWorkletProcessor: new () => object;
declare function registerProcessor(name: string, processor: typeof PitchProcessor): void;

class PitchProcessor extends AudioWorkletProcessor {
  static readonly parameterDescriptors = [
    { name: 'ratio', defaultValue: 1, minValue: 0.5, maxValue: 2, automationRate: 'k-rate' },
  ];

  private readonly shifter = new PitchShifter();

  process([input]: Float32Array[][], [output]: Float32Array[][], { ratio }: { ratio: Float32Array }): boolean {
    if (input.length > 0 && output.length > 0) this.shifter.process(input[0], output[0], ratio[0]);
    return true;
  }
}

registerProcessor('voicefx-pitch', PitchProcessor);
