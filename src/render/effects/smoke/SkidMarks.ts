/** The smoke of sliding tyres and the rubber that they leave on the road, for any number of wheels. */
import {
  AdditiveBlending,
  type Camera,
  Color,
  CustomBlending,
  Group,
  Matrix4,
  MeshBasicMaterial,
  OneFactor,
  PlaneGeometry,
  SrcColorFactor,
  Vector3,
  ZeroFactor,
} from 'three';
import { randomBetween } from '@/base/seededGenerators';
import { type ParticleScales, particleScales, spriteDisc } from '@/render/effects/particles';
import { Instances, Ring } from '@/render/effects/pools/Instances';
import { skidSmokeTexture } from '@/render/effects/sprites';
import type { GfxOptions } from '@/render/quality/gfxPresets';
import { a11yState } from '@/shell/a11y/a11yState';
import { softOnRoad } from './softOnRoad';

/** One wheel in one step. */
export interface SkidSample {
  /** Where it touches the road. */
  x: number;
  z: number;
  /** Both 0 to 1. */
  smoke: number;
  mark: number;
  /** Multiplies the lifetime of its marks. */
  life?: number;
}

const SKID_SMOKE_POOL = 200;
const SKID_MARK_POOL = 360;
const SKID_MARK_HEIGHT = 0.024;

/** Less than this leaves nothing. */
const SKID_FROM = { smoke: 0.02, mark: 0.05 } as const;

const SMOKE = {
  puffsPerSecond: 34,
  calmShare: 0.5,
  startY: 0.25,
  sideDrag: 1.5,
  brightness: 0.42,
  blue: 1.04,
} as const;
const MARK = { shortestM: 0.35, overlapM: 0.05, widthM: 0.24, lifeS: 7, darkness: 0.8, goneAtZ: 40 } as const;
const REMOTE_MARK_STRENGTH = 0.7;
const QUALITY = { full: { smoke: 1, markLife: 1 }, low: { smoke: 0.45, markLife: 0.5 }, off: null } as const;

let quality: (typeof QUALITY)[GfxOptions['smoke']] = QUALITY.full;

export function setSkidQuality(level: GfxOptions['smoke']): void {
  quality = QUALITY[level];
}

class Puff {
  readonly pos = new Vector3();
  readonly vel = new Vector3();
  age = 0;
  life = 0;
  size = 0;
  /** Brightness. */
  k = 0;
}

class Mark {
  /** Turns the unit quad into a strip along the wheel's path. */
  readonly matrix = new Matrix4();
  age = Infinity;
  /** Strength. */
  k = 0;
  lifeFactor = 1;
}

/** What is remembered of one wheel. Its car owns it. */
export class SkiddingWheel {
  /** While `on`: where its last mark ended. */
  x = 0;
  z = 0;
  on = false;
  puffsOwed = 0;
  /** Trails from before a break are not continued. */
  breaks = 0;
}

const matrix = new Matrix4();
const size = new Vector3();
const shade = new Color();

function smokePuffs(): Instances {
  const material = new MeshBasicMaterial({
    map: skidSmokeTexture(),
    transparent: true,
    blending: AdditiveBlending,
    depthWrite: false,
  });
  return new Instances(spriteDisc(), softOnRoad(material), SKID_SMOKE_POOL, { tinted: true, order: 2 });
}

/** A mark multiplies the road under it, so its white must reach the frame as white: not tone-mapped, not fogged. */
function rubberMarks(): Instances {
  const material = new MeshBasicMaterial({
    blending: CustomBlending,
    blendSrc: ZeroFactor,
    blendDst: SrcColorFactor,
    blendSrcAlpha: ZeroFactor,
    blendDstAlpha: OneFactor,
    transparent: true,
    depthWrite: false,
    fog: false,
    toneMapped: false,
    polygonOffset: true,
    polygonOffsetFactor: -2,
    polygonOffsetUnits: -2,
  });
  return new Instances(new PlaneGeometry().rotateX(-Math.PI / 2), material, SKID_MARK_POOL, { tinted: true, order: 1 });
}

export class SkidMarks {
  readonly smoke = smokePuffs();
  readonly marks = rubberMarks();
  readonly group = new Group().add(this.smoke.mesh, this.marks.mesh);
  /** False while there is nothing to move. */
  alive = false;

  private readonly puffRing = new Ring(SKID_SMOKE_POOL, () => new Puff());
  private readonly markRing = new Ring(SKID_MARK_POOL, () => new Mark());
  private breaks = 0;

  /** `remote` is for the cars of other players. */
  emit(wheel: SkiddingWheel, sample: SkidSample, dt: number, speed: number, remote = false): void {
    if (!quality || wheel.breaks !== this.breaks) wheel.on = false;
    wheel.breaks = this.breaks;
    if (!quality) return;
    if (sample.smoke > SKID_FROM.smoke) {
      const level = particleScales(remote);
      const share = level.count * quality.smoke * (a11yState.reduceMotion ? SMOKE.calmShare : 1);
      wheel.puffsOwed += sample.smoke * SMOKE.puffsPerSecond * share * dt;
      for (; wheel.puffsOwed >= 1; wheel.puffsOwed--) this.startPuff(sample, speed, level);
    }

    const continues = wheel.on;
    wheel.on = sample.mark > SKID_FROM.mark;
    wheel.z += speed * dt;
    if (!wheel.on) return;
    if (continues) {
      const mark = this.layMark(wheel, sample, speed * dt);
      if (!mark) return;
      mark.k = sample.mark * (remote ? REMOTE_MARK_STRENGTH : 1);
      mark.lifeFactor = (sample.life ?? 1) * quality.markLife;
    }
    wheel.x = sample.x;
    wheel.z = sample.z;
  }

  /** The next mark of every wheel starts a new trail. */
  breakTrails(): void {
    this.breaks++;
  }

  update(dt: number, speed: number, camera: Camera): void {
    if (!this.alive || dt <= 0) return;
    this.movePuffs(dt, camera);
    this.moveMarks(dt, speed);
    this.commit();
  }

  clear(): void {
    for (const puff of this.puffRing.slots) puff.life = 0;
    for (const mark of this.markRing.slots) mark.age = Infinity;
    this.breakTrails();
    this.commit();
  }

  private commit(): void {
    this.alive = this.smoke.commit() + this.marks.commit() > 0;
  }

  private startPuff({ x, z, smoke }: SkidSample, speed: number, level: ParticleScales): void {
    const puff = this.puffRing.take();
    puff.pos.set(x + randomBetween(-0.15, 0.15), SMOKE.startY, z + randomBetween(-0.2, 0.2));
    puff.vel.set(randomBetween(-0.9, 0.9), randomBetween(0.5, 1.3), speed * randomBetween(0.55, 0.85));
    puff.age = 0;
    puff.life = randomBetween(0.9, 1.7) * (0.6 + 0.4 * level.life) * (0.7 + 0.5 * smoke);
    puff.size = randomBetween(0.8, 1.2) * level.size * (0.6 + 1.1 * smoke);
    puff.k = Math.min(1, 0.35 + smoke) * level.bright;
    this.alive = true;
  }

  /** None while the wheel is still too near the end of its last mark. */
  private layMark(from: SkiddingWheel, to: SkidSample, stepM: number): Mark | null {
    const dx = to.x - from.x;
    const dz = to.z - from.z;
    const distanceM = Math.sqrt(dx * dx + dz * dz);
    if (distanceM <= MARK.shortestM) return null;
    const mark = this.markRing.take();
    mark.matrix.makeRotationY(Math.atan2(dx, dz)).scale(size.set(MARK.widthM, 1, distanceM + MARK.overlapM));
    // This step's update will carry it along with the older marks; without the head start it would trail the tyre.
    mark.matrix.setPosition(from.x + dx / 2, SKID_MARK_HEIGHT, from.z + dz / 2 - stepM);
    mark.age = 0;
    this.alive = true;
    return mark;
  }

  private movePuffs(dt: number, camera: Camera): void {
    const sideKept = Math.exp(-SMOKE.sideDrag * dt);
    for (let slot = 0; slot < SKID_SMOKE_POOL; slot++) {
      const puff = this.puffRing.slots[slot];
      puff.age += dt;
      if (puff.age >= puff.life) continue;
      puff.pos.addScaledVector(puff.vel, dt);
      puff.vel.x *= sideKept;
      const spent = puff.age / puff.life;
      const grey = SMOKE.brightness * puff.k * Math.min(1, 6 * spent) * (1 - spent) ** 2;
      matrix.compose(puff.pos, camera.quaternion, size.setScalar(puff.size * (0.8 + 2.6 * spent)));
      this.smoke.add(matrix, shade.setRGB(grey, grey, grey * SMOKE.blue));
    }
  }

  private moveMarks(dt: number, speed: number): void {
    const fullLifeS = MARK.lifeS * (0.45 + 0.55 * particleScales().life);
    for (let slot = 0; slot < SKID_MARK_POOL; slot++) {
      const mark = this.markRing.slots[slot];
      mark.age += dt;
      const lifeLeft = 1 - mark.age / (fullLifeS * mark.lifeFactor);
      if (lifeLeft <= 0) continue;
      const place = mark.matrix.elements;
      place[14] += speed * dt;
      if (place[14] > MARK.goneAtZ) mark.age = Infinity;
      else this.marks.add(mark.matrix, shade.setScalar(1 - MARK.darkness * mark.k * Math.min(1, 1.6 * lifeLeft)));
    }
  }
}
