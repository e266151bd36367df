/**
 * The last pass of the post chain, which turns the scene's light into the picture: it repairs broken pixels, adds glow
 * and reflections, tone-maps, and applies the look. GRADE, NO_BLOOM, SSR, CINE and MBLUR switch its parts at compile time.
 */
import { type IUniform, Matrix3, Matrix4, type Texture, Vector2, Vector3, Vector4 } from 'three';
import { BAD_PIX_GLSL } from './GlowChain';

/**
 * Only the scene is required. An effect that the configuration lacks leaves its texture null, and
 * the matching define must then cut the code that samples it, as NO_BLOOM does for the glow.
 */
export interface CompositeInputs {
  scene: Texture;
  glow?: Texture;
  reflections?: Texture;
  depth?: Texture;
}

/**
 * Derived from the function, so a new uniform is declared once there and its writers are
 * type-checked against it.
 */
export type CompositeUniforms = ReturnType<typeof compositeUniforms>;

/** With `?nan=1` in the address, repaired pixels are painted green. */
function marksBadPixels(): boolean {
  // The `typeof` test lets this run where there is no `location`. The address is read when the
  // uniforms are built, not for each frame.
  return typeof location !== 'undefined' && new URLSearchParams(location.search).get('nan') === '1';
}

/**
 * Each call makes fresh values, so chains never share state. The defaults leave the optional looks
 * inert: zero strength for lens, heat, speed and motion, and a saturation of 1. The names must
 * match the GLSL, including `toneMappingExposure`, which three's tone-mapping chunk declares.
 */
export function compositeUniforms({ scene, glow, reflections, depth }: CompositeInputs) {
  // A 960×540 picture in the corner of a 1920×1080 target makes `uScene` (0.5, 0.5, 0.5/1920,
  // 0.5/1080). `insidePicture` then clamps x between half a texel and 0.5 minus half a texel, so
  // linear filtering cannot pull in stale pixels from beyond the picture.
  return {
    tScene: { value: scene },
    /** The share of the target in use in x and y, then half a texel in x and y. */
    uScene: { value: new Vector4(1, 1, 0, 0) },
    uBadMark: { value: marksBadPixels() ? 1 : 0 },
    tBloom: { value: glow ?? null },
    uBloomK: { value: 1 },
    tSSR: { value: reflections ?? null },
    uSsrK: { value: 0 },
    toneMappingExposure: { value: 1 },
    uAspect: { value: 1 },
    uTime: { value: 0 },
    uSpeed: { value: 0 },
    uFish: { value: 0 },
    /** Centre, radii and strength of the shimmer over hot asphalt. */
    uHeatC: { value: new Vector2(0.5, 0.3) },
    uHeatR: { value: new Vector2(0.1, 0.06) },
    uHeatS: { value: 0 },
    uSat: { value: 1 },
    uCvd: { value: new Matrix3() },
    uCvdOn: { value: 0 },
    tDepth: { value: depth ?? null },
    uInvVP: { value: new Matrix4() },
    uPrevVP: { value: new Matrix4() },
    uScroll: { value: new Vector3() },
    uCamPos: { value: new Vector3() },
    uMbScale: { value: 0 },
  } satisfies Record<string, IUniform>;
}

// Some phone GPUs leave a channel of a shiny pixel infinite or not a number; unrepaired, it shows as coloured confetti.
const CLEAN_SCENE = /* glsl */ `
uniform sampler2D tScene;
uniform vec4 uScene;
uniform float uBadMark;
uniform sampler2D tSSR;
uniform float uSsrK;
${BAD_PIX_GLSL}

vec2 insidePicture( vec2 at ) {
  return clamp( at, uScene.zw, uScene.xy - uScene.zw );
}

// "known" holds the pixel's good channels and 0 in the others; "good" is 1 in the good ones.
vec3 mendFrom( vec3 known, vec3 good, vec3 median, vec3 closest ) {
  bool outlier = any( greaterThan( known, median * 1.5 + 0.05 ) );
  if ( good == vec3( 0.0 ) || outlier ) return median;
  float brightness = clamp( dot( known, good ) / max( dot( closest, good ), 1e-6 ), 0.25, 4.0 );
  return min( mix( closest * brightness, known, good ), BRIGHTEST );
}

vec3 repair( vec3 colour, bvec3 bad, vec2 at ) {
  if ( uBadMark > 0.5 ) return vec3( 0.0, 24.0, 0.0 );
  vec3 good = vec3( not( bad ) );
  vec3 known = max( mix( colour, vec3( 0.0 ), bad ), 0.0 );

  // Rings of four neighbours, 2, 5 and 11 texels away.
  for ( float reach = 2.0; reach < 12.0; reach = 2.0 * reach + 1.0 ) {
    vec3 sum = vec3( 0.0 ), least = vec3( BRIGHTEST ), most = vec3( 0.0 ), closest = vec3( 0.0 );
    float count = 0.0, closestGap = 1e9;
    vec2 direction = vec2( 1.0, 0.0 );
    for ( int side = 0; side < 4; side ++ ) {
      direction = vec2( - direction.y, direction.x );
      vec3 neighbour = textureLod( tScene, insidePicture( at + direction * reach * 2.0 * uScene.zw ), 0.0 ).rgb;
      if ( any( badChannels( neighbour ) ) ) continue;
      neighbour = max( neighbour, 0.0 );
      sum += neighbour;
      least = min( least, neighbour );
      most = max( most, neighbour );
      count ++;
      float gap = dot( abs( neighbour - known ), good );
      if ( gap < closestGap ) {
        closestGap = gap;
        closest = neighbour;
      }
    }
    if ( count > 0.0 ) return mendFrom( known, good, count > 2.0 ? ( sum - least - most ) / ( count - 2.0 ) : sum / count, closest );
  }

  vec3 guess = mix( vec3( dot( known, good ) / max( dot( good, good ), 1.0 ) ), known, good );
  return guess / max( lumaOf( guess ), 1.0 );
}

vec3 sceneAt( vec2 screen ) {
  vec2 at = insidePicture( screen * uScene.xy );
  vec4 texel = texture( tScene, at );
  bvec3 bad = badChannels( texel.rgb );
  vec3 colour = max( texel.rgb, 0.0 );
  if ( any( bad ) ) colour = repair( texel.rgb, bad, at );
  #ifdef SSR
    // Lenient: rain and glows over the asphalt raise its alpha, and must not cut holes into the reflection.
    if ( uSsrK > 0.0 ) colour += textureLod( tSSR, screen, 0.0 ).rgb * ( 1.0 - smoothstep( 0.8, 0.98, texel.a ) );
  #endif
  return colour;
}
`;

/**
 * `shade` returns a finished display colour: scene plus glow, tone-mapped and sRGB-encoded, so the
 * blurs that call it average encoded colours. `main` must fill `glow` first. The shimmer is full
 * within 0.35 of the ellipse's radii, gone at 1, and weakens from bottom to top. CINE triples the
 * scene reads of every call; its fringe grows with the cube of the distance, from 0 in the centre
 * to 0.006 × 0.5 × 0.5 = 0.0015 per axis in a corner.
 */
const SHADE = /* glsl */ `
#include <tonemapping_pars_fragment>
#include <colorspace_pars_fragment>

uniform float uTime;
uniform vec2 uHeatC;
uniform vec2 uHeatR;
uniform float uHeatS;

// Read once per pixel: it is so blurred that the extra samples of lens and blurs can share it.
vec3 glow = vec3( 0.0 );

vec2 shimmer( vec2 at ) {
  if ( uHeatS <= 0.0 ) return at;
  vec2 offCentre = ( at - uHeatC ) / uHeatR;
  float below = 1.0 - smoothstep( -1.0, 1.0, offCentre.y );
  float heat = ( 1.0 - smoothstep( 0.35, 1.0, length( offCentre ) ) ) * ( 0.55 + 0.45 * below );
  vec2 wave = vec2( sin( at.y * 140.0 - uTime * 9.0 + sin( at.x * 40.0 ) * 2.0 ), cos( at.x * 95.0 + uTime * 7.0 ) );
  return at + wave * 0.0032 * uHeatS * heat;
}

vec3 shade( vec2 at ) {
  at = shimmer( at );
  vec3 colour = sceneAt( at );
  #ifdef CINE
    vec2 offCentre = at - 0.5;
    vec2 fringe = offCentre * dot( offCentre, offCentre ) * 0.006;
    colour.r = sceneAt( at + fringe ).r;
    colour.b = sceneAt( at - fringe ).b;
  #endif
  return sRGBTransferOETF( vec4( ACESFilmicToneMapping( colour + glow ), 1.0 ) ).rgb;
}
`;

/**
 * Rebuilds the pixel's world position from depth, undoes the scroll and projects it with the
 * previous camera; the difference is the motion. At 60 frames a second `uMbScale` is (1/90) /
 * (1/60), about 0.67. Depth is read without `uScene`, which holds because `PostChain` never keeps
 * an oversized target when it has a depth texture. The negated comparison also returns early when
 * the motion is not a number. Six taps spread evenly around the pixel join its own colour, hence
 * the division by 7.
 */
const MOTION_BLUR = /* glsl */ `
#ifdef MBLUR
uniform sampler2D tDepth;
uniform mat4 uInvVP;
uniform mat4 uPrevVP;
uniform vec3 uScroll;
uniform vec3 uCamPos;
uniform float uMbScale;

vec3 motionBlurred( vec3 colour, vec2 at ) {
  float depth = texture( tDepth, at ).r;
  vec4 unprojected = uInvVP * vec4( vec3( at, depth ) * 2.0 - 1.0, 1.0 );
  vec3 world = unprojected.xyz / unprojected.w;
  // The sky does not scroll, and neither does the player's car close to the camera.
  vec4 before = uPrevVP * vec4( depth >= 0.99999 ? world : world - uScroll, 1.0 );
  vec2 motion = ( at - ( before.xy / before.w * 0.5 + 0.5 ) ) * uMbScale * smoothstep( 9.0, 20.0, distance( world, uCamPos ) );
  if ( ! ( dot( motion, motion ) > 1e-7 ) ) return colour;
  motion *= min( 1.0, 0.014 / length( motion ) );
  for ( float tap = 0.0; tap < 6.0; tap ++ ) colour += shade( at + motion * ( ( tap + 0.5 ) / 6.0 - 0.5 ) );
  return colour / 7.0;
}
#endif
`;

/**
 * The speed blur steps towards FOCUS with falling weights; at full speed and edge, with a jitter
 * of 0, the last tap lies 4.5 × 0.024, about 11%, of the way there. With MBLUR it runs in the
 * middle too: its taps are free of motion blur, and starting them at the edge would show as a
 * ring. CINE brings its own vignette only without GRADE, so the two never add up. Its saturation
 * boost is 1.14 for greys and fades to 1 for pure colours, and its grain is strongest in the dark.
 */
const LOOK = /* glsl */ `
uniform float uAspect;
uniform float uSpeed;

// Where the road meets the horizon.
const vec2 FOCUS = vec2( 0.5, 0.55 );

float distanceFromFocus() {
  return length( ( vUv - FOCUS ) * vec2( uAspect, 1.0 ) );
}

#ifdef GRADE
vec3 speedBlurred( vec3 colour, float edge ) {
  float jitter = pixelNoise( gl_FragCoord.xy + uTime * vec2( 37.0, 23.0 ) );
  vec2 stride = ( vUv - FOCUS ) * uSpeed * edge * 0.024;
  float weights = 1.0;
  for ( float tap = 0.0; tap < 5.0; tap ++ ) {
    float weight = 1.0 - ( tap + jitter ) / 6.0;
    colour += shade( vUv - stride * ( tap + jitter + 0.5 ) ) * weight;
    weights += weight;
  }
  colour /= weights;
  colour.r = mix( colour.r, shade( vUv + stride * ( 0.3 + 0.5 * jitter ) ).r, edge * uSpeed * 0.2 );
  return colour;
}

vec3 graded( vec3 colour ) {
  float radius = distanceFromFocus();
  float blurEdge = smoothstep( 0.42, 0.95, radius );
  bool blurs = uSpeed > 0.01;
  #ifndef MBLUR
    blurs = blurs && blurEdge > 0.0;
  #endif
  if ( blurs ) colour = speedBlurred( colour, blurEdge );
  float vignette = smoothstep( 0.25, 0.85, radius );
  return colour * ( 1.0 - vignette * vignette * 0.3 );
}
#endif

#ifdef CINE
vec3 cinematic( vec3 colour ) {
  const vec3 COOL_SHADOWS = vec3( 0.94, 0.99, 1.07 );
  const vec3 WARM_LIGHTS = vec3( 1.04, 1.0, 0.95 );
  float luma = lumaOf( colour );
  colour = mix( colour, colour * COOL_SHADOWS, ( 1.0 - smoothstep( 0.0, 0.35, luma ) ) * 0.6 );
  colour = saturate( mix( colour, colour * WARM_LIGHTS, smoothstep( 0.5, 1.0, luma ) * 0.5 ) );
  colour = mix( colour, colour * colour * ( 3.0 - 2.0 * colour ), 0.12 );
  float chroma = max( colour.r, max( colour.g, colour.b ) ) - min( colour.r, min( colour.g, colour.b ) );
  colour = saturate( mix( vec3( luma ), colour, 1.0 + 0.14 * ( 1.0 - chroma ) ) );
  #ifndef GRADE
    colour *= 1.0 - smoothstep( 0.35, 0.95, distanceFromFocus() ) * 0.22;
  #endif
  float grain = pixelNoise( gl_FragCoord.xy + uTime * vec2( 97.0, 61.0 ) ) - 0.5;
  return colour + grain * ( 1.6 / 255.0 + 0.012 * ( 1.0 - luma ) * ( 1.0 - luma ) );
}
#endif
`;

/**
 * The chunks are joined in order of use, since GLSL needs a function declared before its call:
 * `sceneAt`, then `shade`, then the blurs. With `uFish` at 1 the middle is sampled at 1 - 0.6 =
 * 0.4 of its offset, a magnification of 2.5, while `corner` = 1 leaves the corners unmoved. Motion
 * blur precedes the grade because it averages fresh `shade` samples, which would dilute a look
 * already applied. Saturation and the `uCvd` matrix come last, to act on the finished picture;
 * FILTER_LUMA sums to 1, so greys keep their brightness.
 */
export const COMPOSITE_SHADER = /* glsl */ `
${CLEAN_SCENE}
${SHADE}
${MOTION_BLUR}
${LOOK}
uniform sampler2D tBloom;
uniform float uBloomK;
uniform float uFish;
uniform float uSat;
uniform mat3 uCvd;
uniform float uCvdOn;

// The weights of the page's own saturation filter, which does this job when there is no post chain.
const vec3 FILTER_LUMA = vec3( 0.213, 0.715, 0.072 );

void main() {
  // The lens magnifies the middle and leaves the corners in place; "corner" is 0 in the one and 1 in the others.
  vec2 offCentre = ( vUv - 0.5 ) * vec2( uAspect, 1.0 );
  float corner = dot( offCentre, offCentre ) / ( 0.25 * ( uAspect * uAspect + 1.0 ) );
  vec2 at = uFish > 0.0 ? ( vUv - 0.5 ) * mix( 1.0, corner, 0.6 * uFish ) + 0.5 : vUv;

  #ifndef NO_BLOOM
    glow = texture( tBloom, at ).rgb * uBloomK;
  #endif
  vec3 colour = shade( at );
  if ( uFish > 0.0 ) {
    vec2 fringe = ( at - 0.5 ) * 0.009 * uFish * corner;
    colour.r = shade( at + fringe ).r;
    colour.b = shade( at - fringe ).b;
    colour *= 1.0 - uFish * 0.5 * smoothstep( 0.35, 1.05, corner );
  }
  #ifdef MBLUR
    colour = motionBlurred( colour, at );
  #endif
  #ifdef GRADE
    colour = graded( colour );
  #endif
  #ifdef CINE
    colour = cinematic( colour );
  #endif
  if ( uSat != 1.0 ) colour = saturate( mix( vec3( dot( colour, FILTER_LUMA ) ), colour, uSat ) );
  if ( uCvdOn > 0.5 ) colour = saturate( uCvd * colour );
  outColour = vec4( colour, 1.0 );
}
`;
