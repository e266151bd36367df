/**
 * A person while they are put together: pieces are laid on joints, and end up in two skinned meshes, one of skin and
 * one of everything else. Each vertex follows one bone, so a pose costs nothing but the bones' matrices.
 */
import {
  Bone,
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
  Uint8BufferAttribute,
  Vector3,
} from 'three';

export type Place = readonly [x: number, y: number, z: number];

const ORIGIN: Place = [0, 0, 0];
const FULL_WEIGHT = 255;

class SkinBatch {
  private readonly positions: number[] = [];
  private readonly normals: number[] = [];
  private readonly colours: number[] = [];
  private readonly bones: number[] = [];
  private readonly indices: number[] = [];
  private readonly point = new Vector3();
  private readonly turn = new Matrix3();

  /** Uses the piece up. */
  add(piece: BufferGeometry, place: Matrix4, bone: number, { r, g, b }: Color): void {
    const { positions, normals, colours, bones, indices, point } = this;
    const first = bones.length;
    const { position, normal } = piece.attributes;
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
      .setAttribute('skinIndex', new Uint8BufferAttribute(fourEach(bones), 4))
      .setAttribute('skinWeight', new Uint8BufferAttribute(fourEach(bones.map(() => FULL_WEIGHT)), 4, true))
      .setIndex(indices);
    if (material.vertexColors) geometry.setAttribute('color', new Float32BufferAttribute(colours, 3));
    const mesh = new SkinnedMesh(geometry, material);
    mesh.frustumCulled = false;
    mesh.bind(skeleton);
    return mesh;
  }
}

function fourEach(values: readonly number[]): number[] {
  return values.flatMap((value) => [value, 0, 0, 0]);
}

export class FigureDraft {
  readonly bones: Bone[] = [];
  private readonly spots: Object3D[] = [];
  private readonly skinBatch = new SkinBatch();
  private readonly clothBatch = new SkinBatch();
  private readonly place = new Matrix4();
  private readonly helper = new Object3D();
  private readonly paint = new Color();

  /** A joint that moves. */
  bone(parent: Object3D, at: Place): Bone {
    const bone = new Bone();
    this.bones.push(bone);
    return attach(bone, parent, at);
  }

  /** A place on a joint, around which pieces are laid. It is gone when the figure is done. */
  spot(parent: Object3D, at: Place, turn: Place = ORIGIN, scale: Place = [1, 1, 1]): Object3D {
    const spot = new Object3D();
    spot.rotation.set(...turn);
    spot.scale.set(...scale);
    this.spots.push(spot);
    return attach(spot, parent, at);
  }

  /** Bare skin. */
  skin(piece: BufferGeometry, on: Object3D, at: Place = ORIGIN, turn: Place = ORIGIN): void {
    this.skinBatch.add(piece, this.placeOn(on, at, turn), this.boneOf(on), this.paint);
  }

  /** Clothes, hair, and whatever else has a colour of its own. */
  wear(piece: BufferGeometry, colour: Color | number, on: Object3D, at: Place = ORIGIN, turn: Place = ORIGIN): void {
    this.clothBatch.add(piece, this.placeOn(on, at, turn), this.boneOf(on), this.paint.set(colour));
  }

  /** The joints keep the pose that they have now. */
  finish(skin: Material, cloth: Material, skeleton: Skeleton): [skin: SkinnedMesh, cloth: SkinnedMesh] {
    for (const spot of this.spots) spot.removeFromParent();
    return [this.skinBatch.mesh(skin, skeleton), this.clothBatch.mesh(cloth, skeleton)];
  }

  private placeOn(on: Object3D, at: Place, turn: Place): Matrix4 {
    const { helper, place } = this;
    helper.position.set(...at);
    helper.rotation.set(...turn);
    helper.updateMatrix();
    return place.multiplyMatrices(on.matrixWorld, helper.matrix);
  }

  private boneOf(joint: Object3D | null): number {
    let on = joint;
    while (on && !(on instanceof Bone)) on = on.parent;
    return on ? this.bones.indexOf(on) : 0;
  }
}

function attach<Joint extends Object3D>(joint: Joint, parent: Object3D, at: Place): Joint {
  parent.add(joint);
  joint.position.set(...at);
  joint.updateWorldMatrix(false, false);
  return joint;
}
