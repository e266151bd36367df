/** The row of lamps on a steering wheel that fills as the engine revs, and blinks when it is time to shift. */
import { Color, InstancedMesh, Matrix4, MeshBasicMaterial, type Object3D, SphereGeometry, type Vector3 } from 'three';
import { once } from '@/base/loading/once';
import { clamp } from '@/base/maths';
import { lampGain } from '../materials/interiorMaterials';

const FILLS = { fromRpm: 0.72, overRpm: 0.215 } as const;
const SHIFT = { rpm: 0.925, blinksPerS: 10 } as const;
const LIMIT = { rpm: 0.985, blinksPerS: 14 } as const;

/** Above 1 they bloom. */
const LAMP = {
  green: new Color(0.25, 3, 0.55),
  red: new Color(3.2, 0.3, 0.2),
  blue: new Color(0.35, 0.9, 3.4),
  off: new Color(0.02, 0.02, 0.025),
  shift: [new Color(0.02, 0.02, 0.03), new Color(0.3, 1, 3.4)],
  limit: [new Color(0.25, 0.9, 3.4), new Color(3.2, 0.25, 0.2)],
} as const;

const lampMaterial = once(() => new MeshBasicMaterial({ name: 'interior:leds' }));

/** Green, then red, then blue, for a row of `count`. */
export function shiftLightColors(count: number): Color[] {
  return Array.from({ length: count }, (_, lamp) => {
    const share = lamp / Math.max(1, count - 1);
    if (share < 0.34) return LAMP.green;
    return share < 0.67 ? LAMP.red : LAMP.blue;
  });
}

export class ShiftLights {
  readonly mesh: InstancedMesh;
  private readonly tmp = new Color();
  /** What the lamps show, rounded to a quarter of a lamp: they are coloured again only when it changes. */
  private last = -1;

  constructor(
    parent: Object3D,
    positions: readonly Vector3[],
    radius: number,
    private readonly colors: readonly Color[],
  ) {
    // Half domes that face the driver.
    const dome = new SphereGeometry(radius, 12, 6, 0, 2 * Math.PI, 0, Math.PI / 2).rotateX(Math.PI / 2);
    this.mesh = new InstancedMesh(dome, lampMaterial(), positions.length);
    lampMaterial().color.setScalar(lampGain());
    const place = new Matrix4();
    for (const [lamp, { x, y, z }] of positions.entries()) {
      this.mesh.setMatrixAt(lamp, place.makeTranslation(x, y, z));
      this.mesh.setColorAt(lamp, LAMP.off);
    }
    parent.add(this.mesh);
  }

  update(rpm: number, limiter: boolean, time: number): void {
    const { mesh, colors, tmp } = this;
    const lit = clamp((rpm - FILLS.fromRpm) / FILLS.overRpm, 0, 1) * colors.length;
    const all = limiter || rpm >= LIMIT.rpm;
    const shift = rpm >= SHIFT.rpm && !limiter;
    let blink = 0;
    if (all) blink = Math.floor(LIMIT.blinksPerS * time) % 2;
    else if (shift) blink = Math.floor(SHIFT.blinksPerS * time) % 2;

    const key = 8 * Math.round(4 * lit) + 4 * Number(all) + 2 * Number(shift) + blink;
    if (key === this.last) return;
    this.last = key;
    for (const [lamp, own] of colors.entries()) {
      if (all) tmp.copy(LAMP.limit[blink]);
      else if (shift) tmp.copy(LAMP.shift[blink]);
      else if (lamp < lit) tmp.copy(own).multiplyScalar(lamp < Math.floor(lit) ? 1 : 0.25);
      else tmp.copy(LAMP.off);
      mesh.setColorAt(lamp, tmp);
    }
    if (mesh.instanceColor) mesh.instanceColor.needsUpdate = true;
  }
}
