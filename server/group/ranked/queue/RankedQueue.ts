// The players who wait for a duel of one size. Each is told how far the search has widened.
import { mean } from '@/base/collections/samples';
import type { BackEnd } from '../../../BackEnd';
import type { Heard } from '../../../online/frames/clientFrames';
import { saying } from '../../../online/onlineTexts';
import type { Player } from '../../../online/Player';
import type { WaitingLine } from '../../../online/race/Queue';
import type { Link } from '../../../sockets/service';
import { SECOND_MS } from '../../../time/calendar';
import { type Challenger, RankedDuel } from '../duel/RankedDuel';
import { acceptEachOther, bandAfter, formTeams, type Unit } from './teams';

const EVERY_MS = { search: SECOND_MS, news: 3 * SECOND_MS } as const;
const PARTY_WAIT_MS = 20 * SECOND_MS;
/** After so long with nobody in reach, a casual race is offered. */
const CASUAL_AFTER_MS = 90 * SECOND_MS;
const WAITS_REMEMBERED = 8;

interface Waiting extends Challenger {
  /** The player's points. */
  pr: number;
  since: number;
  grp?: Heard<'queue'>['grp'];
}

interface Party extends Unit {
  members: Waiting[];
}

export class RankedQueue implements WaitingLine {
  private waiting: Waiting[] = [];
  private searchedAt = 0;
  private toldAt = 0;
  /** How long the latest ones waited, in ms. */
  private waits: number[] = [];

  constructor(
    private readonly backEnd: BackEnd,
    private readonly size: number,
    private readonly start: (duel: RankedDuel, now: number) => void,
  ) {}

  get count(): number {
    return this.waiting.length;
  }

  get links(): Link[] {
    return this.waiting.map(({ entrant }) => entrant.player.link);
  }

  join(challenger: Challenger, pr: number, now: number, grp?: Waiting['grp']): void {
    const { player } = challenger.entrant;
    if (grp && grp.n > this.size) {
      player.send({ t: 'notice', ...saying('online.groupTooBig') });
      return;
    }
    this.waiting.push({ ...challenger, pr, since: now, grp });
    player.queue = this;
    this.search(now);
    this.tellAll(now);
  }

  leave(player: Player): void {
    this.waiting = this.waiting.filter(({ entrant }) => entrant.player !== player);
    player.queue = null;
  }

  /** Only a casual queue starts early. */
  setReady(): void {}

  tick(now: number): void {
    if (now - this.searchedAt >= EVERY_MS.search) this.search(now);
    if (now - this.toldAt >= EVERY_MS.news) this.tellAll(now);
  }

  private search(now: number): void {
    this.searchedAt = now;
    for (let teams = this.nextTeams(now); teams; teams = this.nextTeams(now)) {
      const [home, away] = teams.map((team) => team.flatMap(({ members }) => members));
      for (const { entrant, since } of [...home, ...away]) {
        this.leave(entrant.player);
        this.waits = [...this.waits, now - since].slice(-WAITS_REMEMBERED);
      }
      this.start(new RankedDuel(this.backEnd, [home, away]), now);
    }
  }

  private nextTeams(now: number) {
    return formTeams(this.parties(now), this.size, now);
  }

  /** Whoever comes with a party waits for all of it, but not for ever. */
  private parties(now: number): Party[] {
    const byKey = new Map<unknown, Waiting[]>();
    const devices = new Set<string>();
    const areCompared = this.size > 1 && !this.backEnd.settings.sameDeviceDuels;
    for (const each of this.waiting) {
      // Two accounts on one device annul their duel. In teams others would lose it too, so only the first has a turn.
      if (devices.has(each.dev)) continue;
      if (areCompared && each.dev && each.entrant.player.isThere) devices.add(each.dev);
      const key = each.grp?.key ?? each;
      byKey.set(key, [...(byKey.get(key) ?? []), each]);
    }
    return [...byKey.values()]
      .filter((members) => members.length <= this.size && members.every(({ entrant }) => entrant.player.isThere))
      .filter(([first, ...others]) => others.length + 1 >= (first.grp?.n ?? 1) || now - first.since >= PARTY_WAIT_MS)
      .map((members) => ({
        members,
        size: members.length,
        pr: mean(members.map(({ pr }) => pr)),
        since: members[0].since,
      }));
  }

  private tellAll(now: number): void {
    this.toldAt = now;
    for (const each of this.waiting) {
      const { entrant, pr, since } = each;
      const waited = now - since;
      const band = bandAfter(waited);
      const news = {
        pr,
        lo: pr - band,
        hi: pr + band,
        n: this.count,
        T: this.size,
        w: Math.floor(waited / SECOND_MS),
        est: this.expectedWait(),
        casual: waited >= CASUAL_AFTER_MS && !this.hasRival(each, now),
      };
      // With every passing frame the client is asked whether it is there: see `Player.isThere`.
      entrant.player.send({ t: 'rk', a: 'q', ...news }, 'passing');
    }
  }

  private hasRival(own: Waiting, now: number): boolean {
    const isMate = ({ grp }: Waiting) => grp !== undefined && grp.key === own.grp?.key;
    return this.waiting.some((other) => other !== own && !isMate(other) && acceptEachOther(own, other, now));
  }

  /** In seconds; 0 when nobody has been through lately. */
  private expectedWait(): number {
    return Math.round(mean(this.waits) / SECOND_MS);
  }
}
