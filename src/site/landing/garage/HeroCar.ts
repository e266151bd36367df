/** One car of the landing page's garage: its pieces, and what the visitor has put on it. */
import type { CarPainter, Piece, Triple } from './CarPainter';
import { type CarFile, type CarShape, type Finish, fetchCarFile, type MeshName } from './carFile';

export interface CarEntry {
  src: string;
  rims: Readonly<Record<string, string>>;
  /** By part and option. */
  parts: Readonly<Record<string, Readonly<Record<string, string>>>>;
}

/** What the visitor keeps from car to car. */
export interface Worn {
  tint: string;
  rim: Triple;
}

/** By how much a lowered body sinks. */
export const LOW_M = 0.05;
// biome-ignore format: a table
const TINTS: Readonly<Record<string, Partial<Finish>>> = {
  clear: { colour: [0.023, 0.04, 0.065],      metal: 0.1, rough: 0.04 },
  dark:  { colour: [0.0024, 0.0033, 0.006],   metal: 0.2, rough: 0.05 },
  limo:  { colour: [0.0003, 0.0003, 0.0009],  metal: 0.3, rough: 0.07 },
};
/** How much a paint changes with the angle. */
const SHIMMER: Readonly<Record<string, number>> = { chameleon: 0.85, pearl: 0.22 };

/** Moved to a place, and turned about the axle. */
function placeMatrix([x, y, z]: Triple, spin = 0): Float32Array {
  const [cos, sin] = [Math.cos(spin), Math.sin(spin)];
  return Float32Array.of(1, 0, 0, 0, 0, cos, sin, 0, 0, -sin, cos, 0, x, y, z, 1);
}

export class HeroCar {
  private readonly pieces = new Map<MeshName, Piece>();
  private readonly parts = new Map<string, Piece>();
  private stockWheels: CarFile;
  private readonly body: CarFile;
  /** What the visitor has chosen last in each slot: an older file may still be on its way. */
  private readonly wanted = new Map<string, string>();
  shimmer = 0;
  paint = 'stock';

  constructor(
    private readonly painter: CarPainter,
    private readonly entry: CarEntry,
    private readonly worn: Worn,
    file: CarFile,
  ) {
    this.body = this.stockWheels = file;
    for (const mesh of file.meshes) this.pieces.set(mesh.name, painter.add(file, mesh));
    this.dress();
  }

  get shape(): CarShape {
    const { shape } = this.body.head;
    if (!shape) throw new Error('This file holds no whole car.');
    return shape;
  }

  get pipes(): readonly Triple[] {
    return this.parts.get('exhaust')?.file.head.pipes ?? this.body.head.pipes ?? [];
  }

  /** The pieces and where they stand. */
  *placed(low: boolean, spin: number): Generator<readonly [Piece, Float32Array]> {
    const ground = placeMatrix([0, 0, 0]);
    const sunk = low ? placeMatrix([0, -LOW_M, 0]) : ground;
    const { wheels } = this.shape;
    for (const [number, at] of wheels.entries()) {
      const wheel = this.pieces.get(number % 2 === 0 ? 'wheelLeft' : 'wheelRight');
      if (wheel) yield [wheel, placeMatrix(at, -spin)];
    }
    const calipers = this.pieces.get('calipers');
    if (calipers) yield [calipers, ground];
    for (const part of this.parts.values()) yield [part, sunk];
    const body = this.pieces.get('body');
    if (body) yield [body, sunk];
  }

  setPaint(id: string): void {
    this.paint = id;
    this.shimmer = SHIMMER[id] ?? 0;
    this.dress();
  }

  /** As it left the factory, for the next time that it comes onto the stage. */
  undress(): void {
    for (const slot of this.wanted.keys()) void (slot === 'rim' ? this.setRim('stock') : this.setPart(slot, 'base'));
    this.setPaint('stock');
  }

  /** Gives every piece the colours that are worn now. */
  dress(): void {
    this.recolour('paint', this.body.head.paints?.[this.paint] ?? {});
    this.recolour('glass', TINTS[this.worn.tint]);
    this.recolour('rim', { colour: this.worn.rim });
  }

  async setRim(id: string): Promise<void> {
    this.wanted.set('rim', id);
    const file = id === 'stock' ? this.stockWheels : await fetchCarFile(this.entry.rims[id]);
    if (this.wanted.get('rim') !== id) return;
    for (const mesh of file.meshes) {
      if (!mesh.name.startsWith('wheel')) continue;
      const before = this.pieces.get(mesh.name);
      if (before) this.painter.remove(before);
      this.pieces.set(mesh.name, this.painter.add(file, mesh));
    }
    this.dress();
  }

  async setPart(key: string, option: string): Promise<void> {
    this.wanted.set(key, option);
    const file = option === 'base' ? null : await fetchCarFile(this.entry.parts[key][option]);
    if (this.wanted.get(key) !== option) return;
    if (key === 'caliperColor') {
      const calipers = this.pieces.get('calipers');
      if (calipers) this.painter.recolour(calipers, 'caliper', file?.head.caliper ? { colour: file.head.caliper } : {});
      return;
    }
    const before = this.parts.get(key);
    if (before) this.painter.remove(before);
    this.parts.delete(key);
    if (file) this.parts.set(key, this.painter.add(file, file.meshes[0]));
    this.fitParts();
  }

  /** The body makes room for the parts, and they take its colours. */
  private fitParts(): void {
    const body = this.pieces.get('body');
    const mesh = this.body.meshes.find(({ name }) => name === 'body');
    if (!body || !mesh) return;
    const replaced = new Set(Array.from(this.parts.values(), ({ file }) => Array.from(file.replaces)).flat());
    this.painter.leaveOut(body, mesh.corners, replaced);
    this.dress();
  }

  recolour(role: 'paint' | 'glass' | 'rim', finish: Partial<Finish>): void {
    for (const piece of [...this.pieces.values(), ...this.parts.values()]) this.painter.recolour(piece, role, finish);
  }
}
