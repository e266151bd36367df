/** What every bay has (marking, pallet, lamp and light on the floor), each drawn once for all bays together. */
import {
  type BufferGeometry,
  Color,
  InstancedMesh,
  type Material,
  Matrix4,
  MeshBasicMaterial,
  type Object3D,
  PlaneGeometry,
  Vector3,
} from 'three';
import type { BayDescriptor } from '@/economy/containers/ContainersPanel';
import type { ContainerTier } from '@/economy/containers/containerRecords';
import { isUnderName, meshesOf } from '@/render/stage/modelFiles';
import type { Studio3D } from '@/render/stage/Studio3D';
import { stageMarks } from '@/render/stage/stageMarks';
import { CX_TIER_COLORS } from '../containerColours';
import { ADDED_LIGHT, softGlowTexture } from '../stageKit';
import { lampBeamMaterial, lampBeamShape } from './lampBeam';

/**
 * Each instanced mesh reserves this many places, and `sync` ignores the bays after them.
 */
export const MAX_BAYS = 8;

const EMPTY = { mark: 0x4a4458, pool: 0x6a5a8a } as const;
const LAMP = { bulb: 0xffe3b0, halo: 0xffcf8a, haloY: 2.36, beamY: 2.4 } as const;
const POOL_SIZE = 2.6;
const MARK_SHARE = { ready: 1, empty: 0.8, other: 0.55 } as const;
/**
 * A ready bay swings between 0.8 − 0.15 = 0.65 and 0.8 + 0.15 = 0.95 of its colour, or stays at
 * 0.9 when nothing may pulse.
 */
const POOL_SHARE = { ready: 0.9, pulseFrom: 0.8, pulse: 0.15, pulseRate: 1.6, empty: 0.45, other: 0.6 } as const;
/**
 * Scaled to nothing, an instance draws no pixels but keeps its index, so instance n stays bay n in
 * every part.
 */
const HIDDEN = new Matrix4().makeScale(0, 0, 0);

/** `mark` and `pool` are coloured by bay. */
type PartKind = 'plain' | 'mark' | 'pool';

interface BayPart {
  mesh: InstancedMesh;
  /** Its place in a bay. */
  local: Matrix4;
  lamp: boolean;
  kind: PartKind;
}

export interface InstancedBay {
  group: Object3D;
  r: ContainerTier | null;
  state: BayDescriptor['state'];
  phase: number;
  shown: boolean;
  /** The lamp would hang before the camera. */
  noLamp: boolean;
}

interface Lighting {
  lamps: boolean;
  /** Being opened: its lamp goes out. */
  noLampOver?: InstancedBay;
  /** Nothing pulses. */
  still: boolean;
}

/**
 * A shape is scaled first, then turned about x, then moved. For a square laid flat, `up` therefore
 * becomes its depth along the floor.
 */
const placed = (y: number, z: number, turn: number, x: number, up: number): Matrix4 =>
  new Matrix4()
    .makeTranslation(0, y, z)
    .multiply(new Matrix4().makeRotationX(turn))
    .scale(new Vector3(x, up, x));

/**
 * Each part of the template becomes one instanced mesh in the scene, and so do the light pool, the
 * halo and the beam. Nothing follows the bays by itself: after a bay moves or changes, `sync` has
 * to run again.
 */
export class BayInstances {
  private readonly parts: BayPart[] = [];
  private readonly matrix = new Matrix4();
  private readonly colour = new Color();

  constructor(
    private readonly stage: Studio3D,
    template: Object3D,
  ) {
    this.addModel(template);
    this.addLight();
  }

  sync(bays: readonly InstancedBay[], { lamps, noLampOver, still }: Lighting): void {
    const count = Math.min(MAX_BAYS, bays.length);
    for (const { mesh, local, lamp, kind } of this.parts) {
      mesh.count = count;
      for (let n = 0; n < count; n++) {
        const bay = bays[n];
        // Hiding a bay drops all its parts; the lamp conditions drop only the parts marked `lamp`,
        // so marking and pallet stay.
        if (!bay.shown || (lamp && (!lamps || bay.noLamp || bay === noLampOver))) {
          mesh.setMatrixAt(n, HIDDEN);
          continue;
        }
        // The bay's parents are brought up to date too, since the matrix is read here, before the
        // renderer would do it.
        bay.group.updateWorldMatrix(true, false);
        mesh.setMatrixAt(n, this.matrix.multiplyMatrices(bay.group.matrixWorld, local));
        if (kind !== 'plain') mesh.setColorAt(n, this.colourOf(bay, kind, still));
      }
      mesh.instanceMatrix.needsUpdate = true;
      if (mesh.instanceColor) mesh.instanceColor.needsUpdate = true;
    }
    this.stage.markDirty();
  }

  /**
   * Answers the shared `colour` object, so the result has to be used before the next call.
   * `setColorAt` copies it at once.
   */
  private colourOf({ r, state, phase }: InstancedBay, kind: 'mark' | 'pool', still: boolean): Color {
    this.colour.set(r ? (CX_TIER_COLORS[r] ?? EMPTY[kind]) : EMPTY[kind]);
    const known = state === 'ready' || state === 'empty' ? state : 'other';
    if (kind === 'mark') return this.colour.multiplyScalar(MARK_SHARE[known]);
    const { pulseFrom, pulse, pulseRate } = POOL_SHARE;
    const pulses = known === 'ready' && !still;
    // At `phase` 0 the sine is 0, so a pulsing pool starts at 0.8 of the tier's colour.
    return this.colour.multiplyScalar(pulses ? pulseFrom + pulse * Math.sin(pulseRate * phase) : POOL_SHARE[known]);
  }

  private addModel(template: Object3D): void {
    const { stage } = this;
    // Left white, so that the bay's colour alone tints the painted vertices of the marking.
    const paint = stage.mat(new MeshBasicMaterial({ vertexColors: true }));
    const bulb = stage.mat(new MeshBasicMaterial({ vertexColors: true, color: LAMP.bulb }));
    template.updateWorldMatrix(true, true);
    // Takes the template's own place out of each mesh's matrix, leaving where the part lies within
    // a bay.
    const toBay = template.matrixWorld.clone().invert();
    for (const mesh of meshesOf(template)) {
      const local = toBay.clone().multiply(mesh.matrixWorld);
      const lamp = isUnderName(mesh, 'vaga_lampada');
      if (isUnderName(mesh, 'vaga_marca')) this.add(mesh.geometry, paint, local, { kind: 'mark' });
      else this.add(mesh.geometry, mesh.material === stage.base ? stage.base : bulb, local, { lamp });
    }
  }

  private addLight(): void {
    const { stage } = this;
    const map = stage.tex(softGlowTexture());
    const square = stage.geo(new PlaneGeometry(1, 1));
    const light = { ...ADDED_LIGHT, map, fog: false };
    const pool = stage.mat(new MeshBasicMaterial(light));
    const halo = stage.mat(new MeshBasicMaterial({ ...light, color: LAMP.halo }));
    // Lifted slightly so that it does not flicker against the floor, and drawn before halo and
    // beam.
    this.add(square, pool, placed(0.012, 0, -Math.PI / 2, POOL_SIZE, POOL_SIZE), { kind: 'pool' }).renderOrder = 1;
    this.add(square, halo, placed(LAMP.haloY, 0.02, 0, 0.75, 0.6), { lamp: true }).renderOrder = 2;
    // The beam's shape is one metre high and hangs from its origin, so at height 2.4 and stretched
    // by 2.4 it ends exactly at 0.
    const hanging = placed(LAMP.beamY, 0, 0, 1, LAMP.beamY);
    const beam = this.add(stage.geo(lampBeamShape()), lampBeamMaterial(stage), hanging, { lamp: true });
    beam.renderOrder = 2;
    stageMarks(beam).noBloom = true;
  }

  private add(
    shape: BufferGeometry,
    material: Material,
    local: Matrix4,
    { kind = 'plain', lamp = false }: Partial<Pick<BayPart, 'kind' | 'lamp'>>,
  ): InstancedMesh {
    const mesh = new InstancedMesh(shape, material, MAX_BAYS);
    // Nothing is drawn until the first `sync`.
    mesh.count = 0;
    // Culling would test one sphere for all instances, which does not follow later matrix changes,
    // so visible bays could vanish.
    mesh.frustumCulled = false;
    // The shade hangs between the key light and the crate.
    stageMarks(mesh).noShadow = lamp;
    // Three.js creates the colour buffer at the first `setColorAt`. Filling it here means it
    // exists before the first drawing, even if every bay is hidden then.
    if (kind !== 'plain') for (let n = 0; n < MAX_BAYS; n++) mesh.setColorAt(n, this.colour.setHex(0xffffff));
    this.stage.scene.add(mesh);
    this.parts.push({ mesh, local, lamp, kind });
    return mesh;
  }
}
