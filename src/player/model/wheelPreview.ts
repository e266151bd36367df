/** Moves the wheels of a built model while the player drags a slider, which is far too often for a rebuild. */
import { MathUtils, Mesh } from 'three';
import type { BuiltCar } from '@/cars/build/builtCar';
import { offsetAmount } from '@/cars/wheels/wheelFit';

export function previewSpacer({ spacer, wheels }: BuiltCar, offset: number): void {
  const widthM = offsetAmount(offset, spacer.max);
  const changeM = widthM - spacer.now;
  spacer.now = widthM;
  for (const { position } of wheels) position.x += Math.sign(position.x) * changeM;
  // The four calipers are merged into one mesh, so they can only be moved vertex by vertex.
  spacer.calipers?.traverse((mesh) => {
    if (!(mesh instanceof Mesh)) return;
    const positions = mesh.geometry.getAttribute('position');
    for (let i = 0; i < positions.count; i++)
      positions.setX(i, positions.getX(i) + Math.sign(positions.getX(i)) * changeM);
    positions.needsUpdate = true;
  });
}

/** `liftM` keeps the edge of the tilted tyre on the road. */
export function previewCamber({ wheelR, wheels }: BuiltCar, degrees: number, liftM: number): void {
  for (const { position, rotation } of wheels) {
    rotation.order = 'YZX';
    rotation.z = Math.sign(position.x) * degrees * MathUtils.DEG2RAD;
    position.y = wheelR + liftM;
  }
}
