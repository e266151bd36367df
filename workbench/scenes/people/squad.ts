// The squad's row in the menu, with made-up members. The game boots once, and each picture has its own party.
import { LOOK_DEFAULTS } from '@/cars/look/carLook';
import type { PartyState } from '@/group/party/link/PartyClient';
import { setSquadOpen } from '@/group/squad/squadLobbyFlow';
import { gameScene } from '../../game/gameScene';

/**
 * Writes a made-up party into the game, opens the squad screen and waits for the cars. The row
 * first stands with one member fewer than asked for. After any extra visits the full party is set,
 * so the last member joins a row that is already there, and `at` counts from about that moment.
 */
const MEMBERS = [
  { name: 'Ana Beatriz Lima', model: 'aero', paint: 'yellow' },
  { name: 'WWWWWWWWWWWWWWWW', model: 'falke', paint: 'red' },
  { name: 'Caio Longo Nome', model: 'kaze', paint: 'pink' },
  { name: 'Mariana Oliveira', model: 'stallion', paint: 'wine' },
] as const;

/** The player is the first. The third is not ready yet. */
function partyOf(size: number): PartyState {
  // Ids start at 1, so `leader: 1` and `me: 1` both mean the first entry. A size above four still
  // gives four members.
  const members = MEMBERS.slice(0, size).map(({ name, model, paint }, index) => ({
    id: index + 1,
    name,
    look: { ...LOOK_DEFAULTS, model, paint },
    lead: index === 0,
    ready: index !== 2,
    busy: false,
    off: false,
    guest: false,
    voice: index === 1,
    vip: index === 1,
  }));
  return { code: 'ABC234', leader: 1, me: 1, max: 4, members, sel: { mode: 'finish' } };
}

export default gameScene({
  about: 'The squad in the menu: size (1 to 4), at (seconds since the last one came; 6), visits (that many more), tier',
  async show(drive, params) {
    const { game } = drive;
    // The network keeps real time.
    await Promise.all([import('@/group/squad/scene/squadStage'), game.screens.squad.warm()]);
    const size = params.number('size', 4);
    const untilCarsStand = () =>
      drive.until(({ siege }) => {
        // Without a squad scene both sides are undefined, which counts as equal, so the wait ends
        // at once.
        const cars = siege.cerco?.scene.squad?.realCars;
        return cars?.real === cars?.total;
      });
    const stand = async () => {
      setSquadOpen(game, true);
      await drive.until(({ siege }) => siege.cercoOn);
      await drive.advance(0.1);
      await untilCarsStand();
    };
    // Size 4 starts with three members. Sizes 1 and 2 differ here: 1 means no party at all, 2 a
    // party of one.
    game.party.state = size > 1 ? partyOf(size - 1) : null;
    await stand();
    const counts: number[][] = [];
    for (let visit = params.number('visits', 0); visit > 0; visit--) {
      await drive.draw();
      const { geometries, textures } = game.renderer.renderer.info.memory;
      // Read after a draw and before the screen closes, so each pair belongs to a row that stood
      // in full. Numbers that climb from visit to visit mean that closing leaves something on the
      // graphics card.
      counts.push([geometries, textures]);
      setSquadOpen(game, false);
      await drive.advance(1);
      await stand();
    }
    if (size > 1) game.party.state = partyOf(size);
    await drive.advance(0.2);
    if (!params.flag('arriving')) await untilCarsStand();
    await drive.advance(params.number('at', 6));
    return { ...(await drive.draw()), counts: counts.join(' ') };
  },
});
