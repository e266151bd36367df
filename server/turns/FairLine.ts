// Who waits for something scarce, such as the thread. Whoever has used least of it of late comes next: of the networks
// first, then of the players behind one. So whoever asks for much holds up only themselves, in however many names.

/** Where somebody stands: the groups to which they belong, the widest first, and themselves. */
export type Place = readonly string[];

class Branch<Waiting> {
  /** How many wait here, or in a branch of it. */
  count = 0;
  readonly waiting: Waiting[] = [];
  private readonly byName = new Map<string, Branch<Waiting>>();
  /** Whoever has used least comes first, and of equals who was here first. */
  private readonly byUse: Branch<Waiting>[] = [];

  /** @param used how much it has used; only the difference to its neighbours counts */
  constructor(
    private readonly name = '',
    private readonly price = 1,
    private used = 0,
  ) {}

  find(name: string): Branch<Waiting> | undefined {
    return this.byName.get(name);
  }

  /** Whoever is not here has used as little as anybody. */
  usedBy(name: string): number {
    return this.byName.get(name)?.used ?? Number.NEGATIVE_INFINITY;
  }

  grow(name: string, price: number): Branch<Waiting> {
    // Nobody saves up turns while they are away.
    const branch = new Branch<Waiting>(name, price, this.byUse[0]?.used);
    this.byName.set(name, branch);
    this.line(branch);
    return branch;
  }

  /** Whoever has used no more than the others and waits for nothing is forgotten. */
  leastUsed(): Branch<Waiting> | undefined {
    for (let [first] = this.byUse; first?.count === 0; [first] = this.byUse) {
      this.byUse.shift();
      this.byName.delete(first.name);
    }
    return this.byUse[0];
  }

  /** The branch that had the last turn is still the first. */
  payForLast(amount: number): void {
    const last = this.byUse.shift();
    if (!last) return;
    last.used += amount * last.price;
    this.line(last);
  }

  /** Of equals the one whose turn is farthest. */
  mostWaiting(): Branch<Waiting> | undefined {
    return this.byUse.reduce((most, branch) => (branch.count >= most.count ? branch : most), this.byUse[0]);
  }

  private line(branch: Branch<Waiting>): void {
    let [from, to] = [0, this.byUse.length];
    while (from < to) {
      const middle = (from + to) >> 1;
      if (this.byUse[middle].used <= branch.used) from = middle + 1;
      else to = middle;
    }
    this.byUse.splice(from, 0, branch);
  }
}

interface Turn<Waiting> {
  who: Waiting;
  /** To be called with what the turn has used, before the next one. */
  pay(amount: number): void;
}

export class FairLine<Waiting> {
  private readonly root = new Branch<Waiting>();

  /** @param prices of groups that pay more or less than 1 for what they use, and so get a smaller or a larger share */
  constructor(private readonly prices: Readonly<Record<string, number>> = {}) {}

  add(place: Place, who: Waiting): void {
    let branch = this.root;
    branch.count++;
    for (const name of place) {
      branch = branch.find(name) ?? branch.grow(name, this.prices[name] ?? 1);
      branch.count++;
    }
    branch.waiting.push(who);
  }

  /** How many wait in a group. */
  count(group: Place = []): number {
    return this.wayTo(group).at(-1)?.count ?? 0;
  }

  /** By the first group that the two do not share. */
  hasUsedLess(place: Place, other: Place): boolean {
    let branch: Branch<Waiting> | undefined = this.root;
    for (const [depth, name] of place.entries()) {
      if (name !== other[depth]) return branch !== undefined && branch.usedBy(name) < branch.usedBy(other[depth]);
      branch = branch?.find(name);
    }
    return false;
  }

  next(): Turn<Waiting> | undefined {
    const way = [this.root];
    for (let next = this.root.leastUsed(); next; next = next.leastUsed()) way.push(next);
    const who = this.takeFrom(way, 'first');
    const pay = (amount: number) => {
      for (const branch of way) branch.payForLast(amount);
    };
    return who && { who, pay };
  }

  /** Takes away who came last, of those in the group who ask for most. */
  dropLast(group: Place = []): Waiting | undefined {
    const way = this.wayTo(group);
    for (let next = way.at(-1)?.mostWaiting(); next; next = next.mostWaiting()) way.push(next);
    return this.takeFrom(way, 'last');
  }

  private wayTo(place: Place): Branch<Waiting>[] {
    const way = [this.root];
    for (const name of place) {
      const next = way[way.length - 1].find(name);
      if (!next) return [];
      way.push(next);
    }
    return way;
  }

  private takeFrom(way: readonly Branch<Waiting>[], which: 'first' | 'last'): Waiting | undefined {
    const waiting = way.at(-1)?.waiting ?? [];
    if (waiting.length === 0) return undefined;
    for (const branch of way) branch.count--;
    return which === 'first' ? waiting.shift() : waiting.pop();
  }
}
