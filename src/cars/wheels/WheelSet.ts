/**
 * The four wheels of a car, drawn with one instanced mesh for each piece. The game spins and steers four empty
 * handles, and the instances follow. The set must be a sibling of its handles and keep the identity transform.
 */
import {
  type BufferGeometry,
  DynamicDrawUsage,
  Group,
  InstancedBufferAttribute,
  InstancedMesh,
  type Material,
  Matrix4,
  Mesh,
  type Object3D,
} from 'three';
import { addSharedRef } from '@/cars/geometry/sharing/sharedGeometry';

export interface WheelPiece {
  /** Shared and reference-counted. */
  geo: BufferGeometry;
  mat: Material;
  order: number;
  /** Which wheels draw it: all four, the right ones or the left ones. */
  mode: 'all' | 'R' | 'L';
  /** When set, left wheels show the piece turned around and then by this angle about the axle. */
  turn: number | null;
}

export interface WheelEntry {
  pieces: WheelPiece[];
  calR: Mesh | null;
  calL: Mesh | null;
}

/** One buffer of instance matrices and the meshes that share it. */
interface InstanceList {
  attr: InstancedBufferAttribute;
  /** Indices into the set's handles. */
  idx: number[];
  /** Applied to the left wheels. */
  fix: Matrix4 | null;
  meshes: InstancedMesh[];
}

const MATRIX_SIZE = 16;
const FIRST_TRANSLATION = 12;

const setOfHandle = new WeakMap<Object3D, WheelSet>();
/** The renderer knows a shared geometry by the first stand-in that it drew, and counts it anew once that is collected. */
const firstDrawnAs = new WeakMap<BufferGeometry, object>();
const scratch = new Matrix4();

/** Answers the last element of the instance's matrix that has changed, or −1. */
function storeScratch({ array }: InstancedBufferAttribute, instance: number): number {
  let lastChanged = -1;
  for (let element = 0; element < MATRIX_SIZE; element++) {
    const value = Math.fround(scratch.elements[element]);
    const at = instance * MATRIX_SIZE + element;
    if (array[at] === value) continue;
    array[at] = value;
    lastChanged = element;
  }
  return lastChanged;
}

/**
 * Gives the mesh a stand-in for its shared geometry, so that whoever disposes a car's geometries also frees the
 * instance buffer and gives the reference back, once however often it is called.
 */
function borrowGeometry(mesh: InstancedMesh): void {
  const wheelBase = addSharedRef(mesh.geometry);
  let user: InstancedMesh | null = mesh;
  mesh.geometry = Object.assign(Object.create(wheelBase) as BufferGeometry, {
    wheelBase,
    // The renderer listens for the disposal of what it draws, and it is the shared geometry that is disposed.
    addEventListener(type: 'dispose', listener: () => void) {
      firstDrawnAs.set(wheelBase, this);
      wheelBase.addEventListener(type, listener);
    },
    dispose() {
      if (!user) return;
      user.dispose();
      user = null;
      wheelBase.dispose();
    },
  });
}

export class WheelSet extends Group {
  readonly isWheelSet = true;
  override name = 'wheelSet';
  private readonly hs: { h: Group; side: number }[] = [];
  private readonly lists: InstanceList[] = [];
  private readonly proxyCache = new Map<InstancedMesh, Mesh[]>();

  constructor(private readonly entry: WheelEntry) {
    super();
  }

  /** A new handle for the caller to place. Until `finish`, `userData.caliper` holds a caliper for that side, if any. */
  handle(side: number): Group {
    const h = new Group();
    const caliper = side > 0 ? this.entry.calR : this.entry.calL;
    if (caliper) h.userData.caliper = caliper.clone();
    this.hs.push({ h, side });
    setOfHandle.set(h, this);
    return h;
  }

  /** Creates the meshes, once all handles exist. */
  finish(): void {
    for (const { h } of this.hs) delete h.userData.caliper;
    const listsByUse = new Map<string, InstanceList>();
    for (const piece of this.entry.pieces) {
      const use = `${piece.mode}:${piece.turn}`;
      const list = listsByUse.get(use) ?? this.instanceListFor(piece);
      if (list.idx.length === 0) continue;
      listsByUse.set(use, list);
      this.addPiece(piece, list);
    }
    this.lists.push(...listsByUse.values());
    this.sync(true);
  }

  /** Copies the handles' transforms into the instance buffers, which are uploaded only when something moved. */
  sync(force = false): void {
    for (let l = 0; l < this.lists.length; l++) {
      const { attr, idx, fix, meshes } = this.lists[l];
      let changed = force;
      let moved = force;
      for (let instance = 0; instance < idx.length; instance++) {
        const { h, side } = this.hs[idx[instance]];
        scratch.compose(h.position, h.quaternion, h.scale);
        if (fix && side < 0) scratch.multiply(fix);
        const lastChanged = storeScratch(attr, instance);
        changed ||= lastChanged >= 0;
        moved ||= lastChanged >= FIRST_TRANSLATION;
      }
      if (changed) attr.needsUpdate = true;
      if (moved) for (let m = 0; m < meshes.length; m++) meshes[m].computeBoundingSphere();
    }
  }

  override updateMatrixWorld(force?: boolean): void {
    this.sync();
    super.updateMatrixWorld(force);
  }

  private instanceListFor({ mode, turn }: WheelPiece): InstanceList {
    const idx = this.hs.flatMap(({ side }, i) => (mode === 'all' || side > 0 === (mode === 'R') ? [i] : []));
    const attr = new InstancedBufferAttribute(new Float32Array(MATRIX_SIZE * idx.length), MATRIX_SIZE);
    attr.setUsage(DynamicDrawUsage);
    const fix = turn === null ? null : new Matrix4().makeScale(-1, 1, -1).multiply(new Matrix4().makeRotationX(turn));
    return { attr, idx, fix, meshes: [] };
  }

  private addPiece({ geo, mat, order }: WheelPiece, list: InstanceList): void {
    const mesh = new InstancedMesh(geo, mat, list.idx.length);
    mesh.name = 'wheels';
    mesh.renderOrder = order;
    mesh.instanceMatrix = list.attr;
    mesh.userData.batchProxies = () => this.proxies(mesh, geo);
    borrowGeometry(mesh);
    list.meshes.push(mesh);
    this.add(mesh);
  }

  /** One ordinary mesh for each wheel, for the batcher and for other code that cannot read instances. */
  private proxies(mesh: InstancedMesh, geometry: BufferGeometry): Mesh[] {
    let proxies = this.proxyCache.get(mesh);
    if (!proxies) {
      proxies = [];
      for (let instance = 0; instance < mesh.count; instance++) {
        const proxy = new Mesh(geometry, mesh.material);
        proxy.matrixAutoUpdate = false;
        proxy.matrixWorldAutoUpdate = false;
        proxy.parent = mesh;
        proxy.userData.owner = mesh;
        proxies.push(proxy);
      }
      this.proxyCache.set(mesh, proxies);
    }
    for (let instance = 0; instance < proxies.length; instance++) {
      const proxy = proxies[instance];
      proxy.material = mesh.material;
      proxy.renderOrder = mesh.renderOrder;
      mesh.getMatrixAt(instance, proxy.matrix);
      proxy.matrixWorld.multiplyMatrices(mesh.matrixWorld, proxy.matrix);
    }
    return proxies;
  }
}

/** The set that draws these wheel handles, or null when they are ordinary wheels. */
export function wheelSetOf(wheels: readonly Object3D[]): WheelSet | null {
  return setOfHandle.get(wheels[0]) ?? null;
}
