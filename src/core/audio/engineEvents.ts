/**
 * The short mechanical events that make the player's car feel alive: the turbo letting go, the pops of a gear change,
 * the exhaust's bangs and the fitted sound parts. Each is decided from what has changed since the step before.
 */
import { lookEcuCode, lookTurboCode } from '@/cars/look/fittedSoundKit';
import type { BackfireFrame, Bang } from '@/player/backfire/bangs';
import { addShake } from '@/player/camera/cameraShake';
import { cambioState } from '@/player/gears/Gearbox';
import { autoGear, type GearState } from '@/player/gears/gearTables';
import { switchOn } from '@/shell/launch/launchSwitches';
import { playPop, playShiftPops } from '@/sound/engine/exhaustSounds';
import { playTurboStyle, stopTurbo } from '@/sound/engine/turboRelease';
import { type PartsFrame, playEcu, stopPart, updateParts } from '@/sound/parts/SoundPartsAudio';
import { PLAYER_CAR_TUNING } from '@/track/tuning';
import { showBang } from '../effects/impacts';
import type { Game } from '../Game';
import { e2 } from './soundParts';

/** Times are in seconds, speeds in m/s. */
const TURBO = { fromSpeed: 12, leastStrength: 0.5, shiftStrength: 0.45, cooldown: 2.5, cooldownOnGas: 0.6 } as const;
const SYNTH_TURBO_SHIFT = { fromRpm: 0.9, chance: 0.35, cooldown: 4 } as const;
const REAL_TURBO_SHIFT = { fromRpm: 0.85, chance: 0.5, cooldown: 3, length: 0.35 } as const;
/** The longer the nitro has just burnt, the longer the turbo takes to let go. */
const RELEASE_LENGTH = { usual: 1, nitroWithin: 1.5, base: 0.45, perNitroSecond: 0.55, wholeFrom: 2.6 } as const;
const SHIFT_POPS = {
  fromSpeed: 5,
  fromRpm: 0.45,
  /** A car on the edge of two gears hunts between them, and must not pop at each turn. */
  reversalWithin: 1.2,
  cooldown: { up: 0.35, down: 0.6 },
  offThrottle: 0.7,
  downStrength: 0.5,
} as const;
const LAUNCH_SHAKE = 0.05;
const LONG_AGO = 99;

const ON_THE_LIMITER: Readonly<BackfireFrame> = { throttle: true, gear: 1, rpm: 1, launch: true, boosting: false };

export class EngineEvents {
  /** The car in this step of the race, and in the one before. */
  readonly now: BackfireFrame = { throttle: false, boosting: false, gear: 0, rpm: 0, launch: false };
  readonly turboPrev = { throttle: false, boosting: false, gear: 0, rpm: 0 };
  turboCooldown = 0;
  turboShiftCd = 0;
  /** Seconds of the nitro burn under way, of the last one, and since that ended. */
  nitroHold = 0;
  lastNitroHold = 0;
  sinceNitro = LONG_AGO;
  /** The last reading (gear -1 before the first), and the last shift. */
  readonly shiftPop = { gear: -1, rpm: 0, cd: 0, dir: 0, since: LONG_AGO };
  readonly e2Prev = { thr: true, boost: false };
  readonly partsFrame: PartsFrame = { sx: '', active: false, mute: false, rpm: 0, throttle: false, boosting: false };
  readonly revs: GearState = { gear: 0, rpm: 0 };
}

/** The speed that the sound's automatic gears are spread over; what another driver's car can do is not told. */
export function soundTop({ player, sound }: Game): number | undefined {
  if (sound.watched) return undefined;
  return PLAYER_CAR_TUNING.cruiseEnd * player.perf.cruise + PLAYER_CAR_TUNING.boostExtra * player.perf.boostExtra;
}

/** The automatic gear and revs at the car's speed, in a record that the next call overwrites. */
export function autoRevs(game: Game): Readonly<GearState> {
  return autoGear(game.player.speed, game.sound.heard.gears, soundTop(game), game.sound.events.revs);
}

/** A new road: its first gear is no shift, and its first step no lift. */
export function resetEngineEvents({ sound }: Game): void {
  const { turboPrev, shiftPop } = sound.events;
  turboPrev.throttle = turboPrev.boosting = false;
  turboPrev.gear = turboPrev.rpm = 0;
  shiftPop.gear = -1;
  shiftPop.rpm = shiftPop.cd = shiftPop.dir = 0;
  shiftPop.since = LONG_AGO;
}

/** A step of the race, after the car has moved. */
export function updateEngineEvents(game: Game, dt: number): void {
  const { now } = game.sound.events;
  const { gear, rpm } = cambioState.on ? cambioState : autoRevs(game);
  now.gear = gear;
  now.rpm = Math.min(1, rpm);
  now.throttle = game.player.throttle;
  now.boosting = game.player.boosting;
  updateTurbo(game, dt);
  updateShiftPops(game, dt);
  fireExhaust(game, dt, now);
}

/** A step of the countdown. */
export function updateLaunchBangs(game: Game, dt: number): void {
  fireExhaust(game, dt, ON_THE_LIMITER);
}

export function fireExhaust(game: Game, dt: number, frame: BackfireFrame): void {
  game.backfire.ecu = lookEcuCode(game.sound.heard);
  handleBangs(game, game.backfire.update(dt, frame));
}

export function handleBangs(game: Game, bangs: readonly Bang[]): void {
  for (let i = 0; i < bangs.length; i++) {
    const bang = bangs[i];
    showBang(game, bang);
    if (bang.sound) soundBang(game, bang);
    if (bang.source === 'launch') addShake(game.rig, LAUNCH_SHAKE * bang.power);
  }
}

function soundBang(game: Game, { ecu, power, burst, source }: Bang): void {
  const { pops } = game.settings;
  if (ecu) playEcu(e2(game), ecu, power, burst);
  else playPop(game.audio, power, pops === 'off' && source === 'launch' ? 'soft' : pops);
}

function updateTurbo(game: Game, dt: number): void {
  const { events } = game.sound;
  const { now, turboPrev } = events;
  const { turbo } = game.settings;
  events.turboCooldown -= dt;
  if (lookTurboCode(game.sound.heard) === '0') {
    if (turbo === 'ks' || turbo === 'cone') releaseSynthTurbo(game);
    else releaseRealTurbo(game, dt);
  }
  turboPrev.throttle = now.throttle;
  turboPrev.boosting = now.boosting;
  turboPrev.gear = now.gear;
  turboPrev.rpm = now.rpm;
}

function releaseSynthTurbo({ audio, sound: { events }, settings, player }: Game): void {
  const { now, turboPrev } = events;
  if (events.turboCooldown > 0 || player.speed <= TURBO.fromSpeed) return;
  if ((turboPrev.throttle && !now.throttle) || (turboPrev.boosting && !now.boosting)) {
    playTurboStyle(audio, settings.turbo, Math.max(TURBO.leastStrength, turboPrev.rpm));
    events.turboCooldown = TURBO.cooldown;
  } else if (shiftedUpFrom(events, SYNTH_TURBO_SHIFT.fromRpm) && audio.random() < SYNTH_TURBO_SHIFT.chance) {
    playTurboStyle(audio, settings.turbo, TURBO.shiftStrength);
    events.turboCooldown = SYNTH_TURBO_SHIFT.cooldown;
  }
}

function releaseRealTurbo({ audio, sound: { events }, settings, player }: Game, dt: number): void {
  const { now, turboPrev } = events;
  // With the automatic throttle the nitro button is the only pedal that the player has.
  const nitroIsPedal = !player.rules.manualThrottle;
  const pressed = (now.throttle && !turboPrev.throttle) || (nitroIsPedal && now.boosting && !turboPrev.boosting);
  const lifted = (turboPrev.throttle && !now.throttle) || (nitroIsPedal && turboPrev.boosting && !now.boosting);
  if (pressed) {
    stopTurbo(audio);
    events.turboCooldown = Math.min(events.turboCooldown, TURBO.cooldownOnGas);
  }
  events.turboShiftCd -= dt;
  timeNitro(events, dt);

  if (settings.turbo === 'off' || player.speed <= TURBO.fromSpeed || events.turboCooldown > 0) return;
  if (lifted) {
    playTurboStyle(audio, 'real', Math.max(TURBO.leastStrength, turboPrev.rpm), releaseLength(events));
    events.turboCooldown = events.turboShiftCd = TURBO.cooldown;
    return;
  }
  if (events.turboShiftCd > 0 || !shiftedUpFrom(events, REAL_TURBO_SHIFT.fromRpm)) return;
  if (audio.random() >= REAL_TURBO_SHIFT.chance) return;
  playTurboStyle(audio, 'real', TURBO.shiftStrength, REAL_TURBO_SHIFT.length);
  events.turboShiftCd = REAL_TURBO_SHIFT.cooldown;
}

function shiftedUpFrom({ now, turboPrev }: EngineEvents, rpm: number): boolean {
  return now.throttle && now.gear > turboPrev.gear && turboPrev.rpm > rpm;
}

function timeNitro(events: EngineEvents, dt: number): void {
  if (events.now.boosting) {
    events.nitroHold += dt;
    events.sinceNitro = 0;
    return;
  }
  if (events.nitroHold > 0) events.lastNitroHold = events.nitroHold;
  events.nitroHold = 0;
  events.sinceNitro += dt;
}

/** 0 plays the recording whole. */
function releaseLength({ sinceNitro, lastNitroHold }: EngineEvents): number {
  if (sinceNitro >= RELEASE_LENGTH.nitroWithin) return RELEASE_LENGTH.usual;
  const length = RELEASE_LENGTH.base + RELEASE_LENGTH.perNitroSecond * lastNitroHold;
  return length >= RELEASE_LENGTH.wholeFrom ? 0 : length;
}

function updateShiftPops(game: Game, dt: number): void {
  const { now, shiftPop } = game.sound.events;
  const { gear: gearBefore, rpm: rpmBefore } = shiftPop;
  shiftPop.cd -= dt;
  shiftPop.since += dt;
  shiftPop.gear = now.gear;
  shiftPop.rpm = now.rpm;
  if (gearBefore < 0 || now.gear === gearBefore) return;

  const direction = Math.sign(now.gear - gearBefore);
  if (direction > 0 && game.player.speed > SHIFT_POPS.fromSpeed) game.player.exhaust?.shiftFire();
  const reversal = direction === -shiftPop.dir && shiftPop.since < SHIFT_POPS.reversalWithin;
  shiftPop.dir = direction;
  shiftPop.since = 0;
  if (!game.settings.shiftPops || reversal || shiftPop.cd > 0 || game.player.speed < SHIFT_POPS.fromSpeed) return;
  if (direction < 0) {
    shiftPop.cd = SHIFT_POPS.cooldown.down;
    playShiftPops(game.audio, direction, SHIFT_POPS.downStrength);
  } else if (rpmBefore >= SHIFT_POPS.fromRpm) {
    shiftPop.cd = SHIFT_POPS.cooldown.up;
    playShiftPops(game.audio, direction, now.throttle ? rpmBefore : SHIFT_POPS.offThrottle * rpmBefore);
  }
}

/** Runs the sound parts of the car that the player hears as the own. */
export function updateE2(game: Game, dt: number): void {
  const { player, sound } = game;
  const { sx } = sound.heard;
  const { e2Prev, partsFrame } = sound.events;
  if (!switchOn('escape2')) return;
  const running = game.state === 'running';
  const throttle = running && player.throttle;
  if (sound.e2a && throttle && !e2Prev.thr) stopPart(sound.e2a);
  if (running && e2Prev.boost && !player.boosting) player.exhaust?.afterFire();
  e2Prev.thr = throttle;
  e2Prev.boost = running && player.boosting;

  if (sound.e2a ? sound.e2a.previewing && !running : !sx) return;
  partsFrame.sx = sx;
  partsFrame.active = running;
  partsFrame.rpm = game.audio.gauge.rpm;
  partsFrame.pedal = running ? player.pedal : 0;
  partsFrame.throttle = throttle && player.rules.manualThrottle;
  partsFrame.boosting = running && player.boosting;
  updateParts(e2(game), dt, partsFrame);
}
