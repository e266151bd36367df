/*
 * Walks one pursuit through viewers' calls and calming requests, each step starting from the units
 * and the length that the steps before it left behind.
 */
import { expect, test } from 'vitest';
import { laneX } from '@/track/tuning';
import { TrafficManager } from '@/traffic/TrafficManager';
import { testDriver } from '../../../tests/support/driving/highway';
import { liveCall, liveCalm } from './liveCommands';
import { PoliceManager } from './PoliceManager';

test('each call makes the pursuit harder, up to its limits, and easing off undoes it step by step', () => {
  const traffic = new TrafficManager();
  const police = new PoliceManager();
  const player = testDriver({ x: laneX(1) });
  const call = () => liveCall(police, traffic, player, 0);
  expect([liveCalm(police, traffic), call(), call(), police.count]).toEqual(['none', 'pursuit', 'backup', 2]);
  const answers = Array.from({ length: 8 }, call);
  // The last extension is cut short at the limit, so the length stops at 175 exactly.
  expect([answers[0], answers.at(-1), police.pursuitLength]).toEqual(['extend', 'max', 175]);
  expect([liveCalm(police, traffic), liveCalm(police, traffic), police.pursuitLength]).toEqual([
    'unit',
    'shorter',
    155,
  ]);
  police.pursuitTime = 150;
  // Taking 20 from 155 would leave 135, which is already past at 150 seconds, so the floor of six
  // more seconds wins: 156.
  liveCalm(police, traffic);
  expect(police.pursuitLength).toBe(156);
  player.crashed = true;
  expect(call()).toBe('busy');
});
