/** The floor under the player's car in the menus: a soft contact shadow, and in the showroom a faint pool of light. */
import { AdditiveBlending, Color, Group, Mesh, MeshBasicMaterial, NormalBlending, PlaneGeometry } from 'three';
import { radialTexture } from '@/render/textures/GradTex';

export type VitrineMode = 'off' | 'menu' | 'studio';

const TEXTURE_PX = 64;

/** `alpha` is given at shares of the radius. */
// biome-ignore format: a table
const PATCHES = {
  shadow: { width: 2.7, length: 5.6, y: 0.025, order: -2, tint: [0, 0, 0],         blending: NormalBlending,   alpha: [[0, 0.86], [0.45, 0.62], [0.78, 0.18], [1, 0]] },
  pool:   { width: 9,   length: 11,  y: 0.02,  order: -3, tint: [0.2, 0.19, 0.25], blending: AdditiveBlending, alpha: [[0, 1],    [0.35, 0.7],  [0.7, 0.22],  [1, 0]] },
} as const;

function patchMesh(plane: PlaneGeometry, patch: (typeof PATCHES)[keyof typeof PATCHES]): Mesh {
  const stops = patch.alpha.map(([at, alpha]) => [at, `rgba(255,255,255,${alpha})`] as const);
  const material = new MeshBasicMaterial({
    map: radialTexture(TEXTURE_PX, stops),
    color: new Color().fromArray(patch.tint),
    blending: patch.blending,
    transparent: true,
    depthWrite: false,
  });
  const mesh = new Mesh(plane, material);
  mesh.scale.set(patch.width, 1, patch.length);
  mesh.position.y = patch.y;
  mesh.renderOrder = patch.order;
  return mesh;
}

export class VitrineFloor {
  /** Hung under the car's root, so that it moves with the car. */
  readonly group = new Group();
  private readonly pool: Mesh;
  private mode: VitrineMode = 'off';
  private noPool = false;

  constructor() {
    const plane = new PlaneGeometry(1, 1).rotateX(-Math.PI / 2);
    this.pool = patchMesh(plane, PATCHES.pool);
    this.group.name = 'vitrine-chao';
    this.group.add(this.pool, patchMesh(plane, PATCHES.shadow));
    this.sync();
  }

  /** A weak device is spared the pool's many transparent pixels. */
  setWeak(weak: boolean): void {
    this.noPool = weak;
    this.sync();
  }

  setMode(mode: VitrineMode): void {
    this.mode = mode;
    this.sync();
  }

  private sync(): void {
    this.group.visible = this.mode !== 'off';
    this.pool.visible = this.mode === 'studio' && !this.noPool;
  }
}
