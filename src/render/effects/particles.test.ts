/*
 * Checks the shared particle helpers and the ground light shapes by their numbers alone, without
 * drawing. The particle level is module state, so the first test sets it before each reading.
 */
import { BufferAttribute, Euler, Quaternion, Vector3 } from 'three';
import { expect, test } from 'vitest';
import { groundLevelQuat, lightBeamQuad, lightPoolDisc } from './groundLights';
import { applyParticles, markRange, particleCount, particleLevel } from './particles';

// The automatic level overrides the chosen 'high': 100 × 0.6 = 60, and 100 × 0.4 = 40 for other
// players.
test('the automatic particle level follows the quality, and a chosen one stays', () => {
  applyParticles({ particlesAuto: true, particles: 'high', quality: 'high' });
  expect([particleLevel(), particleCount(100), particleCount(100, true)]).toEqual(['medium', 60, 40]);
  applyParticles({ particlesAuto: false, particles: 'low', quality: 'high' });
  expect([particleLevel(), particleCount(1)]).toEqual(['low', 1]);
});

// The joined stretch, 10 to 50, also covers the untouched gap from 20 to 40.
test('marks join into one stretch until it is uploaded', () => {
  const attribute = new BufferAttribute(new Float32Array(64), 1);
  markRange(attribute, 40, 50);
  markRange(attribute, 10, 20);
  expect(attribute.updateRanges).toEqual([{ start: 10, count: 40 }]);
  attribute.clearUpdateRanges();
  markRange(attribute, 40, 50);
  expect(attribute.updateRanges).toEqual([{ start: 40, count: 10 }]);
});

// Recomputed normals reveal the winding of the triangles; this happens on a clone because the disc
// is shared through a cache.
test.each([
  ['pool', lightPoolDisc(4, 10)],
  ['beam', lightBeamQuad(4, 10)],
])('the %s faces up and is cut out of its texture, not squeezed into it', (_, shape) => {
  const faces = shape.clone();
  faces.computeVertexNormals();
  const { position, uv, normal } = faces.attributes;
  for (let i = 0; i < position.count; i++) {
    expect(normal.getY(i)).toBeCloseTo(1);
    expect(uv.getX(i)).toBeCloseTo(0.5 + position.getX(i) / 4);
    expect(uv.getY(i)).toBeCloseTo(0.5 - position.getZ(i) / 10);
  }
});

// The body's turn times the correction leaves only the yaw, so up stays up.
test('a decal stays level under a tilted body', () => {
  const body = new Euler(0.2, 0.7, -0.1, 'YXZ');
  const turn = new Quaternion().setFromEuler(body).multiply(groundLevelQuat(body, false, new Quaternion()));
  expect(new Vector3(0, 1, 0).applyQuaternion(turn).y).toBeCloseTo(1, 6);
});
