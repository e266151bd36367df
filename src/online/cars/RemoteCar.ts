/** Another player's car, as one record that the online room's modules share. `RemoteCars` owns it. */
import { Group } from 'three';
import type { BuiltCar } from '@/cars/build/builtCar';
import type { CarLook } from '@/cars/look/carLook';
import type { DriftSway } from '@/player/drift/DriftSway';
import type { KitSmoke } from '@/render/effects/smoke/KitSmoke';
import type { ExhaustFx } from '@/render/exhaust/ExhaustFx';
import type { TrailFx } from '@/render/trails/TrailFx';
import type { RosterEntry } from '../relay/relayRecords';
import { GlitchName } from '../tags/GlitchName';
import type { NameTag } from '../tags/NameTag';
import { CarFade } from './fades/CarFade';
import { RemoteLights } from './look/remoteLights';
import { RemoteMotion } from './motion/remoteSmoothing';

export type RemoteRunState = 'run' | 'crash' | 'busted' | 'finish' | 'end' | 'out';

/** Its inherited fields are how it moves: `showD` and `showX` follow the reports, `vis` is where it is drawn. */
export class RemoteCar extends RemoteMotion {
  readonly id: number;
  readonly name: string;
  /** The name as friends and party members are listed. */
  readonly nameKey: string;
  /** Whether the car still runs, or how its race ended. */
  st: RemoteRunState = 'run';
  /** When it left the run, on the receive clock; −1 while it runs. */
  outAt = -1;
  boosting = false;
  flash = false;
  /** The headlights' colour, as its place in the list of colours. */
  hc = 0;
  /** How the car drifts and burns its tyres, packed by `burnWire`. */
  w = 0;
  /** How the engine sounds, packed by `soundWire`. */
  snd = 0;
  /** How hard the helicopter is after the car, 0 to 3. */
  heli = 0;

  /** The quick model, once the full one has taken its place. From afar it stands in again. */
  standIn: BuiltCar | null = null;
  /** A full build is still to come. */
  pending = true;
  /** The car wears the cheap materials that the traffic wears, and is drawn with it. */
  lite = true;
  /** All that stands where the car is. */
  readonly group = new Group();
  readonly lights: RemoteLights;
  trail: TrailFx | null = null;
  /** The smoke that rises from the bonnet where the look's engine kit has it. */
  smoke: KitSmoke | null = null;
  readonly fade = new CarFade();
  /** What the plate shows in place of the name. */
  readonly glitch: GlitchName | null;

  /** Among the nearest cars and within sight; and one of those that are drawn. */
  listed = true;
  drawn = false;
  drift: DriftSway | null = null;
  /** The car burnt nitro in the last frame. */
  wasBoosting = false;
  /** How the traffic sees it. */
  readonly obstacle = { x: 0, z: 0, speed: 0, build: { width: 0, length: 0 } };

  constructor(
    readonly entry: RosterEntry,
    readonly look: CarLook,
    /** The quick model first, then the full one. */
    public model: BuiltCar,
    public exhaust: ExhaustFx,
    readonly plate: NameTag,
    d: number,
    x: number,
  ) {
    super(d, x);
    this.id = entry.id;
    this.name = entry.name;
    this.nameKey = entry.name.toLowerCase();
    this.glitch = entry.gn ? new GlitchName(entry.name) : null;
    this.lights = new RemoteLights(entry.id, look, model);
  }
}
