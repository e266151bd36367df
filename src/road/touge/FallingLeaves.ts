/** Leaves that drift down around the car on mountain roads: one small cloud of points that wraps around it. */
import { BufferAttribute, BufferGeometry, Points, PointsMaterial } from 'three';
import { randRange } from '@/base/maths';
import { atlasTexture, makeCanvas } from '@/render/textures/canvasTextures';

const COUNT = { full: 34, low: 14 } as const;
/**
 * The cloud is 68 m long, which a car at 45 m/s crosses in about 1.5 s. `reentrySpread` scatters
 * returning leaves over z -60 to -45, so that they don't come back as one sheet.
 */
const BOX = { halfWidth: 16, top: 7, far: -60, near: 8, reentrySpread: 15 } as const;
const COLOURS = [
  [0.55, 0.42, 0.16],
  [0.62, 0.3, 0.1],
  [0.3, 0.42, 0.16],
  [0.5, 0.5, 0.2],
] as const;
/** In m/s, and rad/s. */
const FLIGHT = { wind: 0.25, sway: 0.9, swayRate: 1.3, fall: 0.55, flutter: 0.25, flutterRate: 2.1 } as const;
const FADE = { rate: 0.8, faintest: 0.02 } as const;

export class FallingLeaves {
  readonly points = new Points(new BufferGeometry(), leafMaterial());
  private readonly positions = new BufferAttribute(new Float32Array(3 * COUNT.full), 3);
  /**
   * Random offsets into the sine waves, without which the whole cloud would sway in unison.
   */
  private readonly phases = Array.from({ length: COUNT.full }, () => randRange(0, 100));
  private clock = 0;
  /** How far they have faded in. */
  private k = 0;

  constructor() {
    // Colours go round by index, leaf 5 taking colour 1, so the first 14 leaves drawn at low
    // quality still show all four.
    const colours = this.phases.flatMap((_, leaf) => COLOURS[leaf % COLOURS.length]);
    this.points.geometry.setAttribute('position', this.positions);
    this.points.geometry.setAttribute('color', new BufferAttribute(Float32Array.from(colours), 3));
    this.points.frustumCulled = false;
    for (let leaf = 0; leaf < COUNT.full; leaf++) this.drop(leaf, randRange(0, BOX.top), randRange(BOX.far, BOX.near));
  }

  /**
   * Only the fade starts anew; the leaves keep the places they had.
   */
  reset(low: boolean): void {
    this.k = 0;
    this.points.visible = false;
    this.points.geometry.setDrawRange(0, low ? COUNT.low : COUNT.full);
  }

  update(dt: number, falling: boolean, speed: number): void {
    const { points, positions, phases } = this;
    // Closes a share of the remaining gap: 0.8 / 30, or about 2.7%, in a step of 1/30 s. The cap
    // at 1 keeps a long step from overshooting. Fading out never quite reaches 0 this way, hence
    // the `faintest` cut-off.
    this.k += (Number(falling) - this.k) * Math.min(1, FADE.rate * dt);
    points.visible = this.k > FADE.faintest;
    if (!points.visible) return;
    points.material.opacity = this.k;
    this.clock += dt;
    // The draw range set by `reset` is also the number of leaves to move.
    for (let leaf = 0; leaf < points.geometry.drawRange.count; leaf++) {
      const sway = FLIGHT.sway * Math.sin(FLIGHT.swayRate * this.clock + phases[leaf]);
      const flutter = FLIGHT.flutter * Math.sin(FLIGHT.flutterRate * this.clock + 3 * phases[leaf]);
      // `flutter` stays below `fall`, so a leaf sinks at 0.3 to 0.8 m/s and never rises.
      const y = positions.getY(leaf) - (FLIGHT.fall + flutter) * dt;
      const z = positions.getZ(leaf) + speed * dt;
      // A leaf that has passed the car returns far ahead; one that reached the ground returns at
      // the top with the same z. Both get a new x, which also undoes the sideways drift of the
      // wind.
      if (z > BOX.near) this.drop(leaf, randRange(1, BOX.top), BOX.far + randRange(0, BOX.reentrySpread));
      else if (y < 0) this.drop(leaf, BOX.top, z);
      else positions.setXYZ(leaf, positions.getX(leaf) + (sway + FLIGHT.wind) * dt, y, z);
    }
    positions.needsUpdate = true;
  }

  private drop(leaf: number, y: number, z: number): void {
    this.positions.setXYZ(leaf, randRange(-BOX.halfWidth, BOX.halfWidth), y, z);
  }
}

function leafMaterial(): PointsMaterial {
  const [canvas, context] = makeCanvas(32, 32);
  context.translate(16, 16);
  context.rotate(0.6);
  // White, because the vertex colours are multiplied with the texture; the darker stripe across it
  // becomes the leaf's rib in any tint.
  context.fillStyle = '#fff';
  context.beginPath();
  context.ellipse(0, 0, 13, 6, 0, 0, 2 * Math.PI);
  context.fill();
  context.fillStyle = 'rgba(0, 0, 0, 0.35)';
  context.fillRect(-13, -0.75, 26, 1.5);
  const map = atlasTexture(canvas);
  return new PointsMaterial({
    map,
    size: 0.5,
    vertexColors: true,
    transparent: true,
    alphaTest: 0.3,
    depthWrite: false,
  });
}
