/** What the game tells the performance monitor and the GPU diary about itself. */
import { roundTo } from '@/base/maths';
import { batchStats } from '@/render/batch/hostedBatches';
import { perfInfo } from '@/render/GameRenderer';
import type { GpuDiarySource } from '@/render/perf/gpuDiary';
import type { PerfSource } from '@/render/perf/PerfMonitor';
import { batterySaver, gfxAutoAdj, gfxNow, lobbyFpsCap, ritmoOn } from '@/render/quality/gfxOptions';
import { takeGpuPanel } from '@/render/quality/governor/adaptation';
import { refreshStats } from '@/render/quality/refresh/RefreshRateManager';
import { programCount } from '@/render/warmup/shaderWarmup';
import { worldStats } from '@/road/world/WorldStreamer';
import { diag } from '@/sound/soundCore';
import { raceFpsCap } from '../frame/frameCap';
import type { Game } from '../Game';
import { RUN_STATES } from '../gameStates';
import { benchResult } from './deviceBench';

/**
 * Hands the monitor a set of functions instead of values, so each figure is read from the live
 * game at the moment it is asked for. The fuller snapshot comes from readout, which gathers
 * settings, pacing, caches and sound and draws on audioReadout and modeOf. diarySource serves the
 * GPU diary in the same way, with a shorter description of place and quality.
 */
export function perfSource(game: Game): PerfSource {
  return {
    render: () => perfInfo(game.renderer),
    frameInfo: () => game.renderer.frameInfo,
    gpuTake: () => takeGpuPanel(game.renderer),
    gl: () => game.renderer.renderer.getContext(),
    programs: () => programCount(game.renderer),
    state: () => game.state,
    where() {
      const { biome, type } = game.route.segmentAt(game.worldDistance);
      return biome ?? type;
    },
    dist: () => game.worldDistance,
    extra: () => readout(game),
  };
}

function readout(game: Game) {
  const { settings, loop, online, garage } = game;
  // With P at 16.67 and k at 2, the ritmo entry reads 60 hz and 30 fps; a k of 0 gives 0 fps
  // instead of a division by zero.
  const { P, k } = loop.rt;
  return {
    state: game.state,
    km: roundTo(game.worldDistance / 1000, 1),
    free: online.mode === 'free',
    online: online.match !== null,
    mode: modeOf(game),
    micro: game.graphics.micro,
    garage: garage.garageOpen,
    quality: settings.quality,
    qualityAuto: settings.qualityAuto,
    autoAdj: gfxAutoAdj(),
    bench: benchResult(game),
    lite: settings.lite,
    gfx: { ...gfxNow },
    battery: batterySaver(),
    fpsCap: raceFpsCap(game),
    lobbyFps: lobbyFpsCap(),
    vsyncMs: roundTo(loop.vsync, 1),
    ritmo: ritmoOn() ? { hz: Math.round(1000 / P), fps: k > 0 ? Math.round(1000 / (k * P)) : 0 } : null,
    tela: loop.hz && refreshStats(loop.hz),
    traffic: game.traffic.cars.length,
    audio: audioReadout(game),
    caches: { world: worldStats(game.world), batches: batchStats(game.renderer) },
  };
}

function audioReadout({ audio }: Game) {
  const { context } = audio;
  if (!context) return null;
  // Only a real-time AudioContext has baseLatency, so another kind of context reports 0.
  const lat = context instanceof AudioContext ? roundTo(context.baseLatency, 3) : 0;
  return { state: context.state, rate: context.sampleRate, lat, ...diag(audio) };
}

export function diarySource(game: Game): GpuDiarySource {
  return {
    // Outside a run the distance is -1, which cannot be confused with the 0 of a run's beginning.
    km: () => (RUN_STATES.has(game.state) ? game.worldDistance / 1000 : -1),
    where() {
      // Without a run the route says nothing useful, so the state and the current HUD screen name
      // the place instead.
      if (!RUN_STATES.has(game.state)) return `${game.state}/${game.hud.current}`;
      const { type, biome, label } = game.route.segmentAt(game.worldDistance);
      return `${game.state} ${type}${biome ? `/${biome}` : ''} ${label}${game.online.match ? ' (online)' : ''}`;
    },
    // An asterisk marks low scenery, as in "medium*", because that option can differ from the
    // tier.
    quality: () => `${game.settings.quality}${game.world.lowScenery ? '*' : ''}`,
    rests: () => game.loop.rest !== undefined,
  };
}

/**
 * The order decides where several conditions hold: an online match outranks training, which
 * outranks a live stream, a career run and a daily one. The run mode is consulted only when none
 * of these applies.
 */
function modeOf({ treino, streamer, careerRun, runMode, dailyRun, online }: Game): string {
  if (online.match) return online.timed ? 'online' : 'livre';
  if (treino.active) return treino.perfBot ? 'teste' : 'treino';
  if (streamer.active) return 'live';
  if (careerRun.crStart) return 'carreira';
  if (dailyRun) return 'desafio';
  return runMode === 'classic' ? 'recorde' : 'perseguicao';
}
