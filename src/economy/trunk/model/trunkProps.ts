/** The things in the trunk: their models, and where each lies for what the player owns. */
import {
  type BufferGeometry,
  Color,
  Euler,
  Matrix4,
  type Mesh,
  type Object3D,
  Quaternion,
  Vector3,
  type Vector3Tuple,
} from 'three';
import { mergeGeometries } from 'three/addons/utils/BufferGeometryUtils.js';
import { clamp, lerp } from '@/base/maths';
import { disposeModel, isGlowMesh, loadModel, meshesOf, plainPiece } from '@/render/stage/modelFiles';
import type { TrunkStuff, TrunkTab } from '../trunkStuff';
import type { TrunkBox } from './trunkTub';

/** One mesh of a thing, in that thing's own frame. */
export interface TrunkTemplate {
  geo: BufferGeometry;
  /** Bright, whatever the light. */
  glow: boolean;
  /** Takes the item's colour. */
  tint: boolean;
}
export type TrunkTemplates = ReadonlyMap<string, readonly TrunkTemplate[]>;

interface Prop {
  name: string;
  at: Vector3Tuple;
  yaw?: number;
  pitch?: number;
  roll?: number;
  tint?: number;
  scale?: number;
}

export interface TrunkScene {
  props: Prop[];
  scale: number;
  /** What the light and the camera turn to for each tab. */
  zones: Record<TrunkTab, Vector3Tuple>;
}

const MODEL_URL = new URL('./portamalas.glb', import.meta.url).href;
const TINTED = '_tint';
const LAYOUT = { position: [0, 0, 0], color: [1, 1, 1] } as const;
const GLOW_GAIN = 1.5;

/** The trunk for which the models have their own size. */
const FULL_SIZE = { width: 0.95, depth: 0.42, least: 0.5, most: 1.2 } as const;
const RIM_M = { high: 0.1, step: 0.105 } as const;
const MOST = { keys: 6, keysLow: 3, rims: 3, paints: 4, containers: 3 } as const;
const KEY_TINTS = { first: 0xb07aff, others: 0x6a3fc0 } as const;
const TIER_TINTS: Readonly<Record<string, number>> = {
  mochila: 0x9fb3c8,
  caixote: 0x3fa7ff,
  container: 0xb46cff,
  cheio: 0xffb02e,
};

let templates: Promise<TrunkTemplates> | null = null;

/** Once for the page's life. After a failure the next call asks again. */
export function loadTrunkModels(): Promise<TrunkTemplates> {
  templates ??= readTemplates().catch((error) => {
    templates = null;
    throw error;
  });
  return templates;
}

async function readTemplates(): Promise<TrunkTemplates> {
  const scene = await loadModel(MODEL_URL);
  const found = new Map(
    scene.children.map((prop) => [prop.name, meshesOf(prop).map((mesh) => templateOf(mesh, prop))]),
  );
  disposeModel(scene);
  return found;
}

function isTinted(node: Object3D | null, prop: Object3D): boolean {
  return node !== null && node !== prop && (node.name.endsWith(TINTED) || isTinted(node.parent, prop));
}

function templateOf(mesh: Mesh, prop: Object3D): TrunkTemplate {
  const toProp = prop.matrixWorld.clone().invert().multiply(mesh.matrixWorld);
  const geo = plainPiece(mesh.geometry, LAYOUT, toProp);
  return { geo, glow: isGlowMesh(mesh), tint: isTinted(mesh, prop) };
}

/** The box as the things are placed in it. */
class Floor {
  readonly scale: number;
  readonly middle: number;
  /** Nothing on the walls may stand through the lid where it is lowest. */
  readonly wallTop: number;
  readonly boardY: number;

  constructor(readonly box: TrunkBox) {
    const { x0, x1, z0, z1, yB, yT, roomM } = box;
    const { width, depth, least, most } = FULL_SIZE;
    this.scale = clamp(Math.min((x1 - x0) / width, (z1 - z0) / depth), least, most);
    this.middle = (x0 + x1) / 2;
    this.wallTop = Math.min(yT - 0.04, yB + roomM);
    this.boardY = this.wallTop - 0.075 * this.scale;
  }

  /** A place by its shares of the width and the depth, moved by metres at full size. */
  at(across: number, along: number, [x, y, z]: Vector3Tuple = [0, 0, 0]): Vector3Tuple {
    const { box, scale } = this;
    return [lerp(box.x0, box.x1, across) + x * scale, box.yB + y * scale, lerp(box.z0, box.z1, along) + z * scale];
  }
}

const several = (count: number, prop: (i: number) => Prop): Prop[] => Array.from({ length: count }, (_, i) => prop(i));

function keys({ middle, scale, boardY, box }: Floor, count: number): Prop[] {
  return several(count, (i) => ({
    name: 'chave',
    at: [middle - (-0.18 + (0.36 * (i + 0.5)) / MOST.keys) * scale, boardY + 0.009 * scale, box.z0 + 0.026],
    yaw: Math.PI,
    tint: i === 0 ? KEY_TINTS.first : KEY_TINTS.others,
    roll: (i % 2 === 1 ? 0.06 : -0.05) * (i % 3),
    scale: 1.1 * scale,
  }));
}

function rims(floor: Floor, owned: number): Prop[] {
  if (owned === 0) return [{ name: 'bolsa', at: floor.at(0.17, 0.6), yaw: 0.25 }];
  // A higher stack would stand through the shut lid.
  const fitting = Math.max(1, 1 + Math.floor((floor.box.roomM / floor.scale - RIM_M.high) / RIM_M.step));
  return several(Math.min(MOST.rims, owned, fitting), (i) => ({
    name: 'roda',
    at: floor.at(0.14, 0.6, [i % 2 === 1 ? 0.01 : -0.006, RIM_M.step * i, i === 1 ? 0.012 : 0]),
    yaw: 0.7 * i,
  }));
}

function cans(floor: Floor, paints: readonly number[]): Prop[] {
  if (paints.length === 0) {
    return [
      { name: 'galao', at: floor.at(0.46, 0.7, [-0.05, 0, 0]), yaw: 0.35 },
      { name: 'galao', at: floor.at(0.46, 0.7, [0.07, 0, 0.03]), yaw: -0.2 },
    ];
  }
  return several(Math.min(MOST.paints, paints.length), (i) => ({
    name: 'lata',
    at: floor.at(0.46, 0.7, [i % 2 === 1 ? 0.064 : -0.064, 0, i < 2 ? -0.06 : 0.06]),
    yaw: 0.6 + 1.3 * i,
    tint: paints[i],
  }));
}

function crates(floor: Floor, tiers: readonly string[]): Prop[] {
  return several(Math.min(MOST.containers, tiers.length), (i) => ({
    name: 'minicx',
    at: floor.at(0.3 + 0.15 * i, 0.22),
    yaw: 0.08 * (i - 1),
    tint: Object.hasOwn(TIER_TINTS, tiers[i]) ? TIER_TINTS[tiers[i]] : TIER_TINTS.mochila,
  }));
}

/** What every trunk holds. */
function fixtures(floor: Floor): Prop[] {
  const { middle, boardY, wallTop, scale, box } = floor;
  const [, , lampZ] = floor.at(0, 0.32);
  return [
    { name: 'quadro', at: [middle, boardY, box.z0 + 0.008], yaw: Math.PI },
    { name: 'extintor', at: floor.at(0.14, 0.2), yaw: 0.04 },
    { name: 'triangulo', at: floor.at(0.86, 0, [0, 0, 0.03]), yaw: 0.05, pitch: -0.2 },
    { name: 'lampada', at: [box.x0 + 0.008, wallTop - 0.04, lampZ], yaw: -Math.PI / 2, scale: Math.max(0.8, scale) },
  ];
}

function collection(floor: Floor, { parts, neon, plate, extras }: TrunkStuff): Prop[] {
  const props: Prop[] = [
    parts > 0
      ? { name: 'caixa', at: floor.at(0.7, 0.6), yaw: -0.14 }
      : { name: 'ferramentas', at: floor.at(0.7, 0.6), yaw: -0.1 },
  ];
  if (neon !== null) props.push({ name: 'neon', at: floor.at(0.86, 0.27), yaw: 0.4, tint: neon });
  if (plate) props.push({ name: 'placa', at: floor.at(1, 0.66, [-0.022, 0, 0]), yaw: -Math.PI / 2, roll: -0.26 });
  if (extras > 0) props.push({ name: 'trofeu', at: floor.at(0.9, 0.8), yaw: -0.3 });
  return props;
}

/** What lies where. A thing that is not owned makes room for a plain one. */
export function arrangeProps(stuff: TrunkStuff, box: TrunkBox, low: boolean): TrunkScene {
  const floor = new Floor(box);
  const [partsX, partsY, partsZ] = floor.at(0.7, 0.6);
  return {
    scale: floor.scale,
    props: [
      ...fixtures(floor),
      ...keys(floor, Math.min(low ? MOST.keysLow : MOST.keys, Math.max(1, stuff.cars))),
      ...rims(floor, stuff.rims),
      ...cans(floor, stuff.paints),
      ...crates(floor, stuff.containers),
      ...collection(floor, stuff),
    ],
    zones: {
      carros: [floor.middle, floor.boardY - 0.03, box.z0 + 0.05],
      pecas: [partsX, partsY + (stuff.parts > 0 ? 0.1 * floor.scale : 0.05), partsZ],
      extras: floor.at(0.9, 0.8, [0, 0.07, 0]),
      visual: floor.at(0.32, 0.58, [0, 0.08, 0]),
    },
  };
}

function placedPiece({ geo, glow, tint }: TrunkTemplate, matrix: Matrix4, colour: number | undefined): BufferGeometry {
  const piece = geo.clone().applyMatrix4(matrix);
  const { color } = piece.attributes;
  const { r, g, b } = new Color(tint && colour !== undefined ? colour : 0xffffff).multiplyScalar(glow ? GLOW_GAIN : 1);
  for (let n = 0; n < color.count; n++) color.setXYZ(n, color.getX(n) * r, color.getY(n) * g, color.getZ(n) * b);
  return piece;
}

/** What is lit, or else what glows, as one geometry. A model that the file lacks leaves its place empty. */
export function mergeProps({ props, scale }: TrunkScene, models: TrunkTemplates, glow: boolean): BufferGeometry | null {
  const pieces = props.flatMap(({ name, at, yaw = 0, pitch = 0, roll = 0, tint, scale: own = scale }) => {
    // The turns follow one another about the trunk's axes: first yaw, then pitch, then roll.
    const turn = new Quaternion().setFromEuler(new Euler(pitch, yaw, roll, 'ZXY'));
    const matrix = new Matrix4().compose(new Vector3(...at), turn, new Vector3().setScalar(own));
    const templates = models.get(name) ?? [];
    return templates.filter((one) => one.glow === glow).map((one) => placedPiece(one, matrix, tint));
  });
  return pieces.length > 0 ? mergeGeometries(pieces) : null;
}
