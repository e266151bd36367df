/*
 * Compares the CPU displacement with figures that can be worked out by hand, then checks the
 * shader patches against the real library text. The bend tests share global uniforms, which a hook
 * refills before each of them. The last test edits the library's chunks and the material prototype
 * for good, so it looks for the anchors before it installs anything.
 */
import { AdditiveBlending, MeshBasicMaterial, ShaderChunk, ShaderLib } from 'three';
import { beforeEach, describe, expect, test } from 'vitest';
import { BEND_STATEMENT } from './bendShader';
import { anchorFound } from './chunkPatch';
import { CONFETE_PROBE_PATCHES } from './confeteProbe';
import { installWorldBend, WORLD_PATCHES } from './installWorldBend';
import { SHOWROOM_PATCHES } from './showroomLights';
import { BEND_UNIFORMS, bendOffsetOf, sampleBend, withFlatWorld } from './worldBend';

const level = () => 0;
const occurrences = (text: string, part: string) => text.split(part).length - 1;

describe('the bend on the CPU', () => {
  beforeEach(() => {
    // `sampleBend` leaves the fork alone, so it is closed here.
    BEND_UNIFORMS.uFork.value.w = 0;
    sampleBend(() => 0.002, level, 0);
  });

  // Each 10 m step adds 0.02 to the slope, so after n steps the offset is 0.2 * n(n + 1) / 2: 1.2
  // after 3 steps, 207 after 45. The skyline aside counts as 450 * 1.35 = 607.5 m away, past the
  // end of the fade.
  test.each([
    ['a sample', 0, -30, 1.2],
    ['beyond the last sample', 0, -460, 207],
    ['behind the player', 0, 20, 0],
    ['the skyline ahead', 0, -600, 0],
    ['the skyline aside', 450, -100, 0],
  ])('%s', (_, x, z, offset) => {
    expect(bendOffsetOf(x, z).x).toBeCloseTo(offset, 1);
  });

  test('widening is capped in factor and in reach', () => {
    // A slope of 60 / 30 = 2 asks for a factor of 2.24, capped at 1.6, and x = 100 counts as 60.
    // Subtracting the offset at x = 0 leaves the widening alone.
    BEND_UNIFORMS.uBendX.value.set(Array.from({ length: 16 }, (_, sample) => sample * 60));
    expect(bendOffsetOf(100, -90).x - bendOffsetOf(0, -90).x).toBeCloseTo(0.6 * 60);
  });

  test('a steady grade is a tilt and leaves the samples level', () => {
    sampleBend(level, level, 500, () => 0.05);
    expect([bendOffsetOf(0, -100).y, bendOffsetOf(0, 20).y]).toEqual([5, -1]);
  });

  test('a flat draw gets its bend back, even when it throws', () => {
    const draw = () => {
      // The message carries out the offset seen during the draw; unflattened it would be about 93.
      throw new Error(`offset ${bendOffsetOf(0, -300).x}`);
    };
    expect(() => withFlatWorld(draw)).toThrow('offset 0');
    expect(bendOffsetOf(0, -30).x).toBeCloseTo(1.2);
  });
});

test('every anchor is in the pinned library, and installing twice patches once', () => {
  const patches = [...Object.values(WORLD_PATCHES), SHOWROOM_PATCHES, CONFETE_PROBE_PATCHES].flat();
  expect(patches.filter((patch) => !anchorFound(patch))).toEqual([]);

  installWorldBend();
  installWorldBend();
  expect(occurrences(ShaderChunk.project_vertex, BEND_STATEMENT)).toBe(1);
  expect(occurrences(ShaderLib.sprite.vertexShader, BEND_STATEMENT)).toBe(1);
  // Point lights, and spot lights in their two forms.
  expect(occurrences(ShaderChunk.lights_fragment_begin, 'if ( directLight.visible ) RE_Direct(')).toBe(3);

  const glow = { transparent: true, blending: AdditiveBlending, depthWrite: false };
  // Additive glow is drawn in one pass unless it writes depth; an explicit `forceSinglePass` wins
  // for any material.
  const cases = [glow, { ...glow, depthWrite: true }, { forceSinglePass: true }, {}];
  expect(cases.map((options) => new MeshBasicMaterial(options).forceSinglePass)).toEqual([true, false, true, false]);
});
