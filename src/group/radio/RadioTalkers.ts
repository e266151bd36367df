/**
 * The others on the air. Their sound comes in chunks that the network delivers when it likes, so each talker has a
 * buffer on the audio clock: it starts a little late, and from then on one chunk follows the other without a gap.
 */
import { bufferSource, disconnectAtEnd, gainNode, holdParam, monoBuffer } from '@/sound/graph/nodes';
import type { BeepLimits } from './sound/BeepLimits';
import { fromBase64, fromMuLaw } from './sound/muLaw';
import type { RadioBus } from './sound/RadioBus';
import { type BeepMode, playCrackle, playOpening, playSquelch } from './sound/radioSounds';

/** Seconds ahead of the audio clock: where a talker starts, when the buffer counts as empty, and as full. */
const BUFFER = { lead: 0.2, empty: 0.02, full: 0.9 } as const;
const LONGEST_CHUNK = 4000;
const SILENT_MS = 5000;
/** A talker fades from the list this long after their last sound. */
const FADE_S = { stopped: 0.35, cut: 0.12 } as const;
const OPENS_AFTER_S = 0.01;

type Ending = 'stopped' | 'cut' | 'silent';

interface Talker {
  readonly id: number;
  readonly gain: GainNode;
  /** On the audio clock: when the next chunk starts, and when a talker who has stopped is forgotten. */
  next: number;
  until: number;
  /** On the page's. */
  lastAt: number;
  live: boolean;
  /** This turn makes no noises but the voice. */
  quiet: boolean;
}

export class RadioTalkers {
  private readonly talkers = new Map<number, Talker>();

  constructor(
    private readonly bus: RadioBus,
    private readonly beeps: BeepLimits,
  ) {}

  /** Also those whose last words are still to be heard. */
  get ids(): number[] {
    return [...this.talkers.keys()];
  }

  get liveCount(): number {
    return [...this.talkers.values()].filter(({ live }) => live).length;
  }

  begin(id: number, mode: BeepMode, isQuiet: boolean): void {
    const { ctx } = this.bus;
    const talker = this.talkers.get(id) ?? this.add(id);
    const now = performance.now();
    talker.lastAt = now;
    if (talker.live) return;
    talker.live = true;
    talker.next = 0;
    holdParam(talker.gain.gain, ctx.currentTime);
    talker.gain.gain.setValueAtTime(1, ctx.currentTime);
    talker.quiet = isQuiet || !this.beeps.take(id, now);
    if (!talker.quiet) playOpening(this.bus, ctx.currentTime + OPENS_AFTER_S, mode);
  }

  /** One whose beginning was lost is let in here. */
  play(id: number, sound: string, mode: BeepMode): void {
    const bytes = fromBase64(sound);
    if (!bytes || bytes.length === 0 || bytes.length > LONGEST_CHUNK) return;
    this.begin(id, mode, false);
    const talker = this.talkers.get(id);
    const { ctx } = this.bus;
    const now = ctx.currentTime;
    if (!talker) return;
    if (talker.next < now + BUFFER.empty) talker.next = now + BUFFER.lead;
    if (talker.next > now + BUFFER.full) return;
    const source = bufferSource(ctx, monoBuffer(ctx, fromMuLaw(bytes, ctx.sampleRate)));
    source.connect(talker.gain);
    source.start(talker.next);
    disconnectAtEnd(source);
    talker.next += source.buffer?.duration ?? 0;
  }

  /** What has arrived is played to its end. */
  end(id: number, how: Ending): void {
    const talker = this.talkers.get(id);
    if (!talker?.live) return;
    const endsAt = Math.max(this.bus.ctx.currentTime, talker.next);
    talker.live = false;
    talker.until = endsAt + (how === 'cut' ? FADE_S.cut : FADE_S.stopped);
    if (how === 'cut') talker.gain.gain.setValueAtTime(0, endsAt);
    if (how === 'silent' || talker.quiet || this.beeps.isQuiet(id, performance.now())) return;
    if (how === 'cut') playCrackle(this.bus, endsAt);
    else playSquelch(this.bus, endsAt);
  }

  /** A talker who said nothing for long has been cut off, and one who has faded is forgotten. */
  tick(): void {
    for (const talker of [...this.talkers.values()]) {
      if (talker.live && performance.now() - talker.lastAt > SILENT_MS) this.end(talker.id, 'stopped');
      else if (!talker.live && this.bus.ctx.currentTime >= talker.until) this.drop(talker);
    }
  }

  /** At once, with all that they still had to say. */
  dropIf(isUnwanted: (id: number) => boolean): void {
    for (const talker of [...this.talkers.values()]) if (isUnwanted(talker.id)) this.drop(talker);
  }

  private add(id: number): Talker {
    const gain = gainNode(this.bus.ctx, 1);
    gain.connect(this.bus.input);
    const talker = { id, gain, next: 0, until: 0, lastAt: 0, live: false, quiet: false };
    this.talkers.set(id, talker);
    return talker;
  }

  private drop({ id, gain }: Talker): void {
    gain.disconnect();
    this.talkers.delete(id);
  }
}
