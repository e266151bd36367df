/** Answers what the rooms below ask of the whole game. */
import { forgiveCrash } from '@/coach/coachedRun';
import { tipMoment } from '@/coach/tips/raceTips';
import type { Commands } from '@/core/Commands';
import type { Game } from '@/core/Game';
import { play } from '@/lobby/home/menuEntries';
import { stopCinematic } from '@/lobby/scenes/sceneSwitch';
import { openOnline } from '@/online/queue/queueEntry';
import { openAccount } from './accountScreen';
import { applySetting } from './applySetting';
import { setPanelSky } from './nightSky';
import { crBegin } from './run/careerStart';
import { busted } from './run/crash';
import { finishRace } from './run/finishRace';
import { hitObstacle, procBlitz } from './run/liveStreamHits';
import { pause } from './run/pause';
import { toMenu } from './run/returnToMenu';
import { resetRecording } from './run/runRecording';
import { startMode, startRace } from './run/runStart';
import { STATE_CHANGES } from './stateChanges';
import { reportRun } from './summary/runReport';

/**
 * Nearly every entry is a thin closure over the one game given here, so whoever holds the result
 * calls it without passing the game along. Only stateChanges is a plain shared table, the same for
 * each game.
 */
export function createCommands(game: Game): Commands {
  return {
    stateChanges: STATE_CHANGES,
    play: () => play(game),
    startMode: (mode) => startMode(game, mode),
    beginCareer: (attempt) => crBegin(game, attempt),
    startMatch: () => startRace(game),
    pause: () => pause(game),
    // The coach is asked first, and only a crash that it does not forgive reaches hitObstacle. Its
    // question names 'car' whatever the obstacle is; the obstacle itself goes on to hitObstacle
    // alone.
    crash(obstacle) {
      if (!forgiveCrash(game, 'car')) hitObstacle(game, obstacle);
    },
    busted: () => busted(game),
    procBlitz: () => procBlitz(game),
    finishRace: (reason) => finishRace(game, reason),
    // The recording is reset with the ending before the report sets out. The report is not
    // awaited, so the caller goes on at once and cannot learn from this call when it is done.
    reportOnline(mode, figures, ending) {
      resetRecording(game, ending);
      void reportRun(game, mode, figures);
    },
    tip: (moment) => tipMoment(game, moment),
    toMenu: () => toMenu(game),
    endLobbyScene: () => stopCinematic(game),
    setPanelSky: (kind) => setPanelSky(game, kind),
    openAccount: () => openAccount(game),
    openOnline: () => openOnline(game),
    applySetting: (key, value) => applySetting(game, key, value),
  };
}
