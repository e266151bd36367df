// An item of the shop on the player's car, as the showroom shows it. The game boots once.
import { previewItem, stepPreview } from '@/garage/preview/itemPreview';
import { gameScene } from '../../game/gameScene';

export default gameScene({
  about: 'An item on the car: item (rim:blade), steps (through its variants), age (seconds), tier, look.<field>',
  async show(drive, params) {
    const { game } = drive;
    previewItem(game, null);
    previewItem(game, params.text('item', 'rim:blade'));
    for (let step = 0; step < params.number('steps', 0); step++) stepPreview(game, 1);
    await drive.until(() => game.player.slot.want === null);
    await drive.advance(params.number('age', 2.9));
    await drive.draw();
    game.canvas.style.zIndex = '9999';
    const { pvName, shopPvKind } = game.garage.preview;
    return { pvName, shopPvKind };
  },
});
