// The garage over its showroom. The game boots once; each picture changes the car or swings the camera.
import { loadInterior } from '@/economy/trunk/trunkMotion';
import { openGarage } from '@/garage/garageEntry';
import { selectModel } from '@/garage/look/modelSwitch';
import type { Drive } from '../../game/Drive';
import { gameScene } from '../../game/gameScene';

const SWING_S = 2;

/** The models in it load on the network's time. */
async function openTrunk(drive: Drive, seconds: number): Promise<void> {
  const { trunk } = drive.game.screens;
  await trunk.warm();
  trunk.inst?.forceClose();
  if (trunk.inst) await loadInterior(trunk.inst);
  trunk.inst?.open();
  await drive.advance(seconds);
  // The body is cut open from the second picture on.
  await drive.draw();
}

export default gameScene({
  about:
    'The garage: model, tab, sub (a tile of the tab), pose (of the camera), look.<field>, tier, trunk (s since it opened)',
  async show(drive, params) {
    const { game } = drive;
    await openGarage(game);
    const model = params.text('model', game.look.model);
    if (model !== game.look.model) selectModel(game, model);
    const panel = game.screens.garage.inst;
    panel?.showTab(params.text('tab', 'colors'));
    await drive.until(({ player }) => !player.slot.want);
    await drive.advance(0.1);
    document.querySelector<HTMLElement>(`#garage [data-sub="${params.text('sub', '')}"]`)?.click();
    const pose = params.text('pose', '');
    if (pose) panel?.focus(pose);
    await drive.advance(SWING_S);
    const openFor = params.number('trunk', 0);
    if (openFor > 0) await openTrunk(drive, openFor);
    return drive.draw();
  },
});
