/** The free-hand stripes: a brush stroke, a cherry branch, a splash and lightning. */
import { Color } from 'three';
import { lerp } from '@/base/maths';
import type { Coat } from '../FaixasMesher';
import type { PaintingSurface } from '../paintingSurfaces';
import { discPatch, type Frame, type LayerPaint, localFrame, quadPatch, spotsOf } from '../stripePrimitives';
import { brushStroke, dropPatch, flowerPatch, sparkPatch, taperedRibbon } from './artShapes';
import { BLOSSOMS, BOLTS, BRUSHES, SPLASHES } from './artTables';

/** The side of the design's square in metres, from the smallest setting to the largest. */
const SIZE = { brush: [0.18, 0.68], blossom: [0.3, 1], splash: [0.25, 0.85], bolt: [0.3, 1] } as const;
/**
 * A share of the design's size, handed to `spotsOf` with the room that one copy needs.
 */
const TWIN_FROM = 0.55;
const BLOSSOM = { paleness: 0.6, step: 0.08, petals: 1.12, heart: 0.28, dotSides: 6 } as const;
const DRIP = { foot: 0.75, bead: 1.35, leastSides: 8, mostSides: 10 } as const;
const BOLT = { step: 0.025, coreFrom: 0.05, coreWhiteness: 0.72, coreStart: 0.36, coreEnd: 0.4 } as const;
const WHITE = new Color(1, 1, 1);

/** One copy of a design. */
interface Copy {
  surface: PaintingSurface;
  frame: Frame;
  /** Metres to one unit of the design. */
  scale: number;
  /** −1 where the design is flipped. */
  hand: number;
}

/** With `flips`, the right flank is the mirror image of the left: the art points the same way along the car. */
function copiesOf(paint: LayerPaint, [smallest, largest]: readonly [number, number], { flips = true } = {}): Copy[] {
  // With `paint.size` at 0.5 a brush design is 0.43 m wide, so each spot is asked for 0.215 m
  // around its centre plus the outline.
  const size = lerp(smallest, largest, paint.size);
  return spotsOf(paint, size / 2 + paint.outlineM, TWIN_FROM * size).map(({ surface, centre, fit }) => {
    const flip = flips && surface.id === 'sideR';
    // `fit` scales the frame and `scale` alike, so sizes given in metres keep in step with places
    // given through the frame.
    return { surface, frame: localFrame(surface, centre, size * fit, flip), scale: size * fit, hand: flip ? -1 : 1 };
  });
}

export function paintTraco(paint: LayerPaint): void {
  const { stroke, drops } = BRUSHES[paint.layer.x];
  for (const { surface, frame, scale } of copiesOf(paint, SIZE.brush, { flips: false })) {
    paint.outlined(surface, (coat, grownM) => {
      // The outline comes in metres, but these shapes grow in design units: 0.01 m at a scale of
      // 0.5 is 0.02.
      brushStroke(coat, frame, stroke, grownM / scale);
      for (const drop of drops) dropPatch(coat, frame, drop, grownM / scale);
    });
  }
}

export function paintGalho(paint: LayerPaint): void {
  const { c1, c2 } = paint;
  const { branches, flowers, loose } = BLOSSOMS[paint.layer.x];
  const pale = c1.clone().lerp(WHITE, BLOSSOM.paleness);
  for (const { surface, frame, scale, hand } of copiesOf(paint, SIZE.blossom)) {
    paint.outlined(surface, (coat, grownM) => {
      // A width above zero means the outline is being laid, which is pale here; the branch itself
      // takes the second colour.
      const bark = { ...coat, colour: grownM ? pale : c2 };
      for (const branch of branches) taperedRibbon(bark, frame, branch, grownM / scale, BLOSSOM.step);
    });
    // What covers what is settled by depth when the layer ends, not by the order of calls, so
    // petals and hearts can be laid in turns below.
    const [petal, heart] = [paint.coat(surface, 2, c1), paint.coat(surface, 3, pale)];
    const dot = (coat: Coat, x: number, y: number, radius: number) =>
      discPatch(coat, frame([x, y]), radius * scale, BLOSSOM.dotSides, BLOSSOM.dotSides);
    for (const [x, y, radius, rotation] of flowers) {
      // Flowers are drawn in the surface's coordinates, where the frame's mirroring does not
      // reach, so the turn is reversed by `hand`.
      flowerPatch(petal, frame([x, y]), BLOSSOM.petals * radius * scale, hand * rotation);
      dot(heart, x, y, BLOSSOM.heart * radius);
    }
    for (const [x, y, radius] of loose) dot(petal, x, y, radius);
  }
}

export function paintRespingo(paint: LayerPaint): void {
  const { blobs, drips, drops } = SPLASHES[paint.layer.x];
  for (const { surface, frame, scale } of copiesOf(paint, SIZE.splash)) {
    paint.outlined(surface, (coat, grownM) => {
      // The loose drops are left out of the grown pass and so get no outline.
      for (const [x, y, radius] of grownM ? blobs : [...blobs, ...drops]) {
        discPatch(coat, frame([x, y]), radius * scale + grownM);
      }
      for (const [x, top, length, width] of drips) {
        // In design units. A drip 0.1 wide at a scale of 0.5, without outline, has a half width of
        // 0.05, narrows to 0.0375 at the foot and ends in a bead of 0.034 m radius.
        const half = width / 2 + grownM / scale;
        const [bottom, foot] = [top - length, DRIP.foot * half];
        quadPatch(coat, [
          frame([x - half, top]),
          frame([x + half, top]),
          frame([x + foot, bottom]),
          frame([x - foot, bottom]),
        ]);
        // The bead is wider than the foot, 1.35 against 0.75 of the half width, so it hides the
        // straight lower edge.
        discPatch(coat, frame([x, bottom]), DRIP.bead * half * scale, DRIP.leastSides, DRIP.mostSides);
      }
    });
  }
}

export function paintRaio(paint: LayerPaint): void {
  const { bolts, sparks } = BOLTS[paint.layer.x];
  const hot = paint.c1.clone().lerp(WHITE, BOLT.coreWhiteness);
  // Thin bolts get no core. One that starts 0.1 wide gets a core starting at 0.036. These are
  // design units, so one list serves all copies.
  const cores = bolts
    .filter(({ w0 }) => w0 >= BOLT.coreFrom)
    .map(({ pts, w0, w1 }) => ({ pts, w0: BOLT.coreStart * w0, w1: BOLT.coreEnd * w1 }));
  for (const { surface, frame, scale, hand } of copiesOf(paint, SIZE.bolt)) {
    paint.outlined(surface, (coat, grownM) => {
      for (const bolt of bolts) taperedRibbon(coat, frame, bolt, grownM / scale, BOLT.step);
    });
    // The core is never grown: the outline belongs to the bolt around it.
    for (const core of cores) taperedRibbon(paint.coat(surface, 2, hot), frame, core, 0, BOLT.step);
    for (const [x, y, radius, rotation] of sparks) {
      sparkPatch(paint.coat(surface, 2, paint.c1), frame([x, y]), radius * scale, hand * rotation);
    }
  }
}
