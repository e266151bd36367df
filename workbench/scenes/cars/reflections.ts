// The two environment maps on balls of chrome, from polished to rough: the night city above, the showroom below.
import { Mesh, MeshStandardMaterial, OrthographicCamera, SphereGeometry, Scene as World } from 'three';
import { bakeNightEnv, bakeShowroomEnv } from '@/render/surfaces/envMaps';
import type { Scene } from '../../scene';
import { plainRenderer } from '../../stage';

const ROUGHNESS = [0, 0.15, 0.35, 0.7] as const;

export default {
  about: 'The environment maps on chrome balls',
  async show() {
    const engine = plainRenderer();
    const world = new World();
    // The order of this array is the order of the rows: the night map is row 0 at the top, the
    // showroom row 1.
    [await bakeNightEnv(engine), bakeShowroomEnv(engine)].forEach((envMap, row) => {
      ROUGHNESS.forEach((roughness, column) => {
        // Each ball fills a cell of one unit, moved in its geometry: column 2 of row 1 has its
        // centre at 2.5, -1.5. Its radius of 0.46 leaves a gap of 0.08 between neighbours, and z =
        // -2 puts it before the camera.
        const ball = new SphereGeometry(0.46, 48, 32).translate(column + 0.5, -row - 0.5, -2);
        world.add(new Mesh(ball, new MeshStandardMaterial({ envMap, roughness, metalness: 1 })));
      });
    });
    engine.render(
      world,
      new OrthographicCamera(0, ROUGHNESS.length, 0, (-ROUGHNESS.length * innerHeight) / innerWidth),
    );
  },
} satisfies Scene;
