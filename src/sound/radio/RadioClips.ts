/** Fetches the police radio's clips, one at a time and behind everything else, and keeps them compressed. */
import { clipAddress } from './copRadioLines';

/** A due line asks for its clip at every step; one that has just failed must not go to the network each time. */
const RETRY_AFTER_MS = 30_000;

export async function fetchClip(address: string): Promise<ArrayBuffer> {
  const reply = await fetch(address, { priority: 'low' });
  if (!reply.ok) throw new Error(`HTTP ${reply.status}`);
  return reply.arrayBuffer();
}

export class RadioClips {
  readonly bytes = new Map<string, ArrayBuffer>();
  private readonly queue: string[] = [];
  private fetching: string | null = null;
  private readonly failedAt = new Map<string, number>();

  constructor(private readonly onArrival: (id: string) => void) {}

  /** An urgent clip goes to the front of the queue. */
  load(id: string, urgent: boolean): void {
    if (this.bytes.has(id) || id === this.fetching) return;
    if (performance.now() - (this.failedAt.get(id) ?? -Infinity) < RETRY_AFTER_MS) return;
    const place = this.queue.indexOf(id);
    if (place === 0 || (place > 0 && !urgent)) return;
    if (place > 0) this.queue.splice(place, 1);
    if (urgent) this.queue.unshift(id);
    else this.queue.push(id);
    if (this.fetching === null) void this.pump();
  }

  /** For a clip that did not come, or came and was no sound. */
  fail(id: string): void {
    console.warn('[rádio da polícia] não deu para baixar', id);
    this.bytes.delete(id);
    this.failedAt.set(id, performance.now());
  }

  private async pump(): Promise<void> {
    for (let id = this.queue.shift(); id; id = this.queue.shift()) {
      this.fetching = id;
      try {
        this.bytes.set(id, await fetchClip(clipAddress(id)));
        this.onArrival(id);
      } catch {
        this.fail(id);
      }
    }
    this.fetching = null;
  }
}
