/**
 * The meshes of a template as one chunk shows them. Making them is dear, so a chunk that is left behind passes its copy
 * on to the next one of the same template.
 */
import { Group, type Object3D } from 'three';
import { getOrMake } from '@/base/collections/getOrMake';
import { shareWorldMatrix } from '@/render/worldMatrices';
import { sharedCopy } from '@/road/chunk/sharedCopy';
import { b3LayerMatrix } from '@/road/stretches/stretchLayers';
import { TIER } from '@/scenery/chunk/ChunkBuilder';
import type { SplitPlan } from './splitPlans';

/** Its matrix is a shear, which position, rotation and scale cannot express and must not overwrite. */
class LayerGroup extends Group {
  override matrixAutoUpdate = false;

  override updateMatrix(): void {
    this.matrixWorldNeedsUpdate = true;
  }
}

export class TemplateCopy {
  readonly group: Group;
  /** Its meshes by detail tier. */
  readonly tiers: Object3D[][] = Object.values(TIER).map(() => []);
  /** Empty until a plan first moves them. */
  private readonly layers = new Map<string, LayerGroup>();

  constructor(template: Group) {
    this.group = new Group().copy(template, false);
    for (const original of template.children) {
      const mesh = sharedCopy(original);
      this.group.add(mesh);
      shareWorldMatrix(mesh, this.group);
      this.tiers[mesh.userData.lod ?? TIER.always].push(mesh);
    }
  }

  /** Moves each layer of the scenery out to the chunk's real shoulders, and up or down by its altitude. */
  placeLayers(plan: SplitPlan): void {
    if (this.layers.size === 0) this.splitLayers();
    for (const [code, layer] of this.layers) {
      b3LayerMatrix(code, plan, layer.matrix);
      layer.updateMatrix();
    }
  }

  private splitLayers(): void {
    const { group, layers } = this;
    for (const mesh of [...group.children]) {
      const code: string | undefined = mesh.userData.layer;
      if (!code) continue;
      const layer = getOrMake(layers, code, () => new LayerGroup()).add(mesh);
      shareWorldMatrix(mesh, layer);
    }
    for (const layer of layers.values()) group.add(layer);
  }
}
