/** The geometry of the alert layout: where a box finds room among others. It knows nothing of the page. */
import type { SafeInsets } from '@/shell/safeArea';
import { ALERT_GAP, type Band, EDGE_MARGIN, ROAD_BOX } from './alertTable';

/** Left, top, right and bottom, in screen pixels. */
export interface Box {
  x: number;
  y: number;
  r: number;
  b: number;
}

export interface Shift {
  x: number;
  y: number;
}

const ROAD_GAP = 1;
const COACH = { gap: 2, mostSteps: 12 } as const;

function overlaps(a: Box, b: Box, gap: number): boolean {
  return a.x < b.r + gap && a.r > b.x - gap && a.y < b.b + gap && a.b > b.y - gap;
}

function moved(box: Box, x: number, y: number): Box {
  return { x, y, r: x + box.r - box.x, b: y + box.b - box.y };
}

/** The screen during one attempt at a layout. It fills up as the alerts take their places. */
export class FreePlaces {
  private readonly area: Box;
  private readonly road: Box;
  private readonly taken: Box[];

  constructor(
    private readonly width: number,
    height: number,
    insets: SafeInsets,
    parts: readonly Box[],
  ) {
    this.area = {
      x: insets.l + EDGE_MARGIN,
      y: insets.t + EDGE_MARGIN,
      r: width - insets.r - EDGE_MARGIN,
      b: height - insets.b - EDGE_MARGIN,
    };
    this.road = { x: ROAD_BOX.x * width, y: ROAD_BOX.y * height, r: ROAD_BOX.r * width, b: ROAD_BOX.b * height };
    this.taken = [this.road, ...parts];
  }

  /** Takes the first free place in the bands, and answers the way there from `natural`. Null when there is none. */
  claim(natural: Box, bands: readonly Band[]): Shift | null {
    for (const band of bands) {
      const place = band === 'nat' ? this.ifFree(natural) : this.searchDown(natural, band);
      if (!place) continue;
      this.taken.push(place);
      return { x: place.x - natural.x, y: place.y - natural.y };
    }
    return null;
  }

  private searchDown(natural: Box, band: Exclude<Band, 'nat'>): Box | null {
    const { area, road } = this;
    const width = natural.r - natural.x;
    const x = { center: Math.round((this.width - width) / 2), left: area.x, right: area.r - width }[band];
    const lowest = band === 'center' ? road.y : area.b;
    for (let box = moved(natural, x, area.y); this.inside(box) && box.b <= lowest; ) {
      const blocker = this.blockerOf(box);
      if (!blocker) return box;
      const standsLeft = band === 'center' && blocker !== road && blocker.r <= this.width / 2;
      const beside = standsLeft && this.ifFree(moved(box, Math.round(blocker.r + ALERT_GAP + 1), box.y));
      if (beside) return beside;
      box = moved(box, x, Math.max(box.y + 2, blocker.b + this.gapTo(blocker) + 1));
    }
    return null;
  }

  private ifFree(box: Box): Box | null {
    return this.inside(box) && !this.blockerOf(box) ? box : null;
  }

  /** Half a pixel of grace: a box set against the right edge may miss it by a rounding error. */
  private inside({ x, y, r, b }: Box): boolean {
    const { area } = this;
    return x >= area.x - 0.5 && y >= area.y - 0.5 && r <= area.r + 0.5 && b <= area.b + 0.5;
  }

  private blockerOf(box: Box): Box | undefined {
    return this.taken.find((other) => overlaps(box, other, this.gapTo(other)));
  }

  private gapTo(other: Box): number {
    return other === this.road ? ROAD_GAP : ALERT_GAP;
  }
}

/** The coach steps to the right of what it covers on the left shoulder, or else down below it. */
export function coachShift(coach: Box, obstacles: readonly Box[], screenWidth: number): Shift {
  const coveredAt = (x: number, y: number): Box[] =>
    obstacles.filter((other) => overlaps(moved(coach, coach.x + x, coach.y + y), other, COACH.gap));

  let covered = coveredAt(0, 0);
  if (covered.length > 0 && covered.every(({ r }) => r <= screenWidth / 2)) {
    const x = Math.max(...covered.map(({ r }) => r)) + ALERT_GAP - coach.x;
    if (coach.r + x <= screenWidth - EDGE_MARGIN && coveredAt(x, 0).length === 0) return { x, y: 0 };
  }
  let y = 0;
  for (let step = 0; step < COACH.mostSteps && covered.length > 0; step++) {
    y = Math.max(...covered.map(({ b }) => b)) + ALERT_GAP - coach.y;
    covered = coveredAt(0, y);
  }
  return { x: 0, y };
}
