// @vitest-environment happy-dom
import { Scene } from 'three';
import { expect, test, vi } from 'vitest';
import { meshesUnder } from '@/cars/geometry/vertexBuffers';
import { makeTrafficCar, setBrakeLamps } from '@/cars/traffic/trafficCars';
import { gaugeJitter } from '@/cockpit/gaugeJitter';
import type { TrafficVehicle } from '@/traffic/looks/trafficTypes';
import { installCanvas } from '../../../../tests/support/standIns/canvas';
import { LendaDirector, type LendaHost } from '../LendaDirector';
import { HauntedStretch } from '../legendRun';
import { lightsReset, terrorScares } from './carFailures';
import { ghostify, ghostMaterial, unghost } from './ghostTraffic';

// Runs the car's failures and the ghostly traffic against a director whose host is a handful of
// stubs. Both tests call the effects directly instead of through `update`, and check that the
// reset afterwards restores everything. The canvas and the HUD's speed element have to exist
// before the effects need them.
installCanvas();
document.body.innerHTML = '<div id="hud"><b id="hud-speed"></b></div>';

const FRAME = { t: 0, dt: 1 / 30, px: 0, running: true, tunnel: 0 };

/**
 * The cast hides what is absent, so a test must pass each further host method that its effects
 * call. `k` is set by hand, as `update` never runs; 1 is above the 0.5 from which the car fails.
 */
function lendaWith(host: Partial<LendaHost>): LendaDirector {
  const silent = { lightDim() {}, lightsFail() {}, cough() {}, context: () => null, output: () => null };
  const lenda = new LendaDirector({ scene: new Scene(), ...silent, ...host } as LendaHost);
  lenda.k = 1;
  return lenda;
}

// A blackout gives 0, but calm lights stop at 0.15; the speed jumps by -60 at worst, and calm
// leaves it alone.
test.each([
  { calm: false, darkest: 0, slowest: -60 },
  { calm: true, darkest: 0.15, slowest: 0 },
])('lights and gauges fail through a stretch, and then work again (calm: $calm)', ({ calm, darkest, slowest }) => {
  const lightDim = vi.fn();
  const cough = vi.fn();
  const lenda = lendaWith({ calm: () => calm, lightDim, cough });
  const stretch = new HauntedStretch({ start: 0, end: 5000 }, 'test');
  let leastKmh = 0;
  let leastRpm = 0;
  // 2,500 steps of 2 m at 60 m/s: `time` grows by 1/30 s each, in line with `dt`. These 83 seconds
  // and the fixed seed make the failures repeatable.
  for (let d = 0; d < 5000; d += 2) {
    terrorScares(lenda, { ...FRAME, d, time: d / 60 }, stretch);
    leastKmh = Math.min(leastKmh, gaugeJitter.kmh);
    leastRpm = Math.min(leastRpm, gaugeJitter.rpm);
  }
  expect(Math.min(...lightDim.mock.calls.flat())).toBeCloseTo(darkest);
  expect(leastKmh).toBeCloseTo(slowest);
  expect(leastRpm).toBeLessThan(0);
  expect(cough).toHaveBeenCalled();
  lightsReset(lenda);
  expect([lightDim.mock.lastCall, gaugeJitter, document.getElementById('hud-speed')?.className]).toEqual([
    [1],
    { rpm: 0, kmh: 0 },
    '',
  ]);
});

test('the traffic gets back what it wore, with the lamps that were lit meanwhile', () => {
  const build = makeTrafficCar('sedan', 0xffffff);
  const lenda = lendaWith({ calm: () => true, cars: () => [{ build } as TrafficVehicle] });
  const worn = () => meshesUnder(build.group).map(({ material }) => material);
  setBrakeLamps(build, true);
  const braking = worn();
  setBrakeLamps(build, false);
  // The lamps change while the car is already a ghost, so the second `ghostify` must replace the
  // newly lit material and remember it for `unghost`.
  for (const on of [false, true]) {
    setBrakeLamps(build, on);
    ghostify(lenda, { ...FRAME, d: 0, time: 0 });
    expect(worn()).toContain(ghostMaterial);
    expect(worn().some((material) => braking.includes(material))).toBe(false);
  }
  unghost(lenda);
  expect(worn()).toEqual(braking);
});
