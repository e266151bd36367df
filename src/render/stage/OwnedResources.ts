/** What a stage has put on the GPU, so that one call frees it all. */
import type { BufferGeometry, Material, Texture } from 'three';

export class OwnedResources {
  readonly geo = new Set<BufferGeometry>();
  readonly mat = new Set<Material>();
  readonly tex = new Set<Texture>();

  dispose(): void {
    for (const resources of [this.geo, this.mat, this.tex]) {
      for (const resource of resources) resource.dispose();
      resources.clear();
    }
  }
}
