/** Reads the small files that say which version is the newest. No cache may answer for them. */
import { asRecord, type RawRecord } from '@/base/fields';

/** Null when the file cannot be had or is no JSON. */
export async function fetchFresh(address: string, signal?: AbortSignal): Promise<RawRecord | null> {
  try {
    const response = await fetch(`${address}?t=${Date.now()}`, { cache: 'no-store', signal });
    return response.ok ? asRecord(await response.json()) : null;
  } catch {
    return null;
  }
}
