/** Four amber lamps at a car's corners that blink together. */
import { BoxGeometry, Color, Group, Mesh, MeshBasicMaterial, type Object3D } from 'three';
import { once } from '@/base/loading/once';
import { a11yState } from '@/shell/a11y/a11yState';

/** In metres. */
const LAMP = { width: 0.22, height: 0.09, depth: 0.07, y: 0.62, fromSide: 0.2, fromEnd: 0.03 } as const;
const RENDER_ORDER = 2;
const SWITCHES_A_SECOND = 3;
/** Signs of x and z, the front pair first. */
const CORNERS = [
  [-1, -1],
  [1, -1],
  [-1, 1],
  [1, 1],
] as const;

/**
 * Shared by the lamps of all cars, so a change here shows on each of them. The colour exceeds 1
 * and skips tone mapping, to stay brighter than ordinary paint.
 */
export const hazardMat = new MeshBasicMaterial({ color: new Color(4.2, 2, 0.2), toneMapped: false });
const lampShape = once(() => new BoxGeometry(LAMP.width, LAMP.height, LAMP.depth));

export class HazardLamps {
  on = false;
  readonly group = new Group();
  /**
   * No real length is -1, so the first fit places the lamps; until then they all sit at the
   * group's origin.
   */
  private fitL = -1;
  private fitW = -1;

  constructor(owner: Object3D) {
    const lamps = CORNERS.map(() => Object.assign(new Mesh(lampShape(), hazardMat), { renderOrder: RENDER_ORDER }));
    this.group.visible = false;
    owner.add(this.group.add(...lamps));
  }

  fit(length: number, width: number): void {
    if (length === this.fitL && width === this.fitW) return;
    this.fitL = length;
    this.fitW = width;
    for (const [index, [side, end]] of CORNERS.entries()) {
      const { position } = this.group.children[index];
      // For a car 4 m long and 2 m wide this gives x = ±0.8 and z = ±1.97.
      position.set(side * (width / 2 - LAMP.fromSide), LAMP.y, end * (length / 2 - LAMP.fromEnd));
    }
  }

  /** For photosensitive players the lamps burn steadily. */
  update(seconds: number): void {
    // The light changes three times a second, which is 1.5 full blinks: at 0.5 s floor(1.5) is odd
    // and dark, at 0.7 s floor(2.1) is even and lit. Every car given the same clock blinks in
    // step.
    this.group.visible = this.on && (a11yState.photo || Math.floor(seconds * SWITCHES_A_SECOND) % 2 === 0);
  }
}
