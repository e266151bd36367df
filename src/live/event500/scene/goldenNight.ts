/** The night turns golden around the player while the rock stands: stars, trophies high in the sky, dust in the air. */
import {
  type BufferAttribute,
  type BufferGeometry,
  Group,
  InstancedMesh,
  LatheGeometry,
  type Material,
  Matrix4,
  Points,
  type PointsMaterial,
  Quaternion,
  TorusGeometry,
  Vector2,
  Vector3,
} from 'three';
import { type Random, seededRandom } from '@/base/seededGenerators';
import type { Evento500Scene } from './Evento500Scene';
import { glowSprite, sparkMaterial } from './goldMaterials';
import { colouredShape, joined, type Rgb, shadeFacets } from './goldShapes';

/**
 * Stars are counted per layer, so the full sky holds 340 of them and the low one 140.
 */
const COUNTS = { full: { stars: 170, trophies: 7, motes: 80 }, low: { stars: 70, trophies: 3, motes: 30 } } as const;
/** The two layers twinkle in turn. */
const STARS = { radius: 760, sizes: [5, 7], seed: 77, color: [1.3, 0.95, 0.42] } as const;
/**
 * Spread and jitter are in radians: the trophies cover 1.1 to either side of the heading, and each
 * strays by up to 0.125.
 */
const TROPHIES = { seed: 31, spread: 2.2, jitter: 0.25, bob: 9, spin: 0.45, halo: 60, haloOpacity: 0.32 } as const;
const TROPHY_COLORS = { shining: [1.9, 1.55, 0.8], gold: [1.45, 1.05, 0.38] } as const;
// biome-ignore format: the outline of a cup, from the foot up and back inside
const CUP = [[0, 0], [6, 0], [6, 1.4], [2.2, 2.4], [1.4, 7], [2.2, 8], [7.5, 11], [9.5, 18], [10, 22], [0, 21]] as const;
const HANDLES = { radius: 4.2, tube: 1, x: 9.6, y: 15 } as const;
/**
 * Half of the cup's height of 22. It brings the middle to the origin, which shadeFacets needs to
 * tell outside from inside, and about which the trophy turns.
 */
const CUP_MIDDLE = 11;
/** Metres from the camera: a box of this width and height, that reaches from `behind` to `behind` − `depth`. */
const AIR = { seed: 41, width: 120, height: 30, behind: 10, depth: 110, size: 0.45, color: [1.2, 0.85, 0.35] } as const;
/**
 * The fade covers a share of the remaining gap in each step, so this is its time constant and not
 * the moment when it is done.
 */
const FADE = { takesS: 1.6, unseenBelow: 0.01 } as const;

/**
 * The angle az is counted from the player's heading, dist and y are in metres, s is the scale, and
 * ph shifts both bobbing and turning so that the trophies do not move in unison.
 */
interface Trophy {
  az: number;
  dist: number;
  y: number;
  s: number;
  ph: number;
}

export class GoldenNight {
  /** Stands where the camera is. */
  readonly atmo = new Group();
  /** How far the night has turned golden, and what the game's sky was told last. */
  atmoK = 0;
  skyOn = false;
  readonly stars: readonly Points<BufferGeometry, PointsMaterial>[];
  readonly troph: readonly Trophy[];
  readonly trophies: InstancedMesh;
  readonly trophHalo: readonly ReturnType<typeof glowSprite>[];
  readonly airDust: Points<BufferGeometry, PointsMaterial>;
  /**
   * The very attribute that the dust is drawn from, so driftDust moves the motes by writing into
   * its array.
   */
  readonly air: BufferAttribute;

  constructor(gold: Material, low: boolean) {
    const counts = low ? COUNTS.low : COUNTS.full;
    this.stars = STARS.sizes.map((size, layer) =>
      cloud(size, counts.stars, seededRandom(STARS.seed + layer), placeStar),
    );
    this.troph = makeTrophies(counts.trophies);
    this.trophies = new InstancedMesh(trophyShape(), gold, counts.trophies);
    // The trophies are moved in every visible step, and bounds computed once would not follow
    // them.
    this.trophies.frustumCulled = false;
    this.trophHalo = this.troph.map(() => glowSprite(0xffbf50));
    this.airDust = cloud(AIR.size, counts.motes, seededRandom(AIR.seed), placeMote);
    this.air = this.airDust.geometry.attributes.position as BufferAttribute;
    this.atmo.add(...this.stars, this.trophies, ...this.trophHalo, this.airDust);
    this.atmo.visible = false;
  }
}

type PlacePoint = (random: Random) => { at: readonly [x: number, y: number, z: number]; color: Rgb };

/**
 * Draws the points one after another from the given generator, so the same seed gives the same
 * cloud. It starts at opacity 0 and stays unseen until setAtmo raises it.
 */
function cloud(size: number, count: number, random: Random, place: PlacePoint): Points<BufferGeometry, PointsMaterial> {
  const points = Array.from({ length: count }, () => place(random));
  const shape = colouredShape(
    points.flatMap(({ at }) => at),
    points.flatMap(({ color }) => color),
  );
  const material = sparkMaterial(size);
  material.opacity = 0;
  return Object.assign(new Points(shape, material), { frustumCulled: false });
}

const dimmed = ([r, g, b]: Rgb, light: number): Rgb => [r * light, g * light, b * light];

/**
 * All stars lie on a sphere around the camera, between 0.03 and 1.23 radians above the horizon.
 * The power crowds them low: a random 0.5 gives about 0.31, hence 0.4 radians, so half of the
 * stars are expected below that.
 */
const placeStar: PlacePoint = (random) => {
  const around = 2 * Math.PI * random();
  const above = 0.03 + 1.2 * random() ** 1.7;
  const level = STARS.radius * Math.cos(above);
  return {
    at: [level * Math.sin(around), STARS.radius * Math.sin(above), -level * Math.cos(around)],
    color: dimmed(STARS.color, 0.55 + 0.7 * random()),
  };
};

const placeMote: PlacePoint = (random) => ({
  at: [(random() - 0.5) * AIR.width, AIR.height * random(), AIR.behind - AIR.depth * random()],
  color: dimmed(AIR.color, 0.5 + 0.6 * random()),
});

function makeTrophies(count: number): Trophy[] {
  const random = seededRandom(TROPHIES.seed);
  // Spreads the trophies evenly from -0.5 to 0.5; three of them get -0.5, 0 and 0.5. The lower
  // bound of 1 avoids a division by zero for a single trophy.
  const share = (i: number) => i / Math.max(1, count - 1) - 0.5;
  return Array.from({ length: count }, (_, i) => ({
    az: share(i) * TROPHIES.spread + (random() - 0.5) * TROPHIES.jitter,
    dist: 430 + 200 * random(),
    y: 120 + 130 * random(),
    s: 1.3 + 0.8 * random(),
    ph: 6.28 * random(),
  }));
}

function trophyShape(): BufferGeometry {
  const cup = new LatheGeometry(
    CUP.map(([x, y]) => new Vector2(x, y)),
    8,
  );
  // Half a torus arches upwards. The turn tips it outwards, to the left for -1 and to the right
  // for 1, so that its open ends face the cup.
  const handles = [-1, 1].map((side) =>
    new TorusGeometry(HANDLES.radius, HANDLES.tube, 5, 8, Math.PI)
      .rotateZ((-side * Math.PI) / 2)
      .translate(side * HANDLES.x, HANDLES.y, 0),
  );
  const shape = joined(cup, ...handles).translate(0, -CUP_MIDDLE, 0);
  return shadeFacets(shape, (facet) => (facet % 5 === 0 ? TROPHY_COLORS.shining : TROPHY_COLORS.gold));
}

/** 1 while the rock stands, and until the explosion has settled. */
export function atmoTarget({ phase, boomed, pt }: Evento500Scene): number {
  // Otherwise the target is 1 only during the boom, until boomed is set and pt has passed 2.2.
  // Both are needed: a late explosion keeps the night golden.
  if (phase === 'emerge' || phase === 'live') return 1;
  return phase === 'boom' && !(boomed && pt > 2.2) ? 1 : 0;
}

/** The game's sky follows the target at once; everything else fades in and out, unless `instant` takes it away. */
export function setAtmo(scene: Evento500Scene, target: number, dt: number, instant = false): void {
  const { night, skyHook, eye, heading, time, calm } = scene;
  // An instant change can only darken: at 0.3 with a target of 1 it stays at 0.3. Otherwise a step
  // of 0.16 s closes a tenth of the gap, and the cap at 1 keeps a long step from overshooting.
  night.atmoK = instant
    ? Math.min(night.atmoK, target)
    : night.atmoK + (target - night.atmoK) * Math.min(1, dt / FADE.takesS);
  // Steps that shrink with the gap never quite arrive, so the last remainder is cut off here.
  if (night.atmoK < FADE.unseenBelow && target < FADE.unseenBelow) night.atmoK = 0;
  const skyOn = target > 0.5;
  // The hook is called on changes only, and before the early return below, so the sky hears of
  // them even while the group is hidden.
  if (skyOn !== night.skyOn) {
    night.skyOn = skyOn;
    skyHook(skyOn);
  }
  night.atmo.visible = night.atmoK > FADE.unseenBelow;
  if (!night.atmo.visible) return;
  // This has to come before turnTrophies, which subtracts the group's height.
  night.atmo.position.copy(eye);
  twinkle(night, time, calm);
  turnTrophies(night, time, heading, calm);
  driftDust(night, time, calm ? 0 : dt);
}

/**
 * The layers swing in opposite directions between 0.45 and 1 of the fade, so their sum stays at
 * 1.45. When calm, both rest at 0.725.
 */
function twinkle({ stars, atmoK }: GoldenNight, time: number, calm: boolean): void {
  const wave = calm ? 0.5 : 0.5 + 0.5 * Math.sin(2.3 * time);
  stars[0].material.opacity = atmoK * (0.45 + 0.55 * wave);
  stars[1].material.opacity = atmoK * (0.45 + 0.55 * (1 - wave));
}

const UP = new Vector3(0, 1, 0);
/**
 * These are overwritten for every trophy; setMatrixAt copies the numbers into the instance buffer,
 * so reuse does no harm.
 */
const matrix = new Matrix4();
const place = new Vector3();
const turn = new Quaternion();
const size = new Vector3();

function turnTrophies(night: GoldenNight, time: number, heading: number, calm: boolean): void {
  const { troph, trophies, trophHalo, atmoK, atmo } = night;
  for (let i = 0; i < troph.length; i++) {
    const { az, dist, y, s, ph } = troph[i];
    const bob = calm ? 0 : TROPHIES.bob * Math.sin(0.7 * time + ph);
    const bearing = heading + az;
    // The group rides at eye height, so that height is taken off again: with the eye at 2, a
    // trophy at 150 gets 148 and stands at 150 in the world. Bearing 0 points along negative z,
    // and adding the heading keeps the trophies ahead of the player.
    place.set(dist * Math.sin(bearing), y + bob - atmo.position.y, -dist * Math.cos(bearing));
    turn.setFromAxisAngle(UP, TROPHIES.spin * time + ph);
    // The trophies also grow with the fade, from 0.3 of their size to all of it.
    trophies.setMatrixAt(i, matrix.compose(place, turn, size.setScalar(s * (0.3 + 0.7 * atmoK))));
    const halo = trophHalo[i];
    halo.position.copy(place);
    halo.scale.setScalar(TROPHIES.halo * s);
    halo.material.opacity = TROPHIES.haloOpacity * atmoK;
  }
  trophies.instanceMatrix.needsUpdate = true;
}

function driftDust({ air, airDust, atmoK }: GoldenNight, time: number, dt: number): void {
  airDust.material.opacity = 0.8 * atmoK;
  // A calm scene passes 0 here: the motes stay put, but their opacity above still follows the
  // fade.
  if (dt === 0) return;
  const { array } = air;
  for (let at = 0; at < array.length; at += 3) {
    // The array index serves as phase, so neighbouring motes sway differently. The sway swings
    // back by itself, which is why x has no wrap.
    array[at] += 1.5 * Math.sin(0.3 * time + at) * dt;
    array[at + 1] -= 1.2 * dt;
    array[at + 2] += 6 * dt;
    // Adding the box's size instead of setting the edge keeps the overshoot, so motes that leave
    // together do not line up. A mote at -0.1 returns at 29.9.
    if (array[at + 1] < 0) array[at + 1] += AIR.height;
    if (array[at + 2] > AIR.behind) array[at + 2] -= AIR.depth;
  }
  air.needsUpdate = true;
}
