/** The trails that hang in the air behind the car: cherry petals, coloured smoke, and acid that bubbles and drips. */
import { Color } from 'three';
import { randPick, randRange } from '@/base/maths';
import { bubbleTexture, petalTexture } from '@/render/effects/sprites';
import {
  at,
  eitherSide,
  eitherTyre,
  followTyres,
  Pace,
  spread,
  type TrailFrame,
  type TrailKind,
  tyreOn,
  velocity,
} from '../TrailFrame';

const SAKURA_PETALS = [
  new Color(2.2, 0.62, 1.15),
  new Color(2.4, 1.15, 1.6),
  new Color(1.7, 0.38, 0.85),
  new Color(2.5, 1.85, 2.1),
];
const PETALS_PER_ROUND = 2;

export const sakura: TrailKind = (parts) => {
  // One set of settings serves both ribbons, so the two tracks look alike.
  const track = { cap: 40, life: 0.8, color: new Color(0.5, 0.1, 0.28), width: 0.22 };
  const strips = parts.addRibbons([track, track]);
  const flutter = { gravity: 1.1, drag: 1.4, wobble: 5 };
  const petals = parts.addEmitter({ cap: parts.slots(260, 120), size: 0.34, sprite: petalTexture(), ...flutter });
  const pace = new Pace();
  return {
    frame(frame) {
      const { tail } = frame;
      followTyres(strips, frame);
      // The ribbons are led before this return, so they move on in frames without petals too. The
      // interval asked for is 1/60 s, or 1/90 s under boost, for two petals a round.
      if (!pace.due(frame.dt, frame.moving, frame.boost ? 1 / 90 : 1 / 60)) return;
      for (let petal = 0; petal < PETALS_PER_ROUND; petal++) {
        // Petals start across 1.2 car widths around the tail and slightly behind it, as +z points
        // backwards. Both vectors are shared by the trails, so they are filled anew for each
        // petal.
        at.set(tail.x + spread(parts.car.width * 1.2), randRange(0.3, 1.3), tail.z + 0.1);
        velocity.set(spread(2.4), randRange(0.4, 1.6), randRange(0.5, 2.5));
        petals.emit(at, velocity, randRange(1.6, 2.6), randPick(SAKURA_PETALS));
      }
    },
  };
};

/**
 * The hue goes once round the wheel in about 14 s. The right side runs 0.12 of the wheel, some 43
 * degrees, ahead of the left.
 */
const SMOKE = { huesPerSecond: 0.07, rightHueAhead: 0.12, jetGlow: 2.2 } as const;

export const smoke: TrailKind = (parts) => {
  const clouds = parts.addEmitter({ cap: parts.slots(110, 50), size: 3.2, gravity: -0.18, drag: 1.6, wobble: 0.6 });
  const jets = parts.addEmitter({ cap: parts.slots(48, 24), size: 1.3, gravity: -0.1, drag: 3 });
  const pace = new Pace();
  const colour = new Color();

  function puff(frame: TrailFrame, side: number): void {
    const { x, z } = tyreOn(frame, side);
    // The remainder keeps the hue within one turn: at 20 s the left has 1.4, so 0.4, and the right
    // 0.52. Cloud and jet of one puff share this colour.
    colour.setHSL((frame.time * SMOKE.huesPerSecond + (side > 0 ? SMOKE.rightHueAhead : 0)) % 1, 0.95, 0.3);
    velocity.set(side * randRange(0.4, 1.3), randRange(0.35, 0.85), randRange(0.8, 2.2));
    clouds.emit(at.set(x + side * 0.15, 0.3, z + 0.25), velocity, randRange(2.2, 3.1), colour);
    // The velocity is filled again only after the cloud has gone out with the first one. The jet
    // spreads less to the side and lives 0.5 to 0.8 s against the cloud's 2.2 to 3.1 s.
    velocity.set(side * randRange(0, 0.6), randRange(0.2, 0.5), randRange(0.6, 1.6));
    jets.emit(at.set(x, 0.18, z + 0.15), velocity, randRange(0.5, 0.8), colour, SMOKE.jetGlow);
  }

  return {
    frame(frame) {
      if (!pace.due(frame.dt, frame.moving, frame.boost ? 1 / 36 : 1 / 22)) return;
      // Both tyres smoke in the same round, so neither side thins out by chance.
      puff(frame, -1);
      puff(frame, 1);
    },
  };
};

const TOXIC_COLOURS = [new Color(0.62, 2.6, 0.12), new Color(1.3, 2.8, 0.3), new Color(0.9, 2.4, 0.05)];
const ACID_LAYERS = {
  pool: { cap: 48, life: 1.15, color: new Color(0.1, 0.42, 0.02), width: 0.5, y: 0.024 },
  rim: { cap: 48, life: 1, color: new Color(0.55, 2.2, 0.12), width: 0.2, y: 0.026 },
  core: { cap: 48, life: 0.85, color: new Color(1.4, 3, 0.6), width: 0.045 },
} as const;
const ACID = { pulseRate: 3.2, coreLag: 1.1, dripChance: 0.55, gravity: 9, dropGlow: 1.15 } as const;

export const toxic: TrailKind = (parts) => {
  const { pool, rim, core } = ACID_LAYERS;
  // The order pool, rim, core, once for each side, is what pulse relies on when it steps through
  // the strips in threes.
  const strips = parts.addRibbons([pool, rim, core, pool, rim, core]);
  const rising = { gravity: -0.25, drag: 1.2, wobble: 0.4, pop: true };
  const bubbles = parts.addEmitter({ cap: parts.slots(90, 45), size: 0.17, sprite: bubbleTexture(), ...rising });
  const drops = parts.addEmitter({ cap: parts.slots(80, 40), streak: true, gravity: ACID.gravity, drag: 0.4 });
  const pace = new Pace();
  // Drops have a countdown of their own, apart from the pace of the bubbles.
  let dropT = 0;

  // The rim swings between 0.64 and 1 of its colour over about 2 s. The core runs between 0.45 and
  // 1 some 0.34 s behind it, and rests at 0.45 for half of each cycle, where the negative sine is
  // cut off.
  function pulse(time: number): void {
    const rimGlow = 0.6 + 0.4 * (0.55 + 0.45 * Math.sin(time * ACID.pulseRate));
    const coreGlow = 0.45 + 0.55 * Math.max(0, Math.sin(time * ACID.pulseRate - ACID.coreLag));
    for (let first = 0; first < strips.length; first += 3) {
      // The two sines together move the width by at most 0.09, so the pool stays between 0.41 and
      // 0.59.
      strips[first].width = pool.width + Math.sin(time * 9) * 0.06 + Math.sin(time * 23) * 0.03;
      // Each frame scales the base colours in ACID_LAYERS, with blue left steady. The strips need
      // colour objects of their own: if they shared the base ones, each frame would scale the last
      // one's result.
      strips[first + 1].color.setRGB(rim.color.r * rimGlow, rim.color.g * rimGlow, rim.color.b);
      strips[first + 2].color.copy(core.color).multiplyScalar(coreGlow);
    }
  }

  function bubble(frame: TrailFrame): void {
    const { x, z } = eitherTyre(frame);
    at.set(x + spread(0.4), 0.058, z + randRange(0.3, 1.1));
    bubbles.emit(at, velocity.set(spread(0.3), randRange(0.3, 0.8), 0.2), randRange(0.6, 1.2), randPick(TOXIC_COLOURS));
  }

  /** A drop lives just long enough to reach the road. */
  function drip({ tail }: TrailFrame): void {
    at.set(tail.x + spread(parts.car.width * 0.8), randRange(0.2, 0.4), tail.z - 0.04);
    // The time to fall from rest, plus a margin of 0.04 s: from 0.4 it is 0.30 + 0.04 = 0.34 s.
    // The small push downwards and the drag are left out of the sum.
    const life = Math.sqrt((2 * at.y) / ACID.gravity) + 0.04;
    drops.emit(at, velocity.set(spread(0.2), -0.3, 0.15), life, randPick(TOXIC_COLOURS), ACID.dropGlow);
  }

  // Multiplying by the side sends the splash outwards from whichever tyre was drawn.
  function splash(frame: TrailFrame): void {
    const side = eitherSide();
    const { x, z } = tyreOn(frame, side);
    velocity.set(side * randRange(0.4, 1.8), randRange(1.3, 2.9), randRange(1.4, 3.6));
    drops.emit(at.set(x, 0.088, z + 0.1), velocity, randRange(0.42, 0.62), randPick(TOXIC_COLOURS), ACID.dropGlow);
  }

  return {
    frame(frame) {
      const { dt, moving, boost } = frame;
      pulse(frame.time);
      followTyres(strips, frame);
      if (pace.due(dt, moving, boost ? 1 / 70 : 1 / 40)) bubble(frame);
      // The countdown runs on while the car stands, so a drop can fall in the first frame of
      // moving.
      dropT -= dt;
      if (!moving || dropT > 0) return;
      // The wait is set anew, not added to, so a long frame gives one drop and no burst to catch
      // up. A count of 2 halves the wait, from 1/14 s to 1/28 s.
      dropT = (boost ? 1 / 26 : 1 / 14) / frame.fx.count;
      if (Math.random() < ACID.dripChance) drip(frame);
      else splash(frame);
    },
  };
};
