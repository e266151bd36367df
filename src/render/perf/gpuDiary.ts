/**
 * A short diary of lost GPU contexts and long frames. It survives a reload, so that a player's report can tell where
 * the game froze.
 */
import { asRecord, isFiniteNumber, numberIn, oneOf, textOr } from '@/base/fields';
import { once } from '@/base/loading/once';
import { roundTo } from '@/base/maths';
import { readJson, writeJson } from '@/base/storage';

/** Context lost, context restored, a long frame, a stall. */
const KINDS = ['perdida', 'voltou', 'quadro', 'travada'] as const;

export interface GpuDiaryEntry {
  /** Wall-clock time. */
  at: number;
  /** What happened. */
  k: (typeof KINDS)[number];
  /** The gap, or the time since the loss. */
  ms: number;
  /** -1 outside a run. */
  km: number;
  /** Where in the game it happened. */
  w: string;
  /** At which quality it happened. */
  q: string;
  /** Script heap in MiB; 0 where the browser does not tell. */
  mb: number;
}

export interface GpuDiarySource {
  km(): number;
  where(): string;
  quality(): string;
  /** The game itself lets the display be for now. */
  rests(): boolean;
}

const KEY = 'corvena.diagGpu';
const MOST = { entries: 16, where: 48, quality: 10 } as const;
const GAP_MS = { long: 250, stall: 2000 } as const;
const WRITE_AFTER_MS = 4000;
const LOOK_AGAIN_MS = 1000;
const NOWHERE = { km: -1, w: '', q: '' } as const;

let source: GpuDiarySource | null = null;
let plannedWrite: ReturnType<typeof setTimeout> | null = null;

function parseEntry(raw: unknown): GpuDiaryEntry[] {
  const { at, k, ms, km, w, q, mb } = asRecord(raw);
  if (!isFiniteNumber(at)) return [];
  const place = { km: numberIn(km, -1, Infinity, -1), w: textOr(w, MOST.where, ''), q: textOr(q, MOST.quality, '') };
  const amount = (value: unknown): number => numberIn(value, 0, Infinity, 0);
  return [{ at, k: oneOf(k, KINDS, 'quadro'), ms: amount(ms), ...place, mb: amount(mb) }];
}

const entries = once(() => {
  const stored = readJson(KEY);
  return Array.isArray(stored) ? stored.flatMap(parseEntry).slice(-MOST.entries) : [];
});

/** Null where the browser does not tell. */
export function heapMiB(): number | null {
  const { memory }: Performance & { memory?: { usedJSHeapSize: number } } = performance;
  return memory ? memory.usedJSHeapSize / 2 ** 20 : null;
}

export function setGpuDiarySource(next: GpuDiarySource): void {
  source = next;
}

export function gpuDiary(): GpuDiaryEntry[] {
  return structuredClone(entries());
}

function currentPlace(): Pick<GpuDiaryEntry, 'km' | 'w' | 'q'> {
  try {
    if (!source) return NOWHERE;
    const km = source.km() < 0 ? -1 : roundTo(source.km(), 2);
    return { km, w: source.where().slice(0, MOST.where), q: source.quality().slice(0, MOST.quality) };
  } catch {
    return NOWHERE;
  }
}

function write(): void {
  if (plannedWrite !== null) clearTimeout(plannedWrite);
  plannedWrite = null;
  writeJson(KEY, entries());
}

function flush(): void {
  if (plannedWrite !== null) write();
}

export function logGpuEvent(kind: GpuDiaryEntry['k'], ms = 0): void {
  const list = entries();
  list.push({ at: Date.now(), k: kind, ms: Math.round(ms), ...currentPlace(), mb: Math.round(heapMiB() ?? 0) });
  // Losses and stalls are rare and tell more, so they are written at once and outlive the merely long frames.
  const oldestLongFrame = list.findIndex(({ k }) => k === 'quadro');
  if (list.length > MOST.entries) list.splice(Math.max(0, oldestLongFrame), 1);
  if (kind === 'quadro') plannedWrite ??= setTimeout(write, WRITE_AFTER_MS);
  else write();
}

/** Watches the display's own callbacks, so it also sees the stalls of frames that the game skips. */
export function installGpuDiary(): void {
  let lastFrameAt = 0;
  const onFrame = (now: number): void => {
    if (source?.rests()) {
      lastFrameAt = 0;
      setTimeout(requestAnimationFrame, LOOK_AGAIN_MS, onFrame);
      return;
    }
    requestAnimationFrame(onFrame);
    const gapMs = lastFrameAt > 0 ? now - lastFrameAt : 0;
    lastFrameAt = document.hidden ? 0 : now;
    if (gapMs >= GAP_MS.stall) logGpuEvent('travada', gapMs);
    else if (gapMs > GAP_MS.long) logGpuEvent('quadro', gapMs);
  };
  document.addEventListener('visibilitychange', () => {
    lastFrameAt = 0;
    flush();
  });
  addEventListener('pagehide', flush);
  requestAnimationFrame(onFrame);
}
