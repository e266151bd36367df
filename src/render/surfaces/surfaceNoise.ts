/** Value noise for surfaces that have no textures, as shader text. */

/** `surfaceFade` takes a noise to its mean as its grain nears the size of a pixel, which mipmaps would do for a texture. */
export const SURFACE_NOISE = /* glsl */ `
float surfaceHash( vec3 p ) {
  p = 17.0 * fract( p * 0.3183099 + vec3( 0.71, 0.113, 0.419 ) );
  return fract( p.x * p.y * p.z * ( p.x + p.y + p.z ) );
}

float surfaceNoise( vec3 x ) {
  vec3 cell = floor( x );
  vec3 f = fract( x );
  f = f * f * ( 3.0 - 2.0 * f );
  vec2 o = vec2( 0.0, 1.0 );
  return mix(
    mix( mix( surfaceHash( cell + o.xxx ), surfaceHash( cell + o.yxx ), f.x ),
         mix( surfaceHash( cell + o.xyx ), surfaceHash( cell + o.yyx ), f.x ), f.y ),
    mix( mix( surfaceHash( cell + o.xxy ), surfaceHash( cell + o.yxy ), f.x ),
         mix( surfaceHash( cell + o.xyy ), surfaceHash( cell + o.yyy ), f.x ), f.y ), f.z );
}

float surfaceOctaves( vec3 p ) {
  return 0.55 * surfaceNoise( p ) + 0.3 * surfaceNoise( 2.07 * p + 3.1 ) + 0.15 * surfaceNoise( 4.3 * p + 7.7 );
}

float surfaceFade( float value, float cellsPerPixel ) {
  return mix( value, 0.5, smoothstep( 0.18, 0.5, cellsPerPixel ) );
}
`;
