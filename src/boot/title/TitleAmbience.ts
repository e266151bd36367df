/**
 * The sound of the night under the opening. It has a small audio context of its own, since the game's does not exist
 * yet. Whatever goes wrong with it, the opening is merely silent.
 */
import { sleep } from '@/base/frames';
import { loadSettings } from '@/shell/settings/settings';
import { applyAudioSession, queryOtherAudio } from '@/sound/audioSession';
import { TrackLibrary } from '@/sound/music/TrackLibrary';

/** `share` is of the music's volume. */
const AMBIENCE = { share: 0.5, inaudible: 0.001, sampleRate: 24_000, fadeInS: 4 } as const;
const WAIT_MS = { otherApp: 400, afterFade: 120 } as const;
const GESTURES = ['pointerdown', 'touchend', 'keydown'] as const;

function openContext(): AudioContext | null {
  for (const options of [{ sampleRate: AMBIENCE.sampleRate }, {}]) {
    try {
      return new AudioContext(options);
    } catch {
      // Not every device takes a rate of the page's choosing, and some have no audio at all.
    }
  }
  return null;
}

export class TitleAmbience {
  private ctx: AudioContext | null = null;
  private buf: AudioBuffer | null = null;
  private gain: GainNode | null = null;
  private level = 0;
  private stopped = false;
  private fadedIn = false;
  private readonly life = new AbortController();

  async load(): Promise<void> {
    const { sound, music, myMusic, mixMusic, volume, musicVolume } = loadSettings();
    this.level = sound && music && !myMusic ? Math.min(1, volume * musicVolume * AMBIENCE.share) : 0;
    if (this.level <= AMBIENCE.inaudible) return;
    const otherApp = await Promise.race([queryOtherAudio(), sleep(WAIT_MS.otherApp)]);
    if (otherApp?.other || this.stopped) return;

    applyAudioSession(mixMusic);
    this.ctx = openContext();
    if (!this.ctx) return;
    const { signal } = this.life;
    document.addEventListener('visibilitychange', () => (document.hidden ? this.pause() : this.resume()), { signal });
    const clip = await new TrackLibrary(this.ctx).load('noite');
    if (this.stopped) return;
    this.buf = clip;
    if (clip) return;
    console.warn('[abertura] sem som ambiente');
    this.dispose();
  }

  start(): void {
    const { ctx, buf } = this;
    if (!ctx || !buf || this.stopped || this.gain) return;
    this.gain = new GainNode(ctx, { gain: 0 });
    const source = new AudioBufferSourceNode(ctx, { buffer: buf, loop: true });
    source.connect(this.gain).connect(ctx.destination);
    source.start(0, Math.random() * buf.duration);

    // A browser may hold the context back until the first touch, and the fade must not run out before that.
    const { signal } = this.life;
    ctx.addEventListener('statechange', () => this.fadeIn(), { signal });
    for (const type of GESTURES) addEventListener(type, () => this.resume(), { signal, once: true, capture: true });
    this.fadeIn();
    if (document.hidden) this.pause();
    else this.resume();
  }

  stop(fadeS: number): void {
    if (this.stopped) return;
    this.stopped = true;
    this.rampTo(0, fadeS);
    if (this.gain) setTimeout(() => this.dispose(), fadeS * 1000 + WAIT_MS.afterFade);
    else this.dispose();
  }

  private pause(): void {
    if (this.ctx?.state === 'running') this.ctx.suspend().catch(() => undefined);
  }

  private resume(): void {
    if (!this.stopped && !document.hidden && this.ctx?.state !== 'running') this.ctx?.resume().catch(() => undefined);
  }

  private fadeIn(): void {
    if (this.fadedIn || this.stopped || this.ctx?.state !== 'running') return;
    this.fadedIn = true;
    this.rampTo(this.level, AMBIENCE.fadeInS);
  }

  private rampTo(level: number, seconds: number): void {
    if (!this.gain) return;
    const { gain, context } = this.gain;
    const present = gain.value;
    gain.cancelScheduledValues(context.currentTime);
    gain.setValueAtTime(present, context.currentTime);
    gain.linearRampToValueAtTime(level, context.currentTime + seconds);
  }

  /** Closing the context ends its source too. */
  private dispose(): void {
    this.life.abort();
    this.ctx?.close().catch(() => undefined);
    this.ctx = this.buf = this.gain = null;
  }
}
