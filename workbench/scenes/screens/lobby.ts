// The film behind the lobby. The game boots once, and each picture runs it on into the shot that is asked for.
import type { Game } from '@/core/Game';
import { heliShotFor, startShot } from '@/lobby/scenes/shotChoice';
import { SHOTS, type ShotKind } from '@/lobby/scenes/shotPoses';
import { gameScene } from '../../game/gameScene';

const HELI_PATIENCE_S = 400;
const TRACKED_FROM_M = 90;

/** Whether the film itself could cut to this shot now. */
function isPossible(game: Game, kind: ShotKind): boolean {
  const { heli, police, zone, cine } = game;
  if (!SHOTS[kind].showsHeli)
    return cine.active && police.behind !== null && (kind !== 'heliTop' || zone.tunnelK < 0.01);
  if (heli) heli.menuWait = 0;
  const view = heli?.menuView() ?? null;
  // A pass would be over before the picture is taken.
  const stays = kind === 'heliTrack' ? Math.abs(view?.pos.z ?? 0) < TRACKED_FROM_M : view?.dirZ === 0 && view.watching;
  return stays && heliShotFor(game, view) === kind;
}

export default gameScene({
  about: 'A shot of the film behind the lobby: shot, age (seconds into it), after (seconds before it), hud, tier, seed',
  async show(drive, params) {
    const { game } = drive;
    const kind = params.text<ShotKind>('shot', 'orbit');
    await drive.advance(params.number('after', 1));
    await drive.until(() => isPossible(game, kind), HELI_PATIENCE_S);
    startShot(game, kind, game.heli?.menuView() ?? null);
    game.cine.heliCool = 1;
    await drive.advance(params.number('age', 1.8));
    const drawn = await drive.draw();
    game.canvas.style.zIndex = params.flag('hud', true) ? '' : '9999';
    return { shot: game.cine.kind, zone: game.route.segmentAt(game.worldDistance).type, ...drawn };
  },
});
