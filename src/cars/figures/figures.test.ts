/*
 * Builds people from seeds or from a fixed plain look and measures what comes out. Looks go
 * through `buildFigure`, and `boxOf` then reads the posed vertices, so the tests on height see the
 * shape after its joints have moved it. Other tests read the rig itself, for the seated foot and
 * for the named ranges of vertices. The rest check that seeds repeat: the same name gives the same
 * look, and the passenger's seed stays the same between calls.
 */
import { Box3, Quaternion, type SkinnedMesh, Vector3 } from 'three';
import { expect, test, vi } from 'vitest';
import { buildFigure, type FigureOptions } from './buildFigure';
import { type DollLook, dollLookFromSeed } from './dollLook';
import { FIGURE_HIP_M, standUp } from './legPose';
import { passengerSeed } from './passengerSeed';

/**
 * Seeds are fixed, so each run sees the same 200 people. They must be enough to bring up every
 * haircut and outfit counted below.
 */
const people = Array.from({ length: 200 }, (_, nth) => dollLookFromSeed(`pit|piloto ${nth}`));
/**
 * Pins the fields that change the outline; whatever is not named comes from the first person.
 */
const plain: DollLook = { ...people[0], body: 'm', hair: 'curto', clothing: 'camiseta', facial: 'none' };

/** Where the vertices are once the joints have moved them. */
function boxOf(look: DollLook, options?: FigureOptions, standing = false): { box: Box3; height: number } {
  const rig = buildFigure(look, options);
  if (standing) standUp(rig);
  // Nothing is rendered here, so the joints' matrices must be brought up to date by hand before
  // any vertex is read.
  rig.root.updateMatrixWorld(true);
  const box = new Box3();
  const point = new Vector3();
  for (const mesh of rig.meshes as readonly SkinnedMesh[]) {
    const { position } = mesh.geometry.attributes;
    for (let i = 0; i < position.count; i++) box.expandByPoint(mesh.getVertexPosition(i, point));
  }
  rig.dispose();
  return { box, height: rig.height };
}

test('a name always makes the same person, and a given body costs no draw', () => {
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
  // The drawn body is also 'm', yet the looks differ: a given body skips its draw, so the later
  // draws take other values from the sequence.
  expect(dollLookFromSeed('pit|ana', 'm')).not.toEqual(dollLookFromSeed('pit|ana'));
});

test('every haircut and all clothes stand on the ground at the height of a person', () => {
  const kinds = new Map<string, DollLook>();
  // Each look is filed under its haircut and under its body with its clothes. A later look
  // replaces an earlier one, so one is left per kind.
  for (const look of people) for (const kind of [look.hair, `${look.body} ${look.clothing}`]) kinds.set(kind, look);
  expect(kinds.size).toBe(9 + 14);
  // The set keeps a look that stands for several kinds from being built twice.
  for (const look of new Set(kinds.values())) {
    const { box } = boxOf(look, {}, true);
    // The figure's origin is at the hip, so the ground lies at minus the hip height.
    expect(Math.abs(box.min.y + FIGURE_HIP_M)).toBeLessThan(0.01);
    expect(box.max.y - box.min.y).toBeGreaterThan(1.6);
    expect(box.max.y - box.min.y).toBeLessThan(1.85);
  }
});

test('whoever sits has their feet level on the floor of the car, half a metre ahead', () => {
  // Each pair is the floor's depth below the hip and the expected height of the sole. 0.25 is
  // taken as it is, while 0.05 and 0.9 are held at 0.12 and 0.5.
  for (const [hipToFloor, soleY] of [
    [0.25, -0.25],
    [0.05, -0.12],
    [0.9, -0.5],
  ]) {
    const { root, legR, seatedFoot, dispose } = buildFigure(plain, { hipToFloor });
    root.updateMatrixWorld(true);
    const foot = new Vector3();
    const turn = new Quaternion();
    legR.foot.matrixWorld.decompose(foot, turn, new Vector3());
    expect(foot.distanceTo(seatedFoot)).toBeLessThan(0.001);
    // The foot's joint sits 0.08 above its sole.
    expect(foot.y - 0.08).toBeCloseTo(soleY);
    expect(foot.z).toBeCloseTo(legR.hip.position.z - 0.5);
    expect(turn.angleTo(new Quaternion())).toBeLessThan(0.001);
    dispose();
  }
});

// Except for the driver, the expected height is 0.635 plus 1.12 times the top of the hair, hat or
// skull: bald gives 0.635 + 0.226 * 1.12 = 0.888. An afro's own top of 0.278 would give 0.946, so
// 0.919 under the hood shows that the hood counts instead.
test.each<[string, Partial<DollLook>, FigureOptions, number]>([
  ['the driver has no head', {}, { driver: true }, 0.861],
  ['bald', { hair: 'careca' }, {}, 0.635 + 0.226 * 1.12],
  ['a hood hides an afro', { hair: 'afro', clothing: 'moletom', top: 'capuz' }, {}, 0.635 + 0.254 * 1.12],
  [
    'a mask hides an afro',
    { hair: 'afro', mask: { kind: 'top', color: 0, trim: 1, fire: 2 } },
    {},
    0.635 + 0.2335 * 1.12,
  ],
  [
    'a cap sits higher over a mask',
    { hair: 'bone', mask: { kind: 'challenger', color: 0, trim: 1 } },
    {},
    0.635 + 0.26 * 1.12,
  ],
])('%s', (_, choice, options, height) => {
  const figure = boxOf({ ...plain, ...choice }, options);
  expect(figure.height).toBeCloseTo(height, 4);
  // Without a head, the neck is the highest.
  if (!options.driver) expect(Math.abs(figure.box.max.y - height)).toBeLessThan(0.03);
  else expect(figure.box.max.y).toBeLessThan(0.65);
});

test('the parts of the body are told apart, and a tattoo is only on bare arms', () => {
  const tagsOf = (clothing: DollLook['clothing']): string[] => {
    const rig = buildFigure({ ...plain, clothing, tattoo: 2 });
    const { userData, attributes } = rig.meshes[1].geometry;
    const parts: { tag: string; start: number; count: number }[] = userData.parts;
    // Each part must end where the next one starts, and the last at the final vertex, so there are
    // neither gaps nor overlaps.
    expect(parts.map(({ start, count }) => start + count)).toEqual([
      ...parts.slice(1).map(({ start }) => start),
      attributes.position.count,
    ]);
    rig.dispose();
    return parts.map(({ tag }) => tag);
  };
  expect(tagsOf('regata')).toContain('tattoo');
  expect(tagsOf('jaqueta')).not.toContain('tattoo');
});

test('the same passenger rides along every time, also where nothing can be stored', () => {
  const seed = passengerSeed();
  expect(seed).toMatch(/^[a-z0-9]{10,}$/);
  expect(passengerSeed()).toBe(seed);
  // A stored seed has to win over the one that the calls above returned.
  vi.stubGlobal('localStorage', { getItem: () => 'minha semente' });
  expect(passengerSeed()).toBe('minha semente');
  vi.unstubAllGlobals();
});
