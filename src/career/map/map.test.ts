import { type Mesh, Vector3 } from 'three';
import { beforeAll, describe, expect, test } from 'vitest';
import { LOOK_DEFAULTS } from '@/cars/look/carLook';
import { installCanvas } from '../../../tests/support/standIns/canvas';
import { careerChapters } from '../../../workbench/career/chapters';
import { regionOf, trackLine } from '../rules/mapRegions';
import { makeFase } from '../rules/phaseRecord';
import { CarreiraMap3d, type CarreiraMapOptions, dispose } from './CarreiraMap3d';
import { praiaList } from './land/beaches';
import { auditarAgua } from './land/waterAudit';
import { drag, fling, focusOn, frame, update } from './mapCamera';
import { at, offX, roadX } from './roadCurve';

beforeAll(installCanvas);

const VIEW = [1280, 720] as const;
const FRAME_S = 1 / 60;

/**
 * `vista` equals `atual` unless a test overrides it, so the car has no drive ahead of it at the
 * start. The overrides are spread last and replace whole fields.
 */
function openMap(atual: number, options: Partial<CarreiraMapOptions> = {}): CarreiraMap3d {
  const chapters = careerChapters(atual);
  const prepare = async () => {};
  return new CarreiraMap3d({
    chapters,
    low: false,
    calm: false,
    look: LOOK_DEFAULTS,
    atual,
    vista: atual,
    prepare,
    ...options,
  });
}

/** How many of so many seconds' frames had to be drawn. */
function drawnIn(map: CarreiraMap3d, seconds: number): number {
  // After a frame that asks to be drawn, the two fields are reset as a renderer would do it. Left
  // dirty, the map would go on asking and the count would say nothing about idle frames.
  let drawn = 0;
  for (let i = 0; i < seconds / FRAME_S; i++) {
    if (!frame(map, FRAME_S, ...VIEW)) continue;
    drawn++;
    map.dirty = false;
    map.sinceRender = 0;
  }
  return drawn;
}

describe('the land', () => {
  test('nothing stands in the sea, and the sea stays off the road', () => {
    const map = openMap(40);
    const { trechos, pecas, ladoErrado, dentro } = auditarAgua(map);
    // These two minimums keep the test from passing on a map with no sea or hardly any objects.
    expect(trechos).toBeGreaterThan(3);
    expect(pecas).toBeGreaterThan(1000);
    // The slice shortens the message of a failure; an empty list still means that nothing was
    // found.
    expect({ ladoErrado, dentro: dentro.slice(0, 5) }).toEqual({ ladoErrado: 0, dentro: [] });

    // The audit does find what is there.
    const palms = map.scene.children.find(({ userData }) => userData.audit === 'coqueiro');
    // Shifts the geometry itself 12 m toward negative x, the sea's side, and expects the second
    // audit to report it.
    (palms as Mesh).geometry.translate(-12, 0, 0);
    expect(auditarAgua(map).dentro[0]).toMatchObject({ tipo: 'coqueiro' });
    dispose(map);
  });

  test('every fase stands on the road, and the chapters keep their distance', () => {
    const map = openMap(0);
    const point = new Vector3();
    for (const [i, { p }] of map.stages.entries()) expect(at(map, i, point).distanceTo(p)).toBeLessThan(0.05);
    const lastOfFirst = map.o.chapters[0].nodes.length - 1;
    // Across the border of two chapters the distance is 46 m, against 26 m between the fases of
    // the bay below.
    expect(map.stages[lastOfFirst].p.z - map.stages[lastOfFirst + 1].p.z).toBe(46);
    const { z } = map.stages[30].p;
    expect(offX(map, z, -1, 10)).toBeLessThan(roadX(map, z) - 9.9);
    dispose(map);
  });

  test('a lone fase on the coast gets its bay, unless the scenery is limited to others', () => {
    const [coast, ...others] = ['litoranea', 'serra', 'serra'] as const;
    const nodes = careerChapters(0)[0].nodes.slice(0, 3);
    const chapters = [
      { id: 1, nome: '', nodes: [others[0], coast, others[1]].map((reg, i) => ({ ...nodes[i], reg })) },
      { id: 2, nome: '', nodes: [], futuro: true },
    ];
    const map = openMap(0, { chapters });
    // The fases stand at 0, -26 and -52, so the coast runs between the midpoints -13 and -39. A
    // fifth of its 26 m is 5.2, raised to the least headland of 5.5, which leaves 15 m of water
    // from -18.5 to -33.5.
    expect(praiaList(map)).toEqual([{ z0: -13, z1: -39, m0: -18.5, m1: -33.5 }]);
    expect(map.gates[1].p.z).toBeCloseTo(map.stages[2].p.z - 69, 0);
    // The coast is fase 1, outside 2 to 5, so its spot is filtered out and no bay is listed.
    expect(praiaList(openMap(0, { chapters, near: { i0: 2, i1: 5 } }))).toEqual([]);
  });
});

describe('the camera', () => {
  test('a still map is not drawn, and an idle one at most 30 times a second', () => {
    // The first three seconds let the opening movement die down; only the two after them count.
    // They hold 120 frames, so 60 drawn means 30 a second.
    const settled = (options: Partial<CarreiraMapOptions>) => {
      const map = openMap(8, options);
      drawnIn(map, 3);
      return drawnIn(map, 2);
    };
    expect(settled({ low: true })).toBe(0);
    expect(settled({ calm: true })).toBe(0);
    expect(settled({})).toBe(60);
  });

  test('the car drives from the fase that was seen last to the current one', () => {
    const map = openMap(5, { vista: 3 });
    expect(map.focus).toBe(3);
    drawnIn(map, 1);
    expect(map.focus).toBeGreaterThan(3.5);
    drawnIn(map, 1);
    expect([map.focus, map.carAt, map.drive]).toEqual([5, 5, null]);
    // A calm map skips the drive and begins at its goal.
    expect(openMap(5, { vista: 3, calm: true }).focus).toBe(5);

    const drivenOn = careerChapters(6).flatMap(({ nodes }) => nodes);
    update(map, drivenOn, 6, true);
    drawnIn(map, 1);
    const underway = map.focus;
    // News from the server on the way does not send it back.
    update(map, drivenOn, 6, true);
    // A single frame: had the repeated update restarted the drive, the focus would now be behind
    // `underway`.
    drawnIn(map, FRAME_S);
    expect(map.focus).toBeGreaterThanOrEqual(underway);
    drawnIn(map, 2);
    expect(map.carAt).toBe(6);
  });

  test('dragging and flinging stay on the road', () => {
    const map = openMap(8);
    drag(map, 160, 640);
    expect(map.focus).toBeCloseTo(8.8);
    // The first drag moves 160 / 640 of the height, and 0.8 fases. In proportion, a height of 200
    // would give 2.56; the expected 1.6 is what a height of 320 gives.
    drag(map, 160, 200);
    expect(map.focus).toBeCloseTo(10.4);
    fling(map, 1000, 640);
    drawnIn(map, 4);
    // 1000 / 640 of the height at 3.2 fases each is a speed of 5 fases a second. Dying away at a
    // rate of 3.2 a second, it covers 5 / 3.2, about 1.6 fases; the precision of 0 allows half a
    // fase either way.
    expect(map.focus).toBeCloseTo(10.4 + 5 / 3.2, 0);
    focusOn(map, 1e9, false);
    expect(map.focus).toBe(map.maxFocus);
    drag(map, -1e9, 640);
    expect(map.focus).toBe(0);
  });
});

test('a fase belongs to one region, and its road has a name', () => {
  const [fase] = careerChapters(0)[0].nodes.map(({ f }) => f);
  // Swaps the track and keeps the rest of a real fase, so the results below differ by `pista`
  // alone.
  const on = (pista: typeof fase.pista) => makeFase({ ...fase, pista });
  expect(regionOf(on({ rodovia: 1, bioma: 'orla' }))).toEqual({ id: 'litoranea', nome: 'Orla' });
  expect(regionOf(on({ rodovia: 0, camada: { id: 'terror', de: 1, ate: 2 } })).nome).toBe('Neblina das três');
  expect(regionOf(on({ rodovia: 2, bioma: 'velmir' })).id).toBe('expressa');
  const road = trackLine(on({ rodovia: 0, visual: 3, bioma: 'serra', touge: true }));
  expect(road).toBe('Rodovia Aurora · céu da Serra · Serra · Touge');
});
