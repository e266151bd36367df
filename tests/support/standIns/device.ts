/** A make-believe device for tests under Node: its storage, its browser's answers and its address. */
import { vi } from 'vitest';

export class FakeStorage {
  readonly items = new Map<string, string>();
  /** `full` refuses writes; `blocked` refuses everything. */
  state: 'working' | 'full' | 'blocked' = 'working';

  getItem(key: string): string | null {
    this.refuseWhen('blocked');
    return this.items.get(key) ?? null;
  }

  setItem(key: string, text: string): void {
    this.refuseWhen('blocked');
    this.refuseWhen('full');
    this.items.set(key, text);
  }

  removeItem(key: string): void {
    this.refuseWhen('blocked');
    this.items.delete(key);
  }

  json(key: string) {
    return JSON.parse(this.items.get(key) ?? 'null');
  }

  private refuseWhen(state: FakeStorage['state']): void {
    if (this.state === state) throw new Error(`storage is ${state}`);
  }
}

export interface FakeDevice {
  /** Texts are stored as they are, anything else as JSON. */
  stored?: Record<string, unknown>;
  navigator?: object;
  /** The media queries that match. */
  media?: string[];
  url?: string;
}

export const TOUCH_MEDIA = ['(hover: none)', '(pointer: coarse)'];

/** Like opening the page anew: modules imported after this have forgotten everything. */
export function installDevice(device: FakeDevice = {}): FakeStorage {
  const storage = new FakeStorage();
  for (const [key, value] of Object.entries(device.stored ?? {})) {
    storage.setItem(key, typeof value === 'string' ? value : JSON.stringify(value));
  }
  vi.resetModules();
  vi.stubGlobal('localStorage', storage);
  vi.stubGlobal('navigator', device.navigator ?? { userAgent: 'Desktop' });
  vi.stubGlobal('location', Object.assign(new URL(device.url ?? 'https://corvena.test/'), { reload() {} }));
  vi.stubGlobal('matchMedia', (query: string) =>
    Object.assign(new EventTarget(), { matches: device.media?.includes(query) ?? false }),
  );
  return storage;
}
