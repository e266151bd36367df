/** Children's Day on the road: toys along the verge, soap bubbles above it, and a giant balloon that floats by. */
import type { Group } from 'three';
import { fnv1a } from '@/base/hashes';
import { bubbleTexture } from '@/render/effects/sprites';
import type { QualityTier } from '@/render/quality/gfxOptions';
import { Verge } from '../decorTools';
import { type MoteKind, Motes } from '../Motes';
import { type DecorRecord, type Plot, SeasonDecor } from '../SeasonDecor';
import type { Surprise, VisitContext } from '../visits';
import { BalloonCar } from './BalloonCar';
import { dressForChildren } from './toyRoadside';
import { type ToyPaint, type ToyShape, toyMaterials, toyShapes } from './toyShapes';

const BUBBLE_Y = { born: 0.6, bursts: 7 } as const;

/**
 * With a count of 0 at low quality, `Motes` makes an empty group and its `update` returns early.
 */
const BUBBLES: MoteKind = {
  counts: { high: 200, medium: 110, low: 0 },
  seed: 11579813,
  aside: [6, 30],
  height: [BUBBLE_Y.born, 6],
  colours: [
    [2.2, 1.7, 0.5],
    [2.2, 0.7, 1.5],
    [0.6, 1.6, 2.4],
    [0.8, 2.1, 0.9],
  ],
  // The sprite is a thin ring: at this size it gives as much light as a full dot of 20 cm.
  size: 4 * 0.2,
  opacity: 0.6,
  sprite: bubbleTexture,
  // The phase sets each bubble's own climb, from 0.08 to 0.28 m/s, and its place in the sideways
  // sway of about 0.17 m either way. `Motes.update` calls this before it flags the positions for
  // upload, so no flag is needed here.
  wander({ positions, phases }, dt, clock) {
    for (let i = 0; i < phases.length; i++) {
      const y = positions.getY(i) + (0.18 + 0.1 * Math.sin(phases[i])) * dt;
      const x = positions.getX(i) + 0.12 * Math.sin(0.7 * clock + phases[i]) * dt;
      // A bubble that passes the top starts again near the ground, keeping its x and z.
      positions.setXY(i, x, y > BUBBLE_Y.bursts ? BUBBLE_Y.born : y);
    }
  },
};

export class CriancasDecor extends SeasonDecor<ToyPaint, ToyShape> {
  readonly mats = toyMaterials();
  readonly geo = toyShapes();
  readonly balloon = new BalloonCar();

  constructor(quality: QualityTier, record: DecorRecord, particleFactor: number) {
    super(quality, record, new Motes(BUBBLES, quality, particleFactor * record.particles));
    // Being in `extra` lets the base class warm up the balloon's materials and dispose of its
    // meshes.
    this.extra.add(this.balloon.root);
  }

  visit(dt: number, delta: number, ctx: VisitContext): Surprise | null {
    return this.balloon.visit(dt, delta, ctx);
  }

  update(dt: number, delta: number, tunnel: number, calm: boolean): number {
    this.clock += dt;
    this.motes.update(dt, delta, this.clock, tunnel, calm);
    return 0;
  }

  protected keyOf({ type, shoulder, variant }: Plot): string {
    // The key must hold all that `build` depends on. `big` is left out because this season does
    // not read it. Shoulders that round to the same tenth share a layout: 2.01 and 2.04 both give
    // 2.0.
    return `${type}|${shoulder.toFixed(1)}|${variant}`;
  }

  protected build(plot: Plot, key: string): Group {
    // Seeding from the key makes a layout come out the same whenever it is rebuilt.
    const yard = new Verge<ToyPaint, ToyShape>(this, plot.shoulder, fnv1a(`kids|${key}`));
    dressForChildren(yard, plot);
    return yard.merge();
  }
}
