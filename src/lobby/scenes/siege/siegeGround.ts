/** What lies on the forecourt: dark stains and shadows, and over them pools of light. Each is one mesh. */
import {
  type BufferAttribute,
  type BufferGeometry,
  Color,
  DynamicDrawUsage,
  Mesh,
  MeshBasicMaterial,
  type Texture,
} from 'three';
import { markRange } from '@/render/effects/particles';
import { mergeParts, poolMaterial } from '@/scenery/venues/postoMaterials';
import { POSTO_TOTEM, postoPools } from '@/scenery/venues/postoParts';
import { glowDecal } from '@/scenery/venues/propGeometry';
import { LAMP_XS } from './streetParts';

/** A patch on the ground, turned by `ry`. */
export interface Footprint {
  readonly x: number;
  readonly z: number;
  readonly w: number;
  readonly l: number;
  readonly ry: number;
}

/** Where a police lamp shines on the ground. */
export interface SirenSpot {
  readonly x: number;
  readonly z: number;
  readonly kind: 'red' | 'blue';
}

/** Just over the painted lines: any higher, and a low camera would see light on the tyres. The pavement lies higher. */
const HEIGHT = { patch: 0.014, light: 0.016, pavement: 0.05 } as const;
const ORDER = { patch: 1, light: 2 } as const;
const PATCH_OPACITY = 0.8;

// biome-ignore format: a table
const STAINS: readonly Footprint[] = [
  { x: -5.9, z: -9.1,  w: 1.4, l: 1,   ry: 0.4 },
  { x: 4.1,  z: -11.7, w: 1,   l: 1.6, ry: 1.1 },
  { x: -1.2, z: -5.9,  w: 1.8, l: 1.2, ry: 0.2 },
  { x: 6.2,  z: -6.7,  w: 0.8, l: 0.6, ry: 0 },
  { x: 0.8,  z: 3.4,   w: 1.3, l: 0.9, ry: 0.8 },
  { x: -3,   z: 6.6,   w: 0.9, l: 0.7, ry: 0.3 },
  { x: 2.5,  z: -16.5, w: 1.6, l: 1,   ry: 0.5 },
  { x: -9.5, z: -14,   w: 2,   l: 1.2, ry: 1.4 },
];

const LIGHT = {
  canopyEdge: new Color(0.13, 0.12, 0.105),
  shopStreak: new Color(0.07, 0.06, 0.045),
  streetLamp: new Color(0.3, 0.19, 0.09),
  totem: new Color(0.09, 0.05, 0.16),
} as const;

const SIREN_LIGHT = { red: new Color(0.55, 0.03, 0.02), blue: new Color(0.03, 0.1, 0.7) } as const;
/** A round pool below the lamp, and a streak in the wet that reaches toward the street. */
const SIREN_POOL = { sizeM: 7, streakWidth: 0.9, streakLength: 6, streakAhead: 3.6 } as const;
const VERTICES_PER_SPOT = 2 * 6;

function staticPools(): BufferGeometry[] {
  const y = HEIGHT.light;
  return [
    ...postoPools(y),
    ...[-6.86, -1.715, 1.715, 6.86].map((x) => glowDecal(1, 7.5, [x, y, -3.3], LIGHT.canopyEdge)),
    glowDecal(1.2, 7, [-1.2, y, -14], LIGHT.shopStreak),
    ...LAMP_XS.map((x) => glowDecal(9, 9, [x, HEIGHT.pavement, 15.1], LIGHT.streetLamp)),
    glowDecal(3.5, 3.5, [POSTO_TOTEM.x, HEIGHT.pavement, 10], LIGHT.totem),
  ];
}

function patch({ x, z, w, l, ry }: Footprint): BufferGeometry {
  return glowDecal(w, l, [x, HEIGHT.patch, z], 0x000000, ry);
}

function sirenPools({ x, z }: SirenSpot): BufferGeometry[] {
  const { sizeM, streakWidth, streakLength, streakAhead } = SIREN_POOL;
  return [
    glowDecal(sizeM, sizeM, [x, HEIGHT.light, z], 0x000000),
    glowDecal(streakWidth, streakLength, [x, HEIGHT.light, z + streakAhead], 0x000000),
  ];
}

export class SiegeGround {
  readonly blobs: Mesh<BufferGeometry, MeshBasicMaterial>;
  /** The light of the station, then the sirens', which changes in every frame. */
  readonly addMesh: Mesh<BufferGeometry, MeshBasicMaterial>;
  private readonly stains = mergeParts(STAINS.map(patch));
  private readonly addStatic = mergeParts(staticPools());
  private spots: readonly SirenSpot[] = [];

  constructor(atlas: Texture) {
    const black = { color: 0x000000, map: atlas, opacity: PATCH_OPACITY, transparent: true, depthWrite: false };
    this.blobs = new Mesh(this.stains.clone(), new MeshBasicMaterial({ ...black, fog: false }));
    this.addMesh = new Mesh(this.addStatic.clone(), poolMaterial(atlas));
    this.blobs.renderOrder = ORDER.patch;
    this.addMesh.renderOrder = ORDER.light;
  }

  /** Lays the shadows of the cars, and the sirens' pools, which stay dark until they are painted. */
  lay(shadows: readonly Footprint[], spots: readonly SirenSpot[]): void {
    this.spots = spots;
    layAnew(this.blobs, this.stains, shadows.map(patch));
    layAnew(this.addMesh, this.addStatic, spots.flatMap(sirenPools));
    (this.addMesh.geometry.attributes.color as BufferAttribute).setUsage(DynamicDrawUsage);
  }

  /** The levels of the two colours are 0 to 1. */
  paintSirens(red: number, blue: number): void {
    const { spots } = this;
    if (spots.length === 0) return;
    const color = this.addMesh.geometry.attributes.color as BufferAttribute;
    const first = color.count - spots.length * VERTICES_PER_SPOT;
    for (let vertex = first; vertex < color.count; vertex++) {
      const { kind } = spots[Math.floor((vertex - first) / VERTICES_PER_SPOT)];
      const { r, g, b } = SIREN_LIGHT[kind];
      const level = kind === 'red' ? red : blue;
      color.setXYZ(vertex, r * level, g * level, b * level);
    }
    markRange(color, 3 * first, 3 * color.count);
  }

  dispose(): void {
    for (const { geometry, material } of [this.blobs, this.addMesh]) {
      geometry.dispose();
      material.dispose();
    }
    this.stains.dispose();
    this.addStatic.dispose();
  }
}

function layAnew(mesh: Mesh, lasting: BufferGeometry, more: readonly BufferGeometry[]): void {
  mesh.geometry.dispose();
  mesh.geometry = mergeParts([lasting.clone(), ...more]);
}
