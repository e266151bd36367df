/**
 * Fog hides what the player has not reached yet. It also hangs over the haunted stretches, and clouds drift above the
 * part that is open. All of it is one instanced mesh of soft puffs.
 */
import {
  type BufferGeometry,
  Color,
  InstancedMesh,
  Material,
  Matrix4,
  MeshBasicMaterial,
  PlaneGeometry,
  Quaternion,
  Vector3,
} from 'three';
import { once } from '@/base/loading/once';
import { clamp } from '@/base/maths';
import { drawWithin, type Random, seededXorshift } from '@/base/seededGenerators';
import { GradTex } from '@/render/textures/GradTex';
import { afterChunk } from '@/scenery/materials/shaderEdits';
import type { CarreiraMap3d, CarreiraMapNode } from './CarreiraMap3d';
import { asPainted, FULL_TURN } from './meshes/mapObjects';
import { at, roadX, STEP_M } from './roadCurve';

interface Puff {
  readonly x: number;
  readonly y: number;
  readonly z: number;
  readonly size: number;
  /** Where in its sway it begins. */
  readonly phase: number;
  readonly cloud: boolean;
  readonly ry: number;
  readonly colour: number;
  /** How much of its colour shows. */
  readonly k: number;
}

export class VeilState {
  mesh: InstancedMesh | null = null;
  puffs: readonly Puff[] = [];
  /** Kept when the veil is built again. */
  material: MeshBasicMaterial | null = null;
  geometry: BufferGeometry | null = null;
  /** The depth around which the puffs were placed. */
  placedZ = 0;
}

const SEEDS = { puffs: 4242, texture: 5 } as const;
/** In metres from the first locked fase, and from the last fase when nothing is locked. */
const FRONTIER = { locked: 0.45 * STEP_M, open: -6.5 * STEP_M } as const;
const NEAR_MARGIN_M = 60;
const END_MARGIN_M = 30;

/** How the puffs of one kind lie around their place on the road: over so many metres across and along, and how high. */
interface Spread {
  readonly across: number;
  readonly along: number;
  readonly y: readonly [number, number];
  readonly size: readonly [number, number];
}

const BAND = { step: 6, lowStep: 14, thickensOver: 40, colour: 0xa3abbb } as const;
const BAND_SPREAD: Spread = { across: 60, along: 6, y: [0.5, 3.1], size: [24, 46] };
const HAUNTED = { each: 4, colour: 0x7a2024 } as const;
const HAUNTED_SPREAD: Spread = { across: 50, along: 26, y: [0.6, 3.1], size: [18, 34] };
const CLOUDS = { step: 22, beforeFirstM: 30, colour: 0x3a4256, driftPerS: 1.6, halfWidth: 70 } as const;
const CLOUD_SPREAD: Spread = { across: 140, along: 10, y: [20, 34], size: [36, 70] };
const SWAY = { metres: 3.5, rate: 0.12, turnPerS: 0.02 } as const;
const REACH_M = { usual: 240, low: 150 } as const;
const OPACITY = 0.85;
const THIN = { fromM: 12, toM: 42 } as const;
const FLATNESS = 0.7;
const TEXTURE = { size: 128, puffs: 14 } as const;

const UP = new Vector3(0, 1, 0);
const position = new Vector3();
const turn = new Quaternion();
const scale = new Vector3();
const matrix = new Matrix4();
const tint = new Color();
const NOTHING = new Matrix4().makeScale(0, 0, 0);

const puffPicture = once(() => {
  const random = seededXorshift(SEEDS.texture);
  const picture = new GradTex(TEXTURE.size, TEXTURE.size);
  for (let i = 0; i < TEXTURE.puffs; i++) {
    const [x, y, radius] = [30 + 68 * random(), 30 + 68 * random(), 18 + 26 * random()];
    const alpha = 0.22 + 0.18 * random();
    picture.radial(
      x,
      y,
      0,
      radius,
      [
        [0, `rgba(255,255,255,${alpha})`],
        [1, 'rgba(255,255,255,0)'],
      ],
      [x - radius, y - radius, 2 * radius, 2 * radius],
    );
  }
  return picture;
});

/** The depths that get puffs at all, and the one where the open road ends. */
interface VeilRange {
  readonly highest: number;
  readonly frontier: number;
  readonly lowest: number;
}

/** One career always has the same fog, so the kinds draw their random numbers in this order. */
function listPuffs(map: CarreiraMap3d): Puff[] {
  const random = seededXorshift(SEEDS.puffs);
  const range = veilRange(map);
  return [...lockedFog(map, range, random), ...hauntedFog(map, range, random), ...clouds(map, range, random)];
}

const isLocked = ({ st }: CarreiraMapNode): boolean => st === 'lock';

function veilRange({ stages, nodes, o, curve }: CarreiraMap3d): VeilRange {
  const end = curve.getPointAt(1).z - END_MARGIN_M;
  if (stages.length === 0) return { highest: Number.POSITIVE_INFINITY, frontier: 0, lowest: end };
  const zOf = (index: number) => stages[clamp(index, 0, stages.length - 1)].p.z;
  const firstLocked = nodes.findIndex(isLocked);
  return {
    highest: o.near ? zOf(o.near.i0) + NEAR_MARGIN_M : Number.POSITIVE_INFINITY,
    frontier: firstLocked >= 0 ? zOf(firstLocked) + FRONTIER.locked : zOf(stages.length - 1) + FRONTIER.open,
    lowest: o.near ? Math.max(end, zOf(o.near.i1) - NEAR_MARGIN_M) : end,
  };
}

function puffNear(map: CarreiraMap3d, z: number, random: Random, { across, along, y, size }: Spread) {
  return {
    x: roadX(map, z) + across * (random() - 0.5),
    y: drawWithin(random, y),
    z: z + along * (random() - 0.5),
    size: drawWithin(random, size),
    phase: FULL_TURN * random(),
    cloud: false,
    ry: FULL_TURN * random(),
  };
}

/** Over the fases that are still to be opened, and over announced chapters. */
function lockedFog(map: CarreiraMap3d, { highest, frontier, lowest }: VeilRange, random: Random): Puff[] {
  const { nodes, o } = map;
  const puffs: Puff[] = [];
  if (!nodes.some(isLocked) && !o.chapters.some(({ futuro }) => futuro)) return puffs;
  for (let z = Math.min(frontier, highest); z > lowest; z -= o.low ? BAND.lowStep : BAND.step) {
    const k = 0.55 + 0.45 * Math.min(1, (frontier - z) / BAND.thickensOver);
    for (let i = 0; i < (o.low ? 1 : 2); i++) {
      puffs.push({ ...puffNear(map, z, random, BAND_SPREAD), colour: BAND.colour, k });
    }
  }
  return puffs;
}

function hauntedFog(map: CarreiraMap3d, { highest, lowest }: VeilRange, random: Random): Puff[] {
  const haunted = map.stages.filter(({ p: { z } }, i) => map.nodes[i].reg === 'terror' && z >= lowest && z <= highest);
  return haunted.flatMap(({ p: { z } }) =>
    Array.from({ length: HAUNTED.each }, () => {
      return { ...puffNear(map, z, random, HAUNTED_SPREAD), colour: HAUNTED.colour, k: 1 };
    }),
  );
}

/** Above the part that is open. */
function clouds(map: CarreiraMap3d, { highest, frontier, lowest }: VeilRange, random: Random): Puff[] {
  const puffs: Puff[] = [];
  if (map.o.low || map.stages.length === 0) return puffs;
  const first = Math.min(map.stages[0].p.z + CLOUDS.beforeFirstM, highest);
  for (let z = first; z > Math.max(frontier, lowest); z -= CLOUDS.step) {
    puffs.push({ ...puffNear(map, z, random, CLOUD_SPREAD), cloud: true, colour: CLOUDS.colour, k: 1 });
  }
  return puffs;
}

/** A cloud right under the camera would lie over the whole picture, so puffs thin out toward it. */
const THINNED_NEAR_CAMERA = /* glsl */ `
#ifdef USE_FOG
  diffuseColor.a *= smoothstep( ${THIN.fromM.toFixed(1)}, ${THIN.toM.toFixed(1)}, vFogDepth );
#endif
`;

function veilMaterial(map: CarreiraMap3d): MeshBasicMaterial {
  const material = new MeshBasicMaterial({
    map: map.own(puffPicture().texture(false)),
    opacity: OPACITY,
    transparent: true,
    depthWrite: false,
  });
  material.onBeforeCompile = (shader, renderer) => {
    Material.prototype.onBeforeCompile.call(material, shader, renderer);
    shader.fragmentShader = afterChunk(shader.fragmentShader, 'map_fragment', THINNED_NEAR_CAMERA);
  };
  material.customProgramCacheKey = () => 'career-veil';
  return map.own(asPainted(material));
}

/** Builds the veil for how far the player has come now. */
export function buildVeil(map: CarreiraMap3d): void {
  const { veil } = map;
  veil.mesh?.removeFromParent();
  veil.mesh?.dispose();
  veil.mesh = null;
  veil.puffs = listPuffs(map);
  if (veil.puffs.length === 0) return;
  veil.material ??= veilMaterial(map);
  veil.geometry ??= map.own(new PlaneGeometry(1, 1).rotateX(-Math.PI / 2));
  const mesh = new InstancedMesh(veil.geometry, veil.material, veil.puffs.length);
  veil.puffs.forEach(({ colour, k }, i) => {
    mesh.setColorAt(i, tint.setHex(colour).multiplyScalar(k));
  });
  mesh.frustumCulled = false;
  veil.mesh = mesh;
  map.scene.add(mesh);
  placeVeil(map);
}

/** Moves the puffs with the time, and drops those that are out of sight. */
export function placeVeil(map: CarreiraMap3d): void {
  const { veil, o, focus } = map;
  const { mesh, puffs } = veil;
  if (!mesh) return;
  const time = o.calm ? 0 : map.time;
  veil.placedZ = at(map, focus, position).z;
  const reach = o.low ? REACH_M.low : REACH_M.usual;
  for (let i = 0; i < puffs.length; i++) {
    const { x, y, z, size, phase, cloud, ry } = puffs[i];
    if (Math.abs(z - veil.placedZ) > reach) {
      mesh.setMatrixAt(i, NOTHING);
      continue;
    }
    position.set(cloud ? driftedX(map, x, z, time) : x + SWAY.metres * Math.sin(SWAY.rate * time + phase), y, z);
    turn.setFromAxisAngle(UP, ry + SWAY.turnPerS * time);
    mesh.setMatrixAt(i, matrix.compose(position, turn, scale.set(size, 1, FLATNESS * size)));
  }
  mesh.instanceMatrix.needsUpdate = true;
}

/** A cloud that has left on the right comes back on the left. */
function driftedX(map: CarreiraMap3d, x: number, z: number, time: number): number {
  const { driftPerS, halfWidth } = CLOUDS;
  const centre = roadX(map, z);
  const width = 2 * halfWidth;
  const shifted = (x - centre + driftPerS * time + halfWidth) % width;
  return centre + ((shifted + width) % width) - halfWidth;
}
