/**
 * Hills, peaks and cut snow walls have no textures: their shader colours them from height, slope and noise. Low
 * quality paints hills and peaks in one plain colour instead.
 */
import { type Color, Material, MeshLambertMaterial, type MeshLambertMaterialParameters } from 'three';
import { materialMarks } from '@/render/marks';
import { afterChunk, passObjectSpace, type ShaderSources, setDefine } from './shaderEdits';

type ReliefKind = 'morro' | 'pico' | 'neveMuro';

/**
 * `relFbm` weighs its three octaves 0.55, 0.3 and 0.15, which add up to 1, so its result stays
 * between 0 and 1. The snippets subtract 0.5 to centre it: on a hill, `(relFbm - 0.5) * 30.0`
 * shifts the height bands by at most 15 either way.
 */
const RELIEF_NOISE = /* glsl */ `
float relHash(vec2 c) { return fract(sin(dot(c, vec2(12.9898, 78.233))) * 43758.5453); }
float relNoise(vec2 p) {
  vec2 i = floor(p), f = fract(p), u = f * f * (3.0 - 2.0 * f);
  return mix(
    mix(relHash(i), relHash(i + vec2(1.0, 0.0)), u.x),
    mix(relHash(i + vec2(0.0, 1.0)), relHash(i + vec2(1.0, 1.0)), u.x),
    u.y);
}
float relFbm(vec2 p) { return 0.55 * relNoise(p) + 0.3 * relNoise(2.3 * p + 7.1) + 0.15 * relNoise(5.1 * p + 3.3); }`;

/** What every snippet starts from: the point, its normal, how level it is, and its place on an upright wall. */
const SURFACE = /* glsl */ `
vec3 P = vRelP, N = normalize(vRelN);
float level = clamp(N.y, 0.0, 1.0);
vec2 wall = vec2(abs(N.x) > abs(N.z) ? P.z : P.x, P.y);`;

/**
 * Each snippet runs after `SURFACE` and must leave its result in `diffuseColor.rgb`. Hills and
 * peaks overwrite what was there, so the material's own colour does not show in them; the snow
 * wall starts from it. Its `fwidth` terms fade out detail too fine for the pixels: the layer
 * joints are gone once `lay` changes by 0.4 from one pixel to the next.
 */
const RELIEF_SNIPPETS: Record<ReliefKind, string> = {
  morro: /* glsl */ `
    float h = P.y + (relFbm(0.02 * P.xz) - 0.5) * 30.0;
    vec3 forest = mix(vec3(0.07, 0.13, 0.08), vec3(0.12, 0.18, 0.10), relNoise(0.08 * P.xz));
    vec3 rock = mix(vec3(0.20, 0.20, 0.19), vec3(0.32, 0.31, 0.29), relFbm(0.06 * vec2(P.x + P.z, P.y)));
    vec3 c = mix(forest, rock, smoothstep(45.0, 80.0, h) * (0.6 + 0.4 * (1.0 - level)));
    diffuseColor.rgb = mix(c, vec3(0.62, 0.66, 0.72), smoothstep(115.0, 140.0, h) * smoothstep(0.45, 0.75, level));`,
  pico: /* glsl */ `
    float h = P.y + (relFbm(0.025 * P.xz) - 0.5) * 26.0;
    vec2 face = vec2(P.x + P.z, P.y);
    float cover = smoothstep(0.32, 0.6, level + 0.35 * smoothstep(40.0, 120.0, h) - 0.25 * relFbm(0.05 * face));
    vec3 rock = mix(vec3(0.20, 0.22, 0.26), vec3(0.32, 0.34, 0.38), relNoise(0.09 * face));
    vec3 snow = mix(vec3(0.62, 0.69, 0.80), vec3(0.88, 0.92, 0.98), smoothstep(0.5, 0.95, level));
    diffuseColor.rgb = mix(rock, snow, cover);`,
  neveMuro: /* glsl */ `
    float lay = 1.15 * wall.y + (relNoise(wall * vec2(0.35, 0.6)) - 0.5) * 0.8;
    float layer = floor(lay), within = fract(lay);
    float layerSharp = clamp(1.0 - 2.5 * fwidth(lay), 0.0, 1.0);
    float joint = smoothstep(0.0, 0.3, within) * (1.0 - smoothstep(0.7, 1.0, within));
    float crustSharp = clamp(1.0 - 1.2 * fwidth(5.0 * wall.x), 0.0, 1.0);
    vec3 c = diffuseColor.rgb;
    c *= 0.9 + 0.12 * relHash(vec2(layer, 3.0));
    c *= mix(1.0, 0.9 + 0.1 * joint, layerSharp);
    c *= 0.94 + 0.12 * relFbm(1.3 * wall);
    c *= 1.0 + 0.08 * (relNoise(5.0 * wall) - 0.5) * crustSharp;
    c *= 0.92 + 0.16 * relFbm(0.18 * wall);
    float ice = step(0.8, relHash(vec2(layer, 7.0))) * joint;
    c = mix(c, vec3(0.6, 0.74, 0.92), 0.45 * ice * mix(0.5, 1.0, layerSharp));
    c = mix(c, c * vec3(0.74, 0.82, 0.96), 0.55 * (1.0 - smoothstep(0.0, 1.8, wall.y)));
    float dirt = 1.0 - smoothstep(0.05, 0.85, wall.y + (relNoise(vec2(1.4 * wall.x, 0.5)) - 0.5) * 0.5);
    c = mix(c, vec3(0.3, 0.3, 0.32), 0.75 * dirt);
    diffuseColor.rgb = mix(c, vec3(0.92, 0.95, 1.0), smoothstep(0.55, 0.9, N.y));`,
};

/**
 * `height` is a GLSL expression that may use the names from `SURFACE`, such as `wall`. Its fine
 * noise fades with distance by the same `fwidth` term as the crust in the colour snippet, so that
 * both vanish together.
 */
const RELIEF_BUMPS: Partial<Record<ReliefKind, { height: string; strength: number }>> = {
  neveMuro: {
    height:
      '0.22 * relFbm(1.3 * wall) + 0.035 * relNoise(5.0 * wall) * clamp(1.0 - 1.2 * fwidth(5.0 * wall.x), 0.0, 1.0)',
    strength: 1,
  },
};

/** Shown while relief is off. A kind without a plain colour keeps its relief at every quality. */
const RELIEF_PLAIN_COLORS: Partial<Record<ReliefKind, readonly [number, number, number]>> = {
  morro: [0.14, 0.17, 0.12],
  pico: [0.45, 0.5, 0.58],
};

let reliefEnabled = true;
/**
 * Keeps the colour each material was made with, because the plain colour overwrites
 * `material.color` while relief is off.
 */
const registry = new Map<MeshLambertMaterial, { kind: ReliefKind; baseColor: Color }>();

/**
 * With relief switched off this is false for `morro` and `pico`, but still true for `neveMuro`,
 * which has no plain colour.
 */
const reliefActive = (kind: ReliefKind): boolean => reliefEnabled || !RELIEF_PLAIN_COLORS[kind];

/** Tilts the normal along the screen-space slope of a height function. */
function bumpCode(height: string, strength: number): string {
  // The braces give the code a scope of its own, since the colour snippet in the same shader also
  // declares `P`, `N` and `h`. `toFixed(2)` writes a strength of 1 as `1.00`, because GLSL does
  // not multiply a vector of floats by an integer literal.
  return /* glsl */ `{${SURFACE}
    float h = ${height};
    vec3 dpdx = dFdx(-vViewPosition), dpdy = dFdy(-vViewPosition);
    vec3 r1 = cross(dpdy, normal), r2 = cross(normal, dpdx);
    float det = dot(dpdx, r1);
    vec3 grad = sign(det) * (dFdx(h) * r1 + dFdy(h) * r2);
    normal = normalize(abs(det) * normal - ${strength.toFixed(2)} * grad);
  }`;
}

function reliefPatch(kind: ReliefKind): (shader: ShaderSources) => void {
  const bump = RELIEF_BUMPS[kind];
  return (shader) => {
    passObjectSpace(shader, 'vRelP', 'vRelN', RELIEF_NOISE);
    const colored = afterChunk(shader.fragmentShader, 'color_fragment', `{${SURFACE}${RELIEF_SNIPPETS[kind]}\n}`);
    // The bump goes into the source that already holds the colour code; starting again from
    // `shader.fragmentShader` would drop the colours.
    shader.fragmentShader = bump
      ? afterChunk(colored, 'normal_fragment_maps', bumpCode(bump.height, bump.strength))
      : colored;
  };
}

/**
 * Brings colour, define, marks and compile hooks into line with the current switch. It can be run
 * again on the same material, since it takes the colour from `baseColor` and not from the
 * material.
 */
function applyReliefState(material: MeshLambertMaterial, kind: ReliefKind, baseColor: Color): void {
  const active = reliefActive(kind);
  const plain = RELIEF_PLAIN_COLORS[kind];
  const marks = materialMarks(material);
  setDefine(material, `RELEVO_${kind.toUpperCase()}`, active);
  if (!active && plain) material.color.setRGB(...plain);
  else material.color.copy(baseColor);
  // The hooks of a snow fade read these two marks when they run, so a faded hill gets the key
  // `snowFade-relevo-morro` with relief on and plain `snowFade` with it off.
  marks.relevoKey = active ? `-relevo-${kind}` : undefined;
  marks.relevoCompile = active ? reliefPatch(kind) : undefined;
  // A snow fade wrapped around the relief has a hook of its own either way.
  if (material.defines?.SNOW_FADE !== undefined) return;
  // Not reached for a faded material, whose own hook remains in place even when relief is off, so
  // its mark must stay true.
  marks.ownCompile = active;
  // Without a hook the material is like any other: it shares their program, and their batch.
  const { onBeforeCompile, customProgramCacheKey } = active ? reliefHooks(kind) : Material.prototype;
  // Both hooks change together: three's default cache key is the source text of `onBeforeCompile`,
  // so it matches that of ordinary materials only once the default hook is back too.
  material.onBeforeCompile = onBeforeCompile;
  material.customProgramCacheKey = customProgramCacheKey;
}

function reliefHooks(kind: ReliefKind): Pick<Material, 'onBeforeCompile' | 'customProgramCacheKey'> {
  const patch = reliefPatch(kind);
  return {
    onBeforeCompile(this: Material, shader, renderer) {
      // A hook on the material hides the one on the prototype, so that one is called by hand, with
      // the material as `this`.
      Material.prototype.onBeforeCompile.call(this, shader, renderer);
      patch(shader);
    },
    // The default key would be the hook's source text, which is the same for each kind because
    // `kind` is only captured; this key tells them apart.
    customProgramCacheKey: () => `relevo-${kind}`,
  };
}

export function makeReliefMaterial(kind: ReliefKind, settings?: MeshLambertMaterialParameters): MeshLambertMaterial {
  const material = new MeshLambertMaterial({ color: 0xffffff, ...settings });
  // Must be copied before `applyReliefState`, which may paint the plain colour over it when the
  // material is made while relief is off.
  const baseColor = material.color.clone();
  registry.set(material, { kind, baseColor });
  applyReliefState(material, kind, baseColor);
  return material;
}

export function setReliefEnabled(on: boolean): void {
  if (on === reliefEnabled) return;
  // Set before the loop, because `applyReliefState` reads it through `reliefActive`.
  reliefEnabled = on;
  for (const [material, { kind, baseColor }] of registry) {
    // Kinds without a plain colour look the same either way, so they are spared a recompile.
    if (!RELIEF_PLAIN_COLORS[kind]) continue;
    applyReliefState(material, kind, baseColor);
    // A material already in use keeps its compiled program until this makes three look at its
    // defines and hooks again.
    material.needsUpdate = true;
  }
}
