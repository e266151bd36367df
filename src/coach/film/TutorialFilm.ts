/**
 * The film around the first run: an opening in which a speed camera sets the police on the player, slow motion while
 * the coach teaches, and a closing at the tunnel. This is its clock and its phases; `filmDirection` holds the camera.
 */
import type { Object3D, Vector3Like } from 'three';
import type { GameState } from '@/core/gameStates';
import { registerTexts, trHtml } from '@/shell/text/texts';
import { laneX } from '@/track/tuning';
import { dodgeLane, type RoadView, steerToward } from '../coachAssist';
import { easeTimeFactor } from '../timeFactor';
import { clearCaption, FilmOverlay, fadeToBlack, reveal, setCinemaLook, setClimax, showCaption } from './FilmOverlay';
import { buildProps, disposeProps, type FilmProps } from './filmScene';
import { FILM } from './filmScript';
import { FilmCamera, type Shot } from './filmShots';

registerTexts({
  'film.road': '<small>23h47</small>Rodovia Aurora',
  'film.lost': 'Despistou!<small>O túnel cortou a visão do helicóptero</small>',
});

export interface FilmHost {
  /** Puts an object into the scene, and has its shaders compiled before it is seen. */
  stage(object: Object3D): void;
  heliPos(): Vector3Like | null;
  setPitch(pitch: number): void;
  /** How far away the world sounds, 0 to 1. */
  setFar(far: number): void;
  shake(amount: number): void;
  onFlee(): void;
  onSkip(): void;
  onExitDone(): void;
}

/** Time factors. */
const SLOW = { exit: 0.35, pulse: 0.3, demo: 0.6 } as const;
const EASING = { slowing: 7, speeding: 3.2, snap: 0.004 } as const;
const PULSE_S = 1.15;
const PITCH_FOLLOWS = 0.45;
/** The fade to black is given this long before a skipped closing ends. */
const SKIP_FADE_MS = 220;
/** On a slow phone its button is there before anybody has seen it, and would take the second tap on the start. */
const SKIP_FROM_S = 1;
export const NOT_YET = -1;

/** One showing of the film. */
class Take {
  /** Real seconds of running since the phase began, and since the film did. */
  t = 0;
  clock = 0;
  /** The time factor. */
  k = 1;
  /** Seconds left of the slow motion that opens a lesson. */
  pulse = 0;
  demo = false;
  /** The times at which the slow motion and the flight began. */
  slowFrom = NOT_YET;
  fledAt = NOT_YET;
  radarHit = false;
  ended = false;
  shot: Shot | null = null;
  dodgeGoal: number | null = null;
}

export class TutorialFilm {
  phase: 'off' | 'intro' | 'play' | 'exit' = 'off';
  take = new Take();
  /** Where on the road the tunnel begins, once the coach has asked for it. */
  tunnelAt = NOT_YET;
  /** The volume of the parked cars' sirens; negative while they are silent. */
  sirenVol = -1;
  readonly cam = new FilmCamera();
  props: FilmProps | null = null;
  /** The hills over the tunnel, while the last shot looks down on them. */
  ridge: Object3D | null = null;
  private madeOverlay: FilmOverlay | null = null;

  constructor(readonly host: FilmHost) {}

  /** Most pages never show the film, and never make this. */
  get overlay(): FilmOverlay {
    this.madeOverlay ??= new FilmOverlay(() => this.take.t >= SKIP_FROM_S && this.host.onSkip());
    return this.madeOverlay;
  }
  get active(): boolean {
    return this.phase !== 'off';
  }
  /** The film has the camera and the wheel. */
  get cinema(): boolean {
    return this.phase === 'intro' || this.phase === 'exit';
  }
  /** The police have not set off yet. */
  get holdChase(): boolean {
    return this.phase === 'intro' && this.take.fledAt === NOT_YET;
  }
  /** The camera stands close in front of the car. */
  get facesHeadlights(): boolean {
    return this.phase === 'intro' && (this.take.shot === 'hero' || this.take.shot === 'rear');
  }
  get trafficScale(): number {
    return this.cinema ? 0 : 1;
  }
}

export function beginFilm(film: TutorialFilm, withIntro: boolean): void {
  stopFilm(film);
  film.phase = withIntro ? 'intro' : 'play';
  if (!withIntro) return;
  film.props = buildProps();
  film.host.stage(film.props.group);
  setCinemaLook(film.overlay, true);
  showCaption(film.overlay, 'road', trHtml('film.road'));
}

export function stopFilm(film: TutorialFilm): void {
  if (!film.active) return;
  const { host, overlay } = film;
  film.phase = 'off';
  film.take = new Take();
  film.tunnelAt = NOT_YET;
  film.sirenVol = -1;
  host.setPitch(1);
  host.setFar(0);
  dropProps(film);
  film.ridge?.removeFromParent();
  film.ridge = null;
  setClimax(overlay, 0);
  setCinemaLook(overlay, false);
  clearCaption(overlay);
  reveal(overlay);
}

export function dropProps(film: TutorialFilm): void {
  if (film.props) disposeProps(film.props);
  film.props = null;
}

/** A lesson begins, or its demonstration: time slows, so that the sign can be read. */
export function slowForLesson({ phase, take }: TutorialFilm, demo: boolean): void {
  if (phase !== 'play') return;
  take.demo = demo;
  if (!demo) take.pulse = PULSE_S;
}

/** A player who is driving is not kept waiting. */
export function releaseFilm({ take }: TutorialFilm): void {
  take.pulse = 0;
  take.demo = false;
}

export function exitFilm(film: TutorialFilm): void {
  if (film.phase !== 'play') return;
  film.phase = 'exit';
  film.take.t = 0;
  film.take.shot = null;
  setCinemaLook(film.overlay, true);
  showCaption(film.overlay, 'esc', trHtml('film.lost'));
}

export function skipExit(film: TutorialFilm): void {
  const { take } = film;
  if (film.phase !== 'exit' || take.ended) return;
  take.ended = true;
  fadeToBlack(film.overlay, true);
  setTimeout(() => film.take === take && film.host.onExitDone(), SKIP_FADE_MS);
}

/** How far the slow motion past the police has come: 0 before it, 1 after it. */
export function slowProgress({ take }: TutorialFilm): number {
  return take.slowFrom === NOT_YET ? 0 : Math.min(1, (take.t - take.slowFrom) / FILM.slowS);
}

/** Once a frame, with its real length. Answers the factor by which the game's time passes. */
export function filmWarp(film: TutorialFilm, state: GameState, dt: number): number {
  const { take } = film;
  if (!film.active || state !== 'running') return 1;
  take.t += dt;
  take.clock += dt;
  take.pulse = Math.max(0, take.pulse - dt);

  const target = wantedFactor(film);
  const rate = target < take.k ? EASING.slowing : EASING.speeding;
  // The flight is a jolt: it does not ease out of the slow motion.
  const jolts = film.phase === 'intro' && target === 1;
  take.k = jolts ? 1 : easeTimeFactor(take.k, target, rate * dt, EASING.snap);
  film.host.setPitch(1 - (1 - take.k) * PITCH_FOLLOWS);
  if (film.phase === 'exit') runOut(film);
  return take.k;
}

function wantedFactor(film: TutorialFilm): number {
  const { phase, take } = film;
  if (phase === 'intro') return take.slowFrom !== NOT_YET && slowProgress(film) < 1 ? FILM.slowFactor : 1;
  if (phase === 'exit') return SLOW.exit;
  if (take.pulse > 0) return SLOW.pulse;
  return take.demo ? SLOW.demo : 1;
}

function runOut({ take, overlay, host }: TutorialFilm): void {
  if (take.ended || take.t < FILM.blackFromS) return;
  fadeToBlack(overlay);
  take.ended = take.t >= FILM.exitS;
  if (take.ended) host.onExitDone();
}

/** The steering while the film has the wheel. */
export function driveFilm({ phase, take }: TutorialFilm, view: RoadView): number {
  if (phase === 'intro') return steerToward(view.px, laneX(FILM.lane));
  take.dodgeGoal = dodgeLane(view, take.dodgeGoal);
  return steerToward(view.px, laneX(take.dodgeGoal));
}
