/** The cone of light under a hanging lamp: brightest where it faces the viewer, and gone before it reaches the floor. */
import { CylinderGeometry, DoubleSide, Material, MeshBasicMaterial } from 'three';
import type { Studio3D } from '@/render/stage/Studio3D';
import { ADDED_LIGHT } from '../stageKit';

/**
 * Radii in metres: a bay stretches only the height, not these.
 */
const CONE = { top: 0.2, bottom: 0.9, around: 40, along: 6 } as const;
const LIGHT = { color: 0xffd9a0, opacity: 0.19 } as const;

/**
 * Inserted after `project_vertex`, which computes `mvPosition`. `normalMatrix` knows nothing of
 * single instances, so their turn is applied first. `position.y` is read unscaled and gives 0 at
 * the lamp and 1 at the lower end, whatever the beam's length.
 */
const VERTEX = /* glsl */ `
  vec3 beamNormal = normal;
  #ifdef USE_INSTANCING
    beamNormal = mat3( instanceMatrix ) * beamNormal;
  #endif
  vBeamNormal = normalMatrix * beamNormal;
  vBeamView = -mvPosition.xyz;
  vBeamDown = clamp( -position.y, 0.0, 1.0 );`;
/**
 * Light fades in over the first 7% and out from 72% to the end. `abs` serves both sides of the
 * wall; at a facing of 0.5 about 0.19 remains.
 */
const FRAGMENT = /* glsl */ `
  float beamFacing = abs( dot( normalize( vBeamNormal ), normalize( vBeamView ) ) );
  float beamFall = mix( 1.0, 0.32, smoothstep( 0.0, 1.0, vBeamDown ) );
  float beamEnds = smoothstep( 0.0, 0.07, vBeamDown ) * ( 1.0 - smoothstep( 0.72, 1.0, vBeamDown ) );
  diffuseColor.a *= pow( beamFacing, 2.4 ) * beamFall * beamEnds;`;
const VARYINGS = 'varying vec3 vBeamNormal;\nvarying vec3 vBeamView;\nvarying float vBeamDown;\n';

/** One metre high, hanging from its origin. */
export function lampBeamShape(): CylinderGeometry {
  const { top, bottom, around, along } = CONE;
  return new CylinderGeometry(top, bottom, 1, around, along, true).translate(0, -0.5, 0);
}

export function lampBeamMaterial(stage: Studio3D): MeshBasicMaterial {
  const material = stage.mat(
    new MeshBasicMaterial({
      ...LIGHT,
      ...ADDED_LIGHT,
      depthTest: false,
      side: DoubleSide,
      fog: false,
    }),
  );
  material.onBeforeCompile = (shader, engine) => {
    // Assigning a hook hides the prototype's, so that one is called by hand.
    Material.prototype.onBeforeCompile.call(material, shader, engine);
    shader.vertexShader = `${VARYINGS}${shader.vertexShader}`.replace(
      '#include <project_vertex>',
      `#include <project_vertex>${VERTEX}`,
    );
    // Alpha has to change before `opaque_fragment`, which writes the output colour. If an
    // include's name is not found, `replace` silently changes nothing.
    shader.fragmentShader = `${VARYINGS}${shader.fragmentShader}`.replace(
      '#include <opaque_fragment>',
      `${FRAGMENT}\n#include <opaque_fragment>`,
    );
  };
  // Beams share one program under this key, so the shader text must not vary between materials.
  material.customProgramCacheKey = () => 'cv-lamp-beam';
  return material;
}
