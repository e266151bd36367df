/** The fingers on a picture: one drags it, two pinch it. Whoever listens to the pointers passes their events on. */

type Finger = Pick<PointerEvent, 'pointerId' | 'clientX' | 'clientY'>;

export class HeldFingers {
  /** How far they have moved since the first one came down, in pixels. */
  travelPx = 0;
  private readonly places = new Map<number, { x: number; y: number }>();

  /** @param onPinch is told how much further apart the two were before */
  constructor(
    private readonly onDrag: (dx: number, dy: number) => void,
    private readonly onPinch: (factor: number) => void,
  ) {}

  get none(): boolean {
    return this.places.size === 0;
  }

  press({ pointerId, clientX, clientY }: Finger): void {
    if (this.none) this.travelPx = 0;
    this.places.set(pointerId, { x: clientX, y: clientY });
  }

  move({ pointerId, clientX, clientY }: Finger): void {
    const place = this.places.get(pointerId);
    if (!place) return;
    const before = this.spread();
    const [dx, dy] = [clientX - place.x, clientY - place.y];
    place.x = clientX;
    place.y = clientY;
    this.travelPx += Math.abs(dx) + Math.abs(dy);
    const now = this.spread();
    if (this.places.size === 1) this.onDrag(dx, dy);
    else if (before > 0 && now > 0) this.onPinch(before / now);
  }

  /** Answers whether it was one of them. */
  release({ pointerId }: Pick<Finger, 'pointerId'>): boolean {
    return this.places.delete(pointerId);
  }

  private spread(): number {
    const [first, second = first] = this.places.values();
    return Math.hypot(first.x - second.x, first.y - second.y);
  }
}
