/*
 * Works the settings screens through the page and checks that the game follows. Small helpers
 * press buttons, send key events and move the axes and buttons of a fake pad, and the tests then
 * compare the text on the page with the state of the game and with what was stored. Camera,
 * keyboard and pad setup each get their turn, partly followed by a race that shows the new choice
 * in use. The fake ports are shared by the tests, so each one ends by unplugging the pads and
 * going back to the menu.
 */
import { afterEach, beforeAll, expect, test, vi } from 'vitest';
import { elById, isLaidOut } from '@/base/dom/elements';
import { loadCamCustom } from '@/player/camera/customCam';
import { readInput } from '@/player/input/InputHub';
import { bindingsOf, isBound } from '@/player/input/keyBindings';
import { loadGearMaps, loadPadConfigs } from '@/player/input/pad/padConfig';
import { watchPads } from '@/shell/padWatch';
import { useHeadlessGame } from '../../tests/support/game/headlessGame';
import { pressAt } from '../../tests/support/game/pageWords';
import { type FakePad, PadPorts, steeringWheel, WHEEL_ID } from '../../tests/support/standIns/fakePads';
import { CamPreviewPainter } from './camera/CamPreviewPainter';
import { CAM_PRESETS, cameraOf, setCamera } from './camera/playerCamera';

const headless = useHeadlessGame();
let ports: PadPorts;

const textOf = (selector: string) => document.querySelector(selector)?.textContent;
/**
 * Events start at the body and bubble, so listeners on the window see them in both phases. They
 * are cancelable, as real key events are, so preventDefault has an effect. The code doubles as
 * `key`.
 */
const sendKey = (type: string, code: string): boolean =>
  document.body.dispatchEvent(new KeyboardEvent(type, { code, key: code, bubbles: true, cancelable: true }));

function hit(code: string): void {
  sendKey('keydown', code);
  sendKey('keyup', code);
}

function openTab(tab: string): void {
  pressAt('#btn-settings');
  pressAt(`#set-tab-${tab}`);
}

/**
 * Leaves the settings, starts a classic race and returns once it is running.
 */
async function race(): Promise<void> {
  pressAt('#btn-settings-back');
  headless().game.commands.startMode('classic');
  headless().keepClearAt = 0;
  await headless().until(({ state }) => state === 'running');
}

beforeAll(async () => {
  ports = new PadPorts();
  watchPads();
  await headless().game.screens.settings.warm();
});
// Pads go first, then the settings close, then the game returns to the menu, so that the next test
// can open the settings from there.
afterEach(() => {
  ports.pullAllOut();
  pressAt('#btn-settings-back');
  headless().game.commands.toMenu();
});

test('a pasted code brings back the camera that it was copied from, and a bad one changes nothing', async () => {
  const { game } = headless();
  openTab('camera');
  // The camera tab loads code on demand, so its imports have to settle before the code field can
  // be waited for.
  await vi.dynamicImportSettled();
  await headless().until(() => document.getElementById('cam-code'));
  pressAt('[data-cam] [data-value="cinema"]');
  pressAt('[data-setting="camera"] [data-value="soft"]');
  // Both are taken before the reset below, which removes the camera that they describe.
  const [camera, code] = [cameraOf(game), textOf('#cam-code') ?? ''];
  const paste = (text: string): void => {
    elById<HTMLInputElement>('cam-paste').value = text;
    pressAt('#cam-use');
  };

  pressAt('#cam-reset');
  // One character short. The nulls and 'normal' expected below are the state after the reset, so
  // the refused code has neither changed nor stored anything.
  paste(code.slice(0, -1));
  expect(textOf('#cam-msg')).toContain('Código inválido');
  expect([game.rig.custom, game.rig.style, localStorage.getItem('corvena.cam')]).toEqual([null, 'normal', null]);
  paste(code);
  // The sign in the expected text is a true minus, not a hyphen.
  expect([cameraOf(game), loadCamCustom(), textOf('#cam-fov-value')]).toEqual([camera, camera.cam, '−6°']);
  pressAt('[data-setting="camView"] [data-value="bumper"]');
  expect(elById<HTMLInputElement>('cam-dist').disabled).toBe(true);
});

test('the preview frames every preset as the race does', async () => {
  const { game } = headless();
  const painter = new CamPreviewPainter(document.createElement('canvas'));
  // The preview has to have the same aspect as the race camera before the two can be compared.
  painter.setAspect(game.rig.camera.aspect);
  await race();
  for (const preset of CAM_PRESETS) {
    setCamera(game, preset);
    await headless().advance(0.1);
    painter.setCamera(cameraOf(game));
    painter.draw({ x: game.player.x, steer: 0, speed: game.player.speed, boost: 0, scrollM: 0 });
    expect(painter.camera.position.distanceTo(game.rig.target.pos), preset.id).toBeLessThan(0.01);
    // One decimal means that the two may differ by less than 0.05.
    expect(painter.camera.fov, preset.id).toBeCloseTo(game.rig.target.fov, 1);
  }
});

test('a key chosen in the list drives, and no key does anything else while it is being chosen', async () => {
  const { game } = headless();
  openTab('controles');
  pressAt('#km-brake-1');
  // F5 is refused and the button goes on listening, so the Escape that follows cancels the choice
  // instead of acting on the menus. The second brake key is still S.
  hit('F5');
  expect(textOf('#km-brake .is-error')).toContain('F5');
  hit('Escape');
  expect([game.hud.current, textOf('#km-brake-1')]).toEqual(['settings', 'S']);

  pressAt('#km-brake-1');
  hit('KeyA');
  // The brake held S in this slot, so steering left gets it in exchange for A.
  expect(textOf('#km-brake .km-msg')).toBe('A saiu de Virar à esquerda, que ficou com S.');
  pressAt('#km-look-0');
  hit('Backspace');
  expect([game.hud.current, bindingsOf('look')]).toEqual(['settings', ['KeyQ', null]]);

  // Leaving in the middle must not leave the keyboard dead.
  pressAt('#km-boost-0');
  await race();
  // The race began while the boost button was still waiting. Leaving the settings has to end that
  // and put the bindings back in force.
  expect(isBound('boost', 'Space')).toBe(true);
  sendKey('keydown', 'KeyA');
  // A now brakes and no longer steers, hence the steer of 0 while it is held.
  expect(readInput(game.input)).toMatchObject({ brake: true, steer: 0 });
  sendKey('keyup', 'KeyA');
});

/**
 * Waits for the wizard to ask, lets a moment pass with the controls at rest, then holds the answer
 * down and lets go. `give` is called with true for the press and false for the release.
 */
async function answer(question: string, give: (down: boolean) => void): Promise<void> {
  await headless().until(() => textOf('#pad-step')?.includes(question), 5);
  await headless().advance(0.2);
  give(true);
  await headless().advance(1.2);
  give(false);
}

/**
 * Pedals here rest at 1 and go to -1 when pressed, while the steering rests at 0. The rest value
 * is therefore passed in.
 */
const axis = (wheel: FakePad, index: number, to: number, rest: number) => (down: boolean) => {
  wheel.axes[index] = down ? to : rest;
};
const button = (wheel: FakePad, index: number) => (down: boolean) => wheel.press(index, Number(down));

test('a wheel goes through both wizards and drives; a cancelled setup stores nothing', async () => {
  const { game } = headless();
  const wheel = ports.plug(steeringWheel());
  expect(textOf('#toast')).toContain('configure em Ajustes');
  openTab('controles');
  pressAt('#pad-config');
  await answer('DIREITA', axis(wheel, 0, 1, 0));
  pressAt('#pad-cancel');
  // Some time passes after the cancelling, so that anything stored late would be seen as well.
  await headless().advance(1);
  expect([document.getElementById('pad-setup'), loadPadConfigs().size]).toEqual([null, 0]);

  pressAt('#pad-config');
  await answer('DIREITA', axis(wheel, 0, 1, 0));
  await answer('ACELERADOR', axis(wheel, 2, -1, 1));
  // Redo takes back the answer just given. Axis 2 was the throttle for a moment, and must be free
  // again for the brake two steps later.
  pressAt('#pad-redo');
  await answer('ACELERADOR', axis(wheel, 1, -1, 1));
  await answer('FREIO', axis(wheel, 2, -1, 1));
  // In the menus these would press "Cancelar", go back, change the tab and close the screen.
  const buttons = { NITRO: 0, OLHAR: 1, FARÓIS: 4, PAUSA: 9 };
  for (const [name, index] of Object.entries(buttons)) await answer(name, button(wheel, index));
  await headless().until(() => !document.getElementById('pad-setup'), 5);
  expect(loadPadConfigs().get(WHEEL_ID)).toMatchObject({ throttle: { axis: 1 }, brake: { axis: 2 } });
  expect([textOf('#pad-config'), isLaidOut(elById('pad-lock'))]).toEqual(['Configurar de novo', true]);

  pressAt('#pad-gear-config');
  await answer('SUBIR', button(wheel, 20));
  await answer('DESCER', button(wheel, 21));
  await answer('Câmbio H', button(wheel, 9));
  expect(loadGearMaps().get(WHEEL_ID)).toEqual({ up: 20, down: 21 });
  pressAt('#pad-range [data-value="360"]');
  pressAt('[data-setting="gearbox"] [data-value="manual"]');

  await race();
  await headless().advance(0.1);
  const { gear } = game.cambio.box;
  // Only the first two axes are written: steering a little to the left, and the throttle pressed
  // fully.
  Object.assign(wheel.axes, [-0.2, -1]);
  wheel.press(20);
  await headless().advance(0.3);
  // The button is still held, yet it has shifted by one gear only.
  expect(game.cambio.box.gear).toBe(gear + 1);
  // With the range set to 360, an axis at -0.2 steers about -0.5. One decimal allows anything
  // between -0.55 and -0.45.
  expect(readInput(game.input)).toMatchObject({ throttle: true, steer: expect.closeTo(-0.5, 1) });
});

test('a device name is shown as it is written', () => {
  ports.plug(Object.assign(steeringWheel(), { id: '<img src=x> Wheel' }));
  openTab('controles');
  pressAt('#pad-config');
  const places = ['#pad-name', '#pad-setup-name', '#toast > :last-child > strong'];
  // Read as markup, the tag would become an element and be gone from the text content. Finding the
  // whole name in all three places shows that it was put in as text.
  expect(places.map(textOf)).toEqual(places.map(() => '<img src=x> Wheel'));
  pressAt('#pad-cancel');
});
