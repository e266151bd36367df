/** The sound's share of a step: it tells the sound engine what the car does and where the nearest siren is. */

import { lookTurboCode } from '@/cars/look/fittedSoundKit';
import { sirenCue } from '@/hud/a11yCues';
import { gfxNow } from '@/render/quality/gfxOptions';
import { type SoundFrame, setDraft, updateSound } from '@/sound/engine/engineVoice';
import type { SoundPartsAudio } from '@/sound/parts/SoundPartsAudio';
import { CopRadioFrame } from '@/sound/radio/CopRadio';
import { setTunnel } from '@/sound/world/muffleStage';
import { setRain, setSiren, setSnow } from '@/sound/world/worldVoices';
import { burnoutRevs } from '../car/burnout';
import type { Game } from '../Game';
import { RACE_STATES, SIREN_STATES } from '../gameStates';
import { autoRevs, EngineEvents, soundTop, updateE2 } from './engineEvents';
import { OtherEngines, updateOtherEngines } from './otherEngines';
import { stepRadio } from './policeRadio';

/** One-shots per second for all other cars together. */
const REMOTE_POP_RATE = { full: 20, lowCars: 6 } as const;
const SIREN = { faintest: 0.15, fadesOverM: 170, fullPanAtM: 8, chaserAtADistance: 0.45, parkedPan: 0.6 } as const;

export class SoundState {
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
  audio.remotePopRate = gfxNow.cars === 'low' ? REMOTE_POP_RATE.lowCars : REMOTE_POP_RATE.full;
  setDraft(audio, game.draft.draftK);
  updateSound(audio, fillSoundFrame(game));
  updateOtherEngines(game, tick.liveDt);
  updateE2(game, tick.dt);
  soundSurroundings(game);
  soundSiren(game);
}

function fillSoundFrame(game: Game): SoundFrame {
  const { state, player } = game;
  const { frame } = game.sound;
  const running = state === 'running';
  const countdown = state === 'countdown';
  frame.active = game.rev.previewInd || running || countdown || state === 'crashing';
  frame.speed = game.rev.previewInd ? 0 : player.speed;
  frame.top = soundTop(game);
  frame.boosting = player.boosting && state !== 'menu';
  frame.braking = player.braking;
  // Behind the summary the car is frozen as it was, perhaps against the wall.
  frame.scraping = player.scraping && RACE_STATES.has(state);
  frame.rumble = running && player.onShoulder;
  frame.throttle = countdown || (running && player.throttle);
  frame.pedal = running ? player.pedal : Number(countdown);
  frame.rpmOverride = game.tick.rpmOverride;
  frame.mute = !game.rev.previewInd && engineMuted(game);
  frame.spool = turboSpool(game);
  return frame;
}

function engineMuted({ state, settings, settingsUi, kit, tick, garage }: Game): boolean {
  // In the settings the engine idles all the same, so that its volume can be set by ear.
  if (state === 'menu' && !settings.garageSound && !settingsUi.settingsOpen) return true;
  // The V8 kit's idle would drown the menus.
  const atRest = state === 'menu' || state === 'gameover' || state === 'busted';
  return atRest && kit.v8 && !garage.garageOpen && tick.rpmOverride === null;
}

function turboSpool(game: Game): number {
  const { player, settings, look } = game;
  if (game.rev.previewInd) return game.tick.rpmOverride ?? 0;
  // A turbo from the sound parts brings its own whistle.
  if (settings.turbo === 'off' || lookTurboCode(look) !== '0') return 0;
  if (burnoutRevs(game.effects.burn)) return 1;
  return player.throttle ? autoRevs(game).rpm : 0;
}

function soundSurroundings({ audio, state, zone, weather, film }: Game): void {
  if (state === 'paused') return;
  const outdoors = RACE_STATES.has(state) ? 1 - zone.tunnelK : 0;
  setRain(audio, weather.rainK * outdoors);
  setSnow(audio, weather.snowK * outdoors, weather.snow?.gust ?? 0);
  setTunnel(audio, film.phase === 'exit' ? 0 : zone.tunnelK);
}

function soundSiren({ audio, state, police, chase, player, film }: Game): void {
  if (film.sirenVol >= 0 && SIREN_STATES.has(state)) {
    setSiren(audio, true, film.sirenVol, SIREN.parkedPan);
    sirenCue(true, film.sirenVol, SIREN.parkedPan, null);
    return;
  }
  if (chase.active && SIREN_STATES.has(state)) {
    const level = chase.heat > 0 || chase.glued ? 1 : SIREN.chaserAtADistance;
    setSiren(audio, true, level, 0);
    sirenCue(true, level, 0, null);
    return;
  }
  const chasing = SIREN_STATES.has(state) && (police.status === 'pursuit' || police.status === 'arrest');
  const unit = chasing ? police.nearest : null;
  const level = unit ? Math.max(SIREN.faintest, 1 - Math.abs(unit.z) / SIREN.fadesOverM) : 0;
  const pan = unit ? (unit.x - player.x) / SIREN.fullPanAtM : 0;
  setSiren(audio, unit !== null, level, pan);
  sirenCue(unit !== null, level, pan, unit?.z ?? null);
}
