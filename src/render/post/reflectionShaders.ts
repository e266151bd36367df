/**
 * The three shaders of the wet road: a ray marched through the depth buffer, and two blurs that turn its noisy hits
 * into streaks. The scene's alpha says which pixels are asphalt, and how rough (see reflectMask.ts).
 */

/** Writes the weighted reflection, and in alpha the roughness, or -1 for a pixel that is not road. */
export const RAY_SHADER = /* glsl */ `
uniform sampler2D tScene;
uniform sampler2D tDepth;
uniform mat4 uProj;
uniform mat4 uInvProj;
uniform vec3 uUp;
uniform vec2 uTexel;
uniform float uFog;
uniform float uNear;
uniform float uStrength;
uniform float uWet;

const float START_PX = 3.0;
const float BRIGHTEST_HIT = 12.0;

// View-space points divided by their clip w vary linearly across the screen.
struct Ray {
  vec3 origin;
  vec3 normal;
  vec2 screenStart;
  vec2 screenSpan;
  vec4 from;
  vec4 to;
};

float depthAt( vec2 at ) {
  return textureLod( tDepth, at, 0.0 ).r;
}

vec3 viewPositionAt( vec2 at ) {
  vec4 view = uInvProj * vec4( vec3( at, depthAt( at ) ) * 2.0 - 1.0, 1.0 );
  return view.xyz / view.w;
}

// Of the two neighbours, the one nearer in depth lies on the same surface.
vec3 tangentAt( vec2 at, vec3 here, vec2 texel ) {
  vec3 forward = viewPositionAt( at + texel ) - here;
  vec3 backward = here - viewPositionAt( at - texel );
  return abs( forward.z ) < abs( backward.z ) ? forward : backward;
}

vec3 normalAt( vec2 at, vec3 here ) {
  vec3 normal = normalize( cross( tangentAt( at, here, vec2( uTexel.x, 0.0 ) ), tangentAt( at, here, vec2( 0.0, uTexel.y ) ) ) );
  if ( dot( normal, here ) > 0.0 ) normal = - normal;
  // Written so that a normal that is not a number fails the test too.
  return dot( normal, uUp ) >= 0.9 ? normal : uUp;
}

// As the road dries, rough asphalt loses its reflection first and the puddles last.
float wetnessOf( float roughness ) {
  float gloss = 1.0 - roughness;
  float driedUpTo = ( 1.0 - uWet ) * 0.75;
  return gloss * smoothstep( driedUpTo, driedUpTo + 0.36, gloss ) * smoothstep( 0.0, 0.06, uWet );
}

Ray castRay( vec3 origin, vec3 normal, vec3 direction ) {
  float reach = MAX_DIST;
  if ( direction.z > 0.0 && origin.z + direction.z * reach > - uNear ) {
    reach = max( 0.1, ( - uNear - origin.z ) / direction.z * 0.98 );
  }
  vec3 end = origin + direction * reach;
  vec4 clipFrom = uProj * vec4( origin, 1.0 );
  vec4 clipTo = uProj * vec4( end, 1.0 );
  vec2 screenStart = clipFrom.xy / clipFrom.w * 0.5 + 0.5;
  vec2 screenEnd = clipTo.xy / clipTo.w * 0.5 + 0.5;
  return Ray( origin, normal, screenStart, screenEnd - screenStart, vec4( origin, 1.0 ) / clipFrom.w, vec4( end, 1.0 ) / clipTo.w );
}

float shareToBorder( float start, float span ) {
  if ( abs( span ) <= 1e-6 ) return 1.0;
  return clamp( ( step( 0.0, span ) - start ) / span, 0.0, 1.0 );
}

// Lines and studs lie just above the asphalt and must not stop a ray. "Close" tells a hit from passing behind something.
bool isBehind( Ray ray, float t, out bool close ) {
  vec4 projected = mix( ray.from, ray.to, t );
  vec3 point = projected.xyz / projected.w;
  float sceneZ = - uProj[ 3 ][ 2 ] / ( 2.0 * depthAt( ray.screenStart + ray.screenSpan * t ) - 1.0 + uProj[ 2 ][ 2 ] );
  float gap = sceneZ - point.z;
  close = gap < 0.5 - 0.08 * point.z;
  return gap > 0.0 && dot( point - ray.origin, ray.normal ) > H_MIN;
}

bool march( Ray ray, out vec2 hit ) {
  float last = min( shareToBorder( ray.screenStart.x, ray.screenSpan.x ), shareToBorder( ray.screenStart.y, ray.screenSpan.y ) );
  float pixels = length( ray.screenSpan / uTexel );
  float first = min( last, START_PX / max( pixels, 1.0 ) );
  float steps = clamp( ceil( pixels * ( last - first ) / STEP_PX ), 8.0, float( STEPS ) );
  float jitter = pixelNoise( gl_FragCoord.xy );

  float inFront = first;
  float found = -1.0;
  bool wasBehind = false;
  bool close;
  for ( float i = 0.0; i < steps; i ++ ) {
    float t = mix( first, last, ( i + jitter ) / steps );
    bool behind = isBehind( ray, t, close );
    if ( behind && close && ! wasBehind ) {
      found = t;
      break;
    }
    if ( ! behind ) inFront = t;
    wasBehind = behind;
  }
  hit = ray.screenStart;
  if ( found < 0.0 ) return false;

  for ( int i = 0; i < REFINE; i ++ ) {
    float middle = 0.5 * ( inFront + found );
    if ( isBehind( ray, middle, close ) ) found = middle;
    else inFront = middle;
  }
  hit += ray.screenSpan * found;
  return true;
}

vec3 safeColourAt( vec2 at ) {
  vec3 colour = textureLod( tScene, at, 0.0 ).rgb;
  float sum = colour.r + colour.g + colour.b;
  return sum > -1.0 && sum < 10000.0 ? clamp( colour, 0.0, BRIGHTEST_HIT ) : vec3( 0.0 );
}

void main() {
  // A half-size pixel's centre is the corner of four depth texels; the position must be that of the one which is read.
  vec2 at = ( floor( vUv / uTexel - 0.25 ) + 0.5 ) * uTexel;
  float mark = textureLod( tScene, vUv, 0.0 ).a;
  float road = 1.0 - smoothstep( 0.55, 0.75, mark );
  float roughness = clamp( 2.0 * mark, 0.0, 1.0 );
  float wet = wetnessOf( roughness );
  outColour = vec4( 0.0, 0.0, 0.0, road > 0.001 ? roughness : -1.0 );
  if ( road <= 0.001 || wet <= 0.02 || depthAt( at ) >= 1.0 ) return;

  vec3 here = viewPositionAt( at );
  vec3 normal = normalAt( at, here );
  vec3 view = normalize( here );
  vec3 mirrored = reflect( view, normal );
  vec2 hit;
  if ( ! march( castRay( here, normal, mirrored ), hit ) ) return;

  vec2 offCentre = abs( 2.0 * hit - 1.0 );
  float edge = 1.0 - smoothstep( 0.8, 1.0, max( offCentre.x, offCentre.y ) );
  float away = 1.0 - smoothstep( 0.0, 0.3, mirrored.z );
  float fog = exp( - uFog * uFog * here.z * here.z );
  float fresnel = 0.04 + 0.96 * pow( 1.0 - clamp( dot( - view, normal ), 0.0, 1.0 ), 5.0 );
  outColour.rgb = safeColourAt( hit ) * road * edge * away * fog * fresnel * pow( wet, 0.75 ) * uStrength;
}
`;

/** Writes alpha 1 on the road and 0 elsewhere, which the vertical blur takes as the weight. */
export const BLUR_ACROSS_SHADER = /* glsl */ `
uniform sampler2D tSrc;
uniform vec2 uTexel;

void main() {
  outColour = vec4( 0.0 );
  if ( textureLod( tSrc, vUv, 0.0 ).a < 0.0 ) return;
  for ( float tap = -2.0; tap <= 2.0; tap ++ ) {
    vec4 ray = textureLod( tSrc, vUv + vec2( tap * uTexel.x, 0.0 ), 0.0 );
    if ( ray.a >= 0.0 ) outColour += vec4( ray.rgb, 1.0 ) * ( 3.0 - abs( tap ) );
  }
  outColour /= outColour.a;
}
`;

/** The rougher the road, the longer the streak. Short ones would look like lamps that lie on the road, or a car's. */
export const BLUR_ALONG_SHADER = /* glsl */ `
uniform sampler2D tSrc;
uniform sampler2D tRay;
uniform vec2 uTexel;
uniform float uRadScale;

void main() {
  float roughness = textureLod( tRay, vUv, 0.0 ).a;
  float radius = mix( 24.0, 110.0, roughness < 0.0 ? 0.5 : roughness ) * uRadScale;
  float taps = clamp( ceil( radius / SPACING ), 2.0, 48.0 );
  vec4 sum = textureLod( tSrc, vUv, 0.0 );
  for ( float tap = 1.0; tap <= taps; tap ++ ) {
    float share = tap / taps;
    vec2 offset = vec2( 0.0, share * radius * uTexel.y );
    sum += ( textureLod( tSrc, vUv + offset, 0.0 ) + textureLod( tSrc, vUv - offset, 0.0 ) ) * exp( -4.0 * share * share );
  }
  outColour = vec4( sum.a > 1e-4 ? sum.rgb / sum.a : vec3( 0.0 ), 1.0 );
}
`;
