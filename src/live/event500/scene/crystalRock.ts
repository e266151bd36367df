/** The golden rock on the horizon, and the light around it: everything that is built once and only moved afterwards. */
import {
  BoxGeometry,
  type BufferGeometry,
  ConeGeometry,
  CylinderGeometry,
  Group,
  type Material,
  Mesh,
  RingGeometry,
  type Sprite,
  Vector3,
} from 'three';
import type { Random } from '@/base/seededGenerators';
import { glowSprite, lightMaterial } from './goldMaterials';
import {
  clamp01,
  colouredShape,
  E5_SCENE,
  joined,
  lumpySphere,
  type Rgb,
  ROCK,
  shadeFacets,
  tintCorners,
  veinMask,
} from './goldShapes';

/**
 * The noise moves a corner by at most 0.16 of its distance from the middle, so the unit ball's
 * radius runs from 0.84 to 1.16 before it is stretched to the rock's half-axes.
 */
const SURFACE = { seed: 7.1, amplitude: 0.16, shining: [1.05, 0.74, 0.26], dull: [0.62, 0.4, 0.12] } as const;
/**
 * The lift makes the vein shell 1.2 percent larger than the rock. Both come from the same corners,
 * so without it their triangles would coincide and flicker.
 */
const VEINS = { lift: 1.012, color: [1, 0.6, 0.12] } as const;
const ARROW_COLOR: Rgb = [1.5, 1.12, 0.45];
/** Where each stands, and how large it is. */
const ARROWS = [
  { x: 0, y: 0, size: 1.25 },
  { x: -46, y: -30, size: 0.9 },
  { x: 46, y: -24, size: 0.9 },
] as const;
/**
 * The width counts from the middle line to one edge, so a crack starts 18 wide. Each segment ends
 * at 0.72 of the half-width it began with: 9, 6.48, 4.67 and so on, down to about 1.74 at the tip.
 */
const CRACKS = { full: 11, low: 7, segments: 5, width: 9, narrowing: 0.72, height: 1, color: [1, 0.62, 0.15] } as const;
/** Light shafts stand at the end of some cracks' third segment. */
const RAYS = { full: 5, low: 3, atSegment: 2, height: 300, top: 26, foot: 5, sides: 8, color: [1, 0.7, 0.22] } as const;
const RING = { inner: 0.82, segments: 96, lowSegments: 48, brightFrom: 0.85, brightTo: 0.95 } as const;
const RING_COLOR: Rgb = [1.2, 0.85, 0.3];
/**
 * Added light of this colour changes nothing on the screen, so a shape can fade out to it without
 * becoming transparent.
 */
const BLACK: Rgb = [0, 0, 0];

const times = (color: Rgb, factor: number): Rgb => [color[0] * factor, color[1] * factor, color[2] * factor];

export class CrystalRock {
  /** Holds everything that stands where the rock does. */
  readonly root = new Group();
  /** What rises, grows, shakes and sinks. */
  readonly body = new Group();
  readonly veins: Mesh<BufferGeometry, ReturnType<typeof lightMaterial>>;
  readonly arrows: Mesh;
  /** The glowing cracks in the ground, and the light that rises from them. */
  readonly fiss: Mesh<BufferGeometry, ReturnType<typeof lightMaterial>>;
  readonly rays: Mesh<BufferGeometry, ReturnType<typeof lightMaterial>>;
  /** The shock waves of the explosion: one upright, one along the ground. */
  readonly ringV: Mesh<BufferGeometry, ReturnType<typeof lightMaterial>>;
  readonly ringH: Mesh<BufferGeometry, ReturnType<typeof lightMaterial>>;
  readonly flash = glowSprite(0xfff0c0);
  readonly halo = glowSprite(0xffc860);
  /** A wide warm band behind the rock. */
  readonly sky: Sprite = glowSprite(0xffb040);

  constructor(rockMat: Material, low: boolean, random: Random) {
    // Scaling comes before raising, as veinColor undoes the two in reverse. The rock and its veins
    // both read this surface, and each colouring step returns a new geometry, so neither disturbs
    // the other.
    const surface = lumpySphere(low ? 2 : 3, SURFACE.seed, SURFACE.amplitude)
      .scale(ROCK.across, ROCK.height, ROCK.across)
      .translate(0, ROCK.raised, 0);
    const rock = new Mesh(shadeFacets(surface, rockColor), rockMat);
    this.arrows = new Mesh(arrowShapes(), rockMat);
    this.veins = new Mesh(tintCorners(surface, veinColor), lightMaterial());
    this.veins.scale.setScalar(VEINS.lift);

    // Cracks and feet come from one run of the random numbers. A second call would draw other
    // cracks, and the shafts would no longer stand on them.
    const ground = crackGround(low, random);
    this.fiss = new Mesh(ground.cracks, lightMaterial());
    this.rays = new Mesh(joined(...ground.feet.map(rayFrom)), lightMaterial());

    const ring = ringShape(low);
    // Both rings share this material and one geometry: fading one fades the other, while scale and
    // visibility remain separate for each mesh.
    const ringMat = lightMaterial();
    ringMat.opacity = 0;
    this.ringV = new Mesh(ring, ringMat);
    this.ringH = new Mesh(ring, ringMat);
    // A ring geometry lies in the upright x-y plane. A quarter turn about x lays this one flat,
    // and the small height keeps it above the cracks.
    this.ringH.rotation.x = -Math.PI / 2;
    this.ringH.position.y = 4;

    this.halo.position.y = 70;
    this.flash.position.set(0, 60, 20);
    this.sky.position.set(0, 70, -260);
    this.sky.scale.set(3400, 700, 1);

    // Body, arrows and sky keep their own visibility on, so they appear as soon as the root does.
    // The others listed here must be switched on one by one as well.
    for (const hidden of [this.fiss, this.rays, this.ringV, this.ringH, this.flash, this.root]) hidden.visible = false;
    // Veins and halo are children of the body and follow it when it rises or shakes. Arrows,
    // cracks, shafts and rings hang on the root and stay where they are.
    this.body.add(rock, this.veins, this.halo);
    this.root.add(this.sky, this.body, this.arrows, this.fiss, this.rays, this.ringH, this.ringV, this.flash);
    this.root.scale.setScalar(E5_SCENE.scale);
  }
}

/**
 * The sine scatters the shining colour over somewhat less than a third of the facets, the same
 * ones every time; facet 0 gives 0 and is dull. The second factor runs from 0.5 for a facet facing
 * down to 1 for one facing up, on top of the light that shadeFacets applies.
 */
function rockColor(facet: number, normal: Vector3): Rgb {
  const color = Math.sin(91.7 * facet) > 0.55 ? SURFACE.shining : SURFACE.dull;
  return times(color, 0.75 + 0.25 * normal.y);
}

const direction = new Vector3();

/**
 * Takes a corner back from the stretched, raised rock to a direction on the unit ball, where
 * veinMask measures. Without this the circles would be judged on the flattened shape. The shared
 * vector is overwritten for each corner, so its value must be used at once.
 */
function veinColor({ x, y, z }: Vector3): Rgb {
  direction.set(x / ROCK.across, (y - ROCK.raised) / ROCK.height, z / ROCK.across).normalize();
  return times(VEINS.color, veinMask(direction));
}

/**
 * Each arrow points up from its y: the shaft fills 0 to 32 times its size and the four-sided head
 * 32 to 56 times, so they meet exactly. At size 1.25 the shaft ends at 40 and the tip is at 70.
 */
function arrowShapes(): BufferGeometry {
  const shapes = ARROWS.flatMap(({ x, y, size }) => [
    new ConeGeometry(14 * size, 24 * size, 4).translate(x, y + 44 * size, 0),
    new BoxGeometry(7 * size, 32 * size, 7 * size).translate(x, y + 16 * size, 0),
  ]);
  return shadeFacets(joined(...shapes), () => ARROW_COLOR);
}

/** Crooked cracks run out from under the rock. They narrow and fade on their way. */
function crackGround(low: boolean, random: Random): { cracks: BufferGeometry; feet: Vector3[] } {
  const positions: number[] = [];
  const colors: number[] = [];
  const feet: Vector3[] = [];
  const count = low ? CRACKS.low : CRACKS.full;
  for (let crack = 0; crack < count; crack++) {
    // Cracks start evenly spread, each turned by less than 0.4 radians. With 11 cracks the spacing
    // is about 0.57, so two neighbours never start in swapped order.
    let heading = (crack / count) * 2 * Math.PI + 0.4 * random();
    let width: number = CRACKS.width;
    let from = new Vector3(0, CRACKS.height, 0);
    for (let segment = 0; segment < CRACKS.segments; segment++) {
      heading += (random() - 0.5) * 0.8;
      const [ahead, aside] = [Math.cos(heading), Math.sin(heading)];
      const length = 26 + 22 * random();
      const to = new Vector3(from.x + ahead * length, from.y, from.z + aside * length);
      // The offset is at right angles to the heading, because (-aside, ahead) is the heading
      // turned by a quarter.
      const corner = ({ x, y, z }: Vector3, off: number) => [x - aside * off, y, z + ahead * off];
      const next = width * CRACKS.narrowing;
      const [a, b, c, d] = [corner(from, width), corner(from, -width), corner(to, -next), corner(to, next)];
      positions.push(...a, ...b, ...c, ...a, ...c, ...d);
      // Brightness falls by a fifth per segment, from 1 at the rock to 0 at the tip. The far end
      // of one segment equals the near end of the next, so no step shows at the joint.
      const near = times(CRACKS.color, 1 - segment / CRACKS.segments);
      const far = times(CRACKS.color, 1 - (segment + 1) / CRACKS.segments);
      colors.push(...near, ...near, ...far, ...near, ...far, ...far);
      // Every crack reaches this segment, so the first cracks in order get the shafts until the
      // limit is met: cracks 0 to 4 of 11, or 0 to 2 of 7.
      if (segment === RAYS.atSegment && feet.length < (low ? RAYS.low : RAYS.full)) feet.push(to);
      from = to;
      width = next;
    }
  }
  return { cracks: colouredShape(positions, colors), feet };
}

/**
 * A cylinder is centred on its middle, so it is lifted by half its height to stand on the ground.
 * Its corners lie only at the foot and the top, which makes the light full at 0 and gone at 300.
 */
function rayFrom({ x, z }: Vector3): BufferGeometry {
  const { top, foot, height, sides } = RAYS;
  const shaft = new CylinderGeometry(top, foot, height, sides, 1, true).translate(x, height / 2, z);
  return tintCorners(shaft, ({ y }) => times(RAYS.color, (1 - clamp01(y / height)) ** 1.6));
}

/**
 * Two bands give corners at radius 0.82, 0.91 and 1. Only the middle circle lies between the
 * bright limits, so the light fades from it to black at both edges. The outer radius of 1 makes a
 * mesh's scale its radius.
 */
function ringShape(low: boolean): BufferGeometry {
  const shape = new RingGeometry(RING.inner, 1, low ? RING.lowSegments : RING.segments, 2);
  return tintCorners(shape, (corner) => {
    const radius = corner.length();
    return radius > RING.brightFrom && radius < RING.brightTo ? RING_COLOR : BLACK;
  });
}
