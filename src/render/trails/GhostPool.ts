/** Afterimages of a car: copies of its silhouette that stay behind on the road and fade. */
import { AdditiveBlending, BufferGeometry, type Color, Group, type Matrix4, Mesh, MeshBasicMaterial } from 'three';
import { Ring } from '@/render/effects/pools/Instances';
import { dynamicAttribute } from '@/render/effects/pools/ParticlePool';
import { type GhostSource, ghostSilhouette } from './ghostSilhouette';

/**
 * Checked only between steps of the build, so a single long step can run past it.
 */
const BUILD_MS_PER_UPDATE = 2;

export function ghostMaterial(): MeshBasicMaterial {
  return new MeshBasicMaterial({
    color: 0x9db4ff,
    opacity: 0,
    transparent: true,
    blending: AdditiveBlending,
    depthWrite: false,
    fog: false,
  });
}

class Ghost {
  readonly mesh: Mesh<BufferGeometry, MeshBasicMaterial>;
  age = 0;
  life = 0;
  alpha = 0;

  constructor(placeholder: BufferGeometry) {
    this.mesh = new Mesh(placeholder, ghostMaterial());
    this.mesh.matrixAutoUpdate = this.mesh.visible = false;
  }
}

export class GhostPool {
  readonly group = new Group();
  /** Null until it is built, and for good when the car has no shape. */
  geo: BufferGeometry | null = null;
  /**
   * All ghosts share this empty shape until the build ends, so their meshes can join the group at
   * once.
   */
  private readonly placeholder = new BufferGeometry().setAttribute('position', dynamicAttribute(0, 3));
  private readonly pool: Ring<Ghost>;
  private build: ReturnType<typeof ghostSilhouette> | null;

  constructor(car: GhostSource, copies: number) {
    this.pool = new Ring(copies, () => new Ghost(this.placeholder));
    this.group.add(...this.pool.slots.map(({ mesh }) => mesh));
    this.build = ghostSilhouette(car);
    this.grow(0);
  }

  spawn(placement: Matrix4, colour: Color, alpha: number, life: number, offsetX = 0): void {
    // Turned away before a slot is taken, so nothing waits to appear once the shape is ready.
    if (!this.geo) return;
    const ghost = this.pool.take();
    // The mesh does not compute its own matrix, so the placement is written straight in; elements
    // 12 and 14 are its shifts in x and z.
    ghost.mesh.matrix.copy(placement).elements[12] += offsetX;
    ghost.mesh.material.color.copy(colour);
    ghost.mesh.visible = true;
    ghost.age = 0;
    ghost.life = life;
    ghost.alpha = alpha;
  }

  update(dt: number, scroll: number): void {
    if (this.build) this.grow(BUILD_MS_PER_UPDATE);
    for (let slot = 0; slot < this.pool.slots.length; slot++) {
      const ghost = this.pool.slots[slot];
      const { mesh } = ghost;
      if (!mesh.visible) continue;
      ghost.age += dt;
      mesh.matrix.elements[14] += scroll * dt;
      mesh.matrixWorldNeedsUpdate = true;
      // With an alpha of 0.4, a ghost at half its life shows 0.4 × 0.5² = 0.1. Past its life the
      // square would grow again, but the next line hides the mesh in the same update.
      mesh.material.opacity = ghost.alpha * (1 - ghost.age / ghost.life) ** 2;
      mesh.visible = ghost.age < ghost.life;
    }
  }

  clear(): void {
    for (const { mesh } of this.pool.slots) mesh.visible = false;
  }

  dispose(): void {
    for (const { mesh } of this.pool.slots) mesh.material.dispose();
    this.placeholder.dispose();
    this.geo?.dispose();
    // Without a shape `spawn` does nothing, and without a build a later `update` cannot resume
    // one.
    this.geo = this.build = null;
  }

  /** At least one step of the build, and more while the budget lasts. */
  private grow(budgetMs: number): void {
    // A budget of 0, as in the constructor, has run out by the time the first step returns, so
    // just that one runs.
    const deadline = performance.now() + budgetMs;
    let step = this.build?.next();
    while (step && !step.done && performance.now() < deadline) step = this.build?.next();
    if (!step?.done) return;
    this.build = null;
    this.geo = step.value;
    for (const { mesh } of this.pool.slots) mesh.geometry = this.geo ?? this.placeholder;
  }
}
