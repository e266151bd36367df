/**
 * The event on every player's horizon: once somebody's run has passed 500 km, a golden rock breaks out of the ground far
 * ahead. It grows with that run, and ends with it. One scene exists for the life of the page; what it shows follows from
 * `e5State`.
 */
import { type PerspectiveCamera, type Scene, Vector3 } from 'three';
import { seededRandom } from '@/base/seededGenerators';
import { isCalm } from '@/shell/a11y/a11yState';
import type { WorldEventSound } from '@/sound/cues/sceneCues';
import { E5_RUN, type E5State } from '../event500Records';
import { e5State } from '../event500State';
import { CrystalRock } from './crystalRock';
import { Crystals, finishGrowing, growCrystals, resetCrystals, sproutTo } from './crystals';
import { flushSound, type QueuedCue } from './cues';
import { atmoTarget, GoldenNight, setAtmo } from './goldenNight';
import { facetMaterial } from './goldMaterials';
import { clamp01 } from './goldShapes';
import { updateLabel } from './label';
import { EventOverlay, hideOverlay, updateBanner, updateToast } from './overlay';
import { clearParticles, EventParticles, stepParticles } from './particles';
import { go, phaseTime, playPhase, RockPose, type ScenePhase } from './phases';
import { lookThrough, placeScene } from './placement';
import { crackle, showRock, sunkOf, topOf } from './rockLook';
import { type Prepare, startWarm, WarmUp, warmStep } from './warmUp';

const SEED = 500;
/** With the leader's way from 500 to 1,000 km. */
const GROWS_BY = 1.35;
const GROWS_PER_S = 2;
/** The last fifth of that way. */
const FINALE_FROM = 0.8;
const LABEL_HEIGHT = { least: 140, leastRise: 0.25 } as const;

const progressAt = (distance: number): number => clamp01((distance - E5_RUN.fromM) / (E5_RUN.toM - E5_RUN.fromM));

export class Evento500Scene {
  phase: ScenePhase = 'off';
  /** Seconds of the phase, and of all races. */
  pt = 0;
  time = 0;
  /** Radians of the rock's heartbeat. */
  beat = 0;
  /** The event as it was last seen in a race. */
  lastD: number = E5_RUN.fromM;
  lastN = '';
  lastMore = 0;
  /** The rock's size, which follows the leader's distance. */
  grow = 1;
  /** Sparks that are due, in parts of one. */
  crackle = 0;
  /** What happens once in a phase has happened. */
  boomed = false;
  /** Ticks of the countdown that were played. */
  tickN = 0;
  /** A showing that has ended does not begin again for the same runner and state. */
  readonly doneKey = { n: '', st: '' };
  /** The event was on while the player was elsewhere, so they find the rock standing. */
  seenOutside = false;
  inRace = false;
  readonly sndQ: QueuedCue[] = [];

  /** The camera's place and heading, and the heading that the rock follows; NaN until it has stood somewhere. */
  readonly eye = new Vector3();
  heading = 0;
  yawS = Number.NaN;
  /** Makes a tall rock fit the view. */
  fit = 1;
  /** Nothing shakes, flashes or bobs. */
  calm = false;

  /** Serves the build, and every choice later on. */
  readonly r = seededRandom(SEED);
  /** Shared by all that is solid, so that it brightens as one. */
  readonly rockMat = facetMaterial();
  readonly crystals: Crystals;
  readonly rock: CrystalRock;
  readonly particles: EventParticles;
  readonly night: GoldenNight;
  readonly overlay = new EventOverlay();
  readonly pose = new RockPose();
  readonly warm = new WarmUp();

  constructor(
    scene: Scene,
    /** Fewer facets, crystals and sparks. */
    readonly low: boolean,
    readonly sound: (cue: WorldEventSound, strength: number) => void = () => {},
    /** Turns the game's sky gold, or back. */
    readonly skyHook: (on: boolean) => void = () => {},
  ) {
    this.crystals = new Crystals(this.rockMat, low, this.r);
    this.rock = new CrystalRock(this.rockMat, low, this.r);
    this.particles = new EventParticles(this.rockMat, low);
    this.night = new GoldenNight(this.rockMat, low);
    const { debris, sp, dust } = this.particles;
    this.rock.body.add(this.crystals.crys);
    this.rock.root.add(debris, sp.points, ...dust.map(({ s }) => s));
    scene.add(this.rock.root, this.night.atmo);
  }

  /** Compiles everything in good time. */
  startWarm(prepare: Prepare): void {
    startWarm(this, prepare);
  }

  /** One step of the game. `dt` is 0 while it is paused. */
  update(dt: number, camera: PerspectiveCamera, inRace = true, groundY?: number): void {
    if (warmStep(this, camera)) return;
    const reported = e5State();
    updateToast(this.overlay, reported, inRace);
    if (!inRace) {
      waitOutside(this, reported);
      return;
    }
    this.inRace = true;
    this.calm = isCalm();
    this.time += dt;
    flushSound(this);
    lookThrough(this, camera);
    const state = unlessDone(this, reported);
    if (!followState(this, state)) {
      if (this.phase === 'off') setAtmo(this, 0, dt);
      return;
    }
    showEvent(this, dt, camera, groundY);
    if (this.pose.finished) endShowing(this, state);
  }
}

/** Also remembers that the event is on: the next race finds the rock standing. */
function waitOutside(scene: Evento500Scene, state: Readonly<E5State> | null): void {
  if (scene.inRace || scene.phase !== 'off') hide(scene, null);
  scene.inRace = false;
  if (!state) scene.seenOutside = false;
  else if (state.st === 'live') scene.seenOutside = true;
  setAtmo(scene, 0, 0, true);
}

/** Nothing, for a showing that has been played to its end. */
function unlessDone({ doneKey }: Evento500Scene, state: Readonly<E5State> | null): Readonly<E5State> | null {
  if (!state || state.st === 'live') {
    doneKey.n = doneKey.st = '';
    return state;
  }
  return state.n === doneKey.n && state.st === doneKey.st ? null : state;
}

/** Begins, changes or ends the showing as the event does. Answers whether there is anything to show. */
function followState(scene: Evento500Scene, state: Readonly<E5State> | null): boolean {
  if (scene.phase === 'off') {
    if (!state || state.st === 'end') return false;
    start(scene, state);
  }
  if (state) {
    scene.lastD = state.d;
    scene.lastN = state.n;
    scene.lastMore = state.more;
  }
  if (state?.st === 'boom') {
    if (scene.phase !== 'boom') go(scene, 'boom');
  } else if (state?.st !== 'live' && scene.phase !== 'boom' && scene.phase !== 'crumble') {
    if (scene.phase === 'count') {
      hide(scene, state);
      return false;
    }
    go(scene, 'crumble');
  }
  return true;
}

function start(scene: Evento500Scene, { st, d }: Readonly<E5State>): void {
  scene.phase = st === 'boom' ? 'boom' : 'count';
  scene.pt = scene.tickN = 0;
  scene.boomed = false;
  scene.grow = 1 + GROWS_BY * progressAt(d);
  scene.yawS = Number.NaN;
  scene.overlay.shownD = d;
  scene.rock.root.visible = true;
  resetCrystals(scene.crystals);
  if (scene.seenOutside && st === 'live') {
    go(scene, 'live');
    sproutTo(scene, d, 'quietly');
    finishGrowing(scene.crystals);
  }
  scene.seenOutside = false;
}

function showEvent(scene: Evento500Scene, dt: number, camera: PerspectiveCamera, groundY?: number): void {
  const eventDt = phaseTime(scene, dt);
  const progress = progressAt(scene.lastD);
  const finale = clamp01((progress - FINALE_FROM) / (1 - FINALE_FROM));
  scene.pt += eventDt;
  scene.grow += (1 + GROWS_BY * progress - scene.grow) * Math.min(1, GROWS_PER_S * dt);
  playPhase(scene, dt, progress);
  showRock(scene, dt, progress, finale);
  growCrystals(scene, dt);
  crackle(scene, dt, finale);
  stepParticles(scene, eventDt);
  placeScene(scene, dt, camera, groundY);
  setAtmo(scene, atmoTarget(scene), dt);
  if (scene.pose.finished) return;
  const risen = Math.min(1, Math.max(scene.pose.rise, LABEL_HEIGHT.leastRise));
  updateLabel(scene, dt, camera, Math.max(LABEL_HEIGHT.least, topOf(scene) * risen - sunkOf(scene)));
  updateBanner(scene.overlay, dt);
}

function endShowing(scene: Evento500Scene, state: Readonly<E5State> | null): void {
  scene.doneKey.n = state?.n ?? '';
  scene.doneKey.st = state?.st ?? '';
  hide(scene, state);
}

/** Sounds that still wait are heard when the next race begins. */
function hide(scene: Evento500Scene, state: Readonly<E5State> | null): void {
  scene.phase = 'off';
  scene.rock.root.visible = false;
  clearParticles(scene.particles);
  hideOverlay(scene.overlay);
  if (!state || state.st === 'live') return;
  scene.doneKey.n = state.n;
  scene.doneKey.st = state.st;
}
