/*
 * Drives the rain and the snow through `update` without a renderer, and reads the results from
 * their public state: the drops, the streak ends, the visibility and the uniforms. Positions and
 * time steps are set by hand wherever an exact result is expected, since the drops start at random
 * places.
 */
import { describe, expect, test } from 'vitest';
import { RAIN_VOLUME, RainFx } from './RainFx';
import { SnowFx } from './SnowFx';

const DT = 1 / 60;

describe('rain', () => {
  test('shows when it rains, and hides and stands still when it is too faint to see', () => {
    const rain = new RainFx(20);
    rain.update(DT, 1, 50);
    expect([rain.group.visible, rain.group.children[0].visible]).toEqual([true, true]);
    // `update` moves the drops in place, so a copy is needed to compare with.
    const before = structuredClone(rain.drops);
    // 0.02 is exactly the threshold, and visibility needs more than that. The update returns
    // before it moves a drop.
    rain.update(DT, 0.02, 50);
    expect(rain.group.visible).toBe(false);
    expect(structuredClone(rain.drops)).toEqual(before);
  });

  // The lean is 0.011 m for each m/s: 40 gives 0.44, and 100 would give 1.1 but is held at 0.9. At
  // z 3 the drop is nearer than the drawing limit of 2, and its streak shrinks to a point.
  test.each([
    { speed: 0, z: -20, height: 0.9, slant: 0 },
    { speed: 40, z: -20, height: 0.9, slant: 0.44 },
    { speed: 100, z: -20, height: 0.9, slant: 0.9 },
    { speed: 100, z: 3, height: 0, slant: 0 },
  ])('draws a drop at z $z and $speed m/s $height m tall, leaning $slant m', ({ speed, z, height, slant }) => {
    const rain = new RainFx(1);
    Object.assign(rain.drops[0], { y: 8, z });
    // A time step of 0 keeps the drop at the z that was just set.
    rain.update(0, 1, speed);
    expect(rain.ends.getY(1) - rain.ends.getY(0)).toBeCloseTo(height);
    expect(rain.ends.getZ(0) - rain.ends.getZ(1)).toBeCloseTo(slant);
  });

  test('sends a landed drop back to the top, and one that has passed back ahead', () => {
    const rain = new RainFx(2);
    const [landed, passed] = rain.drops;
    Object.assign(landed, { y: 0.1, z: -30 });
    Object.assign(passed, { y: 8, z: 11 });
    // In 0.01 s a drop falls 0.24 m, so the first one ends at -0.14 and restarts at the top with
    // its z kept. The second is past 10 and restarts between -70 and -60.
    rain.update(0.01, 1, 0);
    expect(landed).toMatchObject({ y: RAIN_VOLUME.top, z: -30 });
    expect(passed.z).toBeLessThan(-60);
  });
});

describe('snow', () => {
  test('is drawn empty while its shader warms, and afterwards only when it snows', () => {
    const snow = new SnowFx(true);
    for (let i = 0; i < 20; i++) {
      snow.update(DT, 1, 50, 0, true);
      expect([snow.points.visible, snow.uniforms.uK.value]).toEqual([true, 0]);
    }
    snow.update(DT, 0.7, 50, 0, true);
    expect(snow.uniforms.uK.value).toBe(0.7);
    snow.update(DT, 0, 50, 0, true);
    expect(snow.points.visible).toBe(false);
  });

  test('has lulls and full gusts, and keeps its numbers small on a long drive', () => {
    const snow = new SnowFx(true);
    // 2000 steps of a second at 90 m/s make 180,000 m, so both counters must have wrapped: the
    // time ends at 0 and the distance at 1800.
    const gusts = Array.from({ length: 2000 }, () => {
      snow.update(1, 1, 90, 0, true);
      return snow.gust;
    });
    expect([Math.min(...gusts), Math.max(...gusts)]).toEqual([0, 1]);
    expect(snow.uniforms.uT.value).toBeLessThan(1000);
    expect(snow.uniforms.uDist.value).toBeLessThan(9900);
  });
});
