/** One speck of every material that a car can wear, so that their shaders can be compiled without building a car. */
import { BufferAttribute, BufferGeometry, Group, type Material, Mesh } from 'three';
import { once } from '@/base/loading/once';
import { TINT_MATS } from '@/cars/paint/bodyMaterials';
import { CAR_MATS, colorPaintMat, plainPaintMat, rimMetalMat } from '@/cars/paint/carMaterials';
import { brakeMat, headMat, headOffMat, tailMat, tailOffMat } from '@/cars/paint/lampMaterials';
import { liveryMaterial } from '@/cars/paint/liverySheet';
import { paintedTexture } from '@/cars/paint/paintedTexture';
import { paletteMaterials } from '@/cars/paint/paletteAtlas';
import { specialPaintMat } from '@/cars/paint/specialPaints';

const COLOURS = { light: 0xeeeeea, dark: 0x101012, rim: 0x222222 } as const;
/**
 * A special paint whose id is not listed here gets no speck from this list.
 */
const SPECIAL_PAINTS = [
  'rgb',
  'rainbow_s1',
  'chrome',
  'chrome2',
  'chameleon',
  'matte',
  'ghost',
  'hw26_abobora',
  'hw26_assombrada',
  'kids26_algodao',
  'rks1_turbo',
  'rks1_nitro',
] as const;
const SPECK_M = 0.001;
/**
 * The normals are normalized 16-bit integers, so this value reaches the shader as 1.
 */
const UNIT_INT16 = 32_767;

/** Its attributes are stored as a car body's are. */
export function speck(): BufferGeometry {
  const facing = [0, 0, UNIT_INT16];
  return new BufferGeometry()
    .setAttribute('position', new BufferAttribute(Float32Array.of(0, 0, 0, SPECK_M, 0, 0, 0, SPECK_M, 0), 3))
    .setAttribute('normal', new BufferAttribute(Int16Array.of(...facing, ...facing, ...facing), 3, true))
    .setAttribute('uv', new BufferAttribute(Float32Array.of(0, 0, 1, 0, 0, 1), 2))
    .setIndex([0, 1, 2]);
}

/**
 * One blank pixel is enough, because the sheet is there only to give the livery material a
 * texture. It is painted once and shared by later samples.
 */
const blankSheet = once(() => paintedTexture(1, 1, 1, () => {}));

function carMaterials(): Material[] {
  const lamps = [headMat, headOffMat, tailOffMat, tailMat, brakeMat];
  const { light, dark, rim } = COLOURS;
  const paints = [colorPaintMat(light), colorPaintMat(dark), plainPaintMat(light), rimMetalMat(rim)];
  // An id that yields no material is passed over, as is the livery below when there is no sheet.
  const specials = SPECIAL_PAINTS.flatMap((id) => specialPaintMat(id) ?? []);
  const sheet = blankSheet();
  const livery = sheet ? [liveryMaterial(sheet)] : [];
  return [...Object.values(CAR_MATS), ...lamps, ...TINT_MATS, ...paints, ...paletteMaterials(), ...specials, ...livery];
}

/**
 * The set gives a material that comes twice a single mesh, and all the meshes share one geometry.
 */
export function sampleOf(name: string, materials: Iterable<Material>): Group {
  const geometry = speck();
  const group = new Group().add(...[...new Set(materials)].map((material) => new Mesh(geometry, material)));
  group.name = name;
  // A speck outside the camera's view would otherwise be culled, and a render would then pass over
  // its material.
  for (const mesh of group.children) mesh.frustumCulled = false;
  return group;
}

export function makeCarShaderSample(): Group {
  return sampleOf('carShaderSample', carMaterials());
}

/**
 * Takes its materials from the caller, where the full sample gathers its own.
 */
export function makeLiteCarSample(materials: Iterable<Material>): Group {
  return sampleOf('liteCarSample', materials);
}

/** The materials are shared, and stay. */
export function disposeSample(group: Group): void {
  group.removeFromParent();
  // The meshes of a sample hold the same geometry, so the first call frees it and the repeats find
  // nothing left to free. The group must not be drawn afterwards, or the geometry would be
  // uploaded again.
  for (const mesh of group.children) if (mesh instanceof Mesh) mesh.geometry.dispose();
}
