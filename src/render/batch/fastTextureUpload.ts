/**
 * Replaces the contents of a batch's data texture in place. The engine's own upload sets every sampling parameter
 * again, for three textures per batch in every frame.
 */
import {
  ColorManagement,
  type DataTexture,
  FloatType,
  NoColorSpace,
  RedIntegerFormat,
  RGBAFormat,
  UnsignedIntType,
  type WebGLRenderer,
} from 'three';
import { noteUploaded, staleGpuTexture } from '@/render/engineInternals';

/** Answers false when it leaves the upload to the engine. */
export type TextureUpload = (texture: DataTexture) => boolean;

function isPlainData(texture: DataTexture): boolean {
  const transformed = texture.flipY || texture.premultiplyAlpha;
  return !transformed && !texture.generateMipmaps && texture.mipmaps.length === 0 && texture.updateRanges.length === 0;
}

function holdsFloats({ format, type, colorSpace }: DataTexture): boolean {
  const unconverted = colorSpace === NoColorSpace || colorSpace === ColorManagement.workingColorSpace;
  return format === RGBAFormat && type === FloatType && unconverted;
}

function holdsIds({ format, type, colorSpace }: DataTexture): boolean {
  return format === RedIntegerFormat && type === UnsignedIntType && colorSpace === NoColorSpace;
}

export function fastTextureUpload(engine: WebGLRenderer): TextureUpload {
  const gl = engine.getContext();
  if (!('RED_INTEGER' in gl)) return () => false;
  // No draw binds this many textures, so nothing in use is disturbed.
  const spareUnit = gl.TEXTURE0 + engine.capabilities.maxTextures - 1;

  return (texture) => {
    const onGpu = staleGpuTexture(engine, texture);
    const { data, width, height } = texture.image;
    const floats = holdsFloats(texture);
    if (!onGpu || !data || !isPlainData(texture) || !(floats || holdsIds(texture))) return false;

    // Read each time: the engine replaces its state when a lost context comes back.
    const { state } = engine;
    state.activeTexture(spareUnit);
    state.bindTexture(gl.TEXTURE_2D, onGpu, spareUnit);
    state.pixelStorei(gl.UNPACK_FLIP_Y_WEBGL, false);
    state.pixelStorei(gl.UNPACK_PREMULTIPLY_ALPHA_WEBGL, false);
    state.pixelStorei(gl.UNPACK_COLORSPACE_CONVERSION_WEBGL, gl.NONE);
    state.pixelStorei(gl.UNPACK_ALIGNMENT, texture.unpackAlignment);
    gl.texSubImage2D(
      gl.TEXTURE_2D,
      0,
      0,
      0,
      width,
      height,
      floats ? gl.RGBA : gl.RED_INTEGER,
      floats ? gl.FLOAT : gl.UNSIGNED_INT,
      data,
    );
    noteUploaded(engine, texture);
    return true;
  };
}
