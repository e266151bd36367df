/** Another player's car, as one record that the online room's modules share. `RemoteCars` owns it. */

import type { Group, Sprite } from 'three';
import type { BuiltCar } from '@/cars/build/builtCar';
import type { HazardLamps } from '@/cars/effects/HazardLamps';
import type { CarLook } from '@/cars/look/carLook';
import type { DriftSway } from '@/player/drift/DriftSway';
import type { ExhaustFx } from '@/render/exhaust/ExhaustFx';
import type { RosterEntry } from '../relay/relayRecords';
import type { NameTag } from '../tags/NameTag';
import { RemoteMotion } from './remoteSmoothing';

export type RemoteRunState = 'run' | 'crash' | 'busted' | 'finish' | 'end' | 'out';

/** Its inherited fields are how it moves: `showD` and `showX` follow the reports, `vis` is where it is drawn. */
export class RemoteCar extends RemoteMotion {
  readonly id: number;
  readonly name: string;
  readonly group: Group;
  st: RemoteRunState = 'run';
  /** When it left the run, on the receive clock; −1 while it runs. */
  outAt = -1;
  boosting = false;
  flash = false;
  /** Index into the headlight colours. */
  hc = 0;
  /** How it drifts and burns rubber, its sounds, and what its helicopter does, as its sender packs them. */
  w = 0;
  snd = 0;
  heli = 0;

  /** The quick model first, then the full one. */
  model: BuiltCar;
  /** The quick model, once the full one has taken its place. */
  standIn: BuiltCar | null = null;
  plate: NameTag | null = null;
  tag: Sprite | null = null;
  haz: HazardLamps | null = null;
  drift: DriftSway | null = null;
  /** A full build is still to come. */
  pending = true;
  /** Among the nearest cars, and within sight. */
  listed = true;

  constructor(
    readonly entry: RosterEntry,
    readonly look: CarLook,
    model: BuiltCar,
    readonly exhaust: ExhaustFx,
    group: Group,
    d: number,
    x: number,
  ) {
    super(d, x);
    this.id = entry.id;
    this.name = entry.name;
    this.model = model;
    this.group = group;
  }
}
