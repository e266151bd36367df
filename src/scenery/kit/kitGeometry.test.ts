/*
 * Checks that scenery and tunnel shapes are wound so that their visible side faces the viewer,
 * since a triangle wound the wrong way is culled by a front-sided material. Each shape is split
 * into triangles, and each triangle is tested against a point it must be seen from, or, for the
 * ramp, a point it must face away from. The last test compares the vault's height formula with its
 * mesh.
 */
import { type BufferGeometry, Triangle, Vector3 } from 'three';
import { expect, test } from 'vitest';
import { extrudeProfile, sideQuad, tunnelShell, vaultHeightAt } from '@/road/stretches/tunnel/tunnelKit';
import { roadArrowGeometry } from '@/scenery/city/cityGeometry';
import { flatPlane, flippedQuad, groundStrip, rampBlock, roadStrip } from './kitGeometry';

/** The triangles as they are wound, which is what decides the side that is drawn. */
function faces({ attributes, index }: BufferGeometry): Triangle[] {
  // Shapes must be indexed; without an index the list of triangles is empty.
  const corners = [...(index?.array ?? [])];
  return Array.from({ length: corners.length / 3 }, (_, i) =>
    new Triangle().setFromAttributeAndIndices(
      attributes.position,
      corners[3 * i],
      corners[3 * i + 1],
      corners[3 * i + 2],
    ),
  );
}

/**
 * Both eyes stand halfway along a 48 m chunk.
 */
const above = new Vector3(0, 50, -24);
const inTunnel = new Vector3(0, 3, -24);

// biome-ignore format: one shape a line
test.each<[string, BufferGeometry, Vector3]>([
  ['a ground strip', groundStrip(-5, 0, 1, 5, 2, 3), above],
  ['a ground strip given from right to left', groundStrip(5, 2, 3, -5, 0, 1), above],
  ['a flipped strip', flippedQuad(groundStrip(-5, 0, 0, 5, 0, 0)), new Vector3(0, -50, -24)],
  ['a road strip', roadStrip(-7, 7, -9, 9), above],
  ['a flat plane', flatPlane(3, 4), above],
  ['the road arrow', roadArrowGeometry(), above],
  ['the vault', tunnelShell().vault, inTunnel],
  ['the left wall', tunnelShell().walls[0], inTunnel],
  ['the right wall', tunnelShell().walls[1], inTunnel],
  ['a side quad given from the top down', sideQuad(4, 5, 0, -1), inTunnel],
  ['a floor given from right to left', extrudeProfile([[2, 0, 0, 1], [-2, 0, 0, 1]]), above],
])('%s is seen from where it should be', (_, shape, eye) => {
  // `isFrontFacing` wants the direction of sight, from the eye to the face.
  for (const face of faces(shape)) expect(face.isFrontFacing(face.a.clone().sub(eye))).toBe(true);
});

test('a ramp shows its outside', () => {
  // At the middle the slope is (0.06 + 0.8) / 2 = 0.43 high, so this point lies within the wedge.
  const inside = new Vector3(0, 0.1, 0);
  // The direction is reversed here, from the face to the point, so a pass means the normal points
  // outward.
  for (const face of faces(rampBlock(0.5, 0.06, 0.8, 4)))
    expect(face.isFrontFacing(inside.clone().sub(face.a))).toBe(true);
});

test('the vault is as high as its mesh, and ends on the walls', () => {
  // One decimal allows a difference of just under 0.05.
  for (const { a } of faces(tunnelShell().vault)) expect(vaultHeightAt(a.x)).toBeCloseTo(a.y, 1);
  expect(vaultHeightAt(3.6)).toBeCloseTo(9.73);
  expect(vaultHeightAt(20)).toBe(4.8);
});
