/** Bats that scatter from the mouth of a tunnel as the player comes out of it. They fly along with the car. */
import { BufferGeometry, DoubleSide, Mesh, MeshBasicMaterial, Vector3 } from 'three';
import { clamp } from '@/base/maths';
import { seededRandom } from '@/base/seededGenerators';
import { dynamicAttribute, unculled } from '@/render/effects/pools/ParticlePool';
import { ROAD_HALF_WIDTH } from '@/track/tuning';
import { type Surprise, VISIT_MIN_RACE_S, type VisitContext } from '../visits';

/** Moonlit and larger than life: black bats of a true size cannot be made out against the night. */
const FLOCK = { seed: 2983, lowCount: 6, count: 14, colour: 0x9474c4, scale: 2.4, opacity: 0.95 } as const;
const FLIGHT_S = { fadesIn: 0.4, fadesFrom: 3, lasts: 4.5 } as const;
/**
 * The gap between the two limits stops a wavering value from counting as several exits.
 */
const TUNNEL = { inside: 0.9, out: 0.4 } as const;
/** Two triangles around a bat's body: x, y and z of each corner. */
// biome-ignore format: one wing a row
const WINGS = [
  0, 0, 0, -0.45, 0.12, 0.08, -0.2, -0.05, 0.1,
  0, 0, 0, 0.2, -0.05, 0.1, 0.45, 0.12, 0.08,
] as const;
/**
 * 18 numbers make 6 corners for each bat.
 */
const CORNERS = WINGS.length / 3;

class Bat {
  readonly at = new Vector3();
  readonly velocity = new Vector3();
  phase = 0;
}

/**
 * Scratch space for `fly`, overwritten for each corner, so that no vectors are created in a frame.
 */
const corner = new Vector3();

/**
 * The whole flock is one mesh whose corners are rewritten each frame. Its visibility doubles as
 * the sign that a flight is under way.
 */
export class BatFlock {
  readonly mesh: Mesh<BufferGeometry, MeshBasicMaterial>;
  private readonly bats: readonly Bat[];
  private readonly random = seededRandom(FLOCK.seed);
  private wasInside = false;
  private t = 0;

  constructor(low: boolean) {
    this.bats = Array.from({ length: low ? FLOCK.lowCount : FLOCK.count }, () => new Bat());
    const wings = new BufferGeometry().setAttribute('position', dynamicAttribute(CORNERS * this.bats.length, 3));
    const skin = { color: FLOCK.colour, side: DoubleSide, forceSinglePass: true, transparent: true, opacity: 0 };
    this.mesh = unculled(new Mesh(wings, new MeshBasicMaterial(skin)));
    this.mesh.visible = false;
  }

  visit(dt: number, ctx: VisitContext): Surprise | null {
    const { mesh } = this;
    const cameOut = this.wasInside && ctx.tunnel < TUNNEL.out;
    // An exit that fails one of these tests is used up all the same, and the bats wait for the
    // next tunnel.
    const startled = cameOut && !mesh.visible && ctx.running && !ctx.calm && ctx.raceTime > VISIT_MIN_RACE_S;
    if (startled) this.takeOff();
    // Values of 0.95, 0.6 and 0.3 in turn give true, still true, and then an exit that clears it.
    this.wasInside = ctx.tunnel > TUNNEL.inside || (this.wasInside && !cameOut);
    // Flying comes before the check on the time, because `fly` is what advances `t`.
    if (mesh.visible) this.fly(dt);
    mesh.visible &&= ctx.running && this.t <= FLIGHT_S.lasts;
    return startled ? 'bats' : null;
  }

  private takeOff(): void {
    const { random } = this;
    this.t = 0;
    this.mesh.visible = true;
    for (const bat of this.bats) {
      const side = random() < 0.5 ? -1 : 1;
      // The bats start 22 to 44 m ahead, beyond the lanes. The velocity below has the same sign of
      // x, so they spread outward and never cross the road.
      bat.at.set(side * (ROAD_HALF_WIDTH + 3 + random() * 6), 3 + random() * 2.5, -22 - random() * 22);
      bat.velocity.set(side * (5 + random() * 4), 2 + random() * 3, -1 - random() * 3);
      bat.phase = random() * 6;
    }
  }

  private fly(dt: number): void {
    const { fadesIn, fadesFrom, lasts } = FLIGHT_S;
    const { position } = this.mesh.geometry.attributes;
    this.t += dt;
    // This stays at 1 up to 3 s and falls to 0 at 4.5 s; at 3.75 s it is 0.5. The flock is thus
    // fully faded when `visit` hides it.
    const left = clamp((lasts - this.t) / (lasts - fadesFrom), 0, 1);
    this.mesh.material.opacity = FLOCK.opacity * Math.min(1, this.t / fadesIn) * left;
    for (let i = 0; i < this.bats.length; i++) {
      const { at, velocity, phase } = this.bats[i];
      // The factor runs between 0.7 and 1 and narrows x alone, which reads as a wingbeat about
      // four times a second. The phase keeps the bats out of step.
      const flap = 0.7 + 0.3 * Math.abs(Math.sin(13 * this.t + phase));
      at.addScaledVector(velocity, dt);
      for (let k = 0; k < CORNERS; k++) {
        corner.fromArray(WINGS, 3 * k).multiplyScalar(FLOCK.scale);
        position.setXYZ(CORNERS * i + k, at.x + flap * corner.x, at.y + corner.y, at.z + corner.z);
      }
    }
    // Without this flag the new corners would not reach the graphics card.
    position.needsUpdate = true;
  }
}
