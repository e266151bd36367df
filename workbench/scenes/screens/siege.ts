// The siege behind the lobby. The game boots once, and each picture jumps to the shot that is asked for.
import { CercoScene } from '@/lobby/scenes/siege/CercoScene';
import { CYCLE_S } from '@/lobby/scenes/siege/film/siegeCamera';
import { SHOTS } from '@/lobby/scenes/siege/film/siegeShots';
import { gameScene } from '../../game/gameScene';

/** The light is to be seen, and most of the time the bars are dark. */
const FLASHING = 0.4;

function timeOf(name: string, share: number): number {
  let before = 0;
  for (const shot of SHOTS) {
    if (shot.name === name) return before + share * shot.lasts;
    before += shot.lasts;
  }
  throw new Error(`No shot is called "${name}".`);
}

export default gameScene({
  about: 'A shot of the siege behind the lobby: shot, at (0 to 1 through it), side (1: the other one), time, hud, tier',
  async show(drive, params) {
    const { game } = drive;
    // The network keeps real time.
    await import('@/lobby/scenes/siege/SiegeStage');
    if (game.settings.lobbyScene !== 'cerco') game.commands.applySetting('lobbyScene', 'cerco');
    await drive.until(({ siege }) => siege.cercoOn);
    const scene = game.siege.cerco?.scene;
    if (!(scene instanceof CercoScene)) throw new Error('Another scene stands behind the lobby.');
    const shot = params.text('shot', 'frente');
    scene.time = params.number('time', timeOf(shot, params.number('at', 0.5)) + CYCLE_S * params.number('side', 0));
    await drive.advance(0.1);
    if (scene.copCars.length > 0) await drive.until(() => Math.max(scene.red, scene.blue) > FLASHING, 3);
    const drawn = await drive.draw();
    game.canvas.style.zIndex = params.flag('hud', true) ? '' : '9999';
    return {
      shot: scene.shot,
      fov: Math.round(scene.cam.fov),
      free: game.siege.cerco?.freeArea.area,
      ...drawn,
    };
  },
});
