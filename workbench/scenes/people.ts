// A row of the game's people, as their names make them.
import { runSync } from '@/base/slicedJobs';
import { FIGURE_HIP_M, figureSteps } from '@/cars/figures/buildFigure';
import { dollLookFromSeed } from '@/cars/figures/dollLook';
import { renderFrame } from '@/render/GameRenderer';
import type { Scene } from '../scene';
import { nightStage } from '../scenery/nightStage';

const APART_M = 0.75;

export default {
  about: 'People side by side: count, seed, near (their faces), turn (degrees)',
  reusable: true,
  async show(params) {
    const { renderer } = await nightStage('high');
    const { camera, scene } = renderer;
    const count = params.number('count', 8);
    const near = params.flag('near');
    const looks = Array.from({ length: count }, (_, nth) => dollLookFromSeed(`${params.text('seed', 'ana')}${nth}`));
    const people = looks.map((look) => runSync(figureSteps(look)));
    people.forEach(({ root }, nth) => {
      root.position.set((nth - (count - 1) / 2) * APART_M * (near ? 0.6 : 1), FIGURE_HIP_M, 0);
      root.rotation.y = Math.PI + (params.number('turn', 0) * Math.PI) / 180;
      scene.add(root);
    });
    camera.fov = near ? 30 : 40;
    camera.position.set(0, near ? 1.65 : 1.2, near ? 4.2 : 5.2);
    camera.lookAt(0, near ? 1.5 : 0.9, 0);
    camera.updateProjectionMatrix();
    renderFrame(renderer);
    for (const { dispose, root } of people) {
      root.removeFromParent();
      dispose();
    }
    return looks.map(({ clothing, hair }) => `${clothing} ${hair}`);
  },
} satisfies Scene;
