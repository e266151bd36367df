/** Answers what the rooms below ask of the whole game. */

import { forgiveCrash } from '@/coach/coachedRun';
import { tipMoment } from '@/coach/tips/raceTips';
import type { Commands } from '@/core/Commands';
import type { Game } from '@/core/Game';
import { openAccount } from './accountScreen';
import { applySetting } from './applySetting';
import { busted, crash } from './run/crash';
import { finishRace } from './run/finishRace';
import { pause } from './run/pause';
import { toMenu } from './run/returnToMenu';
import { startMode } from './run/runStart';

export function createCommands(game: Game): Commands {
  return {
    startMode: (mode) => startMode(game, mode),
    pause: () => pause(game),
    crash(obstacle) {
      if (!forgiveCrash(game, 'car')) crash(game, obstacle);
    },
    busted: () => busted(game),
    finishRace: (reason) => finishRace(game, reason),
    tip: (moment) => tipMoment(game, moment),
    toMenu: () => toMenu(game),
    openAccount: () => openAccount(game),
    applySetting: (key, value) => applySetting(game, key, value),
  };
}
