// The garage over its showroom. The game boots once; each picture changes the car or swings the camera.
import { openGarage } from '@/garage/garageEntry';
import { selectModel } from '@/garage/look/modelSwitch';
import { Drive } from '../game/Drive';
import type { Scene } from '../scene';

const SWING_S = 2;

/**
 * Holds the promise and not the finished drive, so calls that overlap share one boot. Only the
 * parameters of the first picture reach that boot.
 */
let booted: Promise<Drive> | undefined;

export default {
  about: 'The garage: model, tab, sub (a tile of the tab), pose (of the camera), look.<field>, tier',
  reusable: true,
  async show(params) {
    booted ??= Drive.boot(params);
    const drive = await booted;
    const { game } = drive;
    await openGarage(game);
    const model = params.text('model', game.look.model);
    if (model !== game.look.model) selectModel(game, model);
    const panel = game.screens.garage.inst;
    panel?.showTab(params.text('tab', 'colors'));
    // The player's slot must want nothing more before the picture goes on, or the chosen car might
    // not be standing there yet.
    await drive.until(({ player }) => !player.slot.want);
    await drive.advance(0.1);
    // A name that matches no tile clicks nothing, and the tab stays as it opened.
    document.querySelector<HTMLElement>(`#garage [data-sub="${params.text('sub', '')}"]`)?.click();
    const pose = params.text('pose', '');
    if (pose) panel?.focus(pose);
    // Lets the game run on after the pose is set, so the camera has time to swing before the frame
    // is drawn.
    await drive.advance(SWING_S);
    await drive.draw();
    const { calls, triangles } = game.renderer.frameInfo;
    return { calls, triangles };
  },
} satisfies Scene;
