/** The containers as the hall shows them: how each tier stands in its bay, and which of its parts move. */
import { Group, Mesh, type MeshBasicMaterial, type Object3D } from 'three';
import { getOrMake } from '@/base/collections/getOrMake';
import type { ContainerTier } from '@/economy/containers/containerRecords';
import type { Studio3D } from '@/render/stage/Studio3D';
import { flatten, glowMaterial } from '@/render/stage/stageModels';
import { CX_TIER_COLORS } from '../containerColours';
import type { Templates } from '../openStage';

interface CrateLook {
  /** In its bay. */
  x: number;
  yaw: number;
  scale: number;
  /** Of its lamps, while it is closed. */
  glow: number;
  /** Before it opens: for how long it shakes, and how far, in radians. */
  shakeS: number;
  shake: number;
  /** Where its light comes out: at this x of its end, or at the top. */
  doorX: number | null;
  lidTurn: number;
  latchTurn: number;
}

// biome-ignore format: a table
export const CRATES: Readonly<Record<ContainerTier, CrateLook>> = {
  mochila:   { x: 0,     yaw: 0.12,  scale: 1.3, glow: 0.45, shakeS: 0.35, shake: 0.02,  doorX: null, lidTurn: -1.75, latchTurn: -1.25 },
  caixote:   { x: 0,     yaw: -0.18, scale: 1,   glow: 0.45, shakeS: 0.6,  shake: 0.03,  doorX: null, lidTurn: -1.95, latchTurn: -1.5 },
  container: { x: -0.12, yaw: -0.62, scale: 1,   glow: 0.45, shakeS: 0.95, shake: 0.045, doorX: 0.78, lidTurn: 0,     latchTurn: 0 },
  cheio:     { x: -0.12, yaw: -0.62, scale: 1,   glow: 0.75, shakeS: 1.35, shake: 0.065, doorX: 0.84, lidTurn: 0,     latchTurn: 0 },
};
/** The pallet's top. */
export const CRATE_Y = 0.12;
const DOORS = { turn: 2.05, latchTurn: 1.35 } as const;
/** What lies inside is left out of a closed container. */
const INSIDE = '_dentro';

export interface Crate {
  root: Group;
  /** The closed container as two meshes at most. */
  closed: Mesh[];
  /** Of its lamps, and its own: each bay shines by itself. */
  glow: MeshBasicMaterial;
}

export interface MovingPart {
  node: Object3D;
  axis: 'x' | 'y';
  turn: number;
}

export function restGlow({ glow }: Crate, tier: ContainerTier): void {
  glow.color.set(CX_TIER_COLORS[tier]).multiplyScalar(CRATES[tier].glow);
}

/** A copy of a container's model that is never opened. */
export function withoutInside(template: Object3D): Object3D {
  const outside = template.clone(true);
  outside.remove(...outside.children.filter(({ name }) => name.endsWith(INSIDE)));
  return outside;
}

/** Makes crates of the model file's templates. Each tier is merged once. */
export class CrateMaker {
  private readonly shapes = new Map<ContainerTier, ReturnType<typeof flatten>>();

  constructor(
    private readonly stage: Studio3D,
    readonly templates: Templates,
  ) {}

  /** Null for a tier that this version of the game has no model of. */
  make(tier: ContainerTier): Crate | null {
    const template = this.templates.get(tier);
    if (!template) return null;
    const { x, yaw, scale } = CRATES[tier];
    const { base, glow: lamps } = this.shapeOf(tier, template);
    const glow = glowMaterial(this.stage);
    const closed = [base && new Mesh(base, this.stage.base), lamps && new Mesh(lamps, glow)].filter((mesh) => !!mesh);
    const root = new Group().add(...closed);
    root.position.set(x, CRATE_Y, 0);
    root.rotation.y = yaw;
    root.scale.setScalar(scale);
    const crate = { root, closed, glow };
    restGlow(crate, tier);
    return crate;
  }

  /** The container with all its parts, to be opened in the place of the closed one. */
  rig(tier: ContainerTier, { glow }: Crate): Object3D {
    const rig = this.templates.get(tier)?.clone(true) ?? new Group();
    rig.traverse((node) => {
      if (node instanceof Mesh && node.material !== this.stage.base) node.material = glow;
    });
    return rig;
  }

  free({ glow }: Crate): void {
    this.stage.own.mat.delete(glow);
    glow.dispose();
  }

  private shapeOf(tier: ContainerTier, template: Object3D): ReturnType<typeof flatten> {
    return getOrMake(this.shapes, tier, () => flatten(this.stage, withoutInside(template)));
  }
}

/** Latches spring first, then lids and doors swing. */
export function movingParts(rig: Object3D, tier: ContainerTier): { latches: MovingPart[]; lids: MovingPart[] } {
  const { lidTurn, latchTurn } = CRATES[tier];
  const [latches, lids]: [MovingPart[], MovingPart[]] = [[], []];
  rig.traverse((node) => {
    const { name } = node;
    const latch = /_trava_([ed]?)\d$/.exec(name);
    if (latch?.[1] === '') latches.push({ node, axis: 'x', turn: latchTurn });
    else if (latch) latches.push({ node, axis: 'y', turn: latch[1] === 'e' ? DOORS.latchTurn : -DOORS.latchTurn });
    else if (name.endsWith('_tampa')) lids.push({ node, axis: 'x', turn: lidTurn });
    else if (name.endsWith('_porta_e')) lids.push({ node, axis: 'y', turn: -DOORS.turn });
    else if (name.endsWith('_porta_d')) lids.push({ node, axis: 'y', turn: DOORS.turn });
  });
  return { latches, lids };
}
