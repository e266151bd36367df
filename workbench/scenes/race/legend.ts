// A haunted road. The game boots once into a race; each picture lays the lenda asked for around the car and drives on.
import { setA11y } from '@/shell/a11y/a11yState';
import type { Drive } from '../../game/Drive';
import { gameScene } from '../../game/gameScene';
import { layLenda } from '../../game/legendRoad';
import { enterRace } from '../../game/race';
import type { SceneParams } from '../../scene';

/** Driven through the lenda before the picture, so that whatever comes gradually is there. */
const RUN_UP_M = 150;

async function enterHauntedRace(drive: Drive, params: SceneParams): Promise<void> {
  await enterRace(drive, params);
  await drive.game.lenda.warm();
}

export default gameScene({
  about: 'Haunted roads: at (terror, zone or signs, with @metres into it), calm, zone, tier, seed',
  prepare: enterHauntedRace,
  async show(drive, params) {
    const { game } = drive;
    setA11y('photo', params.flag('calm'));
    const [kind, into = '300'] = params.text('at', 'terror').split('@');
    const goal = game.run.distance + RUN_UP_M;
    const lendas = layLenda(game, kind, goal - Number(into));
    await drive.until(({ run, state }) => run.distance >= goal || state !== 'running');
    // A real race would wait for their shaders.
    for (const { prop } of lendas.stage.standing) if (prop) prop.group.visible = true;
    const drawn = await drive.draw();
    return { state: game.state, distance: Math.round(game.run.distance), ...drawn };
  },
});
