// Where password hashes wait for their turn. Each takes a core for 50 ms, on the few threads on which Node also reads
// the game's files, so only some run at once.
import { defineReasons, type Refusal, refuse } from '../http/reasons';
import { FairLine } from './FairLine';

const MOST = {
  /** Half of Node's threads. */
  atOnce: 2,
  /** Of all callers: five seconds. */
  waiting: 200,
} as const;

const reason = defineReasons({
  'password.busy': 'Muita gente está entrando ao mesmo tempo. Tente de novo em alguns segundos.',
});

interface Waiting {
  start(): void;
  turnAway(why: Refusal): void;
}

export class HashLine {
  private running = 0;
  private waiting = 0;
  private readonly line = new FairLine<Waiting>();

  /** Throws the refusal when too many wait, and most of them come from that address. */
  async run<Result>(address: string, hash: () => Promise<Result>): Promise<Result> {
    if (this.running < MOST.atOnce) this.running++;
    else await this.turn(address);
    try {
      return await hash();
    } finally {
      this.passOn();
    }
  }

  private turn(address: string): Promise<void> {
    return new Promise((start, turnAway) => {
      this.line.add(address, { start, turnAway });
      if (this.waiting < MOST.waiting) this.waiting++;
      else this.line.dropLast()?.turnAway(refuse(reason('password.busy'), { status: 429 }));
    });
  }

  private passOn(): void {
    const next = this.line.next();
    if (!next) {
      this.running--;
      return;
    }
    this.waiting--;
    next.start();
  }
}
