// A box on four wheels with two pipes: all that trails and exhausts need of a car.
import { BoxGeometry, Group, Mesh } from 'three';
import type { TrailCar } from '@/render/trails/TrailFrame';

export function effectCar(): TrailCar {
  const wheels = [-1.3, 1.3].flatMap((z) => [-0.8, 0.8].map((x) => new Group().translateX(x).translateZ(z)));
  const glow = new Mesh(new BoxGeometry(9, 9, 9));
  const reflection = glow.clone();
  const group = new Group().add(new Mesh(new BoxGeometry(1.9, 1.2, 4.4)), glow, reflection, ...wheels);
  const pipes = [-0.5, 0.5].map((x) => ({ x, y: 0.3, z: 2.2, r: 0.05 }));
  return { group, glow, reflection, wheels, wheelR: 0.33, pipes, length: 4.4, width: 1.9 };
}
