/** The car of the tutorial: the starter model as the player dressed it, with everything on it, owned or not. */
import { isRecord } from '@/base/fields';
import { readJson, writeJson } from '@/base/storage';
import type { CarLook } from '@/cars/look/carLook';
import type { Game } from '@/core/Game';
import { wearLook } from '@/garage/look/applyLook';
import { onStarterCar, styleLook } from './lookStyles';

const TUTORIAL_LOOK_KEY = 'corvena.tutcar';
/** "Neon corvena". */
const DEFAULT_STYLE = 4;

const defaultTutorialLook = () => styleLook(DEFAULT_STYLE, () => 0);

export function loadTutorialLook(): CarLook {
  const stored = readJson(TUTORIAL_LOOK_KEY);
  return isRecord(stored) ? onStarterCar(stored) : defaultTutorialLook();
}

export function saveTutorialLook(look: CarLook): void {
  writeJson(TUTORIAL_LOOK_KEY, look);
}

/** Puts it on the road in place of the player's car, or takes it off. */
export function showTutCar(game: Game, on: boolean): void {
  const { starter } = game;
  if (!on && !starter.tutCarOn) return;
  // The launch switches may have changed the starter model since.
  if (on) starter.tutLook = starter.tutLook ? onStarterCar(starter.tutLook) : loadTutorialLook();
  starter.tutCarOn = on;
  wearLook(game);
}
