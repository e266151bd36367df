// Of passwords only a few are hashed at once, since that takes more than the thread's time. The others wait, and their
// networks take turns.
import { networksOf } from '../http/callerAddress';
import { defineReasons, type Refusal, refuse } from '../http/reasons';
import { FairLine } from './FairLine';

const reason = defineReasons({
  'password.busy': 'Muita gente está entrando ao mesmo tempo. Tente de novo em alguns segundos.',
});

/** Each takes a core for 50 ms: half of the threads that Node has beside that of the races. They wait five seconds. */
const HASHES = { atOnce: 2, mostWaiting: 200 } as const;

interface Waiting {
  begin(): void;
  turnAway(why: Refusal): void;
}

export class FewAtOnce {
  private running = 0;
  private readonly line = new FairLine<Waiting>();

  /** Throws the refusal when too many wait, and most of them come from that network. */
  async run<Result>(address: string, work: () => Promise<Result>): Promise<Result> {
    await new Promise<void>((begin, turnAway) => {
      this.line.add(networksOf(address), { begin, turnAway });
      this.goOn();
      if (this.line.count() <= HASHES.mostWaiting) return;
      this.line.dropLast()?.turnAway(refuse(reason('password.busy'), { status: 429 }));
    });
    try {
      return await work();
    } finally {
      this.running--;
      this.goOn();
    }
  }

  private goOn(): void {
    const next = this.running < HASHES.atOnce ? this.line.next() : undefined;
    if (!next) return;
    this.running++;
    next.pay(1);
    next.who.begin();
  }
}
