/** The solid shapes that only a few models carry: scoops, buttresses, fins, raised trims and fender pods. */
import { type BufferGeometry, CatmullRomCurve3, PlaneGeometry, Shape, Vector3 } from 'three';
import { lerp } from '@/base/maths';
import type { CarSpec, FenderPods, Outline, Point2 } from '@/cars/catalogue/CarSpec';
import { sharedPiece } from '@/cars/geometry/sharing/sharedPiece';
import { evenly, extrudeAcross, shapeOf, sheet, solid, type Vec3 } from './shapes/solids';
import type { SideArch } from './sideMap';

type Scoop = NonNullable<CarSpec['scoop']>;

const SUNK_M = 0.02;
const FIN_THICKNESS_M = 0.018;
const BUTTRESS_ARCH_M = 0.035;
const RIB = {
  fine: { stepM: 0.008, across: 9 },
  usual: { stepM: 0.02, across: 5 },
  flat: { stepM: 0.035, across: 2 },
  flatProudM: 0.003,
  edgeM: -0.006,
  slopeStepM: 0.004,
} as const;

// biome-ignore format: one section a line
const BUTTRESS_SECTIONS = {
  square: [[-0.5, -0.5], [0.5, -0.5], [0.5, 0.5], [-0.5, 0.5]],
  octagon: [[-0.5, -0.3], [-0.42, -0.5], [0.42, -0.5], [0.5, -0.3], [0.5, 0.3], [0.42, 0.5], [-0.42, 0.5], [-0.5, 0.3]],
} as const satisfies Record<string, Outline>;

/**
 * Side view with the front at negative x, starting and ending below y = 0 so that the foot sinks
 * into the body. The fixed offsets keep their order only in a scoop that is long enough: over 0.33
 * m for the tapered kind, over 0.13 m for a shaker.
 */
function scoopOutline({ kind, l, h }: Scoop): Shape {
  const [front, rear] = [-l / 2, l / 2];
  const outline = new Shape().moveTo(front, -SUNK_M);
  if (kind === 'shaker') {
    outline
      .lineTo(front, h)
      .lineTo(front + 0.05, 1.02 * h)
      .lineTo(rear - 0.08, 0.72 * h);
    return outline.quadraticCurveTo(rear, 0.66 * h, rear, 0.4 * h).lineTo(rear, -SUNK_M);
  }
  outline.lineTo(front, 0.9 * h).quadraticCurveTo(front + 0.02, h, front + 0.08, h);
  return outline.lineTo(rear - 0.25, 0.55 * h).quadraticCurveTo(rear - 0.05, 0.1 * h, rear, -SUNK_M);
}

/** Both stand on y = 0, the mouth towards the nose. */
export function hoodScoopShell(scoop: Scoop): { shell: BufferGeometry; mouth: BufferGeometry } {
  const { kind, w, l, h } = scoop;
  // Holds every field that the two builders below read. Another field that shapes them must join
  // it, or scoops that differ only there would ask for the same piece.
  const key = [kind, w, l, h].join(':');
  // The bevel adds its thickness at both ends, so the extrusion is made shorter by twice that and
  // the shell still comes out w wide. At w = 0.2 the bevel is 0.016; from 0.25 on it stays at
  // 0.02.
  const bevel = Math.min(0.02, 0.08 * w);
  const rounded = { bevelEnabled: true, bevelThickness: bevel, bevelSize: 0.8 * bevel, bevelSegments: 2 };
  // For h = 0.1 a shaker's mouth reaches from 0.02 to 0.092, the other kind's from 0.0225 to
  // 0.0775.
  const [height, centre] = kind === 'shaker' ? [0.72 * h, 0.56 * h] : [0.55 * h, 0.5 * h];
  return {
    shell: sharedPiece(`scoop:${key}`, () => extrudeAcross(scoopOutline(scoop), w - 2 * bevel, rounded)),
    mouth: sharedPiece(`scoopMouth:${key}`, () =>
      new PlaneGeometry(0.8 * w, height).rotateY(Math.PI).translate(0, centre, -l / 2 - bevel - 0.002),
    ),
  };
}

/** An arch from the roof's corner down to the deck, which swings outwards early. */
export function buttressPath(from: Vec3, to: Vec3): Vector3[] {
  return evenly(0, 1, 6).map((share) => {
    // The sine is zero at both ends, so the arch lifts the middle by its full 3.5 cm and leaves
    // the end points where they were given.
    const y = lerp(from[1], to[1], share) + BUTTRESS_ARCH_M * Math.sin(Math.PI * share);
    // Halfway down, x has already covered 1 - 0.5² = 75 % of its way, z only half.
    return new Vector3(lerp(from[0], to[0], 1 - (1 - share) ** 2), y, lerp(from[2], to[2], share));
  });
}

/** A flat blade along the path, which rolls outwards as it comes down. */
export function buttressTube(path: Vector3[], width: number, thickness: number, coarse: boolean): BufferGeometry {
  const curve = new CatmullRomCurve3(path, false, 'centripetal');
  const rings = evenly(0, 1, coarse ? 10 : 22).map((share) => {
    const [centre, along] = [curve.getPoint(share), curve.getTangent(share)];
    // Level and square to the path, then rolled about it by 0.12 rad at the top and 0.92 at the
    // bottom. A path that ran straight down would leave no level direction, and the section would
    // shrink to nothing.
    const across = new Vector3(along.z, 0, -along.x).normalize().applyAxisAngle(along, -0.12 - 0.8 * share ** 2);
    const up = along.clone().cross(across);
    // Three quarters of the width at the top, all of it at a share of about 0.36, and three
    // quarters again from 0.71 down, where the clamp holds the sine at zero.
    const span = width * (0.75 + 0.25 * Math.sin(Math.PI * Math.min(1, 1.4 * share)));
    return BUTTRESS_SECTIONS[coarse ? 'square' : 'octagon'].map(([u, v]) =>
      centre
        .clone()
        .addScaledVector(across, u * span)
        .addScaledVector(up, v * thickness)
        .toArray(),
    );
  });
  return solid(rings);
}

export function finGeometry(fin: NonNullable<CarSpec['fin']>, centreLineY: (z: number) => number): BufferGeometry {
  const { from, to, top, thick = FIN_THICKNESS_M } = fin;
  const foot = evenly(0, 1, 10).map((share): Point2 => {
    const z = -lerp(from, to, share);
    // Where the body rises above the blade's top line, the foot follows that line instead, so the
    // outline does not cross itself.
    return [z, Math.min(centreLineY(z), lerp(top[0], top[1], share)) - SUNK_M];
  });
  // Runs along the foot and back over the top, whose far end is kept at least 3 cm above the foot
  // so that the blade does not close to a point.
  return extrudeAcross(
    shapeOf([...foot, [-to, Math.max(foot[foot.length - 1][1] + 0.03, top[1])], [-from, top[0]]]),
    thick,
  );
}

/** A smooth line through side-view points, in the plane x = 0. */
function sideCurve(points: Outline): CatmullRomCurve3 {
  return new CatmullRomCurve3(
    points.map(([station, y]) => new Vector3(0, y, -station)),
    false,
    'centripetal',
  );
}

/**
 * A rounded rib on the right side, or a flat strip for a trim without `lift`: cut out of the shell, a line that thin
 * would break up. One piece for each stretch between the wheel arches.
 */
export function* liftedTrimGeometry(
  { pts, w, lift }: NonNullable<CarSpec['sideTrim']>[number],
  fine: boolean,
  sideX: (y: number, z: number) => number,
  arches: readonly SideArch[],
): Generator<void, BufferGeometry[]> {
  const { stepM, across } = lift ? RIB[fine ? 'fine' : 'usual'] : RIB.flat;
  // With a lift of 0.02 the crest stands 18 mm out in the middle and still about 3.7 mm at its
  // edges. A lift of 0 counts as none.
  const crest = evenly(-1, 1, across - 1).map(
    (r): Point2 => [r, lift ? lift * Math.sqrt(1 - 0.92 * r * r) - 0.002 : RIB.flatProudM],
  );
  // The outermost points lie 6 mm inside the body, which hides the open edges of the strip.
  const section: Outline = [[-1, RIB.edgeM], ...crest, [1, RIB.edgeM]];
  const curve = sideCurve(pts);
  const stretches: Vec3[][][] = [[]];
  // Steps are even in length along the curve: a flat strip of 1 m gets 29, and a very short one
  // still gets 8.
  for (const share of evenly(0, 1, Math.max(8, Math.ceil(curve.getLength() / stepM)))) {
    const [{ y, z }, along] = [curve.getPointAt(share), curve.getTangentAt(share)];
    // Half the trim's width is added so that its edge, not just its middle line, stays clear of
    // the opening. Each point skipped starts another stretch; the empty ones are dropped at the
    // end.
    if (arches.some((arch) => Math.hypot(z - arch.z, y - arch.y) < arch.open + w / 2)) {
      stretches.push([]);
      continue;
    }
    const step = RIB.slopeStepM;
    // The slopes of sideX by central differences, all scaled by 2 * step, so nothing needs
    // dividing before the vector is normalized.
    const normal = new Vector3(
      2 * step,
      sideX(y - step, z) - sideX(y + step, z),
      sideX(y, z - step) - sideX(y, z + step),
    ).normalize();
    // Each point reads the body at its own height and z, so a wide trim follows the curve of the
    // side instead of bridging it.
    const ring = section.map(([r, out]) => {
      const [atY, atZ] = [y + (r * w * along.z) / 2, z - (r * w * along.y) / 2];
      return new Vector3(sideX(atY, atZ), atY, atZ).addScaledVector(normal, out).toArray();
    });
    // push answers the new length, so the work pauses after every 24th ring of a stretch.
    if (stretches[stretches.length - 1].push(ring) % 24 === 0) yield;
  }
  return stretches.filter((rings) => rings.length > 1).map((rings) => sheet(rings, [1, 0, 0]));
}

/** A separate fender over the right wheel of an axle, fullest in its middle. */
export function fenderPodGeometry(
  pod: FenderPods['front'],
  axleZ: number,
  wheelR: number,
  segments: number,
): BufferGeometry {
  const { inner, outer, h } = pod;
  const curve = sideCurve(pod.pts);
  const rings = evenly(0, 1, segments).map((share) => {
    const [top, along] = [curve.getPoint(share), curve.getTangent(share)];
    const away = new Vector3(0, along.z, -along.y);
    // Turns the direction away from the wheel's centre, which lies at height wheelR, whichever way
    // round the points were drawn.
    if (away.y * (top.y - wheelR) + away.z * (top.z - axleZ) < 0) away.negate();
    const height = h * (0.3 + 0.7 * Math.sin(Math.PI * share));
    const at = (x: number, drop: number) => top.clone().addScaledVector(away, -drop).setX(x).toArray();
    // Half an ellipse from the inner edge over the top to the outer one: the drop is the full
    // height at both edges and zero in the middle.
    const crown = evenly(0, Math.PI, 10).map((a) =>
      at(lerp(inner, outer, (1 - Math.cos(a)) / 2), height * (1 - Math.sin(a))),
    );
    return [
      ...crown,
      ...[1 / 3, 2 / 3].map((back) => at(lerp(outer, inner, back), height + 0.01 * Math.sin(Math.PI * back))),
    ];
  });
  return solid(rings);
}
