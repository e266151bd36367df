/** The laser headlight: a bright dot on the right lamp, and a thin beam of two crossed ribbons far ahead of it. */
import {
  BufferGeometry,
  CustomBlending,
  DoubleSide,
  Float32BufferAttribute,
  Material,
  Mesh,
  MeshBasicMaterial,
  Object3D,
  OneFactor,
  OneMinusSrcAlphaFactor,
  Vector2,
  Vector3,
  type Vector3Like,
  ZeroFactor,
} from 'three';
import { getOrMake } from '@/base/collections/getOrMake';
import { lerp } from '@/base/maths';
import { findById } from '@/cars/cosmetics/colorTable';
import { LASER_RGB, LASERS } from '@/cars/cosmetics/lights';
import { themeLaser } from '@/cars/cosmetics/themeLines';
import { withPolyOffset } from '@/cars/paint/carMaterials';
import { objectMarks } from '@/render/marks';
import { patchLaserShader } from './laserShader';
import { themeIndex } from './neonFx';

const BEAM = { reach: new Vector3(0.15, -0.12, -32), offLampM: 0.01, segments: 8, seenWithinM: 36 } as const;
const HALF_WIDTH_M = { lamp: 0.012, end: 0.05 } as const;
/** By theme: petals, drops and lightning need room. */
const WIDTH_FACTORS = [1, 2.6, 1.8, 4.2] as const;
const UNKNOWN_HEX = 0xff1424;
const DOT_INDICES = 6;
const SAMPLE_LAMP = { x: 0.6, y: 0.7, z: -2.2 } as const;
// biome-ignore format: the corners of a quad
const CORNERS = [[-1, -1], [1, -1], [1, 1], [-1, 1]] as const;

/** Adds light, less what the fragment's alpha blots out, and leaves the picture's own alpha alone. */
const BLENDING = {
  blending: CustomBlending,
  blendSrc: OneFactor,
  blendDst: OneMinusSrcAlphaFactor,
  blendSrcAlpha: ZeroFactor,
  blendDstAlpha: OneFactor,
} as const;

const materials = new Map<string, MeshBasicMaterial>();

function makeLaserMaterial(id: string): MeshBasicMaterial {
  const entry = id === LASER_RGB.id ? LASER_RGB : (findById(LASERS, id) ?? themeLaser(id));
  const theme = themeIndex(id);
  const material = new MeshBasicMaterial({
    color: entry?.hex ?? UNKNOWN_HEX,
    vertexColors: true,
    transparent: true,
    depthWrite: false,
    fog: false,
    side: DoubleSide,
    forceSinglePass: true,
    ...BLENDING,
  });
  material.onBeforeCompile = (shader, renderer) => {
    Material.prototype.onBeforeCompile.call(material, shader, renderer);
    patchLaserShader(shader);
    shader.uniforms.uLzRgb = { value: Number(entry === LASER_RGB) };
    shader.uniforms.uLzTema = { value: theme };
    shader.uniforms.uLzW = {
      value: new Vector2(HALF_WIDTH_M.lamp, HALF_WIDTH_M.end).multiplyScalar(WIDTH_FACTORS[theme]),
    };
  };
  material.customProgramCacheKey = () => 'laser-farol-4';
  return withPolyOffset(material);
}

function laserGeometry(start: Vector3, widthFactor: number): BufferGeometry {
  const positions = CORNERS.flatMap(() => start.toArray());
  const records = CORNERS.flatMap(([a, b]): number[] => [0, a, b]);
  const sideways = BEAM.reach.clone().cross(Object3D.DEFAULT_UP).normalize();
  for (const spread of [sideways, sideways.clone().cross(BEAM.reach).normalize()]) {
    for (let segment = 0; segment < BEAM.segments; segment++) {
      for (const [across, end] of CORNERS) {
        const along = (segment + (end + 1) / 2) / BEAM.segments;
        const offset = across * widthFactor * lerp(HALF_WIDTH_M.lamp, HALF_WIDTH_M.end, along);
        positions.push(...start.clone().addScaledVector(BEAM.reach, along).addScaledVector(spread, offset));
        records.push(1, along, across);
      }
    }
  }
  const quads = Array.from({ length: positions.length / 12 }, (_, quad) => 4 * quad);
  return new BufferGeometry()
    .setAttribute('position', new Float32BufferAttribute(positions, 3))
    .setAttribute('color', new Float32BufferAttribute(records, 3))
    .setIndex(quads.flatMap((first) => [0, 1, 2, 0, 2, 3].map((corner) => first + corner)));
}

/** The geometry belongs to the car; the material is shared by all lasers of that id. */
export function makeLaser(lamp: Vector3Like, id: string): Mesh {
  const material = getOrMake(materials, id, makeLaserMaterial);
  const start = new Vector3(Math.abs(lamp.x), lamp.y, lamp.z - BEAM.offLampM);
  const laser = new Mesh(laserGeometry(start, WIDTH_FACTORS[themeIndex(id)]), material);
  objectMarks(laser).laser = true;
  return Object.assign(laser, { name: 'laser', renderOrder: 2 });
}

/** For other people's cars: their laser shows only from near, and in the lite modes only as its dot. */
export function laserLod(laser: Mesh | undefined, distanceM: number, dotOnly: boolean, far: boolean): void {
  if (!laser) return;
  laser.visible = distanceM < BEAM.seenWithinM && !far;
  laser.geometry.setDrawRange(0, dotOnly ? DOT_INDICES : Infinity);
}

/** For compiling the shader that all lasers share. */
export function warmLaser(): Mesh {
  return makeLaser(SAMPLE_LAMP, 'red');
}
