/** The container that a run has won drops beside the car at the petrol station, into light of its own colour. */
import {
  CylinderGeometry,
  DoubleSide,
  Group,
  type Material,
  Mesh,
  MeshBasicMaterial,
  MeshLambertMaterial,
  type Object3D,
  PlaneGeometry,
  type Texture,
} from 'three';
import { easeOutBack, easeOutCubic } from '@/base/easing';
import { clamp } from '@/base/maths';
import type { ContainerTier } from '@/economy/containers/containerRecords';
import { disposeModel, isGlowMesh, loadModel, mergePieces, meshesOf, plainPiece } from '@/render/stage/modelFiles';
import { OwnedResources } from '@/render/stage/OwnedResources';
import { CX_TIER_COLORS } from '../containerColours';
import { withoutInside } from '../containers/crates';
import { ADDED_LIGHT, glowStripTexture, softGlowTexture } from '../stageKit';
import { CONTAINERS_MODEL_URL } from '../stageOptions';

// biome-ignore format: a table
const STANDS: Readonly<Record<ContainerTier, { scale: number; yaw: number }>> = {
  mochila:   { scale: 2.1,  yaw: 2.4 },
  caixote:   { scale: 1.9,  yaw: 2.4 },
  container: { scale: 1.75, yaw: 2.05 },
  cheio:     { scale: 1.7,  yaw: 2.05 },
};
/** In the station's frame. */
const SPOT = { x: -2.6, z: -0.4 } as const;
const FALL = { fromM: 6, seconds: 0.75, dip: 0.06, dipS: 0.25 } as const;
const LIGHT = { poolM: 5, shaftM: 5.2, shaftWide: 1.5, shaftOpacity: 0.42, seconds: 0.6 } as const;
const LAYOUT = { position: [0, 0, 0], color: [1, 1, 1] } as const;

interface ContainerHost {
  prepare(object: Object3D): Promise<void>;
  calm(): boolean;
}

interface Standing {
  r: ContainerTier;
  /** Holds all three, and is hidden until they can be drawn. */
  root: Group;
  model: Group;
  pool: MeshBasicMaterial;
  shaft: MeshBasicMaterial;
  own: OwnedResources;
  /** Seconds since it appeared; -1 until then. */
  t: number;
}

export class ResultContainer {
  /** What was asked for last, and what is still to be had of it. */
  private asked: ContainerTier | null = null;
  wanted: ContainerTier | null = null;
  private standing: Standing | null = null;
  private kinds: Map<string, Object3D> | null = null;
  private loading = false;

  constructor(private readonly host: ContainerHost) {}

  get shown(): ContainerTier | null {
    return this.standing?.r ?? null;
  }

  /** May be asked every step: the same one comes once. */
  show(kind: ContainerTier): void {
    if (kind !== this.asked) this.asked = this.wanted = kind;
  }

  /** One that could not be had may be asked for anew. */
  tryAgain(): void {
    if (!this.wanted) this.asked = null;
  }

  /** Every step while the station is up. */
  frame(station: Group, dt: number): void {
    const { wanted, standing } = this;
    if (wanted !== this.shown) {
      if (standing) this.remove();
      if (wanted) void this.place(wanted, station);
    }
    if (!standing || standing !== this.standing || standing.t < 0) return;
    standing.t += dt;
    pose(standing, this.host.calm());
  }

  clear(): void {
    this.asked = this.wanted = null;
    this.remove();
  }

  dispose(): void {
    this.clear();
    for (const kind of this.kinds?.values() ?? []) disposeModel(kind);
    this.kinds = null;
  }

  private async place(r: ContainerTier, station: Group): Promise<void> {
    if (this.loading) return;
    if (!this.kinds) {
      await this.load();
      // The next frame places whatever is wanted by then.
      return;
    }
    const kind = this.kinds.get(r);
    if (!kind) {
      this.wanted = null;
      return;
    }
    const standing = build(r, kind);
    this.standing = standing;
    station.add(standing.root);
    await this.host.prepare(standing.root);
    if (this.standing !== standing) return;
    standing.t = 0;
    pose(standing, this.host.calm());
    standing.root.visible = true;
  }

  private async load(): Promise<void> {
    this.loading = true;
    try {
      const model = await loadModel(CONTAINERS_MODEL_URL);
      const [wanted, others] = [new Map<string, Object3D>(), [] as Object3D[]];
      for (const node of model.children) {
        if (Object.hasOwn(STANDS, node.name)) wanted.set(node.name, node);
        else others.push(node);
      }
      for (const node of others) disposeModel(node);
      this.kinds = wanted;
    } catch {
      // It was announced in words too, and the next time that the station comes up tries again.
      this.wanted = null;
    } finally {
      this.loading = false;
    }
  }

  private remove(): void {
    this.standing?.root.removeFromParent();
    this.standing?.own.dispose();
    this.standing = null;
  }
}

function build(r: ContainerTier, kind: Object3D): Standing {
  const own = new OwnedResources();
  const color = CX_TIER_COLORS[r];
  const { scale, yaw } = STANDS[r];
  const model = new Group();
  model.name = `premio-${r}`;
  model.scale.setScalar(scale);
  model.rotation.y = yaw;
  model.position.set(SPOT.x, 0, SPOT.z);
  const paint = new MeshLambertMaterial({ vertexColors: true, flatShading: true });
  const lamps = new MeshBasicMaterial({ vertexColors: true, color, fog: false });
  for (const [material, glows] of [
    [paint, false],
    [lamps, true],
  ] as const) {
    const shape = flattened(kind, glows);
    own.mat.add(material);
    if (!shape) continue;
    own.geo.add(shape);
    model.add(new Mesh(shape, material));
  }

  const light = (map: Texture, options = {}): MeshBasicMaterial => {
    own.tex.add(map);
    const look = {
      map,
      color,
      opacity: 0,
      ...ADDED_LIGHT,
      fog: false,
    };
    const material = new MeshBasicMaterial({ ...look, ...options });
    own.mat.add(material);
    return material;
  };
  const pool = light(softGlowTexture());
  const shaft = light(glowStripTexture(), { side: DoubleSide });
  const root = new Group().add(model, poolMesh(own, pool), shaftMesh(own, shaft));
  root.visible = false;
  return { r, root, model, pool, shaft, own, t: -1 };
}

/** Its painted parts, or its lamps, as one shape in the container's own frame. */
function flattened(kind: Object3D, glows: boolean) {
  const outside = withoutInside(kind);
  outside.position.set(0, 0, 0);
  outside.updateMatrixWorld(true);
  const meshes = meshesOf(outside).filter((mesh) => isGlowMesh(mesh) === glows);
  return mergePieces(meshes.map(({ geometry, matrixWorld }) => plainPiece(geometry, LAYOUT, matrixWorld)));
}

function poolMesh(own: OwnedResources, material: Material): Mesh {
  const shape = new PlaneGeometry(LIGHT.poolM, LIGHT.poolM).rotateX(-Math.PI / 2);
  own.geo.add(shape);
  const pool = new Mesh(shape, material);
  pool.position.set(SPOT.x, 0.02, SPOT.z);
  pool.renderOrder = 2;
  return pool;
}

function shaftMesh(own: OwnedResources, material: Material): Mesh {
  const shape = new CylinderGeometry(0.22, 0.95, 1, 18, 1, true).translate(0, -0.5, 0);
  own.geo.add(shape);
  const shaft = new Mesh(shape, material);
  shaft.position.set(SPOT.x, LIGHT.shaftM, SPOT.z);
  shaft.scale.set(LIGHT.shaftWide, LIGHT.shaftM, LIGHT.shaftWide);
  shaft.renderOrder = 3;
  return shaft;
}

/** The container falls, gives a little as it lands, and its light comes up. With reduced motion it stands there. */
function pose({ r, model, pool, shaft, t }: Standing, calm: boolean): void {
  const landed = calm ? t : t - FALL.seconds;
  model.position.y = calm ? 0 : FALL.fromM * (1 - easeOutCubic(t / FALL.seconds));
  const dip = !calm && landed > 0 && landed < FALL.dipS ? FALL.dip * Math.sin((Math.PI * landed) / FALL.dipS) : 0;
  model.scale.y = STANDS[r].scale * (1 - dip);
  const lit = clamp(landed / LIGHT.seconds, 0, 1);
  pool.opacity = lit > 0 ? Math.min(1, easeOutBack(lit)) : 0;
  shaft.opacity = LIGHT.shaftOpacity * lit;
}
