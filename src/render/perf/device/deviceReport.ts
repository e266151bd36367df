/** The picture of the device that goes with a bug report. Whatever the platform will not tell is left out. */
import { sleep } from '@/base/frames';
import { roundTo } from '@/base/maths';
import { settledWithin } from '@/render/warmup/timeLimit';
import { GAME_VERSION } from '@/shell/buildSettings';
import { deviceNavigator, userAgent } from '@/shell/device';
import { deviceName, type PlatformKind, platformKind } from '@/shell/deviceKind';
import { type ErrorEntry, recentErrors } from '@/shell/errorRing';
import { glRendererName } from '@/shell/gpuTier';
import { otaInfo } from '@/shell/update/overTheAir';
import { type GpuDiaryEntry, gpuDiary, heapMiB } from '../gpuDiary';
import type { PerfSource } from '../PerfMonitor';
import { fpsSamples, longTasks } from './fpsSampler';

/** The short names are the server's. */
export interface DeviceReport {
  /**
   * Cut to 400 characters.
   */
  ua: string;
  plat: PlatformKind;
  /** The screen in CSS pixels, "390x844", and its pixel ratio. */
  scr: string;
  /**
   * Rounded to two decimals; 1 where the browser gives no ratio.
   */
  dpr: number;
  ver: string;
  /**
   * Taken before the waits for the hints and the bundle, so an error that happens during them is
   * not in it.
   */
  errs: ErrorEntry[];
  mobile?: boolean;
  /**
   * Empty where the browser has client hints but names no platform; missing where it has no hints
   * at all.
   */
  os?: string;
  osVer?: string;
  model?: string;
  /**
   * `low` is the slowest sample's rate, not that of a single frame; `worstMs` is the longest gap
   * in any kept sample, and `n` the number of samples.
   */
  fps?: { avg: number; low: number; worstMs: number; n: number };
  stalls?: typeof longTasks;
  /** The device's memory in GB, and the scripts' in MiB. */
  mem?: number;
  heap?: number;
  diag?: GpuDiaryEntry[];
  /** The channel and name of the bundle that came over the air. */
  bundle?: string;
  cores?: number;
  /**
   * Details that the browser does not tell become '', 0 or false, so a 0 in `rtt` or `down` can
   * also mean unknown.
   */
  net?: { type: string; eff: string; rtt: number; down: number; save: boolean };
  quality?: string;
  gfx?: Record<string, string>;
  mode?: string;
  audio?: { state: string; rate: number; lat: number };
  gpu?: string;
}

/** What only some browsers offer. */
interface TellingNavigator {
  userAgentData?: {
    mobile: boolean;
    platform?: string;
    getHighEntropyValues(hints: string[]): Promise<{ model?: string; platformVersion?: string }>;
  };
  connection?: { type?: string; effectiveType?: string; rtt?: number; downlink?: number; saveData?: boolean };
}

/**
 * Just the two readers that a report needs, so that a caller can ask for one without a complete
 * PerfSource.
 */
type ReportSource = Pick<PerfSource, 'extra' | 'gl'>;
type Findings = Partial<DeviceReport>;

/**
 * Lengths are in characters. The two waits come one after the other, so together they can hold a
 * report up for about 1300 ms.
 */
const MOST = { agent: 400, gpu: 120, bundle: 40, hintsWaitMs: 800, bundleWaitMs: 500 } as const;
/** Browsers that hide the model all say "K". */
const ANDROID_MODEL = /Android [^;)]*; (?!K(?: Build|\)))([^;)]+?)(?: Build|\))/;

/**
 * Starts from the basics, which are there on every platform, and lays the findings of each reader
 * over them. The arguments are evaluated in order, so the smoothness, the memory and the game's
 * state are read only after both waits, as they are at the end.
 */
export async function collectDeviceReport(source?: ReportSource): Promise<DeviceReport> {
  const basics = {
    ua: userAgent().slice(0, MOST.agent),
    plat: platformKind(),
    scr: `${screen.width}x${screen.height}`,
    dpr: roundTo(devicePixelRatio || 1, 2),
    ver: GAME_VERSION,
    errs: recentErrors(),
  };
  // Without a source the game's readers are not even listed, and the report describes the device
  // alone.
  const readers = [smoothness, resources, connection, ...(source ? [() => gameState(source), () => gpu(source)] : [])];
  return Object.assign(basics, await identity(), await bundle(), ...readers.map(guarded));
}

/**
 * Drops undefined values, so that an unknown field is absent and not present without a value. If
 * the reader throws, all its findings are lost, but those of the other readers stay.
 */
function guarded(read: () => Findings): Findings {
  try {
    return Object.fromEntries(Object.entries(read()).filter(([, value]) => value !== undefined));
  } catch {
    return {};
  }
}

/**
 * Prefers the client hints and falls back to the user agent for the model. `told` is filled from
 * inside `ask`, so when the time runs out it is still the empty object and the code below needs no
 * special case.
 */
async function identity(): Promise<Findings> {
  const hints = (deviceNavigator() as TellingNavigator).userAgentData;
  let told: { model?: string; platformVersion?: string } = {};
  const ask = async (): Promise<void> => {
    told = (await hints?.getHighEntropyValues(['model', 'platformVersion'])) ?? {};
  };
  await settledWithin(ask(), MOST.hintsWaitMs);
  // With `||` an empty hint also falls through to the agent. "Android 14; SM-A546E Build/UP1A)"
  // gives "SM-A546E", while "Android 14; K)" matches nothing and leaves the model out.
  const model = told.model || userAgent().match(ANDROID_MODEL)?.[1];
  return guarded(() => ({
    mobile: hints?.mobile,
    os: hints && (hints.platform ?? ''),
    osVer: told.platformVersion || undefined,
    model: model && deviceName(model),
  }));
}

/**
 * If the sleep ends first there is no info and the finding is empty. The 40 characters cover the
 * channel, the slash and the name together.
 */
async function bundle(): Promise<Findings> {
  const info = await Promise.race([otaInfo(), sleep(MOST.bundleWaitMs)]);
  return info?.bundle ? { bundle: `${info.channel ?? ''}/${info.bundle}`.slice(0, MOST.bundle) } : {};
}

/**
 * With no samples the average is NaN and the extremes are infinite; `n` is 0 then, and the whole
 * group is left out. Samples of 60 and 30 fps give avg 45 and low 30. The stalls are copied,
 * because the sampler goes on counting in the same object.
 */
function smoothness(): Findings {
  const rates = fpsSamples.map(({ fps }) => fps);
  const fps = {
    avg: Math.round(rates.reduce((sum, rate) => sum + rate, 0) / rates.length),
    low: Math.round(Math.min(...rates)),
    worstMs: Math.round(Math.max(...fpsSamples.map(({ worst }) => worst))),
    n: rates.length,
  };
  const diag = gpuDiary();
  return {
    fps: fps.n > 0 ? fps : undefined,
    stalls: longTasks.n > 0 ? { ...longTasks } : undefined,
    diag: diag.length > 0 ? diag : undefined,
  };
}

function resources(): Findings {
  const { deviceMemory, hardwareConcurrency } = deviceNavigator();
  // An unknown heap becomes 0 and then undefined, so that it is left out and not reported as
  // empty.
  return { mem: deviceMemory, heap: Math.round(heapMiB() ?? 0) || undefined, cores: hardwareConcurrency };
}

function connection(): Findings {
  const link = (deviceNavigator() as TellingNavigator).connection;
  if (!link) return {};
  const { type = '', effectiveType = '', rtt = 0, downlink = 0, saveData = false } = link;
  return { net: { type, eff: effectiveType, rtt, down: downlink, save: saveData } };
}

/**
 * Option values become strings, so switches and numbers travel in the same form as names. The mode
 * is the state with its marks, such as "running · online".
 */
function gameState(source: ReportSource): Findings {
  const { quality, gfx, state, online, free, audio } = source.extra();
  return {
    quality,
    gfx: Object.fromEntries(Object.entries(gfx).map(([option, value]) => [option, String(value)])),
    mode: `${state}${online ? ' · online' : ''}${free ? ' · pista livre' : ''}`,
    audio: audio ?? undefined,
  };
}

function gpu(source: ReportSource): Findings {
  return { gpu: glRendererName(source.gl()).slice(0, MOST.gpu) || undefined };
}
