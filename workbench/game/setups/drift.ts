// drift=1: the car is on drift tyres, and pulls the handbrake into a slide. Give it `seconds` to slide for.
import { STOCK_PERF } from '@/cars/upgrades/carPerf';
import { setUpgrades } from '@/player/carPower';
import { armDriftModel } from '@/player/drift/driftArming';
import type { Setup } from '../race';

const ENTRY = { speed: 45, handbrakeSeconds: 0.35 } as const;

export default (async (drive, params) => {
  if (!params.flag('drift')) return;
  const { player, input } = drive.game;
  setUpgrades(player, armDriftModel(player, input, true, STOCK_PERF, true));
  player.speed = ENTRY.speed;
  for (const code of ['KeyD', 'KeyE']) dispatchEvent(new KeyboardEvent('keydown', { code }));
  await drive.advance(ENTRY.handbrakeSeconds);
  dispatchEvent(new KeyboardEvent('keyup', { code: 'KeyE' }));
}) satisfies Setup;
