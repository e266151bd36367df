/** The trails made of the car itself: its afterimages, and a glitch that tears them sideways over broken pixels. */
import { Color } from 'three';
import { randRange } from '@/base/maths';
import { eitherSide, Pace, spread, type TrailFrame, type TrailKind } from '../TrailFrame';

const AFTERIMAGE = { cruise: { everyS: 0.1, alpha: 0.22 }, boost: { everyS: 0.06, alpha: 0.34 }, lifeS: 0.5 } as const;

export const ghost: TrailKind = (parts) => {
  const ghosts = parts.addGhosts(6);
  const pace = new Pace();
  const colour = new Color();
  return {
    frame({ dt, time, moving, boost, fx }) {
      const { everyS, alpha } = boost ? AFTERIMAGE.boost : AFTERIMAGE.cruise;
      // The pace is asked first, so it is kept up in each frame; the draw then drops some of the
      // images that are due. A count of 0.5 lets about half through, and 1 or more lets all
      // through.
      if (!pace.due(dt, moving, everyS) || Math.random() >= fx.count) return;
      // The hue sways between 0.57 and 0.67, so the images stay blue.
      colour.setHSL(0.62 + Math.sin(time * 2) * 0.05, 0.7, 0.55);
      ghosts.spawn(parts.car.group.matrixWorld, colour, alpha * fx.bright, AFTERIMAGE.lifeS * fx.life);
    },
  };
};

const GLITCH_COLOURS = {
  cyan: new Color(0.1, 1.6, 2),
  magenta: new Color(2, 0.15, 1.6),
  white: new Color(1.6, 1.6, 1.6),
};
const GLITCH = { blocksPerSecond: 40, jumpChance: 0.45, jumpM: 1.6 } as const;
/** The car's image splits like a badly converged screen: cyan to the left, magenta to the right. */
const SPLIT = {
  chance: 0.55,
  alpha: 0.35,
  lifeS: 0.18,
  left: new Color(0.1, 0.9, 1),
  right: new Color(1, 0.1, 1),
} as const;

/**
 * One draw decides for all three: 45% cyan, 40% magenta, 15% white. A second draw for the later
 * test would shift these shares.
 */
function blockColour(): Color {
  const draw = Math.random();
  if (draw < 0.45) return GLITCH_COLOURS.cyan;
  return draw < 0.85 ? GLITCH_COLOURS.magenta : GLITCH_COLOURS.white;
}

export const glitch: TrailKind = (parts) => {
  const ghosts = parts.addGhosts(4);
  const blocks = parts.addBlocks();
  const pace = new Pace();
  // Starting at zero, it makes the first frame jump at once.
  let glitchT = 0;

  function jump({ moving, boost, fx }: TrailFrame): void {
    // The next jump comes after 0.12 to 0.37 s under boost and up to 0.62 s otherwise. The
    // countdown runs at a standstill too; only the split image below needs a moving car.
    glitchT = 0.12 + randRange(0, boost ? 0.25 : 0.5);
    // The shift holds until the next jump, and 55% of the jumps put it back to zero.
    blocks.glitchX = Math.random() < GLITCH.jumpChance ? spread(GLITCH.jumpM) : 0;
    if (!moving || Math.random() >= SPLIT.chance * fx.count) return;
    // One side sets both the colour and the sign of the offset, which keeps cyan on the left and
    // magenta on the right.
    const side = eitherSide();
    const colour = side < 0 ? SPLIT.left : SPLIT.right;
    ghosts.spawn(
      parts.car.group.matrixWorld,
      colour,
      SPLIT.alpha * fx.bright,
      SPLIT.lifeS,
      side * randRange(0.15, 0.45),
    );
  }

  return {
    frame(frame) {
      const { dt, tail, moving, fx } = frame;
      glitchT -= dt;
      if (glitchT <= 0) jump(frame);
      // The count scales the rate, so it divides the interval: 1/40 s at 1, 1/80 s at 2.
      if (pace.due(dt, moving, 1 / (GLITCH.blocksPerSecond * fx.count))) {
        blocks.lay(tail.x + spread(1.3), tail.z + 0.2, blockColour());
      }
    },
  };
};
