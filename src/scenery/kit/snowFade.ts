/**
 * Snow is far brighter than the fog, so it would show where the streamed road ends. These patches melt it into the
 * fog, or let it appear, just inside the streamer's look-ahead.
 */
import { Material, Vector4 } from 'three';
import { materialMarks } from '@/render/marks';
import { afterChunk, setDefine } from '@/scenery/materials/shaderEdits';

/** Metres from the camera: snow turns to fog from x to y; far peaks turn invisible from z to w. */
export const uSnowFade = { value: new Vector4(280, 390, 220, 380) };

const INTO_FOG = 'gl_FragColor.rgb = mix(gl_FragColor.rgb, fogColor, smoothstep(uSnowFade.x, uSnowFade.y, vFogDepth));';
const INTO_AIR = 'gl_FragColor.a *= 1.0 - smoothstep(uSnowFade.z, uSnowFade.w, vFogDepth);';

export function setSnowFadeAhead(aheadM: number): void {
  uSnowFade.value.set(aheadM - 150, aheadM - 35, aheadM - 230, aheadM - 60);
}

function patchSnow<M extends Material>(material: M, key: string, fade: string): M {
  material.onBeforeCompile = function (this: Material, shader, renderer) {
    Material.prototype.onBeforeCompile.call(this, shader, renderer);
    // A change of quality turns the relief on or off under the fade.
    materialMarks(material).relevoCompile?.(shader);
    shader.uniforms.uSnowFade = uSnowFade;
    const declared = afterChunk(shader.fragmentShader, 'common', 'uniform vec4 uSnowFade;');
    shader.fragmentShader = afterChunk(declared, 'fog_fragment', `#ifdef USE_FOG\n${fade}\n#endif`);
  };
  material.customProgramCacheKey = () => key + (materialMarks(material).relevoKey ?? '');
  setDefine(material, 'SNOW_FADE', true);
  materialMarks(material).ownCompile = true;
  return material;
}

export function snowFadeOut<M extends Material>(material: M): M {
  return patchSnow(material, 'snowFade', INTO_FOG);
}

export function snowFadeIn<M extends Material>(material: M): M {
  material.transparent = true;
  return patchSnow(material, 'snowFadeIn', INTO_AIR);
}
