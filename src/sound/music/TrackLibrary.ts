/** Fetches and decodes the music's files. The compressed bytes are kept; a decoded loop belongs to whoever plays it. */
import { getOrMake } from '@/base/collections/getOrMake';
import { deviceNavigator, isIosDevice, userAgent } from '@/shell/device';
import { type MusicFormat, musicFormat, otherMusicFormat, type TrackId, trackAddress } from './musicTracks';

/** A decoded loop is held whole in memory: 21 MB for the longest at 48 kHz, a third less at this rate. */
const SMALL_DEVICE = { rate: 32000, memoryGb: 4 } as const;
const ASSUMED_MEMORY_GB = 8;

function isSmallDevice(): boolean {
  const { deviceMemory = ASSUMED_MEMORY_GB } = deviceNavigator();
  return userAgent().includes('Android') || isIosDevice() || deviceMemory <= SMALL_DEVICE.memoryGb;
}

export class TrackLibrary {
  /** The format that is tried first. */
  private ext = musicFormat();
  private readonly rate: number;
  /** By address. */
  private readonly bytes = new Map<string, Promise<ArrayBuffer | null>>();
  private readonly decoding = new Map<TrackId, Promise<AudioBuffer | null>>();

  constructor(private readonly ctx: BaseAudioContext) {
    this.rate = isSmallDevice() ? Math.min(SMALL_DEVICE.rate, ctx.sampleRate) : ctx.sampleRate;
  }

  /** Has the file at hand by the time that it is asked for. */
  fetchAhead(id: TrackId): void {
    void this.fetchBytes(trackAddress(id, this.ext));
  }

  /** Null when the track can be had in neither format. */
  load(id: TrackId): Promise<AudioBuffer | null> {
    return getOrMake(this.decoding, id, () => this.decodeId(id).finally(() => this.decoding.delete(id)));
  }

  private async decodeId(id: TrackId): Promise<AudioBuffer | null> {
    const preferred = this.ext;
    const first = await this.decodeFile(id, preferred);
    if (first) return first;
    const other = otherMusicFormat(preferred);
    const second = await this.decodeFile(id, other);
    if (second) this.ext = other;
    return second;
  }

  private async decodeFile(id: TrackId, format: MusicFormat): Promise<AudioBuffer | null> {
    const address = trackAddress(id, format);
    const bytes = await this.fetchBytes(address);
    const buffer = bytes && (await this.decode(bytes));
    if (!buffer) this.bytes.delete(address);
    return buffer;
  }

  private async fetchBytes(address: string): Promise<ArrayBuffer | null> {
    const request = getOrMake(this.bytes, address, () =>
      fetch(address)
        .then((reply) => (reply.ok ? reply.arrayBuffer() : null))
        .catch(() => null),
    );
    const bytes = await request;
    // The next to need it tries again.
    if (!bytes) this.bytes.delete(address);
    return bytes;
  }

  /** A context decodes to its own rate, so a lower one takes a context of its own. */
  private async decode(bytes: ArrayBuffer): Promise<AudioBuffer | null> {
    const lowered =
      this.rate !== this.ctx.sampleRate && (await decodeWith(() => new OfflineAudioContext(2, 1, this.rate), bytes));
    return lowered || decodeWith(() => this.ctx, bytes);
  }
}

async function decodeWith(context: () => BaseAudioContext, bytes: ArrayBuffer): Promise<AudioBuffer | null> {
  try {
    // Decoding takes its bytes away.
    return (await context().decodeAudioData(bytes.slice(0))) ?? null;
  } catch {
    return null;
  }
}
