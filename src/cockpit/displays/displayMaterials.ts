/** The cabin's live screens. Each kind has one material for all cabins, and all of them read the same few numbers. */
import { Material, MeshBasicMaterial, Vector4 } from 'three';
import { type DisplayKind, digitAtlas, displayBackground } from './displayCanvases';
import { DISPLAY_VERTEX, displayGlsl } from './displayShader';

export { DISPLAY_ASPECT } from './displayCanvases';

/** Written once a frame while a cabin is shown. */
export const displayValues = {
  /** Speed in km/h, revs from 0 to 1, the gear as it is shown (1 is the first), and nitro from 0 to 1. */
  uDispVals: { value: new Vector4(0, 0, 1, 0) },
  /** 1 on the limiter, 1 while nitro fires, the clock in seconds, and the brightness. */
  uDispFlags: { value: new Vector4(0, 0, 0, 1) },
};

const materials = new Map<DisplayKind, MeshBasicMaterial>();

export function displayMaterial(kind: DisplayKind): MeshBasicMaterial {
  const made = materials.get(kind);
  if (made) return made;
  const material = new MeshBasicMaterial({ name: `interior:display:${kind}`, fog: false });
  const own = {
    ...displayValues,
    uDispStatic: { value: displayBackground(kind) },
    uDispAtlas: { value: digitAtlas() },
  };
  material.onBeforeCompile = (shader, engine) => {
    Material.prototype.onBeforeCompile.call(material, shader, engine);
    Object.assign(shader.uniforms, own);
    shader.vertexShader = shader.vertexShader
      .replace('#include <common>', `$&\n${DISPLAY_VERTEX.pars}`)
      .replace('#include <begin_vertex>', `$&\n${DISPLAY_VERTEX.main}`);
    shader.fragmentShader = shader.fragmentShader
      .replace('#include <common>', (line) => `${line}\n${displayGlsl(kind)}`)
      .replace('#include <map_fragment>', '$&\ndiffuseColor.rgb = displayColor();');
  };
  material.customProgramCacheKey = () => `ck-disp-${kind}`;
  materials.set(kind, material);
  return material;
}
