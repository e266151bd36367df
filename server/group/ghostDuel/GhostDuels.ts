// The ghost car of a free-roam room: whom it challenges and when, and whether its duel was really won. It drives on the
// challenged player's device, so what the relay can judge is the player's own road.
import type { Heard } from '../../online/frames/clientFrames';
import type { Player } from '../../online/Player';
import { keepHappening, keptHappening } from '../../online/rooms/happenings';
import type { Member, Room } from '../../online/rooms/Room';
import { FASTEST_CAR } from '../../runs/fastestCar';
import { Allowance } from '../../sockets/Allowance';
import { switchOn } from '../../status/switches';
import { takeCall } from '../../store/staffCalls';
import { MINUTE_MS, SECOND_MS } from '../../time/calendar';
import { Rounds } from '../../time/Rounds';
import { giveItem } from '../../wallet/items';

const PRIZE = 'tag:ghost';
const OFFER = {
  /** Metres after the entry to the room. */
  first: { least: 2000, most: 6000 },
  againMs: 20 * MINUTE_MS,
  openMs: 15 * SECOND_MS,
  /** For an answer that was given in time, and is still on its way. */
  graceMs: 2 * SECOND_MS,
  /** In m/s: nobody is challenged who is only just under way. */
  fromSpeed: 25,
} as const;
const DUEL = {
  metres: 3000,
  countdownMs: 3 * SECOND_MS,
  crashChance: 0.25,
  /** A duel that nobody ends is forgotten. */
  longestMs: 5 * MINUTE_MS,
  /** The last state before the line may lie this far in front of it. */
  metresShort: 30,
} as const;

/** Whether a car can have driven a whole duel with these figures. */
export function isWholeDuel(metres: number, seconds: number): boolean {
  return metres >= DUEL.metres - DUEL.metresShort && seconds >= DUEL.metres / FASTEST_CAR;
}

/** The game tells where the ghost is five times a second. */
const POSITION_RATE = { perSecond: 6, burst: 30 } as const;
const CALLS = { everyMs: SECOND_MS, goodForMs: MINUTE_MS } as const;

type State = Pick<Heard<'state'>, 'd' | 'v' | 'st'>;

interface Duel {
  /** The offer's end, or that of the duel. */
  until: number;
  /** Null while the offer is open. */
  goAt: number | null;
  /** Where the player was last seen before the go. */
  startD: number;
  hasCrashed: boolean;
}

interface Driver {
  accountId: number | null;
  /** Where the first offer comes, and from when on another one may. */
  offerAtD: number;
  offerFrom: number;
  d: number;
  duel: Duel | null;
  positions: Allowance;
}

export class GhostDuels {
  private readonly drivers = new Map<Player, Driver>();
  /** Of those who were cut off, by account. Their games drive on, and are back before long. */
  private readonly held: Map<number | null, Duel>;
  private readonly callRounds = new Rounds(CALLS.everyMs);

  constructor(private readonly room: Room) {
    this.held = new Map(keptHappening<[number, Duel][]>(room, 'duels'));
  }

  /** @param isBack the game was cut off, and has driven on */
  enter({ player, accountId }: Member, d: number, isBack: boolean): void {
    const { least, most } = OFFER.first;
    const offerAtD = d + least + this.room.backEnd.random.below(most - least + 1);
    const duel = (isBack && this.held.get(accountId)) || null;
    this.held.delete(accountId);
    // Whoever is back in a duel has to see how it ends before the next offer comes.
    const offerFrom = duel?.until ?? 0;
    this.drivers.set(player, { accountId, offerAtD, offerFrom, d, duel, positions: new Allowance(POSITION_RATE) });
  }

  /** A game that gives up has said so before. */
  leave(player: Player): void {
    const { duel, accountId = null } = this.drivers.get(player) ?? {};
    if (duel && accountId !== null) this.held.set(accountId, duel);
    this.drivers.delete(player);
  }

  noteState(member: Member, { d, v, st }: State, now: number): void {
    const driver = this.drivers.get(member.player);
    if (!driver) return;
    driver.d = d;
    const { duel } = driver;
    if (!duel) {
      const isDue = d >= driver.offerAtD && now >= driver.offerFrom;
      if (isDue && st === 'run' && v >= OFFER.fromSpeed && this.mayOffer(member))
        this.offer(member.player, driver, now);
    } else if (duel.goAt === null || now < duel.goAt) duel.startD = d;
    else if (st !== 'run' && !duel.hasCrashed) {
      duel.hasCrashed = true;
      this.keep();
    }
  }

  tick(now: number): void {
    for (const [accountId, { until }] of this.held) if (now >= until) this.held.delete(accountId);
    for (const [player, driver] of this.drivers) {
      if (!driver.duel || now < driver.duel.until + OFFER.graceMs) continue;
      driver.duel = null;
      player.send({ t: 'fm', a: 'gone' });
    }
    if (this.callRounds.begin(now)) this.followCall(now);
  }

  hear({ player, accountId, entry }: Member, frame: Heard<'fm'>, now: number): void {
    const driver = this.drivers.get(player);
    const duel = driver?.duel;
    if (!driver || !duel) return;
    // Both are said again by a game that may have missed the answer.
    if (frame.a === 'accept') this.start(player, duel, now);
    else if (frame.a === 'refuse') driver.duel = null;
    else if (duel.goAt === null) return;
    else if (frame.a === 'ghost') {
      if (driver.positions.take(now)) this.show(player, frame);
    } else if (frame.a === 'finish') {
      driver.duel = null;
      const hasWon = frame.result === 'win' && this.isWon(driver, duel, now);
      // A guest's name has no place for a tag.
      const granted = hasWon && accountId !== null && !entry.guest && this.reward(accountId);
      player.send({ t: 'fm', a: 'result', result: hasWon ? 'win' : 'lose', granted });
      this.keep();
    }
  }

  /** One ghost at a time: the others in the room have room for one beside their own. */
  private mayOffer({ hello }: Member): boolean {
    const isFree = this.held.size === 0 && [...this.drivers.values()].every(({ duel }) => duel === null);
    return isFree && Boolean(hello.fm) && switchOn(this.room.backEnd, 'fantasma');
  }

  private offer(player: Player, driver: Driver, now: number): void {
    driver.duel = { until: now + OFFER.openMs, goAt: null, startD: driver.d, hasCrashed: false };
    driver.offerFrom = now + OFFER.againMs;
    player.send({ t: 'fm', a: 'approach', ms: OFFER.openMs });
  }

  private start(player: Player, duel: Duel, now: number): void {
    duel.goAt = now + DUEL.countdownMs;
    duel.until = now + DUEL.longestMs;
    player.send({ t: 'fm', a: 'start', crash: this.room.backEnd.random.fraction() < DUEL.crashChance });
    this.keep();
  }

  private keep(): void {
    const running = [...this.drivers.values()].flatMap(({ accountId, duel }) => {
      return duel && accountId !== null ? [[accountId, duel]] : [];
    });
    keepHappening(this.room, 'duels', [...this.held, ...running]);
  }

  /** By the road that the relay saw the player drive since the go, and the time that it took. */
  private isWon({ d }: Driver, { goAt, startD, hasCrashed }: Duel, now: number): boolean {
    if (goAt === null || hasCrashed) return false;
    return isWholeDuel(d - startD, (now - goAt) / SECOND_MS);
  }

  /** Answers whether the tag is new to the account. */
  private reward(accountId: number): boolean {
    return giveItem(this.room.backEnd, accountId, PRIZE, 'ghost:duel');
  }

  private show(challenged: Player, { d, x }: { d: number; x: number }): void {
    for (const { player, hello } of this.room.members.values()) {
      if (player !== challenged && hello.fm) player.send({ t: 'fm', a: 'ghost', d, x }, 'passing');
    }
  }

  /** The staff has called the ghost to somebody. It comes whatever they have had before. */
  private followCall(now: number): void {
    if (this.drivers.size === 0) return;
    const answer = (accountId: number) => {
      const player = this.room.backEnd.relay.find(accountId);
      const driver = player && this.drivers.get(player);
      if (!driver || driver.duel) return false;
      this.offer(player, driver, now);
      return true;
    };
    takeCall(this.room.backEnd, 'ghost', answer, CALLS.goodForMs);
  }
}
