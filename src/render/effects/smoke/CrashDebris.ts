/** What a crash leaves in the air: glass and bits of bodywork that bounce down the road, and smoke over the wreck. */
import {
  BoxGeometry,
  type Camera,
  Euler,
  Group,
  Matrix4,
  MeshBasicMaterial,
  MeshStandardMaterial,
  Quaternion,
  TetrahedronGeometry,
  Vector3,
} from 'three';
import { randRange } from '@/base/maths';
import { particleCount, particleScales, spriteDisc } from '@/render/effects/particles';
import { Instances, Ring } from '@/render/effects/pools/Instances';
import { smokePuffTexture } from '@/render/effects/sprites';
import { softOnRoad } from './softOnRoad';

/**
 * Glass, bodywork bits and the ring of pieces share this size. A living piece goes to one mesh or
 * the other, so either has room even if all 90 are glass.
 */
export const DEBRIS_POOL = 90;
const DEBRIS_SMOKE_POOL = 18;

const BURST = { pieces: 60, atPower: 8, mostShare: 1.4, glassShare: 0.65, awayBias: 1.2, spin: 18 } as const;
/** Speeds per unit of power. */
const THROW = { across: 0.7, up: 0.6, along: 0.6 } as const;
const PIECE = { shortestS: 1.6, longestS: 2.6, gravity: 16, shrinksInLastS: 0.5 } as const;
const BOUNCE = { floorY: 0.02, up: -0.3, along: 0.6, spin: 0.5 } as const;
const SMOKE = { seconds: 2.4, puffsPerSecond: 14, scatterM: 0.3, sourceY: 0.9, bonnetZ: -1.2 } as const;
const PUFF = { lifeS: 1.6, rise: 0.9, sweptBack: 0.9, startM: 0.7, growth: 1.6, shrinkRate: 1.5 } as const;

class Piece {
  readonly pos = new Vector3();
  readonly vel = new Vector3();
  readonly rot = new Vector3();
  readonly spin = new Vector3();
  /**
   * Seconds left. Zero or less marks a dead slot, which is why a fresh ring draws nothing.
   */
  life = 0;
  glass = false;
}

class Puff {
  readonly pos = new Vector3();
  life = 0;
  scale = 1;
}

const matrix = new Matrix4();
const angles = new Euler();
const turn = new Quaternion();
const size = new Vector3();

function glassShards(): Instances {
  const material = new MeshStandardMaterial({
    color: 0xbfd8ff,
    metalness: 0.2,
    roughness: 0.05,
    opacity: 0.75,
    transparent: true,
    envMapIntensity: 2.5,
  });
  return new Instances(new TetrahedronGeometry(0.05), material, DEBRIS_POOL);
}

function smokeColumn(): Instances {
  const material = new MeshBasicMaterial({
    map: smokePuffTexture(),
    color: 0x9a9ca2,
    opacity: 0.55,
    transparent: true,
    depthWrite: false,
  });
  // The fade takes each vertex's height from its instance matrix, so this mesh must stay with its
  // origin at road level.
  return new Instances(spriteDisc(), softOnRoad(material), DEBRIS_SMOKE_POOL);
}

export class CrashDebris {
  private readonly paint = new MeshStandardMaterial({ color: 0x222226, metalness: 0.6, roughness: 0.35 });
  readonly glass = glassShards();
  readonly bits = new Instances(new BoxGeometry(0.16, 0.02, 0.1), this.paint, DEBRIS_POOL);
  readonly smoke = smokeColumn();
  readonly group = new Group().add(this.glass.mesh, this.bits.mesh, this.smoke.mesh);
  /** False while there is nothing to move. */
  alive = false;

  private readonly pieces = new Ring(DEBRIS_POOL, () => new Piece());
  private readonly puffs = new Ring(DEBRIS_SMOKE_POOL, () => new Puff());
  private readonly smokeSource = new Vector3();
  private smokeLeftS = 0;

  /** `dir` is the side away from what was hit, −1 or 1. */
  burst(x: number, y: number, z: number, power: number, dir: number, paintHex: number): void {
    // One material serves all the bits, so those still flying from an earlier crash change colour
    // too.
    this.paint.color.setHex(paintHex);
    // Power 4 asks for 30 pieces and power 8 for 60; from 11.2 upward the share stays at 1.4,
    // which is 84, before `particleCount` adjusts it.
    const count = particleCount(Math.round(BURST.pieces * Math.min(BURST.mostShare, power / BURST.atPower)));
    for (let left = count; left > 0; left--) {
      const piece = this.pieces.take();
      piece.pos.set(x + randRange(-0.4, 0.4), y + randRange(-0.2, 0.3), z + randRange(-0.5, 0.5));
      throwPiece(piece, power, dir);
    }
    this.smokeSource.set(x, y, z);
    this.smokeLeftS = SMOKE.seconds;
    this.alive = true;
  }

  /** Keeps the smoke over the bonnet of the car at (x, z). */
  follow(x: number, z: number): void {
    this.smokeSource.set(x, SMOKE.sourceY, z + SMOKE.bonnetZ);
  }

  update(dt: number, speed: number, camera: Camera): void {
    if (!this.alive) return;
    this.movePieces(dt, speed);
    // New smoke is fed before the puffs move, so a puff is drawn in the step that creates it, and
    // `commit` comes last because it hands on what both move methods added.
    this.feedSmoke(dt);
    this.movePuffs(dt, speed, camera);
    this.commit();
  }

  clear(): void {
    for (const piece of this.pieces.slots) piece.life = 0;
    for (const puff of this.puffs.slots) puff.life = 0;
    this.smokeLeftS = 0;
    this.commit();
  }

  private commit(): void {
    // The commits are summed, not chained with `||`, so that all three run. Remaining smoke time
    // counts as well, since a moment between two puffs may have nothing to draw.
    this.alive = this.glass.commit() + this.bits.commit() + this.smoke.commit() > 0 || this.smokeLeftS > 0;
  }

  private movePieces(dt: number, speed: number): void {
    for (let slot = 0; slot < DEBRIS_POOL; slot++) {
      const piece = this.pieces.slots[slot];
      piece.life -= dt;
      if (piece.life <= 0) continue;
      tumble(piece, dt, speed);
      turn.setFromEuler(angles.setFromVector3(piece.rot));
      // Full size until the last half second: with 0.25 s left a piece is at half size.
      size.setScalar(Math.min(1, piece.life / PIECE.shrinksInLastS));
      (piece.glass ? this.glass : this.bits).add(matrix.compose(piece.pos, turn, size));
    }
  }

  private feedSmoke(dt: number): void {
    if (this.smokeLeftS <= 0) return;
    this.smokeLeftS -= dt;
    // A chance per step, so at most one puff each time: at 1/60 s and a count scale of 1 it is
    // 14/60, about 23%.
    if (Math.random() >= dt * SMOKE.puffsPerSecond * particleScales().count) return;
    const puff = this.puffs.take();
    puff.pos.set(randRange(-1, 1), 0, randRange(-1, 1)).multiplyScalar(SMOKE.scatterM).add(this.smokeSource);
    puff.life = PUFF.lifeS;
    puff.scale = randRange(0.6, 1);
  }

  private movePuffs(dt: number, speed: number, camera: Camera): void {
    for (let slot = 0; slot < DEBRIS_SMOKE_POOL; slot++) {
      const puff = this.puffs.slots[slot];
      puff.life -= dt;
      if (puff.life <= 0) continue;
      puff.pos.y += PUFF.rise * dt;
      puff.pos.z += PUFF.sweptBack * speed * dt;
      const grownM = PUFF.startM + PUFF.growth * (PUFF.lifeS - puff.life);
      // Growth runs on while the last factor shrinks the puff over its final two thirds of a
      // second. With 0.4 s left that is (0.7 + 1.6 × 1.2) × 0.6, about 1.57 m before `puff.scale`.
      size.setScalar(grownM * puff.scale * Math.min(1, PUFF.shrinkRate * puff.life));
      this.smoke.add(matrix.compose(puff.pos, camera.quaternion, size));
    }
  }
}

function throwPiece(piece: Piece, power: number, dir: number): void {
  // The bias of 1.2 outweighs the random part, so for `dir` 1 this is 0.14 to 1.54 and nothing
  // flies back toward what was hit.
  const across = (randRange(-1, 1) + BURST.awayBias * dir) * THROW.across;
  piece.vel.set(across, randRange(0.6, 1.6) * THROW.up, randRange(-1, 1) * THROW.along).multiplyScalar(power);
  piece.spin.set(randRange(-1, 1), randRange(-1, 1), randRange(-1, 1)).multiplyScalar(BURST.spin);
  piece.rot.random().multiplyScalar(2 * Math.PI);
  piece.life = randRange(PIECE.shortestS, PIECE.longestS);
  piece.glass = Math.random() < BURST.glassShare;
}

function tumble({ pos, vel, rot, spin }: Piece, dt: number, speed: number): void {
  vel.y -= PIECE.gravity * dt;
  pos.addScaledVector(vel, dt);
  // The road's motion is added apart from `vel`, so that a bounce slows only the piece's own
  // throw.
  pos.z += speed * dt;
  if (pos.y < BOUNCE.floorY) {
    pos.y = BOUNCE.floorY;
    // The negative factor turns the fall round: landing at −5 leaves 1.5 upward. A resting piece
    // lands again and again, which soon ends its sliding and spinning.
    vel.set(vel.x * BOUNCE.along, vel.y * BOUNCE.up, vel.z * BOUNCE.along);
    spin.multiplyScalar(BOUNCE.spin);
  }
  rot.addScaledVector(spin, dt);
}
