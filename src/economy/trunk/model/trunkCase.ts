/** The cargo case on a carrier behind a car without a rear deck. It opens as a cut lid does. */
import {
  type BufferGeometry,
  Color,
  Group,
  type Material,
  Mesh,
  MeshBasicMaterial,
  MeshStandardMaterial,
  type Object3D,
  PlaneGeometry,
} from 'three';
import { mergeGeometries } from 'three/addons/utils/BufferGeometryUtils.js';
import { clamp, lerp } from '@/base/maths';
import type { BuiltCar } from '@/cars/build/builtCar';
import { OwnedResources } from '@/render/stage/OwnedResources';
import { CarFrame } from './CarFrame';
import { boxBetween, lidPaint } from './lidPaint';
import type { TrunkDeck } from './trunkDeck';
import { LID_NAME, LINING, OPEN_ANGLE, type TrunkLid } from './trunkLid';

/**
 * Metres in the car's frame. The shut lid is 0.03 thick and hangs from `hingeY`, so it spans 0.836
 * to 0.866 and encloses the rim, whose top at 0.86 must stay below the lid's.
 */
const CASE = { top: 0.86, bottom: 0.44, wall: 0.035, depth: 0.64, behindCar: 0.1, hingeY: 0.866 } as const;
/**
 * A car 1.4 m wide gets 0.4 × 1.4 = 0.56; one 1.8 m wide would get 0.72 and is held at 0.62.
 */
const HALF_WIDTH = { share: 0.4, least: 0.5, most: 0.62 } as const;
const REAR = { lowestTop: 0.12, farthest: 0.8 } as const;
const STATIONS = 7;
const BEHIND_M = 0.001;

/** The case's outline in the car's frame: inner half-width and faces, and the same of the outside. */
interface CasePlan {
  inner: number;
  front: number;
  rear: number;
  outer: number;
  outerFront: number;
  outerRear: number;
}

type Bounds = Parameters<typeof boxBetween>;

/** Where the car ends, with all that is bolted to it. */
export function rearExtent({ group, length, glow, reflection }: BuiltCar): number {
  const frame = new CarFrame(group);
  let end = length / 2;
  group.traverseVisible((node) => {
    // Lid meshes are skipped, so a case already on the car does not push the next one farther
    // back. The return skips this mesh alone: its children are still visited.
    if (!(node instanceof Mesh) || node.name === LID_NAME || node === glow || node === reflection) return;
    const { max } = frame.boundsOf(node);
    // A mesh that reaches too far is ignored, not cut short: on a 4.4 m car one that ends at 2.35
    // counts, but one that ends at 3.1, past 2.2 + 0.8, does not.
    if (max.y >= REAR.lowestTop && max.z <= length / 2 + REAR.farthest) end = Math.max(end, max.z);
  });
  return end;
}

/**
 * With the car's end at 2.2, the inside runs from 2.3 to 2.94 and the outside from 2.265 to 2.975,
 * which leaves 0.065 between car and case.
 */
function planCase(car: BuiltCar): CasePlan {
  const front = rearExtent(car) + CASE.behindCar;
  const rear = front + CASE.depth;
  const inner = clamp(HALF_WIDTH.share * car.width, HALF_WIDTH.least, HALF_WIDTH.most);
  const { wall } = CASE;
  return { inner, front, rear, outer: inner + wall, outerFront: front - wall, outerRear: rear + wall };
}

const boxes = (...bounds: Bounds[]) => bounds.map((one) => boxBetween(...one));
/** One box on either side of the car. */
const pair = (x0: number, x1: number, ...rest: [number, number, number, number]): Bounds[] => [
  [x0, x1, ...rest],
  [-x1, -x0, ...rest],
];
/** A bar with a square section, that far round the given line. */
const around = (at: number, half: number) => [at - half, at + half] as const;

/**
 * Walls and a rim round the hole, with no floor: the carrier's top plate closes the bottom. The
 * hole repeats `DECK_INSET` of the deck's measurements (0.9 of the half-width, 0.05 in front, 0.06
 * behind), so the two must change together.
 */
function shellBoxes({ inner, front, rear, outer, outerFront, outerRear }: CasePlan): BufferGeometry[] {
  const { top, bottom } = CASE;
  const rim = top - 0.012;
  // Just behind the walls of the interior, with which the rim would flicker.
  const [opensAt, endsAt, side] = [front + 0.05 - BEHIND_M, rear - 0.06 + BEHIND_M, 0.9 * inner + BEHIND_M];
  return boxes(
    [-outer, outer, bottom, top, outerFront, front],
    [-outer, outer, bottom, top, rear, outerRear],
    ...pair(inner, outer, bottom, top, outerFront, outerRear),
    [-outer, outer, rim, top, outerFront, opensAt],
    [-outer, outer, rim, top, endsAt, outerRear],
    ...pair(side, outer, rim, top, opensAt, endsAt),
  );
}

/**
 * The first plate rises to 0.46, past the walls' lower edge at 0.44, so no gap shows between them.
 */
function carrierBoxes({ front, outer, outerFront, outerRear }: CasePlan): BufferGeometry[] {
  return boxes(
    [-outer, outer, 0.436, 0.46, outerFront, outerRear],
    [-outer - 0.05, outer + 0.05, 0.39, 0.436, outerFront - 0.02, outerRear + 0.02],
    [-0.04, 0.04, 0.32, 0.39, front - 0.45, front + 0.55 * CASE.depth],
    ...pair(outer - 0.12, outer - 0.06, 0.32, 0.39, outerFront, outerRear - 0.04),
    [-0.06, 0.06, 0.3, 0.41, front - 0.47, front - 0.33],
  );
}

function chromeBoxes({ outer, outerFront, outerRear }: CasePlan): BufferGeometry[] {
  const posts = [outerFront, outerRear].flatMap((z) =>
    pair(...around(outer, 0.018), CASE.bottom, 0.858, ...around(z, 0.018)),
  );
  const trims = [
    [0.84, 0.854],
    [0.46, 0.474],
  ].map(([y0, y1]): Bounds => [-outer - 0.0108, outer + 0.0108, y0, y1, ...around(outerRear, 0.0108)]);
  return boxes(...posts, ...trims, [-0.05, 0.05, 0.77, 0.83, outerRear, outerRear + 0.014]);
}

const reflectorBoxes = ({ outer, outerRear }: CasePlan) =>
  boxes(...pair(outer - 0.17, outer - 0.05, 0.5, 0.54, outerRear, outerRear + 0.008));

class TrunkCase implements TrunkLid {
  readonly pivot = new Group();
  readonly deck: TrunkDeck;
  readonly openAngle = OPEN_ANGLE;
  readonly winged = false;
  readonly isCase = true;
  /**
   * The name makes `ShellOpening` pass over this group and all in it, so the case is neither
   * clipped nor split.
   */
  private readonly body = Object.assign(new Group(), { name: LID_NAME });
  private readonly own = new OwnedResources();
  private k = 0;

  constructor(
    car: BuiltCar,
    private readonly plan: CasePlan,
  ) {
    const { inner, front, rear } = plan;
    const stations = Array.from({ length: STATIONS }, (_, n) => lerp(rear, front, n / (STATIONS - 1)));
    this.deck = { zRear: rear, zFront: front, hw: stations.map(() => inner), zs: stations, yDeck: CASE.top };
    const paint = lidPaint(car);
    const chrome = new MeshStandardMaterial({ color: 0xc3c8d0, roughness: 0.3, metalness: 0.85 });
    const carrier = new MeshStandardMaterial({ color: 0x15161a, roughness: 0.75, metalness: 0.35 });
    const reflector = new MeshBasicMaterial({ color: new Color(2.2, 0.12, 0.1) });
    this.add(this.body, shellBoxes(plan), paint);
    this.add(this.body, carrierBoxes(plan), carrier);
    this.add(this.body, chromeBoxes(plan), chrome);
    this.add(this.body, reflectorBoxes(plan), reflector);
    this.addLid(paint, chrome);
    car.group.add(this.body, this.pivot);
  }

  setOpen(openness: number): void {
    const k = clamp(openness, 0, 1);
    if (k === this.k) return;
    this.k = k;
    // The lid reaches back from the hinge, so a negative turn raises its free edge: 0.72 long, it
    // stands 0.72 × sin 1.4 ≈ 0.71 above the hinge when fully open.
    this.pivot.rotation.x = -k * OPEN_ANGLE;
  }

  /**
   * Answers the top of the walls, even over the hole and however far the lid is open. Points right
   * on the outer faces still count.
   */
  heightAt(x: number, z: number): number {
    const { outer, outerFront, outerRear } = this.plan;
    return Math.abs(x) <= outer && z >= outerFront && z <= outerRear ? CASE.top : Number.NEGATIVE_INFINITY;
  }

  /** The case is furnished from the start. */
  hideBase(): void {}

  dispose(): void {
    this.body.removeFromParent();
    this.pivot.removeFromParent();
    this.own.dispose();
  }

  /**
   * One mesh for each call, however many boxes go in. The name must be on the mesh itself, since
   * `rearExtent` tests meshes and not the groups above them.
   */
  private add(parent: Object3D, parts: BufferGeometry[], material: Material): void {
    const geometry = mergeGeometries(parts);
    this.own.geo.add(geometry);
    this.own.mat.add(material);
    parent.add(Object.assign(new Mesh(geometry, material), { name: LID_NAME, frustumCulled: false }));
  }

  /**
   * Unlike the body's, these coordinates start at the hinge: z = 0 is the outer front face. The
   * extra 0.01 makes the lid overhang the rear wall.
   */
  private addLid(paint: Material, chrome: MeshStandardMaterial): void {
    const { outer, outerFront, outerRear } = this.plan;
    const length = outerRear - outerFront + 0.01;
    this.pivot.position.set(0, CASE.hingeY, outerFront);
    const lining = new PlaneGeometry(2 * outer - 0.02, length - 0.02).rotateX(-Math.PI / 2);
    this.add(this.pivot, boxes([-outer - 0.005, outer + 0.005, -0.03, 0, 0, length]), paint);
    // Lies 0.002 under the painted box, or the two faces would flicker. The plane faces up, and
    // shows from below only because `LINING` is double-sided.
    this.add(this.pivot, [lining.translate(0, -0.032, length / 2)], new MeshStandardMaterial(LINING));
    this.add(this.pivot, boxes([-outer - 0.01, outer + 0.01, -0.034, -0.022, length - 0.012, length + 0.006]), chrome);
  }
}

export function buildTrunkCase(car: BuiltCar): TrunkLid {
  return new TrunkCase(car, planCase(car));
}
