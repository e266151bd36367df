// pursuit=1: a police car is on the player's tail.
import { laneX } from '@/track/tuning';
import { startPursuit } from '@/traffic/police/PoliceManager';
import { spawnAt } from '@/traffic/trafficSpawning';
import type { Setup } from '../race';

const BEHIND_M = 8;

export default (({ game: { traffic, police, player } }, params) => {
  if (params.flag('pursuit')) startPursuit(police, spawnAt(traffic, 'police', laneX(1), BEHIND_M, player.speed));
}) satisfies Setup;
