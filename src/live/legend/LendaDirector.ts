/**
 * The haunted road of a run: terror stretches before dawn, and glitch zones. It finds out where they are, stages them,
 * and tells the game which of its rules rest meanwhile. One exists for the life of the page, from its first use on.
 */
import type { Material, Object3D, Scene } from 'three';
import type { LendaAct } from '@/account/client/runReports';
import type { Markup } from '@/base/dom/html';
import { clamp } from '@/base/maths';
import type { SkyTheme } from '@/scenery/sky/skyColors';
import type { TrafficVehicle } from '@/traffic/looks/trafficTypes';
import { CarFailures, lightsReset, setFlicker, terrorScares } from './effects/carFailures';
import { CursedTunnel, cursedTunnel, hideTunnel } from './effects/cursedTunnel';
import { dropPasser, GhostTraffic, ghostify, unghost, updatePasser } from './effects/ghostTraffic';
import { LendaHud, setGlitchFx, setLookX, showQuiet } from './effects/legendHud';
import { GemCounter } from './gemCounter';
import type { GlitchZone, LendaFrame, LendaKind } from './legendRecords';
import { askAhead, sendGems, tellClaim, terrorSurvived } from './legendRewards';
import { addZone, HauntedStretch, HauntedZone, LENDA_FADE, LendaRun, type Surroundings } from './legendRun';
import { LENDA_TUNING, lendaHash } from './legendSchedule';
import { clearStage, LendaStage, stageScenery, strike } from './legendStaging';
import { type HorrorHost, LendaSound } from './sound/LendaSound';
import { offerDuel, warmDuel, ZoneDuel } from './zoneDuel';

/** What comes back for a question or a claim. */
export interface LendaReply {
  ok: boolean;
  zone?: GlitchZone | null;
  gems?: number;
  capped?: boolean;
  granted?: boolean;
}

/** What the layer sees of the game, and what it may do to it. Something at run distance d stands at z = distance − d. */
export interface LendaHost extends HorrorHost, Surroundings {
  readonly scene: Scene;
  /** Nothing may flash or shake. */
  calm(): boolean;
  /** Of the run under way; null when the server has issued none. */
  ticket(): Promise<string | null>;
  loggedIn(): boolean;
  /** Nothing is claimed before `due`. */
  api(act: LendaAct, ticket: string, due?: number): Promise<LendaReply>;
  toast(message: Markup): void;
  /** The sky of a lenda, by its strength; `curse` is how cursed the tunnel around the car is. Both from 0 to 1. */
  setLenda(kind: LendaKind | null, amount: number, curse: number): void;
  /** Dims the road's own tunnel lights. */
  curseTunnels(k: number): void;
  /** The player's headlights go out, or are dimmed. */
  lightsFail(dark: boolean): void;
  lightDim(level: number): void;
  /** The engine fails for so many ms. */
  cough(ms: number): void;
  cars(): readonly TrafficVehicle[];
  /** Uploads and compiles what an object needs; never fails. */
  prepare(object: Object3D): Promise<void>;
  /** Compiles a material on each kind of traffic car. */
  warmGhosts(material: Material): void;
  /** The player is out of a room's zone. */
  mpEnd(key: string, gems: number): void;
}

const SKIES: Readonly<Record<LendaKind, SkyTheme>> = {
  terror: { fog: 0x1b1311, skyTop: 0x070606, skyHorizon: 0x3a1c17 },
  glitch: { fog: 0x120a1a, skyTop: 0x03010a, skyHorizon: 0x2c0d3c },
};
/** From which strength on each rule rests. */
const RESTS = { sky: 0.05, quiet: 0.05, nitro: 0.1, solid: 0.3 } as const;
/** The sky blinks in these metres of the warnings. */
const BLINKS = { at: [500, 1050], metres: 30, amount: 0.5 } as const;
const SOUND_BEFORE = 1200;
/** No roadblock stands so near to a stretch. */
const CALM = { before: 860, after: LENDA_FADE } as const;
/** Where gems can be picked up and where they are counted, around a zone. */
const GEMS = { before: 10, countBefore: 50, countAfter: 100 } as const;
/** A room is told of the end until it answers. */
const ROOM_END = { metres: 1500, everyS: 1.5 } as const;
const ROOM_KEYS = { from: 200_000, count: 1_000_000 } as const;
const PHASE_WARNING_M = 150;

export class LendaDirector {
  run = new LendaRun();
  /** Where the car is, and how strongly, from 0 at the edge to 1. */
  kind: LendaKind | null = null;
  k = 0;
  stretch: HauntedStretch | null = null;
  zone: HauntedZone | null = null;
  /** The zone whose warnings the car passes. */
  warning: HauntedZone | null = null;

  /** The rules that rest: the game reads them in every step. */
  ghostTraffic = false;
  lookBlocked = false;
  nitroBlocked = false;
  brakeBlocked = false;
  noPolice = false;
  quiet = false;

  readonly stage = new LendaStage();
  readonly sound: LendaSound;
  readonly offer = new ZoneDuel();
  readonly gemsEl = new GemCounter();
  readonly fx = new CarFailures();
  readonly ghosts = new GhostTraffic();
  readonly tunnelFx = new CursedTunnel();
  readonly hud = new LendaHud();

  constructor(readonly host: LendaHost) {
    this.sound = new LendaSound(host);
  }

  // Runs

  /** A run begins that may be haunted or not, or the player is back in the menu. What the last one found is claimed first. */
  reset(solo: boolean): void {
    this.settle();
    this.stop();
    this.run = new LendaRun();
    this.run.solo = solo;
  }

  /** Claims what the run has found. While its end may still be undone, that is only written down, until `due`. */
  settle(due?: number): void {
    sendGems(this, true, due);
  }

  /** The answer to a claim that had to wait. */
  tellClaim(act: LendaAct['act'], reply: LendaReply): void {
    tellClaim(this.host, act, reply);
  }

  /** A fase of the career begins, which has one haunted piece of its own. */
  career(kind: LendaKind, from: number, to: number): void {
    this.reset(true);
    const { run } = this;
    run.dev = run.noGems = true;
    if (kind === 'terror') {
      run.terror.push(new HauntedStretch({ start: from, end: to }, `dev|${from}`));
      return;
    }
    const signs = Math.max(PHASE_WARNING_M, from - LENDA_TUNING.glitch.signs);
    addZone(run, new HauntedZone({ k: 0, signs, start: from, end: to, ghost: false, crash: false }, true));
  }

  /** The player is in a free-roam room; saying so again changes nothing. */
  enterRoom(): void {
    if (this.run.mp) return;
    this.reset(false);
    this.run.mp = true;
  }

  /** Undoes everything that the layer does to the game. */
  stop(): void {
    clearStage(this.stage);
    this.kind = this.stretch = this.zone = this.warning = null;
    this.k = 0;
    this.setRules(false);
    unghost(this);
    dropPasser(this);
    setLookX(this, false);
    setFlicker(this, false);
    lightsReset(this);
    setGlitchFx(this, 0);
    hideTunnel(this);
    this.gemsEl.hide();
    this.sound.stop();
    this.host.setLenda(null, 0, 0);
    this.host.curseTunnels(0);
    this.offer.duel?.abort();
  }

  /** At the distance `d`. */
  onCrash(d: number): void {
    for (const stretch of this.run.terror) {
      if (d >= stretch.start - LENDA_FADE && d < stretch.end) stretch.terrorFail = true;
    }
  }

  // The game's questions

  calmAt(d: number): boolean {
    const { solo, terror } = this.run;
    for (let i = 0; solo && i < terror.length; i++) {
      const { start, end } = terror[i];
      if (d > start - CALM.before && d < end + CALM.after) return true;
    }
    return false;
  }

  /** Changes when the sky needs other colours. */
  get skyKey(): LendaKind | null {
    return this.k >= RESTS.sky ? this.kind : null;
  }

  /** The colours of the night under the lenda that is on. */
  skyTheme(theme: SkyTheme): SkyTheme {
    return this.skyKey ? SKIES[this.skyKey] : theme;
  }

  // A room's zones

  mpZone(key: string, signs: number, start: number, end: number): void {
    const { run } = this;
    if (!run.mp || run.glitch.some(({ mpKey }) => mpKey === key)) return;
    const k = ROOM_KEYS.from + Math.floor(lendaHash(`mp|${key}`) * ROOM_KEYS.count);
    addZone(run, new HauntedZone({ k, signs, start, end, ghost: false, crash: false }, false, key));
  }

  /** Somebody is out of it first. */
  mpWon(key: string): void {
    for (const haunted of this.run.glitch) if (haunted.mpKey === key) haunted.mpDone = true;
  }

  /** A zone that the player is in stays. */
  mpOff(key: string): void {
    const { run, stage } = this;
    const isGone = ({ mpKey, zone }: HauntedZone) => mpKey === key && run.last.d < zone.start - LENDA_FADE;
    for (const haunted of run.glitch.filter(isGone)) {
      strike(stage, haunted.signs);
      strike(stage, haunted.scenery);
      run.glitch.splice(run.glitch.indexOf(haunted), 1);
    }
  }

  // The step

  update(frame: LendaFrame): void {
    const { run } = this;
    if (!run.solo && !run.mp) return;
    if (frame.running) {
      run.last.d = frame.d;
      run.last.t = frame.t;
    }
    if (run.solo && !run.dev) askAhead(this);
    this.findPlace(frame.d);
    stageScenery(this, frame);
    warmDuel(this);
    this.setAir(frame);
    this.setRules(frame.running);
    this.haunt(frame);
    if (this.zone) this.playZone(this.zone, frame);
    else this.gemsEl.hide();
    sendGems(this, false);
    if (!frame.running) return;
    if (run.mp) this.tellRoom(frame);
    terrorSurvived(this);
  }

  private findPlace(d: number): void {
    this.zone = this.warning = this.stretch = null;
    this.k = 0;
    for (const haunted of this.run.glitch) {
      const { signs, start } = haunted.zone;
      if (d >= signs && d < start) this.warning = haunted;
      if (!isNear(haunted.zone, d)) continue;
      this.zone = haunted;
      this.k = strengthAt(haunted.zone, d);
    }
    if (!this.zone) this.findStretch(d);
    this.kind = this.zone ? 'glitch' : this.stretch && 'terror';
  }

  private findStretch(d: number): void {
    for (const stretch of this.run.terror) {
      if (stretch.isCovered || !isNear(stretch, d)) continue;
      this.stretch = stretch;
      this.k = strengthAt(stretch, d);
    }
  }

  /** Sky, tunnels and sound. */
  private setAir(frame: LendaFrame): void {
    const { kind, k, host, sound, warning } = this;
    const terrorK = kind === 'terror' ? k : 0;
    const curse = terrorK * frame.tunnel;
    host.curseTunnels(terrorK);
    if (!kind && warning && blinks(frame.d - warning.zone.signs)) host.setLenda('glitch', BLINKS.amount, 0);
    else host.setLenda(kind, k, curse);
    sound.set(frame.running ? kind : null, k, frame.dt, curse);
    cursedTunnel(this, frame, curse);
    if (kind) return;
    if (warning) sound.prefetch();
    for (const { start } of this.run.terror) {
      if (frame.d > start - SOUND_BEFORE && frame.d < start) sound.prefetch(true);
    }
  }

  /** The HUD falls silent only while somebody drives. */
  private setRules(running: boolean): void {
    const terrorK = this.kind === 'terror' ? this.k : 0;
    this.ghostTraffic = this.brakeBlocked = terrorK > RESTS.solid;
    this.lookBlocked = this.nitroBlocked = terrorK > RESTS.nitro;
    this.noPolice = this.kind === 'terror';
    const quiet = running && terrorK > RESTS.quiet;
    if (quiet === this.quiet) return;
    this.quiet = quiet;
    showQuiet(this);
  }

  private haunt(frame: LendaFrame): void {
    setLookX(this, this.lookBlocked);
    if (this.ghostTraffic) ghostify(this, frame);
    else unghost(this);
    if (this.stretch && frame.running) terrorScares(this, frame, this.stretch);
    else {
      setFlicker(this, false);
      lightsReset(this);
    }
    updatePasser(this, frame);
    setGlitchFx(this, this.kind === 'glitch' ? this.k : 0);
  }

  private playZone(haunted: HauntedZone, { d, px, running }: LendaFrame): void {
    const { run } = this;
    const { start, end } = haunted.zone;
    const { prop } = haunted.scenery;
    if (prop && running && !run.noGems && !haunted.sent && d >= start - GEMS.before && d <= end) {
      haunted.got = Math.min(LENDA_TUNING.glitch.gems, haunted.got + prop.collect(px, d));
    }
    const isCounted = !run.noGems && d >= start - GEMS.countBefore && d < end + GEMS.countAfter;
    if (isCounted) this.gemsEl.show(haunted.got, run.mp);
    else this.gemsEl.hide();
    if (running) offerDuel(this, haunted);
  }

  private tellRoom({ d, time }: LendaFrame): void {
    for (const haunted of this.run.glitch) {
      const { zone, mpDone, mpSent, mpKey } = haunted;
      const isOut = d >= zone.end && d < zone.end + ROOM_END.metres;
      if (!isOut || mpDone || time - mpSent <= ROOM_END.everyS) continue;
      haunted.mpSent = time;
      haunted.sent = true;
      this.host.mpEnd(mpKey, haunted.got);
    }
  }
}

interface Span {
  readonly start: number;
  readonly end: number;
}

const isNear = ({ start, end }: Span, d: number): boolean => d >= start - LENDA_FADE && d < end + LENDA_FADE;

const strengthAt = ({ start, end }: Span, d: number): number =>
  clamp(Math.min(d - start + LENDA_FADE, end + LENDA_FADE - d) / LENDA_FADE, 0, 1);

function blinks(past: number): boolean {
  for (const from of BLINKS.at) if (past > from && past < from + BLINKS.metres) return true;
  return false;
}
