/** The hot trails: blue flames under nitro, gold sparks at a graze, and asphalt that shimmers behind the throttle. */
import { Color, Vector3 } from 'three';
import { randRange } from '@/base/maths';
import { pipeAxis } from '@/render/exhaust/pipeTips';
import { at, eitherTyre, followTyres, Pace, spread, type TrailFrame, type TrailKind, velocity } from '../TrailFrame';

const BLUE_FLAME = {
  perPipe: 3,
  outM: 0.05,
  jitter: 0.6,
  body: new Color(0.08, 0.3, 2.6),
  heart: new Color(0.5, 1.3, 4.2),
} as const;

export const blueflame: TrailKind = (parts) => {
  const { perPipe, outM, jitter } = BLUE_FLAME;
  const body = parts.addEmitter({ cap: 260, size: 0.85, gravity: -1.2, drag: 5 });
  const heart = parts.addEmitter({ cap: 160, size: 0.38, gravity: -0.8, drag: 6 });
  // Axis and mouth are worked out once, in the car's own space. The mouth is a new vector, pushed
  // 0.05 out along the axis, so the pipe's own data stays untouched.
  const nozzles = parts.car.pipes.map((pipe) => {
    const axis = pipeAxis(pipe);
    return { axis, mouth: new Vector3(pipe.x, pipe.y, pipe.z).addScaledVector(axis, outM) };
  });
  const pace = new Pace();
  return {
    frame({ dt, scroll, boost }) {
      // Boost is passed where other trails pass moving, so flames come only under boost.
      if (!pace.due(dt, boost, 1 / 90)) return;
      // The puffs go round the pipes in turn: two pipes give six, as 0, 1, 0, 1, 0, 1. Without
      // pipes the loop does not run, and the remainder by zero is never reached.
      for (let puff = 0; puff < perPipe * nozzles.length; puff++) {
        const { axis, mouth } = nozzles[puff % nozzles.length];
        // Born all through the step, not at its start: at speed the flame would break up into a row of beads.
        at.copy(mouth).applyMatrix4(parts.car.group.matrixWorld).z -= Math.random() * scroll * dt;
        velocity.set(spread(jitter), spread(jitter) + 0.3, 0).addScaledVector(axis, randRange(7, 12));
        body.emit(at, velocity, randRange(0.28, 0.42), BLUE_FLAME.body);
        // The heart starts at the same point as the body, with half the jitter, less speed and a
        // shorter life, so it stays close to the pipe inside the larger flame.
        velocity.set(spread(jitter / 2), spread(jitter / 2), 0).addScaledVector(axis, randRange(5, 8));
        heart.emit(at, velocity, randRange(0.12, 0.18), BLUE_FLAME.heart);
      }
    },
  };
};

/**
 * Every third streak brings a glow, beginning with the first: 70 streaks give 24 glows.
 */
const GOLD = { streaks: 70, streaksPerGlow: 3, glow: new Color(3, 1.8, 0.4) } as const;
const GOLD_SPARK = { coolest: new Color(4.5, 2.4, 0.5), hottest: new Color(4.5, 3.8, 1.3) } as const;

export const goldspark: TrailKind = (parts) => {
  const { car } = parts;
  const streaks = parts.addEmitter({ cap: 160, streak: true, gravity: 14, drag: 1.2 });
  const glows = parts.addEmitter({ cap: 60, size: 0.22, gravity: 4, drag: 2 });
  const colour = new Color();
  return {
    // Not a frame step but one whole shower at once. Side is -1 or 1 and picks the flank as well
    // as the direction of flight. The streaks' cap of 160 has room for two full bursts.
    burst(side) {
      // The points below go through matrixWorld, so it is brought up to date first, parents
      // included. The children are not needed and are left alone.
      car.group.updateWorldMatrix(true, false);
      for (let nth = 0; nth < GOLD.streaks; nth++) {
        // In the car's own space, with the front at negative z: for a car 4 long the sparks start
        // between -1.92 and 1.28.
        at.set((side * car.width) / 2, randRange(0.35, 0.85), randRange(-0.48, 0.32) * car.length);
        at.applyMatrix4(car.group.matrixWorld);
        velocity.set(side * randRange(3, 10), randRange(1.5, 5.5), randRange(-1.8, 4.2));
        colour.lerpColors(GOLD_SPARK.coolest, GOLD_SPARK.hottest, Math.random());
        streaks.emit(at, velocity, randRange(0.35, 0.8), colour);
        if (nth % GOLD.streaksPerGlow !== 0) continue;
        velocity.set(side * randRange(0, 3), randRange(0, 2), randRange(0, 2));
        glows.emit(at, velocity, randRange(0.5, 0.9), GOLD.glow);
      }
    },
  };
};

const HEAT = {
  boost: 1,
  throttle: 0.45,
  rolling: 0.12,
  rate: 3,
  wispsFrom: 0.4,
  shimmer: { y: 0.45, behindM: 1.6 },
  track: new Color(0.55, 0.16, 0.03),
  wisp: new Color(0.18, 0.06, 0.02),
} as const;

/**
 * Boost wins over throttle. With a size of 1 the targets are 1 under boost, 0.45 on the throttle,
 * 0.12 rolling and 0 at a standstill.
 */
function wantedHeat({ moving, boost, throttle, fx }: TrailFrame): number {
  if (!moving) return 0;
  return fx.size * (boost ? HEAT.boost : throttle ? HEAT.throttle : HEAT.rolling);
}

export const heat: TrailKind = (parts) => {
  const track = { cap: 40, life: 0.8, color: HEAT.track, width: 0.2 };
  const strips = parts.addRibbons([track, track]);
  const wisps = parts.addEmitter({ cap: 40, size: 0.5, gravity: -0.5, drag: 1 });
  const pace = new Pace();
  return {
    frame(frame) {
      const { dt, tail } = frame;
      followTyres(strips, frame);
      // The heat closes a share of the gap each frame, 5% at 60 frames a second, and the cap at 1
      // stops a long frame from overshooting. It builds on the value left in the frame object, so
      // that must last from one frame to the next.
      frame.heat += (wantedHeat(frame) - frame.heat) * Math.min(1, dt * HEAT.rate);
      frame.heatPoint.set(tail.x, HEAT.shimmer.y, tail.z + HEAT.shimmer.behindM);
      // A cold track keeps 0.12 of its colour and a heat of 1 gives 0.67. The second strip copies
      // the first, so the first has to be set before it.
      strips[0].color.copy(HEAT.track).multiplyScalar(0.12 + 0.55 * frame.heat);
      strips[1].color.copy(strips[0].color);

      // With a size of 1 the throttle settles at 0.45, just above the threshold, and rolling at
      // 0.12, well below. Wisps therefore go on for a moment after the throttle is let go, until
      // the heat has sunk under 0.4.
      if (!pace.due(dt, frame.moving && frame.heat > HEAT.wispsFrom, 0.06)) return;
      const { x, z } = eitherTyre(frame);
      wisps.emit(at.set(x, 0.1, z + 0.3), velocity.set(spread(0.4), randRange(0.8, 1.8), 1), 0.5, HEAT.wisp);
    },
  };
};
