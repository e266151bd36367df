/**
 * The periodic waves of all engines, one for each layout and lope. They are made ahead of need, their spectra in a
 * worker, so that a rival's first appearance costs no frame.
 */
import { hasFrames } from '@/base/frames';
import { warmTimed, warmWhenFree } from '@/base/loading/warmGate';
import { ENGINE_SOUNDS, type EngineSound, POLICE_ENGINE_SOUND, waveKey } from '@/cars/catalogue/engineSounds';
import type { SoundEngine } from '../SoundEngine';
import { engineSpectrum, HARMONICS, type Spectrum } from './engineSpectrum';
import type { WavesAnswer, WavesRequest } from './wavesWorker';

const FLUSH_SLICE_MS = 4;

export class WaveCache {
  readonly waves = new Map<string, PeriodicWave>();
  /** Spectra that the worker has sent and no wave has used. */
  readonly cycles = new Map<string, Spectrum>();
  wavesTodo: EngineSound[] = [];
  flushRaf = 0;
}

export function waveFor(
  cache: WaveCache,
  ctx: BaseAudioContext,
  profile: EngineSound,
  harmonics: number = HARMONICS.others,
): PeriodicWave {
  const key = harmonics === HARMONICS.others ? waveKey(profile) : `${waveKey(profile)}|${harmonics}`;
  let wave = cache.waves.get(key);
  if (!wave) {
    const { real, imag } = cache.cycles.get(key) ?? engineSpectrum(profile, harmonics);
    wave = ctx.createPeriodicWave(real, imag);
    cache.cycles.delete(key);
    cache.waves.set(key, wave);
  }
  return wave;
}

/** Makes every wave of the catalogue in the background, the police's first. */
export function warmWaves(cache: WaveCache, ctx: BaseAudioContext): void {
  const profiles = [POLICE_ENGINE_SOUND, ...Object.values(ENGINE_SOUNDS)];
  const byKey = new Map(profiles.map((profile) => [waveKey(profile), profile]));
  cache.wavesTodo = [...byKey.values()];
  cyclesOffThread(cache, cache.wavesTodo);
  const step = (): void => {
    if (warmTimed(() => makeNextWave(cache, ctx))) warmWhenFree(1, step);
  };
  warmWhenFree(1, step);
}

/** Makes the remaining waves within the next frames: the warm gate sleeps during a race. */
export function flushWaves({ waves: cache, context }: SoundEngine): void {
  if (!context || cache.flushRaf) return;
  const slice = (): void => {
    cache.flushRaf = 0;
    const deadline = hasFrames() ? performance.now() + FLUSH_SLICE_MS : Infinity;
    while (makeNextWave(cache, context)) {
      if (performance.now() < deadline) continue;
      cache.flushRaf = requestAnimationFrame(slice);
      return;
    }
  };
  slice();
}

/** False when there was none left to make. */
function makeNextWave(cache: WaveCache, ctx: BaseAudioContext): boolean {
  const profile = cache.wavesTodo.shift();
  if (profile) waveFor(cache, ctx, profile);
  return profile !== undefined;
}

function cyclesOffThread(cache: WaveCache, profiles: readonly EngineSound[]): void {
  if (typeof Worker !== 'function') return;
  const request: WavesRequest = profiles.map((it) => ({ key: waveKey(it), layout: it.layout, lope: it.lope }));
  let unanswered = request.length;
  try {
    const worker = new Worker(new URL('./wavesWorker.ts', import.meta.url), { type: 'module' });
    worker.onmessage = ({ data }: MessageEvent<WavesAnswer>) => {
      if (data.real && !cache.waves.has(data.key)) cache.cycles.set(data.key, data);
      if (--unanswered === 0) worker.terminate();
    };
    worker.onerror = () => worker.terminate();
    worker.postMessage(request);
  } catch {
    // Whatever no worker has answered is computed when its wave is made.
  }
}
