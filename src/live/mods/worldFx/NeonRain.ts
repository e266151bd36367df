/** Streaks of neon that fall around the road. */
import { AdditiveBlending, BoxGeometry, DynamicDrawUsage, InstancedMesh, MeshBasicMaterial } from 'three';
import { randRange } from '@/base/maths';
import { markRange } from '@/render/effects/particles';
import { a11yState } from '@/shell/a11y/a11yState';
import { drawnCount, NEON_COLORS } from './fxLook';

/** Metres and m/s; z is 0 at the player and negative ahead. */
const RAIN = {
  streaks: 300,
  fewest: 20,
  widthM: 0.045,
  lengthM: 1.6,
  sideM: 30,
  far: -130,
  near: 6,
  /** A streak that the player has passed falls again this much farther ahead. */
  behind: 10,
  loopM: 136,
  ground: -0.8,
  from: [16, 26],
  speed: [17, 26],
  calmSpeed: 0.3,
  opacity: { usual: 0.85, soft: 0.45 },
} as const;
/** Where a matrix holds its translation. */
const [MATRIX, Y, Z] = [16, 13, 14];

export class NeonRain {
  readonly mesh: InstancedMesh<BoxGeometry, MeshBasicMaterial>;
  /** The places are kept in the matrices alone. */
  private readonly speeds = new Float32Array(RAIN.streaks);

  constructor() {
    const material = new MeshBasicMaterial({
      transparent: true,
      opacity: RAIN.opacity.usual,
      blending: AdditiveBlending,
      depthWrite: false,
      toneMapped: false,
    });
    this.mesh = new InstancedMesh(new BoxGeometry(RAIN.widthM, RAIN.lengthM, RAIN.widthM), material, RAIN.streaks);
    this.mesh.name = 'live-neon-rain';
    this.mesh.frustumCulled = false;
    this.mesh.instanceMatrix.setUsage(DynamicDrawUsage);
    for (let i = 0; i < RAIN.streaks; i++) {
      this.mesh.setColorAt(i, NEON_COLORS[i % NEON_COLORS.length]);
      this.spawn(i, randRange(0, RAIN.from[1] - 2));
    }
  }

  private spawn(i: number, y: number): void {
    const { array } = this.mesh.instanceMatrix;
    const at = i * MATRIX;
    array[at + Y - 1] = randRange(-RAIN.sideM, RAIN.sideM);
    array[at + Y] = y;
    array[at + Z] = randRange(RAIN.far, RAIN.near);
    this.speeds[i] = randRange(RAIN.speed[0], RAIN.speed[1]);
  }

  /** `delta` is how far the player has driven in the step. */
  update(dt: number, delta: number): void {
    const { mesh, speeds } = this;
    const { array } = mesh.instanceMatrix;
    mesh.count = drawnCount(RAIN.streaks, RAIN.fewest);
    mesh.material.opacity = a11yState.photo ? RAIN.opacity.soft : RAIN.opacity.usual;
    const falls = dt * (a11yState.reduceMotion ? RAIN.calmSpeed : 1);
    for (let i = 0; i < mesh.count; i++) {
      const at = i * MATRIX;
      array[at + Y] -= speeds[i] * falls;
      array[at + Z] += delta;
      if (array[at + Y] < RAIN.ground) this.spawn(i, randRange(RAIN.from[0], RAIN.from[1]));
      else if (array[at + Z] > RAIN.behind) array[at + Z] -= RAIN.loopM;
    }
    markRange(mesh.instanceMatrix, 0, mesh.count * MATRIX);
  }
}
