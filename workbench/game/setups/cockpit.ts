// cockpit=1: the player drives from inside. cockpit=mirror or cockpit=shoulder: and looks back that way.
import { cockpitHost } from '@/cockpit/cockpitHost';
import { CockpitDirector } from '@/cockpit/director/CockpitDirector';
// A download takes real time, and would be late on the workbench's clock.
import '@/cockpit/passengers/passengerKit';
import type { Setup } from '../race';

const LOOKS_FOR_S = 1;

export default (async (drive, params) => {
  const { game } = drive;
  const view = params.text('cockpit', '1');
  game.cockpit ??= new CockpitDirector(cockpitHost(game));
  const { cockpit } = game;
  cockpit.setEnabled(true);
  await drive.until(() => cockpit.shown);
  if (view === '1') return;
  cockpit.back.mode = view === 'mirror' ? 'shoulder' : 'mirror';
  dispatchEvent(new KeyboardEvent('keydown', { code: 'KeyC' }));
  await drive.advance(LOOKS_FOR_S);
}) satisfies Setup;
