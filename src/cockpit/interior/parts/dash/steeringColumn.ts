/** The column, and the steering wheel that the player chose on it. */
import { Vector3 } from 'three';
import { curvePoints, sweepSection } from '../../../cabinShapes';
import { buildSteeringWheel } from '../../../steeringWheel/buildSteeringWheel';
import type { SteeringWheel, WheelSpec } from '../../../steeringWheel/wheelRecords';
import type { InteriorChoice } from '../../interiorChoice';
import type { InteriorContext } from '../../interiorContext';
import { addPiece, UP } from '../pieces';

/**
 * Connects the chosen steering wheel to the dashboard. The player's choices are translated into a
 * specification for the wheel, and the column is swept from inside the knee panel to just short of
 * the wheel's centre. Column and wheel are added separately but share the layout's centre and
 * tilt, so both have to read the same values to stay in line.
 */
const GRIP_COLOR = 0x1a1b1f;
const COLUMN = { points: 10, behindWheelM: 0.06, squircle: 2.4 } as const;

function wheelSpec({ wheel, leather, insert, stitch, accent, trim }: InteriorChoice): WheelSpec {
  const plain = wheel === 'round';
  // Suede comes from the insert or from the `gt` wheel. The round wheel ignores this and keeps
  // leather in the rim's colour, and the other wheels get the dark grip colour.
  const soft = insert === 'suede' || wheel === 'gt';
  return {
    style: wheel,
    rim: leather,
    grip: plain ? 'leather' : soft ? 'suede' : 'perforated',
    gripColor: plain ? leather : GRIP_COLOR,
    stitch,
    marker: accent,
    trim: trim === 'piano' ? 'piano' : 'alu',
  };
}

export function addColumn({ inner, layout, counts, palette, dash }: InteriorContext): void {
  const { wheelC, wheelTilt, driverX } = layout;
  // The foot is 20 mm ahead of the knee panel, so the column's open end is hidden behind it.
  const foot = new Vector3(driverX, wheelC.y - 0.035, dash.dashPoint(2, 0.3, driverX).z - 0.02);
  // Points from the wheel away from the driver: straight ahead without tilt, and lower the more
  // the wheel is tilted.
  const axis = new Vector3(0, -Math.sin(wheelTilt), -Math.cos(wheelTilt));
  const head = wheelC.clone().addScaledVector(axis, COLUMN.behindWheelM);
  const path = curvePoints([foot, foot.clone().lerp(head, 0.5), head], COLUMN.points);
  // The taper counts points, not metres. Over ten points the radii shrink from 48 and 40 mm to
  // about 37 and 32, so more points in `COLUMN` would also make the head thinner.
  const column = sweepSection(path, false, counts.seg, (i) => [0.048 - 0.0012 * i, 0.04 - 0.0009 * i], {
    squircle: COLUMN.squircle,
    normalRef: () => UP,
  });
  addPiece(inner, column, palette.plastic);
}

export function* addSteeringWheel({ inner, layout, counts, choice }: InteriorContext): Generator<void, SteeringWheel> {
  const { wheelC, wheelTilt, wheelR } = layout;
  // Hands on the builder's pauses, and the wheel joins the cabin only after the last of them, so
  // it is never seen half built.
  const wheel = yield* buildSteeringWheel(wheelSpec(choice), wheelR, counts);
  wheel.mount.position.copy(wheelC);
  // The minus sign matches the column's axis, which leans down and ahead by the same angle.
  wheel.mount.rotation.x = -wheelTilt;
  inner.add(wheel.mount);
  return wheel;
}
