/** Films the game's canvas into a file, where the browser can. */
import { inAppShell } from '@/shell/appShell';
import { canShareFile } from './replayFiles';

export const VIDEO_BPS = 4_000_000;
const FRAMES_PER_SECOND = 30;
const CHUNK_MS = 1000;
/** The first that the browser can make is taken. */
const VIDEO_TYPES = [
  'video/mp4;codecs=avc1',
  'video/mp4',
  'video/webm;codecs=vp9',
  'video/webm;codecs=vp8',
  'video/webm',
] as const;

const plainType = (type: string): string => type.split(';')[0];
export const extensionOf = (type: string) => (type.includes('mp4') ? 'mp4' : 'webm');

/** Null where no video can be made, or the player could not be given it. */
export function videoType(): string | null {
  if (!('MediaRecorder' in globalThis) || !('captureStream' in HTMLCanvasElement.prototype)) return null;
  const type = VIDEO_TYPES.find((candidate) => MediaRecorder.isTypeSupported(candidate));
  if (!type) return null;
  const sample = () => new File(['a'], `a.${extensionOf(type)}`, { type: plainType(type) });
  return inAppShell() && !canShareFile(sample()) ? null : type;
}

export class CanvasVideo {
  private rec: MediaRecorder | null = null;
  private stream: MediaStream | null = null;
  private parts: Blob[] = [];

  constructor(private readonly type: string) {}

  start(canvas: HTMLCanvasElement): boolean {
    try {
      this.stream = canvas.captureStream(FRAMES_PER_SECOND);
      this.rec = new MediaRecorder(this.stream, { mimeType: this.type, videoBitsPerSecond: VIDEO_BPS });
      this.rec.addEventListener('dataavailable', ({ data }) => data.size > 0 && this.parts.push(data));
      this.rec.start(CHUNK_MS);
      return true;
    } catch {
      this.release();
      return false;
    }
  }

  /** Null when nothing was filmed. */
  async stop(): Promise<Blob | null> {
    const { rec } = this;
    const stopped = new Promise((resolve) => rec?.addEventListener('stop', resolve));
    // It stops by itself when its picture is taken away.
    if (rec && rec.state !== 'inactive') {
      rec.stop();
      await stopped;
    }
    const { parts } = this;
    this.release();
    return parts.length > 0 ? new Blob(parts, { type: plainType(this.type) }) : null;
  }

  cancel(): void {
    if (this.rec?.state === 'recording') this.rec.stop();
    this.release();
  }

  private release(): void {
    for (const track of this.stream?.getTracks() ?? []) track.stop();
    this.rec = this.stream = null;
    this.parts = [];
  }
}
