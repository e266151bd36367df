// Who waits for something scarce. Callers take turns, so whoever asks for much holds up only themselves.

export class FairLine<Waiting> {
  /** By caller: an account's id, or an address. The one whose turn is next stands first. */
  private readonly lines = new Map<string | number, Waiting[]>();

  add(caller: string | number, waiting: Waiting): void {
    const line = this.lines.get(caller);
    if (line) line.push(waiting);
    else this.lines.set(caller, [waiting]);
  }

  lengthOf(caller: string | number): number {
    return this.lines.get(caller)?.length ?? 0;
  }

  next(): Waiting | undefined {
    const [first] = this.lines;
    if (!first) return undefined;
    const [caller, line] = first;
    const next = line.shift();
    this.lines.delete(caller);
    if (line.length > 0) this.lines.set(caller, line);
    return next;
  }

  /** Takes away who came last, of the caller who has the most. */
  dropLast(): Waiting | undefined {
    let [longest, most]: [string | number, number] = ['', 0];
    for (const [caller, { length }] of this.lines) if (length >= most) [longest, most] = [caller, length];
    const dropped = this.lines.get(longest)?.pop();
    if (most === 1) this.lines.delete(longest);
    return dropped;
  }
}
