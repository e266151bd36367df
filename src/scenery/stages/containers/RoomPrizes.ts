/** What floats out of a container: coins, the badge of the item that was won, or the coins round the badge. */
import {
  DoubleSide,
  Float32BufferAttribute,
  Group,
  type Mesh,
  MeshBasicMaterial,
  type Object3D,
  type Texture,
} from 'three';
import type { RoomPrize } from '@/economy/containers/ContainersPanel';
import { isUnderName, meshesOf } from '@/render/stage/modelFiles';
import type { Studio3D } from '@/render/stage/Studio3D';
import { glowMaterial } from '@/render/stage/stageModels';
import type { Templates } from '../openStage';
import { ADDED_LIGHT, iconTexture } from '../stageKit';

/**
 * The count follows `itemSvg`, not the badge that was really made, so without the `emblema`
 * template five coins float alone.
 */
const COINS = { alone: 7, withBadge: 5 } as const;

/**
 * The root starts hidden and without a parent, so the owner has to place it, show it and call
 * `pose` for each picture. It should hang in the scene before the icon is ready, because an icon
 * that finds no parent is thrown away.
 */
export class RoomPrizes {
  readonly root = new Group();
  private readonly coins: Object3D[] = [];
  private readonly badge: Object3D | null = null;
  /** The badge's own. */
  private readonly materials: MeshBasicMaterial[] = [];

  constructor(
    private readonly stage: Studio3D,
    templates: Templates,
    { gold, itemSvg }: RoomPrize,
    colour: string,
    waiting: Texture,
  ) {
    const coin = templates.get('moeda');
    const count = itemSvg ? COINS.withBadge : COINS.alone;
    // Clones share shape and material with the template, so `remove` has nothing to free for the
    // coins.
    if (gold && coin) for (let n = 0; n < count; n++) this.coins.push(coin.clone(true));
    const medal = templates.get('emblema');
    if (itemSvg && medal) this.badge = this.makeBadge(medal.clone(true), itemSvg, colour, waiting);
    for (const part of [...this.coins, this.badge]) if (part) this.root.add(part);
    this.root.visible = false;
  }

  /** `seconds` after they have appeared; `out` is how far they have come. */
  pose(seconds: number, out: number): void {
    const { badge, coins } = this;
    // Coins circle on a flattened ring: round a badge 0.62 wide and 0.62 × 0.45 ≈ 0.28 deep. With
    // `out` at 0 they all sit in the middle.
    const [radius, depth] = badge ? [0.62, 0.45] : [0.3, 0.6];
    for (let n = 0; n < coins.length; n++) {
      const angle = (2 * Math.PI * n) / coins.length + 0.9 * seconds;
      // Seven coins alone are staggered from −0.03 for the first to +0.03 for the last, and each
      // bobs by 0.05 on top of that.
      const height = badge ? 0 : 0.05 * Math.sin(2 * seconds + n) + (n - 3) * 0.01;
      coins[n].position.set(Math.cos(angle) * radius * out, height, Math.sin(angle) * radius * out * depth);
      coins[n].rotation.y = 2.2 * seconds + n;
    }
    if (!badge) return;
    badge.rotation.y = 0.35 * Math.sin(1.1 * seconds);
    badge.position.y = 0.03 * Math.sin(1.7 * seconds);
  }

  /** Off the stage, with what only this prize had. */
  remove(waiting: Texture): void {
    const { own } = this.stage;
    this.root.removeFromParent();
    // `splice(0)` empties the list, so a second call frees nothing twice.
    for (const material of this.materials.splice(0)) {
      const { map } = material;
      // The waiting picture is shared and has to outlive this prize. Only an icon that the stage
      // still lists as its own is disposed.
      if (map && map !== waiting && own.tex.delete(map)) map.dispose();
      own.mat.delete(material);
      material.dispose();
    }
  }

  private makeBadge(medal: Object3D, svg: string, colour: string, waiting: Texture): Object3D {
    const { stage } = this;
    const light = { ...ADDED_LIGHT, side: DoubleSide, fog: false };
    const face = stage.mat(new MeshBasicMaterial({ ...light, map: waiting }));
    const rim = glowMaterial(stage, colour);
    this.materials.push(face, rim);
    for (const mesh of meshesOf(medal)) {
      // Parts in the stage's base material keep it; only the face and the remaining parts get
      // materials of this badge.
      if (isUnderName(mesh, 'emblema_face')) {
        mesh.material = face;
        spreadPicture(mesh);
      } else if (mesh.material !== stage.base) mesh.material = rim;
    }
    // The colour has to be written like `#ff8000`: the first character is dropped and the rest
    // read as hexadecimal.
    void iconTexture(svg, Number.parseInt(colour.slice(1), 16)).then((texture) => {
      // The icon may arrive after the stage has closed or the prize has gone. Nobody would free it
      // then, so it is disposed here.
      if (stage.closed || !this.root.parent) {
        texture.dispose();
        return;
      }
      // The face has had a map from the start, so swapping it needs no new shader.
      face.map = stage.tex(texture);
      stage.markDirty();
    });
    return medal;
  }
}

/** The model files carry no texture coordinates: the picture fills the face from edge to edge. */
function spreadPicture({ geometry }: Mesh): void {
  // Clones share this geometry, so the first badge writes the coordinates and later ones stop
  // here.
  if (geometry.hasAttribute('uv')) return;
  const { position } = geometry.attributes;
  geometry.computeBoundingBox();
  const box = geometry.boundingBox;
  if (!box) return;
  const uv = new Float32BufferAttribute(2 * position.count, 2);
  for (let vertex = 0; vertex < position.count; vertex++) {
    // In a box from −0.5 to 0.5, a vertex at x = 0.25 gets u = 0.75. The face has to extend in
    // both x and y, or this divides by zero.
    uv.setXY(
      vertex,
      (position.getX(vertex) - box.min.x) / (box.max.x - box.min.x),
      (position.getY(vertex) - box.min.y) / (box.max.y - box.min.y),
    );
  }
  geometry.setAttribute('uv', uv);
}
