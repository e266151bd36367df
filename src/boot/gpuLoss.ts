/** A phone may take the GPU away at any time. When it does not give it back, only a reload brings the picture back. */
import { markHeavy, perfEvent } from '@/base/perfLog';
import { markShowroomPatchFault } from '@/render/bend/showroomLights';
import { logGpuEvent } from '@/render/perf/gpuDiary';

const RELOAD_AFTER_MS = 6000;

export function watchGpuLoss(canvas: HTMLCanvasElement, canReload: () => boolean, onLost: () => void): void {
  let lostAt: number | null = null;
  let reloadTimer = 0;

  const arm = (): void => {
    window.clearTimeout(reloadTimer);
    if (lostAt === null || document.hidden) return;
    reloadTimer = window.setTimeout(() => (canReload() ? location.reload() : arm()), RELOAD_AFTER_MS);
  };

  canvas.addEventListener('webglcontextlost', () => {
    lostAt = performance.now();
    perfEvent('gpu-perdida', document.hidden ? 'em segundo plano' : 'na tela');
    logGpuEvent('perdida');
    console.warn('WebGL: contexto perdido');
    arm();
    // In the background a loss is routine, and says nothing about our shaders.
    if (document.hidden) return;
    onLost();
    markShowroomPatchFault();
  });
  canvas.addEventListener('webglcontextrestored', () => {
    const awayMs = lostAt === null ? 0 : performance.now() - lostAt;
    perfEvent('gpu-voltou', '', awayMs);
    logGpuEvent('voltou', awayMs);
    lostAt = null;
    arm();
    markHeavy();
  });
  document.addEventListener('visibilitychange', arm);
}
