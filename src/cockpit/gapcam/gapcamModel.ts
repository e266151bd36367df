/** The pole camera as an object: the parts of its model file, put together on a mount and merged into three meshes. */
import { type BufferGeometry, Group, Matrix4, Mesh, Object3D, Quaternion, Vector3 } from 'three';
import { disposeModel, loadModel, mergePieces, plainPiece } from '@/render/stage/modelFiles';
import { addPmat, PLAIN_PAINT } from '@/render/surfaces/pmatMaterial';
import type { CupSeat, GapcamMount } from './gapcamMount';
import { gapcamMaterial, gapcamThemeMaterial } from './gapcamThemes';

/** The nodes of the model file. */
const NODES = {
  cup: 'gc_cup',
  arm: 'gc_arm',
  hub: 'gc_hub',
  poleLow: 'gc_pole_lo',
  collar: 'gc_collar',
  poleHigh: 'gc_pole_hi',
  head: 'gc_head',
  farPole: 'lo_pole',
  farHead: 'lo_head',
  farHub: 'lo_hub',
} as const;
type PartName = keyof typeof NODES;
export type GapcamParts = Readonly<Record<PartName, BufferGeometry>>;

const LAYOUT = { position: [0, 0, 0], color: [1, 1, 1], pmat: PLAIN_PAINT } as const;
const UP = new Vector3(0, 1, 0);
const NO_TURN = new Quaternion();

const CUP_TOP_M = 0.044;
const RIM = { radiusM: 0.034, underHubM: 0.004 } as const;
/** Where the arm of a cup goes that stands right under the hub. */
const ARM_ANGLES = [210, 330, 90].map((degrees) => (degrees * Math.PI) / 180);
/** Shares of the pole: where the collar sits, and how the two tubes overlap in it. */
const TUBES = { low: 0.56, collar: 0.555, highFrom: 0.54, high: 0.46 } as const;
const HEAD_SINKS_M = 0.006;
const HIGH_ENDS_M = 0.004;
const FAR_HUB_Y = -0.03;
const EYE_OVER_TIP_M = 0.13;

function partOf(file: Object3D, name: string): BufferGeometry {
  const node = file.getObjectByName(name);
  if (!(node instanceof Mesh)) throw new Error(`gapcam: falta ${name}`);
  addPmat(node.geometry);
  return plainPiece(node.geometry, LAYOUT);
}

export async function loadParts(url: string): Promise<GapcamParts> {
  const file = await loadModel(url);
  const parts = Object.entries(NODES).map(([part, name]) => [part, partOf(file, name)]);
  disposeModel(file);
  return Object.fromEntries(parts) as GapcamParts;
}

/** One pole camera on one car. */
export class GapcamInst {
  readonly root = Object.assign(new Group(), { name: 'gapcam' });
  readonly base: Mesh;
  /** Turns about the pole's foot, and holds the pole with the camera, near and far. */
  readonly boom = new Group();
  readonly boomNear: Mesh;
  readonly boomFar: Mesh;
  /** Where the camera sees from. */
  readonly eye = new Object3D();
  /** The boom's rotation at rest: it turns the up axis along the pole. */
  readonly rest: Quaternion;
  /** 0 shows all of it, 1 the far boom alone, 2 nothing. */
  lod: 0 | 1 | 2 = 0;
  /** Seconds, the pitch and roll of the swing, and their speeds. */
  readonly sw = { t: 0, p: 0, r: 0, vp: 0, vr: 0 };
  /** Part of the next particle. */
  fxAcc = 0;

  constructor(
    parts: GapcamParts,
    readonly mount: GapcamMount,
    readonly code: string,
    /** The skin's code, or nothing. */
    readonly tema: string,
  ) {
    const { dir, len, poleStart } = mount;
    this.rest = new Quaternion().setFromUnitVectors(UP, dir);
    const level = this.rest.clone().invert();
    const skin = gapcamThemeMaterial(tema);
    this.base = meshOf('gapcam_base', basePieces(parts, mount), skin);
    this.boomNear = meshOf('gapcam_boom', nearPieces(parts, len, level), skin);
    this.boomFar = meshOf('gapcam_far', farPieces(parts, len, level), gapcamMaterial());
    this.boomFar.visible = false;

    this.boom.position.copy(poleStart);
    this.boom.quaternion.copy(this.rest);
    this.eye.position.set(0, EYE_OVER_TIP_M, 0).applyQuaternion(level).y += len;
    this.root.add(this.base, this.boom.add(this.boomNear, this.boomFar, this.eye));
  }
}

function meshOf(name: string, pieces: readonly BufferGeometry[], material: Mesh['material']): Mesh {
  return Object.assign(new Mesh(mergePieces(pieces), material), { name });
}

/** A copy of a part, where it belongs. `length` stretches what is a metre long. */
function placed(part: BufferGeometry, at: Vector3, turn = NO_TURN, length = 1): BufferGeometry {
  return plainPiece(part, LAYOUT, new Matrix4().compose(at, turn, new Vector3(1, length, 1)));
}

const upwards = (y: number) => new Vector3(0, y, 0);

function armOf(parts: GapcamParts, { pos, quat }: CupSeat, hub: Vector3, index: number): BufferGeometry {
  const start = upwards(CUP_TOP_M).applyQuaternion(quat).add(pos);
  const outwards = new Vector3(pos.x - hub.x, 0, pos.z - hub.z);
  if (outwards.lengthSq() < 1e-8) outwards.set(Math.cos(ARM_ANGLES[index]), 0, Math.sin(ARM_ANGLES[index]));
  const rim = outwards.setLength(RIM.radiusM).add(hub);
  rim.y -= RIM.underHubM;
  const along = rim.sub(start);
  const length = along.length();
  return placed(parts.arm, start, new Quaternion().setFromUnitVectors(UP, along.normalize()), length);
}

function basePieces(parts: GapcamParts, { cups, hub, dir }: GapcamMount): BufferGeometry[] {
  const turn = new Quaternion().setFromAxisAngle(UP, Math.atan2(dir.x, dir.z));
  const feet = cups.flatMap((cup, index) => [placed(parts.cup, cup.pos, cup.quat), armOf(parts, cup, hub, index)]);
  return [...feet, placed(parts.hub, hub, turn)];
}

/** The camera stays level with the car, whatever the pole's slope. */
function nearPieces(parts: GapcamParts, len: number, level: Quaternion): BufferGeometry[] {
  return [
    placed(parts.poleLow, upwards(0), NO_TURN, TUBES.low * len),
    placed(parts.collar, upwards(TUBES.collar * len)),
    placed(parts.poleHigh, upwards(TUBES.highFrom * len), NO_TURN, TUBES.high * len - HIGH_ENDS_M),
    placed(parts.head, upwards(len - HEAD_SINKS_M), level),
  ];
}

function farPieces(parts: GapcamParts, len: number, level: Quaternion): BufferGeometry[] {
  return [
    placed(parts.farPole, upwards(0), NO_TURN, len),
    placed(parts.farHead, upwards(len - HEAD_SINKS_M), level),
    placed(parts.farHub, upwards(FAR_HUB_Y), level),
  ];
}
