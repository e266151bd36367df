/** What all scenery of the lendas is made with: seeded dice, parts merged or instanced, and an owner that frees them all. */
import {
  type BufferGeometry,
  type CanvasTexture,
  Group,
  InstancedMesh,
  type Material,
  type Matrix4,
  Mesh,
  Object3D,
} from 'three';
import { mergeGeometries } from 'three/addons/utils/BufferGeometryUtils.js';
import { getOrMake } from '@/base/collections/getOrMake';
import { atlasTexture, makeCanvas } from '@/render/textures/canvasTextures';
import { radialTexture } from '@/render/textures/GradTex';
import { ROAD_HALF_WIDTH } from '@/track/tuning';
import { lendaHash } from '../legendSchedule';

/** Where a thing stands in its group; its turn in radians; and its scale, `s` for all axes that have none. */
export interface Placement {
  x: number;
  y: number;
  z: number;
  rx?: number;
  ry?: number;
  rz?: number;
  s?: number;
  sx?: number;
  sy?: number;
  sz?: number;
}

/** A repeatable value in [0, 1) for each name of a choice. */
export type Dice = (...choice: readonly (string | number)[]) => number;

export const seededDice =
  (seed: string): Dice =>
  (...choice) =>
    lendaHash([seed, ...choice].join('|'));

export const sideBy = (roll: number): number => (roll < 0.5 ? -1 : 1);

/** A place beside the road, `offset` metres beyond its edge; side -1 is the left. */
export const roadsideX = (side: number, offset: number): number => side * (ROAD_HALF_WIDTH + offset);

const pose = new Object3D();

/** Valid until the next call. */
export function matrixOf({ x, y, z, rx = 0, ry = 0, rz = 0, s = 1, sx = s, sy = s, sz = s }: Placement): Matrix4 {
  pose.position.set(x, y, z);
  pose.rotation.set(rx, ry, rz);
  pose.scale.set(sx, sy, sz);
  pose.updateMatrix();
  return pose.matrix;
}

interface Disposable {
  dispose(): void;
}

export class PropOwner {
  readonly group = new Group();
  private readonly owned: Disposable[] = [];

  own<Kind extends Disposable>(thing: Kind): Kind {
    this.owned.push(thing);
    return thing;
  }

  dispose(): void {
    this.group.removeFromParent();
    this.group.traverse((object) => {
      if (object instanceof InstancedMesh) object.dispose();
    });
    for (const thing of this.owned) thing.dispose();
    this.owned.length = 0;
  }
}

/** Gathers what stands still into one mesh for each material. */
export class PropMerger {
  private readonly parts = new Map<Material, BufferGeometry[]>();

  add(geometry: BufferGeometry, material: Material, placement: Placement): void {
    const part = geometry.clone().applyMatrix4(matrixOf(placement));
    getOrMake(this.parts, material, () => []).push(part);
  }

  build(owner: PropOwner): void {
    for (const [material, parts] of this.parts) {
      owner.group.add(alwaysDrawn(new Mesh(owner.own(mergeGeometries(parts)), material)));
    }
    this.parts.clear();
  }
}

/** The world bend moves things far from where their bounds say that they are. */
export function alwaysDrawn<Kind extends Object3D>(object: Kind): Kind {
  object.frustumCulled = false;
  return object;
}

export function placeInstances(
  geometry: BufferGeometry,
  material: Material,
  placements: readonly Placement[],
): InstancedMesh {
  const mesh = alwaysDrawn(new InstancedMesh(geometry, material, Math.max(1, placements.length)));
  mesh.count = placements.length;
  placements.forEach((placement, i) => void mesh.setMatrixAt(i, matrixOf(placement)));
  return mesh;
}

const IN_SIGHT_M = { behind: 60, ahead: 420 } as const;

/** Costly things that stand along the road, in their order: only those near the car are drawn, and always the next one. */
export class RoadsideRow {
  readonly mesh: InstancedMesh;
  private first = -1;
  private end = -1;

  constructor(
    geometry: BufferGeometry,
    material: Material,
    private readonly placements: readonly Placement[],
  ) {
    this.mesh = placeInstances(geometry, material, placements);
  }

  /** `travelled` is how far the car has come since the group's origin. */
  update(travelled: number): void {
    const { mesh, placements } = this;
    let first = 0;
    while (first < placements.length - 1 && -placements[first].z < travelled - IN_SIGHT_M.behind) first++;
    let end = first + 1;
    while (end < placements.length && -placements[end].z < travelled + IN_SIGHT_M.ahead) end++;
    end = Math.min(end, placements.length);
    if (first === this.first && end === this.end) return;
    this.first = first;
    this.end = end;
    for (let i = first; i < end; i++) mesh.setMatrixAt(i - first, matrixOf(placements[i]));
    mesh.count = end - first;
    mesh.instanceMatrix.needsUpdate = true;
  }
}

// Lettering and light

/** Centred in a box of the surface, one line below the other. */
export function paintLines(
  context: CanvasRenderingContext2D,
  lines: readonly string[],
  [width, height, top = 0]: readonly [width: number, height: number, top?: number],
): void {
  context.textAlign = 'center';
  context.textBaseline = 'middle';
  lines.forEach((line, i) => void context.fillText(line, width / 2, top + (height / (lines.length + 1)) * (i + 1)));
}

export function textTexture(
  lines: readonly string[],
  [width, height]: readonly [width: number, height: number],
  { ink, paper, font }: { ink: string; paper: string; font: string },
): CanvasTexture {
  const [canvas, context] = makeCanvas(width, height);
  context.fillStyle = paper;
  context.fillRect(0, 0, width, height);
  context.fillStyle = ink;
  context.font = font;
  paintLines(context, lines, [width, height]);
  return atlasTexture(canvas);
}

export const propGlowTexture = () =>
  radialTexture(
    64,
    [
      [0, 'rgba(255, 255, 255, 1)'],
      [0.35, 'rgba(255, 255, 255, 0.35)'],
      [1, 'rgba(255, 255, 255, 0)'],
    ],
    { srgb: false },
  );
