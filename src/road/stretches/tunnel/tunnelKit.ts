/** The deep tunnel's materials and its bore: straight walls under an elliptic vault, one chunk long. */
import { type BufferGeometry, DoubleSide, Float32BufferAttribute, type Material } from 'three';
import type { ChunkBuilder } from '@/scenery/chunk/ChunkBuilder';
import { registerKitMaterials } from '@/scenery/kit/faintEmissive';
import { kitGeometry } from '@/scenery/kit/geometryCache';
import { indexedGeometry } from '@/scenery/kit/kitGeometry';
import { kitMaterialList, lit, unlit } from '@/scenery/kit/kitMaterials';
import { CHUNK_LENGTH } from '@/track/routeModel';

/** Metres: the walls stand at ±`half` and rise to `spring`, where the vault begins; it peaks at `crown`. */
export const TUNNEL_PROFILE = { half: 8.8, spring: 4.8, crown: 10.2 } as const;

const WALL_FOOT_M = 0.3;
const VAULT_SEGMENTS = 24;
const TEXTURE_REPEAT_M = 8;
const RIB_DEPTH_M = 0.22;
const PORTAL = { wingM: 40, heightM: 26, thicknessM: 1.5 } as const;

export class TunnelKitMaterials {
  /** The walls of the bore, and its vault. */
  readonly painel = lit(0x6e7174, 0x0e0f11);
  readonly abobada = lit(0x3a3c40, 0x060708);
  /** The sprayed concrete around a mouth. */
  readonly projetado = lit(0x9a978f, 0x2c2a24);
  /** Light strips, reflectors and tape. */
  readonly fita = unlit([0.5, 0.48, 0.42]);
  /** Lane signals and SOS signs. */
  readonly verde = unlit([0.05, 0.85, 0.28]);
  /** Black openings: fan mouths, the backs of niches, the other tube. */
  readonly breu = Object.assign(unlit([0.012, 0.012, 0.016]), { side: DoubleSide });
  /** The houses beside the approach, their windows and their roofs. */
  readonly casa = lit(0x8c8274, 0x12100d);
  readonly janela = unlit([1.6, 1.15, 0.6]);
  readonly telhado = lit(0x5e3426, 0x0c0605);
}

let sharedKit: TunnelKitMaterials | null = null;

export function tunnelKit(): TunnelKitMaterials {
  sharedKit ??= registerKitMaterials(new TunnelKitMaterials());
  return sharedKit;
}

/** Every material of the kit, for the shader warm-up. */
export function tunnelKitMaterialList(): Material[] {
  return kitMaterialList(tunnelKit());
}

/** The vault's height above the road at `x`. */
export function vaultHeightAt(x: number): number {
  const { half, spring, crown } = TUNNEL_PROFILE;
  return spring + (crown - spring) * Math.sqrt(Math.max(0, 1 - (x / half) ** 2));
}

type ProfilePoint = readonly [x: number, y: number, normalX: number, normalY: number];

/** Sweeps a cross-section along the chunk. It faces where the normals point, in whichever order the points come. */
export function extrudeProfile(points: readonly ProfilePoint[]): BufferGeometry {
  const [[x0, y0, normalX, normalY], [x1, y1]] = points;
  const facesNormal = (y0 - y1) * normalX + (x1 - x0) * normalY >= 0;
  const quad = facesNormal ? [0, 2, 1, 1, 2, 3] : [0, 1, 2, 1, 3, 2];
  const surface = indexedGeometry(
    points.flatMap(([x, y]) => [x, y, 0, x, y, -CHUNK_LENGTH]),
    points.flatMap((_, i) => [i, 0, i, CHUNK_LENGTH / TEXTURE_REPEAT_M]),
    points.slice(1).flatMap((_, i) => quad.map((corner) => 2 * i + corner)),
  );
  const normals = points.flatMap(([, , nx, ny]) => [nx, ny, 0, nx, ny, 0]);
  return surface.setAttribute('normal', new Float32BufferAttribute(normals, 3));
}

/** An upright quad along the chunk, facing +x or -x by the sign of `facing`. */
export function sideQuad(x: number, fromY: number, toY: number, facing: number): BufferGeometry {
  const normalX = Math.sign(facing);
  return extrudeProfile([
    [x, fromY, normalX, 0],
    [x, toY, normalX, 0],
  ]);
}

function vaultPoint(index: number): ProfilePoint {
  const { half, spring, crown } = TUNNEL_PROFILE;
  const rise = crown - spring;
  const angle = (Math.PI * index) / VAULT_SEGMENTS;
  const inward = Math.atan2(-Math.sin(angle) / rise, -Math.cos(angle) / half);
  return [half * Math.cos(angle), spring + rise * Math.sin(angle), Math.cos(inward), Math.sin(inward)];
}

let shell: { walls: BufferGeometry[]; vault: BufferGeometry } | null = null;

/** The left and right wall and the vault, seen from inside. */
export function tunnelShell(): { walls: BufferGeometry[]; vault: BufferGeometry } {
  const { half, spring } = TUNNEL_PROFILE;
  shell ??= {
    walls: [-1, 1].map((side) => sideQuad(side * half, WALL_FOOT_M, spring, -side)),
    vault: extrudeProfile(Array.from({ length: VAULT_SEGMENTS + 1 }, (_, index) => vaultPoint(index))),
  };
  return shell;
}

/** One ring of the lining, as it is seen from the front. The rings rushing by are what shows the speed in there. */
export function vaultRib(): BufferGeometry {
  return kitGeometry('vaultRib', () => {
    const points = Array.from({ length: VAULT_SEGMENTS / 2 + 1 }, (_, index) => vaultPoint(2 * index));
    return indexedGeometry(
      points.flatMap(([x, y, nx, ny]) => [
        x - 0.1 * nx,
        y - 0.1 * ny,
        0,
        x + RIB_DEPTH_M * nx,
        y + RIB_DEPTH_M * ny,
        0,
      ]),
      points.flatMap((_, i) => [i, 0, i, 1]),
      points.slice(1).flatMap((_, i) => [0, 2, 1, 1, 2, 3].map((corner) => 2 * i + corner)),
    );
  });
}

/** A plain concrete face around the mouth at `z`: two wings and a lintel. */
export function addPortalFace({ b }: { b: ChunkBuilder }, material: Material, z: number): void {
  const { half, crown } = TUNNEL_PROFILE;
  const { wingM, heightM, thicknessM } = PORTAL;
  const faceZ = z - thicknessM / 2;
  for (const side of [-1, 1]) {
    b.box([wingM, heightM, thicknessM], material, [side * (half + wingM / 2), heightM / 2, faceZ]);
  }
  b.box([2 * half, heightM - crown, thicknessM], material, [0, (heightM + crown) / 2, faceZ]);
}
