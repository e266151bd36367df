/**
 * The sound of the haunted road. In a terror stretch music and engine step back behind a drone, a wind and a radio that
 * speaks; a glitch zone bursts with data. Every choice is a hash, so the same history sounds the same.
 */
import type { LendaKind } from '../legendRecords';
import { lendaHash } from '../legendSchedule';
import { HorrorClips } from './HorrorClips';
import { HorrorGraph } from './HorrorGraph';
import { blip, creak, type Dice, knock, playChirp, playVoice } from './horrorCues';
import { TerrorLoops } from './TerrorLoops';

export interface HorrorHost {
  context(): BaseAudioContext | null;
  output(): AudioNode | null;
  duckMusic(level: number): void;
  carDuck(level: number): void;
  /** The police radio can be heard. */
  radioOn(): boolean;
}

/** At full strength: how far the music and the player's car step back. */
const DUCK = { terror: { music: 1, car: 0.65 }, glitch: { music: 0.4, car: 0 } } as const;
/** The strength from which on there is more than the loops. */
const EVENTS_FROM = 0.3;
const BUS_TAU = 0.4;
const ECHO_SLICE = 24_000;
/** Seconds until the first of each, and then between two. */
const FIRST = { creak: 6, blip: 2, radio: 2 } as const;
const PAUSES = {
  creak: { least: 7, more: 9 },
  blip: { least: 1.5, more: 3.5 },
  chirp: { least: 8, more: 8 },
  voice: { least: 14, more: 10 },
} as const;
/** Before each voice; one more half of the time. */
const CHIRPS = 3;

export class LendaSound {
  mode: LendaKind | null = null;
  private graph: HorrorGraph | null = null;
  private loops: TerrorLoops | null = null;
  private readonly clips = new HorrorClips();
  private readonly sent = { bus: -1, music: -1, car: -1 };
  /** Seconds that the mode has been strong enough for events. */
  private clock = 0;
  private nextCreak: number = FIRST.creak;
  private nextBlip: number = FIRST.blip;
  private nextRadio: number = FIRST.radio;
  /** Chirps since the last voice. */
  private radioStep = 0;
  /** Makes every choice another one; never reset. */
  private n = 0;

  constructor(private readonly host: HorrorHost) {}

  /** In each frame before a lenda begins: a slice of the preparation. */
  prefetch(warmEcho = false): void {
    const graph = this.readyGraph();
    if (!graph) return;
    if (warmEcho) graph.warmEcho(ECHO_SLICE);
    if (this.host.radioOn()) void this.clips.load(graph.ctx);
  }

  /** In every frame: the lenda that is heard, its strength, and the echo of a cursed tunnel, both from 0 to 1. */
  set(mode: LendaKind | null, k: number, dt: number, echo: number): void {
    const graph = this.readyGraph();
    if (!graph) return;
    graph.setEcho(echo);
    if (mode !== this.mode) this.change(mode, graph);
    this.sendLevels(graph, mode ? k : 0);
    if (!mode || k < EVENTS_FROM) return;
    this.clock += dt;
    if (mode === 'terror') this.terrorTick(graph);
    else this.glitchTick(graph);
  }

  /** On the car's body, in a terror stretch. */
  knock(): void {
    const graph = this.readyGraph();
    if (graph && this.mode === 'terror') knock(graph);
  }

  stop(): void {
    this.stopLoops();
    this.mode = null;
    this.graph?.silence();
    this.host.duckMusic(1);
    this.host.carDuck(1);
    this.sent.bus = 0;
    this.sent.music = this.sent.car = 1;
  }

  /** Null while nothing can be heard. A new audio context needs everything anew. */
  private readyGraph(): HorrorGraph | null {
    const ctx = this.host.context();
    const out = this.host.output();
    if (!ctx || !out) return null;
    if (this.graph?.ctx !== ctx) {
      this.graph = new HorrorGraph(ctx, out);
      this.sent.bus = -1;
      this.loops = null;
      this.mode = null;
    }
    return this.graph;
  }

  private change(mode: LendaKind | null, graph: HorrorGraph): void {
    this.stopLoops();
    this.mode = mode;
    this.clock = this.radioStep = 0;
    this.nextCreak = FIRST.creak;
    this.nextBlip = FIRST.blip;
    this.nextRadio = FIRST.radio;
    if (mode === 'terror') this.loops = new TerrorLoops(graph);
  }

  private stopLoops(): void {
    this.loops?.stop();
    this.loops = null;
  }

  private sendLevels({ bus, ctx }: HorrorGraph, k: number): void {
    const { sent, host, mode } = this;
    const music = mode ? 1 - DUCK[mode].music * k : 1;
    const car = mode ? 1 - DUCK[mode].car * k : 1;
    if (k !== sent.bus) bus.gain.setTargetAtTime(k, ctx.currentTime, BUS_TAU);
    if (music !== sent.music) host.duckMusic(music);
    if (car !== sent.car) host.carDuck(car);
    sent.bus = k;
    sent.music = music;
    sent.car = car;
  }

  private readonly dice: Dice = (name, part) =>
    lendaHash(part === undefined ? name + this.n : `${name}${this.n}|${part}`);

  /** The clock of the next event of a kind, and another value for all that follows. */
  private after({ least, more }: { least: number; more: number }, name: string): number {
    const at = this.clock + least + more * this.dice(name);
    this.n++;
    return at;
  }

  private terrorTick(graph: HorrorGraph): void {
    this.loops?.update(this.clock);
    if (this.clock >= this.nextCreak) {
      creak(graph, this.dice);
      this.nextCreak = this.after(PAUSES.creak, 'creak');
    }
    if (this.clock >= this.nextRadio && this.host.radioOn()) this.radio(graph);
  }

  private radio(graph: HorrorGraph): void {
    const { chirp, voices } = this.clips;
    const chirps = this.dice('rb') < 0.5 ? CHIRPS + 1 : CHIRPS;
    if (this.radioStep < chirps) {
      if (chirp) playChirp(graph, this.dice, chirp);
      this.radioStep++;
      this.nextRadio = this.after(PAUSES.chirp, 'rg');
    } else {
      if (voices.length > 0) playVoice(graph, this.dice, voices);
      this.radioStep = 0;
      this.nextRadio = this.after(PAUSES.voice, 'rv');
    }
  }

  private glitchTick(graph: HorrorGraph): void {
    if (this.clock < this.nextBlip) return;
    blip(graph, this.dice);
    this.nextBlip = this.after(PAUSES.blip, 'gb');
  }
}
