/** Shooting stars: short bright lines that fall across the sky ahead at random moments. */
import { BufferGeometry, Float32BufferAttribute, Group, Line, type LineBasicMaterial } from 'three';
import { clamp } from '@/base/maths';
import { glowLines } from '@/scenery/sky/effects/skyMaterials';
import { skyRandom, skyRange } from '@/scenery/sky/skyTuning';

const METEOR = {
  color: 0xdfeaff,
  /** White at the head, almost black at the tail. */
  shading: [1, 1, 1, 0, 0.02, 0.08],
  opacity: 0.9,
  /** The tail is as long as the way of this many seconds, and grows to it at this rate. */
  tailS: 0.26,
  tailGrowth: 4,
  fadeRate: 3,
} as const;

class Meteor {
  readonly line: Line<BufferGeometry, LineBasicMaterial>;
  /**
   * Vertex 0 is the head and vertex 1 the tail, relative to the line's position; z stays 0.
   */
  private readonly ends = new Float32BufferAttribute(6, 3);
  private waitS = skyRange(0.5, 3);
  /**
   * Above 0 the meteor is flying, otherwise it is waiting.
   */
  private lifeS = 0;
  private ageS = 0;
  private vx = 0;
  private vy = 0;

  constructor() {
    const geometry = new BufferGeometry()
      .setAttribute('position', this.ends)
      .setAttribute('color', new Float32BufferAttribute(METEOR.shading, 3));
    // The material belongs to this meteor alone, since its opacity follows its own life.
    this.line = new Line(geometry, Object.assign(glowLines(METEOR.color), { vertexColors: true, opacity: 0 }));
    this.line.visible = false;
    // three.js caches the bounding sphere, and the ends move every frame, so culling by an old
    // sphere could hide a line that is in view.
    this.line.frustumCulled = false;
  }

  update(dt: number, clear: number): void {
    if (this.lifeS <= 0) {
      this.waitS -= dt;
      // The line becomes visible here but its ends are only set on the next update. Opacity is
      // still 0 until then, so the old line doesn't flash up.
      if (this.waitS <= 0) this.launch();
      return;
    }
    this.lifeS -= dt;
    this.ageS += dt;
    // At 0.5 s the tail is where the head was at 0.24 s. During the first quarter second it stays
    // almost at the starting point.
    const tailAgeS = this.ageS - Math.min(1, METEOR.tailGrowth * this.ageS) * METEOR.tailS;
    this.ends.setXY(0, this.vx * this.ageS, this.vy * this.ageS).setXY(1, this.vx * tailAgeS, this.vy * tailAgeS);
    this.ends.needsUpdate = true;
    // Full brightness lasts until a third of a second is left.
    this.line.material.opacity = clamp(METEOR.fadeRate * this.lifeS, 0, 1) * METEOR.opacity * clear;
    this.line.visible = this.lifeS > 0;
  }

  private launch(): void {
    this.line.position.set(skyRange(-420, 380), skyRange(125, 260), -600 + skyRange(-60, 60));
    this.vx = (skyRandom() < 0.5 ? -1 : 1) * skyRange(260, 420);
    this.vy = -skyRange(120, 220);
    this.lifeS = skyRange(0.7, 1.1);
    // This wait counts down only after the flight is over.
    this.waitS = skyRange(1.2, 4);
    this.ageS = 0;
    this.line.visible = true;
  }
}

export class ShootingStars {
  readonly group = new Group();
  /** How much of the sky the clouds leave, from 0 to 1. */
  clear = 1;
  private readonly meteors: Meteor[] = [];

  get count(): number {
    return this.meteors.length;
  }

  setCount(count: number): void {
    // Takes out everything from `count` on, which is nothing when growing. Geometry and material
    // hold GPU memory that must be released by hand.
    for (const { line } of this.meteors.splice(count)) {
      line.removeFromParent();
      line.geometry.dispose();
      line.material.dispose();
    }
    while (this.meteors.length < count) {
      const meteor = new Meteor();
      this.meteors.push(meteor);
      this.group.add(meteor.line);
    }
  }

  update(dt: number): void {
    for (let i = 0; i < this.meteors.length; i++) this.meteors[i].update(dt, this.clear);
  }
}
