// A row of the game's people, as their names make them, or dressed as players dress their dolls.
import { buildFigure } from '@/cars/figures/buildFigure';
import { type DollLook, dollLookFromSeed } from '@/cars/figures/dollLook';
import { FIGURE_HIP_M, standUp } from '@/cars/figures/legPose';
import { renderFrame } from '@/render/GameRenderer';
import { dressedDolls } from '../../people/dressedDolls';
import type { Scene } from '../../scene';
import { nightStage } from '../../scenery/nightStage';

/**
 * Builds one figure for each look, stands them in a centred row on the night stage, renders a
 * single frame and takes them out again. The looks come from `dressedDolls` if it returns a list,
 * and otherwise from seeds such as `ana0`, `ana1` and so on.
 */
const APART_M = 0.75;

export default {
  about: 'People side by side: count, seed, near (their faces), turn (degrees), dolls=hair|tops|special|masks|details',
  reusable: true,
  async show(params) {
    const { renderer } = await nightStage('high');
    const { camera, scene } = renderer;
    const near = params.flag('near');
    const dolls = dressedDolls(params.text('dolls', ''));
    const seeds = Array.from({ length: params.number('count', 8) }, (_, nth) => `${params.text('seed', 'ana')}${nth}`);
    const looks: readonly DollLook[] = dolls ?? seeds.map((seed) => dollLookFromSeed(seed));
    const people = looks.map((look) => buildFigure(look));
    people.forEach((person, nth) => {
      const { root } = person;
      if (!params.flag('seated')) standUp(person);
      // The row is centred on x = 0. Four people stand at -1.125, -0.375, 0.375 and 1.125 m, and
      // `near` shrinks the step from 0.75 to 0.45 m.
      root.position.set((nth - (looks.length - 1) / 2) * APART_M * (near ? 0.6 : 1), FIGURE_HIP_M, 0);
      root.rotation.y = Math.PI + (params.number('turn', 0) * Math.PI) / 180;
      scene.add(root);
    });
    camera.fov = near ? 30 : 40;
    camera.position.set(0, near ? 1.65 : 1.2, near ? 4.2 : 5.2);
    camera.lookAt(0, near ? 1.5 : 0.9, 0);
    // three.js does not pick up a changed `fov` until the projection matrix is rebuilt.
    camera.updateProjectionMatrix();
    renderFrame(renderer);
    // The frame is already drawn. Figures left in the scene would show up in whatever is rendered
    // from it next.
    for (const { dispose, root } of people) {
      root.removeFromParent();
      dispose();
    }
    return looks.map(({ clothing, hair }) => `${clothing} ${hair}`);
  },
} satisfies Scene;
