/*
 * Drives the scenery props through made-up frames and reads the outcome from their three.js
 * groups, without drawing anything. `at` makes a frame, and `pictureOf` turns instance matrices
 * and material colours into a string, so that comparing two strings shows whether something moved
 * or changed colour. The gem test calls `collect` with positions along a lane instead. The last
 * test listens for `dispose` events to learn what a prop leaves behind.
 */
import {
  type BufferGeometry,
  type EventDispatcher,
  type InstancedMesh,
  Mesh,
  type MeshBasicMaterial,
  type Object3D,
  Sprite,
} from 'three';
import { describe, expect, test } from 'vitest';
import { laneX } from '@/track/tuning';
import { installCanvas } from '../../../../tests/support/standIns/canvas';
import type { GlitchZone, LendaProp } from '../legendRecords';
import { gemSpot } from '../legendSchedule';
import { buildGlitchSigns } from './glitchSigns';
import { buildGlitchZone } from './glitchZone';
import { carSilhouette } from './propShapes';
import { buildTerrorStretch } from './terrorStretch';

// Comes before any build, since the station's sign is painted on a canvas while the stretch is
// being built.
installCanvas();

const START = 12_000;
const zone: GlitchZone = { k: 4, signs: START - 1500, start: START, end: START + 3200, ghost: false, crash: false };
const at = (d: number, time = 1, calm = false) => ({ d, dt: 0.016, time, calm, px: 0 });

function meshesOf({ group }: LendaProp): Mesh[] {
  const meshes: Mesh[] = [];
  group.traverse((object) => void ((object as Mesh).isMesh && meshes.push(object as Mesh)));
  return meshes;
}

/** All that is drawn, and where: enough to tell two pictures apart. */
function pictureOf(prop: LendaProp): string {
  const matrices = meshesOf(prop).map((mesh) => (mesh as InstancedMesh).instanceMatrix?.array ?? []);
  const colours = meshesOf(prop).map(({ material }) => (material as { color?: unknown }).color);
  // Made a string at once because updates rewrite the same buffers: kept references would all show
  // the last frame.
  return JSON.stringify([matrices.map((array) => [...array]), colours]);
}

describe('what stands still where nothing may flash', () => {
  test.each([
    ['a terror stretch', () => buildTerrorStretch(START, 5000, 'seed', false)],
    ['the warnings', () => buildGlitchSigns(zone)],
    ['a glitch zone', () => buildGlitchZone(zone, false, false)],
  ])('%s', (_name, build) => {
    const prop = build();
    const pictures = (calm: boolean) =>
      [1, 1.3, 2.1, 2.9, 3.6].map((time) => {
        // `d` stays at START, so only `time` and `calm` can make two pictures differ.
        prop.update(at(START, time, calm));
        return pictureOf(prop);
      });
    expect(new Set(pictures(false)).size).toBeGreaterThan(1);
    expect(new Set(pictures(true)).size).toBe(1);
    prop.dispose();
  });
});

describe('a terror stretch', () => {
  const build = (seed: string) => buildTerrorStretch(START, 5000, seed, false);

  test('looks the same for the same seed only', () => {
    expect(pictureOf(build('a'))).toBe(pictureOf(build('a')));
    expect(pictureOf(build('a'))).not.toBe(pictureOf(build('b')));
  });

  test('whoever stands there is gone when the car comes near, and stays gone', () => {
    const prop = build('a');
    // 5000 / 260 rounds to 19 figures in the row, and two more stand at the road's edge: 21.
    const figures = meshesOf(prop).find((mesh) => (mesh as InstancedMesh).count === 21) as InstancedMesh;
    /** Nobody is turned, so element 5 of a matrix is a height. */
    const standing = () => figures.instanceMatrix.array.filter((value, i) => i % 16 === 5 && value > 0).length;
    prop.update(at(START));
    expect(standing()).toBe(21);
    prop.update(at(START + 2500));
    const left = standing();
    // At 2500 m the car has passed the first ten of the row and the edge figure at 1500 m, so ten
    // are left.
    expect(left).toBeLessThan(14);
    prop.update(at(START));
    expect(standing()).toBe(left);
  });

  test('the woods follow the car and end with the stretch', () => {
    const prop = build('a');
    const woods = prop.group.children.filter(({ type }) => type === 'Group');
    const shown = (d: number): (number | null)[] => {
      prop.update(at(START + d));
      return woods.map(({ visible, position }: Object3D) => (visible ? -position.z : null));
    };
    // At 1300 m the bands begin at 1200 and 1800. At 4900 m the second would begin at 5400, past
    // the end at 5000, so it is hidden.
    expect([shown(-500), shown(1300), shown(4900), shown(5400)]).toEqual([
      [0, 600],
      [1200, 1800],
      [4800, null],
      [null, null],
    ]);
  });
});

test('the car takes the gems of its lane, each once, and none from the line beside it', () => {
  const { lane, d: first } = gemSpot(zone, 0);
  const driveAt = (x: number) => {
    // A new zone for each drive, so that gems taken in one are not missing in the next.
    const { collect } = buildGlitchZone(zone, true, false);
    let taken = 0;
    for (let d = START; d < first + 7.5 * 15; d += 1.5) taken += collect(x, d);
    return taken;
  };
  expect([laneX(lane), laneX(lane) + 1.8, laneX(lane) + 3.6].map(driveAt)).toEqual([8, 0, 0]);

  const { collect } = buildGlitchZone(zone, true, false);
  const fourth = gemSpot(zone, 3).d;
  // The first ones lie behind by then, and stay there when the car rolls back.
  expect([fourth, fourth, first].map((d) => collect(laneX(lane), d))).toEqual([1, 0, 0]);
});

test('nothing that a prop has made outlives it', () => {
  const props = [
    buildTerrorStretch(START, 5000, 'a', false),
    buildGlitchSigns(zone),
    buildGlitchZone(zone, false, false),
  ];
  for (const prop of props) {
    const made = new Set<EventDispatcher<{ dispose: object }>>();
    prop.group.traverse((object) => {
      if (!(object instanceof Mesh || object instanceof Sprite)) return;
      const { geometry, material } = object as Mesh<BufferGeometry, MeshBasicMaterial>;
      // All sprites of the page share one geometry.
      if (object instanceof Mesh) made.add(geometry);
      made.add(material);
      if (material.map) made.add(material.map);
    });
    // Has to listen before the prop is disposed, as the event is sent only at that moment; what is
    // freed drops out of the set.
    for (const thing of made) thing.addEventListener('dispose', () => void made.delete(thing));
    prop.dispose();
    // Each call gives the same geometry again, so the shared ones can be told by identity.
    const shared = new Set<unknown>([carSilhouette('sedan'), carSilhouette('hatch')]);
    expect([...made].filter((thing) => !shared.has(thing))).toEqual([]);
  }
});
