/**
 * A diagnostic for phones whose drivers sprinkle coloured pixels over shiny surfaces. With `?confete` in the address
 * every material switches off one suspect at a time, and a letter on the screen tells which.
 */
import type { ShaderSource } from '../marks';
import { CHUNK_END, type ChunkPatch, patchChunks } from './chunkPatch';

/**
 * A letter's place is its `uConfete` value, so A is 0, the usual shading, and G is 6, `greyMap`.
 * Order and length must keep step with `VARIANT`.
 */
const LETTERS = 'ABCDEFG';
const CYCLE_MS = 5000;

/** The values of `uConfete`; 0 shades as usual. */
const VARIANT = { noSpecular: 1, noNormalMap: 2, noRadiance: 3, finestMip: 4, noScattering: 5, greyMap: 6 } as const;

/**
 * `$1` holds the sampler with its coordinates and `$&` the whole fetch, so `texture2D( map, vMapUv
 * )` becomes `( uConfete == 4 ? textureLod( map, vMapUv, 0.0 ) : texture2D( map, vMapUv ) )`. The
 * `g` flag makes the replacement cover each such fetch in the chunk.
 */
const finestMipOf = (chunk: ChunkPatch['chunk'], sampler: string): ChunkPatch => ({
  chunk,
  anchor: new RegExp(`texture2D\\( (${sampler}, \\w+) \\)`, 'g'),
  text: `( uConfete == ${VARIANT.finestMip} ? textureLod( $1, 0.0 ) : $& )`,
});

/**
 * Applied as one set: a single missing anchor leaves all these chunks untouched and the probe off,
 * since the other edits would not compile without the declaration of `uConfete`.
 */
export const CONFETE_PROBE_PATCHES: readonly ChunkPatch[] = [
  { chunk: 'common', anchor: CHUNK_END, text: '\nuniform int uConfete;\n' },
  {
    chunk: 'lights_fragment_end',
    anchor: CHUNK_END,
    text: `\nif ( uConfete == ${VARIANT.noSpecular} ) reflectedLight.directSpecular = vec3( 0.0 );\n`,
  },
  {
    chunk: 'normal_fragment_maps',
    anchor: CHUNK_END,
    text: `\nif ( uConfete == ${VARIANT.noNormalMap} ) normal = nonPerturbedNormal;\n`,
  },
  {
    chunk: 'lights_fragment_maps',
    anchor: 'radiance += iblRadiance;',
    text: `if ( uConfete != ${VARIANT.noRadiance} ) $&`,
  },
  finestMipOf('map_fragment', 'map'),
  finestMipOf('normal_fragment_maps', 'normalMap'),
  finestMipOf('roughnessmap_fragment', 'roughnessMap'),
  {
    chunk: 'lights_fragment_begin',
    anchor: /material\.multiScatteringCompensation = [^;]*;/,
    text: `$&\nif ( uConfete == ${VARIANT.noScattering} ) material.multiScatteringCompensation = vec3( 1.0 );`,
  },
  {
    chunk: 'map_fragment',
    anchor: 'diffuseColor *= sampledDiffuseColor;',
    text: `if ( uConfete == ${VARIANT.greyMap} ) sampledDiffuseColor.rgb = vec3( average( sampledDiffuseColor.rgb ) );\n$&`,
  },
];

/**
 * Materials receive this very object, not a copy, so one write in `show` reaches them all without
 * a recompile.
 */
const uConfete = { value: 0 };
let active = false;

/**
 * Null means not asked, which is also the answer where there is no `location`, as in a test under
 * Node. The parameter without a value still counts as asked.
 */
function askedVariant(): string | null {
  return typeof location === 'undefined' ? null : new URLSearchParams(location.search).get('confete');
}

export function installConfeteProbe(): void {
  const asked = askedVariant();
  if (asked === null || !patchChunks(CONFETE_PROBE_PATCHES)) return;
  active = true;

  const label = document.createElement('div');
  label.className = 'shading-test-label';
  document.body.append(label);
  const show = (variant: number): void => {
    uConfete.value = variant;
    label.textContent = LETTERS[variant];
  };
  // `?confete=c` gives 2 and holds the variant without normal maps. A value that is not one of the
  // letters gives -1, which starts at A and cycles: after G, (6 + 1) % 7 leads back to A.
  const fixed = [...LETTERS].indexOf(asked.toUpperCase());
  show(Math.max(fixed, 0));
  if (fixed < 0) setInterval(() => show((uConfete.value + 1) % LETTERS.length), CYCLE_MS);
}

/**
 * Without the patches no shader declares `uConfete`, so nothing is bound until `active` is set.
 */
export function bindConfeteProbe(shader: ShaderSource): void {
  if (active) shader.uniforms.uConfete = uConfete;
}
