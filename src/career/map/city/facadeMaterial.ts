/**
 * Draws the windows of the map's houses. A wall is two triangles; which of its windows are lit, in what colour and behind
 * which curtains is worked out for each pixel from the grid that `FacadeBuilder` leaves in the vertices.
 */
import { Material, MeshLambertMaterial } from 'three';
import { afterChunk } from '@/scenery/materials/shaderEdits';

/**
 * `aM` is the place on the wall, counted in window cells. `aFac` holds the style, the seed, the
 * share of lit windows and the grid's width in cells; `aTop` is its height. A pixel outside that
 * width and height gets no window.
 */
const VERTEX_DATA = /* glsl */ `
attribute vec2 aM;
attribute vec4 aFac;
attribute float aTop;
varying vec2 vGrid;
varying vec4 vWall;
varying float vTop;
`;

const PASS_DATA = /* glsl */ `
vGrid = aM;
vWall = aFac;
vTop = aTop;
`;

/**
 * Nothing here keeps state: the hash of a cell and the wall's seed decides about a window, so it
 * looks the same in each frame. A room is lit when its hash reaches 1 minus the share: with a
 * share of 0.45, a hash of 0.6 is lit and 0.5 is dark. On about one floor in eight a hash of 0.2
 * is enough, which lights most of the row. A curtain dims only the part below the middle of the
 * glass.
 */
const LIBRARY = /* glsl */ `
varying vec2 vGrid;
varying vec4 vWall;
varying float vTop;

float windowHash( vec2 p ) {
  p = fract( p * vec2( 123.34, 456.21 ) );
  p += dot( p, p + 45.32 );
  return fract( p.x * p.y );
}

// Left, bottom, right and top of the glass within its cell.
vec4 glassOf( int style, bool shop ) {
  if ( shop ) return vec4( 0.05, 0.08, 0.95, 0.66 );
  if ( style == 1 ) return vec4( 0.07, 0.12, 0.93, 0.88 );
  if ( style == 2 ) return vec4( 0.3, 0.3, 0.7, 0.76 );
  if ( style == 3 ) return vec4( 0.16, 0.2, 0.84, 0.8 );
  if ( style == 5 ) return vec4( 0.03, 0.3, 0.97, 0.74 );
  return vec4( 0.36, 0.08, 0.64, 0.92 );
}

float between( float low, float high, float soft, float x ) {
  return smoothstep( low - soft, low + soft, x ) * ( 1.0 - smoothstep( high - soft, high + soft, x ) );
}

vec3 roomLight( vec2 cell, float seed, float share, float height, float middle ) {
  float own = windowHash( cell + seed );
  bool wholeFloor = windowHash( vec2( cell.y, seed + 7.0 ) ) >= 0.88 && own >= 0.2;
  if ( own < 1.0 - share && ! wholeFloor ) return vec3( 0.0 );
  float tone = windowHash( cell + seed + 3.7 );
  vec3 light = tone < 0.55 ? vec3( 1.0, 0.72, 0.4 ) : tone < 0.85 ? vec3( 0.7, 0.82, 1.0 ) : vec3( 1.0, 0.9, 0.72 );
  light *= 0.42 + 0.5 * windowHash( cell + seed + 9.1 );
  bool curtain = windowHash( cell + seed + 1.3 ) >= 0.62;
  return curtain && height < middle ? light * 0.45 : light;
}

vec3 shopLight( vec2 cell, float seed ) {
  if ( windowHash( cell + seed ) < 0.18 ) return vec3( 0.0 );
  return 1.15 * ( windowHash( cell + seed + 3.7 ) >= 0.6 ? vec3( 0.85, 0.95, 1.0 ) : vec3( 1.0, 0.88, 0.66 ) );
}

// One sign over every three bays.
vec3 shopSign( float across, float seed ) {
  float kind = windowHash( vec2( floor( across / 3.0 ), seed + 5.0 ) );
  if ( kind < 0.35 ) return vec3( 0.0 );
  return 0.9 * ( kind < 0.55 ? vec3( 0.3, 0.9, 1.0 ) : kind < 0.8 ? vec3( 1.0, 0.75, 0.25 ) : vec3( 0.75, 0.45, 1.0 ) );
}
`;

// Seed and share are rounded, because what little interpolation changes in them would make the windows flicker.
const WINDOWS = /* glsl */ `
int style = int( vWall.x + 0.5 );
if ( style == 4 ) {
  float kind = floor( vWall.y * 997.0 + 0.5 ) / 997.0;
  vec3 crown = kind < 0.33 ? vec3( 0.75, 0.55, 1.0 ) : kind < 0.66 ? vec3( 1.0, 0.82, 0.55 ) : vec3( 0.55, 0.85, 1.0 );
  totalEmissiveRadiance += crown * ( 0.65 + 0.35 * smoothstep( 0.0, 1.0, fract( vGrid.y ) ) );
  diffuseColor.rgb *= 0.3;
} else if ( style > 0 ) {
  vec2 cell = floor( vGrid );
  vec2 at = fract( vGrid );
  vec2 soft = max( fwidth( vGrid ), vec2( 0.0001 ) );
  float seed = floor( vWall.y * 997.0 + 0.5 ) * 0.113;
  float share = floor( vWall.z * 100.0 + 0.5 ) * 0.01;
  bool shop = ( style == 3 || style > 4 ) && cell.y == 0.0;
  vec4 glass = glassOf( style, shop );

  float inside = step( 0.0, vGrid.x ) * step( vGrid.x, vWall.w ) * step( 0.0, vGrid.y ) * step( vGrid.y, vTop );
  float mask = inside * between( glass.x, glass.z, soft.x, at.x ) * between( glass.y, glass.w, soft.y, at.y );
  float coverage = inside * ( glass.z - glass.x ) * ( glass.w - glass.y );
  // Windows that are smaller than a few pixels would shimmer: from afar a wall shows their average.
  float afar = clamp( 2.4 * max( soft.x, soft.y ) - 0.7, 0.0, 1.0 );

  vec3 light = shop ? shopLight( cell, seed ) : roomLight( cell, seed, share, at.y, 0.5 * ( glass.y + glass.w ) );
  vec3 average = vec3( 0.95, 0.78, 0.55 ) * ( 0.85 * share + 0.06 );
  vec3 pane = style == 1 || style == 5 ? vec3( 0.07, 0.1, 0.15 ) : vec3( 0.035, 0.04, 0.05 );
  diffuseColor.rgb = mix( diffuseColor.rgb, pane, mix( mask, coverage, afar ) );
  totalEmissiveRadiance += mix( light * mask, average * coverage, afar );
  if ( shop ) totalEmissiveRadiance += shopSign( vGrid.x, seed ) * inside * between( 0.72, 0.92, soft.y, at.y );
  totalEmissiveRadiance += vec3( 1.0, 0.72, 0.45 ) * 0.07 * exp( -1.4 * vGrid.y ) * ( 1.0 - mask );
}
`;

/**
 * Makes a Lambert material whose shader paints the windows. Style 0 stays a plain wall, style 4 is
 * a glowing crown, and the others get glass. The change to the average starts when a cell is about
 * 3.4 pixels wide or high and is complete at about 1.4.
 */
export function facadeMaterial(): MeshLambertMaterial {
  // The builder's vertex colours are the wall's own colour, which the shader then mixes with the
  // panes.
  const material = new MeshLambertMaterial({ vertexColors: true });
  material.onBeforeCompile = (shader, renderer) => {
    // The hook set here hides the one on the prototype, so that one is called first and an edit
    // installed there still applies.
    Material.prototype.onBeforeCompile.call(material, shader, renderer);
    // `common` stands outside `main`, where attributes, varyings and functions must be declared;
    // `begin_vertex` is inside it, where the values can be passed on.
    shader.vertexShader = afterChunk(afterChunk(shader.vertexShader, 'common', VERTEX_DATA), 'begin_vertex', PASS_DATA);
    // After `emissivemap_fragment` both the diffuse colour and the emission exist, and the lights
    // have not been worked out yet. So dark panes also reflect less light, and lit windows shine
    // without any.
    shader.fragmentShader = afterChunk(
      afterChunk(shader.fragmentShader, 'common', LIBRARY),
      'emissivemap_fragment',
      WINDOWS,
    );
  };
  // Lets all materials made here share one program. Another Lambert material with edits of its own
  // needs a different key, or three.js could hand it this program.
  material.customProgramCacheKey = () => 'cr-fachada-1';
  return material;
}
