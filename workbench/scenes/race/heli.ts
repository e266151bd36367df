// The helicopter over a race. The game boots once, and each picture drives on until it flies the move asked for.
import type { FlightMode } from '@/traffic/helicopter/flightModes';
import { setMode } from '@/traffic/helicopter/flightModes';
import type { Drive } from '../../game/Drive';
import { gameScene } from '../../game/gameScene';
import { enterRace } from '../../game/race';
import type { SceneParams } from '../../scene';

/** The moves that it may be told to fly; the others follow from them. */
const BEGUN_BY: Partial<Record<FlightMode, FlightMode>> = {
  ahead: 'ahead',
  turn: 'ahead',
  dive: 'ahead',
  flank: 'flank',
};
const MOVE_LASTS_S = 9;

async function enterHeliRace(drive: Drive, params: SceneParams): Promise<void> {
  await drive.until(({ heli }) => heli?.warmDone);
  await enterRace(drive, params);
  // Nothing but the helicopter may end the drive.
  drive.game.route.blitzes.length = 0;
  drive.game.police.nextSpawn = drive.game.police.retry = Number.POSITIVE_INFINITY;
}

export default gameScene({
  about: 'The helicopter in a race: move (inbound, orbit, flank, turn, dive), age (seconds into it), zone, tier, seed',
  prepare: enterHeliRace,
  async show(drive, params) {
    const move = params.text<FlightMode>('move', 'orbit');
    const lead = BEGUN_BY[move];
    await drive.until(({ heli }) => {
      heli?.summon();
      const flight = heli?.hunting ? heli.unit?.flight : undefined;
      if (flight?.mode === 'orbit' && lead) setMode(flight, lead, MOVE_LASTS_S);
      return flight?.mode === move;
    });
    await drive.advance(params.number('age', 2));
    await drive.draw();
    const { heli, route, worldDistance } = drive.game;
    const flight = heli?.unit?.flight;
    return { move: flight?.mode, at: flight?.p.toArray().map(Math.round), zone: route.segmentAt(worldDistance).type };
  },
});
