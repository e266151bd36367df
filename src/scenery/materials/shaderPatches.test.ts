/*
 * Checks the shader patches as text, without a GPU: `compiled` runs a material's compile hook on
 * three's stock sources, and the tests search the result. Cache keys, defines, marks and colours
 * are compared beside it, since they decide which materials can share a program. Quality is module
 * state that outlives a test, so `setLowQuality` moves all three switches together and a hook puts
 * them back to high after each case. Several tests depend on whether a material is made before or
 * after the switch.
 */
import {
  Material,
  MeshBasicMaterial,
  MeshLambertMaterial,
  ShaderLib,
  type WebGLProgramParametersWithUniforms,
  type WebGLRenderer,
} from 'three';
import { afterEach, expect, test } from 'vitest';
import { hasOwnHook } from '@/render/batch/materialSignature';
import { installWorldBend } from '@/render/bend/installWorldBend';
import { registerKitMaterials, setFaintEmissiveOff } from '@/scenery/kit/faintEmissive';
import { lit } from '@/scenery/kit/kitMaterials';
import { setSnowFadeAhead, snowFadeIn, snowFadeOut, uSnowFade } from '@/scenery/kit/snowFade';
import { auroraMaterial } from '@/scenery/sky/effects/skyMaterials';
import { makeReliefMaterial, setReliefEnabled } from './relief';
import { registerRoadDetail, setRoadDetailEnabled } from './roadDetail';

installWorldBend();

/**
 * `RoadDetailKind` is not exported, so this list is kept by hand: a new kind escapes the
 * smoothstep check until it is added here. `as const` keeps the literal types that
 * `registerRoadDetail` asks for.
 */
const DETAIL_KINDS = ['asphalt', 'line', 'concrete', 'sidewalk', 'foliage', 'grass', 'metal', 'tunnel'] as const;
const RELIEF_KINDS = ['morro', 'pico', 'neveMuro'] as const;

/**
 * Anything that is not a basic material is given the lambert sources. Chunks stay as `#include`
 * lines, so a match comes from the stock outline or from a patch, never from inside a chunk. The
 * renderer is an empty object, which a hook may receive but not use.
 */
function compiled(material: Material) {
  const { vertexShader, fragmentShader } = material instanceof MeshBasicMaterial ? ShaderLib.basic : ShaderLib.lambert;
  const shader = { vertexShader, fragmentShader, uniforms: {} } as WebGLProgramParametersWithUniforms;
  material.onBeforeCompile(shader, {} as WebGLRenderer);
  return shader;
}

/**
 * The first two switches take "on" and the last takes "off", hence the mixed signs.
 */
function setLowQuality(low: boolean): void {
  setReliefEnabled(!low);
  setRoadDetailEnabled(!low);
  setFaintEmissiveOff(low);
}

afterEach(() => setLowQuality(false));

test('patches stack: a snowy wall bends, has its relief and fades', () => {
  const shader = compiled(snowFadeOut(makeReliefMaterial('neveMuro')));
  setSnowFadeAhead(190);
  expect(shader.uniforms).toHaveProperty('uBendX');
  // Identity matters, not equal values: the fade is set after the compile and reaches the shader
  // only through the shared uniform object.
  expect(shader.uniforms.uSnowFade).toBe(uSnowFade);
  expect(uSnowFade.value.toArray()).toEqual([40, 155, -40, 130]);
  expect(shader.vertexShader).toContain('vRelP = position');
  // The pattern also fixes the order: relief noise first, then its slope, then the fade.
  expect(shader.fragmentShader).toMatch(/relHash\(vec2\(layer[\s\S]*dFdx\(h\)[\s\S]*uSnowFade\.x/);
});

// GLSL leaves `smoothstep` undefined when the first edge is not below the second, so a driver may
// draw anything.
test('no shader calls smoothstep with the larger edge first', () => {
  const sources = [
    ...DETAIL_KINDS.map((kind) => compiled(registerRoadDetail(new MeshLambertMaterial(), kind))),
    ...RELIEF_KINDS.map((kind) => compiled(makeReliefMaterial(kind))),
    auroraMaterial(0, 0, 0),
  ].map(({ fragmentShader }) => fragmentShader);
  // Finds only calls whose two edges are plain numbers; one like `smoothstep(0.0, joint, r)`
  // passes unchecked.
  const edges = [...sources.join().matchAll(/smoothstep\((-?[\d.]+), (-?[\d.]+),/g)];
  // Without this, a pattern that matched nothing would let the loop below pass.
  expect(edges.length).toBeGreaterThan(20);
  for (const [call, low, high] of edges) expect(Number(low), call).toBeLessThan(Number(high));
});

test('low quality takes road detail off without a trace, but for tunnels, and a higher one puts it back', () => {
  const plain = new MeshLambertMaterial();
  const grass = registerRoadDetail(new MeshLambertMaterial(), 'grass');
  const tunnel = registerRoadDetail(new MeshLambertMaterial(), 'tunnel');
  setLowQuality(true);
  // `defines` ends as an empty object, not undefined, because `setDefine` deletes the name from a
  // copy.
  expect([grass.userData, grass.defines]).toEqual([{}, {}]);
  expect(grass.customProgramCacheKey()).toBe(plain.customProgramCacheKey());
  expect(compiled(grass).fragmentShader).toBe(compiled(plain).fragmentShader);
  expect(compiled(tunnel).fragmentShader).toContain('totalEmissiveRadiance *= roadTone');

  const { version } = grass;
  setLowQuality(false);
  setLowQuality(false);
  // Two calls but one version step: the second finds the setting unchanged and returns early.
  expect([grass.customProgramCacheKey(), grass.version]).toEqual(['detail-grass', version + 1]);
});

test('low quality paints hills plain and shares the plain program; snow keeps its fade and its walls', () => {
  const hill = makeReliefMaterial('morro');
  const peak = snowFadeIn(makeReliefMaterial('pico'));
  const wall = snowFadeOut(makeReliefMaterial('neveMuro'));
  const keys = () => [hill, peak, wall].map((material) => material.customProgramCacheKey());
  setLowQuality(true);
  expect(keys()).toEqual([new Material().customProgramCacheKey(), 'snowFadeIn', 'snowFade-relevo-neveMuro']);
  expect(hill.color.toArray()).toEqual([0.14, 0.17, 0.12]);
  expect([hill.userData.ownCompile, peak.userData.ownCompile]).toEqual([false, true]);
  // With a hook of its own, even an idle one, the batcher would refuse it.
  expect(hasOwnHook(hill)).toBe(false);
  expect(compiled(peak).fragmentShader).not.toContain('relFbm');

  setLowQuality(false);
  expect(keys()).toEqual(['relevo-morro', 'snowFadeIn-relevo-pico', 'snowFade-relevo-neveMuro']);
  expect(hill.color.getHex()).toBe(0xffffff);
});

// Here the fade is put on while the relief is absent, so the switch must add the relief beneath a
// fade that is already there.
test('a snowy peak that was made at low quality gets its relief with a higher one', () => {
  setLowQuality(true);
  const peak = snowFadeIn(makeReliefMaterial('pico'));
  setLowQuality(false);
  expect(compiled(peak).fragmentShader).toMatch(/relFbm[\s\S]*uSnowFade\.z/);
});

test('low quality drops only faint glows, also of kits made later, and never those of snow', () => {
  setLowQuality(true);
  // Registered after the switch, so registration itself has to apply the current setting. The
  // snow's strongest channel, 0x18, is below the faint glow's 0x1a, so brightness alone would not
  // spare it.
  const kit = registerKitMaterials({
    faint: [lit(0, 0x1a1814)],
    strong: lit(0, 0x200000),
    snow: snowFadeOut(lit(0, 0x0a1018)),
  });
  const glows = () => [kit.faint[0], kit.strong, kit.snow].map(({ emissive }) => emissive.getHex());
  expect(glows()).toEqual([0, 0x200000, 0x0a1018]);
  setLowQuality(false);
  expect(glows()).toEqual([0x1a1814, 0x200000, 0x0a1018]);
});
