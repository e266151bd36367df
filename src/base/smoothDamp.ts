/** Critically damped smoothing: it eases in and out and never swings, which is how cameras follow things. */

interface Point3 {
  x: number;
  y: number;
  z: number;
}

const MIN_SMOOTH_TIME = 0.0001;

/** Answers the next value on the way to `target`, reached in about `smoothTime` seconds, and updates `velocity`. */
export function smoothDamp(
  value: number,
  target: number,
  velocity: { v: number },
  smoothTime: number,
  dt: number,
): number {
  const omega = 2 / Math.max(MIN_SMOOTH_TIME, smoothTime);
  const x = omega * dt;
  const decay = 1 / (1 + x + 0.48 * x * x + 0.235 * x * x * x);
  const change = value - target;
  const drift = (velocity.v + omega * change) * dt;
  velocity.v = (velocity.v - omega * drift) * decay;
  return target + (change + drift) * decay;
}

const axisVelocity = { v: 0 };

/** `smoothDamp` on each axis; `vector` and `velocity` change in place. */
export function smoothDampVec(
  vector: Point3,
  target: Readonly<Point3>,
  velocity: Point3,
  smoothTime: number,
  dt: number,
): void {
  axisVelocity.v = velocity.x;
  vector.x = smoothDamp(vector.x, target.x, axisVelocity, smoothTime, dt);
  velocity.x = axisVelocity.v;
  axisVelocity.v = velocity.y;
  vector.y = smoothDamp(vector.y, target.y, axisVelocity, smoothTime, dt);
  velocity.y = axisVelocity.v;
  axisVelocity.v = velocity.z;
  vector.z = smoothDamp(vector.z, target.z, axisVelocity, smoothTime, dt);
  velocity.z = axisVelocity.v;
}
