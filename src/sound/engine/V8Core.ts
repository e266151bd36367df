/**
 * A cross-plane V8, sample by sample: eight uneven firings a cycle, each a gas pulse and a puff of noise, misfiring
 * when it coasts, through an equaliser that follows revs and load. It runs on the audio thread and allocates nothing.
 */
import { clamp, lerp, smoothstep } from '@/base/maths';

export const V8_PROCESSOR = 'v8-k333';
/** In turns per minute. */
export const V8_IDLE = 861;
export const V8_TOP = 3010;
const V8_OUT = 1;

/** Half an octave apart, in Hz. */
const EQ_F = [50, 71, 100, 141, 200, 283, 400, 566, 800, 1131, 1600, 2263, 3200, 4525, 6400] as const;
/** Gains in dB: at idle, pulling at low revs, coasting at high revs, pulling at high revs. */
const EQ_G = [
  [-2.8, 12.3, 8.3, 2.3, 6.0, 12.5, 11.5, 2.3, -0.2, 4.0, 7.0, 9.0, 7.8, 3.2, 1.7],
  [1.8, -0.4, -18.4, -11.3, -1.7, -4.8, -0.2, -9.2, -6.4, 1.8, -9.4, -11.8, -17.4, -24.0, -24.0],
  [-24.0, 1.7, 3.8, 2.5, -1.2, -2.4, 0.1, -6.2, -5.4, -4.5, -4.5, 2.0, 1.4, -19.4, -24.0],
  [2.7, -1.0, 9.2, 0.6, -4.7, 4.0, -1.1, -4.3, -4.5, -9.0, -2.1, 4.5, -1.3, -8.2, -17.9],
] as const;
const EQ = { q: 2.8, leastChangeDb: 0.05, coefficients: 5 } as const;

/** Each cylinder's strength and its place in the cycle, and the order in which those places come. */
const AMP = [0.498, 1.653, 1.223, 1.527, 0.897, 0.953, 0.816, 0.433].map((strength) => strength ** 0.7);
const POS = [-0.0945, -0.0133, -0.0115, -0.0209, -0.0196, 0.0249, 0.0346, 0.1128].map((by, k) => (k / 8 + by + 1) % 1);
const ORDER = [...POS.keys()].sort((a, b) => POS[a] - POS[b]);

const RPM_RANGE = { least: 0.8 * V8_IDLE, most: 1.05 * V8_TOP } as const;
const CYCLE = { strengthSpread: 0.06, driftSpread: 0.03, driftFollow: 0.35 } as const;
const FIRING = { spread: 0.05, base: 0.9, perLoad: 0.3, perRevs: 0.3 } as const;
const COAST = {
  fromRevs: 0.12,
  fullRevs: 0.6,
  misfireChance: 0.22,
  misfireStrength: 0.15,
  popChance: 0.05,
  popLevel: 0.4,
  weakening: 0.45,
} as const;
const PULSE = { gain: 40, idleHz: 150, revsHz: 250, loadHz: 1500 } as const;
const NOISE = { base: 0.03, perLoad: 0.55, perRevs: 0.01, seconds: 0.0025, popSeconds: 0.006, popEnd: 0.001 } as const;
const DRIVE = { perLoad: 5, perRevs: 0.5, scale: 0.3 } as const;
const DC_HZ = 25;

/** 0 at idle, 1 at the top. */
function revsOf(rpm: number): number {
  return (rpm - V8_IDLE) / (V8_TOP - V8_IDLE);
}

export class V8Core {
  /** The targets of the previous block. */
  private rpm = V8_IDLE;
  private load = 0;
  /** The place in the cycle, 0 to 1, and the index in `ORDER` of the firing that comes next. */
  private phase = 0;
  private next = 0;
  private cycleStrength = 1;
  /** The slow wander of the idle speed. */
  private drift = 0;
  private pole1 = 0;
  private pole2 = 0;
  private noiseLevel = 0;
  private popLevel = 0;
  private dc = 0;
  /** In a typed array, where a 32-bit number is never boxed. */
  private readonly randomState: Uint32Array;
  private readonly coefficients = new Float64Array(EQ_F.length * EQ.coefficients);
  private readonly states = new Float64Array(EQ_F.length * 2);
  private readonly gainsDb = new Float64Array(EQ_F.length).fill(Number.NaN);

  constructor(
    private readonly sampleRate: number,
    seed = 333,
  ) {
    this.randomState = Uint32Array.of(seed >>> 0 || 1);
    this.eq(0, 0);
  }

  /** Fills `out`, moving from the previous block's targets to these. */
  process(out: Float32Array, count: number, rpmTarget: number, loadTarget: number): void {
    const { sampleRate } = this;
    const lastRpm = clamp(rpmTarget, RPM_RANGE.least, RPM_RANGE.most);
    const lastLoad = clamp(loadTarget, 0, 1);
    this.eq(revsOf(lastRpm), lastLoad);
    const noiseDecay = Math.exp(-1 / (NOISE.seconds * sampleRate));
    const popDecay = Math.exp(-1 / (NOISE.popSeconds * sampleRate));
    const dcFollow = 1 - Math.exp((-2 * Math.PI * DC_HZ) / sampleRate);

    for (let i = 0; i < count; i++) {
      const rpm = lerp(this.rpm, lastRpm, (i + 1) / count);
      const load = lerp(this.load, lastLoad, (i + 1) / count);
      const revs = clamp(revsOf(rpm), 0, 1);

      this.phase += ((rpm / 120) * (1 + this.drift * (1 - revs))) / sampleRate;
      if (this.phase >= 1) this.startCycle();
      let impulse = 0;
      while (this.next < ORDER.length && this.phase >= POS[ORDER[this.next]]) impulse += this.fire(revs, load);

      const pulseHz = PULSE.idleHz + PULSE.revsHz * revs + PULSE.loadHz * load * revs * revs;
      const follow = 1 - Math.exp((-2 * Math.PI * pulseHz) / sampleRate);
      this.pole1 += (PULSE.gain * impulse - this.pole1) * follow;
      this.pole2 += (this.pole1 - this.pole2) * follow;

      const noisiness = NOISE.base + NOISE.perLoad * load * revs * revs * revs + NOISE.perRevs * revs;
      let sample = this.pole2 + (2 * this.rnd() - 1) * this.noiseLevel * noisiness;
      this.noiseLevel *= noiseDecay;
      if (this.popLevel > NOISE.popEnd) {
        sample += (2 * this.rnd() - 1) * this.popLevel;
        this.popLevel *= popDecay;
      }

      this.dc += (sample - this.dc) * dcFollow;
      const drive = 1 + DRIVE.perLoad * load * revs * revs + DRIVE.perRevs * revs;
      out[i] = (V8_OUT * Math.tanh(DRIVE.scale * drive * (sample - this.dc))) / (DRIVE.scale * Math.sqrt(drive));
    }
    this.equalise(out, count);
    this.rpm = lastRpm;
    this.load = lastLoad;
  }

  private rnd(): number {
    const state = this.randomState;
    state[0] ^= state[0] << 13;
    state[0] ^= state[0] >>> 17;
    state[0] ^= state[0] << 5;
    return state[0] / 2 ** 32;
  }

  private startCycle(): void {
    this.phase -= 1;
    this.next = 0;
    this.cycleStrength = 1 + (this.rnd() - 0.5) * CYCLE.strengthSpread;
    this.drift = lerp(this.drift, (this.rnd() - 0.5) * CYCLE.driftSpread, CYCLE.driftFollow);
  }

  /** Fires the next cylinder and answers its strength. */
  private fire(revs: number, load: number): number {
    let strength = AMP[ORDER[this.next++]] * this.cycleStrength * (1 + (this.rnd() - 0.5) * FIRING.spread);
    strength *= FIRING.base + FIRING.perLoad * load + FIRING.perRevs * revs;
    const coast = (1 - load) * smoothstep(COAST.fromRevs, COAST.fullRevs, revs);
    if (coast > 0) {
      const draw = this.rnd();
      if (draw < COAST.misfireChance * coast) strength *= COAST.misfireStrength;
      else if (draw > 1 - COAST.popChance * coast) this.popLevel = COAST.popLevel * coast;
      else strength *= 1 - COAST.weakening * coast * this.rnd();
    }
    this.noiseLevel = Math.max(this.noiseLevel, strength);
    return strength;
  }

  /** Retunes the peaking bands whose gain has moved. */
  private eq(revs: number, load: number): void {
    const blend = smoothstep(0, 1, revs);
    for (let band = 0; band < EQ_F.length; band++) {
      const gainDb = lerp(lerp(EQ_G[0][band], EQ_G[1][band], load), lerp(EQ_G[2][band], EQ_G[3][band], load), blend);
      if (Math.abs(gainDb - this.gainsDb[band]) < EQ.leastChangeDb) continue;
      this.gainsDb[band] = gainDb;
      const amplitude = 10 ** (gainDb / 40);
      const omega = (2 * Math.PI * EQ_F[band]) / this.sampleRate;
      const alpha = Math.sin(omega) / (2 * EQ.q);
      const a0 = 1 + alpha / amplitude;
      const at = band * EQ.coefficients;
      this.coefficients[at] = (1 + alpha * amplitude) / a0;
      this.coefficients[at + 1] = (-2 * Math.cos(omega)) / a0;
      this.coefficients[at + 2] = (1 - alpha * amplitude) / a0;
      this.coefficients[at + 3] = (-2 * Math.cos(omega)) / a0;
      this.coefficients[at + 4] = (1 - alpha / amplitude) / a0;
    }
  }

  /** The bands in series, each in transposed direct form II. */
  private equalise(out: Float32Array, count: number): void {
    const { coefficients: c, states: z } = this;
    for (let i = 0; i < count; i++) {
      let x = out[i];
      for (let at = 0, state = 0; at < c.length; at += EQ.coefficients, state += 2) {
        const y = c[at] * x + z[state];
        z[state] = c[at + 1] * x - c[at + 3] * y + z[state + 1];
        z[state + 1] = c[at + 2] * x - c[at + 4] * y;
        x = y;
      }
      out[i] = x;
    }
  }
}
