/** The light of the landing page's garage: long lamps under a dark ceiling, mirrored in paint, glass and wet floor. */
import { MOST_FINISHES, VERTEX } from './carFile';

/**
 * Put in front of the car's and the floor's fragment shaders, so both mirror the same room; it
 * also brings their precision line and uTone. A rougher surface widens each lamp's edge, and
 * band() dims it in return: a half width of 0.34 keeps a factor of 0.92 at roughness 0, but about
 * 0.45 at 0.5. The lower limit of 0.04 on way.y keeps level directions from dividing by zero where
 * the ceiling is projected. developed() ends with the power 1 / 2.2, so all light before it must
 * be linear.
 */
const LIGHT = /* glsl */ `
precision highp float;
uniform vec3 uTone;

float band(float at, float halfWidth, float soft) {
  return smoothstep(halfWidth + soft, halfWidth - soft, abs(at)) * halfWidth / (halfWidth + 0.6 * soft);
}

/** What a surface of this roughness mirrors when it looks along a direction. */
vec3 surroundings(vec3 way, float rough) {
  float soft = 0.05 + 1.3 * rough;
  vec3 light = mix(vec3(0.012, 0.012, 0.014), vec3(0.05, 0.055, 0.07), smoothstep(-soft, soft, way.y));
  vec2 ceiling = 2.6 * way.xz / max(way.y, 0.04);
  float above = smoothstep(0.0, 0.12 + rough, way.y);
  float tubes = band(ceiling.x - 1.7, 0.34, soft) + band(ceiling.x + 1.7, 0.34, soft) + 0.7 * band(ceiling.x, 0.2, soft);
  light += above * tubes * band(ceiling.y, 5.0, 1.0 + soft) * vec3(3.4, 3.15, 2.8);
  // Windows to the city at both ends, and a line of the house's colour along the walls.
  light += band(way.y - 0.2, 0.09, 0.6 * soft) * smoothstep(0.35, 0.9, abs(way.z)) * vec3(0.9, 1.0, 1.25);
  light += band(way.y - 0.13, 0.035, 0.5 * soft) * smoothstep(0.4, 0.9, abs(way.x)) * uTone * 2.2;
  return light;
}

/** The film curve of the game, and the screen's own. */
vec3 developed(vec3 light) {
  vec3 film = clamp((light * (2.51 * light + 0.03)) / (light * (2.43 * light + 0.59) + 0.14), 0.0, 1.0);
  return pow(film, vec3(1.0 / 2.2));
}
`;

/**
 * Positions arrive as whole numbers, 12500 for 1.25 m. aFinish picks an entry in both uniform
 * arrays, so it must stay below MOST_FINISHES; vFinish carries metal, roughness, coat and
 * self-lighting in that order. With uMirror at -1 the car is flipped only on its way to the
 * screen: lighting stays in the upright world and mirrors the eye instead, and what lies below the
 * floor is discarded, or it would stick up out of it. Normals are turned towards the eye, so both
 * sides of a triangle are lit. The colour leaves already multiplied by its opacity, which the
 * blending has to match.
 */
export const CAR_SHADERS = {
  vertex: /* glsl */ `
precision highp float;
attribute vec3 aPosition;
attribute vec3 aNormal;
attribute float aFinish;
uniform mat4 uView;
uniform mat4 uPlace;
uniform float uMirror;
uniform vec4 uColours[${MOST_FINISHES}];
uniform vec4 uFinishes[${MOST_FINISHES}];
uniform float uPaint;
varying vec3 vPosition;
varying vec3 vNormal;
varying vec4 vColour;
varying vec4 vFinish;
varying float vPaint;

void main() {
  int finish = int(aFinish + 0.5);
  vColour = uColours[finish];
  vFinish = uFinishes[finish];
  vPaint = 1.0 - min(1.0, abs(aFinish - uPaint));
  vec4 place = uPlace * vec4(aPosition / ${VERTEX.perMetre.toFixed(1)}, 1.0);
  vPosition = place.xyz;
  vNormal = mat3(uPlace) * aNormal;
  gl_Position = uView * vec4(place.x, uMirror * place.y, place.z, 1.0);
}`,
  fragment: /* glsl */ `${LIGHT}
uniform vec3 uEye;
uniform float uMirror;
uniform float uShimmer;
uniform vec3 uNeon;
varying vec3 vPosition;
varying vec3 vNormal;
varying vec4 vColour;
varying vec4 vFinish;
varying float vPaint;

void main() {
  if (uMirror < 0.0 && vPosition.y < 0.0) discard;
  vec3 eye = vec3(uEye.x, uMirror * uEye.y, uEye.z);
  vec3 toEye = normalize(eye - vPosition);
  vec3 normal = normalize(vNormal);
  if (dot(normal, toEye) < 0.0) normal = -normal;
  float facing = clamp(dot(normal, toEye), 0.0, 1.0);
  float metal = vFinish.x;
  float rough = vFinish.y;
  vec3 colour = vColour.rgb;
  // A paint that changes with the angle it is seen from.
  vec3 turned = 0.5 + 0.5 * cos(6.2832 * (0.9 * facing + vec3(0.62, 0.28, 0.95)));
  colour = mix(colour, turned * turned, uShimmer * vPaint);

  float edge = pow(1.0 - facing, 5.0);
  vec3 mirrored = mix(vec3(0.04), colour, metal);
  mirrored += (max(vec3(1.0 - rough), mirrored) - mirrored) * edge;
  vec3 way = reflect(-toEye, normal);
  vec3 soft = surroundings(normal, 1.0) + 0.05;
  vec3 light = colour * (1.0 - metal) * soft * 1.25 + mirrored * surroundings(way, rough) + colour * metal * soft * 0.35;
  light += vFinish.z * (0.04 + 0.96 * edge) * surroundings(way, 0.02);
  float low = smoothstep(0.55, 0.0, vPosition.y) * (0.35 - 0.65 * min(normal.y, 0.0));
  light += uNeon * low * (colour + 0.08);
  light = mix(light, vColour.rgb, vFinish.w);
  gl_FragColor = vec4(developed(1.35 * light) * vColour.a, vColour.a);
}`,
} as const;

/** The floor lies over the mirrored car, and fades into the page. */
export const FLOOR_SHADERS = {
  vertex: /* glsl */ `
precision highp float;
attribute vec2 aCorner;
uniform mat4 uView;
varying vec2 vAt;

void main() {
  vAt = 9.0 * aCorner;
  gl_Position = uView * vec4(vAt.x, 0.0, vAt.y, 1.0);
}`,
  fragment: /* glsl */ `${LIGHT}
uniform vec3 uEye;
uniform vec3 uNeon;
uniform vec2 uHalf;
varying vec2 vAt;

void main() {
  vec2 beside = abs(vAt) - uHalf + 0.25;
  float away = length(max(beside, 0.0)) + min(max(beside.x, beside.y), 0.0);
  float shadow = smoothstep(-0.3, 0.5, away);
  vec3 toEye = normalize(uEye - vec3(vAt.x, 0.0, vAt.y));
  float edge = pow(1.0 - toEye.y, 5.0);
  vec3 light = vec3(0.011, 0.012, 0.014) * (0.3 + 0.7 * shadow);
  light += (0.02 + 0.12 * edge) * surroundings(vec3(-toEye.x, toEye.y, -toEye.z), 0.3) * shadow;
  light += uNeon * 0.55 * exp(-2.6 * max(away + 0.15, 0.0));
  float fade = smoothstep(8.5, 3.0, length(vAt * vec2(1.0, 0.85)));
  gl_FragColor = vec4(developed(light), 1.0) * fade * mix(0.93, 0.7, edge);
}`,
} as const;

/** Lamps, the laser's dot and the flames: light that spreads in the lens. */
export const GLOW_SHADERS = {
  vertex: /* glsl */ `
precision highp float;
attribute vec2 aCorner;
uniform mat4 uView;
uniform vec3 uMiddle;
uniform vec2 uSize;
varying vec2 vAt;

void main() {
  vAt = aCorner;
  vec4 middle = uView * vec4(uMiddle, 1.0);
  gl_Position = middle + vec4(aCorner * uSize, 0.0, 0.0);
}`,
  fragment: /* glsl */ `
precision highp float;
uniform vec3 uGlow;
varying vec2 vAt;

void main() {
  float away = length(vAt);
  float halo = pow(max(0.0, 1.0 - away), 3.0) + 0.8 * smoothstep(0.09, 0.0, away);
  gl_FragColor = vec4(uGlow * halo, 0.0);
}`,
} as const;
