// pack=1: after `lead` seconds of driving, the road ahead holds the same few cars, close by, on every tier.
import { laneX } from '@/track/tuning';
import { clearTraffic, spawnAt } from '@/traffic/trafficSpawning';
import type { Setup } from '../race';

const PACK = [
  { kind: 'sedan', lane: 1, aheadM: 5 },
  { kind: 'suv', lane: 3, aheadM: 11 },
  { kind: 'truck', lane: 0, aheadM: 22 },
  { kind: 'hatch', lane: 2, aheadM: 30 },
  { kind: 'van', lane: 1, aheadM: 48 },
  { kind: 'sedan', lane: 3, aheadM: 70 },
] as const;
const PACK_SPEED = 28;

export default (async (drive, params) => {
  if (!params.flag('pack')) return;
  const { traffic, player } = drive.game;
  await drive.advance(params.number('lead', 2));
  clearTraffic(traffic);
  // They are to stand at their places when the picture is taken.
  const gainedM = (player.speed - PACK_SPEED) * (params.number('seconds', 2) + 0.1);
  for (const { kind, lane, aheadM } of PACK) spawnAt(traffic, kind, laneX(lane), -aheadM - gainedM, PACK_SPEED);
}) satisfies Setup;
