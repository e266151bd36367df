/** The audio thread's entry: one V8 core for each node, driven by `rpm` and `load` until any message stops it. */
import { V8_IDLE, V8_PROCESSOR, V8Core } from './V8Core';

declare const sampleRate: number;
declare const AudioWorkletProcessor: new () => { readonly port: MessagePort };
declare function registerProcessor(name: string, processor: typeof V8Processor): void;

class V8Processor extends AudioWorkletProcessor {
  static readonly parameterDescriptors = [
    { name: 'rpm', defaultValue: V8_IDLE, minValue: 300, maxValue: 6000, automationRate: 'k-rate' },
    { name: 'load', defaultValue: 0, minValue: 0, maxValue: 1, automationRate: 'k-rate' },
  ];

  private readonly core: V8Core;
  private running = true;

  constructor(options?: { processorOptions?: { seed?: number } }) {
    super();
    this.core = new V8Core(sampleRate, options?.processorOptions?.seed);
    // The content is ignored; `dropV8Voice` posts its message for this.
    this.port.onmessage = () => {
      this.running = false;
    };
  }

  /**
   * Both parameters are k-rate, so their arrays hold one value for the whole block. The core
   * renders the first channel only, and any others get a copy.
   */
  process(_inputs: unknown, outputs: Float32Array[][], parameters: Record<'rpm' | 'load', Float32Array>): boolean {
    const channels = outputs[0];
    if (channels.length > 0) this.core.process(channels[0], channels[0].length, parameters.rpm[0], parameters.load[0]);
    for (let channel = 1; channel < channels.length; channel++) channels[channel].set(channels[0]);
    // The node has no inputs, so returning false lets the browser retire the processor; while
    // true, it is kept alive even when nothing else refers to it.
    return this.running;
  }
}

registerProcessor(V8_PROCESSOR, V8Processor);
