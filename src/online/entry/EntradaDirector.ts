/**
 * What a player sees between the found race and the go: the starting grid, then, in the countdown, a flight over the
 * cars. A touch or a key skips both.
 */
import { type Group, Vector3 } from 'three';
import { clamp } from '@/base/maths';
import type { CarreiraTentativa } from '@/career/race/careerAttempt';
import type { Game } from '@/core/Game';
import type { CameraOverride } from '@/player/camera/CameraRig';
import { bendWithRoad } from '@/render/bend/worldBend';
import { a11yState } from '@/shell/a11y/a11yState';
import type { Side } from '@/track/routeModel';
import type { MatchRecord } from '../relay/relayRecords';
import { EntradaBar } from './EntradaBar';
import { EntradaSplash } from './EntradaSplash';
import { flightSide, flyOver, type Shot } from './entryShots';
import { careerCaptions, type EntryCaptions, matchCaptions, rivalOf } from './entryTexts';
import './entrada.lazy.css';

/** Less time is not worth a splash; and it never outlives the planned start by more than `late`. */
const SPLASH_MS = { least: 450, late: 1500 } as const;
/** In seconds. The flight ends before the go, so that the player has the road in view. */
const FLIGHT = { longest: 2.1, shortest: 0.7, endsBeforeGo: 1 } as const;
/** For how long the bars stay without a flight. */
const STILL_BAR = { endsBeforeGo: 0.6, leastMs: 600, mostMs: 1600 } as const;
const FOV = { lying: 52, upright: 64 } as const;

/** The race that is about to start. */
interface Entry {
  captions: EntryCaptions;
  isCurrent(): boolean;
  /** The car of the one opponent, where there is only one. */
  rivalCar(): { group: Group } | undefined;
}

export class EntradaDirector {
  private phase: 'off' | 'splash' | 'countdown' = 'off';
  private entry: Entry | null = null;
  private skipped = false;
  private splash: EntradaSplash | null = null;
  private bar: EntradaBar | null = null;
  private timer: ReturnType<typeof setTimeout> | undefined;

  /** The countdown when the flight began, and the seconds that it takes; 0 without one. */
  private cd0 = 0;
  private flyDur = 0;
  private side: Side = 1;
  private shot: Shot | null = null;
  private readonly pose: CameraOverride = { pos: new Vector3(), look: new Vector3(), fov: FOV.lying, hard: true };

  constructor(private readonly game: Game) {}

  /** `startsAt`: when the countdown begins, on the page's clock. Free roam has none, and no grid. */
  found(match: MatchRecord, startsAt: number): void {
    this.stop();
    if (match.mode === 'free') return;
    const { online, remotes } = this.game;
    const rival = rivalOf(match);
    this.begin({
      captions: matchCaptions(match),
      isCurrent: () => online.match === match,
      rivalCar: () => (rival > 0 ? remotes.cars.find(({ id }) => id === rival) : undefined),
    });
    const leftMs = startsAt - performance.now();
    if (leftMs >= SPLASH_MS.least) this.splash = new EntradaSplash(match, leftMs, () => this.skip());
    this.timer = setTimeout(() => this.stop(), Math.max(0, leftMs) + SPLASH_MS.late);
  }

  /** A fase of the career: its countdown begins at once. */
  foundFase(attempt: CarreiraTentativa): void {
    this.stop();
    const { careerRun } = this.game;
    const { entradaCars } = attempt.run;
    this.begin({
      captions: careerCaptions(attempt),
      isCurrent: () => careerRun.crStart === attempt,
      rivalCar: () => (entradaCars.length === 1 ? entradaCars[0] : undefined),
    });
  }

  /** In every step, before the camera moves. */
  frame(): void {
    if (this.phase === 'off') return;
    const { state } = this.game;
    if (!this.entry?.isCurrent() || (state !== 'menu' && state !== 'countdown')) this.stop();
    else if (state === 'countdown') this.countdownFrame();
  }

  /** For a pad's press, which does nothing else then. Answers whether the grid was on screen. */
  skipSplash(): boolean {
    const wasShown = this.splash !== null;
    if (wasShown) this.skip();
    return wasShown;
  }

  skip(): void {
    this.skipped = true;
    // While it fades it still takes the touch, which would press what lies under it.
    this.splash?.fadeOut();
    this.splash = null;
    this.clearPage();
  }

  stop(): void {
    if (this.phase === 'off') return;
    this.phase = 'off';
    this.entry = null;
    clearTimeout(this.timer);
    removeEventListener('pointerdown', this.onInput, true);
    removeEventListener('keydown', this.onInput, true);
    this.clearPage();
    const { rig } = this.game;
    if (rig.override === this.pose) rig.override = null;
  }

  private readonly onInput = (event: Event): void => {
    const isKey = event instanceof KeyboardEvent;
    if (isKey && event.repeat) return;
    const wasSplash = this.splash !== null;
    this.skip();
    if (!isKey || !wasSplash) return;
    // Under the grid the focus may be on the way out of the race.
    event.preventDefault();
    event.stopImmediatePropagation();
  };

  private begin(entry: Entry): void {
    this.entry = entry;
    this.skipped = false;
    this.phase = 'splash';
    addEventListener('pointerdown', this.onInput, true);
    addEventListener('keydown', this.onInput, true);
  }

  private countdownFrame(): void {
    const { countdown } = this.game.run;
    if (this.phase === 'splash') this.takeOff(countdown);
    if (this.flyDur === 0) return;
    const p = (this.cd0 - countdown) / this.flyDur;
    if (this.skipped || p >= 1) this.stop();
    else this.fly(p);
  }

  private takeOff(countdown: number): void {
    this.phase = 'countdown';
    clearTimeout(this.timer);
    this.splash?.fadeOut();
    this.splash = null;
    const seconds = Math.min(FLIGHT.longest, countdown - FLIGHT.endsBeforeGo);
    const calm = a11yState.reduceMotion;
    // Whoever drives from inside waits for the go in the seat.
    const isWanted = !this.skipped && !this.game.ckGate?.on;
    this.cd0 = countdown;
    this.flyDur = !isWanted || calm || seconds < FLIGHT.shortest ? 0 : seconds;
    this.shot = null;
    const { entry } = this;
    this.side = flightSide(this.game.player.x, entry?.rivalCar()?.group.position ?? null);
    if (entry && isWanted && (this.flyDur > 0 || calm)) {
      this.bar = new EntradaBar(entry.captions[entry.rivalCar() ? 'rival' : 'room']);
    }
    if (this.flyDur > 0) return;
    const barMs = clamp((countdown - STILL_BAR.endsBeforeGo) * 1000, STILL_BAR.leastMs, STILL_BAR.mostMs);
    this.timer = setTimeout(() => this.stop(), barMs);
  }

  private fly(p: number): void {
    const { pose, game, entry } = this;
    const rival = entry?.rivalCar()?.group.position ?? null;
    const shot = flyOver(p, this.side, game.player.x, rival, pose.pos, pose.look);
    bendWithRoad(pose.pos);
    bendWithRoad(pose.look);
    pose.fov = game.rig.camera.aspect < 1 ? FOV.upright : FOV.lying;
    game.rig.override = pose;
    if (shot === this.shot || !entry) return;
    this.shot = shot;
    this.bar?.show(shot.caption && entry.captions[shot.caption]);
  }

  private clearPage(): void {
    this.splash?.remove();
    this.bar?.remove();
    this.splash = this.bar = null;
  }
}
