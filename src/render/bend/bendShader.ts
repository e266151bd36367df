/**
 * The GPU half of the world bend: the functions every vertex shader gains, and the two places that call them.
 * `bendOffset` in worldBend.ts is their twin; change both together.
 */
import { CHUNK_END, type ChunkPatch } from './chunkPatch';
import { BEND, WIDEN_MAX } from './worldBend';

/** An object whose origin stands in this box is the player's car, and takes the player's side of a fork. */
const PLAYER_BOX = { acrossM: 1.05, alongM: 2.6 } as const;

/** An origin at x = ±0.001 picks a side of the fork by its sign; one at 0 is split vertex by vertex. */
const FOLLOW_MARK = { x: 0.001, tolerance: 0.0001 } as const;

const float = (value: number): string => value.toFixed(4);

// Only the vertex prelude defines `attribute`, so fragment shaders are spared the text.
const BEND_FUNCTIONS = /* glsl */ `
#ifdef attribute
#define WORLD_BEND
uniform float uBendX[ ${BEND.samples} ];
uniform float uBendY[ ${BEND.samples} ];
uniform vec4 uFork;
uniform vec2 uForkRef;
uniform vec2 uForkCar;
uniform float uGrade;

float bendCR( float p0, float p1, float p2, float p3, float f ) {
  return p1 + 0.5 * f * ( p2 - p0 + f * ( 2.0 * p0 - 5.0 * p1 + 4.0 * p2 - p3 + f * ( 3.0 * ( p1 - p2 ) + p3 - p0 ) ) );
}

float forkSide( vec3 origin, float side ) {
  bool isPlayer = abs( origin.x - uForkCar.x ) < ${float(PLAYER_BOX.acrossM)} && abs( origin.z ) < ${float(PLAYER_BOX.alongM)};
  return uForkCar.y != 0.0 && isPlayer ? uForkCar.y : side;
}

vec3 applyBendSide( vec3 w, float side ) {
  float d = clamp( - w.z / ${float(BEND.spacingM)}, 0.0, ${float(BEND.lastCoordinate)} );
  int i = int( d );
  int i0 = max( i - 1, 0 );
  int i3 = min( i + 2, ${BEND.samples - 1} );
  float f = d - float( i );
  float reach = max( abs( w.x ) * ${float(BEND.fadeSideWeight)}, - w.z );
  float keep = 1.0 - smoothstep( ${float(BEND.fadeFromM)}, ${float(BEND.fadeToM)}, reach );

  float between = clamp( d - 0.5, 0.0, ${float(BEND.samples - 2)} );
  int j = min( int( between ), ${BEND.samples - 3} );
  float slope = mix( uBendX[ j + 1 ] - uBendX[ j ], uBendX[ j + 2 ] - uBendX[ j + 1 ], between - float( j ) ) / ${float(BEND.spacingM)};
  float wide = min( sqrt( 1.0 + slope * slope ), ${float(WIDEN_MAX)} ) - 1.0;

  vec2 offset = vec2(
    clamp( w.x, - ${float(BEND.widenReachM)}, ${float(BEND.widenReachM)} ) * wide + bendCR( uBendX[ i0 ], uBendX[ i ], uBendX[ i + 1 ], uBendX[ i3 ], f ),
    bendCR( uBendY[ i0 ], uBendY[ i ], uBendY[ i + 1 ], uBendY[ i3 ], f ) - uGrade * w.z
  );
  if ( uFork.w > 0.0 ) {
    float ahead = max( - w.z, 0.0 );
    float apart = uFork.w * smoothstep( uFork.x, uFork.x + uFork.z, ahead ) * ( 1.0 - smoothstep( uFork.y - uFork.z, uFork.y, ahead ) );
    offset.x += ( clamp( side * uForkRef.y, - 1.0, 1.0 ) - uForkRef.x ) * apart;
  }
  return vec3( w.xy + offset * keep, w.z );
}

vec3 applyBend( vec3 w ) {
  return applyBendSide( w, w.x );
}
#endif
`;

/** The one statement that bends, in meshes and in sprites: a material that must stay flat removes it. */
export const BEND_STATEMENT = 'bentPosition.xyz = applyBendSide( bentPosition.xyz, bendSide );';

// A few of the library's own helper shaders project without the common chunk; they stay flat.
const MESH_STAGE = /* glsl */ `
vec4 bentPosition = modelMatrix * mvPosition;
#ifdef WORLD_BEND
  float bendSide = bentPosition.x;
  if ( uFork.w > 0.0 ) {
    vec4 bendOrigin = vec4( 0.0, 0.0, 0.0, 1.0 );
    #ifdef USE_BATCHING
      bendOrigin = batchingMatrix * bendOrigin;
    #endif
    #ifdef USE_INSTANCING
      bendOrigin = instanceMatrix * bendOrigin;
    #endif
    bendOrigin = modelMatrix * bendOrigin;
    float offCentre = abs( bendOrigin.x );
    if ( offCentre > ${float(FOLLOW_MARK.tolerance)} ) bendSide = forkSide( bendOrigin.xyz, bendOrigin.x );
    if ( abs( offCentre - ${float(FOLLOW_MARK.x)} ) < ${float(FOLLOW_MARK.tolerance)} ) bendSide = sign( bendOrigin.x );
  }
  ${BEND_STATEMENT}
#endif
mvPosition = viewMatrix * bentPosition;
`;

// Only the centre moves, so a sprite never shears.
const SPRITE_STAGE = /* glsl */ `
vec4 bentPosition = modelMatrix[ 3 ];
float bendSide = uFork.w > 0.0 ? forkSide( bentPosition.xyz, bentPosition.x ) : bentPosition.x;
${BEND_STATEMENT}
vec4 mvPosition = viewMatrix * bentPosition;
`;

export const BEND_PATCHES = {
  functions: [{ chunk: 'common', anchor: CHUNK_END, text: BEND_FUNCTIONS }],
  meshes: [{ chunk: 'project_vertex', anchor: 'mvPosition = modelViewMatrix * mvPosition;', text: MESH_STAGE }],
  sprites: [{ chunk: 'sprite', anchor: 'vec4 mvPosition = modelViewMatrix[ 3 ];', text: SPRITE_STAGE }],
} as const satisfies Record<string, readonly ChunkPatch[]>;
