/** Keeps the crew of the car that the player is in, or looks at, before everybody who shows it. */
import type { Game } from '@/core/Game';
import type { Mate } from './RideState';
import type { RideCrew } from './rideCrew';

/** After every change of the crews, or of the car that is looked at. */
export function followCrew(game: Game): void {
  const { rides, online, remotes } = game;
  const { match } = online;
  const me = match?.id ?? 0;
  const inOwnCar = rides.crews.get(me);
  const crew = inOwnCar ?? rides.crews.get(match?.ride ?? remotes.watchId ?? -1) ?? null;
  if (crew === rides.crewNow) return;
  rides.crewNow = crew;
  const people = crew ? peopleIn(crew) : [];
  rides.mates = people.some(({ id }) => id === me) ? people.filter(({ id }) => id !== me) : [];
  tellCockpit(game);
  const isDriving = crew !== null && crew === inOwnCar;
  if (isDriving || game.screens.crew.ready) void game.screens.crew.ui.paintChip(isDriving ? crew : null);
  // A friend in the next seat is worth a look, whatever the camera.
  if (rides.mates.length > 0 && !game.cockpit) game.ckGate?.load().catch(() => {});
}

/** Also once the cockpit has been loaded. */
export function tellCockpit({ cockpit, rides, online }: Game): void {
  cockpit?.setCrew(rides.crewNow, online.match?.id ?? 0);
}

/** Nobody sits anywhere: a match begins, or is over. */
export function clearCrews(game: Game): void {
  game.rides.crews.clear();
  followCrew(game);
}

function peopleIn({ driverId, driverName, riders }: RideCrew): Mate[] {
  return [{ id: driverId, name: driverName }, ...riders].map(({ id, name }) => ({
    id,
    name,
    nameKey: name.toLowerCase(),
    talksUntil: 0,
  }));
}
