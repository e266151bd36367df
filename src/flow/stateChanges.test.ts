/*
 * Starts a run in a headless game, switches on by hand what a run could leave behind, then leaves
 * the run by a command and expects every probe to report false. The keys of `LEFTOVERS` are both
 * the full list expected before leaving and the names a failure prints. A new leftover therefore
 * needs a probe and a way to be on before the run is left, or the first expectation fails.
 */
import { expect, test } from 'vitest';
import { elById, isUnhidden, setShown } from '@/base/dom/elements';
import { startCoach } from '@/coach/Onboarding';
import type { Game } from '@/core/Game';
import { setPursuit } from '@/hud/race/RaceWidgets';
import { beginReplay } from '@/replay/instant/InstantReplay';
import { useHeadlessGame } from '../../tests/support/game/headlessGame';
import { offerRevive } from './run/revive';

const headless = useHeadlessGame({ account: 'Ana' });

/** What a run may still be up to, and would go on doing in the lobby or in the next run. */
const LEFTOVERS: Record<string, (game: Game) => boolean> = {
  'the scene is lent to the summary': ({ backdrop }) => backdrop.on,
  'the instant replay plays': ({ replay }) => replay.instant.playing,
  'the instant replay remembers the run': ({ replay }) => replay.instant.hasData,
  'a race is being saved': ({ replay }) => replay.race.recSaving,
  'a revive is offered': () => isUnhidden(elById('revive')),
  'the driving is recorded': ({ recording }) => recording.styleDia !== null,
  'the coach teaches': ({ onb }) => onb.active,
  'the ghost steers': ({ fantasma }) => fantasma.fmLock,
  'a haunted road blocks the view back': ({ input }) => input.lookBlocked,
  'a curse darkens the screen': ({ halloween }) => halloween.hwOwnerK > 0,
  'the police are after the player': () => isUnhidden(elById('pursuit')),
  'the summary names a goal': () => isUnhidden(elById('go-goal')),
  'the summary offers notifications': () => isUnhidden(elById('go-push')),
};

/**
 * Keeps the table's order, so a full result equals `Object.keys(LEFTOVERS)` and a clean game gives
 * an empty list.
 */
const leftovers = (game: Game) => Object.keys(LEFTOVERS).filter((what) => LEFTOVERS[what](game));

/** Everything at once, as no run has it. */
function leaveThingsOn(game: Game): void {
  const { replay, run, recording, fantasma, input, halloween, onb, hud } = game;
  run.distance = 1000;
  offerRevive(game);
  onb.armed = true;
  startCoach(onb, { manual: false, steerMode: 'buttons', device: 'touch', chase: false, film: false });
  setPursuit(hud, 0.3, 42);
  replay.race.recSaving = fantasma.fmLock = input.lookBlocked = true;
  // Any string would do, since the probe only compares with null.
  recording.styleDia = '2026-10-22';
  halloween.hwOwnerK = 1;
  for (const id of ['go-goal', 'go-push']) setShown(elById(id), true);
  // The mode 'on' keeps the stage on; any other string turns it off.
  const stage = { on: true, frame: (_: number, mode: string) => Object.assign(stage, { on: mode === 'on' }) };
  Object.assign(game.backdrop, { resultPosto: stage });
  beginReplay(replay.instant);
}

test.each([
  ['the menu', ({ commands }: Game) => commands.toMenu()],
  ['the next run', ({ commands }: Game) => commands.startMode('classic')],
])('a run leaves nothing to %s', async (_, leave) => {
  const drive = headless();
  const { game } = drive;
  // `leaveRun` hides this offer through `inst?.`, which does nothing as long as there is no
  // instance.
  await game.screens.pushOffer.warm();
  game.commands.startMode('classic');
  // `leaveThingsOn` does not set `hasData` itself, so the run must first get far enough to have
  // it.
  await drive.until(() => game.replay.instant.hasData);
  leaveThingsOn(game);
  // Without this, a probe that never reports true would pass the last expectation unnoticed.
  expect(leftovers(game)).toEqual(Object.keys(LEFTOVERS));
  leave(game);
  // Read before `resultPosto` is emptied, or that could hide a backdrop still on. The expectation
  // waits until after, so the stage is removed even when it fails.
  const left = leftovers(game);
  game.backdrop.resultPosto = null;
  expect(left).toEqual([]);
});
