/**
 * A car that is ridden along in may be far up the road, where the world is bent aside. The camera goes along with the
 * bend, but what is in sight is judged without it, and the car would vanish from around it.
 */
import type { Object3D } from 'three';
import type { BuiltCar } from '@/cars/build/builtCar';

function neverCull(object: Object3D): void {
  object.frustumCulled = false;
}

export class UnculledCar {
  private group: Object3D | null = null;
  private readonly changed: Object3D[] = [];

  /** In every frame of the ride: people and things get into the cabin, and the car's model may change. */
  apply(cabin: Object3D, { group }: BuiltCar): void {
    cabin.traverse(neverCull);
    if (group === this.group) return;
    this.restore();
    this.group = group;
    group.traverse((object) => {
      if (object.frustumCulled) this.changed.push(object);
    });
    this.changed.forEach(neverCull);
  }

  /** The cabin is thrown away after the ride; the car drives on. */
  restore(): void {
    this.group = null;
    for (const object of this.changed.splice(0)) object.frustumCulled = true;
  }
}
