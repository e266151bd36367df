/**
 * Every field of the player's settings, once: its values, its default, and how older records are understood.
 *
 * A field `xSet` marks that the player chose `x`. Without its mark a field follows the current default, so a new
 * default reaches everyone who never chose. Records from before a mark existed show a choice by differing from the
 * default of their day.
 */
import { asRecord, booleanOr, isFiniteNumber, isOneOf, numberIn, oneOf, type RawRecord } from '@/base/fields';
import { deviceNavigator, isIosDevice, isTouchFirst, mediaMatches } from '@/shell/device';
import { QUALITY_TIERS, type QualityTier } from '@/shell/gpuTier';

/** Written with every save: the versions of the quality scale, of music mixing and of the voice chat. */
export const VERSION_MARKS = { qv: 2, mixV: 2, vcV: 1 } as const;

export const VOL_CHANNELS = ['engine', 'turbo', 'exhaust', 'nitro', 'others', 'ambient', 'fx', 'tires'] as const;
export type VolChannel = (typeof VOL_CHANNELS)[number];

// biome-ignore format: a list of names reads better in rows
const NITRO_COLOR_IDS = [
  'blue', 'purple', 'green', 'orange', 'red', 'pink', 'white', 'yellow', 'cyan', 'gold',
  'rgb', 'rks1_chall', 'sakura', 'toxico', 'tempestade',
] as const;

const RENAMED_TURBOS = new Map<unknown, string>([
  ['flutter', 'ks'],
  ['bov', 'cone'],
]);

const STRONG_DENOISE_MEMORY_GB = 4;
const SATURATION = { min: 0.5, max: 2, neutral: 1, tolerance: 0.001 } as const;

/** Makes settings out of whatever was stored; an empty record gives the defaults. */
export function parseSettings(raw: RawRecord) {
  return {
    ...graphics(raw),
    ...audio(raw),
    ...exhaust(raw),
    ...controls(raw),
    ...camera(raw),
    ...hud(raw),
    ...company(raw),
    ...nameTags(raw),
  };
}

/** The stored tier on today's scale, where what used to be called high is medium. */
export function storedQuality(raw: RawRecord): QualityTier | null {
  const quality = oneOf(raw.quality, QUALITY_TIERS, null);
  return quality === 'high' && predates(raw, 'qv') ? 'medium' : quality;
}

/** A record that a newer build wrote is not an old one: its fields are taken as they are. */
function predates(raw: RawRecord, mark: keyof typeof VERSION_MARKS): boolean {
  const version = raw[mark];
  return !isFiniteNumber(version) || version < VERSION_MARKS[mark];
}

function wholeIn(value: unknown, min: number, max: number, fallback: number): number {
  return Math.round(numberIn(value, min, max, fallback));
}

function graphics(raw: RawRecord) {
  const quality = storedQuality(raw) ?? 'medium';
  const qualityAuto = booleanOr(raw.qualityAuto, true);
  const trails = oneOf(raw.trails, ['all', 'mine', 'none'], 'mine');
  const trailsSet = booleanOr(raw.trailsSet, raw.trails !== undefined && trails !== 'all');
  const lightFx = oneOf(raw.lightFx, ['normal', 'soft', 'none'], 'normal');
  const lightFxSet = booleanOr(raw.lightFxSet, lightFx !== 'normal');
  const saturation: number = numberIn(raw.saturation, SATURATION.min, SATURATION.max, SATURATION.neutral);
  const saturationSet = booleanOr(raw.saturationSet, Math.abs(saturation - SATURATION.neutral) > SATURATION.tolerance);
  return {
    quality,
    /** The game picks the tier, until the player does. */
    qualityAuto,
    /** The lightest mode, below the low tier. Only the game turns it on. */
    lite: raw.lite === true && qualityAuto && quality === 'low',
    particles: oneOf(raw.particles, QUALITY_TIERS, 'medium'),
    /** The particle level follows the tier, until the player picks one. */
    particlesAuto: booleanOr(raw.particlesAuto, true),
    trailsSet,
    /** Whose car trails are drawn. */
    trails: trailsSet ? trails : 'mine',
    lightFxSet,
    /** Glows, lamp pools and screen flashes. */
    lightFx: lightFxSet ? lightFx : 'normal',
    saturationSet,
    saturation: saturationSet ? saturation : SATURATION.neutral,
    /** The scene behind the menu. */
    lobbyScene: oneOf(raw.lobbyScene, ['auto', 'chase', 'cerco', 'alt'], 'auto'),
  };
}

function audio(raw: RawRecord) {
  const ios = isIosDevice();
  return {
    sound: booleanOr(raw.sound, true),
    /** The master volume, 0 to 1. */
    volume: numberIn(raw.volume, 0, 1, 0.5),
    /** Each channel's volume, 0 to 100. */
    vol: channelVolumes(asRecord(raw.vol)),
    music: booleanOr(raw.music, true),
    musicVolume: numberIn(raw.musicVolume, 0, 1, 0.7),
    /** Other apps' music keeps playing with the game. */
    mixMusic: ios && predates(raw, 'mixV') ? false : booleanOr(raw.mixMusic, !ios),
    /** The player's own files take the place of the game's music. */
    myMusic: booleanOr(raw.myMusic, false),
    policeRadio: booleanOr(raw.policeRadio, true),
    /** The outside is muffled in the cockpit view. */
    cabinMuffle: booleanOr(raw.cabinMuffle, true),
    garageSound: booleanOr(raw.garageSound, true),
  };
}

function channelVolumes(raw: RawRecord): Record<VolChannel, number> {
  const volumes = VOL_CHANNELS.map((channel) => [channel, wholeIn(raw[channel], 0, 100, 50)]);
  return Object.fromEntries(volumes);
}

function exhaust(raw: RawRecord) {
  const shiftPopsSet = booleanOr(raw.shiftPopsSet, false);
  const turbo = oneOf(RENAMED_TURBOS.get(raw.turbo) ?? raw.turbo, ['real', 'ks', 'cone', 'off'], 'real');
  const turboSet = booleanOr(raw.turboSet, raw.turbo !== undefined && turbo !== 'ks');
  return {
    /** Rev-limiter pops and flames on the start line. */
    threeStep: booleanOr(raw.threeStep, true),
    /** Pops and bangs when lifting off, and the flames that come with them. */
    pops: oneOf(raw.pops, ['off', 'soft', 'hard'], 'soft'),
    liftFlames: booleanOr(raw.liftFlames, true),
    shiftPopsSet,
    /** An ignition cut at every gear change. */
    shiftPops: shiftPopsSet && raw.shiftPops === true,
    nitroFlames: booleanOr(raw.nitroFlames, true),
    nitroColor: oneOf(raw.nitroColor, NITRO_COLOR_IDS, 'blue'),
    turboSet,
    /** The style of the blow-off sound. */
    turbo: turboSet ? turbo : 'real',
  };
}

function controls(raw: RawRecord) {
  return {
    /** How a touch screen steers. */
    steer: oneOf(raw.steer, ['buttons', 'drag', 'tilt', 'wheel'], 'buttons'),
    /** Softer steering toward a car alongside. */
    steerAssist: booleanOr(raw.steerAssist, true),
    /** In percent. */
    steerSens: wholeIn(raw.steerSens, 50, 150, 100),
    steerSmooth: wholeIn(raw.steerSmooth, 0, 100, 0),
    /** Who holds the throttle. */
    accel: oneOf(raw.accel, ['manual', 'auto'], 'auto'),
    gearbox: oneOf(raw.gearbox, ['auto', 'manual'], 'auto'),
    gearHint: booleanOr(raw.gearHint, true),
    gearBtns: booleanOr(raw.gearBtns, true),
    hornButton: booleanOr(raw.hornButton, false),
    hazardButton: booleanOr(raw.hazardButton, false),
    /** The size of the touch buttons, and whether pedals and steering change sides. */
    hudSize: oneOf(raw.hudSize, ['small', 'normal', 'large'], 'normal'),
    hudSide: oneOf(raw.hudSide, ['normal', 'swap'], 'normal'),
    /** The touch buttons hide while a pad or keyboard is used. */
    touchAutoHide: booleanOr(raw.touchAutoHide, true),
    /** Follow the device's rotation even while it is locked. */
    rotateFree: booleanOr(raw.rotateFree, false),
    orientacao: oneOf(raw.orientacao, ['h', 'v'], 'h'),
  };
}

function camera(raw: RawRecord) {
  const leaderCamSet = booleanOr(raw.leaderCamSet, raw.leaderCam === false);
  return {
    /** How much the camera opens, pulls back, tilts and shakes. */
    camera: oneOf(raw.camera, ['soft', 'normal', 'aggressive'], 'normal'),
    camView: oneOf(raw.camView, ['far', 'near', 'bumper', 'pc'], 'far'),
    leaderCamSet,
    /** Online, the camera pulls back to show who passes. */
    leaderCam: leaderCamSet && raw.leaderCam === true,
  };
}

function hud(raw: RawRecord) {
  return {
    /** Both in percent. */
    hudOpacity: wholeIn(raw.hudOpacity, 0, 100, 100),
    hudScale: wholeIn(raw.hudScale, 60, 130, 100),
    /** Race alerts as texts or as icons, which of them appear, and how large. */
    hudStyle: oneOf(raw.hudStyle, ['default', 'simple'], 'default'),
    raceAlerts: oneOf(raw.raceAlerts, ['all', 'key', 'min'], 'all'),
    avisos: oneOf(raw.avisos, ['normal', 'discretos', 'minimos'], isTouchFirst() ? 'discretos' : 'normal'),
    /** Warnings of police and roadblocks ahead. */
    detector: booleanOr(raw.detector, true),
    /** The large distance counter in the centre. */
    distCounter: booleanOr(raw.distCounter, false),
    distUnit: oneOf(raw.distUnit, ['m', 'km'], 'm'),
    /** A clean screen, for recording video. */
    recMode: booleanOr(raw.recMode, false),
    /** First-time hints. */
    tips: booleanOr(raw.tips, true),
    /** A notification when a container is ready. */
    cxNotify: booleanOr(raw.cxNotify, true),
  };
}

/** What is seen and heard of other players. */
function company(raw: RawRecord) {
  return {
    hearHorns: booleanOr(raw.hearHorns, true),
    /** Their engines, and how loud, 0 to 100. */
    othersCars: booleanOr(raw.othersCars, true),
    othersCarsVol: wholeIn(raw.othersCarsVol, 0, 100, 70),
    othersHeli: booleanOr(raw.othersHeli, true),
    /** The opacity, in percent, of a car that blocks the view. */
    othersFade: oneOf(raw.othersFade, ['100', '75', '50', '25'], '100'),
    /** The standings in the corner, and the race scoreboard. */
    mpBoard: oneOf(raw.mpBoard, ['compact', 'hidden'], 'compact'),
    raceBoard: booleanOr(raw.raceBoard, true),
    /** The player's own microphone. */
    voice: predates(raw, 'vcV') || booleanOr(raw.voice, true),
    voiceHear: booleanOr(raw.voiceHear, true),
    voiceVolume: numberIn(raw.voiceVolume, 0, 1, 0.8),
    voiceDenoise: oneOf(raw.voiceDenoise, ['normal', 'forte'], affordsStrongDenoise() ? 'forte' : 'normal'),
    radioHear: booleanOr(raw.radioHear, true),
    /** The push-to-talk button. */
    radioTalk: booleanOr(raw.radioTalk, true),
    radioBeep: oneOf(raw.radioBeep, ['normal', 'soft', 'off'], 'soft'),
    roomChat: booleanOr(raw.roomChat, true),
    menuChat: booleanOr(raw.menuChat, true),
    /** The staff's joke effects in free roam. */
    zoeira: booleanOr(raw.zoeira, true),
  };
}

function affordsStrongDenoise(): boolean {
  const { userAgent, deviceMemory = 0 } = deviceNavigator();
  return userAgent !== undefined && (!mediaMatches('(pointer: coarse)') || deviceMemory >= STRONG_DENOISE_MEMORY_GB);
}

function nameTags(raw: RawRecord) {
  const choices = 'tagShow' in raw ? raw : earlierTagChoices(raw);
  return {
    /** What the tags over other cars show, whose, and from how far. */
    tagShow: oneOf(choices.tagShow, ['tags', 'name', 'mark', 'none'], 'tags'),
    tagWho: oneOf(choices.tagWho, ['all', 'friends'], 'all'),
    tagDist: oneOf(choices.tagDist, ['near', 'mid', 'far'], 'far'),
    /** The opacity, in percent, of a tag that blocks the view. */
    tagDim: oneOf(raw.tagDim, ['100', '50', '25', '10'], '25'),
    tagSize: oneOf(raw.tagSize, ['small', 'medium', 'large'], 'medium'),
  };
}

/** Name tags were once a single choice, `nameTags`, and a style. */
function earlierTagChoices(raw: RawRecord): RawRecord {
  const earlierDefault = isTouchFirst() ? 'near' : 'all';
  const chosen = booleanOr(raw.nameTagsSet, raw.nameTags !== earlierDefault);
  const choice = chosen && isOneOf(raw.nameTags, ['near', 'friends', 'none']) ? raw.nameTags : 'all';
  const style = raw.nameStyle === 'clean' && raw.nameStyleSet !== false ? 'mark' : 'tags';
  return {
    tagShow: choice === 'none' ? 'none' : style,
    tagWho: choice === 'friends' ? 'friends' : 'all',
    tagDist: choice === 'near' ? 'near' : 'far',
  };
}
