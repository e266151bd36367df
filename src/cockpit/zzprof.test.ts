// Driving from inside, in the real game: what comes with the view, and that all of it goes again.
import { Group } from 'three';
import { beforeAll, beforeEach, expect, test } from 'vitest';
import { buildPlayerModel } from '@/cars/build/buildPlayerModel';
import type { BuiltCar } from '@/cars/build/builtCar';
import { meshesUnder } from '@/cars/geometry/vertexBuffers';
import type { Game } from '@/core/Game';
import { updateRig } from '@/player/camera/CameraRig';
import { flushLook, setLook } from '@/player/carModelSlot';
import { programIdOf } from '@/render/engineInternals';
import { drawablesOf } from '@/render/sceneWalks';
import { fetchLaunch } from '@/shell/launch/launchConfig';
import { laneX } from '@/track/tuning';
import { useHeadlessGame } from '../../tests/support/headlessGame';
import type { CockpitDirector } from './director/CockpitDirector';
// A download takes real time, and would be late on the workbench's clock.
import './passengers/passengerKit';

const headless = useHeadlessGame({ params: { tier: 'medium' } });
/**
 * Both are set once in beforeAll and shared from then on, so whatever a test changes on them stays
 * until something puts it back.
 */
let game: Game;
let cockpit: CockpitDirector;

const press = (code: string, type = 'keydown') => dispatchEvent(new KeyboardEvent(type, { code }));

const carState = (model: BuiltCar | null) => ({
  body: model && meshesUnder(model.group).map(({ geometry }) => geometry.id),
  wheels: model?.group.getObjectByName('wheelSet')?.visible,
});

/** All that the view changes outside the cabin. */
function outside() {
  const { player, effects, renderer, rig, audio } = game;
  return {
    ...carState(player.model),
    exhaust: player.exhaust?.inside,
    trail: effects.trail.group.visible,
    air: effects.fx.group.visible,
    mirrors: renderer.beforeScene,
    camera: rig.cockpit,
    cabin: renderer.cabin,
    muffled: audio.muffle.cabinOn,
  };
}

/**
 * Leaves the car in a running classic race, at 40 m/s in the lane at laneX(2). Lane and speed are
 * set only after the state has become running, and half a second is then driven with them.
 */
async function race(): Promise<void> {
  const drive = headless();
  game.commands.startMode('classic');
  await drive.until(({ state }) => state === 'running');
  // One assignment gives both fields the same x, so the harness's value cannot drift from the
  // car's own place.
  drive.keepClearAt = game.player.x = laneX(2);
  game.player.speed = 40;
  await drive.advance(0.5);
}

/**
 * Enabling the view is only the request; callers may count on the cabin once `shown` is true, so
 * this waits for it.
 */
async function sitDown(): Promise<void> {
  cockpit.setEnabled(true);
  await headless().until(() => cockpit.shown);
}

beforeAll(async () => {
  const drive = headless();
  game = drive.game;
  // Both switches must be on at the back end before fetchLaunch reads the launch data, because the
  // gate checked below depends on them.
  drive.backEnd.setSwitch('cockpit', true);
  drive.backEnd.setSwitch('passageiros', true);
  await fetchLaunch();
  if (!game.ckGate) throw new Error('The switch did not bring the gate.');
  // The load is awaited through the workbench's clock, which has to be run for the promise to
  // settle.
  cockpit = await drive.clock.runUntil(game.ckGate.load());
});

// Turns the view off before leaving the race, then lets a tenth of a second pass so that the
// change is played out before the test begins.
beforeEach(async () => {
  cockpit.setEnabled(false);
  if (game.state !== 'menu') game.commands.toMenu();
  await headless().advance(0.1);
});


// Prints timings and asserts nothing, so it fails only if something throws or a wait does not end.
test('profile', async () => {
  const drive = headless();
  await race();
  await sitDown();
  for (let i = 0; i < 200; i++) await drive.frame(true);
  // Nanoseconds of the machine's clock turned into milliseconds, since the workbench's own clock
  // does not tell how long work really takes.
  const real = () => Number(process.hrtime.bigint()) / 1e6;
  const time = (label: string, work: () => void) => {
    // A thousand unmeasured calls first, so that the engine has compiled the hot code before the
    // samples are taken.
    for (let i = 0; i < 1000; i++) work();
    const ms: number[] = [];
    for (let i = 0; i < 600; i++) { const t = real(); work(); ms.push(real() - t); }
    // Without the comparator the numbers would be sorted as text, with 10 before 9. Of 600 sorted
    // samples, index 300 is the median and index 60 the tenth percentile.
    ms.sort((a, b) => a - b);
    console.log(label, 'median', ms[300].toFixed(3), 'p10', ms[60].toFixed(3));
  };
  time('before+after', () => { cockpit.beforeCamera(game.state, 1 / 60); cockpit.afterCamera(1 / 60); });
  time('mirror pass (all frames, every 4th draws)', () => game.renderer.beforeScene?.());
  // The doll list is swapped for an empty one and the same array is put back afterwards. The
  // figure covers afterCamera alone, while the first one also holds beforeCamera.
  const { own } = cockpit; const dolls = own.dolls; own.dolls = [];
  time('without dolls', () => { cockpit.afterCamera(1 / 60); });
  own.dolls = dolls;
});
