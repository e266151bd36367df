/**
 * Draws all fourteen kinds of cabin surface in one program. The kind is a uniform; the pattern is drawn in metres on
 * the mesh's texture coordinates, and fades before it would shimmer. The cabin's own light comes on top of the scene's.
 */
import { Material, type MeshStandardMaterial } from 'three';
import type { ShaderSource } from '@/render/marks';
import { cabinLight, GLOW_SLOTS } from './cabinLight';

/** What one material brings to the shared program. With the define CK_JOINED the vertices bring it. */
export interface SurfaceUniforms {
  /**
   * A preset's `code`, 1 to 14, on which ckPattern branches. Kinds 7 and 13 have no branch there
   * and skip the bump too, so a preset can't be renumbered without changing the shader's
   * comparisons as well.
   */
  uCkKind: { value: number };
  /**
   * Read by ckGrain alone, as the colour between the veins. The other patterns start from the
   * engine's diffuse colour.
   */
  uCkA: { value: object };
  /**
   * The vein colour in ckGrain and the stitching colour in ckQuilting; no other pattern reads it.
   */
  uCkB: { value: object };
  /**
   * Takes the place of the cabin's shared uniform of the same name, so its value must already
   * contain the shared one: a shared fill of 0.5 and a surface's 0.6 give 0.3. A joined material
   * leaves it out, keeps the shared uniform, and multiplies by the vertex's fill in the shader.
   */
  uCkFill: { readonly value: number };
}

/**
 * Declared once for both stages, which must agree on them. The position and the normal are in the
 * car's frame. The joined values are flat because a piece has the same ones at all its vertices,
 * and a blended kind number would mean nothing.
 */
const VARYINGS = /* glsl */ `
varying vec2 vCkUv;
varying vec3 vCkAt;
varying vec3 vCkNormal;
#ifdef CK_JOINED
flat varying vec3 vCkColor;
/** Roughness, metalness, kind and fill. */
flat varying vec4 vCkLook;
#endif
`;

/**
 * Goes in at global scope, after the engine's `common` chunk. Geometry drawn with CK_JOINED must
 * carry ckColor and ckLook under these very names, as joinedSurface hands them out.
 */
const VERTEX_PARS = /* glsl */ `
uniform mat4 uCkInv;
#ifdef CK_JOINED
attribute vec3 ckColor;
attribute vec4 ckLook;
#endif
${VARYINGS}`;

/**
 * Needs `transformed`, which begin_vertex declares, and `objectNormal` from a chunk before it, so
 * it can't go in any earlier. Going through the world and back by uCkInv puts each mesh of the
 * cabin into the car's frame, where glows and the passing band keep their places while the car
 * drives. An instance's own matrix applies first, hence it stands rightmost.
 */
const VERTEX = /* glsl */ `
mat4 ckToCar = uCkInv * modelMatrix;
#ifdef USE_INSTANCING
  ckToCar = ckToCar * instanceMatrix;
#endif
vCkUv = uv;
vCkAt = ( ckToCar * vec4( transformed, 1.0 ) ).xyz;
vCkNormal = normalize( mat3( ckToCar ) * objectNormal );
#ifdef CK_JOINED
vCkColor = ckColor;
vCkLook = ckLook;
#endif
`;

/**
 * Must precede the patterns, as GLSL wants functions declared before use. ckNoise stays within 0
 * to 1, which is why patterns subtract 0.5 to vary both ways. ckCells returns the nearest distance
 * in x and the second in y; they are equal on the border between two cells, so ckLeather finds its
 * creases where y - x is near 0. ckHex has neighbouring centres 1 apart, so dividing by 0.0044 and
 * multiplying back spaces the perforations 4.4 mm.
 */
const NOISE = /* glsl */ `
float ckHash( vec2 p ) {
  vec2 q = fract( p * vec2( 123.34, 456.21 ) );
  q += dot( q, q + 45.32 );
  return fract( q.x * q.y );
}

vec2 ckHash2( vec2 p ) {
  float h = ckHash( p );
  return vec2( h, ckHash( p + 17.17 * h + 3.1 ) );
}

float ckNoise( vec2 p ) {
  vec2 cell = floor( p );
  vec2 f = fract( p );
  f = f * f * ( 3.0 - 2.0 * f );
  vec2 o = vec2( 0.0, 1.0 );
  return mix(
    mix( ckHash( cell ), ckHash( cell + o.yx ), f.x ),
    mix( ckHash( cell + o.xy ), ckHash( cell + o.yy ), f.x ), f.y );
}

/** Distances to the nearest two of the points that are scattered one to a cell. */
vec2 ckCells( vec2 p ) {
  vec2 cell = floor( p );
  vec2 f = fract( p );
  vec2 nearest = vec2( 8.0 );
  for ( int y = -1; y <= 1; y++ ) {
    for ( int x = -1; x <= 1; x++ ) {
      vec2 o = vec2( float( x ), float( y ) );
      float d = length( o + 0.1 + 0.8 * ckHash2( cell + o ) - f );
      nearest = d < nearest.x ? vec2( d, nearest.x ) : vec2( nearest.x, min( d, nearest.y ) );
    }
  }
  return nearest;
}

/** From the nearest centre of a honeycomb. */
vec2 ckHex( vec2 p ) {
  vec2 cell = vec2( 1.0, 1.7320508 );
  vec2 a = mod( p, cell ) - 0.5 * cell;
  vec2 b = mod( p - 0.5 * cell, cell ) - 0.5 * cell;
  return dot( a, a ) < dot( b, b ) ? a : b;
}
`;

/**
 * Patterns get px, the metres that one pixel covers, and ckFade makes a weight of it: for
 * perforations 4.4 mm apart it is 1 up to 0.44 mm a pixel and 0 from 1.408 mm. In ckLight the key
 * and fill directions go with the view-space normal n, while glows and the band go with vCkAt and
 * vCkNormal in the car's frame; the two frames must not be mixed. In ckGlow the floor of 0.000001
 * keeps a glow with equal ends from dividing by zero. One radius away, about 37 percent of a glow
 * is left.
 */
const FRAGMENT_PARS = /* glsl */ `
uniform vec3 uCkA;
uniform vec3 uCkB;
uniform float uCkFill;
uniform vec4 uCkGlowA[ ${GLOW_SLOTS} ];
uniform vec4 uCkGlowB[ ${GLOW_SLOTS} ];
uniform vec3 uCkGlowC[ ${GLOW_SLOTS} ];
uniform float uCkPass;
uniform vec3 uCkPassC;
uniform float uCkPassZ;
uniform vec3 uCkKeyDir;
uniform vec3 uCkKeyCol;
uniform vec3 uCkFillDir;
uniform vec3 uCkFillCol;
uniform vec3 uCkAmb;
${VARYINGS}
#ifdef CK_JOINED
#define ckKind int( vCkLook.z + 0.5 )
#define ckFill ( uCkFill * vCkLook.w )
#else
uniform int uCkKind;
#define ckKind uCkKind
#define ckFill uCkFill
#endif
${NOISE}

/** A surface while its pattern is laid on it; the height is in metres. */
struct CkSurface { vec3 color; float rough; float metal; float height; };

/** Full from ten pixels a period, gone below three. */
float ckFade( float pixelM, float periodM ) {
  return 1.0 - smoothstep( 0.1, 0.32, pixelM / periodM );
}

void ckLeather( inout CkSurface s, vec2 at, float px ) {
  float soft = 0.6 * ckNoise( 22.0 * at ) + 0.4 * ckNoise( 61.0 * at );
  s.color *= 0.97 + 0.06 * soft;
  s.height += 0.0006 * ( soft - 0.5 );
  float grain = ckFade( px, 0.0019 );
  if ( grain > 0.002 ) {
    vec2 d = ckCells( 540.0 * at );
    float crease = ( 1.0 - smoothstep( 0.0, 0.16, d.y - d.x ) ) * grain;
    float pebble = smoothstep( 0.0, 0.55, d.x ) * grain;
    s.color *= 1.0 - 0.16 * crease;
    s.rough += 0.12 * crease - 0.05 * pebble;
    s.height -= 0.00018 * crease + 0.00006 * pebble;
  }
}

void ckPerforation( inout CkSurface s, vec2 at, float px ) {
  float a = ckFade( px, 0.0044 );
  if ( a > 0.002 ) {
    float d = 0.0044 * length( ckHex( at / 0.0044 ) );
    float w = max( px, 0.00001 );
    float hole = ( 1.0 - smoothstep( 0.00055 - w, 0.00055 + w, d ) ) * a;
    s.color *= 1.0 - 0.78 * hole;
    s.rough += 0.35 * hole;
    s.height -= 0.0005 * hole;
  }
  s.color *= 1.0 - 0.09 * ( 1.0 - a );
}

void ckQuilting( inout CkSurface s, vec2 at, float px ) {
  vec2 q = 22.0 * 0.70710678 * vec2( at.x - at.y, at.x + at.y );
  vec2 f = fract( q ) - 0.5;
  float e = 0.5 - max( abs( f.x ), abs( f.y ) );
  float a = ckFade( px, 0.045 );
  float puff = sqrt( clamp( 3.2 * e, 0.0, 1.0 ) );
  s.height += 0.0035 * puff * a;
  s.color *= mix( 1.0, 0.72 + 0.28 * puff, a );
  float along = abs( f.x ) > abs( f.y ) ? q.y : q.x;
  float dash = smoothstep( 0.2, 0.35, abs( fract( 9.0 * along ) - 0.5 ) );
  float line = ( 1.0 - smoothstep( 0.012, 0.03, e ) ) * dash * ckFade( px, 0.006 );
  s.color = mix( s.color, uCkB, 0.85 * line );
  s.rough = mix( s.rough, 0.75, line );
}

void ckFuzz( inout CkSurface s, vec2 at, float px ) {
  float a = ckFade( px, 0.0012 );
  float fine = ckNoise( 900.0 * at ) - 0.5;
  s.color *= 0.9 + 0.16 * fine * a + 0.12 * ckNoise( at * vec2( 70.0, 55.0 ) );
  s.height += 0.00012 * fine * a;
}

void ckTwill( inout CkSurface s, vec2 at, float px ) {
  vec2 p = at / 0.0026;
  vec2 cell = floor( p );
  vec2 f = fract( p );
  bool level = mod( cell.x + cell.y, 4.0 ) < 2.0;
  float across = level ? f.y : f.x;
  float along = level ? p.x : p.y;
  float a = ckFade( px, 0.0052 );
  float tow = smoothstep( 0.0, 0.22, across ) * smoothstep( 0.0, 0.22, 1.0 - across );
  float fibre = ckNoise( vec2( 0.6 * along, 40.0 * across + 3.1 * cell.x + 1.7 * cell.y ) );
  float lit = level ? 1.0 : 0.55;
  s.color *= mix( 0.8, ( 0.45 + 0.55 * tow ) * ( 0.75 + 0.5 * lit ) * ( 0.9 + 0.2 * fibre ), a );
  s.rough += 0.25 * ( 1.0 - tow ) * a;
  s.height += 0.00012 * tow * a;
  s.metal = 0.25;
}

void ckBrushing( inout CkSurface s, vec2 at, float px ) {
  float a = ckFade( px, 0.0004 );
  float scratch = 0.65 * ckNoise( at * vec2( 9.0, 2600.0 ) ) + 0.35 * ckNoise( at * vec2( 31.0, 7300.0 ) );
  s.rough += 0.22 * ( scratch - 0.5 ) * a;
  s.color *= 0.93 + 0.12 * scratch * a;
  s.height += 0.00003 * ( scratch - 0.5 ) * a;
  s.metal = 1.0;
}

void ckGrain( inout CkSurface s, vec2 at, float px ) {
  float warp = 2.4 * ckNoise( at * vec2( 9.0, 2.5 ) ) + 0.6 * ckNoise( at * vec2( 31.0, 7.0 ) );
  float ring = fract( 34.0 * at.x + warp );
  float vein = smoothstep( 0.0, 0.6, ring ) * ( 1.0 - smoothstep( 0.75, 1.0, ring ) );
  float pore = ckNoise( at * vec2( 1400.0, 60.0 ) ) * ckFade( px, 0.0008 );
  s.color = mix( uCkA, uCkB, 0.8 * vein ) * ( 0.88 + 0.24 * pore );
  s.rough += 0.1 * pore;
  s.height -= 0.00004 * pore;
}

void ckStipple( inout CkSurface s, vec2 at, float px ) {
  float a = ckFade( px, 0.0009 );
  float dots = ckNoise( 1500.0 * at );
  s.color *= 0.95 + 0.1 * dots * a;
  s.rough += 0.1 * ( dots - 0.5 ) * a;
  s.height += 0.00006 * ( dots - 0.5 ) * a;
}

void ckGrooves( inout CkSurface s, vec2 at, float px ) {
  float groove = ( 1.0 - smoothstep( 0.18, 0.3, abs( fract( 160.0 * at.y ) - 0.5 ) ) ) * ckFade( px, 0.006 );
  s.color *= 1.0 - 0.5 * groove;
  s.height -= 0.0006 * groove;
}

void ckFibres( inout CkSurface s, vec2 at, float px ) {
  float a = ckFade( px, 0.001 );
  float fine = ckNoise( 1300.0 * at );
  s.color *= 0.8 + 0.25 * fine * a + 0.15 * ckNoise( 140.0 * at );
  s.height += 0.0003 * ( fine - 0.5 ) * a;
}

void ckSpeaker( inout CkSurface s, vec2 at, float px ) {
  float a = ckFade( px, 0.0028 );
  float w = max( px, 0.00001 );
  float d = 0.0028 * length( ckHex( at / 0.0028 ) );
  float hole = ( 1.0 - smoothstep( 0.0008 - w, 0.0008 + w, d ) ) * a;
  s.color *= mix( 0.55, 1.0 - 0.92 * hole, a );
  s.rough += 0.4 * hole;
  s.height -= 0.0004 * hole;
}

void ckPattern( inout CkSurface s, vec2 at, float px ) {
  if ( ckKind <= 3 ) {
    ckLeather( s, at, px );
    if ( ckKind == 2 ) ckPerforation( s, at, px );
    if ( ckKind == 3 ) ckQuilting( s, at, px );
  } else if ( ckKind == 4 || ckKind == 14 ) ckFuzz( s, at, px );
  else if ( ckKind == 5 ) ckTwill( s, at, px );
  else if ( ckKind == 6 ) ckBrushing( s, at, px );
  else if ( ckKind == 8 ) ckGrain( s, at, px );
  else if ( ckKind == 9 ) ckStipple( s, at, px );
  else if ( ckKind == 10 ) ckGrooves( s, at, px );
  else if ( ckKind == 11 ) ckFibres( s, at, px );
  else if ( ckKind == 12 ) ckSpeaker( s, at, px );
}

vec3 ckBump( vec3 n, vec3 viewAt, float height ) {
  vec3 dx = dFdx( viewAt );
  vec3 dy = dFdy( viewAt );
  vec3 r1 = cross( dy, n );
  vec3 r2 = cross( n, dx );
  float det = dot( dx, r1 );
  vec3 slope = sign( det ) * ( dFdx( height ) * r1 + dFdy( height ) * r2 );
  return normalize( abs( det ) * n - slope );
}

/** What the strips and screens of the cabin throw on a point. */
vec3 ckGlow( vec3 at, vec3 facing ) {
  vec3 sum = vec3( 0.0 );
  for ( int i = 0; i < ${GLOW_SLOTS}; i++ ) {
    float k = uCkGlowB[ i ].w;
    if ( k <= 0.0 ) continue;
    vec3 a = uCkGlowA[ i ].xyz;
    vec3 along = uCkGlowB[ i ].xyz - a;
    float t = clamp( dot( at - a, along ) / max( dot( along, along ), 0.000001 ), 0.0, 1.0 );
    vec3 d = a + t * along - at;
    float reach = dot( d, d );
    float face = 0.3 + 0.7 * max( 0.0, dot( facing, d ) * inversesqrt( max( reach, 0.00000001 ) ) );
    float radius = uCkGlowA[ i ].w;
    sum += uCkGlowC[ i ] * k * face * exp( - reach / ( radius * radius ) );
  }
  return sum;
}

vec3 ckLight( CkSurface s, vec3 n, vec3 toEye ) {
  vec3 carNormal = normalize( vCkNormal );
  vec3 base = mix( s.color, vec3( 0.04 ), s.metal );
  vec3 glow = ckGlow( vCkAt, carNormal );

  float key = max( 0.0, dot( n, uCkKeyDir ) );
  float fill = max( 0.0, dot( n, uCkFillDir ) );
  // The last term comes up from the dashboard, the seats and the floor, or the headliner would be black.
  vec3 light = uCkAmb + uCkKeyCol * key + uCkFillCol * ( fill + 0.55 * max( 0.0, - carNormal.y ) );

  float gloss = 1.0 - s.rough;
  float shine = mix( 6.0, 160.0, gloss * gloss );
  float keySpot = pow( max( 0.0, dot( n, normalize( uCkKeyDir + toEye ) ) ), shine );
  float fillSpot = pow( max( 0.0, dot( n, normalize( uCkFillDir + toEye ) ) ), shine );
  // Capped, so that small smooth pieces don't flare.
  float spec = ( keySpot * key + 0.5 * fillSpot * fill ) * min( 1.6, ( shine + 8.0 ) / 25.0 ) * ( 1.0 - 0.45 * s.metal );
  vec3 f0 = mix( vec3( 0.045 ), s.color, s.metal );
  float rim = 1.0 - max( 0.0, dot( n, toEye ) );
  float fresnel = rim * rim * rim * rim * rim;
  vec3 shineColor = ( f0 + ( 1.0 - f0 ) * 0.4 * fresnel ) * spec * ( 0.25 + 0.75 * gloss );

  float from = ( vCkAt.z - uCkPassZ ) / 0.42;
  float band = exp( - from * from ) * uCkPass * ( 0.15 + 0.85 * max( 0.0, carNormal.y ) );
  return ( base * ( light + glow ) + shineColor * ( uCkKeyCol + uCkFillCol ) ) * ckFill + 0.012 * glow
    + ( 0.55 * base + 1.6 * shineColor ) * uCkPassC * band;
}
`;

/**
 * Runs after the engine has its colour, roughness, metalness and normal, but before it computes
 * the scene's lights, so these fall on the patterned surface too. The clear coat's normal was
 * taken earlier, so a lacquer stays smooth over the bumps. The larger of the two pixel sizes
 * counts, or a surface seen at a slant would shimmer along its squeezed direction. Roughness is
 * clamped because patterns add to it and subtract from it freely. vViewPosition points from the
 * surface to the eye, hence the minus where ckBump wants a position.
 */
const FRAGMENT = /* glsl */ `
#ifdef CK_JOINED
CkSurface ckSurface = CkSurface( vCkColor, vCkLook.x, vCkLook.y, 0.0 );
#else
CkSurface ckSurface = CkSurface( diffuseColor.rgb, roughnessFactor, metalnessFactor, 0.0 );
#endif
vec2 ckPixel = fwidth( vCkUv );
ckPattern( ckSurface, vCkUv, max( ckPixel.x, ckPixel.y ) );
ckSurface.rough = clamp( ckSurface.rough, 0.03, 1.0 );
diffuseColor.rgb = ckSurface.color;
roughnessFactor = ckSurface.rough;
metalnessFactor = ckSurface.metal;
if ( ckKind != 7 && ckKind != 13 ) normal = ckBump( normal, - vViewPosition, ckSurface.height );
totalEmissiveRadiance += ckLight( ckSurface, normal, normalize( vViewPosition ) );
`;

/**
 * Keeps the include line and adds the text behind it. The replacement is a function so that a `$`
 * in the text would have no special meaning. If the chunk isn't found, the source comes back
 * unchanged.
 */
const after = (source: string, chunk: string, text: string): string =>
  source.replace(`#include <${chunk}>`, (line) => `${line}\n${text}`);

/** Gives a physically based material the cabin's surface. Materials of one `program` differ in uniforms alone. */
export function patchInteriorShader(
  material: MeshStandardMaterial,
  own: Partial<SurfaceUniforms>,
  program: string,
): void {
  // The engine calls this for each material, even when the program already exists, which is how
  // every one gets its own uniforms.
  material.onBeforeCompile = (shader: ShaderSource, engine) => {
    // The hook set here hides the one on the prototype, so whatever that does for all materials
    // would be lost without this call.
    Material.prototype.onBeforeCompile.call(material, shader, engine);
    // `own` comes last so that its uCkFill wins over the shared one. The uniform objects
    // themselves are handed over, not copies of their values, so later writes to cabinLight reach
    // every material.
    Object.assign(shader.uniforms, cabinLight, own);
    shader.vertexShader = after(after(shader.vertexShader, 'common', VERTEX_PARS), 'begin_vertex', VERTEX);
    // `common` is at global scope and takes the declarations; the second chunk lies within main
    // and takes the statements.
    shader.fragmentShader = after(
      after(shader.fragmentShader, 'common', FRAGMENT_PARS),
      'emissivemap_fragment',
      FRAGMENT,
    );
  };
  // Materials with equal keys may share a compiled program, so one key must stand for one shader
  // text. Joined and lite surfaces can both use `ck-int-l` because the engine adds the defines to
  // the key itself.
  material.customProgramCacheKey = () => program;
}
