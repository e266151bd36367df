// @vitest-environment happy-dom
import { beforeEach, expect, test, vi } from 'vitest';
import { elById } from '@/base/dom/elements';
import { CameraRig } from '@/player/camera/CameraRig';
import { DriftModel } from '@/player/drift/DriftModel';
import { DriftScoreHud } from '@/player/drift/DriftScoreHud';
import { showDriftResults } from '@/player/drift/driftArming';
import { type DriftEvent, emitDriftEvent } from '@/player/drift/model/driftChain';
import { InputHub } from '@/player/input/InputHub';
import { setA11y } from '@/shell/a11y/a11yState';
import { playEscape } from '@/sound/cues/gameCues';
import type { SoundEngine } from '@/sound/SoundEngine';
import { carAt, hold } from '../../../tests/support/driving/bareCar';
import { installPage } from '../../../tests/support/game/page';
import { driftCameraFrame } from './driftCamera';

// Every cue becomes a mock, so the tests can ask which sounds were played and need no real audio;
// the stage gets an empty object as its engine.
vi.mock('@/sound/cues/gameCues');

function driftStage() {
  const model = new DriftModel();
  const player = Object.assign(carAt(45, { driftTyres: true }), { drift2: model });
  const input = new InputHub(elById('controls'));
  const stage = { player, input, rig: new CameraRig(2), audio: {} as SoundEngine, drift2Hud: new DriftScoreHud() };
  // Takes the place of the game loop: `hold` drives the car, and this runs the camera frame after
  // each step.
  const afterStep = (dt: number) => {
    // The fake clock moves by the same step as the car, in milliseconds, before the frame reads
    // the time for the score display.
    vi.advanceTimersByTime(dt * 1000);
    driftCameraFrame(stage, true, dt);
  };
  return { ...stage, model, afterStep };
}

const resultLines = () => [...document.querySelectorAll('.d2-go:not(.hidden)')].map((line) => line.textContent);

beforeEach(() => {
  vi.useFakeTimers();
  installPage();
});

test.each(['off', 'on'] as const)('a drift is shown, saved and remembered (reduced motion %s)', (motion) => {
  setA11y('motion', motion);
  const { player, rig, model, afterStep } = driftStage();
  showDriftResults(player);
  expect(resultLines()).toEqual([]);
  hold(player, 0.3, { steer: 1, handbrake: true }, { afterStep });
  hold(player, 1.5, { steer: 1 }, { afterStep });
  expect(elById('d2-hud').textContent).toMatch(/\d+°\d+/);
  // With reduced motion the frame sets the yaw to exactly 0. Otherwise the camera eases towards
  // the heading, so only the sign is compared.
  expect(Math.sign(rig.drift.yaw)).toBe(motion === 'on' ? 0 : Math.sign(model.heading));

  // Ten seconds without steering let the drift end, so the score display goes off and the best
  // chain is there to be listed.
  hold(player, 10, {}, { afterStep });
  showDriftResults(player);
  expect(playEscape).toHaveBeenCalled();
  expect([elById('d2-hud').matches('.on'), resultLines()]).toEqual([false, [`Melhor drift${model.chain.best} pts`]]);
});

test('a note gives way only to one that matters as much', () => {
  const { model, afterStep } = driftStage();
  const noteAfter = (seconds: number, kind: DriftEvent['kind'], nitro = 0) => {
    emitDriftEvent(model, kind, 2, nitro);
    afterStep(seconds);
    return elById('d2-note').textContent;
  };
  // The entries run in order on one stage, so each depends on the note before it. The first 'side'
  // still finds '+2' after 1.5 s, and the second replaces it 0.2 s later.
  expect([noteAfter(0, 'exit'), noteAfter(0, 'saved', 0.004), noteAfter(1.5, 'side'), noteAfter(0.2, 'side')]).toEqual([
    'SAÍDA LIMPA PRATA',
    '+2',
    '+2',
    'RASPÃO DE LADO +2',
  ]);
  // A nitro share of 0.12 is shown as a percentage, while the 0.004 above fell back to the points.
  expect([noteAfter(0, 'saved', 0.12), noteAfter(0, 'lost')]).toEqual(['+12% NITRO', 'PERDEU']);
});
