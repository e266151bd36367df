/** The places on screen that are taken. `next` is the candidate: it is filled, asked about, and kept or forgotten. */

/** On a screen whose edges are at 1 and −1. */
export interface ScreenBox {
  x: number;
  y: number;
  halfWidth: number;
  halfHeight: number;
}

/** Less than this share of the smaller one may be covered. */
const TOUCHING = 0.15;

const areaOf = ({ halfWidth, halfHeight }: ScreenBox): number => 4 * halfWidth * halfHeight;

function sharedArea(a: ScreenBox, b: ScreenBox, slack = 0): number {
  const width = a.halfWidth + b.halfWidth - Math.abs(a.x - b.x) + slack;
  const height = a.halfHeight + b.halfHeight - Math.abs(a.y - b.y) + slack;
  return width > 0 && height > 0 ? width * height : 0;
}

export class ScreenBoxes {
  private readonly boxes: ScreenBox[] = [];
  private count = 0;

  get next(): ScreenBox {
    if (this.boxes.length === this.count) this.boxes.push({ x: 0, y: 0, halfWidth: 0, halfHeight: 0 });
    return this.boxes[this.count];
  }

  keep(): void {
    this.count++;
  }

  clear(): void {
    this.count = 0;
  }

  /** Whether the candidate and a kept box are in each other's way. The slack is added to both extents of what they share. */
  collides(slack: number): boolean {
    const { next } = this;
    for (let i = 0; i < this.count; i++) {
      const box = this.boxes[i];
      if (sharedArea(next, box, slack) > TOUCHING * Math.min(areaOf(next), areaOf(box))) return true;
    }
    return false;
  }

  /** Whether a kept box has more than this share of the candidate. */
  isCovered(share: number): boolean {
    const { next } = this;
    for (let i = 0; i < this.count; i++) if (sharedArea(next, this.boxes[i]) > share * areaOf(next)) return true;
    return false;
  }
}
