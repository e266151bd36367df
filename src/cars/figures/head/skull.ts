/** The outline of a head, by which face, hair and hats find their places. Angle 0 is the front. */
import { Vector3 } from 'three';
import { type Ring, ring, ringAt } from '../figureShapes';

const WIDTH = { m: 1, f: 0.94 } as const;
export const SKULL_TOP = 0.226;
const NEAR_EDGE = 0.97;
const INSET = 0.985;

export class Skull {
  readonly rings: readonly Ring[];

  constructor(body: 'm' | 'f') {
    const width = WIDTH[body];
    const at = (y: number, rx: number, rz: number, cz: number): Ring => ring(y, rx * width, rz * width, cz);
    this.rings = [
      at(-0.012, 0.04, 0.05, -0.004),
      at(0.01, 0.062, 0.072, -0.01),
      at(0.045, 0.076, 0.088, -0.012),
      at(0.1, 0.082, 0.094, -0.008),
      at(0.15, 0.08, 0.092, -0.004),
      at(0.195, 0.062, 0.076, 0.002),
      at(0.213, 0.046, 0.058, 0.004),
      at(SKULL_TOP, 0.02, 0.026, 0.006),
    ];
  }

  ringAt(y: number): Ring {
    return ringAt(this.rings, y);
  }

  /** Where the face is at a place beside its middle, and how far it has turned away there. */
  face(x: number, y: number): { z: number; yaw: number } {
    const { rx, rz, cz } = this.ringAt(y);
    const across = Math.min(Math.abs(x) / rx, NEAR_EDGE);
    const ahead = Math.sqrt(1 - across ** 2);
    return { z: cz - rz * ahead * INSET, yaw: Math.atan((rz * across) / rx / ahead) };
  }

  /** A point `off` metres away from the head. */
  point(angle: number, y: number, off: number): Vector3 {
    const { rx, rz, cz } = this.ringAt(Math.min(y, SKULL_TOP));
    return new Vector3((rx + off) * Math.sin(angle), y, cz - (rz + off) * Math.cos(angle));
  }
}
