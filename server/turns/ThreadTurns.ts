// How callers share the one thread on which every race runs. Whatever is done for somebody begins with a turn, and they
// pay for the time that it takes until it waits for something. Races go first, and between a few turns the thread looks
// for what has come meanwhile: so nobody's flood, from however many sockets and accounts, holds up a race.

import { nextTick } from 'node:process';
// Imported, since a test that stops the clock would otherwise stop the turns too.
import { setImmediate } from 'node:timers';
import { networksOf } from '../http/callerAddress';
import { commonReason, type Refusal, refuse } from '../http/reasons';
import { FairLine } from './FairLine';

/** For so long the thread works before it looks again. In less time, a room's states would leave in more pieces. */
const SLICE_MS = 3;
/** Node meets one new connection a look. While others wait, it looks again, up to so often. */
const MOST_LOOKS = 10;
/**
 * Of all: beyond that, whoever asks for most is turned away. They take 200 MB. Two thousand phones that load the game over
 * six lines each, behind one address, only wait a little longer.
 */
const MOST_REQUESTS = 12_000;
/** While requests wait, races may take up to three quarters of the time. */
const PRICES = { races: 1 / 3, requests: 1 } as const;

interface Waiting {
  begin(): void;
  turnAway(why: Refusal): void;
}

export interface Caller {
  address: string;
  /** Of those behind the address: an account's id, or a group without one. */
  who: string | number;
}

/** The game keeps a result that meets a fault of the server, and sends it again. */
const tooMany = () => refuse(commonReason('http.tooMany'), { status: 503 });

const placeOf = (what: keyof typeof PRICES, { address, who }: Caller) => [what, ...networksOf(address), String(who)];

export class ThreadTurns {
  private readonly line = new FairLine<Waiting>(PRICES);
  private isWorking = false;
  private hasMetSomebody = false;

  /**
   * Whoever awaits it goes on in the caller's turn, which lasts until they wait for something else: then they need
   * another one.
   */
  take(what: keyof typeof PRICES, address: string, who: Caller['who']): Promise<void> {
    return new Promise((begin, turnAway) => {
      this.line.add(placeOf(what, { address, who }), { begin, turnAway });
      if (this.line.count(['requests']) > MOST_REQUESTS) this.line.dropLast(['requests'])?.turnAway(tooMany());
      if (this.isWorking) return;
      this.isWorking = true;
      setImmediate(() => void this.work());
    });
  }

  /** To be called with every new connection. */
  noteConnection(): void {
    this.hasMetSomebody = true;
  }

  /** Who of them has used least. Whatever players share is then done as soon as if they had it to themselves. */
  leastUsed(what: keyof typeof PRICES, callers: readonly Caller[]): Caller | undefined {
    const [first, ...others] = callers.map((caller) => ({ caller, place: placeOf(what, caller) }));
    return others.reduce((least, each) => (this.line.hasUsedLess(each.place, least.place) ? each : least), first)
      ?.caller;
  }

  private async work(): Promise<void> {
    let looksAt = performance.now() + SLICE_MS;
    for (let turn = this.line.next(); turn; turn = this.line.next()) {
      const start = performance.now();
      turn.who.begin();
      await allThatFollows();
      const end = performance.now();
      turn.pay(end - start);
      if (end < looksAt) continue;
      await this.lookAround();
      looksAt = performance.now() + SLICE_MS;
    }
    this.isWorking = false;
  }

  /** Whatever has come meanwhile gets into line. */
  private async lookAround(): Promise<void> {
    for (let looks = 0; looks === 0 || (this.hasMetSomebody && looks < MOST_LOOKS); looks++) {
      this.hasMetSomebody = false;
      await new Promise<void>((resolve) => void setImmediate(resolve));
    }
  }
}

/** Node comes to the next tick only when no promise is left that could go on. */
const allThatFollows = () => new Promise<void>((resolve) => queueMicrotask(() => nextTick(resolve)));
