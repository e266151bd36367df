/**
 * The short mechanical events of the other players' cars: gear changes, bangs, turbos letting go, and tyres that burn.
 * What a car does not report is guessed from its speed.
 */
import { clamp, damp } from '@/base/maths';
import { lookEcuCode, lookTurboCode } from '@/cars/look/fittedSoundKit';
import type { RemoteCar } from '@/online/cars/RemoteCar';
import type { Bang } from '@/player/backfire/bangs';
import { autoGear } from '@/player/gears/gearTables';
import { switchOn } from '@/shell/launch/launchSwitches';
import { playRemoteNitro } from '@/sound/cues/gameCues';
import { playPop, playShiftPops } from '@/sound/engine/exhaustSounds';
import { playTurboStyle, stopTurbo } from '@/sound/engine/turboRelease';
import type { RemotePartsEntry } from '@/sound/parts/RemotePartVoices';
import { updateRemote } from '@/sound/parts/remoteParts';
import { playEcu, release, stopPart } from '@/sound/parts/SoundPartsAudio';
import { setOtherTireSlip } from '@/sound/world/worldVoices';
import type { Game } from '../Game';
import { RACE_STATES } from '../gameStates';
import { remoteBurn, tellsPedals, tellsThrottle } from '../race/carStateCodes';
import { type RemoteSound, remoteSoundOf } from './RemoteSound';
import { e2 } from './soundParts';

/** With the sound parts about, only so many cars are worth a listen. */
const MOST_HEARD = 3;
/**
 * At full volume a car 35 m away has a level of about 0.3, and beyond some 61 m it drops below
 * `audible`, where the single sounds are left out.
 */
const HEARING = { rangeM: 70, falloff: 1.5, level: 0.85, audible: 0.04 } as const;
const PAN = { nearM: 5, most: 0.9, plainM: 8, plainMost: 0.8 } as const;
/** Speeds in m/s. A car is on the throttle for a while after its nitro, and as long as it does not slow down. */
const GUESS = { rate: 10, afterNitro: 2, slowing: 1.9, fromSpeed: 12 } as const;
const SPOOL = { fromSpeed: 4, nitro: 1.15, up: 2.5, down: 14 } as const;
const SHIFT = { fromSpeed: 5, cooldown: 1.2, strength: 0.8, flame: 0.9 } as const;
const TURBO = { fromSpeed: 12, least: 0.5, cooldown: 2.5 } as const;
const NITRO_AFTER_FIRE = 0.9;
const BURN_BANGS = { from: 0.3, least: 0.6, more: 0.4, every: 0.1, spread: 0.18 } as const;

/**
 * Scratch space that `remoteBurn` fills for one car after the other, so its values hold only until
 * the next car.
 */
const burn = { hold: 0, launch: 0 };
const squeal = { amount: 0, pan: 0 };
/** The cars whose sound parts run. */
const fitted: RemotePartsEntry[] = [];
/**
 * Sorted with the nearest first, and rebuilt by `listen` in each step that it runs.
 */
const nearest: RemoteSound[] = [];

/** Every step: outside a match, and in a pause, it lets the voices fade. */
export function updateRemoteEngines(game: Game, dt: number): void {
  const { remotes, state, sound, audio } = game;
  // Cleared before the check below, so that outside a race the calls at the end get an empty list
  // and a silent squeal instead of the last step's values.
  fitted.length = squeal.amount = squeal.pan = 0;
  // `readPedals` divides by `dt`, so a step of no length must not get through.
  if (dt > 0 && RACE_STATES.has(state) && remotes.cars.length > 0) {
    // Levels must be final for the whole room before the first engine runs: a car late in the list
    // can still push an earlier one out of the nearest three.
    listen(game);
    for (let i = 0; i < remotes.cars.length; i++) runEngine(game, remotes.cars[i], dt);
  }
  if (sound.e2a || fitted.length > 0) updateRemote(e2(game), fitted, dt);
  setOtherTireSlip(audio, squeal.amount, squeal.pan);
}

/** The car that the player watches, heard from behind its own wheel; null while there is none, or it was cut off. */
export function watchedSound({ remotes: { cars, watchId }, settings }: Game): RemoteSound | null {
  for (let i = 0; i < cars.length; i++) if (cars[i].id === watchId) return remoteSoundOf(cars[i], settings);
  return null;
}

/** Finds how loud each car is, and from which side. */
function listen({ remotes, player, settings }: Game): void {
  const kits = switchOn('escape2');
  // With the sound parts on, switching the others' cars off makes the volume 0; without them,
  // neither setting touches this level.
  const volume = kits ? Number(settings.othersCars) * (settings.othersCarsVol / 100) : 1;
  nearest.length = 0;
  for (let i = 0; i < remotes.cars.length; i++) {
    const car = remotes.cars[i];
    const heard = remoteSoundOf(car, settings);
    const { x, z } = car.group.position;
    heard.x = x - player.x;
    heard.distanceM = kits ? Math.sqrt(heard.x * heard.x + z * z) : Math.abs(z);
    heard.level = nearness(heard) * volume;
    // With the sound parts on, the same sideways offset counts for less further ahead: 3 m to the
    // side gives 0.6 right beside the player, but 0.2 at 10 m along the road.
    heard.pan = kits
      ? clamp(heard.x / (Math.abs(z) + PAN.nearM), -PAN.most, PAN.most)
      : clamp(heard.x / PAN.plainM, -PAN.plainMost, PAN.plainMost);
    if (car.id === remotes.watchId) {
      // The watched car is heard in full and from the middle, whatever the distance and volume. It
      // is not ranked, so it neither takes a place nor can lose one.
      heard.level = 1;
      heard.pan = 0;
    } else if (kits && isDriving(car)) {
      rank(heard);
    }
  }
}

function nearness({ distanceM }: RemoteSound): number {
  // The floor of 0 must come before the power: a negative number raised to 1.5 would give NaN for
  // cars out of range.
  return Math.max(0, 1 - distanceM / HEARING.rangeM) ** HEARING.falloff * HEARING.level;
}

function isDriving({ st, group }: RemoteCar): boolean {
  return st === 'run' && group.visible;
}

/** Keeps the nearest few, and silences whoever they push out. */
function rank(heard: RemoteSound): void {
  // Insertion from the far end: with 10, 20 and 40 m listed, a car at 30 m moves the 40 m one to
  // the fourth place, where it is muted and cut off. At equal distance the car listed first stays
  // ahead.
  let place = nearest.length;
  for (; place > 0 && nearest[place - 1].distanceM > heard.distanceM; place--) nearest[place] = nearest[place - 1];
  nearest[place] = heard;
  if (nearest.length <= MOST_HEARD) return;
  nearest[MOST_HEARD].level = 0;
  nearest.length = MOST_HEARD;
}

function runEngine(game: Game, car: RemoteCar, dt: number): void {
  const heard = remoteSoundOf(car, game.settings);
  const { now } = heard;
  // Pedals are followed even for a car that is not driving, so that speed and nitro time are up to
  // date when it returns. The `was` fields and `lastGear` are written last, because the calls
  // between find shifts, lifts and nitro starts by comparing with them.
  readPedals(heard, car, dt);
  if (isDriving(car)) {
    readRevs(heard, car, dt);
    soundNitro(game, car, heard);
    runParts(game, car, heard);
    changeGear(game, car, heard, dt);
    backfire(game, car, heard, dt);
    burnTyres(game, car, heard, dt);
    letTurboGo(game, car, heard, dt);
    heard.lastGear = now.gear;
  } else {
    heard.spool = 0;
    // -1 means no known gear, so the first gear after a return is not taken for a shift.
    heard.lastGear = -1;
  }
  heard.wasOnThrottle = now.throttle;
  heard.wasBoosting = now.boosting;
}

function readPedals(heard: RemoteSound, { exhaust, boosting, showV, snd }: RemoteCar, dt: number): void {
  const { now } = heard;
  // Needs the speed of the step before, so it must come ahead of the next line. The smoothing
  // keeps a single uneven speed report from deciding the guess.
  heard.acceleration = damp(heard.acceleration, (showV - heard.speed) / dt, GUESS.rate, dt);
  heard.speed = showV;
  heard.sinceNitro = boosting ? 0 : heard.sinceNitro + dt;
  if (heard.wasBoosting && !boosting) exhaust.afterFire(NITRO_AFTER_FIRE);
  now.boosting = boosting;
  const keepsUp = heard.acceleration > -GUESS.slowing && showV > GUESS.fromSpeed;
  const guess = heard.sinceNitro < GUESS.afterNitro || keepsUp;
  // Nitro counts as throttle whatever the car reports; the guess is used only when it reports no
  // pedals.
  now.throttle = boosting || (tellsPedals(snd) ? tellsThrottle(snd) : guess);
}

function readRevs(heard: RemoteSound, { showV }: RemoteCar, dt: number): void {
  const { now } = heard;
  const { gear, rpm } = autoGear(showV, heard.gears, undefined, heard.revs);
  now.gear = gear;
  now.rpm = Math.min(1, rpm);
  // Revs stop at 1, but nitro can take the spool to 1.15. It climbs slowly and falls much faster
  // once the throttle closes.
  const wanted = now.throttle && showV > SPOOL.fromSpeed ? now.rpm * (now.boosting ? SPOOL.nitro : 1) : 0;
  heard.spool = damp(heard.spool, wanted, wanted > heard.spool ? SPOOL.up : SPOOL.down, dt);
}

function soundNitro({ audio, remotes, graphics }: Game, { id }: RemoteCar, heard: RemoteSound): void {
  // Only the step in which the nitro starts gets past this.
  if (!heard.now.boosting || heard.wasBoosting || id === remotes.watchId || remotes.lite || graphics.micro) return;
  if (heard.level > HEARING.audible) playRemoteNitro(audio, heard.level, heard.pan);
}

function runParts({ remotes, settings }: Game, { id, look, group }: RemoteCar, heard: RemoteSound): void {
  if (!look.sx || !switchOn('escape2') || !settings.othersCars || id === remotes.watchId) return;
  const { parts, now } = heard;
  parts.x = heard.x;
  parts.z = group.position.z;
  parts.d = heard.distanceM;
  parts.rpm = now.rpm;
  parts.throttle = now.throttle;
  parts.boosting = now.boosting;
  parts.gain = settings.othersCarsVol / 100;
  // Merely lists the car; `updateRemoteEngines` passes the full list on once, after the last car.
  fitted.push(parts);
}

function changeGear({ audio, settings }: Game, { exhaust, showV }: RemoteCar, heard: RemoteSound, dt: number): void {
  const { now, lastGear } = heard;
  heard.shiftCooldown -= dt;
  if (lastGear < 0 || now.gear === lastGear || showV <= SHIFT.fromSpeed) return;
  const direction = Math.sign(now.gear - lastGear);
  // The flame comes before the checks on cooldown, setting and loudness, so it shows even when the
  // pop is not heard.
  if (direction > 0 && now.throttle) exhaust.shiftFire(SHIFT.flame);
  if (heard.shiftCooldown > 0 || !settings.shiftPops || heard.level <= HEARING.audible) return;
  // An upshift off the throttle stays quiet, while a downshift may pop either way. The cooldown
  // starts only when a pop is played.
  if (direction > 0 && !now.throttle) return;
  heard.shiftCooldown = SHIFT.cooldown;
  playShiftPops(audio, direction, SHIFT.strength, heard);
}

function backfire(game: Game, { exhaust, look }: RemoteCar, heard: RemoteSound, dt: number): void {
  heard.backfire.ecu = lookEcuCode(look);
  // Runs in each driving step, heard or not, since it is given the time that has passed; a distant
  // car still shows its flames.
  const bangs = heard.backfire.update(dt, heard.now);
  for (let i = 0; i < bangs.length; i++) {
    exhaust.bang(bangs[i].power, bangs[i].flame);
    if (bangs[i].sound && heard.level > HEARING.audible) soundBang(game, bangs[i], heard);
  }
}

function soundBang(game: Game, { ecu, power, burst }: Bang, heard: RemoteSound): void {
  const { pops } = game.settings;
  if (!ecu) playPop(game.audio, power, pops, heard);
  else if (pops !== 'off') playEcu(e2(game), ecu, power, burst, heard);
}

function burnTyres({ audio, run, settings }: Game, { exhaust, w }: RemoteCar, heard: RemoteSound, dt: number): void {
  if (!run.perfRun) return;
  remoteBurn(w, burn);
  const amount = Math.max(burn.hold, burn.launch) * heard.level;
  // There is one squeal for all the cars, so the loudest sets both its strength and its side.
  if (amount > squeal.amount) {
    squeal.amount = amount;
    squeal.pan = heard.pan;
  }
  // Back to 0 when the burn ends, so the next one bangs at once. During a burn the bangs follow
  // 0.1 to 0.28 s apart.
  heard.burnPop = burn.hold > BURN_BANGS.from ? heard.burnPop - dt : 0;
  if (burn.hold <= BURN_BANGS.from || heard.burnPop > 0) return;
  heard.burnPop = BURN_BANGS.every + BURN_BANGS.spread * Math.random();
  const power = BURN_BANGS.least + BURN_BANGS.more * Math.random();
  exhaust.bang(power, settings.threeStep);
  // These bangs belong to the burn, so with the pops set to 'off' they are played as 'soft'.
  if (heard.level > HEARING.audible) playPop(audio, power, settings.pops === 'off' ? 'soft' : settings.pops, heard);
}

function letTurboGo(game: Game, { look, showV }: RemoteCar, heard: RemoteSound, dt: number): void {
  const { audio, settings, sound } = game;
  const { now, wasOnThrottle } = heard;
  heard.turboCooldown -= dt;
  // Back on the throttle, a release that is still sounding is cut short.
  if (now.throttle && !wasOnThrottle) {
    stopTurbo(audio, heard.key);
    if (sound.e2a) stopPart(sound.e2a, heard.key);
  }
  // Goes on only in the step in which the driver lifts, and not while the cooldown of an earlier
  // release runs.
  if (now.throttle || !wasOnThrottle || heard.turboCooldown > 0 || settings.turbo === 'off') return;
  if (showV <= TURBO.fromSpeed || heard.level <= HEARING.audible) return;
  heard.turboCooldown = TURBO.cooldown;
  // A lift at low revs is raised to half strength: 0.3 plays as 0.5.
  if (lookTurboCode(look) === '0') playTurboStyle(audio, settings.turbo, Math.max(TURBO.least, now.rpm), 0, heard);
  else release(e2(game), look.sx, now.rpm, heard);
}
