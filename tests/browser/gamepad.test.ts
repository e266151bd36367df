import { expect, test } from 'vitest';
import { openWorkbench, showScene } from '../../scripts/browser/studio';
import type {} from '../../workbench/game/Drive';
import type {} from '../../workbench/game/setups/pads';
import { useStudio } from '../support/game/studio';
import { WHEEL_ID, WHEEL_MAPPING } from '../support/standIns/fakePads';

const studio = useStudio();

test('a pad walks the menus, a pad and a wheel drive, and either may be pulled out', async () => {
  const bench = await openWorkbench(studio(), { width: 640, height: 360, gpu: false });
  const stored = {
    'store.pad': JSON.stringify({ [WHEEL_ID]: WHEEL_MAPPING }),
    'store.ctlLayout': '{"landscape.auto":7',
  };
  const options = { state: 'menu', tier: 'low', draw: 0, seconds: 0, pads: 1, 'set.gearbox': 'manual' };
  await showScene(bench, 'game', { ...options, ...stored });

  const story = await bench.page.evaluate(async () => {
    const { drive, pads } = window;
    const { game } = drive;
    const [a, b, throttle, start, dpadUp, dpadDown, dpadLeft, dpadRight, paddleUp] = [0, 1, 7, 9, 12, 13, 14, 15, 4];
    const seen: Record<string, unknown> = {};
    let device = pads.ports.plug(pads.standardPad());
    const tap = async (...buttons: number[]) => {
      for (const button of buttons) {
        device.press(button);
        await drive.advance(0.05);
        device.press(button, 0);
        await drive.advance(0.3);
      }
      return `${game.hud.current} ${document.activeElement?.id}`.trim();
    };
    const wayTo = (id: string) => {
      const [from, to] = [document.activeElement, document.getElementById(id)].map((at) => at?.getBoundingClientRect());
      if (!from || !to || document.activeElement === document.body || to.top >= from.bottom) return dpadDown;
      if (to.bottom <= from.top) return dpadUp;
      return to.left < from.left ? dpadLeft : dpadRight;
    };
    const walkTo = async (id: string) => {
      for (let presses = 0; presses < 8 && document.activeElement?.id !== id; presses++) await tap(wayTo(id));
      return document.activeElement?.id;
    };

    await tap(dpadDown);
    seen.menus = [await tap(a), await walkTo('mode-chase'), await tap(b), await tap(a), await tap(a)];
    await drive.until(({ state }) => state === 'running');
    drive.keepClearAt = 0;
    device.axes[0] = -1;
    device.press(throttle);
    await drive.advance(0.1);
    const gearBefore = game.cambio.box.gear;
    await tap(dpadUp);
    const driving = () => [
      Math.sign(game.player.vx),
      game.player.rules.manualThrottle,
      game.cambio.box.gear - gearBefore,
    ];
    seen.pad = driving();
    pads.ports.pullOut(device);
    await drive.advance(1);
    seen.padPulled = [game.state, Math.abs(game.player.steer) < 0.01, game.player.rules.manualThrottle];

    device = pads.ports.plug(pads.steeringWheel());
    device.axes.splice(0, 2, 0.2, 0);
    await tap(paddleUp);
    seen.wheel = [...driving(), game.input.input.throttleAmount];
    await tap(start);
    pads.ports.pullOut(device);

    device = pads.ports.plug(pads.standardPad());
    seen.pause = [await tap(b), await tap(start), await walkTo('btn-quit'), await tap(a), await tap(start)];
    await drive.until(({ state }) => state === 'running');
    drive.keepClearAt = null;
    game.player.speed = 50;
    drive.placeCar('sedan', 0);
    await drive.until(({ state }) => state === 'gameover', 10);
    await drive.advance(0.3);
    seen.summary = [device.rumbles.at(-1)?.duration, await walkTo('btn-menu'), await tap(a)];
    return seen;
  });

  expect(story).toEqual({
    menus: ['modes mode-classic', 'mode-chase', 'menu btn-start', 'modes mode-classic', expect.stringMatching(/^race/)],
    pad: [-1, true, 1],
    padPulled: ['running', true, false],
    wheel: [1, true, 2, 0.5],
    pause: [
      expect.stringMatching(/^race/),
      'pause btn-resume',
      'btn-quit',
      'menu btn-start',
      expect.stringMatching(/^race/),
    ],
    summary: [450, 'btn-menu', 'menu btn-start'],
  });
  expect(bench.problems).toEqual([]);
});
