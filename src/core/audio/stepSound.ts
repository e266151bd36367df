/** The sound's share of a step: it tells the sound engine what the car does and where the nearest siren is. */
import { lookTurboCode } from '@/cars/look/fittedSoundKit';
import { sirenCue } from '@/hud/a11yCues';
import { gfxNow } from '@/render/quality/gfxOptions';
import type { ReplaySound } from '@/replay/ReplayState';
import {
  type CarVoice,
  DEFAULT_VOICE,
  type SoundFrame,
  setDraft,
  setEngine,
  updateSound,
} from '@/sound/engine/engineVoice';
import type { SoundPartsAudio } from '@/sound/parts/SoundPartsAudio';
import { CopRadioFrame } from '@/sound/radio/CopRadio';
import { setTunnel } from '@/sound/world/muffleStage';
import { setRain, setSiren, setSnow } from '@/sound/world/worldVoices';
import { burnoutRevs } from '../car/burnout';
import type { Game } from '../Game';
import { isPlayedOut } from '../gameQueries';
import { RACE_STATES, SIREN_STATES, WEATHER_STATES } from '../gameStates';
import { autoRevs, EngineEvents, soundTop, updateE2 } from './engineEvents';
import { OtherEngines, updateOtherEngines } from './otherEngines';
import { stepRadio } from './policeRadio';
import type { RemoteSound } from './RemoteSound';
import { updateRemoteEngines, watchedSound } from './remoteEngineEvents';

/** One-shots per second for all other cars together. */
const REMOTE_POP_RATE = { full: 20, lowCars: 6, lite: 3 } as const;
const SIREN = {
  faintest: 0.15,
  fadesOverM: 170,
  fullPanAtM: 8,
  chaserAtADistance: 0.45,
  parkedPan: 0.6,
  behindLobbyPan: -0.35,
  behindStraggler: 0.8,
} as const;

export class SoundState {
  /** The car in which the player hears themselves, whoever's it is. */
  heard: CarVoice = DEFAULT_VOICE;
  /** The car in which the player hears themselves while it is another driver's, and that driver is there. */
  watched: RemoteSound | null = null;
  readonly frame: SoundFrame = {
    active: false,
    speed: 0,
    top: 0,
    boosting: false,
    braking: false,
    scraping: false,
    throttle: false,
    pedal: 0,
    rpmOverride: null,
    rumble: false,
    mute: false,
    spool: 0,
  };
  /** The siren that is heard: its level (0 for none), its side, and where it is, if it is a car on the road. */
  readonly siren = { level: 0, pan: 0, z: null as number | null };
  readonly events = new EngineEvents();
  readonly others = new OtherEngines();
  /** The sound parts' audio; `e2` makes it for the first car that has any. */
  e2a: SoundPartsAudio | null = null;
  readonly radioFrame = new CopRadioFrame();
  /** Another app plays music, and whether the player wants the game's beside it all the same. */
  otherMusic = false;
  otherMusicKeep = false;
}

export function stepSound(game: Game): void {
  const { audio, tick } = game;
  stepRadio(game);
  audio.remotePopRate = remotePopRate(game);
  setDraft(audio, game.draft.draftK);
  listen(game, watchedSound(game));
  updateSound(audio, fillSoundFrame(game));
  updateRemoteEngines(game, tick.liveDt);
  updateOtherEngines(game, tick.liveDt);
  updateE2(game, tick.dt);
  soundSurroundings(game);
  soundSiren(game);
}

/** Asked anew in every step, so that no change to the player's own car can make it heard over another's. */
function listen({ audio, sound, remotes, fantasma, kit }: Game, watched: RemoteSound | null): void {
  sound.watched = watched;
  // A driver who was cut off is waited for, and stays in the player's ear.
  if (watched) sound.heard = watched;
  else if (remotes.watchId === null) sound.heard = fantasma.voice ?? kit.voice;
  setEngine(audio, sound.heard);
}

function remotePopRate({ remotes }: Game): number {
  if (remotes.lite) return REMOTE_POP_RATE.lite;
  return gfxNow.cars === 'low' ? REMOTE_POP_RATE.lowCars : REMOTE_POP_RATE.full;
}

function fillSoundFrame(game: Game): SoundFrame {
  const { state, player } = game;
  const { frame, watched } = game.sound;
  const running = state === 'running';
  const countdown = state === 'countdown';
  const watching = state === 'spectating';
  const onThrottle = watching ? watched?.now.throttle === true : player.throttle;
  frame.active = game.rev.previewInd || running || countdown || state === 'crashing' || watching;
  frame.speed = game.rev.previewInd ? 0 : player.speed;
  frame.top = soundTop(game);
  frame.boosting = player.boosting && state !== 'menu';
  frame.braking = player.braking;
  // Behind the summary the car is frozen as it was, perhaps against the wall.
  frame.scraping = player.scraping && RACE_STATES.has(state);
  frame.rumble = running && player.onShoulder;
  frame.throttle = countdown || ((running || watching) && onThrottle);
  frame.pedal = running ? player.pedal : Number(frame.throttle);
  frame.rpmOverride = game.tick.rpmOverride;
  frame.mute = !game.rev.previewInd && engineMuted(game);
  frame.spool = turboSpool(game, onThrottle);
  if (state === 'replay') soundAsRecorded(frame, game.replay.rplSound);
  return frame;
}

/** The engine of a replay follows what was recorded, since nobody is at the pedals. */
function soundAsRecorded(frame: SoundFrame, { on, boosting, braking }: ReplaySound): void {
  frame.active = on;
  frame.mute = !on;
  frame.boosting = on && boosting;
  frame.braking = on && braking;
  frame.throttle = on && !braking;
  frame.pedal = Number(frame.throttle);
}

function engineMuted({ state, settings, settingsUi, sound, tick, garage }: Game): boolean {
  // The V8 kit's idle would drown the menus.
  const atRest = state === 'menu' || state === 'gameover' || state === 'busted' || state === 'finished';
  const drowns = atRest && sound.heard.v8 && !garage.garageOpen && tick.rpmOverride === null;
  const unwanted = drowns || (state === 'menu' && !settings.garageSound);
  // In the settings the engine idles all the same, so that its volume can be set by ear.
  return unwanted && !settingsUi.settingsOpen;
}

function turboSpool(game: Game, onThrottle: boolean): number {
  const { settings, sound } = game;
  if (game.rev.previewInd) return game.tick.rpmOverride ?? 0;
  // A turbo from the sound parts brings its own whistle.
  if (settings.turbo === 'off' || lookTurboCode(sound.heard) !== '0') return 0;
  if (burnoutRevs(game.effects.burn)) return 1;
  return onThrottle ? autoRevs(game).rpm : 0;
}

function soundSurroundings({ audio, state, zone, weather, film }: Game): void {
  if (state === 'paused') return;
  const outdoors = WEATHER_STATES.has(state) ? 1 - zone.tunnelK : 0;
  setRain(audio, weather.rainK * outdoors);
  setSnow(audio, weather.snowK * outdoors, weather.snow?.gust ?? 0);
  setTunnel(audio, film.phase === 'exit' ? 0 : zone.tunnelK);
}

function soundSiren(game: Game): void {
  const { siren } = game.sound;
  siren.level = siren.pan = 0;
  siren.z = null;
  chooseSiren(game, siren);
  setSiren(game.audio, siren.level > 0, siren.level, siren.pan);
  // In the menu nobody has to be warned of it.
  sirenCue(siren.level > 0 && game.state !== 'menu', siren.level, siren.pan, siren.z);
}

function chooseSiren(game: Game, siren: SoundState['siren']): void {
  const { state, police, chase, player, film, replay, online, siege } = game;
  if (state === 'replay') {
    const { rplSound } = replay;
    if (!rplSound.on) return;
    siren.level = rplSound.siren;
    siren.pan = rplSound.sirenPan;
  } else if (state === 'menu') {
    siren.level = siege.cerco?.cercoSiren ?? 0;
    siren.pan = SIREN.behindLobbyPan;
  } else if (!SIREN_STATES.has(state) || isPlayedOut(game)) {
    return;
  } else if (film.sirenVol >= 0) {
    siren.level = film.sirenVol;
    siren.pan = SIREN.parkedPan;
  } else if (chase.active) {
    siren.level = chase.heat > 0 || chase.glued ? 1 : SIREN.chaserAtADistance;
  } else if (police.nearest && (police.status === 'pursuit' || police.status === 'arrest')) {
    const { x, z } = police.nearest;
    siren.level = Math.max(SIREN.faintest, 1 - Math.abs(z) / SIREN.fadesOverM);
    siren.pan = (x - player.x) / SIREN.fullPanAtM;
    siren.z = z;
  } else if (online.copBehind) {
    siren.level = SIREN.behindStraggler;
  }
}
