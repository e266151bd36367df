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
import { clamp } from '@/base/maths';
import { once } from '@/base/once';
import { seededXorshift } from '@/base/seededGenerators';
import { GradTex } from '@/render/textures/GradTex';
import { afterChunk } from '@/scenery/materials/shaderEdits';
import type { CarreiraMap3d } from './CarreiraMap3d';
import { asPainted } from './mapObjects';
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
/** In metres from the first locked phase, and from the last phase when nothing is locked. */
const FRONTIER = { locked: 0.45 * STEP_M, open: -6.5 * STEP_M } as const;
const NEAR_MARGIN_M = 60;
const END_MARGIN_M = 30;
const BAND = { step: 6, lowStep: 14, thickensOver: 40, colour: 0xa3abbb } as const;
const HAUNTED = { each: 4, colour: 0x7a2024 } as const;
const CLOUDS = { step: 22, colour: 0x3a4256, driftPerS: 1.6, halfWidth: 70 } as const;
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

function listPuffs(map: CarreiraMap3d): Puff[] {
  const { stages, nodes, o } = map;
  const last = stages.length - 1;
  const random = seededXorshift(SEEDS.puffs);
  const firstLocked = nodes.findIndex(({ st }) => st === 'lock');
  const zOf = (index: number) => stages[clamp(index, 0, last)].p.z;
  const frontier = firstLocked >= 0 ? zOf(firstLocked) + FRONTIER.locked : last >= 0 ? zOf(last) + FRONTIER.open : 0;
  let lowest = map.curve.getPointAt(1).z - END_MARGIN_M;
  let highest = Number.POSITIVE_INFINITY;
  if (o.near && last >= 0) {
    highest = zOf(o.near.i0) + NEAR_MARGIN_M;
    lowest = Math.max(lowest, zOf(o.near.i1) - NEAR_MARGIN_M);
  }

  const puffs: Puff[] = [];
  if (firstLocked >= 0 || o.chapters.some(({ futuro }) => futuro)) {
    for (let z = Math.min(frontier, highest); z > lowest; z -= o.low ? BAND.lowStep : BAND.step) {
      for (let i = 0; i < (o.low ? 1 : 2); i++) {
        puffs.push({
          x: roadX(map, z) + 60 * (random() - 0.5),
          y: 0.5 + 2.6 * random(),
          z: z + 6 * (random() - 0.5),
          size: 24 + 22 * random(),
          phase: 6.28 * random(),
          cloud: false,
          ry: 6.28 * random(),
          colour: BAND.colour,
          k: 0.55 + 0.45 * Math.min(1, (frontier - z) / BAND.thickensOver),
        });
      }
    }
  }
  stages.forEach(({ p: { z } }, index) => {
    if (nodes[index].reg !== 'terror' || z < lowest || z > highest) return;
    for (let i = 0; i < HAUNTED.each; i++) {
      puffs.push({
        x: roadX(map, z) + 50 * (random() - 0.5),
        y: 0.6 + 2.5 * random(),
        z: z + 26 * (random() - 0.5),
        size: 18 + 16 * random(),
        phase: 6.28 * random(),
        cloud: false,
        ry: 6.28 * random(),
        colour: HAUNTED.colour,
        k: 1,
      });
    }
  });
  if (o.low || last < 0) return puffs;
  for (let z = Math.min(zOf(0) + 30, highest); z > Math.max(frontier, lowest); z -= CLOUDS.step) {
    puffs.push({
      x: roadX(map, z) + 140 * (random() - 0.5),
      y: 20 + 14 * random(),
      z: z + 10 * (random() - 0.5),
      size: 36 + 34 * random(),
      phase: 6.28 * random(),
      cloud: true,
      ry: 6.28 * random(),
      colour: CLOUDS.colour,
      k: 1,
    });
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
