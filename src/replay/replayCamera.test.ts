/*
 * Checks the rules that every replay camera shares, and that playing costs no memory per frame.
 * The first test gives clampReplayCam a made-up road, whose walls, roof and bend come from the
 * table. The others drive a player through whole frames and turn an angle across the half circle.
 */
import { Vector3 } from 'three';
import { expect, it } from 'vitest';
import { objectsPerCall } from '../../tests/support/allocations';
import { madeRace } from '../../workbench/game/madeRace';
import { moveCamera } from './playerCameras';
import { advance, ReplayPlayer, sample } from './ReplayPlayer';
import { clampReplayCam, lerpAngle } from './replayCamera';

// The margins explain the numbers: a wall at 3.6 less 0.7 leaves 2.9, and a roof at 4.8 less 1
// leaves 3.8. A wall at 0.5 leaves less than nothing, so x stays at 5.
it.each([
  ['within the walls', { edge: 3.6 }, [5, 2, 0], [2.9, 2]],
  ['on its own side of them', { edge: 8.2 }, [-10, 2, 0], [-7.5, 2]],
  ['where it was, when the wall is closer than its margin', { edge: 0.5 }, [5, 2, 0], [5, 2]],
  ['under a low roof', { roof: 4.8 }, [0, 16, 0], [0, 3.8]],
  ['above the road, under whatever roof', { roof: 1.5 }, [0, 16, 0], [0, 0.95]],
  ['above the road in the open', {}, [0, 0.2, 0], [0, 0.45]],
  ['under the roof that only the car has reached', { roof: 4.8, roofFrom: 100 }, [0, 11, 20], [0, 3.8]],
])('keeps the camera %s', (_, { edge = 20, roof = Infinity, roofFrom = 0 }: Road, [x, y, z], place) => {
  const pos = new Vector3(x, y, z);
  const look = new Vector3(1, 1, -9);
  clampReplayCam(pos, look, 100, {
    edge: () => edge,
    roof: (distance) => (distance >= roofFrom ? roof : Infinity),
    bend: (_x, bentZ, out) => Object.assign(out, { x: 0, y: bentZ === look.z ? -2 : 0 }),
  });
  expect([pos.x, pos.y]).toEqual(place.map((value) => expect.closeTo(value)));
  expect(look.y).toBe(-1);
});

interface Road {
  edge?: number;
  roof?: number;
  roofFrom?: number;
}

it('plays without making an object in a frame', async () => {
  const player = new ReplayPlayer(madeRace({ seconds: 30 }));
  const car = { x: 0, yaw: 0, v: 40 };
  const frame = () => {
    const step = advance(player, 1 / 600);
    sample(player);
    moveCamera(player.cams, step, step, player.t, car);
  };
  // An average, so a rare object is allowed, but not one in each frame.
  expect(await objectsPerCall(frame)).toBeLessThan(0.4);
});

it('turns the shorter way round', () => {
  const degrees = Math.PI / 180;
  // From 170° to −170° is 20° this way, so halfway is 180°; a plain mean would give 0.
  expect(Math.abs(lerpAngle(170 * degrees, -170 * degrees, 0.5))).toBeCloseTo(Math.PI);
});
