// @vitest-environment happy-dom
import { expect, test, vi } from 'vitest';
import { elById, isUnhidden } from '@/base/dom/elements';
import { CareerRun } from '@/career/race/CareerRun';
import { Hud } from '@/hud/Hud';
import { OnlineMatch } from '@/online/match/OnlineMatch';
import { PlayerCar } from '@/player/PlayerCar';
import { PoliceChaser } from '@/traffic/police/PoliceChaser';
import { PoliceManager, startPursuit } from '@/traffic/police/PoliceManager';
import { StreetRivals } from '@/traffic/rivals/StreetRivals';
import { TrafficManager } from '@/traffic/TrafficManager';
import { spawnAt } from '@/traffic/trafficSpawning';
import { installPage } from '../../../tests/support/game/page';
import { installCanvas } from '../../../tests/support/standIns/canvas';
import type { Game } from '../Game';
import { RunState } from '../run/RunState';
import { updateChaseAndRivals } from './chaseAndRivals';
import { DraftState } from './slipstream';

// The game below has no audio, so the cues are mocked and take whatever they are given.
vi.mock('@/sound/cues/gameCues');
vi.mock('@/sound/radio/CopRadio');
installCanvas();

const DT = 0.05;

test('the chase mode sends no patrol, but a unit called by a speed camera is driven and can be shaken off', () => {
  installPage();
  // The managers are real, so police and rivals act on each other as in a race. `lenda` has no
  // `inst`, which leaves the rivals unfaded, and `holdChase` is false, so the update of the chase
  // mode runs in each step.
  const game = {
    state: 'running',
    runMode: 'chase',
    worldDistance: 0,
    tick: { dt: DT, ramp: 0.5 },
    settings: {},
    blitz: { distance: 0 },
    film: { holdChase: false },
    onb: { active: false },
    commands: { tip() {} },
    hud: new Hud(),
    player: Object.assign(new PlayerCar(), { speed: 60 }),
    run: new RunState(),
    draft: new DraftState(),
    online: new OnlineMatch(),
    traffic: new TrafficManager(),
    police: new PoliceManager(),
    chase: new PoliceChaser(),
    careerRun: new CareerRun(),
    lenda: {},
    streamer: {},
    rivals: new StreetRivals(),
  } as unknown as Game;
  // The player's speed stays at the 60 set above, as nothing here drives the car itself.
  const drive = (seconds: number): void => {
    for (let time = 0; time < seconds; time += DT) updateChaseAndRivals(game, 60);
  };

  drive(120);
  expect(game.police.status).toBe('none');

  // A positive `z` is behind: the unit starts 80 m back, at a speed of 48.
  startPursuit(game.police, spawnAt(game.traffic, 'police', 0, 80, 48));
  drive(1);
  // The pursuit is on, yet its HUD element stays hidden in this mode.
  expect([game.police.status, isUnhidden(elById('pursuit'))]).toEqual(['pursuit', false]);
  drive(120);
  // Exactly one escape is counted, though the two minutes go on after it.
  expect(game.run.escapes).toBe(1);
});
