/*
 * Builds a career map four times in one process and logs the CPU milliseconds of each building
 * step, grouped by the scene child that was next to be added. It asserts nothing, so only an
 * exception or the timeout fails it.
 */
import { test } from 'vitest';
import { InstancedMesh, Mesh } from 'three';
import { LOOK_DEFAULTS } from '@/cars/look/carLook';
import { installCanvas } from '../../../tests/support/canvas';
import { careerChapters } from '../../../workbench/career/chapters';
import { CarreiraMap3d, dispose } from './CarreiraMap3d';
test('steps', () => {
  installCanvas();
  for (let run = 0; run < 4; run++) {
    const map = new CarreiraMap3d({ chapters: careerChapters(20), low: false, calm: false, look: LOOK_DEFAULTS, atual: 20, vista: 20, prepare: async () => {}, sliced: true });
    const by = new Map<number, number[]>();
    while (map.pending) {
      // Taken before the step, the child count is the index of the child to come; steps that add
      // none are grouped with it.
      const c0 = process.cpuUsage(); const t0 = performance.now(); const at = map.scene.children.length;
      const done = map.pending.next().done;
      const w = performance.now() - t0;
      // `cpuUsage` counts microseconds over all threads, so the wall time caps it: 9 ms of CPU in
      // a 6 ms step counts as 6.
      const c = process.cpuUsage(c0); const cpu = Math.min(w, (c.user + c.system) / 1000);
      if (!by.has(at)) by.set(at, []);
      by.get(at)!.push(cpu);
      if (done) map.pending = null;
    }
    console.log(`run ${run}\n` + [...by].map(([at, l]) => {
      const o = map.scene.children[at] as Mesh;
      const g = o?.geometry;
      return `${at} ${o?.userData?.audit ?? o?.type} v${g?.getAttribute?.('position')?.count} i${g?.index?.count} inst${o instanceof InstancedMesh ? o.instanceMatrix.count : ''} steps ${l.length} worst ${l.length < 40 ? l.map((x) => x.toFixed(0)).join(" ") : ""}`;
    }).join('\n'));
    dispose(map);
  }
}, 300000);
