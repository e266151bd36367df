// The career's map as a player finds it who has come to a region or a fase, and what building and drawing it costs.
import { build, CarreiraMap3d, dispose } from '@/career/map/CarreiraMap3d';
import { auditarAgua, stats } from '@/career/map/land/waterAudit';
import { focusOn, frame, render, shot } from '@/career/map/mapCamera';
import { loadCar } from '@/career/map/mapCar';
import type { RegionKey } from '@/career/rules/mapRegions';
import { LOOK_DEFAULTS } from '@/cars/look/carLook';
import { careerChapters } from '../../career/chapters';
import type { Scene, SceneParams } from '../../scene';
import { plainRenderer } from '../../stage';

/** The game's own. */
const EXPOSURE = 1.05;
/** Width by height of the picture on the menu's card, and the fases around the current one that it shows. */
const CARD = { ratio: 2.8, before: 5, after: 9 } as const;
/** Clouds have drifted, and the sky has taken the region's colour. */
const SETTLED = { steps: 40, stepS: 0.1 } as const;

/** The fase that is looked at, and the one that the player has come to. */
function placeAskedFor(params: SceneParams): { focus: number; atual: number } {
  const region = params.text<RegionKey | ''>('region', '');
  const fases = careerChapters(0).flatMap(({ nodes }) => nodes);
  const starts = fases.flatMap(({ reg }, i) => (reg === region && fases[i - 1]?.reg !== region ? [i] : []));
  const focus = (starts[params.number('nth', 0)] ?? params.number('at', 0)) + params.number('ahead', 0);
  return { focus, atual: Math.min(focus + params.number('won', 1), fases.length - 1) };
}

export default {
  about:
    'The career map: region with nth, or at (a phase from 0); ahead (phases on); won (how many more of them); tier=low, card, audit, openings',
  reusable: true,
  async show(params) {
    const renderer = plainRenderer();
    renderer.toneMappingExposure = EXPOSURE;
    const { focus, atual } = placeAskedFor(params);
    const low = params.text('tier', 'high') === 'low';
    const height = params.flag('card') ? Math.round(innerWidth / CARD.ratio) : innerHeight;
    renderer.setSize(innerWidth, height, false);

    const openOnce = async () => {
      const map = new CarreiraMap3d({
        chapters: careerChapters(atual),
        low,
        calm: false,
        look: LOOK_DEFAULTS,
        atual,
        vista: atual,
        prepare: async () => {},
        sliced: true,
      });
      const startedAt = performance.now();
      await build(map, async () => {});
      const buildMs = Math.round(performance.now() - startedAt);
      await loadCar(map);
      if (params.flag('card')) {
        const whole = { fullWidth: innerWidth, fullHeight: height, x: 0, y: 0, width: innerWidth, height };
        shot(map, renderer, whole, { current: atual, first: atual - CARD.before, last: atual + CARD.after });
      } else {
        focusOn(map, focus, false);
        for (let i = 0; i < SETTLED.steps; i++) frame(map, SETTLED.stepS, innerWidth, height);
        render(map, renderer);
      }
      const { calls, triangles } = renderer.info.render;
      const water = params.flag('audit') ? auditarAgua(map) : undefined;
      const report = { buildMs, longestSliceMs: Math.round(map.slowest), calls, triangles, ...stats(map), water };
      dispose(map);
      return { ...report, geometries: renderer.info.memory.geometries, textures: renderer.info.memory.textures };
    };
    const first = await openOnce();
    let last = first;
    for (let i = 1; i < params.number('openings', 1); i++) last = await openOnce();
    return { ...last, firstGeometries: first.geometries, firstTextures: first.textures };
  },
} satisfies Scene;
