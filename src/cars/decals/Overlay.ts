/** A thin mesh that lies on a car's body and can be replaced in place: its stickers, or its stripes. */
import { BufferGeometry, Group, type Material, Mesh } from 'three';

export abstract class Overlay {
  readonly mesh: Mesh;
  /** The levels of detail hide this, so that they never contend with a mesh that shows itself when it is built. */
  readonly holder = new Group();
  /** The car has been disposed. */
  dead = false;
  /** Changed in place: whoever has put the list aside for an effect gets the current materials back. */
  private readonly materials: Material[] = [];

  constructor(name: string) {
    this.mesh = Object.assign(new Mesh(this.watched(new BufferGeometry()), this.materials), {
      name,
      renderOrder: 1,
      visible: false,
    });
    this.holder.add(this.mesh);
  }

  /** Answers whether there is anything to draw. */
  install(geometry: BufferGeometry, materials: readonly Material[]): boolean {
    const old = this.mesh.geometry;
    this.mesh.geometry = this.watched(geometry);
    old.dispose();
    this.materials.splice(0, Infinity, ...materials);
    return Boolean(geometry.index?.count);
  }

  /** Gives back what is shared with other cars. */
  protected abstract release(): void;

  /** A car is disposed by its geometries, and this is how the overlay learns of it. */
  private watched(geometry: BufferGeometry): BufferGeometry {
    geometry.addEventListener('dispose', () => {
      if (geometry !== this.mesh.geometry) return;
      this.dead = true;
      this.release();
    });
    return geometry;
  }
}
