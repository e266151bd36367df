// room=16: the race is a full online room; the others drive around the car, each doing something else. fade=50: those in
// the way stay so solid. ghosts=1: they are the ghosts of a tournament.
import { playerNamed } from '../../screens/players';
import { FullRoom, stranger } from '../FullRoom';
import type { Setup } from '../race';

const SETTLES_S = 3;
const DT = 1 / 60;

export default (async (drive, params) => {
  const others = Array.from({ length: params.number('room', 16) - 1 }, (_, nth) => ({
    ...stranger(nth),
    ...playerNamed(nth),
  }));
  drive.game.settings.othersFade = params.text('fade', '50');
  drive.game.remotes.ghosts.on = params.flag('ghosts');
  const room = new FullRoom(drive.game, others);
  drive.beforeFrame = () => room.report(DT);
  await drive.advance(SETTLES_S);
}) satisfies Setup;
