/**
 * The trails that are drawn in light on the road: neon lines, the light wall, the rainbow and the challenger's bands.
 */
import { Color } from 'three';
import { randPick, randRange } from '@/base/maths';
import { at, eitherTyre, followTyres, Pace, spread, type TrailKind, velocity } from '../TrailFrame';

export const neon: TrailKind = (parts) => {
  const wide = { cap: 48, life: 0.9, color: new Color(0.22, 0.05, 0.55), width: 0.36, y: 0.024 };
  const core = { cap: 48, life: 0.9, color: new Color(3.6, 1.2, 7.5), width: 0.075 };
  // Each side gets a wide dim ribbon with a narrow bright one along the same track.
  const strips = parts.addRibbons([wide, core, wide, core]);
  return { frame: (frame) => followTyres(strips, frame) };
};

/** Cyan at cruise, magenta under nitro. */
const LIGHT_WALL = {
  layers: [
    { color: new Color(0.04, 0.3, 0.7), boosted: new Color(0.54, 0.06, 0.6), wall: 0.5 },
    { color: new Color(1.2, 3.4, 6), boosted: new Color(4.8, 0.8, 4.8), wall: 0.035, y: 0.5 },
    { color: new Color(0.6, 2, 4), boosted: new Color(3, 0.4, 3.2), width: 0.05 },
  ],
  mote: { color: new Color(1, 2.8, 5), boosted: new Color(4, 0.8, 4) },
  blendRate: 4,
} as const;

export const lightwall: TrailKind = (parts) => {
  const { layers, mote, blendRate } = LIGHT_WALL;
  // The layers hold only what sets them apart; cap and life are added here, the same for all, so
  // that the layers of one side fade together.
  const wall = layers.map((layer) => ({ ...layer, cap: parts.slots(56, 40), life: 1.25 }));
  // The same three layers twice, once for each side, which is why the index modulo the number of
  // layers finds the colours in the frame step.
  const strips = parts.addRibbons([...wall, ...wall]);
  const motes = parts.addEmitter({ cap: parts.slots(70, 30), size: 0.12, gravity: -0.4, drag: 1.5 });
  const pace = new Pace();
  const moteColour = new Color();
  let mix = 0;
  return {
    frame(frame) {
      // The mix eases towards 1 under boost and back to 0 after it, about 7% of the gap a frame at
      // 60 frames a second. The cap at 1 keeps a long frame from overshooting, so the mix stays
      // between 0 and 1.
      mix += ((frame.boost ? 1 : 0) - mix) * Math.min(1, frame.dt * blendRate);
      for (let i = 0; i < strips.length; i++) {
        const { color, boosted } = layers[i % layers.length];
        strips[i].color.lerpColors(color, boosted, mix);
      }
      followTyres(strips, frame);

      if (!pace.due(frame.dt, frame.moving, 1 / 30)) return;
      const { x, z } = eitherTyre(frame);
      // Motes rise from 0.52, just over the bright layer that lies at 0.5.
      at.set(x, 0.52, z + randRange(0.2, 0.8));
      velocity.set(spread(0.3), randRange(0.6, 1.4), 0.3);
      // The motes take the same mix as the wall, so both change colour together.
      motes.emit(at, velocity, randRange(0.4, 0.7), moteColour.lerpColors(mote.color, mote.boosted, mix));
    },
  };
};

const RAINBOW_COLOURS = [
  new Color(1, 0.12, 0.14),
  new Color(1, 0.5, 0.02),
  new Color(1, 0.9, 0.05),
  new Color(0.12, 0.9, 0.25),
  new Color(0.1, 0.45, 1),
  new Color(0.6, 0.15, 1),
];
const RAINBOW = { bandM: 0.27, boostedBandM: 0.34, underTailM: 0.25, confettiGlow: 2.2 } as const;

export const rainbow: TrailKind = (parts) => {
  // One ribbon for each colour. The width given here is only a start, as each frame sets it again.
  const bands = RAINBOW_COLOURS.map((color) => ({ cap: 56, life: 1.1, color, width: 0.3, y: 0.029 }));
  const strips = parts.addRibbons(bands, { vertexAlpha: true });
  const confetti = parts.addEmitter({ cap: 220, size: 0.3, gravity: 6, drag: 1.5 });
  const pace = new Pace();
  return {
    frame({ dt, time, tail, moving, boost }) {
      // Two sines of different speed move the middle by up to 0.57 to either side, so the sway
      // does not look like a plain swing.
      const middleX = tail.x + Math.sin(time * 7) * 0.45 + Math.sin(time * 17) * 0.12;
      const bandM = boost ? RAINBOW.boostedBandM : RAINBOW.bandM;
      for (let band = 0; band < strips.length; band++) {
        strips[band].width = bandM;
        // The bands are laid out around the middle: with six of them the offsets run from -2.5 to
        // 2.5 widths, or -0.675 to 0.675 at cruise. Spacing equals width, so neighbours touch
        // without a gap, also when boost widens them.
        strips[band].follow(
          middleX + (band - (strips.length - 1) / 2) * bandM,
          tail.z - RAINBOW.underTailM,
          dt,
          moving,
        );
      }

      if (!pace.due(dt, moving, boost ? 1 / 120 : 1 / 50)) return;
      // Confetti starts around the swaying middle, not the tail's own x, so it stays with the
      // ribbons.
      at.set(middleX + spread(1.6), randRange(0.2, 1), tail.z);
      velocity.set(spread(5), randRange(1, 4.5), randRange(2, 6));
      confetti.emit(at, velocity, randRange(0.6, 1.1), randPick(RAINBOW_COLOURS), RAINBOW.confettiGlow);
    },
  };
};

const CHALLENGER_BASE = [
  new Color(0.85, 0.8, 1),
  new Color(0.56, 0.8, 1),
  new Color(0.79, 0.68, 1),
  new Color(0.36, 0.2, 0.9),
];
const CHALLENGER_CORE = [
  new Color(0.97, 0.95, 1),
  new Color(0.75, 0.94, 1),
  new Color(0.9, 0.82, 1),
  new Color(0.62, 0.48, 1),
];
const CHALLENGER = { flow: 0.75, boostedFlow: 1.3, rightAhead: 0.25, centreBackM: 0.35, streakChance: 0.6 } as const;

export const challenger: TrailKind = (parts) => {
  // Shared by all five ribbons. The cores swap the gradient for a paler one but keep the rest, so
  // base and core of a side run in step.
  const band = { cap: 56, life: 1.05, gradK: 1.4, grad: CHALLENGER_BASE, color: CHALLENGER_BASE[0] };
  const base = { ...band, width: 0.28, y: 0.025 };
  const core = { ...band, width: 0.07, grad: CHALLENGER_CORE };
  const strips = parts.addRibbons([base, core, base, core, { ...band, cap: 44, life: 0.8, width: 0.05 }], {
    vertexAlpha: true,
  });
  // Names go by position, so this has to match the order in which the ribbons were added.
  const [leftBase, leftCore, rightBase, rightCore, centre] = strips;
  const glints = parts.addEmitter({ cap: 150, size: 0.15, gravity: 2.5, drag: 1.6 });
  const streaks = parts.addEmitter({ cap: 70, streak: true, gravity: 9, drag: 1.2 });
  const pace = new Pace();
  let phase = 0;
  return {
    frame(frame) {
      const { dt, left, right, moving, boost } = frame;
      // The phase is summed up frame by frame, not taken as time times speed. After 100 s a change
      // from 0.75 to 1.3 would otherwise throw the bands from 75 to 130 in one frame.
      phase += dt * (boost ? CHALLENGER.boostedFlow : CHALLENGER.flow);
      leftBase.gradPhase = leftCore.gradPhase = phase;
      rightBase.gradPhase = rightCore.gradPhase = phase + CHALLENGER.rightAhead;
      // The centre flows 1.2 times as fast, from half a unit ahead, so it keeps drifting against
      // the sides: at a phase of 1 it stands at 1.7.
      centre.gradPhase = phase * 1.2 + 0.5;
      followTyres(strips, frame, 2);
      // The fifth ribbon belongs to neither tyre, so it is led on its own, midway between them and
      // 0.35 further back.
      centre.follow((left.x + right.x) / 2, (left.z + right.z) / 2 + CHALLENGER.centreBackM, dt, moving);

      if (!pace.due(dt, moving, boost ? 1 / 70 : 1 / 28)) return;
      const { x, z } = eitherTyre(frame);
      velocity.set(spread(1.6), randRange(1.4, 3.8), randRange(1, 3));
      glints.emit(
        at.set(x + spread(0.2), 0.088, z + 0.2),
        velocity,
        randRange(0.45, 0.8),
        randPick(CHALLENGER_CORE),
        1.4,
      );
      // Streaks are drawn for only in rounds that have just sent a glint, and start at the same
      // tyre. Under boost six rounds in ten add one.
      if (!boost || Math.random() >= CHALLENGER.streakChance) return;
      velocity.set(spread(3), randRange(1, 3.5), randRange(2, 5));
      streaks.emit(at.set(x, 0.078, z + 0.1), velocity, randRange(0.22, 0.37), CHALLENGER_BASE[1], 1.5);
    },
  };
};
