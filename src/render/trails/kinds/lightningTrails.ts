/** The electric trails: red arcs between the tyre tracks, and a storm that strikes the road from the car's tail. */
import { Color, Vector3 } from 'three';
import { randRange } from '@/base/maths';
import { a11yState } from '@/shell/a11y/a11yState';
import { BOLT_FOOT_Y } from '../BoltPool';
import {
  at,
  eitherSide,
  eitherTyre,
  followTyres,
  spread,
  type TrailFrame,
  type TrailKind,
  velocity,
} from '../TrailFrame';

/**
 * Scratch vectors, shared by both trails and refilled for each bolt. Whoever is handed them must
 * take what it needs during the call.
 */
const from = new Vector3();
const to = new Vector3();

const RED_BOLT = { bolt: new Color(4.5, 0.5, 0.35), spark: new Color(4, 0.6, 0.4), sparks: 3 } as const;

export const redbolt: TrailKind = (parts) => {
  const track = { cap: 40, life: 0.7, color: new Color(0.9, 0.06, 0.05), width: 0.07 };
  const strips = parts.addRibbons([track, track]);
  const sparks = parts.addEmitter({ cap: 60, size: 0.18, gravity: 9, drag: 2 });
  const bolts = parts.addBolts(5, RED_BOLT.bolt);
  let boltT = 0;
  return {
    frame(frame) {
      followTyres(strips, frame);
      boltT -= frame.dt;
      if (!frame.moving || boltT > 0) return;
      // The wait is drawn anew after each arc, which keeps the rhythm uneven; a count of 2 halves
      // it.
      boltT = randRange(0.05, 0.14) / frame.fx.count;

      // The reach behind the tyres grows with the scroll speed: at 30 the arc lies between 0.3 and
      // 2.7 back.
      const backM = 0.3 + randRange(0, 1.2 + frame.scroll * 0.04);
      // copy returns the scratch vector, so the shift lands there and the frame's own tyre
      // position is not moved.
      from.copy(frame.left).z += backM;
      // The right end gets a further random shift, so the arc crosses the road at a slant.
      to.copy(frame.right).z += backM + spread(1.2);
      bolts.strike(bolts.free(), from, to, randRange(0.07, 0.13));
      const { x, z } = eitherTyre(frame);
      for (let spark = 0; spark < RED_BOLT.sparks; spark++) {
        sparks.emit(
          at.set(x, 0.078, z + backM),
          velocity.set(spread(3), randRange(1, 3), spread(2)),
          0.2,
          RED_BOLT.spark,
        );
      }
    },
  };
};

const STORM = {
  core: new Color(0.7, 2.2, 6),
  bolt: new Color(1.4, 3.2, 7.5),
  spark: new Color(1.5, 3, 6),
  sparks: 5,
  steadyGlow: 0.9,
  jitterM: 0.3,
  branch: { chance: 0.6, life: 0.8, jitterM: 0.2 },
} as const;

export const storm: TrailKind = (parts) => {
  const { car } = parts;
  const wide = { cap: 40, life: 0.6, color: new Color(0.03, 0.09, 0.35), width: 0.42, y: 0.024 };
  const core = { cap: 40, life: 0.6, color: STORM.core, width: 0.07 };
  const strips = parts.addRibbons([wide, core, wide, core]);
  // Only the cores flicker, so the wide ribbons are passed over; the places follow the order
  // above.
  const [, leftCore, , rightCore] = strips;
  const sparks = parts.addEmitter({ cap: parts.slots(100, 50), streak: true, gravity: 9, drag: 2 });
  const bolts = parts.addBolts(parts.slots(7, 4), STORM.bolt);
  let boltT = 0;

  function strike({ scroll }: TrailFrame): void {
    const side = eitherSide();
    const life = randRange(0.1, 0.2);
    // The bolt starts in the car's own space, near its rear and to one side of the middle, and is
    // then moved into the world. The foot is measured from that world point, so it must be set
    // afterwards.
    from.set(side * car.width * 0.42, randRange(0.55, 0.9), car.length / 2 - 0.1).applyMatrix4(car.group.matrixWorld);
    to.set(from.x + side * randRange(0.2, 1.3), BOLT_FOOT_Y, from.z + 0.8 + randRange(0, 1.6 + scroll * 0.03));
    bolts.strike3(bolts.free(), from, to, life, STORM.jitterM);

    // The sparks take the foot of the main bolt, so this has to come before the branch moves it.
    // One position serves all five.
    at.set(to.x, 0.068, to.z);
    for (let spark = 0; spark < STORM.sparks; spark++) {
      sparks.emit(at, velocity.set(spread(5), randRange(1, 4), spread(3)), randRange(0.18, 0.3), STORM.spark);
    }

    if (Math.random() >= STORM.branch.chance) return;
    // The branch springs from about the middle of the main bolt: x and z are halfway, and half the
    // height is close enough with the foot near the road. From (0.8, 0.7, 2) to a foot at x 1.6
    // and z 4 that is (1.2, 0.35, 3). The new foot is then measured from there, on the same side.
    from.set((from.x + to.x) / 2, from.y / 2, (from.z + to.z) / 2);
    to.set(from.x + side * randRange(0.4, 1.2), BOLT_FOOT_Y, from.z + randRange(0.3, 1.2));
    bolts.strike3(bolts.free(), from, to, STORM.branch.life * life, STORM.branch.jitterM);
  }

  return {
    frame(frame) {
      // The brightness is drawn anew each frame between 0.55 and 1.25, but held at 0.9 while the
      // photo flag is set. The right core copies the left, so the two flicker as one.
      leftCore.color.copy(STORM.core).multiplyScalar(a11yState.photo ? STORM.steadyGlow : randRange(0.55, 1.25));
      rightCore.color.copy(leftCore.color);
      followTyres(strips, frame);
      boltT -= frame.dt;
      if (!frame.moving || boltT > 0) return;
      // Boost shortens the wait from 0.06 to 0.14 s down to 0.04 to 0.08 s. It is set only when a
      // strike follows, so the countdown runs out at a standstill and the first moving frame
      // strikes.
      boltT = (frame.boost ? randRange(0.04, 0.08) : randRange(0.06, 0.14)) / frame.fx.count;
      strike(frame);
    },
  };
};
