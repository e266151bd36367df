/** What fails in the player's car in a terror stretch: lights, engine, gauges, and something that knocks on the body. */
import { seededRandom } from '@/base/seededGenerators';
import { gaugeJitter } from '@/cockpit/gaugeJitter';
import type { LendaDirector } from '../LendaDirector';
import type { LendaFrame } from '../legendRecords';
import type { HauntedStretch, ScareMark } from '../legendRun';
import { spawnPasser } from './ghostTraffic';
import { markHud, markSpeed } from './legendHud';

/** The weakest lenda in which anything fails. */
const FAILS_FROM = 0.5;
/** Failures in a second: at the start of a stretch, what its end adds, and how much worse a tunnel makes it. */
const RATE = { start: 0.06, rise: 0.24, tunnel: 1.5 } as const;
/** How often the engine and the gauges fail for each failure of the lights. */
const SHARES = { cough: 0.6, gauges: 0.4 } as const;
const LIGHTS_S = { flick: { least: 0.15, spread: 0.3 }, black: { least: 0.3, spread: 1.2 }, back: 1.2 } as const;
const COUGH = { leastMs: 90, spreadMs: 220, gaugesS: 0.5 } as const;
const GAUGES_S = 0.7;
const DARK_BELOW = 0.05;
const KNOCK_S = { first: 4, least: 9, spread: 14 } as const;
/** Where in a stretch the HUD flickers, each mark once, and where the ghost overtakes. */
const FLICKERS: readonly (readonly [ScareMark, number])[] = [
  ['h1', 0.18],
  ['h2', 0.52],
  ['h3', 0.9],
];
const FLICKER_S = 0.9;
const PASSER_AT = 0.6;
const SEED = 333;

type LightEffect = 'flick' | 'black' | 'back';

export class CarFailures {
  readonly random = seededRandom(SEED);
  /** The light effect that runs, its elapsed time and its length in seconds. */
  light: LightEffect | null = null;
  lightT = 0;
  lightDur = 0;
  /** The headlights have been reported off. */
  dark = false;
  /** Seconds left of jumping gauges, whether the HUD's speed shows it, and seconds until the next knock. */
  gaugeT = 0;
  speedMarked = false;
  knockT: number = KNOCK_S.first;
  /** Lights, gauges and speed readout are as they should be. */
  lightsClean = true;
  /** Seconds left of the HUD's flicker, and whether it shows. */
  flickT = 0;
  flickOn = false;
}

/** In each step inside a stretch, while the race runs. */
export function terrorScares(lenda: LendaDirector, frame: LendaFrame, stretch: HauntedStretch): void {
  const { fx, k, ghosts } = lenda;
  const progress = (frame.d - stretch.start) / (stretch.end - stretch.start);
  fx.lightsClean = false;
  if (k >= FAILS_FROM) carFails(lenda, frame, progress);

  for (let i = 0; i < FLICKERS.length; i++) {
    const [mark, at] = FLICKERS[i];
    if (progress > at && isFirst(stretch, mark)) fx.flickT = FLICKER_S;
  }
  fx.flickT -= frame.dt;
  setFlicker(lenda, fx.flickT > 0);
  if (progress > PASSER_AT && isFirst(stretch, 'p1') && !ghosts.passer?.visible) spawnPasser(lenda, frame);
}

function isFirst({ scares }: HauntedStretch, mark: ScareMark): boolean {
  if (scares.has(mark)) return false;
  scares.add(mark);
  return true;
}

function carFails(lenda: LendaDirector, frame: LendaFrame, progress: number): void {
  const { fx, host, sound } = lenda;
  const calm = host.calm();
  const rate = (RATE.start + RATE.rise * progress) * (1 + RATE.tunnel * frame.tunnel);
  drawFailure(lenda, rate * frame.dt);

  const level = fx.light ? lightLevel(fx, fx.light, frame, calm) : 1;
  host.lightDim(level);
  const dark = level < DARK_BELOW;
  if (dark !== fx.dark) {
    fx.dark = dark;
    host.lightsFail(dark);
  }
  shakeGauges(fx, frame, calm);
  fx.knockT -= frame.dt;
  if (fx.knockT > 0) return;
  fx.knockT = KNOCK_S.least + KNOCK_S.spread * fx.random();
  sound.knock();
}

/** At most one failure begins in a step, by this chance for the lights. */
function drawFailure({ fx, host }: LendaDirector, chance: number): void {
  const { random } = fx;
  if (!fx.light && random() < chance) {
    const light = random() < 0.5 ? 'flick' : 'black';
    const { least, spread } = LIGHTS_S[light];
    startLight(fx, light, least + spread * random());
  } else if (random() < SHARES.cough * chance) {
    host.cough(COUGH.leastMs + COUGH.spreadMs * random());
    fx.gaugeT = COUGH.gaugesS;
  } else if (random() < SHARES.gauges * chance) {
    fx.gaugeT = GAUGES_S;
  }
}

function startLight(fx: CarFailures, light: LightEffect, seconds: number): void {
  fx.light = light;
  fx.lightT = 0;
  fx.lightDur = seconds;
}

/** How bright the headlights are now. A blackout is followed by a slow recovery. */
function lightLevel(fx: CarFailures, light: LightEffect, { dt, time }: LendaFrame, calm: boolean): number {
  fx.lightT += dt;
  const share = Math.min(1, fx.lightT / fx.lightDur);
  const level = calm ? calmLevel(light, share, fx.lightT) : brokenLevel(light, share, time);
  if (share < 1) return level;
  if (light === 'black') startLight(fx, 'back', LIGHTS_S.back);
  else fx.light = null;
  return level;
}

const recovering = (share: number): number => 0.3 + 0.7 * share;

function brokenLevel(light: LightEffect, share: number, time: number): number {
  if (light === 'flick') return Math.sin(47 * time) * Math.sin(31 * time) > 0.1 ? 0.15 : 0.9;
  if (light === 'black') return 0;
  return recovering(share) * (Math.sin(37 * time) * Math.sin(23 * time) > 0.35 ? 0.35 : 1);
}

/** The lights sink and rise, and never go out. */
function calmLevel(light: LightEffect, share: number, seconds: number): number {
  if (light === 'flick') return 1 - 0.5 * Math.sin(Math.PI * share);
  if (light === 'black') return Math.max(0.15, 1 - 0.85 * Math.min(1, seconds / 0.4));
  return recovering(share);
}

function shakeGauges(fx: CarFailures, { dt, time }: LendaFrame, calm: boolean): void {
  gaugeJitter.rpm = gaugeJitter.kmh = 0;
  setSpeedMark(fx, fx.gaugeT > 0, calm);
  if (fx.gaugeT <= 0) return;
  fx.gaugeT -= dt;
  if (calm) {
    gaugeJitter.rpm = -0.15;
    return;
  }
  const settles = Math.max(0, Math.min(1, 3 * fx.gaugeT));
  gaugeJitter.rpm = (Math.sin(41 * time) > 0 ? 0.35 : -0.4) * settles;
  gaugeJitter.kmh = (Math.sin(29 * time) > 0.2 ? -60 : 37) * settles;
}

/** The HUD's speed shakes along, or fades where nothing may shake. */
function setSpeedMark(fx: CarFailures, on: boolean, calm: boolean): void {
  if (on === fx.speedMarked) return;
  fx.speedMarked = on;
  markSpeed(on ? (calm ? 'lenda-spd-dim' : 'lenda-spd') : null);
}

/** The HUD flickers, or is dimmed where nothing may flash. */
export function setFlicker({ fx, host }: LendaDirector, on: boolean): void {
  if (on === fx.flickOn) return;
  fx.flickOn = on;
  markHud(on ? (host.calm() ? 'lenda-dim' : 'lenda-flick') : null);
}

/** After a stretch: everything in the car works again. */
export function lightsReset({ fx, host }: LendaDirector): void {
  if (fx.lightsClean) return;
  fx.lightsClean = true;
  fx.light = null;
  host.lightDim(1);
  if (fx.dark) host.lightsFail(false);
  fx.dark = false;
  fx.gaugeT = 0;
  gaugeJitter.rpm = gaugeJitter.kmh = 0;
  setSpeedMark(fx, false, false);
}
