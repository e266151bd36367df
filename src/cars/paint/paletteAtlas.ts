/**
 * Folds a car's many plain trim materials into one. Colour and finish move into two tiny lookup textures, each mesh
 * gets a texture coordinate that picks its slot, and the meshes can then be merged into a single draw.
 */
import {
  BufferAttribute,
  BufferGeometry,
  type Color,
  DataTexture,
  FrontSide,
  InstancedMesh,
  Material,
  type Mesh,
  MeshPhysicalMaterial,
  MeshStandardMaterial,
  NormalBlending,
  type Object3D,
  SRGBColorSpace,
} from 'three';
import { getOrMake } from '@/base/collections/getOrMake';
import { once } from '@/base/loading/once';
import { recordTwin } from '@/cars/geometry/sharing/partReferences';
import { isShared } from '@/cars/geometry/sharing/sharedGeometry';
import { elementCount, meshesUnder } from '@/cars/geometry/vertexBuffers';
import { materialMarks } from '@/render/marks';
import { seamMat, TINT_MATS, tailLensMat } from './bodyMaterials';
import { applyPaintCap, CAR_MATS, isRimMetal, withClearcoat } from './carMaterials';

const SLOTS = 64;
const ENV_INTENSITY = { far: 1.4, usual: 1.45 } as const;
const FAR_PLATE_HEX = 0xd9dbde;

/** The trim that may join, and whether it has a clearcoat there. */
// biome-ignore format: the coated ones, then the bare ones
const CANDIDATES = new Map<Material, boolean>([
  ...(['trimGloss', 'carbon', 'badge', 'lensHousing', 'headLens', 'glass'] as const).map((name) => [CAR_MATS[name], true] as const),
  ...(['trimMatte', 'grille', 'rubber', 'sidewall', 'chrome', 'darkChrome', 'mirrorGlass', 'disc'] as const).map((name) => [CAR_MATS[name], false] as const),
  [seamMat, false],
]);
/** Their only hook is the paint cap, which the palette has too. A paint's hook keeps it out, and so swappable. */
const CAPPED = new Set<Material>([CAR_MATS.glass, CAR_MATS.trimGloss, ...TINT_MATS]);

/** What a lookup texture cannot carry: a material must have exactly these values. */
// biome-ignore format: one line per kind of setting
const PLAIN = {
  map: null, normalMap: null, roughnessMap: null, metalnessMap: null, emissiveMap: null, alphaMap: null,
  aoMap: null, lightMap: null, bumpMap: null, displacementMap: null, envMap: null,
  transparent: false, opacity: 1, alphaTest: 0, blending: NormalBlending, side: FrontSide,
  depthTest: true, depthWrite: true, polygonOffset: false,
  vertexColors: false, wireframe: false, flatShading: false, toneMapped: true, fog: true,
} as const;
// biome-ignore format: one line
const PLAIN_LAYERS = { sheen: 0, iridescence: 0, transmission: 0, dispersion: 0, anisotropy: 0, ior: 1.5, specularIntensity: 1 };

const slots = new Map<string, number>();
const colourBytes = new Uint8Array(4 * SLOTS);
/** Clearcoat, roughness and metalness, in the channels that the shader reads them from. */
const finishBytes = new Uint8Array(4 * SLOTS);

const lookups = once(() => {
  const map = Object.assign(new DataTexture(colourBytes, SLOTS, 1), { colorSpace: SRGBColorSpace });
  const finish = new DataTexture(finishBytes, SLOTS, 1);
  map.needsUpdate = finish.needsUpdate = true;
  return { map, roughnessMap: finish, metalnessMap: finish };
});

const coatedPalettes = new Map<number, MeshPhysicalMaterial>();
const barePalettes = new Map<number, MeshStandardMaterial>();

function paletteSettings(name: string, envMapIntensity: number) {
  return { name, ...lookups(), roughness: 1, metalness: 1, envMapIntensity, userData: { palette: true } };
}

function coatedPalette(intensity: number): MeshPhysicalMaterial {
  const made = coatedPalettes.get(intensity);
  if (made) return made;
  const settings = { ...paletteSettings('paleta', intensity), clearcoatMap: lookups().roughnessMap };
  const palette = applyPaintCap(withClearcoat(new MeshPhysicalMaterial(settings), 1));
  coatedPalettes.set(intensity, palette);
  return palette;
}

const farPalette = once(() => new MeshStandardMaterial(paletteSettings('paleta-longe', ENV_INTENSITY.far)));

/** The twin without clearcoat of a near palette; any other material answers for itself. */
export function lightPaletteOf(material: Material): Material {
  if (!(material instanceof MeshPhysicalMaterial && materialMarks(material).palette)) return material;
  const intensity = material.envMapIntensity;
  return getOrMake(barePalettes, intensity, () => new MeshStandardMaterial(paletteSettings('paleta-leve', intensity)));
}

/** One of each kind, for compiling their shaders ahead. */
export function paletteMaterials(): Material[] {
  const near = coatedPalette(ENV_INTENSITY.usual);
  return [near, farPalette(), lightPaletteOf(near)];
}

function hasValues(material: Material, values: object): boolean {
  return Object.entries(values).every(([name, value]) => Reflect.get(material, name) === value);
}

function hasOwnShader(material: Material): boolean {
  const { ownCompile, palette } = materialMarks(material);
  const hooked = material.onBeforeCompile !== Material.prototype.onBeforeCompile && !CAPPED.has(material);
  const defines = Object.keys(material.defines ?? {}).filter((name) => name !== 'STANDARD' && name !== 'PHYSICAL');
  return Boolean(ownCompile || palette) || hooked || defines.length > 0;
}

const isWhite = (colour: Color) => colour.getHex() === 0xffffff;

export function paletteEligible(material: Material, allowCoatRoughness: boolean): material is MeshStandardMaterial {
  if (!(material instanceof MeshStandardMaterial) || !hasValues(material, PLAIN) || hasOwnShader(material))
    return false;
  if (material.emissiveIntensity > 0 && material.emissive.getHex() !== 0) return false;
  if (!(material instanceof MeshPhysicalMaterial)) return true;
  const plainCoat = allowCoatRoughness || material.clearcoatRoughness === 0;
  return plainCoat && hasValues(material, PLAIN_LAYERS) && isWhite(material.specularColor);
}

/** Null when the look is new and every slot is taken. Slots are never freed. */
export function paletteSlot(
  material: MeshStandardMaterial,
  clearcoat: number,
  hex = material.color.getHex(),
): number | null {
  const finish = [clearcoat, material.roughness, material.metalness].map((value) => Math.round(255 * value));
  const key = [hex, ...finish].join('|');
  if (slots.has(key) || slots.size === SLOTS) return slots.get(key) ?? null;
  const slot = slots.size;
  slots.set(key, slot);
  colourBytes.set([hex >> 16, (hex >> 8) & 255, hex & 255, 255], 4 * slot);
  finishBytes.set([...finish, 255], 4 * slot);
  const { map, roughnessMap } = lookups();
  map.needsUpdate = roughnessMap.needsUpdate = true;
  return slot;
}

function moveToSlot(mesh: Mesh, slot: number, palette: Material): void {
  const original = mesh.geometry;
  const { position, normal } = original.attributes;
  const uv = new Uint8Array(2 * position.count).fill(128);
  const u = Math.round((255 * (slot + 0.5)) / SLOTS);
  for (let at = 0; at < uv.length; at += 2) uv[at] = u;

  const twin = new BufferGeometry().setIndex(original.index).setAttribute('position', position);
  if (normal) twin.setAttribute('normal', normal);
  twin.setAttribute('uv', new BufferAttribute(uv, 2, true));
  twin.userData = { ...original.userData };
  recordTwin(twin, original);
  mesh.geometry = twin;
  mesh.material = palette;
  if (isShared(original)) original.dispose();
}

type PlainMesh = Mesh<BufferGeometry, MeshStandardMaterial>;

function isPlainMesh(mesh: Mesh): mesh is PlainMesh {
  const single = !(mesh instanceof InstancedMesh) && mesh.material instanceof MeshStandardMaterial;
  return single && mesh.geometry.hasAttribute('position');
}

/** As it is with reflections on: a slot outlives a change of that option. */
function clearcoatOf(material: Material): number {
  return Number(CANDIDATES.get(material) ?? material instanceof MeshPhysicalMaterial);
}

function groupByIntensity(meshes: readonly PlainMesh[]): [intensity: number, meshes: PlainMesh[]][] {
  const intensities = new Set(meshes.map(({ material }) => material.envMapIntensity));
  return [...intensities].map((value) => [value, meshes.filter(({ material }) => material.envMapIntensity === value)]);
}

/** All in one group, at the intensity that covers the most of the car. */
function asOneGroup(meshes: PlainMesh[]): [intensity: number, meshes: PlainMesh[]][] {
  const weight = (group: readonly Mesh[]) => group.reduce((sum, { geometry }) => sum + elementCount(geometry), 0);
  const [heaviest] = groupByIntensity(meshes).sort(([, a], [, b]) => weight(b) - weight(a));
  return heaviest ? [[heaviest[0], meshes]] : [];
}

/** Before a merge. With `spread`, for cars that nobody studies, every plain material joins, in one single palette. */
export function applyPalette(root: Object3D, exclude: (mesh: Mesh) => boolean, spread = false): void {
  const meshes = meshesUnder(root).filter(isPlainMesh);
  const joining = new Set(
    [...new Set(meshes.map(({ material }) => material))].filter(
      (material) => (spread || CANDIDATES.has(material)) && paletteEligible(material, spread),
    ),
  );
  const movable = meshes.filter((mesh) => joining.has(mesh.material) && !exclude(mesh));
  for (const [intensity, group] of spread ? asOneGroup(movable) : groupByIntensity(movable)) {
    if (new Set(group.map(({ material }) => material)).size < 2) continue;
    for (const mesh of group) {
      const slot = paletteSlot(mesh.material, clearcoatOf(mesh.material));
      if (slot !== null) moveToSlot(mesh, slot, coatedPalette(intensity));
    }
  }
}

function farSlotOf(material: MeshStandardMaterial): number | null {
  if (material === CAR_MATS.plate) return paletteSlot(material, 0, FAR_PLATE_HEX);
  const known = CANDIDATES.has(material) || CAPPED.has(material) || material === tailLensMat;
  return (known || isRimMetal(material)) && paletteEligible(material, true) ? paletteSlot(material, 0) : null;
}

/** From afar nothing has a clearcoat, and a plate is a pale patch. Answers how many meshes moved. */
export function applyFarPalette(root: Object3D): number {
  let moved = 0;
  for (const mesh of meshesUnder(root).filter(isPlainMesh)) {
    const slot = farSlotOf(mesh.material);
    if (slot === null) continue;
    moveToSlot(mesh, slot, farPalette());
    moved++;
  }
  return moved;
}
