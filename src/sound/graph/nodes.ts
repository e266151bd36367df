/** Short ways to make and join audio nodes, so that a voice reads as its signal path. */

/** An exponential ramp can neither start from zero nor reach it. */
export const SILENCE = 0.0001;

/** A stereo panner or, where the platform has none, a plain gain without `pan`. */
export type Panner = AudioNode & { readonly pan?: AudioParam };

export type Wave = Exclude<OscillatorType, 'custom'>;

export function gainNode(ctx: BaseAudioContext, level: number): GainNode {
  const node = ctx.createGain();
  node.gain.value = level;
  return node;
}

export function filterNode(ctx: BaseAudioContext, type: BiquadFilterType, hz: number, q = 1): BiquadFilterNode {
  const node = ctx.createBiquadFilter();
  node.type = type;
  node.frequency.value = hz;
  // Once in three milliseconds is enough: a cutoff on the move would otherwise be worked out anew for every sample.
  node.frequency.automationRate = 'k-rate';
  node.Q.value = q;
  return node;
}

export function pannerNode(ctx: BaseAudioContext, pan = 0): Panner {
  if (typeof ctx.createStereoPanner !== 'function') return ctx.createGain();
  const node = ctx.createStereoPanner();
  node.pan.value = pan;
  return node;
}

/** Not started. */
export function oscillatorNode(ctx: BaseAudioContext, wave: Wave, hz: number): OscillatorNode {
  const node = ctx.createOscillator();
  node.type = wave;
  node.frequency.value = hz;
  return node;
}

export function runningOscillator(ctx: BaseAudioContext, wave: Wave, hz: number): OscillatorNode {
  const node = oscillatorNode(ctx, wave, hz);
  node.start();
  return node;
}

/** Not started. */
export function bufferSource(ctx: BaseAudioContext, buffer: AudioBuffer, rate = 1): AudioBufferSourceNode {
  const node = ctx.createBufferSource();
  node.buffer = buffer;
  node.playbackRate.value = rate;
  return node;
}

export function runningLoop(ctx: BaseAudioContext, buffer: AudioBuffer, offset = 0): AudioBufferSourceNode {
  const node = bufferSource(ctx, buffer);
  node.loop = true;
  node.start(0, offset);
  return node;
}

export function monoBuffer(ctx: BaseAudioContext, samples: Float32Array): AudioBuffer {
  const buffer = ctx.createBuffer(1, Math.max(1, samples.length), ctx.sampleRate);
  buffer.getChannelData(0).set(samples);
  return buffer;
}

export function whiteNoise(ctx: BaseAudioContext, seconds: number, random: () => number): AudioBuffer {
  const buffer = ctx.createBuffer(1, Math.round(seconds * ctx.sampleRate), ctx.sampleRate);
  const samples = buffer.getChannelData(0);
  for (let i = 0; i < samples.length; i++) samples[i] = random() * 2 - 1;
  return buffer;
}

/** A wave shaper's curve: `shape` sampled from -1 to 1. */
export function shaperCurve(points: number, shape: (x: number) => number): Float32Array<ArrayBuffer> {
  return Float32Array.from({ length: points }, (_, i) => shape((2 * i) / (points - 1) - 1));
}

/** Connects each node to the next. */
export function chain(...nodes: AudioNode[]): void {
  for (let i = 1; i < nodes.length; i++) nodes[i - 1].connect(nodes[i]);
}

/** Takes a one-shot out of the graph when its source has ended. */
export function disconnectAtEnd(source: AudioScheduledSourceNode, ...nodes: AudioNode[]): void {
  source.addEventListener('ended', () => {
    source.disconnect();
    for (const node of nodes) node.disconnect();
  });
}

/** Cancels what is scheduled after `time`, and stays at the present value. */
export function holdParam(param: AudioParam, time: number): void {
  const { value } = param;
  param.cancelScheduledValues(time);
  param.setValueAtTime(value, time);
}

export function rampBetween(param: AudioParam, from: number, to: number, start: number, seconds: number): void {
  param.setValueAtTime(from, start);
  param.exponentialRampToValueAtTime(to, start + seconds);
}

/** The envelope of anything struck: up to the peak, then dying away until `seconds` after the start. */
export function strike(gain: AudioParam, start: number, peak: number, attack: number, seconds: number): void {
  rampBetween(gain, SILENCE, Math.max(SILENCE, peak), start, attack);
  gain.exponentialRampToValueAtTime(SILENCE, start + seconds);
}
