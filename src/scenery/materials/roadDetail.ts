/**
 * Wear, joints and dirt on asphalt, concrete, foliage and tunnel walls, computed in the shader instead of read from
 * textures. Every pattern repeats after 48 m, so chunks meet without a seam wherever they are placed.
 */
import { Material } from 'three';
import { materialMarks } from '@/render/marks';
import { afterChunk, passObjectSpace, type ShaderSources, setDefine } from './shaderEdits';

/**
 * Each kind is a key three times over: for its GLSL in `ROAD_DETAIL_SNIPPETS`, for its define and
 * for its program cache key. The `Record` there makes a kind without a snippet a type error.
 */
type RoadDetailKind = 'asphalt' | 'line' | 'concrete' | 'sidewalk' | 'foliage' | 'grass' | 'metal' | 'tunnel';

/**
 * `roadMacro` uses whole multiples of `along`, and 0.1309 * 48 is one full turn, so its waves
 * close over 48 m of z. Its four weights add up to 0.5, which keeps the result between 0 and 1.
 */
const ROAD_DETAIL_PREAMBLE = /* glsl */ `
float roadMacro(vec2 p) {
  float along = 0.130900 * p.y;
  float a = sin(along + 1.7 * sin(0.11 * p.x));
  float b = sin(2.0 * along + 0.23 * p.x + 1.3);
  float c = sin(3.0 * along - 0.41 * p.x + 0.4) * sin(0.9 * p.x + along);
  float d = sin(5.0 * along + 1.7 * p.x) * sin(2.3 * p.x - 2.0 * along);
  return 0.5 + 0.22 * a + 0.14 * b + 0.09 * c + 0.05 * d;
}
float roadHash(vec2 c) { return fract(sin(dot(c, vec2(12.9898, 78.233))) * 43758.5453); }
// 1 inside a panel, 0 in the joint at either end of it.
float roadPanel(float r, float joint) { return smoothstep(0.0, joint, r) * (1.0 - smoothstep(1.0 - joint, 1.0, r)); }`;

/** `P` is the point in chunk space and `n` its normal without signs; `roadTone` also shades the material's glow. */
const ROAD_DETAIL_SNIPPETS: Record<RoadDetailKind, string> = {
  asphalt: /* glsl */ `
    diffuseColor.rgb *= mix(0.85, 1.12, smoothstep(0.18, 0.82, roadMacro(P.xz)));
    float offCentre = (fract((P.x + 7.2) / 3.6) - 0.5) / 0.08;
    float oil = exp(-offCentre * offCentre);
    diffuseColor.rgb *= 1.0 - 0.2 * oil * step(abs(P.x), 7.2);`,
  line: /* glsl */ `
    float grain = sin(12.56637 * P.z + 61.0 * P.x) * sin(5.36689 * P.z - 37.0 * P.x);
    float wear = 0.42 * smoothstep(0.4, 0.85, roadMacro(P.xz + vec2(13.0, 0.0))) + 0.3 * smoothstep(0.2, 0.9, grain);
    diffuseColor.rgb *= 1.0 - wear;`,
  concrete: /* glsl */ `
    vec2 f = n.y > 0.7 ? P.xz : n.x > n.z ? P.zy : P.xy;
    vec2 panel = f / vec2(2.4, 1.2), r = fract(panel);
    float tone = roadHash(floor(panel) + vec2(0.0, floor(0.1 * P.x)));
    float joint = 1.0 - 0.35 * (1.0 - roadPanel(r.x, 0.012)) - 0.25 * (1.0 - roadPanel(r.y, 0.025));
    float run = smoothstep(0.55, 1.0, 0.5 + 0.5 * sin(7.3 * f.x + 2.0 * sin(2.1 * f.x)));
    float streak = n.y < 0.7 ? run * (1.0 - smoothstep(0.0, 3.0, f.y)) : 0.0;
    float blotch = roadMacro(P.xz + vec2(0.7 * P.y, 0.0));
    diffuseColor.rgb *= (0.86 + 0.18 * tone) * joint * (1.0 - 0.22 * streak) * mix(0.72, 1.08, blotch);`,
  sidewalk: /* glsl */ `
    vec2 r = fract(P.xz);
    float joint = roadPanel(r.x, 0.035) * roadPanel(r.y, 0.035);
    float tone = roadHash(floor(P.xz));
    diffuseColor.rgb *= (0.84 + 0.22 * tone) * mix(0.62, 1.0, joint) * mix(0.8, 1.08, roadMacro(1.3 * P.xz));`,
  foliage: /* glsl */ `
    float tuft = sin(3.1 * P.x + 1.5 * sin(2.3 * P.y)) * sin(2.9 * P.z + 1.7 * P.y) * sin(3.7 * P.y + 1.3 * P.x);
    roadTone = vec3(mix(0.5, 1.15, smoothstep(0.0, 9.0, P.y)) * (0.82 + 0.3 * tuft));
    diffuseColor.rgb *= roadTone;`,
  grass: /* glsl */ `
    float tuft = sin(7.1 * P.x + sin(3.3 * P.z)) * sin(6.3 * P.z + 2.1 * P.x);
    diffuseColor.rgb *= mix(0.72, 1.15, roadMacro(0.7 * P.xz + vec2(5.0, 0.0))) * (0.9 + 0.12 * tuft);`,
  metal: /* glsl */ `
    if (n.y < 0.7) {
      float wave = 0.82 + 0.18 * sin(62.83 * (n.x > n.z ? P.z : P.x));
      float dirt = mix(0.7, 1.0, smoothstep(0.0, 2.5, P.y));
      diffuseColor.rgb *= wave * dirt * mix(0.8, 1.08, roadMacro(2.0 * P.xz + vec2(P.y, 0.0)));
    }`,
  tunnel: /* glsl */ `
    if (n.y < 0.7) {
      vec2 panel = P.zy / vec2(4.0, 2.4), r = fract(panel);
      float joint = roadPanel(r.x, 0.006) * roadPanel(r.y, 0.01);
      vec3 cement = vec3(0.36, 0.36, 0.37) * (0.92 + 0.12 * roadHash(floor(panel))) * mix(0.55, 1.0, joint);
      vec3 c = mix(vec3(0.30, 0.30, 0.29), cement, step(1.0, P.y) * step(P.y, 4.8));
      c = mix(c, vec3(0.07, 0.07, 0.075), step(P.y, 1.0));
      c = mix(c, vec3(0.16, 0.16, 0.17), step(1.0, P.y) * step(P.y, 1.12));
      float soot = (1.0 - smoothstep(0.8, 3.2, P.y)) * mix(0.6, 1.0, roadMacro(1.5 * P.xz));
      float run = smoothstep(0.6, 1.0, 0.5 + 0.5 * sin(5.1 * P.z + 2.0 * sin(1.3 * P.z)));
      c *= (1.0 - 0.35 * soot) * (1.0 - 0.18 * run * (1.0 - smoothstep(1.0, 5.0, P.y)));
      roadTone = 1.6 * c * mix(0.8, 1.2, smoothstep(2.0, 7.5, P.y));
      diffuseColor.rgb *= roadTone;
    }`,
};

/** A tunnel wall without its panels is a blank tube, so it keeps them at low quality too. */
const ROAD_DETAIL_ALWAYS: ReadonlySet<RoadDetailKind> = new Set(['tunnel']);

/**
 * Materials registered while this is false are only recorded; the next switch to true patches
 * them.
 */
let roadDetailEnabled = true;
/**
 * Holds skipped materials as well as patched ones, since the quality switch finds its materials
 * here. A material has one kind: registering it again replaces the entry.
 */
const registry = new Map<Material, RoadDetailKind>();

const defineOf = (kind: RoadDetailKind) => `ROAD_DETAIL_${kind.toUpperCase()}`;

function roadDetailVaryings(shader: ShaderSources): void {
  // These two names must match the ones that the fragment code reads. The preamble goes in after
  // `common`, outside `main`, because GLSL allows no function inside another.
  passObjectSpace(shader, 'vRoadP', 'vRoadN', ROAD_DETAIL_PREAMBLE);
}

function applyRoadDetailFragment(shader: ShaderSources, snippet: string): void {
  // `roadTone` stands outside the braces because the emissive line further down reads it; at 1 it
  // leaves the glow alone for kinds that never assign it. The braces keep `P`, `n` and snippet
  // locals such as `r` from clashing with names in `main`. Interpolation shortens normals, hence
  // `normalize`, and `abs` lets opposite walls share one branch.
  const detail = `vec3 roadTone = vec3(1.0);\n{\nvec3 P = vRoadP, n = abs(normalize(vRoadN));${snippet}\n}`;
  const shaded = afterChunk(shader.fragmentShader, 'map_fragment', detail);
  // This chunk comes after `map_fragment` in the lambert shader, so `roadTone` is already
  // declared. A shader without the chunk, such as the basic one, gets no such line.
  shader.fragmentShader = afterChunk(shaded, 'emissivemap_fragment', 'totalEmissiveRadiance *= roadTone;');
}

/**
 * Returns the patch as a function of its own, so that the hook can run it and the material's marks
 * can carry the same one.
 */
function roadDetailPatch(kind: RoadDetailKind): (shader: ShaderSources) => void {
  return (shader) => {
    roadDetailVaryings(shader);
    applyRoadDetailFragment(shader, ROAD_DETAIL_SNIPPETS[kind]);
  };
}

/**
 * Sets hook, cache key, define and marks together. `removeRoadDetail` undoes exactly these, so a
 * change to one needs its counterpart there.
 */
function installRoadDetail(material: Material, kind: RoadDetailKind): void {
  const patch = roadDetailPatch(kind);
  const key = `detail-${kind}`;
  material.onBeforeCompile = function (this: Material, shader, renderer) {
    // An own hook hides the one on the prototype, so that one is called here by hand; otherwise
    // whatever is installed there would be lost on detailed materials. `this` is needed for it,
    // hence no arrow function.
    Material.prototype.onBeforeCompile.call(this, shader, renderer);
    patch(shader);
  };
  // By default three takes the hook's source text as the key, and that reads the same for every
  // kind because the kind sits in a closure. With this key, grass gives `detail-grass` and asphalt
  // `detail-asphalt`.
  material.customProgramCacheKey = () => key;
  setDefine(material, defineOf(kind), true);
  Object.assign(materialMarks(material), { ownCompile: true, detailCompile: patch, detailKey: key });
}

function removeRoadDetail(material: Material, kind: RoadDetailKind): void {
  // Deleting the own properties brings the prototype's versions back. An empty function in their
  // place would still count as a hook of the material's own and would change its cache key.
  Reflect.deleteProperty(material, 'onBeforeCompile');
  Reflect.deleteProperty(material, 'customProgramCacheKey');
  setDefine(material, defineOf(kind), false);
  // The marks are deleted, not set to false, so that no key stays behind on the material.
  delete materialMarks(material).ownCompile;
  delete materialMarks(material).detailCompile;
  delete materialMarks(material).detailKey;
}

/**
 * Records the material even when detail is off, and returns the same object so that the call can
 * wrap a constructor. It does not set `needsUpdate`, so it expects a material that has not been
 * rendered yet.
 */
export function registerRoadDetail<M extends Material>(material: M, kind: RoadDetailKind): M {
  registry.set(material, kind);
  if (roadDetailEnabled || ROAD_DETAIL_ALWAYS.has(kind)) installRoadDetail(material, kind);
  return material;
}

export function setRoadDetailEnabled(on: boolean): void {
  // Repeating the current setting must not bump any material's version, which would make the
  // renderer look up every program again.
  if (on === roadDetailEnabled) return;
  roadDetailEnabled = on;
  for (const [material, kind] of registry) {
    // These were patched at registration whatever the setting was, so neither direction of the
    // switch has anything to do for them.
    if (ROAD_DETAIL_ALWAYS.has(kind)) continue;
    if (on) installRoadDetail(material, kind);
    else removeRoadDetail(material, kind);
    // A material that is already in use keeps its old program until its version rises, so a
    // changed hook alone would not show.
    material.needsUpdate = true;
  }
}
