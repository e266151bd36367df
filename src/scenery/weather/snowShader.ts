/**
 * The snow's shaders. They place every particle themselves, from its fixed random numbers, the time and the distance
 * driven, so nothing is moved on the processor.
 */

/** The box of the flakes, in metres. It wraps around the car, so that it never empties. */
export const SNOW_VOLUME = { width: 56, height: 16, length: 90, ahead: 82 } as const;

/**
 * GLSL ES does not turn a whole number into a float by itself, so 82 has to be written as 82.0.
 * Only one decimal survives, so finer sizes would be rounded.
 */
const float = (value: number): string => value.toFixed(1);

/**
 * `position` holds random numbers from 0 to 1, not a place. For flakes `mod` wraps the box: with
 * cell.z 0.5 and 100 m driven, 45 + 100 leaves 55 of 90, and z is 55 - 82 = -27. The distance
 * restarts at 9900 m, which is 110 box lengths, so flakes don't jump then; a new length should
 * divide it too. `aKind` is 0, 1 or 2 but arrives as a float, hence the tests at halves. Particles
 * too faint to see are put outside the clip volume, which saves their pixels.
 */
export const SNOW_VERTEX = /* glsl */ `
#include <common>
uniform float uT, uDist, uK, uGust, uCarX, uLights, uPx;
attribute float aSeed, aKind;
varying float vAlpha, vHot;

const vec3 BOX = vec3( ${float(SNOW_VOLUME.width)}, ${float(SNOW_VOLUME.height)}, ${float(SNOW_VOLUME.length)} );
const float BOX_AHEAD = ${float(SNOW_VOLUME.ahead)};
// At its true size nearly every flake is less than a pixel, and a snowfall looks like a few stars.
const float ENLARGED = 2.6;

struct Particle { vec3 at; float size; float alpha; };

Particle flake( vec3 cell, float seed ) {
  float sway = 0.7 * sin( uT * ( 0.5 + seed ) + 40.0 * seed );
  vec3 moved = vec3( uT * ( 1.2 + 1.6 * seed ) + sway, - uT * ( 1.0 + 0.9 * seed ), uDist );
  vec3 at = mod( BOX * cell + moved, BOX ) + vec3( uCarX - 0.5 * BOX.x, - 0.5, - BOX_AHEAD );
  return Particle( at, 0.055 + 0.05 * seed, 0.55 * smoothstep( - 0.5, 0.6, at.y ) );
}

// Powder that a gust blows low across the road.
Particle drift( vec3 cell, float seed ) {
  float aside = mod( 40.0 * cell.x + uT * ( 6.0 + 5.0 * seed ), 40.0 ) - 20.0;
  vec3 at = vec3( aside + uCarX, 0.04 + 0.55 * cell.y * cell.y, mod( 46.0 * cell.z + uDist, 46.0 ) - 40.0 );
  return Particle( at, 0.04 + 0.035 * seed, 0.4 * uGust * ( 1.0 - smoothstep( 14.0, 20.0, abs( aside ) ) ) );
}

// Ice that lies on the verges and twinkles.
Particle crystal( vec3 cell, float seed ) {
  float aside = ( cell.x < 0.5 ? - 1.0 : 1.0 ) * ( 4.6 + 9.0 * fract( 2.0 * cell.x ) );
  vec3 at = vec3( 0.3 * uCarX + aside, 0.03, mod( 44.0 * cell.z + uDist, 44.0 ) - 42.0 );
  float twinkle = 0.5 + 0.5 * sin( 1.6 * uT + 60.0 * seed );
  return Particle( at, 0.035, 0.9 * ( 0.35 + 0.65 * twinkle * twinkle * twinkle ) );
}

float beamWeight( vec3 at ) {
  // Behind the car the cone's two edges would change places.
  float ahead = max( - at.z, 0.0 );
  float inCone = 1.0 - smoothstep( 1.4 + 0.3 * ahead, 2.6 + 0.45 * ahead, abs( at.x - uCarX ) );
  float inReach = smoothstep( 0.5, 3.0, ahead ) * ( 1.0 - smoothstep( 22.0, 46.0, ahead ) );
  return uLights * inCone * inReach * ( 1.0 - smoothstep( 1.5, 4.5, at.y - 0.05 * ahead ) );
}

void main() {
  Particle p;
  if ( aKind < 0.5 ) p = flake( position, aSeed );
  else if ( aKind < 1.5 ) p = drift( position, aSeed );
  else p = crystal( position, aSeed );

  vHot = beamWeight( p.at );
  p.alpha *= mix( 0.75, 2.4, vHot ) * ( aKind < 1.5 ? 1.0 : vHot );
  p.alpha *= 1.0 - smoothstep( 46.0, 78.0, - p.at.z );
  #ifdef WORLD_BEND
    p.at = applyBend( p.at );
  #endif
  vec4 seen = viewMatrix * vec4( p.at, 1.0 );
  vAlpha = uK * p.alpha * smoothstep( 0.6, 2.2, - seen.z );

  gl_PointSize = clamp( ENLARGED * p.size * uPx / max( 0.5, - seen.z ), 1.0, 9.0 );
  gl_Position = vAlpha < 0.004 ? vec4( 2.0, 2.0, 2.0, 1.0 ) : projectionMatrix * seen;
}`;

/**
 * `gl_PointCoord` runs from 0 to 1 across the square point, so the distance from its middle
 * reaches 0.5 at the sides. Cover has faded to nothing there, which makes the point a soft disc.
 * Opacity is multiplied into the colour and alpha stays 1: with additive blending, black adds
 * nothing.
 */
export const SNOW_FRAGMENT = /* glsl */ `
varying float vAlpha, vHot;

const vec3 MOONLIT = vec3( 0.72, 0.8, 0.95 );
const vec3 IN_THE_BEAM = vec3( 1.0, 0.98, 0.92 );

void main() {
  float cover = 1.0 - smoothstep( 0.12, 0.5, length( gl_PointCoord - 0.5 ) );
  gl_FragColor = vec4( mix( MOONLIT, IN_THE_BEAM, vHot ) * cover * vAlpha, 1.0 );
}`;
