/** Reads a car's meshes into flat vertex lists, with the colour and finish of their materials baked into each vertex. */
import {
  AdditiveBlending,
  Color,
  InstancedMesh,
  type Material,
  Matrix3,
  Matrix4,
  type Mesh,
  MeshBasicMaterial,
  type MeshStandardMaterial,
  SRGBColorSpace,
  type Texture,
  Vector2,
  Vector3,
} from 'three';
import { clamp } from '@/base/maths';
import { elementCount } from '@/cars/geometry/vertexBuffers';
import { makeCanvas } from '@/render/textures/canvasTextures';

/**
 * The third number of `pmat`. `finishOf` tests for translucent first, then chrome, then dark
 * matte, and leaves the rest plain.
 */
const CLASS = { plain: 0, chrome: 1, darkMatte: 3, translucent: 5 } as const;
const LIMITS = { skippedOpacity: 0.6, glowsFrom: 0.4, glowCap: 1.4, texturePx: 256 } as const;
/** Pure black would swallow the shape under the stage's one light. */
const LIFT = { share: 0.92, floor: new Color(0.02, 0.02, 0.024) } as const;
const GREY = new Color(0.5, 0.5, 0.5);

/** Three numbers a vertex in each list; `pmat` is roughness, metalness and class. */
export interface Surfaces {
  pos: number[];
  nor: number[];
  col: number[];
  pmat: number[];
  /**
   * Three entries a triangle, counted in vertices: entry k stands for the numbers from 3k on in
   * the other lists.
   */
  idx: number[];
}

export interface BakedSurfaces {
  main: Surfaces;
  glow: Surfaces;
}

type ReadSetting = 'color' | 'emissive' | 'emissiveIntensity' | 'roughness' | 'metalness' | 'map' | 'roughnessMap';
type AnyMaterial = Material & Partial<Pick<MeshStandardMaterial, ReadSetting>>;

interface Pixels {
  width: number;
  height: number;
  data: ArrayLike<number>;
}

/**
 * Null is remembered too, so an unreadable texture is tried only once. The weak keys let a dropped
 * texture go.
 */
const pixelCache = new WeakMap<Texture, Pixels | null>();

export function emptySurfaces(): Surfaces {
  return { pos: [], nor: [], col: [], pmat: [], idx: [] };
}

/**
 * Raw data with four values a texel is used as it is. Anything else is drawn to a canvas, each
 * side cut to 256 on its own: 1024 × 512 becomes 256 × 256, which is harmless because uv counts in
 * shares. A missing image or a canvas that refuses to be read ends in null.
 */
function readPixels({ image }: Texture): Pixels | null {
  try {
    const source = image as Pixels & CanvasImageSource;
    if (source.data?.length >= 4 * source.width * source.height) return source;
    const [width, height] = [source.width, source.height].map((size) => Math.min(LIMITS.texturePx, size));
    const [, pen] = makeCanvas(width, height);
    pen.drawImage(source, 0, 0, width, height);
    return pen.getImageData(0, 0, width, height);
  } catch {
    return null;
  }
}

/** The nearest texel, in linear light, and its alpha; white where the pixels cannot be read. */
function sampleTexture(texture: Texture, uv: Vector2, out: Color): number {
  if (!pixelCache.has(texture)) pixelCache.set(texture, readPixels(texture));
  const pixels = pixelCache.get(texture);
  out.setScalar(1);
  if (!pixels) return 1;
  const { width, height, data } = pixels;
  // Changes `uv` in place, applying the texture's matrix, its wrapping and its flip.
  texture.transformUv(uv);
  // A uv of exactly 1 would land one past the end: at a width of 256, column 256 is clamped to
  // 255.
  const at =
    4 * (clamp(Math.floor(uv.y * height), 0, height - 1) * width + clamp(Math.floor(uv.x * width), 0, width - 1));
  out.setRGB(data[at] / 255, data[at + 1] / 255, data[at + 2] / 255);
  // `setRGB` takes the numbers as linear, so only textures marked as sRGB need converting;
  // roughness data must stay as stored.
  if (texture.colorSpace === SRGBColorSpace) out.convertSRGBToLinear();
  return data[at + 3] / 255;
}

/**
 * An unlit basic material always glows. Others need an emissive colour that is not black and an
 * intensity above 0.4.
 */
function isGlowing(material: AnyMaterial): boolean {
  const { emissive, emissiveIntensity = 1 } = material;
  return material instanceof MeshBasicMaterial || (Boolean(emissive?.getHex()) && emissiveIntensity > LIMITS.glowsFrom);
}

/**
 * Without a glow this answers the material's own colour or the shared `GREY`, so callers must copy
 * it before changing it. With one, an intensity of 3 counts as 1.4.
 */
function baseColour(material: AnyMaterial): Color {
  const { color = GREY, emissive, emissiveIntensity = 1 } = material;
  if (!emissive || !isGlowing(material)) return color;
  return emissive.clone().multiplyScalar(Math.min(LIMITS.glowCap, emissiveIntensity)).add(color);
}

/**
 * The shares come from the roughness texture and are 1 without one. Metalness 0.95 with roughness
 * 0.3 is chrome; with roughness 0.5 it is plain, and its metalness drops to 0.57.
 */
function finishOf(material: AnyMaterial, colour: Color, roughnessShare: number, metalShare: number): number[] {
  const roughness = clamp((material.roughness ?? 0.5) * roughnessShare, 0.04, 1);
  const metalness = clamp((material.metalness ?? 0) * metalShare, 0, 1);
  if (material.transparent || material.opacity < 0.99) return [0.05, metalness, CLASS.translucent];
  if (metalness > 0.9 && roughness < 0.4) return [roughness, metalness, CLASS.chrome];
  const dark = colour.getHSL({ h: 0, s: 0, l: 0 }).l < 0.12;
  return roughness > 0.8 && dark ? [roughness, metalness, CLASS.darkMatte] : [roughness, 0.6 * metalness, CLASS.plain];
}

/** Answers a function that copies a vertex once, and says where it went: −1 for one that an alpha test cuts away. */
function vertexCopier(into: Surfaces, mesh: Mesh, material: AnyMaterial, transform: Matrix4) {
  const { position, normal, uv, color } = mesh.geometry.attributes;
  const { map, roughnessMap, vertexColors, alphaTest } = material;
  const [base, glowing] = [baseColour(material), isGlowing(material)];
  const normalMatrix = new Matrix3().getNormalMatrix(transform);
  const [point, at, colour, texel] = [new Vector3(), new Vector2(), new Color(), new Color()];
  // Leaves its result in the shared `texel`, which must be used before the next call. Without a
  // texture or uv it is white with alpha 1.
  const sample = (texture: Texture | null | undefined, vertex: number) => {
    texel.setScalar(1);
    return texture && uv ? sampleTexture(texture, at.set(uv.getX(vertex), uv.getY(vertex)), texel) : 1;
  };
  // `transformUv` reads the stored matrix, which may be stale if the texture has not been drawn
  // yet.
  map?.updateMatrix();

  const copy = (vertex: number): number => {
    if (sample(map, vertex) < alphaTest) return -1;
    colour.copy(base).multiply(texel);
    if (vertexColors && color) colour.multiply(texel.fromBufferAttribute(color, vertex));
    // The trim's palette keeps its finish in a texture; by the material's own values all trim would be dull metal.
    sample(roughnessMap, vertex);
    // Must come before the colour is lifted on its way into `col`: a grey of 0.11 would rise to
    // about 0.12 and no longer pass as dark matte. Green scales roughness and blue metalness.
    into.pmat.push(...finishOf(material, colour, texel.g, texel.b));
    // A grey of 0.5 becomes about 0.48 and black about 0.02, while glowing colours stay as they
    // are.
    into.col.push(...(glowing ? colour : colour.multiplyScalar(LIFT.share).add(LIFT.floor)));
    into.pos.push(...point.fromBufferAttribute(position, vertex).applyMatrix4(transform));
    into.nor.push(...(normal ? point.fromBufferAttribute(normal, vertex).applyNormalMatrix(normalMatrix) : [0, 1, 0]));
    return into.pos.length / 3 - 1;
  };
  // One map for each material group, so a vertex shared by two groups is copied once with each
  // finish. A −1 is remembered as well.
  const copies = new Map<number, number>();
  return (vertex: number): number => {
    const copied = copies.get(vertex) ?? copy(vertex);
    copies.set(vertex, copied);
    return copied;
  };
}

/**
 * An opaque material passes whatever its opacity says; a transparent one needs at least 0.6 and no
 * additive blending.
 */
function isBaked(material: Material | undefined): material is Material {
  if (!material?.visible) return false;
  return !material.transparent || (material.opacity >= LIMITS.skippedOpacity && material.blending !== AdditiveBlending);
}

function bakeInstance(baked: BakedSurfaces, mesh: Mesh, transform: Matrix4): void {
  const { geometry } = mesh;
  const materials = [mesh.material].flat();
  const grouped = Array.isArray(mesh.material) && geometry.groups.length > 0;
  // A mirroring transform turns every triangle inside out; swapping two corners turns it back.
  const order = transform.determinant() < 0 ? [0, 2, 1] : [0, 1, 2];
  for (const { start, count, materialIndex = 0 } of grouped ? geometry.groups : [{ start: 0, count: Infinity }]) {
    const material = materials.at(materialIndex);
    if (!isBaked(material)) continue;
    const into = isGlowing(material) ? baked.glow : baked.main;
    const copied = vertexCopier(into, mesh, material, transform);
    // An incomplete last triangle is left out: of 7 elements, only those from 0 and from 3 are
    // read.
    for (let at = start; at + 2 < Math.min(start + count, elementCount(geometry)); at += 3) {
      const corners = order.map((corner) => geometry.index?.getX(at + corner) ?? at + corner);
      if (Math.max(...corners) >= geometry.attributes.position.count) break;
      const triangle = corners.map(copied);
      // One cut corner drops the whole triangle.
      if (!triangle.includes(-1)) into.idx.push(...triangle);
    }
  }
}

/** `transform` leads from the mesh's frame to the car's. */
export function bakeMesh(baked: BakedSurfaces, mesh: Mesh, transform: Matrix4): void {
  if (!mesh.geometry.hasAttribute('position')) return;
  if (!(mesh instanceof InstancedMesh)) {
    bakeInstance(baked, mesh, transform);
    return;
  }
  const placed = new Matrix4();
  for (let instance = 0; instance < mesh.count; instance++) {
    mesh.getMatrixAt(instance, placed);
    // The instance's own placement applies first, then the way to the car. Winding is decided for
    // each instance, so mirrored ones come out right.
    bakeInstance(baked, mesh, placed.premultiply(transform));
  }
}
