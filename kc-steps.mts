/*
 * Measures how long each slice of building the 3D career map takes in Node. It builds the map six
 * times, steps its pending generator to the end and keeps the best time per step, then prints the
 * total and the 22 slowest.
 */
import { installCanvas } from './tests/support/canvas';
import { careerChapters } from './workbench/career/chapters';
import { CarreiraMap3d } from './src/career/map/CarreiraMap3d';
import { LOOK_DEFAULTS } from './src/cars/look/carLook';
installCanvas();
const low = process.argv[2] === 'low';
const least: number[] = []; const where: string[] = [];
for (let run = 0; run < 6; run++) {
  const map = new CarreiraMap3d({ chapters: careerChapters(40), low, calm: false, look: LOOK_DEFAULTS, atual: 40, vista: 40, prepare: async () => {}, sliced: true });
  for (let n = 0; ; n++) {
    const a = performance.now(); const before = map.scene.children.length; const done = map.pending!.next().done; const ms = performance.now() - a;
    // The minimum drops chance delays: 9, 4 and 6 ms give 4. It needs the same steps in each run,
    // since Math.min with a missing entry gives NaN.
    least[n] = run ? Math.min(least[n], ms) : ms;
    where[n] = `${before}-${map.scene.children.length} ${(map.scene.children.at(-1) as any)?.userData?.audit ?? (map.scene.children.at(-1) as any)?.material?.type ?? ''}`; if (done) break;
  }
  if (run === 5) console.log('total', least.reduce((a, b) => a + b, 0).toFixed(0), '\n' + least.map((ms, i) => [ms, i]).sort((a, b) => b[0] - a[0]).slice(0, 22).map(([ms, i]) => `${i} (${where[i]}): ${ms.toFixed(1)}`).join('\n'));
}
process.exit(0);
