import { Box3, type SkinnedMesh, Vector3 } from 'three';
import { expect, test } from 'vitest';
import { runSync } from '@/base/slicedJobs';
import { FIGURE_HIP_M, figureSteps } from './buildFigure';
import { type DollLook, dollLookFromSeed } from './dollLook';

const people = Array.from({ length: 200 }, (_, nth) => dollLookFromSeed(`pit|piloto ${nth}`));

test('a name always makes the same person', () => {
  expect(dollLookFromSeed('pit|ana')).toEqual({
    body: 'm',
    hair: 'curto',
    skin: 0xf0c8a4,
    hairColor: 0x6b4426,
    clothing: 'social',
    clothColor: 0x8c6a3a,
    accentColor: 0x9a2f2f,
    glasses: true,
    facial: 'bigode',
    earring: false,
    chain: false,
    eyeColor: 0x2a1c12,
    jersey: 37,
  });
});

test('every haircut and all clothes stand on the ground at the height of a person, in two meshes', () => {
  const kinds = new Map<string, DollLook>();
  for (const look of people) for (const kind of [look.hair, `${look.body} ${look.clothing}`]) kinds.set(kind, look);
  expect(kinds.size).toBe(9 + 14);
  for (const look of new Set(kinds.values())) {
    const { body, dispose, root } = runSync(figureSteps(look));
    const meshes = root.children.filter((child) => child !== body) as SkinnedMesh[];
    expect(meshes).toHaveLength(2);
    const box = new Box3();
    for (const { geometry } of meshes) {
      const { array } = geometry.attributes.position;
      expect(array.every(Number.isFinite)).toBe(true);
      box.union(new Box3().setFromArray(array));
    }
    const size = box.getSize(new Vector3());
    expect(Math.abs(box.min.y + FIGURE_HIP_M)).toBeLessThan(0.01);
    expect(size.y).toBeGreaterThan(1.6);
    expect(size.y).toBeLessThan(1.85);
    dispose();
  }
});
