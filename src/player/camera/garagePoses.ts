/** The camera poses of the showroom: the free orbit, and one close-up for each part that can be changed. */

export interface ShowroomPose {
  /** Orbit angle: 0 is behind the car, π/2 on its right, π in front. */
  a: number;
  /** Distance and height, in metres. */
  readonly r: number;
  readonly h: number;
  /** The point looked at, relative to the car. */
  look: readonly [x: number, y: number, z: number];
  readonly fov: number;
  /** The camera orbits the look point instead of the car's centre. */
  readonly aim?: boolean;
}

const FRONT = Math.PI;
const RIGHT = Math.PI / 2;
const TRUNK_ANGLE = 0.12;

export const SHOWROOM_POSE: ShowroomPose = { a: 0, r: 10, h: 2.6, look: [0, 0.6, 0], fov: 50 };
export const SHOWROOM_POSE_WIDE: ShowroomPose = { a: 0, r: 7.5, h: 2, look: [0, 0.6, 0], fov: 46 };

const trunkIn: ShowroomPose = { a: TRUNK_ANGLE, r: 2.6, h: 2.3, look: [0, 0.8, 1.9], fov: 40, aim: true };

/** Parts of one row share one pose, so that going from one to the other does not move the camera. */
const CLOSE_UPS: readonly [parts: string[], pose: ShowroomPose][] = [
  [['hood', 'hoodColor'], { a: FRONT + 0.75, r: 5.4, h: 3.6, look: [0, 0.8, -1.1], fov: 44 }],
  [['roofColor'], { a: 0.7, r: 4.6, h: 5.2, look: [0, 1.1, 0], fov: 46 }],
  [['mirrorColor', 'mirrors'], { a: 0.6 * Math.PI, r: 3.6, h: 1.7, look: [0.9, 1, -0.6], fov: 40 }],
  [['bumperF', 'bumperFColor'], { a: FRONT + 0.85, r: 5.2, h: 1.3, look: [0, 0.45, -1.8], fov: 42 }],
  [['bumperFRight'], { a: FRONT - 0.85, r: 5.2, h: 1.3, look: [0, 0.45, -1.8], fov: 42 }],
  [
    ['bumperR', 'bumperRColor', 'plateStyle', 'plateText', 'plates', 'exhaust'],
    { a: 0.4, r: 5.2, h: 1, look: [0, 0.45, 1.9], fov: 42 },
  ],
  [['skirts', 'skirtColor'], { a: RIGHT, r: 5.8, h: 0.8, look: [0.9, 0.35, 0], fov: 46 }],
  [['wing', 'wingColor'], { a: 0.55, r: 4.6, h: 2.5, look: [0, 1.15, 1.9], fov: 42 }],
  [['wheels', 'rim'], { a: RIGHT + 0.4, r: 3.5, h: 0.75, look: [0.95, 0.35, -1.35], fov: 38 }],
  [['tire'], { a: RIGHT + 0.6, r: 3.3, h: 1, look: [0.95, 0.33, -1.35], fov: 38 }],
  [['caliperColor'], { a: RIGHT + 0.3, r: 2.7, h: 0.55, look: [0.95, 0.33, -1.35], fov: 36 }],
  [['rimSize'], { a: RIGHT + 0.25, r: 3.6, h: 0.6, look: [0.95, 0.35, -1.35], fov: 38 }],
  [['offset', 'camber'], { a: RIGHT + 0.95, r: 3.8, h: 0.5, look: [1, 0.35, -1.35], fov: 40 }],
  [['stance'], { a: RIGHT + 0.08, r: 6, h: 0.9, look: [0, 0.5, 0], fov: 40 }],
  [['tint'], { a: RIGHT - 0.45, r: 5, h: 1.5, look: [0.6, 1.05, 0], fov: 42 }],
  [['neon'], { a: RIGHT + 0.25, r: 5.6, h: 0.35, look: [0, 0.1, 0], fov: 48 }],
  [['laser'], { a: 0.45, r: 5, h: 2.8, look: [0.3, 0.5, -8], fov: 54 }],
  [['gc'], { a: 0.7, r: 7.8, h: 3.6, look: [0, 1.5, 1.4], fov: 50 }],
  [['fx'], { a: FRONT + 0.62, r: 4.4, h: 1.2, look: [0.35, 0.68, -1.8], fov: 40 }],
  [['esc'], { a: FRONT + 0.85, r: 5.8, h: 3.8, look: [0, 1.35, -0.2], fov: 46 }],
  [['trail'], { a: 0.32, r: 7.4, h: 2.6, look: [0, 0.3, 3.2], fov: 50 }],
  [['trunk'], { a: 0.32, r: 6.2, h: 2.5, look: [0, 1.2, 1.9], fov: 48 }],
  [['trunkIn'], trunkIn],
  [['exhaustSide'], { a: RIGHT + 0.55, r: 5.2, h: 1.1, look: [0.8, 0.35, -1.3], fov: 44 }],
  [['decalL'], { a: -RIGHT, r: 6.2, h: 1.2, look: [-0.4, 0.6, 0], fov: 44 }],
  [['decalR'], { a: RIGHT, r: 6.2, h: 1.2, look: [0.4, 0.6, 0], fov: 44 }],
  [['decalH'], { a: FRONT + 0.35, r: 4.8, h: 4.2, look: [0, 0.8, -1.2], fov: 44 }],
  [['decalT'], { a: 0.35, r: 4.4, h: 5.6, look: [0, 1.1, 0], fov: 46 }],
  [['decalB'], { a: 0, r: 5.6, h: 1.4, look: [0, 0.7, 1.9], fov: 42 }],
  [['faixaW'], { a: FRONT + 0.25, r: 5, h: 2.3, look: [0, 1.1, -0.5], fov: 40 }],
];

export const GARAGE_FOCUS_POSES: ReadonlyMap<string, ShowroomPose> = new Map(
  CLOSE_UPS.flatMap(([parts, pose]) => parts.map((part) => [part, pose] as const)),
);

/** Aims the view into the trunk, which lies somewhere else in every model. */
export function aimTrunkCam(x: number, y: number, z: number, angle = TRUNK_ANGLE): void {
  trunkIn.look = [x, y, z];
  trunkIn.a = angle;
}
