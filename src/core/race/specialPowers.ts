/** What a driver can do beyond driving: run without lights, change their colour, and, in one car, pass through a hit. */
import { readText, writeText } from '@/base/storage';
import { SECRET_POWER } from '@/cars/catalogue/exclusiveCars';
import { HEADLIGHT_COLORS } from '@/cars/look/headlightColours';
import { bigPopup, showToast } from '@/hud/race/Notices';
import { setLights, setPhase } from '@/hud/race/RaceWidgets';
import { addKick } from '@/player/camera/cameraShake';
import { setHeadColor, setLightsOff, showLaserOnly } from '@/player/carLights';
import { isPhantom, setPhasing } from '@/player/model/wornModel';
import { vibrate } from '@/shell/device';
import { dataText } from '@/shell/text/dataTexts';
import { tr, trHtml } from '@/shell/text/texts';
import { playNearMiss } from '@/sound/cues/gameCues';
import type { TrafficResult } from '@/traffic/looks/trafficTypes';
import type { Game } from '../Game';

const MIST_HEADLIGHTS = 0xdfeaff;
const KEYS = { headColor: 'corvena.headColor', hyperPower: 'corvena.hyperPower' } as const;

/** Times in seconds. */
const PHASE = {
  lasts: 0.45,
  /** Within the window every further touch keeps the car phasing this much longer, so it never ends inside a truck. */
  extension: 0.12,
  window: 2,
  coolDown: SECRET_POWER.everySeconds,
  chimeCombo: 4,
  kickDeg: 4,
  vibrationMs: [20, 30, 20],
} as const;

export class PowersState {
  /** "Furtivo": the police notice the car only from close by, and near misses pay more. */
  lightsOff = false;
  /** An index into `HEADLIGHT_COLORS`. */
  headColor = storedHeadColor();
  /** The player wants hypercars at full power, at the price of a practice run. */
  hyperPower = readText(KEYS.hyperPower) === '1';

  /** The phantom's seconds left of phasing, of its window, and until it can phase again. */
  phaseT = 0;
  phaseMax = 0;
  phaseCd = 0;
}

function storedHeadColor(): number {
  const index = Number(readText(KEYS.headColor));
  return Number.isInteger(index) && index >= 0 && index < HEADLIGHT_COLORS.length ? index : 0;
}

export function setHyperPower({ powers }: Game, on: boolean): void {
  powers.hyperPower = on;
  writeText(KEYS.hyperPower, on ? '1' : '0');
}

export function setFurtivo({ powers, player, police, hud }: Game, on: boolean): void {
  powers.lightsOff = police.stealth = on;
  setLightsOff(player, on);
  setLights(hud, on);
}

/** Lights on, lights off, and for a car with a laser that alone. */
export function toggleLights(game: Game): void {
  if (showLaserOnly(game.player)) {
    showToast(game.hud, trHtml('race.lights.laser'));
    return;
  }
  setFurtivo(game, !game.powers.lightsOff);
  showToast(game.hud, game.powers.lightsOff ? trHtml('race.lights.night') : trHtml('race.lights.on'));
}

/** The engine kit's mist turns the halogen lamps cold. */
export function applyHeadColor({ player, powers: { headColor }, kit }: Game): void {
  setHeadColor(player, headColor === 0 && kit.kitFx ? MIST_HEADLIGHTS : HEADLIGHT_COLORS[headColor].hex);
}

export function nextHeadColor(game: Game): void {
  const { powers } = game;
  powers.headColor = (powers.headColor + 1) % HEADLIGHT_COLORS.length;
  writeText(KEYS.headColor, String(powers.headColor));
  applyHeadColor(game);
  if (powers.lightsOff) setFurtivo(game, false);
  showToast(game.hud, trHtml('race.headColor', { name: dataText(HEADLIGHT_COLORS[powers.headColor].name) }));
}

export function phantomActive({ player, dailyRun, onb, online }: Game): boolean {
  return isPhantom(player) && !dailyRun && !onb.active && !online.timed;
}

export function resetPhantom({ powers, player, hud }: Game): void {
  powers.phaseCd = powers.phaseT = 0;
  setPhasing(player, false);
  setPhase(hud, null);
}

/** Takes the hit out of the traffic's result when the phantom passes through it. */
export function updatePhantom(game: Game, dt: number, met: TrafficResult): void {
  const { powers, hud } = game;
  if (!phantomActive(game)) {
    setPhase(hud, null);
    return;
  }
  powers.phaseCd = Math.max(0, powers.phaseCd - dt);
  if (powers.phaseT > 0) {
    powers.phaseT -= dt;
    powers.phaseMax -= dt;
    if (met.crashWith && powers.phaseMax > 0) {
      powers.phaseT = Math.max(powers.phaseT, PHASE.extension);
      met.crashWith = null;
    }
  } else if (met.crashWith && powers.phaseCd === 0) {
    beginPhase(game);
    met.crashWith = null;
  }
  setPhase(hud, 1 - powers.phaseCd / PHASE.coolDown, powers.phaseCd);
}

function beginPhase({ powers, audio, rig, hud }: Game): void {
  powers.phaseT = PHASE.lasts;
  powers.phaseMax = PHASE.window;
  powers.phaseCd = PHASE.coolDown;
  playNearMiss(audio, 0, PHASE.chimeCombo);
  addKick(rig, PHASE.kickDeg);
  bigPopup(hud, '???', tr('race.phased'), 'escape');
  vibrate(PHASE.vibrationMs);
}
