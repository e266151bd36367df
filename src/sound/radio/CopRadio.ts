/**
 * The police radio that the player overhears. It turns changes in the pursuit into cues, keeps the most urgent one
 * waiting, and speaks it when the channel is free; a cue that has waited too long is no longer news.
 */
import { pickOne, type Random, seededRandom } from '@/base/seededGenerators';
import type { PoliceEvents } from '@/traffic/police/PoliceManager';
import { GROUND_CUES, HELI_CUES, RADIO_CUES, RADIO_LINES, type RadioCue, type RadioLine } from './copRadioLines';
import { RadioClips } from './RadioClips';
import { cutLine, loadChirp, RadioSpeaker, speak } from './radioSpeaker';

/** Less urgent cues leave the channel quiet for a while after each line. */
const URGENT_PRIORITY = 4;
const QUIET_GAP_SECONDS = 3.5;
/** The bust meter jumps like this only when the player hits a police car. */
const CONTACT_BUST_RISE = 0.2;
const FADE_SECONDS = { interrupted: 0.04, stopped: 0.03 } as const;

export interface CopRadioHost {
  context(): BaseAudioContext | null;
  output(): AudioNode | null;
  duck(musicLevel: number, sirenLevel: number): void;
  /** Told the words of each line as it begins. */
  onLine?(text: string): void;
}

/** The pursuit as it stands in one step. */
export class CopRadioFrame {
  /** The game's state. */
  state = '';
  /** A cruiser, a pursuing unit or a roadblock is about. */
  police = false;
  pursuit = false;
  /** The chase mode, and its heat. */
  chase = false;
  chaseHeat = 0;
  heli: 'none' | 'inbound' | 'active' | 'leaving' = 'none';
  /** Above 0 while the helicopter has lost the player in a tunnel. */
  heliCooldown = 0;
  /** The player's lights are off. */
  dark = false;
  bust = 0;
}

interface PendingCue {
  readonly cue: RadioCue;
  readonly line: RadioLine;
  readonly pri: number;
  /** From when until when it may be spoken, on the radio's clock. */
  readonly at: number;
  readonly until: number;
  /** The only decoded line that is kept. */
  ready: AudioBuffer | null;
  decoding: boolean;
}

function clockSeededRandom(): Random {
  return seededRandom(((Date.now() % 1e9) ^ Math.floor(performance.now() * 1000)) >>> 0);
}

export class CopRadio {
  enabled = true;
  /** Seconds of play: it stands in a pause. */
  clock = 0;
  readonly previous = new CopRadioFrame();
  /** How the pursuit that begins in this step is announced. */
  startCue: RadioCue = 'start';
  pending: PendingCue | null = null;

  /** For each cue: the line spoken last, the one chosen and fetched in advance, and when it was last taken. */
  readonly last = new Map<RadioCue, RadioLine>();
  readonly next = new Map<RadioCue, RadioLine>();
  readonly lastAt = new Map<RadioCue, number>();
  warmed = false;
  heliWarmed = false;

  readonly speaker = new RadioSpeaker();
  readonly clips = new RadioClips(() => prepareLine(this));

  constructor(
    readonly host: CopRadioHost,
    readonly rng = clockSeededRandom(),
  ) {}
}

export function setRadioEnabled(radio: CopRadio, on: boolean): void {
  radio.enabled = on;
  if (!on) stop(radio);
}

/** Called with the police's events of a step, before `updateRadio`. */
export function reportPolice(radio: CopRadio, events: Readonly<PoliceEvents>): void {
  if (events.triggered) radio.startCue = events.radar ? 'radar' : 'start';
  if (events.escaped) ask(radio, events.survived ? 'callOff' : 'lost');
  else if (events.backup) ask(radio, 'backup');
}

/** Called every step, with `dt` 0 in a pause. */
export function updateRadio(radio: CopRadio, dt: number, frame: Readonly<CopRadioFrame>): void {
  if (radio.enabled && (frame.police || frame.chase)) warm(radio, frame.heli !== 'none');
  if (frame.state === 'running') {
    watchGround(radio, frame);
    watchHelicopter(radio, frame);
  }
  if (frame.state !== radio.previous.state) followState(radio, frame.state);
  radio.startCue = 'start';
  Object.assign(radio.previous, frame);
  radio.clock += dt;
  speakWhenDue(radio);
}

function watchGround(radio: CopRadio, now: Readonly<CopRadioFrame>): void {
  const before = radio.previous;
  if ((now.pursuit && !before.pursuit) || (now.chase && !before.chase)) ask(radio, radio.startCue);
  if (now.chase && now.chaseHeat > 0 && before.chaseHeat <= 0) ask(radio, 'close');
  if (now.pursuit && before.pursuit && now.bust - before.bust > CONTACT_BUST_RISE) ask(radio, 'close');
  if ((now.pursuit || now.chase) && now.dark && !before.dark) ask(radio, 'dark');
}

function watchHelicopter(radio: CopRadio, { heli, heliCooldown }: Readonly<CopRadioFrame>): void {
  const before = radio.previous.heli;
  if (heli === before) return;
  if (heli === 'inbound') ask(radio, 'heliIn');
  else if (heli === 'active' && before === 'inbound') ask(radio, 'heliOn');
  else if (heli === 'leaving' && before !== 'none') ask(radio, heliCooldown > 0 ? 'tunnel' : 'heliOff');
}

function followState(radio: CopRadio, state: string): void {
  const hunted = radio.previous.pursuit || radio.previous.chase;
  if (state === 'menu' || state === 'countdown') stop(radio);
  else if (hunted && state === 'busted') ask(radio, 'busted');
  else if (hunted && state === 'crashing') ask(radio, 'down');
}

function stop(radio: CopRadio): void {
  radio.pending = null;
  cutLine(radio, FADE_SECONDS.stopped);
}

function warm(radio: CopRadio, heli: boolean): void {
  const ctx = radio.host.context();
  if (ctx && !radio.speaker.chirpAsked) void loadChirp(radio.speaker, ctx);
  if (!radio.warmed) for (const cue of GROUND_CUES) prefetch(radio, cue);
  if (heli && !radio.heliWarmed) for (const cue of HELI_CUES) prefetch(radio, cue);
  radio.warmed = true;
  radio.heliWarmed ||= heli;
}

function ask(radio: CopRadio, cue: RadioCue): void {
  if (!radio.enabled) return;
  warm(radio, HELI_CUES.includes(cue));
  const { clock, pending } = radio;
  const { pri, delay, ttl, cool } = RADIO_CUES[cue];
  if (clock - (radio.lastAt.get(cue) ?? -Infinity) < cool || (pending && pending.pri > pri)) return;
  const line = radio.next.get(cue) ?? pick(radio, cue);
  radio.next.delete(cue);
  radio.lastAt.set(cue, clock);
  radio.pending = { cue, line, pri, at: clock + delay, until: clock + delay + ttl, ready: null, decoding: false };
  prepareLine(radio);
}

/** Never the same words twice in a row. */
function pick({ last, rng }: CopRadio, cue: RadioCue): RadioLine {
  return pickOne(
    rng,
    RADIO_LINES[cue].filter((line) => line !== last.get(cue)),
  );
}

function prefetch(radio: CopRadio, cue: RadioCue): void {
  const line = radio.next.get(cue) ?? pick(radio, cue);
  radio.next.set(cue, line);
  radio.clips.load(line.id, false);
}

/** Takes the waiting line one stage further: fetched, then decoded. */
function prepareLine({ pending, clips, host }: CopRadio): void {
  if (!pending || pending.ready || pending.decoding) return;
  const bytes = clips.bytes.get(pending.line.id);
  const ctx = host.context();
  if (!bytes) clips.load(pending.line.id, true);
  else if (ctx) void decode(pending, ctx, bytes, clips);
}

async function decode(cue: PendingCue, ctx: BaseAudioContext, bytes: ArrayBuffer, clips: RadioClips): Promise<void> {
  cue.decoding = true;
  try {
    // Decoding takes its bytes away.
    cue.ready = await ctx.decodeAudioData(bytes.slice(0));
  } catch {
    clips.fail(cue.line.id);
  }
  cue.decoding = false;
}

function speakWhenDue(radio: CopRadio): void {
  const { pending, clock, host } = radio;
  if (!pending || clock < pending.at) return;
  if (clock > pending.until) radio.pending = null;
  else if (channelFree(radio, pending.pri) && host.context()?.state === 'running') {
    if (pending.ready) play(radio, pending, pending.ready);
    else prepareLine(radio);
  }
}

function channelFree({ speaker, clock }: CopRadio, pri: number): boolean {
  if (speaker.playing) return pri > speaker.playing.pri;
  return pri >= URGENT_PRIORITY || clock - speaker.lastEnd >= QUIET_GAP_SECONDS;
}

function play(radio: CopRadio, { cue, line, pri }: PendingCue, clip: AudioBuffer): void {
  cutLine(radio, FADE_SECONDS.interrupted);
  radio.pending = null;
  const output = radio.host.output();
  if (!output) return;
  speak(radio, output, clip, pri);
  radio.last.set(cue, line);
  radio.host.onLine?.(line.text);
  prefetch(radio, cue);
}
