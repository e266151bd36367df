// A row of the game's people, as their names make them, or dressed as players dress their dolls.
import { buildFigure } from '@/cars/figures/buildFigure';
import { type DollLook, dollLookFromSeed } from '@/cars/figures/dollLook';
import { FIGURE_HIP_M, standUp } from '@/cars/figures/legPose';
import { renderFrame } from '@/render/GameRenderer';
import { avatarToDollLook } from '@/social/avatar/avatarLook';
import { AVATAR_DEFAULTS, type AvatarRecord } from '@/social/avatar/avatarRecord';
import type { Scene } from '../scene';
import { nightStage } from '../scenery/nightStage';

/**
 * Between neighbours when whole figures are shown; for faces it shrinks to 0.6 of this, 0.45 m.
 */
const APART_M = 0.75;

/**
 * Each sheet is seven partial records, laid over AVATAR_DEFAULTS when used, so a field that is not
 * named keeps its default. Remainders make a field repeat a short range while another runs on:
 * hair 5 gets hc 8, b 'f' and ey 1. In `masks` the last two repeat 5 and 3 to show them with hats
 * 1 and 2.
 */
const DOLLS: Readonly<Record<string, readonly Partial<AvatarRecord>[]>> = {
  hair: [0, 1, 2, 3, 4, 5, 6].map((ha) => ({
    ha,
    hc: ha + 3,
    b: ha > 3 ? 'f' : 'm',
    ey: ha % 4,
    br: ha % 4,
    mo: ha % 4,
  })),
  tops: [0, 1, 2, 3, 4, 5, 6].map((to) => ({
    to,
    tc: to + 7,
    sk: to,
    pa: to,
    sh: to,
    ch: to % 2,
    er: 1,
    b: to % 2 ? 'f' : 'm',
  })),
  special: [1, 2, 3, 4, 5, 7, 8].map((xt) => ({ xt, xl: xt % 3, xs: xt % 3, tt: 2, hc: 4 })),
  masks: [1, 2, 3, 4, 5, 5, 3].map((mk, nth) => ({
    mk,
    hat: nth > 4 ? nth - 4 : 0,
    gl: nth % 2,
    xt: nth === 3 ? 5 : 0,
  })),
  details: [1, 2, 3, 4, 5, 0, 0].map((tt, nth) => ({
    tt,
    to: nth % 2,
    fa: nth % 3,
    fc: nth + 3,
    hat: nth % 3,
    hk: nth % 6,
    gl: nth % 2,
  })),
};

export default {
  about: 'People side by side: count, seed, near (their faces), turn (degrees), dolls=hair|tops|special|masks|details',
  reusable: true,
  async show(params) {
    const { renderer } = await nightStage('high');
    const { camera, scene } = renderer;
    const near = params.flag('near');
    // Stays undefined when the sheet is not in the table, and the row is then made from seeds.
    const dolls = DOLLS[params.text('dolls', '')]?.map((choices) =>
      avatarToDollLook({ ...AVATAR_DEFAULTS, ...choices }),
    );
    // The number is joined to the seed, so the default row is ana0 to ana7 and the same parameters
    // ask for the same people.
    const seeds = Array.from({ length: params.number('count', 8) }, (_, nth) => `${params.text('seed', 'ana')}${nth}`);
    // A sheet of dolls wins over the seeds, and `count` then has no effect.
    const looks: readonly DollLook[] = dolls ?? seeds.map((seed) => dollLookFromSeed(seed));
    const people = looks.map((look) => buildFigure(look));
    people.forEach((person, nth) => {
      const { root } = person;
      if (!params.flag('seated')) standUp(person);
      // Centres the row on x = 0: eight people stand from -3.5 * 0.75 = -2.625 to 2.625.
      root.position.set((nth - (looks.length - 1) / 2) * APART_M * (near ? 0.6 : 1), FIGURE_HIP_M, 0);
      // Half a turn makes them face the camera, which stands on the positive z side; `turn` is
      // added to that in degrees.
      root.rotation.y = Math.PI + (params.number('turn', 0) * Math.PI) / 180;
      scene.add(root);
    });
    camera.fov = near ? 30 : 40;
    camera.position.set(0, near ? 1.65 : 1.2, near ? 4.2 : 5.2);
    camera.lookAt(0, near ? 1.5 : 0.9, 0);
    // three.js takes up a changed field of view only through this call.
    camera.updateProjectionMatrix();
    renderFrame(renderer);
    // The frame is drawn by now, so the people can go; this leaves the stage empty for the next
    // run. `dispose` is called apart from its figure and so must not rely on `this`.
    for (const { dispose, root } of people) {
      root.removeFromParent();
      dispose();
    }
    return looks.map(({ clothing, hair }) => `${clothing} ${hair}`);
  },
} satisfies Scene;
