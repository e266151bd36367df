/**
 * Three point lights for the menu's showroom that live in uniforms instead of the renderer's light list, so that
 * switching them on or off never changes a program's light count and never compiles a shader.
 */
import { type Camera, Color, type Object3D, PointLight, Vector3 } from 'three';
import { readText, writeText } from '@/base/storage';
import { glRendererName } from '@/shell/gpuTier';
import { CHUNK_END, type ChunkPatch, DIRECT_LIGHT_CALL, patchChunks } from './chunkPatch';

const SLOTS = 3;
/** No camera looks at this layer, which keeps the lights out of the renderer's own list. */
const SHOWROOM_LAYER = 31;
const FAULT_KEY = 'corvena.semVitrineU';
/** The drivers of this GPU family lose the context over the patched shaders. */
const FRAGILE_GPU = /xclipse/i;

const uShowOn = { value: 0 };

/**
 * Flat, as the GPU takes it: the library would copy a list of vectors out anew for every lit material it draws. While
 * the lights are off no shader reads them, and the library is told that they need not be sent.
 */
const perSlot = (numbers: number) => ({
  value: new Float32Array(SLOTS * numbers),
  get needsUpdate() {
    return uShowOn.value > 0;
  },
});

export const SHOWROOM_UNIFORMS = {
  uShowOn,
  /** View space. */
  uShowPos: perSlot(3),
  /** Colour times intensity. */
  uShowCol: perSlot(3),
  /** Cut-off distance and decay. */
  uShowPar: perSlot(2),
};

const DECLARATIONS = /* glsl */ `
uniform float uShowOn;
uniform vec3 uShowPos[ ${SLOTS} ];
uniform vec3 uShowCol[ ${SLOTS} ];
uniform vec2 uShowPar[ ${SLOTS} ];
`;

// A race pays for this code too, although its lamps are off: every branch in it slows each lit pixel. Lambert's
// materials, land and trees beyond the lamps' reach, are spared it.
const SLOT_PASS = /* glsl */ `$&
#if defined( RE_Direct ) && ! defined( LAMBERT )
  for ( int slot = 0; slot < ${SLOTS} * int( uShowOn ); slot ++ ) {
    vec3 toLight = uShowPos[ slot ] - geometryPosition;
    directLight.direction = normalize( toLight );
    directLight.color = uShowCol[ slot ] * getDistanceAttenuation( length( toLight ), uShowPar[ slot ].x, uShowPar[ slot ].y );
    ${DIRECT_LIGHT_CALL}
  }
#endif
`;

export const SHOWROOM_PATCHES: readonly ChunkPatch[] = [
  // Stays as it is: without this function the slots below would not compile.
  { chunk: 'lights_pars_begin', anchor: 'float getDistanceAttenuation(', text: '$&' },
  { chunk: 'lights_pars_begin', anchor: CHUNK_END, text: DECLARATIONS },
  { chunk: 'lights_fragment_begin', anchor: 'IncidentLight directLight;', text: SLOT_PASS },
  // The library prepares direct specular light only when its own list holds a light.
  { chunk: 'lights_fragment_begin', anchor: /#if \( NUM_SUN_LIGHTS > 0 \|\| .*/, text: '#ifdef RE_Direct' },
];

const position = new Vector3();
const colour = new Color();

let patchActive = false;

export function installShowroomPatch(): void {
  if (readText(FAULT_KEY) === '1' || FRAGILE_GPU.test(glRendererName())) return;
  patchActive = patchChunks(SHOWROOM_PATCHES);
}

/** Called when the GPU context is lost in plain view: later page loads fall back to real lights. */
export function markShowroomPatchFault(): void {
  if (patchActive) writeText(FAULT_KEY, '1');
}

function shownUnder(object: Object3D, root: Object3D): boolean {
  for (let node: Object3D | null = object; node; node = node.parent) {
    if (!node.visible) return false;
    if (node === root) break;
  }
  return true;
}

/** Answers whether any slot gives light. */
function fillSlots(lights: readonly PointLight[], camera: Camera): boolean {
  const { uShowPos, uShowCol, uShowPar } = SHOWROOM_UNIFORMS;
  let lit = false;
  for (let slot = 0; slot < SLOTS; slot++) {
    const light = lights.at(slot);
    if (!light?.visible) {
      uShowCol.value.fill(0, slot * 3, slot * 3 + 3);
      continue;
    }
    position.setFromMatrixPosition(light.matrixWorld).applyMatrix4(camera.matrixWorldInverse);
    position.toArray(uShowPos.value, slot * 3);
    colour.copy(light.color).multiplyScalar(light.intensity);
    colour.toArray(uShowCol.value, slot * 3);
    uShowPar.value[slot * 2] = light.distance;
    uShowPar.value[slot * 2 + 1] = light.decay;
    lit ||= light.intensity > 0;
  }
  return lit;
}

/**
 * Routes the one to three point lights under `group` through the slots whenever the scene `root` is drawn. Answers
 * false when they stay real lights.
 */
export function attachShowroomLights(root: Object3D, group: Object3D): boolean {
  const lights: PointLight[] = [];
  group.traverse((node) => {
    if (node instanceof PointLight) lights.push(node);
  });
  if (!patchActive || lights.length === 0 || lights.length > SLOTS) return false;
  for (const light of lights) light.layers.set(SHOWROOM_LAYER);

  const { uShowOn } = SHOWROOM_UNIFORMS;
  const { onBeforeRender, onAfterRender } = root;
  root.onBeforeRender = (renderer, scene, camera, geometry, material, drawGroup) => {
    onBeforeRender.call(root, renderer, scene, camera, geometry, material, drawGroup);
    uShowOn.value = shownUnder(group, root) && fillSlots(lights, camera) ? 1 : 0;
  };
  root.onAfterRender = (renderer, scene, camera, geometry, material, drawGroup) => {
    uShowOn.value = 0;
    onAfterRender.call(root, renderer, scene, camera, geometry, material, drawGroup);
  };
  return true;
}
