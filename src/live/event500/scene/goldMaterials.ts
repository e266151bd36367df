/**
 * What the event's golden things are drawn with. All of it is unlit and beyond the fog, and it stands still on the
 * horizon while the road bends below it.
 */
import {
  AdditiveBlending,
  CanvasTexture,
  DoubleSide,
  Material,
  MeshBasicMaterial,
  PointsMaterial,
  ShaderChunk,
  Sprite,
  SpriteMaterial,
  SRGBColorSpace,
  type Texture,
} from 'three';
import { once } from '@/base/loading/once';
import { BEND_STATEMENT } from '@/render/bend/bendShader';
import { makeCanvas } from '@/render/textures/canvasTextures';

const GLOWING = { transparent: true, depthWrite: false, blending: AdditiveBlending, fog: false } as const;
const PROJECTION = '#include <project_vertex>';
const PROGRAM_KEY = 'e5-nobend';

/** Takes the world's bend out of a material's shader: sprites bend in their own text, everything else in a chunk. */
export function withoutBend<Kind extends Material>(material: Kind): Kind {
  material.customProgramCacheKey = () => PROGRAM_KEY;
  material.onBeforeCompile = (shader, renderer) => {
    Material.prototype.onBeforeCompile.call(material, shader, renderer);
    shader.vertexShader = shader.vertexShader
      .replace(PROJECTION, () => ShaderChunk.project_vertex)
      .replace(BEND_STATEMENT, '');
  };
  return material;
}

/** A golden glow that is half as bright at `stop`, a share of its radius. */
function goldGlowTexture(size: number, stop: number): Texture {
  const [canvas, ctx] = makeCanvas(size, size);
  const radius = size / 2;
  const glow = ctx.createRadialGradient(radius, radius, 0, radius, radius, radius);
  glow.addColorStop(0, 'rgba(255,255,255,1)');
  glow.addColorStop(stop, 'rgba(255,214,120,0.5)');
  glow.addColorStop(1, 'rgba(255,170,40,0)');
  ctx.fillStyle = glow;
  ctx.fillRect(0, 0, size, size);
  return Object.assign(new CanvasTexture(canvas), { colorSpace: SRGBColorSpace });
}

const softGlow = once(() => goldGlowTexture(64, 0.3));
const sparkGlow = once(() => goldGlowTexture(32, 0.18));

/** Solid, in the colours of its facets. */
export const facetMaterial = () => withoutBend(new MeshBasicMaterial({ vertexColors: true, fog: false }));

/** Light without a body, seen from both sides. */
export const lightMaterial = () =>
  withoutBend(new MeshBasicMaterial({ ...GLOWING, vertexColors: true, side: DoubleSide }));

export const glowSprite = (color: number) =>
  new Sprite(withoutBend(new SpriteMaterial({ ...GLOWING, map: softGlow(), color, opacity: 0 })));

/** Points of `size` metres. */
export const sparkMaterial = (size: number) =>
  withoutBend(new PointsMaterial({ ...GLOWING, map: sparkGlow(), size, vertexColors: true }));
