/**
 * The source of an engine's note: one firing cycle of its layout, looped at the engine's speed by two players. The
 * second is slightly sharp, and their beating keeps the note alive.
 *
 * An oscillator with a periodic wave would sound the same, but browsers store such a wave in dozens of versions for
 * pitches that no engine reaches: a megabyte for each engine, and a lost frame when it is first heard.
 */
import { type EngineSound, waveKey } from '@/cars/catalogue/engineSounds';
import { chain, gainNode, monoBuffer, runningLoop } from '../graph/nodes';
import { glide, type nudge } from '../paramWriter';
import type { SoundEngine } from '../SoundEngine';
import { CYCLE_SAMPLES, engineCycle, HARMONICS } from './engineSpectrum';

const LEVELS = [0.7, 0.3] as const;
const START_HZ = 20;

export class CyclePair {
  /** New ones for each cycle, since a player keeps its first buffer for good. */
  players: AudioBufferSourceNode[] = [];
  readonly levels: readonly GainNode[];
  /** The playback rate of each player at one cycle a second. */
  readonly rates: readonly number[];

  constructor(out: AudioNode, detuneCents: number) {
    const { context } = out;
    this.levels = LEVELS.map((level) => gainNode(context, level));
    this.rates = LEVELS.map((_, index) => (CYCLE_SAMPLES / context.sampleRate) * 2 ** ((index * detuneCents) / 1200));
    for (const level of this.levels) level.connect(out);
  }
}

/** Gives the pair that engine's cycle, at the speed at which it turns. */
export function fitCycle(
  audio: SoundEngine,
  pair: CyclePair,
  profile: EngineSound,
  harmonics: number = HARMONICS.others,
): void {
  const cycle = cycleOf(audio, pair.levels[0].context, profile, harmonics);
  const before = pair.players;
  if (before[0]?.buffer === cycle) return;
  pair.players = pair.levels.map((level, index) => {
    const player = runningLoop(level.context, cycle);
    player.playbackRate.value = before[index]?.playbackRate.value ?? START_HZ * pair.rates[index];
    chain(player, level);
    return player;
  });
  for (const player of before) {
    player.stop();
    player.disconnect();
  }
}

/** Kept for the life of the page: whoever will need one in the middle of a race asks ahead. */
export function cycleOf(
  audio: SoundEngine,
  ctx: BaseAudioContext,
  profile: EngineSound,
  harmonics: number,
): AudioBuffer {
  const key = `${waveKey(profile)}|${harmonics}`;
  let cycle = audio.cycles.get(key);
  if (!cycle) {
    cycle = monoBuffer(ctx, engineCycle(profile, harmonics));
    audio.cycles.set(key, cycle);
  }
  return cycle;
}

/** `write` is `nudge` for a car that need not be followed as closely as the player's. */
export function turnPair(
  audio: SoundEngine,
  { players, rates }: CyclePair,
  cycleHz: number,
  time: number,
  tau: number,
  write: typeof glide | typeof nudge = glide,
): void {
  for (let i = 0; i < players.length; i++) write(audio, players[i].playbackRate, cycleHz * rates[i], time, tau);
}
