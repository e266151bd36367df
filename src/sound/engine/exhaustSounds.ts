/**
 * The exhaust's one-shots, for the player's car and for others: pops and bangs, and the burst of a gear change with the
 * cut of the engine around it. All other cars share one budget, so a full room cannot flood the audio thread.
 */
import { clamp, lerp } from '@/base/maths';
import { between, pickOne, seededRandom } from '@/base/seededGenerators';
import { type EngineSound, POLICE_ENGINE_SOUND } from '@/cars/catalogue/engineSounds';
import type { Settings } from '@/shell/settings/settings';
import { liveGraph } from '../contextLife';
import { monoBuffer } from '../graph/nodes';
import { within } from '../graph/soundGraph';
import { playFile, playSample, type SampleVoice, sweep, sweepAt, tone } from '../oneShots';
import type { SoundEngine } from '../SoundEngine';
import { popBlast, popCrackles, popThump } from '../synth/popRecipe';
import { SHIFT_TAKES, type ShiftKind, type ShiftTraits, shiftTraits } from '../synth/shiftBursts';
import { synthJob } from '../synth/synthJobs';

export type PopStyle = Settings['pops'];

/** The car that makes a sound, when it is not the player's. */
export interface OtherCar {
  readonly key: string;
  readonly profile: EngineSound;
  /** Its nearness, 0 to 1. */
  readonly level: number;
  readonly pan: number;
}

type ShiftTakes = Record<ShiftKind, AudioBuffer[]>;

/** The budget holds what `refillsPerSecond` of it would add in one go, and never more than `most`. */
const REMOTE_BUDGET = { most: 8, refillsPerSecond: 2.5 } as const;
const POP = { hard: 0.6, soft: 0.3, clipGain: 1.4, spread: 0.25 } as const;
const SHIFT_CACHE = { styles: 16, seed: { up: 1000, down: 1500 }, seedStep: 7 } as const;
const BURST = { seed: 23063, up: 0.95, down: 0.55, weakest: 0.6, rateSpread: 0.03, panSpread: 0.1 } as const;
/** The engine dips, overshoots as the next gear bites, and settles. */
const SHIFT_CUT = {
  snapSeconds: 0.15,
  dipTau: 0.008,
  settleTau: 0.06,
  up: { bite: 1.12, biteTau: 0.02, settleAfter: 0.1 },
  down: { dip: 0.65, cut: 0.035, bite: 1.15, biteTau: 0.025, settleAfter: 0.135 },
} as const;

export class ExhaustState {
  /** By the key of their traits, oldest first. */
  readonly shiftBufs = new Map<string, ShiftTakes>();
  readonly shiftPending = new Set<string>();
  readonly shiftRnd = seededRandom(BURST.seed);
  /** The recorded turbo releases that are sounding, by owner. */
  readonly turboVoices = new Map<string, SampleVoice>();
  remoteBudget: number = REMOTE_BUDGET.most;
  remoteBudgetAt = 0;
}

/** Whether another car may make a sound now. A yes is paid for. */
export function takeRemoteSlot({ exhaust, context, remotePopRate }: SoundEngine): boolean {
  if (!context) return false;
  const most = Math.min(REMOTE_BUDGET.most, Math.ceil(remotePopRate / REMOTE_BUDGET.refillsPerSecond));
  const refill = (context.currentTime - exhaust.remoteBudgetAt) * remotePopRate;
  exhaust.remoteBudget = Math.min(most, exhaust.remoteBudget + refill);
  exhaust.remoteBudgetAt = context.currentTime;
  if (exhaust.remoteBudget < 1) return false;
  exhaust.remoteBudget--;
  return true;
}

export function playPop(audio: SoundEngine, strength: number, style: PopStyle, other?: OtherCar): void {
  const { random } = audio;
  const graph = liveGraph(audio);
  if (!graph || style === 'off' || (other && !takeRemoteSlot(audio))) return;
  const hard = style === 'hard';
  const { pops } = other?.profile ?? audio.engineProfile;
  const level = POP[style] * lerp(0.5, 1, strength) * pops.volume * (other?.level ?? 1);
  const pan = other?.pan ?? between(random, -POP.spread, POP.spread);
  within(audio, other ? 'others' : 'exhaust', () => {
    if (playFile(audio, hard ? 'bang' : 'pop', POP.clipGain * level, pan)) return;
    if (other && graph.popCache.play({ strength, hard, pops, level, pan }, graph.buses.others)) return;
    sweep(audio, { ...popBlast(random, strength, level), pan });
    tone(audio, popThump(pops.thump, strength, level));
    for (const crackle of popCrackles(random, hard, pops.crackle, level)) sweepAt(audio, { ...crackle, pan });
  });
}

function traitsOf(profile: EngineSound): ShiftTraits {
  return shiftTraits(profile, profile === POLICE_ENGINE_SOUND);
}

/** The shift bursts of an engine. The first call has them rendered, and until they are there the answer is null. */
export function shiftBufsFor({ exhaust, context }: SoundEngine, profile: EngineSound): ShiftTakes | null {
  const traits = traitsOf(profile);
  const takes = exhaust.shiftBufs.get(traits.key) ?? null;
  if (!takes && context && !exhaust.shiftPending.has(traits.key)) renderShiftTakes(exhaust, context, traits);
  return takes;
}

function renderShiftTakes({ shiftBufs, shiftPending }: ExhaustState, ctx: BaseAudioContext, st: ShiftTraits): void {
  shiftPending.add(st.key);
  const takes: ShiftTakes = { up: [], down: [] };
  let missing = SHIFT_TAKES.up + SHIFT_TAKES.down;
  for (const kind of ['up', 'down'] as const) {
    for (let index = 0; index < SHIFT_TAKES[kind]; index++) {
      const seed = SHIFT_CACHE.seed[kind] + SHIFT_CACHE.seedStep * index;
      synthJob({ k: 'shift', sr: ctx.sampleRate, st, seed, kind }, (samples) => {
        takes[kind][index] = monoBuffer(ctx, samples);
        if (--missing > 0) return;
        shiftPending.delete(st.key);
        const [oldest] = shiftBufs.keys();
        if (shiftBufs.size >= SHIFT_CACHE.styles) shiftBufs.delete(oldest);
        shiftBufs.set(st.key, takes);
      });
    }
  }
}

/** `direction` is 1 for an upshift and -1 for a downshift; `amount`, 0 to 1, is how hard the engine was pulling. */
export function playShiftPops(audio: SoundEngine, direction: number, amount: number, other?: OtherCar): void {
  const graph = liveGraph(audio);
  if (!graph || (other && (other.level <= 0 || !takeRemoteSlot(audio)))) return;
  const profile = other?.profile ?? audio.engineProfile;
  const kind = direction > 0 ? 'up' : 'down';
  const force = lerp(BURST.weakest, 1, clamp(amount, 0, 1));
  const at = other ? graph.ctx.currentTime : cutEngine(audio, kind, force, graph.ctx.currentTime);

  const takes = shiftBufsFor(audio, profile);
  if (!takes) return;
  const { shiftRnd } = audio.exhaust;
  playSample(pickOne(shiftRnd, takes[kind]), graph.buses[other ? 'others' : 'exhaust'], {
    rate: 1 + between(shiftRnd, -BURST.rateSpread, BURST.rateSpread),
    level: (kind === 'up' ? BURST.up * force : BURST.down) * (other?.level ?? 1),
    pan: other?.pan ?? between(shiftRnd, -BURST.panSpread, BURST.panSpread),
    at,
  });
}

/** Dips the player's engine around a shift, and answers the time at which the burst belongs. */
function cutEngine({ engine }: SoundEngine, kind: ShiftKind, force: number, now: number): number {
  const up = kind === 'up';
  const traits = traitsOf(engine.profile);
  // Under nitro the engine still holds the old gear, and the shift is heard when it lets go.
  const start = up ? Math.max(now, engine.hang.until) : now;
  const cut = up ? traits.cut : SHIFT_CUT.down.cut;
  engine.shiftSnap = start + SHIFT_CUT.snapSeconds;

  const duck = engine.note?.synth?.duck.gain;
  if (duck) {
    const { bite, biteTau, settleAfter } = SHIFT_CUT[kind];
    // Only cancelled: a dip still under way goes on from wherever it is by then, without a step.
    duck.cancelScheduledValues(start);
    duck.setTargetAtTime(up ? lerp(1, traits.duck, force) : SHIFT_CUT.down.dip, start, SHIFT_CUT.dipTau);
    duck.setTargetAtTime(bite, start + cut, biteTau);
    duck.setTargetAtTime(1, start + cut + settleAfter, SHIFT_CUT.settleTau);
  }
  return up ? start + cut / 2 : start;
}
