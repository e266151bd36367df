/**
 * A person while they are put together: pieces are laid on joints, and end up in two skinned meshes, one of skin and
 * one of everything else. Each vertex follows one bone, so a pose costs nothing but the bones' matrices.
 */
import {
  Bone,
  BufferAttribute,
  type BufferGeometry,
  Color,
  Float32BufferAttribute,
  BufferGeometry as Geometry,
  type Material,
  Matrix3,
  Matrix4,
  Object3D,
  type Skeleton,
  SkinnedMesh,
  Vector3,
} from 'three';

export type Place = readonly [x: number, y: number, z: number];

export const ORIGIN: Place = [0, 0, 0];
const UNSCALED: Place = [1, 1, 1];
const FULL_WEIGHT = 255;

/** A run of vertices that belong to one part of the body, for whoever measures, hides or paints it. */
export interface FigurePart {
  readonly tag: PartTag;
  readonly start: number;
  count: number;
}

type PartTag =
  | 'pelvis'
  | 'legs'
  | 'torso'
  | 'neck'
  | 'arms'
  | 'tattoo'
  | 'hands'
  | 'skull'
  | 'face'
  | 'eyes'
  | 'lids'
  | 'brows'
  | 'mouth'
  | 'glasses'
  | 'beard'
  | 'hair'
  | 'hairpiece'
  | 'hat'
  | 'mask';

class SkinBatch {
  private readonly positions: number[] = [];
  private readonly normals: number[] = [];
  private readonly colours: number[] = [];
  private readonly bones: number[] = [];
  private readonly indices: number[] = [];
  private readonly parts: FigurePart[] = [];
  private readonly point = new Vector3();
  private readonly turn = new Matrix3();

  /** Uses the piece up. */
  add(piece: BufferGeometry, tag: PartTag, place: Matrix4, bone: number, { r, g, b }: Color): void {
    const { positions, normals, colours, bones, indices, point } = this;
    const first = bones.length;
    const { position, normal } = piece.attributes;
    this.extend(tag, first, position.count);
    this.turn.getNormalMatrix(place);
    for (let i = 0; i < position.count; i++) {
      point.fromBufferAttribute(position, i).applyMatrix4(place);
      positions.push(point.x, point.y, point.z);
      point.fromBufferAttribute(normal, i).applyNormalMatrix(this.turn);
      normals.push(point.x, point.y, point.z);
      colours.push(r, g, b);
      bones.push(bone);
    }
    const { index } = piece;
    const count = index?.count ?? position.count;
    for (let i = 0; i < count; i++) indices.push(first + (index ? index.getX(i) : i));
    piece.dispose();
  }

  mesh(material: Material, skeleton: Skeleton): SkinnedMesh {
    const { positions, normals, colours, bones, indices } = this;
    const geometry = new Geometry()
      .setAttribute('position', new Float32BufferAttribute(positions, 3))
      .setAttribute('normal', new Float32BufferAttribute(normals, 3))
      .setAttribute('skinIndex', new BufferAttribute(firstOfFour(bones), 4))
      .setAttribute('skinWeight', new BufferAttribute(firstOfFour(bones, FULL_WEIGHT), 4, true))
      .setIndex(indices);
    if (material.vertexColors) geometry.setAttribute('color', new Float32BufferAttribute(colours, 3));
    const mesh = new SkinnedMesh(geometry, material);
    geometry.userData.parts = this.parts;
    mesh.name = 'passenger:mesh';
    mesh.frustumCulled = false;
    mesh.bind(skeleton);
    return mesh;
  }

  private extend(tag: PartTag, start: number, count: number): void {
    const last = this.parts.at(-1);
    if (last?.tag === tag) last.count += count;
    else this.parts.push({ tag, start, count });
  }
}

/** A vertex may follow four bones, and these follow one. */
function firstOfFour(values: readonly number[], all?: number): Uint8Array {
  const bytes = new Uint8Array(4 * values.length);
  for (let nth = 0; nth < values.length; nth++) bytes[4 * nth] = all ?? values[nth];
  return bytes;
}

export class FigureDraft {
  readonly bones: Bone[] = [];
  /** Whatever is laid from now on belongs to this. */
  part: PartTag = 'pelvis';
  private readonly skinBatch = new SkinBatch();
  private readonly clothBatch = new SkinBatch();
  private readonly place = new Matrix4();
  private readonly helper = new Object3D();
  private readonly paint = new Color();

  /** A joint that moves. Pieces are laid on it as it stands now. */
  bone(name: string, parent: Object3D, at: Place = ORIGIN, turn: Place = ORIGIN, scale: Place = UNSCALED): Bone {
    const bone = attach(new Bone(), parent, at, turn, scale);
    bone.name = `p:${name}`;
    this.bones.push(bone);
    return bone;
  }

  /** Bare skin. */
  skin(piece: BufferGeometry, on: Object3D, at: Place = ORIGIN, turn: Place = ORIGIN): void {
    this.skinBatch.add(piece, this.part, this.placeOn(on, at, turn), this.boneOf(on), this.paint);
  }

  /** Clothes, hair, and whatever else has a colour of its own. */
  wear(piece: BufferGeometry, colour: Color | number, on: Object3D, at: Place = ORIGIN, turn: Place = ORIGIN): void {
    this.clothBatch.add(piece, this.part, this.placeOn(on, at, turn), this.boneOf(on), this.paint.set(colour));
  }

  /** The joints keep the pose that they have now. */
  finish(skin: Material, cloth: Material, skeleton: Skeleton): [skin: SkinnedMesh, cloth: SkinnedMesh] {
    return [this.skinBatch.mesh(skin, skeleton), this.clothBatch.mesh(cloth, skeleton)];
  }

  private placeOn(on: Object3D, at: Place, turn: Place): Matrix4 {
    const { helper, place } = this;
    helper.position.set(...at);
    helper.rotation.set(...turn);
    helper.updateMatrix();
    return place.multiplyMatrices(on.matrixWorld, helper.matrix);
  }

  private boneOf(joint: Object3D): number {
    const index = this.bones.indexOf(joint as Bone);
    if (index < 0) throw new Error('osso fora do esqueleto');
    return index;
  }
}

function attach(bone: Bone, parent: Object3D, at: Place, turn: Place, scale: Place): Bone {
  parent.add(bone);
  bone.position.set(...at);
  bone.rotation.set(...turn);
  bone.scale.set(...scale);
  bone.updateWorldMatrix(false, false);
  return bone;
}
