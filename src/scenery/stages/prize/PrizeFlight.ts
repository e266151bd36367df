/** What flies out of an opened prize and goes on circling over it: gems, coins, and the badge of an item. */
import {
  CircleGeometry,
  DoubleSide,
  Euler,
  Group,
  InstancedMesh,
  Matrix4,
  Mesh,
  MeshBasicMaterial,
  type Object3D,
  Quaternion,
  RingGeometry,
  Vector3,
  type Vector3Like,
} from 'three';
import { easeOutCubic } from '@/base/easing';
import type { Studio3D } from '@/render/stage/Studio3D';
import { flatten } from '@/render/stage/stageModels';
import type { Templates } from '../openStage';
import type { StageSpec } from '../rewardStage';
import { iconTexture } from '../stageKit';

/**
 * Upper bounds for what is drawn, whatever was won: 500 coins still fly as 20 pieces.
 */
const MOST = { gems: 30, coins: 20 } as const;
const PIECE_SCALE = { gems: 0.62, coins: 0.9 } as const;
const BADGE = { radius: 0.31, ring: 0.02, corners: 8 } as const;
/**
 * A scale of zero collapses a piece to a point, so an instance can wait in the mesh without being
 * seen.
 */
const HIDDEN = new Matrix4().makeScale(0, 0, 0);

interface Swarm {
  mesh: InstancedMesh;
  scale: number;
  /** Turns the second kind away from the first. */
  phase: number;
}

/**
 * Every place is a function of the seconds since the opening, so the caller may jump in time. The
 * vectors, the quaternion and the matrix are scratch space shared by all pieces; `setMatrixAt`
 * copies the result out before the next piece overwrites them.
 */
export class PrizeFlight {
  private readonly swarms: Swarm[] = [];
  private readonly badge: Group | null;
  private readonly at = new Vector3();
  private readonly turn = new Quaternion();
  private readonly size = new Vector3();
  private readonly angles = new Euler();
  private readonly matrix = new Matrix4();

  constructor(
    private readonly stage: Studio3D,
    templates: Templates,
    private readonly spec: StageSpec,
  ) {
    this.addSwarm(templates.get('diamante'), Math.min(MOST.gems, spec.gems ?? 0), PIECE_SCALE.gems);
    this.addSwarm(templates.get('moeda'), Math.min(MOST.coins, spec.coins ?? 0), PIECE_SCALE.coins);
    this.badge = spec.itemSvg ? this.makeBadge(String(spec.itemSvg)) : null;
  }

  /** `seconds` after the prize has opened; `room` is the share of their size that is left as the stage closes. */
  pose(seconds: number, origin: Vector3Like, top: number, room: number): void {
    // Before the opening `seconds` is negative, and `poseSwarm` then keeps its pieces hidden.
    for (const swarm of this.swarms) this.poseSwarm(swarm, seconds, origin, top, room);
    if (!this.badge) return;
    const risen = easeOutCubic(seconds / 0.8);
    this.badge.position.set(origin.x, origin.y + (top + 0.7 - origin.y) * risen, origin.z + 0.1);
    // The scale stays just above zero, because a matrix scaled by zero cannot be inverted.
    this.badge.scale.setScalar(Math.max(0.001, risen * room));
    // The badge faces the viewer by taking over the camera's rotation, so the camera has to be
    // placed before this call in a frame.
    this.badge.quaternion.copy(this.stage.camera.quaternion);
  }

  private addSwarm(template: Object3D | undefined, count: number, scale: number): void {
    // A missing model or a count of zero leaves the swarm out altogether, and the rest of the
    // flight goes on without it.
    const shape = template && count > 0 && flatten(this.stage, template).base;
    if (!shape) return;
    const mesh = new InstancedMesh(shape, this.stage.base, count);
    // Bounds computed while the pieces are still collapsed would not fit them once they fly, and
    // the whole swarm could be culled.
    mesh.frustumCulled = false;
    for (let piece = 0; piece < count; piece++) mesh.setMatrixAt(piece, HIDDEN);
    this.stage.scene.add(mesh);
    this.swarms.push({ mesh, scale, phase: 0.4 * this.swarms.length });
  }

  private poseSwarm(
    { mesh, scale, phase }: Swarm,
    seconds: number,
    from: Vector3Like,
    top: number,
    room: number,
  ): void {
    const { count } = mesh;
    const { calm } = this.spec;
    for (let piece = 0; piece < count; piece++) {
      // The pieces leave one after another: piece 10 starts 0.25 s after the opening, the last of
      // 30 after 0.725 s.
      const since = seconds - 0.025 * piece;
      if (since <= 0) {
        mesh.setMatrixAt(piece, HIDDEN);
        continue;
      }
      const out = easeOutCubic(since / 0.9);
      const angle = (2 * Math.PI * piece) / count + phase + (calm ? 0 : 0.6 * seconds);
      // Three rings, 0.45, 0.61 and 0.77 wide at the end, keep neighbours apart. In a calm scene
      // they stand still there, though each piece's own turn still follows `seconds`.
      const radius = (0.45 + 0.16 * (piece % 3)) * out;
      const height = top + 0.35 + 0.09 * (piece % 4) + (calm ? 0 : 0.02 * Math.sin(2 * seconds + piece));
      // The extra height is zero at both ends of the way, so it bends the path without moving the
      // place of arrival.
      const arc = 0.25 * Math.sin(Math.PI * out);
      this.at.set(
        from.x + Math.cos(angle) * radius,
        from.y + (height - from.y) * out + arc,
        from.z + 0.7 * Math.sin(angle) * radius,
      );
      this.turn.setFromEuler(this.angles.set(0.3, 2.5 * seconds + piece, 0));
      this.size.setScalar(scale * Math.min(1, since / 0.2) * room);
      mesh.setMatrixAt(piece, this.matrix.compose(this.at, this.turn, this.size));
    }
    mesh.instanceMatrix.needsUpdate = true;
  }

  private makeBadge(svg: string): Group {
    const { stage, spec } = this;
    const { radius, ring, corners } = BADGE;
    // Half a corner's step, 22.5 degrees for eight corners, puts a flat edge on top instead of a
    // point.
    const turned = Math.PI / corners;
    const face = stage.mat(new MeshBasicMaterial({ color: 0x0d0b14, fog: false, side: DoubleSide }));
    const rim = stage.mat(new MeshBasicMaterial({ color: spec.color, fog: false }));
    const badge = new Group().add(
      new Mesh(stage.geo(new CircleGeometry(radius, corners, turned)), face),
      new Mesh(stage.geo(new RingGeometry(radius - ring, radius + ring, corners, 1, turned)), rim),
    );
    // The rim overlaps the edge of the face; lying a little in front, it does not flicker against
    // it.
    badge.children[1].position.z = 0.005;
    stage.scene.add(badge);
    // The icon arrives later, and the badge shows a dark face until then. If the stage has closed
    // meanwhile, the texture is freed here instead of being handed to it.
    void iconTexture(svg, spec.color).then((texture) => {
      if (stage.closed) {
        texture.dispose();
        return;
      }
      face.map = stage.tex(texture);
      // The colour multiplies the picture, so it has to turn white for the icon to show as drawn.
      // A material that gains a map needs a new shader, hence `needsUpdate`.
      face.color.setHex(0xffffff);
      face.needsUpdate = true;
      stage.markDirty();
    });
    return badge;
  }
}
