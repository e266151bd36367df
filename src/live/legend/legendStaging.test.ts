/*
 * Stages one frame with a stretch whose scenery is due, then adds a zone that overlaps it and
 * stages the same frame again. The stretch has to leave the stage at once, although the car has
 * not moved.
 */
import { Scene } from 'three';
import { expect, test } from 'vitest';
import { installCanvas } from '../../../tests/support/standIns/canvas';
import { LendaDirector, type LendaHost } from './LendaDirector';
import { addZone, HauntedStretch, HauntedZone } from './legendRun';
import { stageScenery } from './legendStaging';

installCanvas();

test('a stretch that stands already makes way for a zone beside it', () => {
  const host = { scene: new Scene(), calm: () => true, low: () => true, isRoofed: () => false };
  const lenda = new LendaDirector(host as unknown as LendaHost);
  const { run, stage } = lenda;
  const stretch = new HauntedStretch({ start: 28_000, end: 33_000 }, 'test');
  const frame = { d: 27_500, t: 0, dt: 0, time: 0, px: 0, running: true, tunnel: 0 };
  run.terror.push(stretch);
  stageScenery(lenda, frame);
  expect(stage.standing).toEqual([stretch.scenery]);

  // The zone opens at 32,500, 500 m before the stretch ends at 33,000, so the two overlap.
  const zone = { k: 3, signs: 31_000, start: 32_500, end: 35_700, ghost: false, crash: false };
  addZone(run, new HauntedZone(zone, true));
  // The strike empties the prop first, so `showWhenReady` returns before it would call
  // `host.prepare`, which this host does not have.
  stageScenery(lenda, frame);
  expect(stage.standing).toEqual([]);
});
