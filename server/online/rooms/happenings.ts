// What goes on on a free-roam road besides driving: a glitch zone, the modifiers of its hosts, and duels with the ghost car.
// The store knows it too, so a restart of the server ends none of it for those who come back.
import type { Room } from './Room';

type Happening = 'zone' | 'mods' | 'duels';
/** Those of the room that had them last. */
type Kept = Partial<Record<Happening, { place: string; state: unknown }>>;

/** Nothing happens for a race, whose road nobody comes back to. */
export function keepHappening({ backEnd, seed, place }: Room, what: Happening, state: object | null): void {
  backEnd.store.run`
    UPDATE driven_roads SET happenings = json_set(COALESCE(happenings, '{}'), ${`$.${what}`}, json(${{ place, state }}))
    WHERE seed = ${seed}`;
}

/** Null in any other room: the road may be brought back in several. */
export function keptHappening<State>({ backEnd, seed, place }: Room, what: Happening): State | null {
  const [all] = backEnd.store.column<Kept | null>`SELECT happenings FROM driven_roads WHERE seed = ${seed}`;
  const kept = all?.[what];
  return kept?.place === place ? (kept.state as State) : null;
}
