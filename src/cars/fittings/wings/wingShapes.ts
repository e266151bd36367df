/** The shapes that wings are made of. They are cached, and every request gets a copy that it may bend. */
import { BoxGeometry, type BufferGeometry, Shape } from 'three';
import { getOrMake } from '@/base/collections/getOrMake';
import { LruMap } from '@/base/collections/LruMap';
import type { Point2 } from '@/cars/catalogue/CarSpec';
import { evenly, extrudeAcross, shapeOf, solid, type Vec3 } from '@/cars/fittings/shapes/solids';

/** A foot has a vertex this often along the car, so that it can follow the deck. */
export const FOOT_STEP_M = 0.04;
const WEDGE = { stepAcrossM: 0.13, endM: 0.01 } as const;
const BLADE = { cornerM: 0.03, bevelM: 0.006 } as const;

const shapes = new LruMap<string, BufferGeometry>(24);

function copyOf(kind: string, sizes: readonly number[], make: () => BufferGeometry): BufferGeometry {
  const key = `${kind}:${sizes.map((size) => size.toFixed(3)).join(':')}`;
  const shape = getOrMake(shapes, key, make);
  return shape.clone();
}

/** A box that stands on y = 0. */
export function slab([w, h, d]: Vec3, stepsAcross: number, stepsAlong: number): BufferGeometry {
  return copyOf('slab', [w, h, d, stepsAcross, stepsAlong], () =>
    new BoxGeometry(w, h, d, stepsAcross, 1, stepsAlong).translate(0, h / 2, 0),
  );
}

/** A plane round its own centre, its blunt edge towards the nose. */
export function airfoil([span, t, chord]: Vec3): BufferGeometry {
  return copyOf('foil', [span, chord, t], () => {
    const [nose, tail] = [-chord / 2, chord / 2];
    const upper = new Shape().moveTo(nose, 0).bezierCurveTo(nose, 0.7 * t, -0.2 * chord, t, 0.05 * chord, 0.8 * t);
    const lower = new Shape().moveTo(tail, 0).bezierCurveTo(0.1 * chord, -0.1 * t, -0.3 * chord, -0.35 * t, nose, 0);
    const trailing = { x: tail, y: Math.max(0.006, 0.18 * t) };
    const section = [...upper.getPoints(5), trailing, trailing, { x: tail, y: 0 }, ...lower.getPoints(5).slice(0, -1)];
    return solid([-span / 2, span / 2].map((x) => section.map((point): Vec3 => [x, point.y - 0.3 * t, point.x])));
  });
}

/** An end plate round its own centre, its leading corners cut back. */
export function endPlate([thickness, h, d]: Vec3): BufferGeometry {
  // biome-ignore format: a drawing reads best with its points side by side
  const outline = [[-0.5, -0.22], [-0.36, -0.5], [0.3, -0.5], [0.5, -0.2], [0.5, 0.44], [0.46, 0.5], [0, 0.46], [-0.5, 0.16]];
  return copyOf('plate', [thickness, h, d], () =>
    extrudeAcross(shapeOf(outline.map(([z, y]) => [z * d, y * h])), thickness),
  );
}

export interface BladeTop {
  width: number;
  /** How far behind the foot's middle it lies. */
  offset: number;
}

/** An upright plate on y = 0 that narrows from a long foot to a short, rounded top. */
export function blade([thickness, height, length]: Vec3, { width, offset }: BladeTop): BufferGeometry {
  return copyOf('blade', [length, width, height, thickness, offset], () => {
    const { cornerM, bevelM } = BLADE;
    const [front, rear] = [offset - width / 2, offset + width / 2];
    const foot = evenly(-length / 2, length / 2, Math.max(1, Math.round(length / FOOT_STEP_M)));
    const outline = shapeOf(foot.map((z): Point2 => [z, 0]))
      .lineTo(rear, height - cornerM)
      .quadraticCurveTo(rear, height, rear - cornerM, height)
      .lineTo(front + cornerM, height)
      .quadraticCurveTo(front, height, front, height - cornerM);
    return extrudeAcross(outline, thickness, {
      bevelEnabled: true,
      bevelThickness: bevelM,
      bevelSize: bevelM,
      bevelSegments: 1,
    });
  });
}

/** A spoiler on y = 0 that rises from nothing to a tall edge at the rear. */
export function wedge([width, h, chord]: Vec3): BufferGeometry {
  return copyOf('wedge', [width, chord, h], () => {
    const [nose, tail] = [-chord / 2, chord / 2];
    const foot = evenly(nose, tail - 0.01, Math.max(3, Math.round(chord / FOOT_STEP_M))).map((x) => ({ x, y: -0.004 }));
    const top = new Shape()
      .moveTo(tail, 0.75 * h)
      .quadraticCurveTo(tail - 0.004, h, tail - 0.03, h)
      .quadraticCurveTo(-0.1 * chord, 0.55 * h, nose, 0.004);
    const section = [foot[0], ...foot, foot[foot.length - 1], ...top.getPoints(4)];
    const ring = (x: number, scale: number) => section.map((point): Vec3 => [x, point.y * scale, point.x]);
    // The spoiler dies away into the deck at its tips instead of ending in a wall.
    const span = evenly(-width / 2, width / 2, Math.max(8, Math.round(width / WEDGE.stepAcrossM)));
    const rings = span.map((x) => ring(x, 1 - 0.4 * (Math.abs(2 * x) / width) ** 4));
    return solid([ring(-width / 2 - WEDGE.endM, 0.2), ...rings, ring(width / 2 + WEDGE.endM, 0.2)]);
  });
}
