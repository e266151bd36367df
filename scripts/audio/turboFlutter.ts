// Renders the turbo flutter, the "stu-tu-tu" of air beating back through a compressor that is still spinning.
// Run with `npx tsx scripts/audio/turboFlutter.ts`.
import { lerp } from '@/base/maths';
import { between, seededRandom } from '@/base/seededGenerators';
import {
  Biquad,
  CEILING,
  emptyTake,
  mixIn,
  noiseSweep,
  peakOf,
  phasor,
  riseAndDecay,
  scaleBy,
  type Take,
  white,
} from '@/sound/synth/sampleTools';
import { writeAudioFile } from './audioFiles';

const SAMPLE_RATE = 44100;
/** The game cuts releases to as much as 2.6 s, and plays longer ones whole. */
const SECONDS = 2.7;
const SEED = 333;
/** All bands up to 9 kHz keep their level to within a decibel, and there is little above. */
const CODEC = ['-ar', '24000', '-c:a', 'libmp3lame', '-b:a', '40k'] as const;

/** Each pair is the value with the pressure spent, and at full pressure. */
const SURGES = {
  first: 0.07,
  last: 2.45,
  pressureDecay: 1.05,
  perSecond: [7.5, 17],
  whistleHz: [1250, 3300],
  throatHz: [520, 1150],
  decay: [0.026, 0.014],
  seconds: 0.13,
  rise: 0.004,
} as const;
const LAYERS = { whistle: 3.2, overtone: 1.1, throat: 1.25, chuff: 1.3, ring: 0.12 } as const;
const FIRST_RUSH = { type: 'bp', hz: 6200, toHz: 2400, dur: 0.55, peak: 0.75, q: 1.1, attack: 0.012 } as const;
const SHAFT = { fromHz: 4600, toHz: 1400, slowing: 0.9, level: 0.03, rise: 0.03, decay: 0.6 } as const;
const AIRBOX = { delay: 0.0113, level: 0.28 } as const;

/** One surge: a whistle that drops as it is spat out, over the hollow note of the intake pipe. */
function addSurge(take: Take, at: number, pressure: number): void {
  const { sr, random } = take;
  const hz = lerp(...SURGES.whistleHz, pressure) * between(random, 0.97, 1.03);
  const level = pressure ** 1.15 * between(random, 0.85, 1.1);
  const decay = lerp(...SURGES.decay, pressure);
  const whistle = new Biquad('bp', sr, hz, 9);
  const overtone = new Biquad('bp', sr, 1.9 * hz, 7);
  const throat = new Biquad('bp', sr, lerp(...SURGES.throatHz, pressure), 2.2);
  const chuff = new Biquad('bp', sr, 230, 1.2);
  const phase = phasor(sr);
  mixIn(take, at, SURGES.seconds, (t) => {
    const fallingHz = hz * lerp(0.8, 1.15, Math.exp(-t / decay));
    whistle.set(fallingHz, 9);
    const air = white(random);
    const bright = LAYERS.whistle * whistle.run(air) + LAYERS.overtone * pressure * overtone.run(air);
    const hollow = LAYERS.throat * throat.run(air) + LAYERS.chuff * chuff.run(air);
    return level * (bright + hollow + LAYERS.ring * Math.sin(phase(fallingHz))) * riseAndDecay(t, SURGES.rise, decay);
  });
}

function renderFlutter(): Float32Array {
  const take = emptyTake(SAMPLE_RATE, SECONDS, seededRandom(SEED));
  noiseSweep(take, 0, FIRST_RUSH);
  let at: number = SURGES.first;
  while (at < SURGES.last) {
    const pressure = Math.exp(-(at - SURGES.first) / SURGES.pressureDecay);
    addSurge(take, at, pressure);
    at += between(take.random, 0.96, 1.04) / lerp(...SURGES.perSecond, pressure);
  }
  const shaftPhase = phasor(SAMPLE_RATE);
  mixIn(take, 0, SECONDS, (t) => {
    const hz = lerp(SHAFT.toHz, SHAFT.fromHz, Math.exp(-t / SHAFT.slowing));
    return SHAFT.level * Math.sin(shaftPhase(hz)) * riseAndDecay(t, SHAFT.rise, SHAFT.decay) * (1 - t / SECONDS);
  });
  const dry = take.samples.slice();
  mixIn(take, AIRBOX.delay, SECONDS, (_, n) => AIRBOX.level * dry[n]);
  return scaleBy(take.samples, CEILING / peakOf(take.samples));
}

writeAudioFile('sounds/stututu.mp3', renderFlutter(), SAMPLE_RATE, CODEC);
