/**
 * The update during an app's start. The plugin's check includes the download and may take long, so the site's manifest
 * is read beside it, to learn quickly whether there is anything worth waiting for. Every wait is capped.
 */
import { asRecord, isFiniteNumber, type RawRecord } from '@/base/fields';
import { sleep } from '@/base/frames';
import { readText, writeText } from '@/base/storage';
import { withTimeout } from '@/base/withTimeout';
import { siteUrl } from '@/shell/siteLinks';
import { fetchFresh } from './freshFile';
import {
  applyOtaNow,
  checkOta,
  hasOta,
  isOtaReady,
  markOtaBooted,
  otaInfo,
  RESET_KEY,
  readyOtaKey,
  SWITCH_MS,
} from './overTheAir';

type Verdict = 'newer' | 'same' | 'unknown';
/** Takes a share from 0 to 1, and null when the update is no longer to be shown. */
type ShowProgress = (share: number | null) => void;

interface BootCheck {
  readonly startedAt: number;
  readonly check: Promise<void>;
  readonly verdict: Promise<Verdict>;
}

const FORCED_KEY = 'corvena.ota.forcado';
const CAP_MS = { answer: 3000, manifest: 2500 } as const;
/** How long the start waits for the check, from its beginning. */
const HOLD_MS: Readonly<Record<Verdict, number>> = { newer: 25_000, unknown: 2500, same: 0 };
/** The plugin reports no progress, so the bar follows a curve that never arrives. */
const PROGRESS = { everyMs: 250, paceMs: 7000, most: 0.95 } as const;

let boot: BootCheck | null = null;

const within = <T>(answer: Promise<T>, ms: number) => Promise.race([answer, sleep(ms)]);

export function beginBootOtaCheck(): void {
  if (hasOta()) boot ??= { startedAt: performance.now(), check: checkOta(true), verdict: manifestVerdict() };
}

async function manifestVerdict(): Promise<Verdict> {
  const info = await otaInfo();
  if (typeof info?.channel !== 'string' || !/^[a-z]+$/.test(info.channel)) return 'unknown';
  const address = siteUrl(`ota/${info.channel}/manifest.json`);
  const manifest = await withTimeout(CAP_MS.manifest, (signal) => fetchFresh(address, signal));
  try {
    return judgeBundle(asRecord(JSON.parse(String(manifest?.m))), info);
  } catch {
    return 'unknown';
  }
}

function judgeBundle({ id, nativeMin, rollback }: RawRecord, info: RawRecord): Verdict {
  if (rollback === true || typeof id !== 'string') return 'unknown';
  const needsNewerApp = isFiniteNumber(nativeMin) && isFiniteNumber(info.native) && nativeMin > info.native;
  const isHere = id === info.bundle || id === info.pending || (info.bundle === 'builtin' && id === info.embedded);
  return needsNewerApp || isHere ? 'same' : 'newer';
}

/** Holds the start while a newer bundle is on its way, and applies one that is ready. It never fails. */
export async function otaBootGate(showProgress?: ShowProgress): Promise<void> {
  if (!boot) return;
  await within(markOtaBooted(), CAP_MS.answer);
  if (!isOtaReady()) await awaitDownload(boot, showProgress);
  await forceApplyOta(showProgress);
  showProgress?.(null);
}

async function awaitDownload({ startedAt, check, verdict }: BootCheck, showProgress?: ShowProgress): Promise<void> {
  // A check that has ended leaves nothing to wait for, whatever the manifest says.
  const checked = check.then((): Verdict => 'same');
  const known = (await within(Promise.race([checked, verdict]), CAP_MS.answer)) ?? 'unknown';
  const from = performance.now();
  const leftMs = startedAt + HOLD_MS[known] - from;
  if (leftMs <= 0) return;
  const report = (): void => {
    const share = 1 - Math.exp((from - performance.now()) / PROGRESS.paceMs);
    if (known === 'newer') showProgress?.(Math.min(PROGRESS.most, share));
  };
  report();
  const reporting = setInterval(report, PROGRESS.everyMs);
  await within(check, leftMs);
  clearInterval(reporting);
}

/** A bundle is forced once. One that the shell rolls back would otherwise be applied at every start. */
async function forceApplyOta(showProgress?: ShowProgress): Promise<void> {
  let key = readyOtaKey();
  if (key === RESET_KEY) key = `${RESET_KEY}:${(await within(otaInfo(), CAP_MS.answer))?.bundle ?? ''}`;
  if (!key || key === readText(FORCED_KEY) || !writeText(FORCED_KEY, key)) return;
  showProgress?.(1);
  if (await applyOtaNow()) await sleep(SWITCH_MS);
}

/** A download that ended while the title was up is applied before the player has begun anything. */
export async function applyOtaAfterTitle(): Promise<void> {
  if (boot) await forceApplyOta();
}
