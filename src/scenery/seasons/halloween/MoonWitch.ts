/** The orange moon of Halloween, and the witch who now and then rides across it. Both hang still in the sky. */
import { type BufferGeometry, Group, Mesh, MeshBasicMaterial, PlaneGeometry, type Texture } from 'three';
import { clamp } from '@/base/maths';
import { seededRandom } from '@/base/seededGenerators';
import { unculled } from '@/render/effects/pools/ParticlePool';
import { fillDisc, fillPolygon, withStops } from '@/render/textures/brush';
import { atlasTexture, makeCanvas } from '@/render/textures/canvasTextures';
import { IN_THE_SKY, SKY_LAYOUT } from '@/scenery/sky/skyTuning';
import { type Surprise, type VisitContext, VisitSchedule } from '../visits';

const RHYTHM = { seed: 46378, first: [45, 40], again: [120, 100], mostTunnel: 0.2, leastSpeed: 0 } as const;
/** The witch's moon, which hangs just before the sky's own and covers it. */
const MOON = { nearer: 0.94, lowSize: 84, size: 96, order: 2, goneAtTunnel: 0.6 } as const;
/**
 * She crosses from x = -130 to 130 in 7 s while her height falls from 12 to -6, apart from the
 * bob.
 */
const RIDE = { lastsS: 7, fadeS: 0.8, laughsAtS: 3.2, acrossM: 260, fromY: 12, sinksM: 18, bobM: 3 } as const;
const WITCH = { width: 72, height: 36, order: 3, ink: '#12081a' } as const;

/** Outlines on a canvas of 256 × 128, as x, y, x, y…; she flies to the right. */
// biome-ignore format: one outline a row
const SILHOUETTE = {
  broomstick: [62, 94, 238, 76, 246, 72, 240, 81, 62, 100],
  bristles: [74, 92, 52, 85, 14, 80, 32, 89, 6, 94, 28, 99, 8, 109, 32, 106, 20, 120, 54, 107, 74, 100],
  body: [150, 48, 163, 53, 160, 68, 152, 80, 164, 88, 138, 98, 112, 106, 116, 97, 104, 96, 120, 76, 134, 57],
  cape: [150, 49, 128, 46, 104, 50, 72, 40, 86, 55, 62, 60, 88, 66, 76, 79, 104, 73, 124, 76],
  arm: [154, 53, 172, 66, 192, 76, 193, 84, 186, 84, 166, 75, 150, 66],
  leg: [146, 82, 172, 88, 174, 94, 160, 110, 176, 110, 182, 105, 178, 116, 150, 117, 160, 97, 138, 96],
  nose: [166, 37, 182, 45, 168, 45, 172, 53, 160, 49],
  hair: [152, 34, 128, 36, 138, 40, 126, 44, 152, 47],
  brim: [132, 27, 160, 27, 188, 39, 158, 35],
  hat: [147, 30, 148, 15, 143, 8, 130, 9, 144, 1, 157, 11, 171, 34],
} as const;

function moonTexture(): Texture {
  const [canvas, context] = makeCanvas(256, 256);
  const [centre, radius] = [128, 103.6];
  // The halo begins just inside the disc's rim, at 100.1 against 103.6, so that no gap shows
  // between them, and has faded out at the edge of the canvas.
  const halo = withStops(context.createRadialGradient(centre, centre, 100.1, centre, centre, centre), [
    [0, 'rgba(255,170,80,0.4)'],
    [1, 'rgba(255,140,40,0)'],
  ]);
  const disc = withStops(context.createRadialGradient(centre - 29.4, centre - 35.3, 11.8, centre, centre, radius), [
    [0, '#fff1c8'],
    [0.6, '#ffc072'],
    [1, '#e8823a'],
  ]);
  fillDisc(context, halo, centre, centre, centre);
  fillDisc(context, disc, centre, centre, radius);
  // The clip takes the path that is current in the context, so no other shape may come between the
  // disc and this line. It cuts off craters that reach over the rim.
  context.clip();

  const random = seededRandom(12298);
  for (let crater = 0; crater < 14; crater++) {
    const [x, y] = [centre + (random() - 0.5) * 176.6, centre + (random() - 0.5) * 176.6];
    // The first four craters may be large, up to 117.76 * 0.43, about 51 pixels; the others stay
    // under 24.
    const size = 117.76 * (0.08 + random() * (crater < 4 ? 0.35 : 0.12));
    const shade = withStops(context.createRadialGradient(x, y, 0, x, y, size), [
      [0, `rgba(170,80,30,${(0.25 + random() * 0.2).toFixed(2)})`],
      [1, 'rgba(170,80,30,0)'],
    ]);
    fillDisc(context, shade, x, y, size);
  }
  return atlasTexture(canvas);
}

function witchTexture(): Texture {
  const [canvas, context] = makeCanvas(256, 128);
  for (const outline of Object.values(SILHOUETTE)) {
    // Two numbers make a corner, so an outline needs an even count: the ten of the broomstick give
    // five corners.
    const corners = Array.from({ length: outline.length / 2 }, (_, i) => [outline[2 * i], outline[2 * i + 1]] as const);
    fillPolygon(context, WITCH.ink, corners);
  }
  // The head is a plain disc, set where the hat, nose and hair meet.
  fillDisc(context, WITCH.ink, 159, 41, 10);
  return atlasTexture(canvas);
}

/**
 * Each card has a material of its own, so the moon and the witch can fade separately.
 */
function skyCard(map: Texture, width: number, height: number, order: number) {
  return unculled(new Mesh(new PlaneGeometry(width, height), new MeshBasicMaterial({ ...IN_THE_SKY, map })), order);
}

export class MoonWitch {
  /** At the moon's centre. */
  readonly root = new Group();
  readonly schedule = new VisitSchedule(RHYTHM);
  /**
   * The textures must be declared before the witch, whose initialiser below already reads the
   * second one.
   */
  readonly textures = [moonTexture(), witchTexture()] as const;
  readonly moon: Mesh<BufferGeometry, MeshBasicMaterial>;
  readonly witch = skyCard(this.textures[1], WITCH.width, WITCH.height, WITCH.order);
  private t = 0;

  constructor(low: boolean) {
    const size = low ? MOON.lowSize : MOON.size;
    this.moon = skyCard(this.textures[0], size, size, MOON.order);
    this.root.add(this.moon, this.witch);
    // The factor draws the place 6% closer to the origin along the same line, so the moon stays in
    // the same direction as seen from there.
    this.root.position.set(...SKY_LAYOUT.moonAt).multiplyScalar(MOON.nearer);
  }

  visit(dt: number, ctx: VisitContext): Surprise | null {
    const { schedule, moon } = this;
    // With a clear sky, a tunnel value of 0.3 halves the moon, and from 0.6 on it is gone and no
    // longer drawn.
    moon.material.opacity = ctx.clearSky * (1 - Math.min(1, ctx.tunnel / MOON.goneAtTunnel));
    moon.visible = moon.material.opacity > 0;
    if (schedule.begins(ctx)) this.t = 0;
    // When the run stops, the ride is broken off and not taken up again. This must come before
    // ride, which may move her only while she is active.
    schedule.active &&= ctx.running;
    const laughs = schedule.active && this.ride(dt, ctx);
    // The flag is read after ride, which may have ended the visit in this very step.
    this.witch.visible = schedule.active;
    return laughs ? 'laugh' : null;
  }

  /** Answers whether she laughs now, which is just before the middle of the moon. */
  private ride(dt: number, ctx: VisitContext): boolean {
    const before = this.t;
    const t = before + dt;
    const way = t / RIDE.lastsS;
    const bob = ctx.calm ? 0 : RIDE.bobM * Math.sin(1.6 * t);
    this.t = t;
    // The 4 m toward +z hold her in front of the moon's disc, which lies at 0 in the same group.
    this.witch.position.set((way - 0.5) * RIDE.acrossM, RIDE.fromY + bob - RIDE.sinksM * way, 4);
    // The smaller of the time gone and the time left sets the fade: 0.4 s from either end gives
    // 0.5. Past the end the time left is negative, and the clamp makes it 0.
    this.witch.material.opacity = clamp(Math.min(t, RIDE.lastsS - t) / RIDE.fadeS, 0, 1) * (1 - ctx.tunnel);
    if (t > RIDE.lastsS) this.schedule.finish(ctx);
    // Comparing the times before and after the step makes her laugh once per ride, however long
    // the step is: 3.15 to 3.25 laughs, and the next step does not.
    return before < RIDE.laughsAtS && t >= RIDE.laughsAtS;
  }
}
