/**
 * The drivers of a race in which nobody can be hit, as in a tournament. There may be 200 of them, and the relay reports
 * only the nearest: a car is there while it is reported. All wear one pale, see-through material.
 */
import { MeshBasicMaterial } from 'three';
import { once } from '@/base/loading/once';
import type { BuiltCar } from '@/cars/build/builtCar';
import { meshesUnder } from '@/cars/geometry/vertexBuffers';
import type { RosterEntry } from '../relay/relayRecords';
import type { NameTag } from '../tags/NameTag';

const MOST_PLATES = 32;

const ghostMaterial = once(
  () => new MeshBasicMaterial({ color: '#9fd8ff', transparent: true, opacity: 0.26, depthWrite: false }),
);

export class GhostField {
  /** The other cars of this match are ghosts. */
  on = false;
  /** Every other driver of it, by id. */
  readonly roster = new Map<number, RosterEntry>();
  /** Names are slow to letter, and the same drivers come and go. The oldest stands first. */
  private readonly plates = new Map<number, NameTag>();

  keepPlate(id: number, plate: NameTag): void {
    plate.hide();
    this.plates.set(id, plate);
    if (this.plates.size <= MOST_PLATES) return;
    const [[oldest, dropped]] = this.plates;
    this.plates.delete(oldest);
    dropped.dispose();
  }

  takePlate(id: number): NameTag | undefined {
    const plate = this.plates.get(id);
    this.plates.delete(id);
    return plate;
  }

  clear(): void {
    this.roster.clear();
    for (const plate of this.plates.values()) plate.dispose();
    this.plates.clear();
  }
}

export function dressGhost({ group, glow, reflection }: BuiltCar): void {
  for (const mesh of meshesUnder(group)) if (mesh !== glow && mesh !== reflection) mesh.material = ghostMaterial();
}
