/**
 * The shader of the premium paints: colour that shifts along the body, sparkle, petals, veins and lightning, all
 * worked out from the position on the car. The mode is a uniform, so changing paints never compiles a program.
 */
import { Color, Material, type MeshPhysicalMaterial } from 'three';
import { PAINT_UNIFORMS } from './paintClock';

/**
 * The numbers are a contract with specialPaint in the GLSL, which compares the float uniform with
 * the halves between them: toxic, 5, fails "< 4.5" and passes "< 5.5". Whatever passes no test is
 * drawn as storm, so a new mode needs its own branch before that last return.
 */
export const SpecialPaintMode = {
  paletteShift: 0,
  rainbow: 1,
  phantom: 2,
  challenger: 3,
  sakura: 4,
  toxic: 5,
  storm: 6,
} as const;
export type SpecialPaintMode = (typeof SpecialPaintMode)[keyof typeof SpecialPaintMode];

/**
 * What sets one animated paint apart from another; withSpecialShader turns each field into
 * uniforms. Not every pattern reads them all: rainbow and phantom use only the mode and the clock,
 * and challenger takes the palette but has its own fixed speed and flake.
 */
export interface PaintAnimation {
  mode: SpecialPaintMode;
  /**
   * Hex colours for uPalA, uPalB and uPalC, in that order. The roles depend on the pattern: for
   * toxic and storm the first two are the ground and the third is the veins or the lightning,
   * while sakura takes its petals mostly from the second.
   */
  palette?: readonly [number, number, number];
  /**
   * Multiplies the clock's seconds. In paletteShift 0.04 swings from the first colour to the
   * second and back in 1 / 0.04 = 25 seconds. The lightning of storm keeps its own time, and only
   * the clouds follow this.
   */
  speed?: number;
  /** Strength of the sparkle, petals, veins or lightning. */
  flake?: number;
}

/** Each pattern takes the point on the car and the edge term (0 facing the eye, 1 at the silhouette). */
const PATTERNS_GLSL = /* glsl */ `
varying vec3 vPaintPos;
uniform float uRbTime, uSpCalm, uSpMode, uSpSpeed, uSpFlake;
uniform vec3 uPalA, uPalB, uPalC;

float paintCell(vec3 p) {
  return fract(sin(dot(floor(p * 150.0), vec3(12.9898, 78.233, 37.719))) * 43758.5453);
}

vec3 paintPaletteShift(vec3 p, float edge, inout vec3 glow) {
  float s = uRbTime * uSpSpeed - 0.16 * p.z + 0.2 * p.y;
  float w1 = 0.5 + 0.5 * sin(PI2 * s);
  float w2 = 0.5 + 0.5 * sin(PI * s + 1.7);
  vec3 color = mix(mix(uPalA, uPalB, w1), uPalC, saturate(0.35 * w2 + 0.45 * edge * edge));
  float k = paintCell(p);
  float sparkle = step(0.965, k) * pow(max(0.0, sin(1.3 * uRbTime + 60.0 * k)), 24.0) * 0.6;
  glow += color * (sparkle * uSpFlake + 0.02);
  return color;
}

vec3 paintRainbow(vec3 p, float edge, inout vec3 glow) {
  float hue = fract(0.06 * uRbTime - 0.11 * p.z + 0.14 * p.y + 0.3 * edge * edge);
  vec3 color = clamp(abs(mod(6.0 * hue + vec3(0.0, 4.0, 2.0), 6.0) - 3.0) - 1.0, 0.0, 1.0);
  color *= color;
  glow += 0.03 * color;
  return mix(vec3(0.04), color, 0.9);
}

vec3 paintPhantom(vec3 p, float edge, inout vec3 glow) {
  float s = 0.18 * uRbTime;
  float smoke = smoothstep(0.05, 0.6, sin(3.1 * p.x + s) * sin(2.3 * p.z - 0.7 * s) * sin(4.7 * p.y + 0.45 * s));
  glow += vec3(0.30, 0.36, 0.70) * pow3(edge) * 0.16 + vec3(0.20, 0.12, 0.40) * smoke * 0.04;
  return mix(vec3(0.010, 0.010, 0.016), vec3(0.075, 0.065, 0.12), smoke);
}

vec3 paintChallenger(vec3 p, float edge, inout vec3 glow) {
  float t = uRbTime;
  float g = fract(0.11 * t + 0.13 * p.z - 0.08 * p.y + 0.12 * edge) * 4.0;
  vec3 base = mix(uPalA, uPalB, smoothstep(0.0, 1.0, g));
  base = mix(base, mix(uPalA, uPalC, 0.55), smoothstep(1.0, 2.0, g));
  base = mix(base, uPalC, smoothstep(2.0, 3.0, g));
  base = mix(base, uPalA, smoothstep(3.0, 4.0, g));
  float cycle = fract(t / 5.2);
  float sweep = p.z + 3.6 - 7.2 * (1.0 - pow3(1.0 - saturate((cycle - 0.38) / 0.4)));
  float band = cycle > 0.38 && cycle < 0.8 ? exp(-1.6 * sweep * sweep) : 0.0;
  float chevron = 1.0 - smoothstep(0.0, 0.03, abs(fract(0.9 * p.z + 1.4 * abs(p.x) - 0.12 * t) - 0.5));
  float k = paintCell(p);
  float flake = step(0.975, k) * pow(max(0.0, sin(1.6 * t + 60.0 * k)), 20.0);
  vec3 shine = mix(vec3(0.59, 0.96, 1.0), vec3(1.0, 0.67, 0.98), smoothstep(-0.6, 0.6, sweep));
  glow += shine * band * 0.28 + base * (0.05 + 0.12 * pow3(edge)) + vec3(0.9, 0.95, 1.0) * flake * 0.35;
  return mix(base, vec3(1.0), saturate(0.55 * band + 0.12 * chevron));
}

vec3 paintSakura(vec3 p, float edge, inout vec3 glow) {
  float s = uRbTime * uSpSpeed;
  float wave = 0.5 + 0.5 * sin(2.1 * s - 0.55 * p.z + 0.9 * p.y);
  vec3 base = mix(mix(uPalA, uPalC, 0.45 * wave), uPalB, clamp(0.8 * edge * edge, 0.0, 0.85));
  vec2 q = vec2(p.z + 0.6 * p.x + 0.9 * s, p.y + 0.8 * p.x) * 3.4;
  float k = fract(sin(dot(floor(q), vec2(41.31, 289.17))) * 43758.5453);
  float k2 = fract(17.13 * k + 0.37);
  vec2 r = fract(q) - 0.5 - (vec2(k, k2) - 0.5) * 0.45;
  float turn = PI2 * k2 + 0.6 * s;
  r = vec2(r.x * cos(turn) + r.y * sin(turn), -r.x * sin(turn) + r.y * cos(turn));
  float drop = 1.0 - smoothstep(0.13, 0.17, length(vec2(1.75 * r.x, r.y + 1.2 * r.x * r.x)));
  float petal = drop * step(k, 0.3) * smoothstep(0.0, 0.05, length(r - vec2(0.0, 0.16)));
  vec3 petalColor = mix(uPalB, uPalC, 0.3);
  glow += base * (0.07 + 0.12 * pow3(edge)) + petalColor * petal * uSpFlake;
  return mix(base, petalColor, 0.6 * petal);
}

vec3 paintToxic(vec3 p, float edge, inout vec3 glow) {
  float s = uRbTime * uSpSpeed;
  vec3 q = p * vec3(2.3, 3.1, 1.7);
  float n = sin(1.7 * q.x + sin(1.3 * q.z + 0.7 * s)) * sin(2.1 * q.z - 0.45 * s + sin(2.7 * q.y))
    + 0.5 * sin(3.3 * q.y + 0.8 * q.z + 0.3 * s);
  float vein = 1.0 - smoothstep(0.0, 0.16, abs(n));
  float pulse = 0.55 + 0.45 * sin(2.6 * s - 0.8 * p.z);
  vec3 base = mix(uPalA, uPalB, saturate(0.35 + 0.65 * smoothstep(-0.6, 0.9, n) + 0.25 * edge));
  glow += uPalC * vein * pulse * uSpFlake + base * (0.04 + 0.1 * edge * edge) * (0.6 + 0.4 * pulse);
  return mix(base, uPalC, 0.6 * vein);
}

vec3 paintStorm(vec3 p, float edge, inout vec3 glow) {
  float s = uRbTime * uSpSpeed;
  vec3 q = p * vec3(1.6, 2.2, 1.1);
  float n = 0.5 * sin(1.3 * q.z + 0.9 * s + sin(1.7 * q.y + q.x))
    + 0.3 * sin(2.9 * q.z - 1.9 * q.y + 0.6 * s + sin(2.3 * q.x))
    + 0.2 * sin(4.1 * q.y + 3.3 * q.z + 1.3 * s);
  float cloud = smoothstep(-0.7, 0.8, n);
  vec3 base = mix(uPalA, uPalB, cloud);
  float light = 0.0;
  float flash = 0.0;
  for (int layer = 0; layer < 2; layer++) {
    float k = float(layer);
    float cycles = uRbTime / (2.3 + 1.1 * k) + 0.37 * k;
    float phase = fract(cycles);
    float h1 = fract(sin(12.9898 * floor(cycles) + 78.233 * k) * 43758.5453);
    float h2 = fract(17.31 * h1 + 0.13);
    float zigzag = (abs(fract(p.z * (1.6 + h2) + 5.0 * h1) - 0.5) - 0.25) * 0.5
      + (abs(fract(p.z * (4.3 + 2.0 * h1) + 3.0 * h2) - 0.5) - 0.25) * 0.18;
    float d = abs(p.y + 0.55 * abs(p.x) - mix(0.4, 1.0, h1) - zigzag);
    float head = mix(-2.8, 2.8, saturate(phase * mix(5.5, 1.6, uSpCalm)));
    float on = step(p.z, head) * exp(-max(0.0, phase - 0.12) * mix(14.0, 4.0, uSpCalm)) * step(phase, 0.55);
    float flicker = mix(0.65 + 0.35 * sin(61.0 * uRbTime + 3.0 * k), 0.55, uSpCalm);
    light += ((1.0 - smoothstep(0.004, 0.022, d)) * flicker + (1.0 - smoothstep(0.0, 0.16, d)) * 0.25) * on;
    flash += on * exp(-2.5 * d);
  }
  light = min(light, 1.5);
  glow += uPalC * (2.2 * light + flash * (0.15 + 0.35 * cloud)) * uSpFlake
    + base * (0.03 + 0.12 * pow3(edge)) + uPalC * pow4(edge) * 0.06;
  return mix(base, vec3(0.9, 0.96, 1.0), 0.8 * saturate(light));
}

vec3 specialPaint(vec3 p, float edge, inout vec3 glow) {
  if (uSpMode < 0.5) return paintPaletteShift(p, edge, glow);
  if (uSpMode < 1.5) return paintRainbow(p, edge, glow);
  if (uSpMode < 2.5) return paintPhantom(p, edge, glow);
  if (uSpMode < 3.5) return paintChallenger(p, edge, glow);
  if (uSpMode < 4.5) return paintSakura(p, edge, glow);
  if (uSpMode < 5.5) return paintToxic(p, edge, glow);
  return paintStorm(p, edge, glow);
}
`;

/**
 * Stands in for three's lighting chunk and includes it again at the end. The colour has to be
 * written before that chunk, which reads diffuseColor, and after the normal is known, which the
 * edge term needs. The material's own colour is overwritten, while the glow is added to its
 * emissive light.
 */
const SURFACE_GLSL = /* glsl */ `
  float paintEdge = 1.0 - saturate(abs(dot(normal, normalize(vViewPosition))));
  diffuseColor.rgb = specialPaint(vPaintPos, paintEdge, totalEmissiveRadiance);
  #include <lights_physical_fragment>`;

/**
 * Changes the given material and returns the same one. The shader text is equal for all of them
 * and only the uniforms differ, so one program serves every mode. Call it once the sheen is set
 * and before the material is first drawn, since the hook runs when three prepares the program.
 */
export function withSpecialShader(material: MeshPhysicalMaterial, animation: PaintAnimation): MeshPhysicalMaterial {
  // The shader declares all of these uniforms whatever the mode, so each needs a value: rainbow_s1
  // gives only its mode and gets black colours and zeros that its pattern never reads.
  const { mode, palette = [0, 0, 0], speed = 0, flake = 0 } = animation;
  const uniforms = {
    uSpMode: { value: mode },
    uPalA: { value: new Color(palette[0]) },
    uPalB: { value: new Color(palette[1]) },
    uPalC: { value: new Color(palette[2]) },
    uSpSpeed: { value: speed },
    uSpFlake: { value: flake },
  };
  // An invisible sheen keeps the layer compiled in; without it these paints would need two programs.
  if (material.sheen <= 0) {
    // Just above zero, because three leaves the sheen layer out at 0. With the black colour it
    // adds no light.
    material.sheen = 0.0001;
    material.sheenColor.set(0x000000);
  }
  // isAnimatedPaint looks for this key, so it must be set on these paints and on no still one.
  material.userData.special = uniforms;
  // An own hook hides the one on the prototype, so that is called by hand, first, and looked up at
  // compile time to run whatever stands there then. A hook that this material had of its own
  // before is replaced and does not run.
  material.onBeforeCompile = (shader, renderer) => {
    Material.prototype.onBeforeCompile.call(material, shader, renderer);
    // Copies references to the value holders, not the numbers. That is how one write by updateRgb
    // to PAINT_UNIFORMS reaches all these paints; with copies they would stand still.
    Object.assign(shader.uniforms, uniforms, PAINT_UNIFORMS);
    // Takes the position before any transform, so the pattern sticks to the body and does not
    // slide over it as the car moves. Coordinates are the mesh's own: parts run on in one pattern
    // only where they share an origin.
    shader.vertexShader = `varying vec3 vPaintPos;\n${shader.vertexShader}`.replace(
      '#include <begin_vertex>',
      '#include <begin_vertex>\n  vPaintPos = position;',
    );
    // The patterns go in directly before main, after the includes at the top, because they use
    // PI2, saturate, pow3 and pow4 from three's common chunk. Both searched texts must match
    // three's shader exactly: replace changes nothing, and reports nothing, when it finds no
    // match.
    shader.fragmentShader = shader.fragmentShader
      .replace('void main() {', `${PATTERNS_GLSL}\nvoid main() {`)
      .replace('#include <lights_physical_fragment>', SURFACE_GLSL);
  };
  // A constant key holds only while the shader text is the same for every special paint. Anything
  // that differs between paints has to be a uniform; text that depended on the mode would give one
  // paint the program of another.
  material.customProgramCacheKey = () => 'car-special';
  return material;
}
