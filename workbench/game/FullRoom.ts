// Other players around the car, without a relay: strangers in looks of their own, who report where they are as a
// client would and keep their places beside the player.
import { LOOK_DEFAULTS } from '@/cars/look/carLook';
import { DECAL_KITS } from '@/cars/look/decals';
import { STRIPE_TYPES } from '@/cars/look/stripes';
import { lookFrom } from '@/cars/owned/pageLooks';
import type { Game } from '@/core/Game';
import { addRemote, removeRemote, setupRemotes } from '@/online/cars/remoteRoster';
import { receiveState, setHazard } from '@/online/cars/remoteStates';
import type { RemoteCarState, RosterEntry } from '@/online/relay/relayRecords';
import { laneX } from '@/track/tuning';
import { stickerFields, stripeFields } from '../../tests/support/cars/liveries';

const MODELS = ['kaze', 'duna', 'stallion', 'aero', 'senko', 'falke4'];
const PAINTS = ['#c8102e', '#f2b705', '#1f6fd1', '#e8eaed', '#0e8f5b', '#7a2bd8', '#ff6a13', '#20242c'];
const THEMES = ['sakura', 'toxico', 'tempestade'];
const TRAILS = ['neon', 'redbolt', 'off', 'rainbow'];
const STRIPE_KINDS = 'abcdefgijk';
/** All that these looks wear. */
const OWNED = [
  'plate:custom',
  'trails:all',
  'cars:all',
  'tow:red',
  ...THEMES.map((theme) => `neon:${theme}`),
  ...STRIPE_TYPES.map(({ item }) => item),
  ...Object.values(DECAL_KITS).map(({ item }) => item),
];

const ME = 1;
const FIRST_ID = 2;
const REPORT_EVERY_S = 0.1;
const AGE_S = 0.04;
/** A crash is over soon, so it happens again and again. */
const CRASH = { everyS: 5, atS: 4.2 } as const;

/** Where a player keeps to: the lane, metres ahead, and what else is reported. */
interface Place {
  lane: number;
  aheadM: number;
  state?: Partial<RemoteCarState>;
  hazard?: true;
  crashes?: true;
}

/** One of each thing that a car can do, from the player's bumper to the horizon. */
const PLACES: readonly Place[] = [
  { lane: 2, aheadM: -1 },
  { lane: 1, aheadM: 9, state: { f: true, hc: 2 } },
  { lane: 3, aheadM: 12, hazard: true },
  { lane: 1, aheadM: 22, state: { b: true } },
  { lane: 3, aheadM: 26, crashes: true },
  { lane: 2, aheadM: 36, state: { w: 20 } },
  { lane: 0, aheadM: 40, state: { f: true, hc: 4 } },
  { lane: 1, aheadM: 55 },
  { lane: 2, aheadM: 70 },
  { lane: 3, aheadM: 85 },
  { lane: 0, aheadM: 100 },
  { lane: 1, aheadM: -14 },
  { lane: 2, aheadM: 140 },
  { lane: 3, aheadM: -30 },
  { lane: 0, aheadM: 210 },
];

/** No two strangers look alike, so a cache that never lets go shows as growth. */
export function stranger(nth: number): RosterEntry {
  const look = lookFrom({
    ...LOOK_DEFAULTS,
    model: MODELS[nth % MODELS.length],
    paint: nth < PAINTS.length ? PAINTS[nth] : `#${((nth * 2654435761) % 0x1000000).toString(16).padStart(6, '0')}`,
    neon: nth % 4 ? 'purple' : THEMES[(nth / 4) % THEMES.length],
    trail: TRAILS[nth % TRAILS.length],
    ...(nth % 2 ? stripeFields(`${STRIPE_KINDS[nth % STRIPE_KINDS.length]}-h`, {}, `S${nth}`) : {}),
    ...(nth % 3 ? {} : { ...stickerFields(), dt: `N${nth}` }),
    plateText: `P${nth}`,
    ts: nth % 5 ? undefined : 'ab1',
  });
  return { id: FIRST_ID + nth, name: `Piloto ${nth + 1}`, look, owned: OWNED, slot: nth % 16 };
}

export class FullRoom {
  private time = 0;
  private sinceReport = REPORT_EVERY_S;

  constructor(
    readonly game: Game,
    readonly players: RosterEntry[],
  ) {
    const match = {
      id: ME,
      mode: 'free',
      seed: 1,
      players,
      startIn: 0,
      goal: 0,
      fx: { biomes: false, perf: true },
    } as const;
    Object.assign(game.online, { match });
    setupRemotes(game.remotes, players, ME, game.run.distance);
  }

  join(entry: RosterEntry): void {
    this.players.push(entry);
    addRemote(this.game.remotes, entry, this.game.run.distance);
  }

  leave(id: number): void {
    this.players.splice(
      this.players.findIndex((player) => player.id === id),
      1,
    );
    removeRemote(this.game.remotes, id);
  }

  /** Once a frame, before it. */
  report(dt: number): void {
    this.time += dt;
    this.sinceReport += dt;
    if (this.sinceReport < REPORT_EVERY_S) return;
    this.sinceReport -= REPORT_EVERY_S;
    const { remotes, run, player } = this.game;
    this.players.forEach(({ id }, nth) => {
      const { lane, aheadM, state, hazard, crashes } = PLACES[nth % PLACES.length];
      const isWreck = crashes && this.time % CRASH.everyS > CRASH.atS;
      const still: RemoteCarState = {
        id,
        d: run.distance + aheadM,
        x: laneX(lane),
        v: player.speed,
        b: false,
        st: isWreck ? 'crash' : 'run',
        f: false,
        hc: 0,
        w: 0,
        a: 0,
        h: 0,
        l: 0,
        ka: AGE_S,
      };
      receiveState(remotes, { ...still, ...state });
      if (hazard) setHazard(remotes, id, true);
    });
  }
}
