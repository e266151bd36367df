// The 3D hall behind the shop: it must not weigh on the start, on a flight through it, or on a game that is left open.
import { openPlayer } from '../../../browser/player';
import { openWorkbench, type Studio, showScene, withStudio } from '../../../browser/studio';
import type { Figure, Measure } from '../../figure';

interface Held {
  programs: number;
  geometries: number;
  textures: number;
  contexts: number;
}

interface Costs {
  warmed: Held & { triangles: number; calls: number };
  flown: Held;
  parkedDraws: number;
  first: Held;
  last: Held;
}

const SCREEN = { width: 640, height: 360 };
const KINDS = ['contexts', 'geometries', 'textures', 'programs'] as const;

/** Files of the showroom that the page has asked for by the time the menu stands. */
async function loadedEarly(studio: Studio): Promise<number> {
  const player = await openPlayer(studio, SCREEN);
  const early = await player.page.evaluate(
    () => performance.getEntriesByType('resource').filter(({ name }) => /garagem|premios|ShopGarage/.test(name)).length,
  );
  await player.page.close();
  return early;
}

export default (() =>
  withStudio(async (studio): Promise<Figure[]> => {
    const early = await loadedEarly(studio);
    const bench = await openWorkbench(studio, { ...SCREEN, gpu: false });
    const { warmed, flown, parkedDraws, first, last } = await showScene<Costs>(bench, 'showroomCosts');
    return [
      { name: 'showroom: files loaded before the menu', value: early, unit: '', budget: 0 },
      {
        name: 'showroom: programs compiled in six flights',
        value: flown.programs - warmed.programs,
        unit: '',
        budget: 0,
      },
      { name: 'showroom: draws while parked', value: parkedDraws, unit: '', budget: 0 },
      { name: 'showroom: triangles, with the car and the glow', value: warmed.triangles, unit: '', budget: 300_000 },
      { name: 'showroom: draw calls', value: warmed.calls, unit: '', budget: 150 },
      ...KINDS.map((kind) => ({
        name: `showroom: ${kind} after twenty visits`,
        value: last[kind],
        unit: '',
        budget: first[kind],
      })),
    ];
  })) satisfies Measure;
