/** Things that others own, and that must be told of a change while they last. Whatever is gone is forgotten by itself. */
export class WeakList<Item extends object> {
  private references: WeakRef<Item>[] = [];
  private sweepsAt = 64;

  add(item: Item): void {
    this.references.push(new WeakRef(item));
    if (this.references.length < this.sweepsAt) return;
    this.references = this.references.filter((reference) => reference.deref());
    this.sweepsAt = Math.max(this.sweepsAt, 2 * this.references.length);
  }

  forEach(visit: (item: Item) => void): void {
    for (const reference of this.references) {
      const item = reference.deref();
      if (item) visit(item);
    }
  }
}
