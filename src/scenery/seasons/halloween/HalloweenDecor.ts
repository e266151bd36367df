/** Halloween on the road: its roadside, fireflies and lightning, and the visitors that come one at a time in a run. */
import { Color, type Group, Mesh } from 'three';
import { decorHash, fnv1a } from '@/base/hashes';
import { seededRandom } from '@/base/seededGenerators';
import type { QualityTier } from '@/render/quality/gfxOptions';
import { glowTexture } from '@/render/textures/glowTextures';
import { onIdle } from '@/shell/idleTasks';
import { quietly, Verge } from '../decorTools';
import { type MoteKind, Motes } from '../Motes';
import { type DecorRecord, type Plot, SeasonDecor, VARIANTS } from '../SeasonDecor';
import { RaceWatch, type Surprise, VISIT_MIN_RACE_S, type VisitContext } from '../visits';
import { BatFlock } from './BatFlock';
import { GhostCar } from './GhostCar';
import { GhostRiders } from './GhostRiders';
import { dressForHalloween } from './halloweenRoadside';
import {
  FACE,
  faceTexture,
  type HalloweenPaint,
  type HalloweenShape,
  halloweenMaterials,
  halloweenShapes,
  mistTexture,
} from './halloweenShapes';
import { Lightning } from './Lightning';
import { MoonWitch } from './MoonWitch';
import { littleGhostShape, PeekGhost } from './PeekGhost';

const GIANT = { salt: 40503, oneChunkIn: 7 } as const;
/** From 300 km/h the pumpkins' candles burn green. */
const GRIN = { fromSpeed: 83.3, riseRate: 1.3, fallRate: 0.6, colour: new Color(0.7, 2.6, 0.9) } as const;
const SIREN_LAUGH = { seed: 422, chance: 0.28 } as const;
/**
 * Above this share of tunnel, update forbids the lightning, which also cuts off a flash under way.
 */
const LIGHTNING_TO_TUNNEL = 0.5;

/** The zones and shoulders that nearly every road is made of. */
const USUAL_ROADS = [
  ['open', 1.4],
  ['open', 3.2],
  ['autobahn', 3.2],
  ['city', 1],
  ['beach', 2],
] as const;
/**
 * A closed gate is tried again after 1500 ms. Each slice builds for 4 ms, and longer while the
 * browser still reports more than 8 ms to spare.
 */
const PREBUILD_MS = { idleAtMost: 400, withoutIdle: 50, retry: 1500, spareIdle: 8, slice: 4 } as const;

const [ORANGE, PURPLE, GREEN] = [
  [2.4, 1, 0.2],
  [1.2, 0.4, 2.4],
  [1, 2, 0.4],
] as const;

const FIREFLIES: MoteKind = {
  counts: { high: 220, medium: 120, low: 0 },
  seed: 15855390,
  aside: [5, 32],
  height: [0.5, 4.5],
  colours: [ORANGE, PURPLE, GREEN, PURPLE, ORANGE, GREEN],
  // The sprite is mostly halo: its bright core is a quarter of it, 16 cm.
  size: 4 * 0.16,
  opacity: 0.85,
  sprite: glowTexture,
  // This adds a speed, not an offset: at most 0.25 m/s, which makes a swing of about 0.25 / 0.9 =
  // 0.28 m either way. Each phase keeps its mote out of step with the rest.
  wander({ positions, phases }, dt, clock) {
    for (let i = 0; i < phases.length; i++) {
      positions.setY(i, positions.getY(i) + 0.25 * Math.sin(0.9 * clock + phases[i]) * dt);
    }
  },
};

const whenIdle = (work: (idle?: IdleDeadline) => void) => onIdle(work, PREBUILD_MS.idleAtMost, PREBUILD_MS.withoutIdle);

/**
 * Two calls drive this class: visit moves the visitors and answers one sound, and update advances
 * the clock, the candle light, the fireflies and the lightning. They meet in grin, which visit
 * sets and update paints, and in the clock, which visit reads for the thunder.
 */
export class HalloweenDecor extends SeasonDecor<HalloweenPaint, HalloweenShape> {
  readonly mats: ReturnType<typeof halloweenMaterials>;
  readonly geo = halloweenShapes();
  private readonly ghostGeo = littleGhostShape();
  /**
   * Field initialisers run once super has returned, so this.low can be read here. They also run
   * before the rest of the constructor, which needs ghostGeo for the riders.
   */
  readonly ghost = new GhostCar(this.low);
  readonly batFlock = new BatFlock(this.low);
  readonly moonWitch = new MoonWitch(this.low);
  readonly peek = new PeekGhost(this.ghostGeo);
  readonly riders: GhostRiders | null;
  readonly lightning: Lightning | null;
  /** How green the faces are, from 0 to 1. */
  grin = 0;

  private readonly race = new RaceWatch();
  private readonly laughRng = seededRandom(SIREN_LAUGH.seed);
  private sirenWas = false;
  /** This race has had its laugh at the police. */
  private laughed = false;

  constructor(quality: QualityTier, record: DecorRecord, particleFactor: number, noRiders: boolean) {
    super(quality, record, new Motes(FIREFLIES, quality, particleFactor * record.particles));
    const [face, mist] = [faceTexture(), mistTexture()];
    this.mats = halloweenMaterials(face, mist);
    this.riders = noRiders ? null : new GhostRiders(this.ghostGeo, this.low);
    this.lightning = record.lightning && !this.low ? new Lightning() : null;
    // Textures and scenes go into the lists of the base class. The riders are in neither, as they
    // hang on the cars of the traffic, and so dispose sees to them itself.
    this.textures.push(face, mist, ...this.moonWitch.textures, this.peek.texture);
    this.extra.add(this.ghost.root, this.batFlock.mesh, this.moonWitch.root, this.peek.root);
  }

  /** Everybody moves; of the sounds of one step only the one that ranks highest is heard. */
  visit(dt: number, delta: number, ctx: VisitContext): Surprise | null {
    const fast = ctx.running && ctx.speed >= GRIN.fromSpeed;
    // The faces close a share of the gap in each step: from 0 at speed, a step of 0.1 s gives
    // 0.13. The cap at 1 keeps a long step from overshooting.
    this.grin += (Number(fast) - this.grin) * Math.min(1, dt * (fast ? GRIN.riseRate : GRIN.fallRate));
    this.riders?.visit(dt, ctx);
    // All visitors are called before any sound is chosen. Chaining the calls with ?? would stop
    // the lower ranks from moving whenever a higher one spoke.
    const ghost = this.ghost.visit(dt, ctx);
    const bats = this.batFlock.visit(dt, ctx);
    const witch = this.moonWitch.visit(dt, ctx);
    const boo = this.peek.visit(delta, ctx);
    const laugh = this.laughAtSiren(ctx);
    // takeThunder comes first so that thunder which falls due in a pause or in calm mode is used
    // up, not kept for later.
    const thunder = this.lightning?.takeThunder(this.clock) && ctx.running && !ctx.calm ? 'thunder' : null;
    // A sound that loses here is dropped and does not come in a later step.
    return laugh ?? boo ?? ghost ?? witch ?? bats ?? thunder;
  }

  update(dt: number, delta: number, tunnel: number, calm: boolean): number {
    this.clock += dt;
    const { clock } = this;
    // The two waves keep the light between 0.76 and 1, so the flicker only ever dims the candles.
    const flicker = calm ? 1 : 0.88 + 0.08 * Math.sin(7.3 * clock) + 0.04 * Math.sin(17.1 * clock);
    // The colour is set afresh from FACE.colour each time; otherwise the blend and the flicker
    // would pile up from step to step.
    this.mats.face.color.fromArray(FACE.colour).lerp(GRIN.colour, this.grin).multiplyScalar(flicker);
    this.motes.update(dt, delta, clock, tunnel, calm);
    return this.lightning ? this.lightning.update(dt, clock, !calm && tunnel <= LIGHTNING_TO_TUNNEL) : 0;
  }

  override prebuild(gate: () => boolean): void {
    // Each variant comes twice, without and with a giant: i = 5 gives variant 2 with big set.
    const waiting = USUAL_ROADS.flatMap(([type, shoulder]) =>
      Array.from({ length: 2 * VARIANTS }, (_, i): Plot => ({ type, shoulder, variant: i >> 1, big: i % 2 === 1 })),
    );
    const slice = (idle?: IdleDeadline): void => {
      if (this.gone) return;
      // A closed gate costs no plot, because the list is touched only after this test.
      if (!gate()) return void setTimeout(() => whenIdle(slice), PREBUILD_MS.retry);
      const endsAt = performance.now() + PREBUILD_MS.slice;
      while (performance.now() < endsAt || (idle?.timeRemaining() ?? 0) > PREBUILD_MS.spareIdle) {
        const plot = waiting.shift();
        // An empty list ends the chain, since no further slice is asked for.
        if (!plot) return;
        quietly(() => this.template(plot));
      }
      whenIdle(slice);
    };
    whenIdle(slice);
  }

  override warm(): Group {
    const samples = super.warm();
    // The sample stands for the riders, which otherwise exist only on cars. It is not in their
    // list, so it never moves.
    return this.riders ? samples.add(new Mesh(this.ghostGeo, this.riders.riderMat)) : samples;
  }

  override dispose(): void {
    this.riders?.dispose();
    super.dispose();
  }

  /**
   * The answer depends on the index alone, so a chunk keeps its giant however often it is asked
   * for.
   */
  protected override isBig(chunkIndex: number): boolean {
    return decorHash(chunkIndex ^ GIANT.salt) % GIANT.oneChunkIn === 0;
  }

  protected keyOf({ type, shoulder, variant, big }: Plot): string {
    // The shoulder counts to one decimal, so 3.18 and 3.2 share a key, for example open|3.2|2|1.
    return `${type}|${shoulder.toFixed(1)}|${variant}|${Number(big)}`;
  }

  protected build(plot: Plot, key: string): Group {
    // The seed comes from the key, so the same key lays out the same patch again.
    const patch = new Verge<HalloweenPaint, HalloweenShape>(this, plot.shoulder, fnv1a(key));
    dressForHalloween(patch, plot);
    return patch.merge();
  }

  private laughAtSiren(ctx: VisitContext): Surprise | null {
    if (this.race.isNewRace(ctx)) this.laughed = false;
    const siren = ctx.siren && ctx.running;
    // Only the step in which the siren starts counts. As running is part of it, a siren that
    // sounds on after a pause counts as a new start.
    const begins = siren && !this.sirenWas;
    // This must be stored before the early return below, or one long siren would seem to start in
    // every step.
    this.sirenWas = siren;
    if (!begins || this.laughed || ctx.raceTime <= VISIT_MIN_RACE_S) return null;
    // A draw that fails leaves laughed false, so the next siren of the race gets a new chance.
    this.laughed = this.laughRng() < SIREN_LAUGH.chance;
    return this.laughed ? 'laugh' : null;
  }
}
