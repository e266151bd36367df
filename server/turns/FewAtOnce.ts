// For work that takes more than the thread's time, such as hashing a password. Only a few pieces of it are done at once.
// The others wait, and those whose they are take turns.
import { FairLine, type Place } from './FairLine';

interface Waiting {
  begin(): void;
  turnAway(why: Error): void;
}

interface Most {
  atOnce: number;
  waiting: number;
}

export class FewAtOnce {
  private running = 0;
  private readonly line = new FairLine<Waiting>();

  /** @param tooMany is thrown at those who are turned away: once the line is full, at whoever asks for most */
  constructor(
    private readonly most: Most,
    private readonly tooMany: () => Error,
  ) {}

  async run<Result>(place: Place, work: () => Promise<Result>): Promise<Result> {
    await new Promise<void>((begin, turnAway) => {
      this.line.add(place, { begin, turnAway });
      this.goOn();
      if (this.line.count() > this.most.waiting) this.line.dropLast()?.turnAway(this.tooMany());
    });
    try {
      return await work();
    } finally {
      this.running--;
      this.goOn();
    }
  }

  private goOn(): void {
    const next = this.running < this.most.atOnce ? this.line.next() : undefined;
    if (!next) return;
    this.running++;
    next.pay(1);
    next.who.begin();
  }
}
