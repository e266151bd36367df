/** The performance report: everything that the monitor has measured, and the device that it was measured on. */
import { bootMarks, perfEvents } from '@/base/perfLog';
import { inAppShell, storeName } from '@/shell/appShell';
import { BUILD_TAG, GAME_VERSION } from '@/shell/buildSettings';
import { deviceNavigator, userAgent } from '@/shell/device';
import { glRendererName } from '@/shell/gpuTier';
import type { PerfMonitor, PerfSource } from './PerfMonitor';
import { heapMB, recentFigures, sessionFigures, UNAVAILABLE } from './perfFigures';

export type PerfReport = ReturnType<typeof perfReport>;
type Gl = ReturnType<PerfSource['gl']>;

/**
 * Only the latest events go into the report, which bounds its length.
 */
const REPORTED_EVENTS = 120;

/**
 * Filled by the first `deviceOf` and kept until the page is reloaded.
 */
let device: ReturnType<typeof describeDevice> | undefined;

function gpuVendor(gl: Gl): string {
  // Null where the browser withholds the extension; its constant is needed for the question, so
  // there is nothing to ask then.
  const debugInfo = gl.getExtension('WEBGL_debug_renderer_info');
  return (debugInfo && gl.getParameter(debugInfo.UNMASKED_VENDOR_WEBGL)) || UNAVAILABLE;
}

function describeDevice(gl: Gl) {
  const { platform = '', hardwareConcurrency, deviceMemory } = deviceNavigator();
  // Null when the context is lost; the empty list then answers false for each extension.
  const supported = gl.getSupportedExtensions() ?? [];
  // One name is enough, because WebGL 1 and WebGL 2 call the same ability by different names.
  const has = (...names: string[]): boolean => names.some((name) => supported.includes(name));
  return {
    version: GAME_VERSION,
    build: BUILD_TAG,
    mode: import.meta.env.DEV ? 'desenvolvimento' : 'produção',
    store: storeName() || 'site',
    native: inAppShell(),
    ua: userAgent(),
    platform,
    cores: hardwareConcurrency ?? UNAVAILABLE,
    memoryGB: deviceMemory ?? UNAVAILABLE,
    dpr: devicePixelRatio,
    screen: [screen.width, screen.height],
    gl: 'beginQuery' in gl ? 'webgl2' : 'webgl1',
    gpu: glRendererName(gl) || UNAVAILABLE,
    gpuVendor: gpuVendor(gl),
    maxTexture: Number(gl.getParameter(gl.MAX_TEXTURE_SIZE)),
    ext: {
      multiDraw: has('WEBGL_multi_draw'),
      parallelShaderCompile: has('KHR_parallel_shader_compile'),
      timerQuery: has('EXT_disjoint_timer_query_webgl2', 'EXT_disjoint_timer_query'),
      colorBufferHalfFloat: has('EXT_color_buffer_half_float', 'EXT_color_buffer_float'),
    },
  };
}

/** Asked once: each of these questions waits for the GPU. */
export function deviceOf(source: PerfSource) {
  // The first answer stands for every later call, even one with another source.
  device ??= describeDevice(source.gl());
  return device;
}

/**
 * Milliseconds since the navigation began. Without a navigation entry only the game's own marks
 * remain; with one, its three times replace marks of the same name. `load` is 0 as long as the
 * load event has not ended.
 */
function bootTimes(): Record<string, number> {
  const page = performance.getEntriesByType('navigation').at(0) as PerformanceNavigationTiming | undefined;
  if (!page) return bootMarks();
  return {
    ...bootMarks(),
    responseEnd: Math.round(page.responseEnd),
    domContentLoaded: Math.round(page.domContentLoadedEventEnd),
    load: Math.round(page.loadEventEnd),
  };
}

/**
 * Gathers plain values that can go straight into JSON. `now` comes from the recent samples and
 * `session` from all since the last reset. The minutes and spikes are copied into new arrays, so a
 * report already handed out does not grow while the monitor goes on.
 */
export function perfReport(monitor: PerfMonitor) {
  const { source, session } = monitor;
  return {
    schema: 'corvena-perf/1',
    at: new Date().toISOString(),
    env: deviceOf(source),
    render: source.render(),
    game: source.extra(),
    now: recentFigures(monitor),
    session: sessionFigures(session),
    intervalHistogram: session.total.iv.filledBins(),
    heapMB: heapMB(),
    boot: bootTimes(),
    minutes: [...session.minutes],
    spikes: [...session.spikes],
    events: perfEvents().slice(-REPORTED_EVENTS),
  };
}
