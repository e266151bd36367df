/** Notices when the account's level has opened another car. */
import { readRecord, writeJson } from '@/base/storage';
import { carName } from '@/cars/catalogue/carCatalogue';
import type { Progression } from '@/cars/owned/carProgression';
import type { Game } from '@/core/Game';

/** The cars that each player has known as open on this device. */
const SEEN_KEY = 'corvena.pcSeen';

export interface NextCar {
  name: string;
  l: number;
}

export function nextLevelCar(progression: Progression | undefined): NextCar | undefined {
  const next = progression?.next;
  return next && { name: carName(next.m), l: next.l };
}

/** After every change of the account. At the first sight of an account there is nothing new to tell. */
export function followLevelCars(game: Game): void {
  const { user, playerKey: player } = game.account;
  if (!user?.pc) return;
  const open = user.pc.cars.filter(({ ok }) => ok).map(({ m }) => m);
  const known = knownCars(player);
  const fresh = open.filter((model) => !known?.includes(model));
  if (!known) keepCars(player, open);
  else if (fresh.length > 0) {
    game.levelNews.cars.tell(game, {
      player,
      what: fresh,
      keep: () => keepCars(player, [...known, ...fresh]),
      show: (models) => void game.screens.levels.ui.showNewCars(models),
    });
  }
}

function knownCars(player: string): unknown[] | null {
  const known = readRecord(SEEN_KEY)[player];
  return Array.isArray(known) ? known : null;
}

function keepCars(player: string, models: unknown[]): void {
  writeJson(SEEN_KEY, { ...readRecord(SEEN_KEY), [player]: models });
}
