/** Two strips of tape crossed over each lamp, as on a car that is taken to the track. */
import type { BufferGeometry, Material } from 'three';
import { getOrMake } from '@/base/collections/getOrMake';
import { clamp, lerp } from '@/base/maths';
import { boundsOf, LAMP_DEFAULTS, lampField } from '@/cars/body/regions/surfaceFields';
import { addMesh, type BuildContext, type ExtraLamp, surfaceZ } from '@/cars/build/buildContext';
import type { LampElement, Point2 } from '@/cars/catalogue/CarSpec';
import { NOSE, TAIL } from '@/cars/geometry/SideProfile';
import type { SurfaceProbeGrid } from '@/cars/geometry/SurfaceProbeGrid';
import { joinShapes } from '@/cars/geometry/shapes/joinShapes';
import { meshesUnder } from '@/cars/geometry/vertexBuffers';
import { parseTape, tapeColor } from '@/cars/look/accessoryCodes';
import { bareMat } from '@/cars/paint/carMaterials';
import { nearOnly, onBothSides, probeOver } from './shapes/placing';
import { evenly, sheet, type Vec3 } from './shapes/solids';

/**
 * The width is a share of the lamp's smaller side: 0.1 m gives 0.022 m, while 0.2 m would give
 * 0.044 m and is held to 0.036 m. The two lifts differ so that the second strip passes 1.4 mm over
 * the first where they cross.
 */
const TAPE = {
  widthShare: 0.22,
  narrowestM: 0.014,
  widestM: 0.036,
  widestOnPodM: 0.03,
  liftsM: [0.0028, 0.0042],
} as const;
const STRIP = { shortestM: 0.02, stepM: 0.028, coarseStepM: 0.05, insideEdgeM: 0.006, searchSteps: 48 } as const;
/** Lamps this close are one cluster; a second cluster is taped only when it is a real lamp beside the first. */
const CLUSTER = { fromCentreM: 0.02, gapM: 0.02, secondShare: 0.45, lowestM: 0.03, most: 2 } as const;

/** A lamp of the right side as seen from its end of the car. */
interface LampArea {
  /**
   * The box is in metres across the car from its centre plane, with heights in y. It may be larger
   * than the lamp, whose true outline is told by `inside`.
   */
  left: number;
  right: number;
  bottom: number;
  top: number;
  inside(x: number, y: number): boolean;
  /** This outline is the cover over a group of lamps. */
  lens?: boolean;
}

/**
 * Answers the z at a point of one end, negative at the nose and positive at the tail.
 */
type Surface = (x: number, y: number) => number;

/**
 * Keyed by colour code and shared by all cars, so a material from here must not be altered for one
 * of them.
 */
const tapes = new Map<string, Material>();

/**
 * A tape without a glow colour still shines faintly in its own, except code 'k', which stays dark.
 * The negative polygon offset draws the tape in front of the lens a few millimetres beneath it,
 * where depth precision could make them flicker from afar.
 */
function tapeMaterial(colorCode: string): Material {
  const { code, hex, glow } = tapeColor(colorCode);
  const emissive = glow
    ? { emissive: glow, emissiveIntensity: 0.9 }
    : { emissive: hex, emissiveIntensity: code === 'k' ? 0 : 0.16 };
  const overLamp = { polygonOffset: true, polygonOffsetFactor: -2, polygonOffsetUnits: -2 };
  return getOrMake(tapes, code, () => bareMat(hex, 0, 0.62, { name: `perso2-fita-${code}`, ...emissive, ...overLamp }));
}

function boxAround(x: number, y: number, w: number, h: number) {
  return { left: x - w / 2, right: x + w / 2, bottom: y - h / 2, top: y + h / 2 };
}

export function lampArea(lamp: LampElement): LampArea {
  const { shape, pts, hollow, lens, r = LAMP_DEFAULTS.r } = lamp;
  const x = Math.abs(lamp.x);
  if (shape === 'round') {
    // The stroke of a ring is centred on r, so half of it lies outside: r 0.08 with w 0.02 reaches
    // 0.09. The hole counts as inside, which lets the tape run across it.
    const radius = r + (hollow ? (lamp.w ?? LAMP_DEFAULTS.hollowW) / 2 : 0);
    return {
      ...boxAround(x, lamp.y, 2 * radius, 2 * radius),
      lens,
      inside: (u, v) => Math.hypot(u - x, v - lamp.y) < radius,
    };
  }
  const inside = (u: number, v: number) => lampField(lamp, { x: u, y: v, z: 0, nx: 0, ny: 0, nz: 1 }) > 0;
  if (!pts) return { ...boxAround(x, lamp.y, lamp.w ?? LAMP_DEFAULTS.w, lamp.h ?? LAMP_DEFAULTS.h), lens, inside };
  const { left, right, bottom, top } = boundsOf(pts);
  // Points of a line mark the middle of its stroke, so the box grows by half the stroke on each
  // side.
  const stroke = shape === 'line' ? (lamp.w ?? LAMP_DEFAULTS.lineW) : 0;
  return {
    ...boxAround((left + right) / 2, (bottom + top) / 2, right - left + stroke, top - bottom + stroke),
    lens,
    inside,
  };
}

/**
 * Needs at least one area, since the bounds of an empty list would be infinite. Gaps between the
 * lamps stay outside the outline though they lie within the box.
 */
function unionOf(areas: readonly LampArea[]): LampArea {
  return {
    left: Math.min(...areas.map(({ left }) => left)),
    right: Math.max(...areas.map(({ right }) => right)),
    bottom: Math.min(...areas.map(({ bottom }) => bottom)),
    top: Math.max(...areas.map(({ top }) => top)),
    inside: (x, y) => areas.some((area) => area.inside(x, y)),
  };
}

/** The one or two groups of lamps that are worth a cross. */
function lampClusters(lamps: readonly LampElement[]): LampArea[] {
  let groups: LampArea[][] = [];
  for (const drawn of lamps.filter(({ fine }) => !fine).map(lampArea)) {
    if (drawn.right <= CLUSTER.fromCentreM) continue;
    // A lamp that spans the centre is cut 2 cm short of it, because the finished cross is mirrored
    // and the two halves would otherwise meet.
    const area = { ...drawn, left: Math.max(drawn.left, CLUSTER.fromCentreM) };
    const near = groups.filter((group) => {
      const { left, right, bottom, top } = unionOf(group);
      // The largest of the four signed gaps decides, and overlap makes them negative. Two boxes
      // are therefore near when they lie within 2 cm both across and in height.
      return Math.max(left - area.right, area.left - right, bottom - area.top, area.bottom - top) <= CLUSTER.gapM;
    });
    // The new lamp fuses every group it is near, so one lamp between two groups turns them into
    // one.
    groups = [...groups.filter((group) => !near.includes(group)), [area, ...near.flat()]];
  }
  const sizeOf = ({ left, right, bottom, top }: LampArea) => (right - left) * (top - bottom);
  // A cover outline stands for its whole group; without one the union of the lamps does. The
  // largest comes first, as the test below measures against it.
  const clusters = groups
    .map((group) => group.find(({ lens }) => lens) ?? unionOf(group))
    .sort((a, b) => sizeOf(b) - sizeOf(a));
  // Beside a first cluster of 0.06 m² a second needs 0.027 m² and a height of 3 cm. The first is
  // exempt from both tests.
  const isLamp = (area: LampArea) =>
    sizeOf(area) >= CLUSTER.secondShare * sizeOf(clusters[0]) && area.top - area.bottom >= CLUSTER.lowestM;
  return clusters.filter((area, rank) => rank === 0 || isLamp(area)).slice(0, CLUSTER.most);
}

function extraLampArea({ x, y, w, h, round }: ExtraLamp): LampArea {
  // Dividing by w and h turns an oval lamp into a circle of radius 0.5. A square one answers true
  // everywhere, so its strips run to the corners of the box.
  return { ...boxAround(x, y, w, h), inside: (u, v) => !round || Math.hypot((u - x) / w, (v - y) / h) < 0.5 };
}

/** The last point of the lamp on the way from the middle of its box to a corner. */
function towardsCorner(area: LampArea, cornerX: number, cornerY: number): Point2 {
  const [midX, midY] = [(area.left + area.right) / 2, (area.bottom + area.top) / 2];
  const at = (share: number): Point2 => [lerp(midX, cornerX, share), lerp(midY, cornerY, share)];
  // The search goes from the corner inwards, so hollows nearer the middle do not end it early. For
  // a circle of radius 0.09 the first hit is 33/48, and backing off 6 mm gives a share of about
  // 0.64. If no step hits the lamp, 0.85 is taken.
  const reach =
    evenly(1, 1 / STRIP.searchSteps, STRIP.searchSteps - 1).find((share) => area.inside(...at(share))) ?? 0.85;
  return at(Math.max(0.2, reach - STRIP.insideEdgeM / Math.hypot(cornerX - midX, cornerY - midY)));
}

function crossOver(
  { tier }: BuildContext,
  area: LampArea,
  front: boolean,
  widest: number,
  surface: Surface,
): BufferGeometry[] {
  const { left, right, bottom, top } = area;
  const outwards = front ? -1 : 1;
  const width = clamp(TAPE.widthShare * Math.min(right - left, top - bottom), TAPE.narrowestM, widest);
  return [
    [bottom, top],
    [top, bottom],
  ].flatMap(([leftY, rightY], layer) => {
    const [[x0, y0], [x1, y1]] = [towardsCorner(area, left, leftY), towardsCorner(area, right, rightY)];
    const length = Math.hypot(x1 - x0, y1 - y0);
    if (length < STRIP.shortestM) return [];
    // A strip of 0.16 m gets 6 pieces, or 4 on the low tier, to follow the curve of the lens.
    const steps = Math.max(3, Math.ceil(length / (tier === 'low' ? STRIP.coarseStepM : STRIP.stepM)));
    const rows = evenly(0, 1, steps).map((share) => {
      const [midX, midY] = [lerp(x0, x1, share), lerp(y0, y1, share)];
      return [-width / 2, width / 2].map((aside): Vec3 => {
        // Steps half the width to either side, at right angles to the strip.
        const [x, y] = [midX - (aside * (y1 - y0)) / length, midY + (aside * (x1 - x0)) / length];
        // An edge never lies deeper than the strip's middle, so it does not drop where it
        // overhangs the lamp. Multiplying by `outwards` makes the larger value the outer one at
        // both ends of the car.
        const outer = Math.max(outwards * surface(x, y), outwards * surface(midX, midY));
        return [x, y, outwards * (outer + TAPE.liftsM[layer])];
      });
    });
    return [sheet(rows, [0, 0, outwards])];
  });
}

/** The crosses over all lamps of one end. */
function crossesAt(build: BuildContext, glass: SurfaceProbeGrid, front: boolean): BufferGeometry[] {
  const { spec, extraLamps } = build;
  const outwards = front ? -1 : 1;
  const surface: Surface = (x, y) => {
    // The ray starts well outside the car and runs inwards. A miss becomes 0, which fails the test
    // below and falls back to the body's own surface.
    const z = glass.hit(x, y, outwards * spec.length, -outwards) ?? 0;
    // A ray that misses this end's lamps may go on to meet those of the other.
    return outwards * z > 0 ? z : surfaceZ(build, front, x, y);
  };
  const standing = extraLamps.filter((lamp) => lamp.front === front);
  // Standing lamps are taped flat at their own z, without probing.
  const onPods = standing.flatMap((lamp) =>
    crossOver(build, extraLampArea(lamp), front, TAPE.widestOnPodM, () => lamp.z),
  );
  // Head lamps that stand on the body take the place of the drawn ones.
  if (front && standing.length > 0) return onPods;
  const drawn = lampClusters(front ? spec.head : spec.tail);
  return [...onPods, ...drawn.flatMap((area) => crossOver(build, area, front, TAPE.widestM, surface))];
}

/**
 * Run this after the lamps are on the body, raised tail lamps included: it probes the meshes
 * hanging there and recognises them by name or by the `lampVol` tag.
 */
export function* buildLampTape(build: BuildContext): Generator<void, void> {
  const { body, headLights, tailLights } = build;
  const tape = parseTape(build.look.fx);
  if (!tape) return;
  const lamps = meshesUnder(body).filter(
    ({ name, userData }) => /^shell:(head|tail|amber)/.test(name) || userData.lampVol,
  );
  // The set drops lamps found both on the body and in a light list, which would be probed twice.
  const glass = yield* probeOver(build, [...new Set([...lamps, ...headLights, ...tailLights])]);

  const strips = (tape.tails ? [NOSE, TAIL] : [NOSE]).flatMap((front) => crossesAt(build, glass, front));
  if (strips.length === 0) return;
  const cross = nearOnly(addMesh(build, joinShapes(strips), tapeMaterial(tape.color)));
  cross.name = 'perso2:fitaX';
  // Mirroring comes last because the copy takes over the name and the tag as they are at that
  // moment.
  onBothSides(cross);
}
