/** The sound of each voice effect, as a piece of audio graph: a balloon, an aquarium, a megaphone, a robot, a bucket. */
import { monoProcessor, processorLoader } from '@/base/audioProcessors';
import {
  chain,
  disconnectAtEnd,
  filterNode,
  gainNode,
  oscillatorNode,
  runningOscillator,
  shaperCurve,
} from '@/sound/graph/nodes';

/**
 * The caller connects the voice to `input` and `output` to its own graph. Both may be the same
 * node.
 */
export interface VoiceEffect {
  readonly input: AudioNode;
  readonly output: AudioNode;
  /**
   * Cuts the connections that leave the effect's nodes. The one that leads into `input` belongs to
   * the caller, who has to undo it.
   */
  dispose(): void;
}

/**
 * An effect that must first load something answers a promise, so callers await the result in
 * either case.
 */
type Build = (ctx: BaseAudioContext) => VoiceEffect | Promise<VoiceEffect>;

/**
 * Eight semitones up, a factor of about 1.59, which lies within the 0.5 to 2 that the processor
 * accepts.
 */
const HELIUM_RATIO = 2 ** (8 / 12);
/**
 * The swing goes both ways around `seconds`, so the delay moves between 5.5 and 10.5 ms. It has to
 * stay above zero and below `longest`.
 */
const AQUARIUM = {
  cutoffHz: 600,
  q: 0.7,
  delay: { seconds: 0.008, longest: 0.05, swingHz: 0.35, swing: 0.0025 },
} as const;
/**
 * Pauses last from 1400 to 3200 ms and pitches lie between 500 and 1000 Hz. The times within a
 * bubble must keep their order: `attack`, `fadedAt`, `seconds`.
 */
const BUBBLE = {
  everyMs: 1400,
  spreadMs: 1800,
  lowestHz: 500,
  spreadHz: 500,
  peak: 0.035,
  attack: 0.01,
  end: 0.0005,
  fadedAt: 0.09,
  seconds: 0.1,
} as const;
const MEGAPHONE = { lowestHz: 500, lowestQ: 0.7, highestHz: 3000, highestQ: 0.8, drive: 2.2, gain: 1.3 } as const;
const ROBOT = { hz: 65, steps: 10, gain: 1.6 } as const;
/**
 * Each echo is 0.32 times the one before: 0.3, then 0.096, then about 0.03, at steps of 0.22 s.
 * With a `feedback` of 1 or more they would never die away.
 */
const BUCKET = {
  direct: 0.55,
  room: { seconds: 1.3, decay: 2.2, gain: 0.55 },
  echo: { seconds: 0.22, longest: 1, feedback: 0.32, gain: 0.3 },
} as const;
const CURVE_POINTS = 1024;

const loadPitchShifter = processorLoader(() => import('./pitchProcessor?worker&url'));

/**
 * The keys are also the names of the effects in `voiceEffects.ts`, whose type is taken from them;
 * `satisfies` checks the builders without losing those names.
 */
export const VOICE_EFFECTS = {
  /** Without its processor the voice stays as it is. */
  async helio(ctx) {
    if (!(await loadPitchShifter(ctx))) return effectOf([gainNode(ctx, 1)]);
    return effectOf([monoProcessor(ctx, 'voicefx-pitch', { parameterData: { ratio: HELIUM_RATIO } })]);
  },

  aquario(ctx) {
    const { seconds, longest, swingHz, swing } = AQUARIUM.delay;
    const water = filterNode(ctx, 'lowpass', AQUARIUM.cutoffHz, AQUARIUM.q);
    const output = gainNode(ctx, 1);
    const delay = ctx.createDelay(longest);
    delay.delayTime.value = seconds;
    const wave = runningOscillator(ctx, 'sine', swingHz);
    const depth = gainNode(ctx, swing);
    // The wave runs from -1 to 1, `depth` shrinks it to the swing in seconds, and the result is
    // added to the delay's own value.
    wave.connect(depth).connect(delay.delayTime);
    // The muffled voice goes out both directly and through the moving delay; the two together make
    // the wavering sound.
    water.connect(output);
    chain(water, delay, output);
    // Bubbles join at the output, past the lowpass, so they are not muffled.
    const stopBubbles = blowBubbles(output);
    return effectOf([water, output], [delay, wave, depth], () => {
      stopBubbles();
      wave.stop();
    });
  },

  megafone(ctx) {
    const { lowestHz, lowestQ, highestHz, highestQ, drive, gain } = MEGAPHONE;
    const horn = ctx.createWaveShaper();
    // Dividing by `tanh(drive)` keeps full scale at 1 while quieter sound is lifted: 0.5 becomes
    // about 0.82.
    horn.curve = shaperCurve(CURVE_POINTS, (x) => Math.tanh(drive * x) / Math.tanh(drive));
    horn.oversample = '2x';
    return line(
      filterNode(ctx, 'highpass', lowestHz, lowestQ),
      filterNode(ctx, 'lowpass', highestHz, highestQ),
      horn,
      gainNode(ctx, gain),
    );
  },

  robo(ctx) {
    // The carrier is added to this gain, so it must start from 0; anything else would let the
    // plain voice through beside the modulated one.
    const ring = gainNode(ctx, 0);
    const carrier = runningOscillator(ctx, 'sine', ROBOT.hz);
    carrier.connect(ring.gain);
    const steps = ctx.createWaveShaper();
    // Rounds to tenths, so 0.37 becomes 0.4, and what is weaker than 0.05 becomes silence.
    steps.curve = shaperCurve(CURVE_POINTS, (x) => Math.round(x * ROBOT.steps) / ROBOT.steps);
    const output = gainNode(ctx, ROBOT.gain);
    chain(ring, steps, output);
    return effectOf([ring, output], [steps, carrier], () => carrier.stop());
  },

  caverna(ctx) {
    const { direct, room, echo } = BUCKET;
    const input = gainNode(ctx, 1);
    const output = gainNode(ctx, 1);
    const near = gainNode(ctx, direct);
    const walls = ctx.createConvolver();
    walls.buffer = roomSound(ctx);
    const far = gainNode(ctx, room.gain);
    const delay = ctx.createDelay(echo.longest);
    delay.delayTime.value = echo.seconds;
    const again = gainNode(ctx, echo.feedback);
    const echoes = gainNode(ctx, echo.gain);
    chain(input, near, output);
    chain(input, walls, far, output);
    chain(input, delay, echoes, output);
    // The loop that repeats the echo. Web Audio allows a cycle only if a delay node is part of it.
    chain(delay, again, delay);
    return effectOf([input, output], [near, walls, far, delay, again, echoes]);
  },
} satisfies Record<string, Build>;

function line(...nodes: AudioNode[]): VoiceEffect {
  chain(...nodes);
  return effectOf([nodes[0], nodes[nodes.length - 1]], nodes);
}

/** `ends`: the input and the output, or one node that is both. */
function effectOf(ends: AudioNode[], others: AudioNode[] = [], stop = () => {}): VoiceEffect {
  return {
    input: ends[0],
    output: ends[ends.length - 1],
    dispose() {
      // Timers and oscillators are stopped first, so nothing new is attached to nodes that are
      // being cut off.
      stop();
      for (const node of [...ends, ...others]) node.disconnect();
    },
  };
}

/** Now and then, until the answered function is called. */
function blowBubbles(output: AudioNode): () => void {
  let timer: ReturnType<typeof setTimeout>;
  const wait = () => {
    // Each round sets the next timer and replaces `timer`, so clearing the latest one ends the
    // whole series.
    timer = setTimeout(
      () => {
        blowBubble(output);
        wait();
      },
      BUBBLE.everyMs + Math.random() * BUBBLE.spreadMs,
    );
  };
  wait();
  return () => clearTimeout(timer);
}

function blowBubble(output: AudioNode): void {
  const { context } = output;
  const now = context.currentTime;
  const blip = oscillatorNode(context, 'sine', BUBBLE.lowestHz + Math.random() * BUBBLE.spreadHz);
  const level = gainNode(context, 0);
  // A ramp starts from the event before it, so the silence has to be set at `now` explicitly.
  level.gain.setValueAtTime(0, now);
  level.gain.linearRampToValueAtTime(BUBBLE.peak, now + BUBBLE.attack);
  // An exponential ramp cannot reach zero, hence the tiny `end` value; the blip stops 10 ms later.
  level.gain.exponentialRampToValueAtTime(BUBBLE.end, now + BUBBLE.fadedAt);
  chain(blip, level, output);
  disconnectAtEnd(blip, level);
  blip.start(now);
  blip.stop(now + BUBBLE.seconds);
}

/** Noise that dies away, a little different on each side. */
function roomSound(ctx: BaseAudioContext): AudioBuffer {
  const { seconds, decay } = BUCKET.room;
  // A convolver takes only a buffer at its context's own rate. At 48 kHz this one has 62400
  // samples a side.
  const sound = ctx.createBuffer(2, Math.round(seconds * ctx.sampleRate), ctx.sampleRate);
  for (let channel = 0; channel < 2; channel++) {
    const samples = sound.getChannelData(channel);
    for (let n = 0; n < samples.length; n++) {
      // Random noise between -1 and 1 under a falling curve: halfway through, 0.5 ** 2.2 leaves
      // about 0.22 of it.
      samples[n] = (Math.random() * 2 - 1) * (1 - n / samples.length) ** decay;
    }
  }
  return sound;
}
