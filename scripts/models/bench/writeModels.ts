// Bakes the light of models into their colours, and writes them as one binary glTF with a top-level node for each.
import { Document, type Mesh, type Node, NodeIO } from '@gltf-transform/core';
import { BufferGeometry, Color, Float32BufferAttribute, MathUtils, Vector3 } from 'three';
import { mergeVertices } from 'three/addons/utils/BufferGeometryUtils.js';
import { MODEL_NAMES } from '@/render/stage/modelFiles';
import { BakedLight } from './BakedLight';
import type { Model, Piece } from './Model';

/**
 * Turns models into nodes whose triangles carry their light in vertex colours, then writes the lot
 * as one glTF. writeModels picks a light for each model and hands it to ModelFile.node, which
 * walks the tree of parts. For each node, geometryOf has paintedCorners light and colour the
 * pieces, welds the corners, and addPrimitive stores the result. The light and the isUnseen test
 * travel down the tree together, but a moving part gets a light of its own. All nodes share one
 * document, one buffer and two materials.
 */
export interface WrittenModel {
  model: Model;
  /** Made for the whole model when it brings none; null for a model without any shade. */
  light?: BakedLight | null;
  /** It stands on the ground, which darkens its foot. */
  onFloor?: boolean;
  /** Triangles that no camera ever sees are left out. */
  isUnseen?(middle: Vector3, normal: Vector3): boolean;
}

/**
 * A colour of 1 is stored as this 16-bit value, which the normalized accessor reads back as 1.
 */
const FULL_COLOUR = 0xffff;
/** Shades that nobody can tell apart are made the same, which leaves fewer vertices. */
const SHADES = 32;
/**
 * A share of the largest side among the shapes, not a distance in metres.
 */
const OCCLUSION_REACH = 0.5;
/** Towards the middle of its triangle, so that a corner is not lost in the neighbouring face. */
const INWARDS = 0.12;
/** To the metre. A power of two leaves the low bits of every number empty, and the file compresses well. */
const COORDINATE_STEPS = 4096;

const stepped = (value: number, steps: number) => Math.round(value * steps) / steps;

/**
 * Null when no piece has a surface, as glowing pieces neither take nor give shade here.
 */
function lightOf(model: Model, onFloor: boolean): BakedLight | null {
  const shapes = model.fixedPieces().flatMap(({ shape, surface }) => (surface ? shape : []));
  if (shapes.length === 0) return null;
  const size = new Vector3();
  for (const shape of shapes) {
    shape.computeBoundingBox();
    // Keeps the largest extent per axis of single shapes, not of the whole model. Shapes of 2 ×
    // 0.1 × 0.1 and 0.1 × 1 × 0.1 give 2 × 1 × 0.1, and so a reach of 1.
    if (shape.boundingBox) size.max(shape.boundingBox.getSize(new Vector3()));
  }
  return new BakedLight(shapes, OCCLUSION_REACH * Math.max(size.x, size.y, size.z), 1, onFloor);
}

interface Baking {
  light: BakedLight | null;
  isUnseen: WrittenModel['isUnseen'];
}

/**
 * Works on loose triangles, three positions each, so an indexed shape is unrolled first. Corners
 * and light are in the model's coordinates until the pivot is taken off at the end.
 */
function paintedCorners({ shape, colour, surface }: Piece, { light, isUnseen }: Baking, pivot: Vector3) {
  const { position } = (shape.index ? shape.toNonIndexed() : shape).attributes;
  const colours = [colour].flat().map((one) => new Color(one));
  const positions: number[] = [];
  const shades: number[] = [];
  for (let first = 0; first < position.count; first += 3) {
    const corners = [0, 1, 2].map((n) => new Vector3().fromBufferAttribute(position, first + n));
    const normal = corners[1].clone().sub(corners[0]).cross(corners[2].clone().sub(corners[0]));
    // The cross product is twice the triangle's area long. Slivers, such as those at the poles of
    // a turned shape, have no usable normal and are dropped.
    if (normal.lengthSq() < 1e-14) continue;
    normal.normalize();
    const middle = corners[0].clone().add(corners[1]).add(corners[2]).divideScalar(3);
    if (isUnseen?.(middle, normal)) continue;
    // The colour changes after every two triangles, so both halves of a quad match: first = 0 and
    // 3 take colour 0, 6 and 9 take colour 1. Counting by the source position keeps the pattern in
    // place when triangles are skipped.
    const paint = colours[Math.floor(first / 6) % colours.length];
    for (const corner of corners) {
      const lit = surface && light ? light.at(corner.clone().lerp(middle, INWARDS), normal) : new Color(1, 1, 1);
      // Rounding the square root puts the steps closer together in the dark. A value of 0.3 has
      // the root 0.548, which becomes 18/32 and is stored as 0.316.
      shades.push(
        ...lit
          .multiply(paint)
          .toArray()
          .map((value) => stepped(Math.sqrt(MathUtils.clamp(value, 0, 1)), SHADES) ** 2),
      );
      // This changes the corner itself, so it has to come after the light was sampled.
      positions.push(
        ...corner
          .sub(pivot)
          .toArray()
          .map((value) => stepped(value, COORDINATE_STEPS)),
      );
    }
  }
  return { positions, shades, surface };
}

function geometryOf(pieces: readonly Piece[], baking: Baking, pivot: Vector3): BufferGeometry {
  const painted = pieces.map((piece) => paintedCorners(piece, baking, pivot));
  const attribute = (numbers: number[]) => new Float32BufferAttribute(numbers, 3);
  const geometry = new BufferGeometry()
    .setAttribute('position', attribute(painted.flatMap(({ positions }) => positions)))
    .setAttribute('color', attribute(painted.flatMap(({ shades }) => shades)))
    .setAttribute(
      'surface',
      attribute(painted.flatMap(({ positions, surface = [0, 0, 0] }) => spreadOver(surface, positions.length / 3))),
    );
  // Corners merge only if position, colour and surface all agree, so a hard change of shade keeps
  // its edge.
  return mergeVertices(geometry, 1e-5);
}

const spreadOver = (triple: readonly number[], count: number) => Array.from({ length: count }, () => triple).flat();

class ModelFile {
  readonly document = new Document();
  private readonly buffer = this.document.createBuffer();
  private readonly materials = {
    base: this.document.createMaterial('base'),
    glow: this.document.createMaterial(MODEL_NAMES.glowMaterial),
  };
  /**
   * A running total over all models; writeModels takes the difference for its log.
   */
  triangles = 0;

  /**
   * Pivots are given in the coordinates of the whole model, while a node's translation counts from
   * its parent. A part with its pivot at y = 0.55 under one at 0.56 is therefore moved by -0.01.
   */
  node(model: Model, baking: Baking, parentPivot = new Vector3()): Node {
    const pivot = new Vector3(...model.pivot);
    const node = this.document.createNode(model.name).setTranslation(pivot.clone().sub(parentPivot).toArray());
    const mesh = this.document.createMesh();
    for (const kind of ['base', 'glow'] as const) {
      const pieces = model.pieces.filter(({ surface }) => (kind === 'base') === Boolean(surface));
      if (pieces.length > 0) this.addPrimitive(mesh, kind, geometryOf(pieces, baking, pivot));
    }
    if (model.pieces.length > 0) node.setMesh(mesh);
    for (const part of model.parts) {
      // A moving part leaves its surroundings, so it is shaded by its own shapes alone and without
      // a floor.
      node.addChild(this.node(part, part.moves ? { ...baking, light: lightOf(part, false) } : baking, pivot));
    }
    return node;
  }

  private addPrimitive(mesh: Mesh, kind: 'base' | 'glow', { attributes, index }: BufferGeometry): void {
    const vectors = (array: ArrayLike<number>) =>
      this.document.createAccessor('', this.buffer).setType('VEC3').setArray(new Float32Array(array));
    const colours = Uint16Array.from(attributes.color.array, (value) => Math.round(value * FULL_COLOUR));
    // Indices need 32 bits once there are more than 65535 vertices.
    const Index = attributes.position.count > 0xffff ? Uint32Array : Uint16Array;
    const primitive = this.document
      .createPrimitive()
      .setMaterial(this.materials[kind])
      .setAttribute('POSITION', vectors(attributes.position.array))
      .setAttribute(
        'COLOR_0',
        this.document.createAccessor('', this.buffer).setType('VEC3').setArray(colours).setNormalized(true),
      )
      .setIndices(this.document.createAccessor('', this.buffer).setArray(new Index(index?.array ?? [])));
    // Glowing pieces carry only zeros here, so their primitive leaves the attribute out. glTF
    // wants a leading underscore on custom attributes.
    if (kind === 'base') primitive.setAttribute('_MAT', vectors(attributes.surface.array));
    mesh.addPrimitive(primitive);
    this.triangles += (index?.count ?? 0) / 3;
  }
}

export async function writeModels(path: string, models: readonly WrittenModel[]): Promise<void> {
  const file = new ModelFile();
  const scene = file.document.createScene();
  // The default applies to undefined only, so an explicit null still means no shade. onFloor has
  // to be unpacked before light, whose default reads it.
  for (const { model, onFloor = false, light = lightOf(model, onFloor), isUnseen } of models) {
    const before = file.triangles;
    scene.addChild(file.node(model, { light, isUnseen }));
    console.log(`${model.name}: ${file.triangles - before} triangles`);
  }
  file.document.getRoot().setDefaultScene(scene);
  await new NodeIO().write(path, file.document);
}
