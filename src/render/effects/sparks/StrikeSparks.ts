/** The short incandescent streaks that a car's floor strikes off a speed bump or a kerb. */
import { Color, Group, LineBasicMaterial, LineSegments, Points, PointsMaterial, Vector3 } from 'three';
import { damp, randRange } from '@/base/maths';
import {
  GLOWING,
  PARTICLE_ORDER,
  type Particle,
  ParticlePool,
  ParticleVertices,
  unculled,
} from '@/render/effects/pools/ParticlePool';

const CAPACITY = 150;
const HEAD_SIZE_M = 0.075;
/** The throws are shares of the speed that the caller gives. */
const THROW = { scatterM: 0.15, riseLeast: 0.15, riseMost: 0.85, along: 0.3, shortestS: 0.16, longestS: 0.4 } as const;
const FLIGHT = { gravity: 16, airDrag: 2.6, floorY: 0.02, bounce: 0.35, slide: 0.7 } as const;
const TAIL = { longestS: 0.022, longestM: 1.4, floorY: 0.01, tint: new Color(0.18, 0.1, 0) } as const;
const HEAD_TINT = new Color(1.1, 1.1, 1.2);

const tailEnd = new Vector3();
const tint = new Color();

/**
 * `emit` fills slots and `update` advances them; `move` then steers one spark and draws it as a
 * line from head to tail plus a point on the head.
 */
export class StrikeSparks extends ParticlePool {
  private readonly lineVertices = new ParticleVertices(CAPACITY, 2);
  private readonly headVertices = new ParticleVertices(CAPACITY, 1);
  readonly lines = unculled(
    new LineSegments(this.lineVertices.geometry, new LineBasicMaterial(GLOWING)),
    PARTICLE_ORDER,
  );
  readonly heads = unculled(
    new Points(this.headVertices.geometry, new PointsMaterial({ ...GLOWING, size: HEAD_SIZE_M })),
    PARTICLE_ORDER,
  );
  readonly group = new Group().add(this.lines, this.heads);
  private brightness = 1;

  constructor() {
    super(CAPACITY);
    this.drawn.push(
      { object: this.lines, vertices: this.lineVertices },
      { object: this.heads, vertices: this.headVertices },
    );
  }

  get count(): number {
    return this.alive;
  }

  /** The count is taken as it is: the caller scales its rate by the particle level. */
  emit(x: number, y: number, z: number, count: number, speed: number): void {
    const { scatterM, riseLeast, riseMost, along } = THROW;
    for (let left = count; left > 0; left--) {
      const { pos, vel } = this.take(randRange(THROW.shortestS, THROW.longestS));
      pos.set(x + randRange(-scatterM, scatterM), y, z + randRange(-scatterM, scatterM));
      vel.set(randRange(-1, 1), randRange(riseLeast, riseMost), randRange(-along, along)).multiplyScalar(speed);
    }
  }

  update(dt: number, roadSpeed: number, brightness: number): void {
    // Kept in a field because `move` has no parameter for it.
    this.brightness = brightness;
    if (dt > 0) this.advance(dt, roadSpeed);
  }

  protected move(spark: Particle, slot: number, dt: number, roadSpeed: number): void {
    const { pos, vel } = spark;
    vel.y -= FLIGHT.gravity * dt;
    // The air slows a spark toward the road's own speed, not toward zero, so `vel.z` already holds
    // the scroll and the streak slants with it.
    vel.z = damp(vel.z, roadSpeed, FLIGHT.airDrag, dt);
    pos.addScaledVector(vel, dt);
    if (pos.y < FLIGHT.floorY) {
      pos.y = FLIGHT.floorY;
      // `abs` sends the spark upward even if it was already rising from below the floor; a landing
      // at −2 leaves 0.7.
      vel.y = Math.abs(vel.y) * FLIGHT.bounce;
      vel.x *= FLIGHT.slide;
    }
    this.draw(spark, slot);
  }

  private draw({ pos, vel, colour, life, lifeLeft: heat }: Particle, slot: number): void {
    // The tail reaches back over 0.022 s of flight but at most 1.4 m: 1.1 m at speed 50, 1.4 m at
    // 100. The `max` keeps a spark at rest from dividing by zero.
    tailEnd.copy(pos).addScaledVector(vel, -Math.min(TAIL.longestS, TAIL.longestM / Math.max(1, vel.length())));
    tailEnd.y = Math.max(TAIL.floorY, tailEnd.y);
    // White-yellow as it leaves the road, deep orange as it dies.
    colour.setRGB(4.2, 1.2 + 2 * heat, 0.25 + 1.1 * heat * heat);
    // A spent spark is still written, with no glow, so that its last bright vertices don't linger.
    const glow = life > 0 ? this.brightness * (0.35 + 0.65 * heat) : 0;
    // Each spark owns two neighbouring line vertices, so slot 3 uses 6 and 7.
    this.lineVertices.put(2 * slot, pos, colour, glow);
    // At full heat the tail end is (0.756, 0.32, 0), far dimmer than the head.
    this.lineVertices.put(2 * slot + 1, tailEnd, tint.copy(colour).multiply(TAIL.tint), glow);
    this.headVertices.put(slot, pos, tint.copy(colour).multiply(HEAD_TINT), glow);
  }
}
