/** What moves and glows in a cabin while somebody looks at it: wheel, gauges, charm, rain, and the lamps that go by. */
import { clamp, msToKmh } from '@/base/maths';
import { cambioState } from '@/player/gears/Gearbox';
import { autoGear, type GearState, gearCountOf } from '@/player/gears/gearTables';
import { a11yState } from '@/shell/a11y/a11yState';
import type { CockpitDirector } from '../director/CockpitDirector';
import { displayValues } from '../displays/displayMaterials';
import { gaugeJitter } from '../gaugeJitter';
import type { InteriorParts } from '../interior/interiorRecords';
import { faceTowards } from '../interior/parts/pieces';
import { aimCabinLight, cabinLight, clearGlows, setGlow } from '../materials/cabinLight';
import { lookNow } from '../view/carSpace';
import { turnWheel } from '../view/wheelTurn';

/** On the limiter the needle trembles from here up to the end of the scale, and from `warnsFrom` on the screen warns. */
const REVS = { limited: 0.84, warnsFrom: 0.985 } as const;
/** Street lamps stand this far apart, and their light comes in ahead of the windscreen and leaves behind the cabin. */
const LAMPS = { everyM: 24, marginM: 0.6, strength: 0.55, photosensitive: 0.12, softness: 0.6, fullSpeed: 8 } as const;
const TALL_MIRROR_M = 0.005;

/** How the car drives, whoever's it is. */
class CabinDrive {
  speed = 0;
  steer = 0;
  boost = 0;
  boosting = false;
  braking = false;
  launching = false;
}

export class CabinGauges {
  readonly drive = new CabinDrive();
  readonly gears: GearState = { gear: 0, rpm: 0 };
  limiter = false;
  /** The last reading of the engine's own gauge. */
  n = -1;
  /** Metres driven since the last lamp but many. */
  lampM = 0;
  /** The screen that the mirror was hung for. */
  tall: boolean | null = null;
}

export function updateCabin(director: CockpitDirector, parts: InteriorParts, dt: number): void {
  const { gauges, game, choices, rain, preview, car } = director;
  const { drive } = gauges;
  readDrive(director);
  turnWheel(director, parts.wheel, drive.steer, dt);
  choices.charm?.update(dt, drive);
  readGauges(director);
  showGauges(director, parts);
  const rainK = preview.active ? 0 : game.weather.rainK * (1 - game.zone.tunnelK);
  rain?.update(dt, rainK, drive.speed, a11yState.reduceMotion);
  aimCabinLight(car.carM, game.rig.camera);
  passLamps(gauges, parts, dt);
  shineGlows(parts);
  hangMirror(gauges, parts, game.rig.camera.aspect < 1);
}

function readDrive({ gauges: { drive }, game: { player }, watched: { spec } }: CockpitDirector): void {
  const { speed, steer, boosting } = spec ?? player;
  drive.speed = speed;
  drive.steer = steer;
  drive.boosting = boosting;
  drive.boost = spec ? 0 : player.boost;
  drive.braking = !spec && player.braking;
  drive.launching = !spec && player.body.launching;
}

/** The engine's sound tells its revs; without it, they follow from the gearbox or from the speed. */
function readGauges(director: CockpitDirector): void {
  const { gauges, game, watched, replay } = director;
  const { gears, drive } = gauges;
  const { gauge } = game.audio;
  const isFresh = gauge.n !== gauges.n && !replay.active && !watched.spec;
  const isManual = cambioState.on && !watched.spec;
  gauges.n = gauge.n;
  gauges.limiter = isFresh ? gauge.limiter : drive.launching || (isManual && cambioState.limiter);
  if (isFresh) {
    gears.gear = gauge.gear;
    gears.rpm = gauge.rpm;
  } else if (isManual) {
    gears.gear = cambioState.gear;
    gears.rpm = Math.min(1, cambioState.rpm);
  } else {
    autoGear(drive.speed, gearCountOf(lookNow(director).model), undefined, gears);
  }
  // The engine's own reading flutters by itself.
  if (gauges.limiter && !isFresh) gears.rpm = REVS.limited + Math.random() * (1 - REVS.limited);
  if (gaugeJitter.rpm !== 0) gears.rpm = clamp(gears.rpm + gaugeJitter.rpm, 0, 1);
}

function showGauges({ gauges, time }: CockpitDirector, { wheel }: InteriorParts): void {
  const { drive, gears, limiter } = gauges;
  const kmh = Math.max(0, Math.round(msToKmh(drive.speed) + gaugeJitter.kmh));
  wheel.update(gears.rpm, limiter, time);
  displayValues.uDispVals.value.set(kmh, gears.rpm, gears.gear + 1, clamp(drive.boost, 0, 1));
  const warns = limiter || gears.rpm >= REVS.warnsFrom;
  displayValues.uDispFlags.value.set(warns ? 1 : 0, drive.boosting ? 1 : 0, time, 1);
}

function passLamps(gauges: CabinGauges, { layout: { wsBase, rearZ } }: InteriorParts, dt: number): void {
  const { speed } = gauges.drive;
  gauges.lampM = (gauges.lampM + speed * dt) % LAMPS.everyM;
  const share = gauges.lampM / LAMPS.everyM;
  const strength = a11yState.photo ? LAMPS.photosensitive : LAMPS.strength;
  const passing = Math.max(0, Math.sin(Math.PI * share)) ** LAMPS.softness;
  cabinLight.uCkPass.value = strength * passing * clamp(speed / LAMPS.fullSpeed, 0, 1);
  cabinLight.uCkPassZ.value = wsBase.z - LAMPS.marginM + share * (rearZ - wsBase.z + 2 * LAMPS.marginM);
}

function shineGlows({ glows }: InteriorParts): void {
  for (let slot = 0; slot < glows.length; slot++) {
    const { a, b, radius, color, k } = glows[slot];
    setGlow(slot, a, b, radius, color, k);
  }
  clearGlows(glows.length);
}

function hangMirror(gauges: CabinGauges, { mirror, layout }: InteriorParts, tall: boolean): void {
  if (tall === gauges.tall) return;
  gauges.tall = tall;
  mirror.position.x = layout.mirrorX;
  mirror.position.y = layout.mirrorY + (tall ? TALL_MIRROR_M : 0);
  faceTowards(mirror, layout.eye);
  // Nothing else in a cabin moves, so their matrices are not looked after.
  mirror.updateMatrix();
}
