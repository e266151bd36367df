/**
 * The one object through which the game makes its sound. It holds state only: each record is declared in the module
 * that runs it, and every operation is harmless until the first gesture has opened an audio context.
 */
import { type Random, seededXorshift } from '@/base/seededGenerators';
import type { EngineSound } from '@/cars/catalogue/engineSounds';
import { ContextLife } from './contextLife';
import { EngineState, type Gauge } from './engine/engineVoice';
import { ExhaustState } from './engine/exhaustSounds';
import { RemoteEngineState } from './engine/remoteEngines';
import type { ClipKey } from './graph/clips';
import { MixLevels, type SoundBus, type SoundGraph } from './graph/soundGraph';
import { OneShotPools } from './oneShots';
import { ParamMemory } from './paramWriter';
import { MuffleState } from './world/muffleStage';
import { WorldVoiceState } from './world/worldVoices';

const VARIATION_SEED = 0x50d1ce;

export class SoundEngine {
  /** The context with its buses and output chain. Null until the first gesture, and where there is no audio. */
  graph: SoundGraph | null = null;
  /** The bus on which one-shots play and new voices are made; `within` changes it. */
  cur: SoundBus = 'fx';
  /** The recorded clips that have arrived. A sound whose clip is absent is synthesised. */
  readonly buffers = new Map<ClipKey, AudioBuffer>();

  /** Factor on every pitch and playback rate, for slow motion. */
  timeWarp = 1;
  /** Factor on sirens and helicopters, which step back while the police radio speaks. */
  radioDuck = 1;
  /** One-shots per second that all other cars together may make. */
  remotePopRate = 20;

  /** Called once, when the context has been made. */
  onReady: ((context: BaseAudioContext, master: GainNode) => void) | null = null;
  /** While this answers true, nothing wakes the context: the game is paused. */
  holdWhile: () => boolean = () => false;

  /** A stream of its own: a run must draw the same seeded numbers whether the sound is on or off. */
  readonly random: Random = seededXorshift(VARIATION_SEED);

  readonly levels: MixLevels;
  readonly life = new ContextLife();
  readonly params = new ParamMemory();
  readonly pools = new OneShotPools();
  /** One firing cycle of each engine that has been heard. */
  readonly cycles = new Map<string, AudioBuffer>();
  readonly engine = new EngineState();
  readonly exhaust = new ExhaustState();
  readonly others = new RemoteEngineState();
  readonly muffle = new MuffleState();
  readonly world = new WorldVoiceState();

  constructor(enabled: boolean) {
    this.levels = new MixLevels(enabled);
  }

  get context(): BaseAudioContext | null {
    return this.graph?.ctx ?? null;
  }

  get masterOut(): GainNode | null {
    return this.graph?.master ?? null;
  }

  /** What the player's engine does right now, for whatever must agree with what is heard. */
  get gauge(): Readonly<Gauge> {
    return this.engine.gauge;
  }

  get engineProfile(): EngineSound {
    return this.engine.profile;
  }
}
