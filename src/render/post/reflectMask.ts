/**
 * Tells the wet-road pass which pixels are asphalt: a masked material writes half its roughness into the alpha
 * channel, where every other opaque surface leaves 1.
 */
import { Material } from 'three';
import { materialMarks } from '@/render/marks';

const MASK_KEY = 'corvena-reflexo';
const OPAQUE_OUTPUT = '#include <opaque_fragment>';
const ROUGHNESS_TO_ALPHA = 'gl_FragColor.a = 0.5 * clamp( roughnessFactor, 0.0, 1.0 );';

/** Switches the mask on or off, and keeps the material's road-detail patch either way. */
export function setReflectMask(material: Material, on: boolean): void {
  const marks = materialMarks(material);
  const { detailCompile, detailKey = '' } = marks;
  if (on || detailCompile) {
    material.onBeforeCompile = function (this: Material, shader, renderer) {
      Material.prototype.onBeforeCompile.call(this, shader, renderer);
      detailCompile?.(shader);
      if (on) shader.fragmentShader = shader.fragmentShader.replace(OPAQUE_OUTPUT, `$&\n${ROUGHNESS_TO_ALPHA}`);
    };
    const key = on ? MASK_KEY + detailKey : detailKey;
    material.customProgramCacheKey = () => key;
    if (on) marks.ownCompile = true;
  } else {
    delete marks.ownCompile;
    Reflect.deleteProperty(material, 'onBeforeCompile');
    Reflect.deleteProperty(material, 'customProgramCacheKey');
  }
  material.needsUpdate = true;
}
