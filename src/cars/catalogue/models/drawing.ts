/** Shorthand for drawing a car by hand. Face drawings give the right half; the builder mirrors them. */
import type { ExhaustTip, FaceElement, LampElement, Outline, PlanEnds, Point2 } from '@/cars/catalogue/CarSpec';

type LampOptions = Partial<LampElement>;

function extent(points: Outline): { x: number; y: number; w: number; h: number } {
  const xs = points.map(([x]) => x);
  const ys = points.map(([, y]) => y);
  const [left, right, bottom, top] = [Math.min(...xs), Math.max(...xs), Math.min(...ys), Math.max(...ys)];
  return { x: (left + right) / 2, y: (bottom + top) / 2, w: right - left, h: top - bottom };
}

/** An ellipse as a polygon; `lean` shears its top outwards. */
export function oval(x: number, y: number, halfWidth: number, halfHeight: number, lean = 0, corners = 16): Outline {
  return Array.from({ length: corners }, (_, k) => {
    const angle = (2 * Math.PI * k) / corners;
    const rise = halfHeight * Math.sin(angle);
    return [x + halfWidth * Math.cos(angle) + lean * rise, y + rise];
  });
}

/** The line with every inner corner cut off, twice over: a few points become a curve. */
export function eased(points: Outline, passes = 2): Outline {
  if (passes === 0) return points;
  const towards = ([x, y]: Point2, [toX, toY]: Point2): Point2 => [x + (toX - x) / 4, y + (toY - y) / 4];
  const cut = points.flatMap((point, i) =>
    i === 0 || i === points.length - 1 ? [point] : [towards(point, points[i - 1]), towards(point, points[i + 1])],
  );
  return eased(cut, passes - 1);
}

/** A right half, drawn from the centre line back to the centre line, completed by its mirror image. */
export function bothHalves(half: Outline): Outline {
  return [...half, ...half.map(([x, y]): Point2 => [-x, y]).reverse()];
}

/**
 * Side windows that fill the greenhouse from the windscreen back to `rearEdge`, which runs from above the roof down
 * to below the belt. The builder trims the rest to the roof edge and the belt.
 */
export function windowsBackTo(rearEdge: Outline): Outline {
  const [ahead, above, below] = [2, 2.5, 0.3];
  const [top, bottom] = [rearEdge[0][0], rearEdge[rearEdge.length - 1][0]];
  return [[ahead, below], [ahead, above], [top, above], ...rearEdge, [bottom, below]];
}

/** Ends that round off in plan, each as [length, exponent]: the higher the exponent, the squarer the corner. */
export function roundEnds([nose, noseP]: Point2, [tail, tailP]: Point2): PlanEnds {
  return { nose: 0.8, tail: 0.86, round: { nose, tail, noseP, tailP } };
}

export function polyLamp(pts: Outline, options?: LampOptions): LampElement {
  const { x, y } = extent(pts);
  return { shape: 'poly', x, y, pts, ...options };
}

/** The dark cover that a group of lamps lies under. */
export function lens(pts: Outline, options?: LampOptions): LampElement {
  return polyLamp(pts, { lens: true, ...options });
}

export function lightLine(w: number, pts: Outline, options?: LampOptions): LampElement {
  return { ...polyLamp(pts), shape: 'line', w, ...options };
}

export function roundLamp(x: number, y: number, r = 0.03, options?: LampOptions): LampElement {
  return { shape: 'round', x, y, r, ...options };
}

export function ringLamp(x: number, y: number, r: number, w: number): LampElement {
  return roundLamp(x, y, r, { hollow: true, w });
}

export function boxLamp(x: number, y: number, w: number, h: number, options?: LampOptions): LampElement {
  return { shape: 'box', x, y, w, h, ...options };
}

export function opening(poly: Outline, options?: Partial<FaceElement>): FaceElement {
  return { ...extent(poly), poly, ...options };
}

export function pipePair(x: number, y: number, r = 0.045): ExhaustTip[] {
  return [-x, x].map((offset) => ({ x: offset, y, r }));
}

export function pipeQuad(x: number, y: number, r = 0.042): ExhaustTip[] {
  return [-x - 0.11, -x, x, x + 0.11].map((offset) => ({ x: offset, y, r }));
}
