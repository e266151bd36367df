/**
 * The only module that reaches into private parts of the 3D library. The library's version is pinned, and every
 * function here has a test that fails when an update moves what it touches.
 */
import {
  type BatchedMesh,
  DataTexture,
  type Material,
  type PMREMGenerator,
  RGBFormat,
  type Texture,
  UnsignedInt101111Type,
  type WebGLProgram,
  type WebGLRenderer,
  type WebGLRenderTarget,
} from 'three';

interface MaterialRecord {
  currentProgram?: WebGLProgram;
}

interface UploadRecord {
  __webglTexture?: WebGLTexture;
  __version?: number;
}

interface TargetRecord {
  __webglMultisampledFramebuffer?: WebGLFramebuffer;
}

interface BatchedMeshInside {
  _matricesTexture: DataTexture;
  _indirectTexture: DataTexture;
  _colorsTexture: DataTexture | null;
  _visibilityChanged: boolean;
  /** In bytes. */
  _multiDrawStarts: Int32Array;
  _multiDrawCounts: Int32Array;
  _multiDrawCount: number;
  _geometryInfo: { indexCount: number; vertexCount: number; reservedIndexCount: number; reservedVertexCount: number }[];
}

interface EnvGeneratorInside {
  _cubeSize: number;
  _cubeMapGenerator: { render(target: WebGLRenderTarget, level: number, material: Material): void };
  _setSize(size: number): void;
  _allocateTarget(): WebGLRenderTarget;
  _getSourceTarget(depthBuffer: boolean): WebGLRenderTarget;
  _blur(target: WebGLRenderTarget, sigma: number): void;
  _applyPMREM(target: WebGLRenderTarget): void;
}

/** What is written beyond the end of its values is lost. */
const NO_INSTANCES = new DataTexture(new Float32Array());
const NO_PROGRAMS: readonly WebGLProgram[] = [];
/** Colour attachment 0 and the depth attachment. */
const SCENE_ATTACHMENTS = [0x8ce0, 0x8d00];

/** Every program the engine holds, oldest first. The list is live. */
export function programsOf(engine: WebGLRenderer): readonly WebGLProgram[] {
  return engine.info.programs ?? NO_PROGRAMS;
}

/** The id of the program that last drew the material; 0 before it was compiled. */
export function programIdOf(engine: WebGLRenderer, material: Material): number {
  return (engine.properties.get(material) as MaterialRecord).currentProgram?.id ?? 0;
}

/** False while the driver is still compiling it in the background. Never waits. */
export function programReady(program: WebGLProgram): boolean {
  return (program as unknown as { isReady(): boolean }).isReady();
}

/** Waits for the driver to link the program, by asking for its uniforms. */
export function finishLinking(program: WebGLProgram): void {
  program.getUniforms();
}

/** The texture's GPU copy, when there is one and it is out of date. */
export function staleGpuTexture(engine: WebGLRenderer, texture: Texture): WebGLTexture | undefined {
  const record = engine.properties.get(texture) as UploadRecord;
  const source = engine.properties.get(texture.source) as UploadRecord;
  const stale = record.__version !== undefined && record.__version < texture.version && source.__version !== undefined;
  return stale ? record.__webglTexture : undefined;
}

/** Tells the engine that the GPU copy is current, so that it does not upload the texture again. */
export function noteUploaded(engine: WebGLRenderer, texture: Texture): void {
  (engine.properties.get(texture) as UploadRecord).__version = texture.version;
  (engine.properties.get(texture.source) as UploadRecord).__version = texture.source.version;
}

/**
 * Spares a tiled GPU writing the samples of a resolved target back to memory. Where the driver resolves by itself
 * there is no separate sample buffer, and discarding would throw away the picture. Answers whether there was one.
 */
export function discardSamples(engine: WebGLRenderer, target: WebGLRenderTarget): boolean {
  const samples = (engine.properties.get(target) as TargetRecord).__webglMultisampledFramebuffer;
  if (!samples) return false;
  const gl = engine.getContext() as WebGL2RenderingContext;
  engine.state.bindFramebuffer(gl.DRAW_FRAMEBUFFER, samples);
  gl.invalidateFramebuffer(gl.DRAW_FRAMEBUFFER, SCENE_ATTACHMENTS);
  return true;
}

/**
 * What is drawn into the target is tone-mapped and encoded as on the canvas, and by the same programs. The library does
 * so only for headsets.
 */
export function treatAsScreen(target: WebGLRenderTarget): WebGLRenderTarget {
  return Object.assign(target, { isXRRenderTarget: true });
}

const insideOf = (mesh: BatchedMesh) => mesh as unknown as BatchedMeshInside;

/** The row of each draw, rewritten just before the mesh is drawn. */
export function batchDrawList(mesh: BatchedMesh): DataTexture {
  return insideOf(mesh)._indirectTexture;
}

/** Has the mesh read its instances from textures that it shares with others. Without colours it has another program. */
export function shareInstances(mesh: BatchedMesh, matrices: DataTexture, colours: DataTexture | null): void {
  Object.assign(insideOf(mesh), { _matricesTexture: matrices, _colorsTexture: colours });
}

/** For the library's steps that write into the textures of a mesh, or free them: the shared ones are out of reach. */
export function withoutInstances<Result>(mesh: BatchedMesh, step: () => Result): Result {
  const { _matricesTexture, _colorsTexture } = insideOf(mesh);
  shareInstances(mesh, NO_INSTANCES, null);
  try {
    return step();
  } finally {
    shareInstances(mesh, _matricesTexture, _colorsTexture);
  }
}

/** Makes room for more instances. The library would leave the new draw list empty. */
export function growBatch(mesh: BatchedMesh, instances: number): void {
  withoutInstances(mesh, () => mesh.setInstanceCount(instances));
  insideOf(mesh)._visibilityChanged = true;
}

/** The library lists the instances that it draws by their id. Has the list name their rows. */
export function listRows(mesh: BatchedMesh, rows: readonly number[]): void {
  const { _indirectTexture, _multiDrawCount } = insideOf(mesh);
  const list = _indirectTexture.image.data;
  if (list) for (let draw = 0; draw < _multiDrawCount; draw++) list[draw] = rows[list[draw]];
}

/**
 * Gives up the unused tail of a reused range at the next packing. An indexed mesh keeps its spare vertices: the
 * library renumbers indices only when they move too.
 */
export function trimBatchRange(mesh: BatchedMesh, geometryId: number): void {
  const range = insideOf(mesh)._geometryInfo[geometryId];
  if (mesh.geometry.index) range.reservedIndexCount = range.indexCount;
  else range.reservedVertexCount = range.vertexCount;
}

/**
 * Lines up the indices of all draws in the second half of the index, where a single draw covers them. To be called when
 * the draw list may have been rewritten. `range` belongs to the mesh, and is reused.
 */
export function joinBatchDraws(mesh: BatchedMesh, range: { start: number; count: number }): void {
  const inside = insideOf(mesh);
  const { _multiDrawStarts: starts, _multiDrawCounts: counts, _multiDrawCount: draws } = inside;
  const { index } = mesh.geometry;
  if (!index || draws < 2) return;
  const { array } = index;
  range.start = array.length / 2;
  let end = range.start;
  for (let draw = 0; draw < draws; draw++) {
    const from = starts[draw] / array.BYTES_PER_ELEMENT;
    array.copyWithin(end, from, from + counts[draw]);
    end += counts[draw];
  }
  range.count = end - range.start;
  index.updateRanges.push(range);
  index.needsUpdate = true;
  starts[0] = range.start * array.BYTES_PER_ELEMENT;
  counts[0] = range.count;
  inside._multiDrawCount = 1;
}

/**
 * Lets the generator make a map of `size` texels a side, a power of two. It would raise anything below 256, which takes
 * sixteen times the memory of 64. Where the device can draw them, texels have half the usual bytes, and are read faster.
 */
export function allowSmallEnv(engine: WebGLRenderer, generator: PMREMGenerator, size: number): void {
  const inside = generator as unknown as EnvGeneratorInside;
  inside._setSize = () => {
    inside._cubeSize = size;
  };
  if (!engine.extensions.has('EXT_color_buffer_float')) return;
  const allocate = inside._allocateTarget;
  inside._allocateTarget = () => {
    const target = allocate.call(generator);
    target.texture.format = RGBFormat;
    target.texture.type = UnsignedInt101111Type;
    return target;
  };
}

/** Lets the generator fill a map that has been made before. */
export function reuseEnv(generator: PMREMGenerator, map: WebGLRenderTarget): PMREMGenerator {
  (generator as unknown as EnvGeneratorInside)._allocateTarget = () => map;
  return generator;
}

/** The materials with which the generator will filter a map. It makes them on first use, so this is a dry run. */
export function envFilterMaterials(generator: PMREMGenerator, size: number, sigma: number): Material[] {
  const inside = generator as unknown as EnvGeneratorInside;
  const cube = inside._cubeMapGenerator;
  const { render } = cube;
  const materials = new Set<Material>();
  cube.render = (_target, _level, material) => materials.add(material);
  try {
    inside._setSize(size);
    inside._getSourceTarget(true);
    const neverBound = inside._allocateTarget();
    inside._blur(neverBound, sigma);
    inside._applyPMREM(neverBound);
  } finally {
    cube.render = render;
  }
  return [...materials];
}
