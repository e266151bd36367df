// The cars of a field too large for everybody to be told every state. Each player hears of the nearest ones, a few times
// a second, and so does whoever watches a driver.
import { Rounds } from '../../time/Rounds';
import type { Heard } from '../frames/clientFrames';
import type { ServerFrame, SwarmCar } from '../frames/serverFrames';
import type { Player } from '../Player';
import type { Race } from './Race';

const TOLD = { everyMs: 200, nearest: 24 } as const;
/** Whoever is silent for longer is no longer shown on the road. */
const FRESH_MS = 2000;

interface Seen {
  car: SwarmCar;
  at: number;
}

/** A car in the order of the road. */
interface Placed {
  id: number;
  /** How far it is, in metres. */
  d: number;
  /** The car as it is written into a frame. */
  text: string;
}

export class Swarm {
  /** The last state of each car, by its id. */
  readonly seen = new Map<number, Seen>();
  private readonly rounds = new Rounds(TOLD.everyMs);

  constructor(private readonly race: Race) {}

  note({ id, d, x, v, b, st, z }: { id: number } & Omit<Heard<'state'>, 't'>): void {
    const car: SwarmCar = { id, d, x, v, b, st, z: z ? 1 : undefined };
    this.seen.set(id, { car, at: this.race.backEnd.clock.now() });
  }

  tick(now: number): void {
    if (!this.rounds.begin(now)) return;
    const fresh = [...this.seen.values()].filter(({ at }) => now - at <= FRESH_MS);
    const line = fresh
      .map(({ car }): Placed => ({ id: car.id, d: car.d, text: JSON.stringify(car) }))
      .sort((a, b) => a.d - b.d);
    const placeOf = new Map(line.map(({ id }, index) => [id, index]));
    const tell = (player: Player, ownId: number, centreId: number) => {
      const centre = placeOf.get(centreId);
      if (centre !== undefined) player.link.send(nearestText(line, centre, ownId), 'passing');
    };
    for (const [player, { entry, watching }] of this.race.members) tell(player, entry.id, watching || entry.id);
    for (const { player, racer } of this.race.gallery.viewers) tell(player, 0, racer.car.entry.id);
  }
}

/** Each car is written once and not anew for everybody who sees it. */
function nearestText(line: readonly Placed[], centre: number, ownId: number): string {
  const { d } = line[centre];
  const texts = line[centre].id === ownId ? [] : [line[centre].text];
  let [behind, ahead] = [centre - 1, centre + 1];
  while (texts.length < TOLD.nearest && (behind >= 0 || ahead < line.length)) {
    const isBehindNearer = ahead >= line.length || (behind >= 0 && d - line[behind].d <= line[ahead].d - d);
    const next = line[isBehindNearer ? behind-- : ahead++];
    if (next.id !== ownId) texts.push(next.text);
  }
  const empty: ServerFrame<'gs'> = { t: 'gs', l: [] };
  return JSON.stringify(empty).replace('[]', () => `[${texts}]`);
}
