/** The one place where a changed setting reaches the game and the device's storage. */
import { applyTipsSetting } from '@/coach/tips/raceTips';
import { applyRadioSetting } from '@/core/audio/policeRadio';
import { syncMusic } from '@/core/audio/raceMusic';
import { applyAccelMode, applyControlFeel } from '@/core/car/controlSettings';
import { applyCambio } from '@/core/car/manualGears';
import type { Game } from '@/core/Game';
import { applyPickedLightFx, applyPickedParticles, applyPickedSaturation } from '@/core/graphics/applyOptions';
import { applyPickedQuality } from '@/core/graphics/qualitySwitch';
import { applyNitroStyle } from '@/garage/look/engineKits';
import { applyRadioHearing, syncRadio } from '@/group/radio/raceRadio';
import { setHudOpacity } from '@/hud/Hud';
import { applyHudSettings } from '@/hud/hudSettings';
import { setRecMode } from '@/hud/race/cleanScreen';
import { onLobbySetting } from '@/lobby/scenes/sceneSwitch';
import { applyVoiceHear, applyVoiceTalk } from '@/online/match/raceVoice';
import { syncRoomChat } from '@/online/people/roomChat/roomChat';
import { setStyle } from '@/player/camera/CameraRig';
import { setTrailShow } from '@/render/trails/TrailFx';
import { renderSettings } from '@/settings/settingsEntry';
import { setScreenOrientation, setScreenRotation } from '@/shell/page/screenOrientation';
import { type Settings, saveSettings } from '@/shell/settings/settings';
import { setMusicVolume } from '@/sound/music/MusicMixer';
import { showSilentTip } from '@/sound/silentSwitchTip';
import { setMixAll, setMixWithOthers, setSoundEnabled, setVolume } from '@/sound/soundCore';
import { setCabin as muffle } from '@/sound/world/muffleStage';
import { applyNoticeSetting } from './containerNotices';

/** Settings without a line here are read by their users each time. */
const EFFECTS: { readonly [Key in keyof Settings]?: (game: Game) => void } = {
  // The picture
  orientacao: ({ settings }) => void setScreenOrientation(settings.orientacao),
  quality: applyPickedQuality,
  lightFx: applyPickedLightFx,
  particles: applyPickedParticles,
  saturation: applyPickedSaturation,
  trails: ({ settings }) => setTrailShow(settings.trails),
  camera: ({ rig, settings }) => setStyle(rig, settings.camera),
  camView({ rig, settings }) {
    rig.view = settings.camView;
  },

  // The HUD
  recMode: ({ hud, settings }) => setRecMode(hud, settings.recMode),
  // The setting counts in percent and the HUD takes a fraction, so 80 arrives as 0.8.
  hudOpacity: ({ hud, settings }) => setHudOpacity(hud, settings.hudOpacity / 100),
  hudScale: applyControlFeel,
  tips: applyTipsSetting,
  avisos: applyHudSettings,
  hudStyle: applyHudSettings,
  raceAlerts: applyHudSettings,
  raceBoard: applyHudSettings,
  distCounter: applyHudSettings,
  distUnit: applyHudSettings,

  // The controls
  accel: applyAccelMode,
  steer: applyAccelMode,
  steerAssist: applyAccelMode,
  steerSens: applyControlFeel,
  steerSmooth: applyControlFeel,
  hudSize: applyAccelMode,
  hudSide: applyAccelMode,
  touchAutoHide: ({ ctlHide, settings }) => ctlHide.setEnabled(settings.touchAutoHide),
  gearbox: applyCambio,
  gearHint: applyCambio,
  gearBtns: applyCambio,
  rotateFree: ({ settings }) => setScreenRotation(settings.rotateFree),

  // The sound
  sound(game) {
    // Music and the police radio have functions of their own, which run again after the switch so
    // that a change of the sound reaches them too.
    setSoundEnabled(game.audio, game.settings.sound);
    syncMusic(game);
    applyRadioSetting(game);
  },
  volume: ({ audio, settings }) => setVolume(audio, settings.volume),
  vol: ({ audio, settings }) => setMixAll(audio, settings.vol),
  music(game) {
    // Choosing the game's music gives up the player's own. The field is changed directly, so the
    // effect of myMusic does not run for it. That is enough, because applyMusicChoice reads the
    // new value next and applySetting saves the whole record afterwards. When music is switched
    // off, myMusic keeps its value.
    if (game.settings.music) game.settings.myMusic = false;
    applyMusicChoice(game);
  },
  myMusic(game) {
    applyMusicChoice(game);
    // The tip belongs to switching on only. Unlike music above, this entry leaves the other field
    // alone, so music keeps its value when myMusic becomes true.
    if (game.settings.myMusic) showSilentTip();
  },
  mixMusic: applyMusicChoice,
  musicVolume: ({ music, settings }) => setMusicVolume(music, settings.musicVolume),
  policeRadio: applyRadioSetting,
  // The setting alone muffles nothing: the view must also be from the cockpit, or from inside
  // while spectating. With the camera outside, false is passed on even when the setting has just
  // been switched on.
  cabinMuffle: ({ audio, rig, settings, spectate }) =>
    muffle(audio, settings.cabinMuffle && (rig.inCockpit || spectate.specInsideNow)),
  radioHear: applyRadioHearing,

  // The menu
  lobbyScene: onLobbySetting,
  menuChat: ({ screens }) => screens.community.ui.syncPeek(),

  // The others
  cxNotify: (game) => void applyNoticeSetting(game),
  roomChat: syncRoomChat,
  radioTalk: syncRadio,
  voiceVolume: ({ screens }) => screens.radio.ui.applyVolume(),
  voice: (game) => void applyVoiceTalk(game),
  voiceHear: applyVoiceHear,
  mpBoard: ({ screens, settings }) => screens.liveBoard.ui.setBoardMode(settings.mpBoard),

  // The car
  nitroFlames: applyNitroStyle,
  nitroColor: applyNitroStyle,
};

/** These follow the game's default until the player has touched them once. */
const CHOICE_MARKS: { readonly [Key in keyof Settings]?: Extract<keyof Settings, `${string}Set`> } = {
  trails: 'trailsSet',
  turbo: 'turboSet',
  shiftPops: 'shiftPopsSet',
  leaderCam: 'leaderCamSet',
};

/**
 * The order matters. The value is stored first because the effects read game.settings and are not
 * handed the new value. Saving comes after them because an effect may change a second field, as
 * music does with myMusic. A key without an effect is still stored and saved.
 */
export function applySetting<Key extends keyof Settings>(game: Game, key: Key, value: Settings[Key]): void {
  const { settings } = game;
  const mark = CHOICE_MARKS[key];
  settings[key] = value;
  // Set on every change and not cleared here: switching trails off also leaves trailsSet true,
  // because false is a choice of the player's as well.
  if (mark) settings[mark] = true;
  EFFECTS[key]?.(game);
  saveSettings(settings);
  // A slider sends many values a second, and paints itself.
  if (typeof value === 'string' || typeof value === 'boolean') renderSettings(game);
}

/** Whose music plays: the game's, another app's, or both. */
function applyMusicChoice(game: Game): void {
  syncMusic(game);
  // Either field is enough to let other apps sound along: mixMusic false with myMusic true gives
  // true, and only both false give false.
  setMixWithOthers(game.audio, game.settings.mixMusic || game.settings.myMusic);
}
