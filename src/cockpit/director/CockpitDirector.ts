/**
 * The view from inside the car: which cabin is built, where the driver's eye is, and what hangs on both. This is the
 * state; the operations are functions on it, in `director`, `view` and `interior`. The game loads this module late,
 * and so reaches it through the director's methods alone.
 */
import type { Quaternion, Vector3 } from 'three';
import type { Game } from '@/core/Game';
import type { GameState } from '@/core/gameStates';
import type { CameraOverride } from '@/player/camera/CameraRig';
import type { PoseProvider } from '@/player/camera/mountedCamera';
import type { HornId } from '@/sound/cues/horns';
import { CabinSlot } from '../cabin/CabinSlot';
import { CabinGauges } from '../cabin/cabinUpdate';
import { cockpitChosen } from '../cockpitUse';
import type { RideCrew } from '../crew/rideCrew';
import { pickOfItem } from '../interior/interiorItems';
import type { PassengerAct } from '../passengers/passengerAction';
import { CrewState, OwnDolls, WatchedDolls } from '../people/CrewState';
import { carActionNo, setCrew, setTalking, showCarAction } from '../people/crewActions';
import { BodyFlattener } from '../view/BodyFlattener';
import { GaragePreview, InsideReplay, replayShot } from '../view/cabinShots';
import { CarSpace, WatchedCar } from '../view/carSpace';
import { cockpitPose } from '../view/cockpitPose';
import { FreeLook, installLook } from '../view/freeLook';
import { LookBackView } from '../view/lookBack';
import { CabinMirrors, drawMirrors } from '../view/mirrorPass';
import { SeatAdjustment } from '../view/seatAdjustment';
import { installSteerKeys, WheelTurn } from '../view/wheelTurn';
import type { WindscreenRain } from '../windscreen/WindscreenRain';
import { afterCamera, beforeCamera } from './cockpitFrame';
import type { ExhaustView, SpectateTarget } from './directorRecords';
import { InteriorChoices } from './InteriorChoices';
import { setChoice } from './interiorStore';
import { hornOf } from './interiorStyle';
import { setEnabled } from './switchView';
import { spectate } from './watchFromInside';

export class CockpitDirector implements PoseProvider {
  readonly near = 0.15;

  /** The player has switched the view on. */
  on = cockpitChosen();
  onEnabledChange: (on: boolean) => void = () => {};
  /** The state that the game was in at the last step. */
  lastState: GameState | null = null;
  /** The cabin is seen in this frame. */
  shown = false;
  /** Seconds in which a cabin was seen. */
  time = 0;

  /** The cabin that stands, and the one that is being built. */
  readonly cabin = new CabinSlot();
  /** The player's choices for it. */
  readonly choices = new InteriorChoices();
  readonly car = new CarSpace();
  readonly body = new BodyFlattener();
  readonly gauges = new CabinGauges();
  rain: WindscreenRain | null = null;
  /** The watched car's exhaust, told that the camera is inside. */
  insideOf: ExhaustView | null = null;

  readonly seat = new SeatAdjustment();
  readonly look = new FreeLook();
  readonly back = new LookBackView();
  readonly mirrors = new CabinMirrors(() => drawMirrors(this));
  readonly wheel = new WheelTurn();
  readonly replay = new InsideReplay();
  readonly preview = new GaragePreview();

  /** The other player's car in which the player rides along. */
  readonly watched = new WatchedCar();
  readonly crew = new CrewState();
  readonly own = new OwnDolls();
  readonly watchedDolls = new WatchedDolls();

  /** A rider's eyes stay on the road, so that the rig must turn the view. */
  get ownsLookBack(): boolean {
    return this.watched.spec === null;
  }

  constructor(readonly game: Game) {
    installLook(this);
    installSteerKeys(this);
  }

  /** Before the camera rig's update, and after it. */
  beforeCamera(state: GameState, dt: number): void {
    beforeCamera(this, state, dt);
  }

  afterCamera(dt: number): void {
    afterCamera(this, dt);
  }

  /** For the rig, while this is its `cockpit`. */
  pose(pos: Vector3, rotation: Quaternion, aspect: number): number {
    return cockpitPose(this, pos, rotation, aspect);
  }

  replayShot(): CameraOverride | null {
    return replayShot(this);
  }

  setEnabled(on: boolean): void {
    setEnabled(this, on);
  }

  /** Answers whether the ride can be seen from inside in this frame. `ghost`: the player sits there as one. */
  spectate(target: SpectateTarget | null, ghost = false): boolean {
    return spectate(this, target, ghost);
  }

  setCrew(crew: RideCrew | null, myId = 0): void {
    setCrew(this, crew, myId);
  }

  setTalking(ids: ReadonlySet<number>): void {
    setTalking(this, ids);
  }

  carAction(action: unknown): void {
    showCarAction(this, action);
  }

  carActionNo(act: PassengerAct, seconds: number): void {
    carActionNo(this, act, seconds);
  }

  /** Puts a piece of the shop into a car; nothing for the pack, which holds all of them. */
  furnish(model: string, item: string): void {
    const pick = pickOfItem(item);
    if (pick) setChoice(this, model, pick);
  }

  hornFor(model: string): HornId {
    return hornOf(this, model);
  }
}
