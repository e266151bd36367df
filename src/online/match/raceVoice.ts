/** The voice chat of a match: who is heard on the road, and what the player's buttons and settings do to it. */
import { iceServers } from '@/account/api/company/voice';
import { answerTermsDemand, askTerms, termsOk } from '@/account/terms/termsGate';
import type { Mate } from '@/cockpit/crew/RideState';
import type { Game } from '@/core/Game';
import { startPartyVoice } from '@/group/party/partyVoice';
import { canConnect, hasRoomVoice, paintVoice } from '@/group/voice/GameVoice';
import { micErrorText, openMic, retryMicWhenAllowed, stopMicStream } from '@/group/voice/mic/micAccess';
import type { VoiceHost } from '@/group/voice/voiceHost';
import { blockedVoices, setVoiceBlocked, voiceVolumeOf } from '@/group/voice/voicePrefs';
import { showToast } from '@/hud/race/Notices';
import { isIosApp } from '@/shell/appShell';
import { vibrate } from '@/shell/device';
import { switchOn } from '@/shell/launch/launchSwitches';
import { saveSettings } from '@/shell/settings/settings';
import { registerTexts, tr, trHtml } from '@/shell/text/texts';
import { voiceEcho } from '@/sound/world/muffleStage';
import { findRemote } from '../cars/remoteStates';
import { sendRtc } from '../relay/clientMessages';

registerTexts({
  'race.mic.onParty': '<strong>Microfone ligado</strong> · o seu grupo te ouve',
  'race.mic.onNear': '<strong>Microfone ligado</strong> · quem estiver perto na pista te ouve',
  'race.mic.on': '<strong>Microfone ligado</strong>',
  'race.mic.off': '<strong>Microfone desligado</strong>',
  'race.mic.stillHear': ' (você continua ouvindo os outros)',
  'race.mic.denied':
    '<strong>Chat de voz</strong> · sem permissão para o microfone (dá para desligar em Ajustes → Som)',
  'race.mic.deniedHear':
    '<strong>Chat de voz</strong> · sem permissão para o microfone: você ouve quem está perto, mas não fala (Ajustes → Som)',
  'voz.noise':
    '<strong>Seu microfone está com ruído</strong> · ligue a redução de ruído Forte em Ajustes → Som, ou use o microfone só quando for falar',
  'voz.clip': '<strong>Sua voz está estourando</strong> · afaste um pouco o microfone ou fale mais baixo',
});

const MUTE_VIBRATION_MS = 12;
/** In the next seat. */
const BESIDE = { x: 0, z: 0 } as const;

export function roomVoiceHost(game: Game): VoiceHost {
  const { audio, account, mp, hud, remotes, settings, screens } = game;
  const place = { x: 0, z: 0 };
  let wasToldOfRefusal = false;
  return {
    settings,
    send: (to, signal) => sendRtc(mp, to, signal),
    context: () => audio.life.live,
    echo: () => voiceEcho(audio),
    fetchIce: () => iceServers(account),
    placeOf(id) {
      if (mateOf(game, id)) return BESIDE;
      // In a closed car one hears nobody else.
      if (game.online.riding) return null;
      const car = findRemote(remotes, id);
      if (!car || !(car.listed || car.group.visible)) return null;
      place.x = car.vis.x - remotes.myX;
      place.z = car.vis.d - remotes.lastMyD;
      return place;
    },
    volumeOf: (id) => (switchOn('voz') ? voiceVolumeOf(nameKeyOf(game, id)) : 1),
    isBlocked(id) {
      const name = nameKeyOf(game, id);
      return (keepsNames() && blockedVoices().has(name)) || screens.community.inst?.isBlocked(name) === true;
    },
    isElsewhere(id) {
      if (!game.voice.party.inst?.live || !remotes.party.has(nameKeyOf(game, id))) return false;
      return !mateOf(game, id) || hasPartyVoice(game, id);
    },
    onMicIssue(issue) {
      if (switchOn('voz')) showToast(hud, trHtml(issue === 'ruido' ? 'voz.noise' : 'voz.clip'));
    },
    onStatus(status) {
      paintVoice(game);
      if (status !== 'denied' || wasToldOfRefusal || game.voice.isAsking) return;
      wasToldOfRefusal = true;
      showToast(hud, trHtml(game.settings.voiceHear ? 'race.mic.deniedHear' : 'race.mic.denied'));
    },
  };
}

/** Whoever sits in the player's car. In every frame of the voice chat: nothing is made here. */
function mateOf({ rides: { mates } }: Game, id: number): Mate | null {
  for (let n = 0; n < mates.length; n++) if (mates[n].id === id) return mates[n];
  return null;
}

/** Riders have no car of their own. */
function nameKeyOf(game: Game, id: number): string {
  return findRemote(game.remotes, id)?.nameKey ?? mateOf(game, id)?.nameKey ?? '';
}

function hasPartyVoice(game: Game, id: number): boolean {
  const members = game.party.state?.members ?? [];
  const name = mateOf(game, id)?.name;
  for (let n = 0; n < members.length; n++) if (members[n].name === name) return members[n].voice;
  return false;
}

/** A player who is silenced stays so, also in later matches and under another id. */
const keepsNames = (): boolean => switchOn('voz') || isIosApp();

/** After a match has begun, and when the player is back in it. Everybody listens; nobody talks before they press. */
export function joinRoomVoice(game: Game): void {
  const { voice, online, settings } = game;
  if (!online.match || !hasRoomVoice(game)) return;
  const { inst: party } = voice.party;
  if (party?.live) voice.room.ui.deaf = party.deaf;
  void voice.room.ui.join(online.match.id, { hear: settings.voiceHear, talk: false });
  paintVoice(game);
}

/** Also called without a match, when there may be nothing to leave. */
export function leaveRoomVoice(game: Game): void {
  const { room } = game.voice;
  if (room.ready || hasRoomVoice(game)) void room.ui.stop();
}

export function isMicOn({ voice }: Game): boolean {
  return [voice.room.inst, voice.party.inst].some((chat) => chat?.talking && !chat.muted);
}

/** Of the chat of the match, or else of the party's. */
export function isDeaf({ voice }: Game): boolean {
  return [voice.room.inst, voice.party.inst].find((chat) => chat?.live)?.deaf ?? false;
}

export function setDeaf(game: Game, on: boolean): void {
  const { room, party } = game.voice;
  for (const { inst } of [room, party]) {
    if (!inst) continue;
    inst.deaf = on;
    inst.update();
  }
  refreshLists(game);
}

function refreshLists(game: Game): void {
  game.online.mpBoardTimer = 0;
  paintVoice(game);
  game.screens.party.ui.paint();
}

export function roomName(game: Game, id: number): string {
  const player = game.online.match?.players.find((each) => each.id === id);
  return (player ?? mateOf(game, id))?.name ?? '';
}

/** Null for whoever is not in the match, and without a voice chat. */
export function isVoiceSilenced({ voice, online }: Game, id: number): boolean | null {
  const chat = voice.room.inst;
  const isHere = online.match?.players.some((player) => player.id === id);
  return chat?.live && isHere ? chat.isSilenced(id) : null;
}

/** Silences one player of the match, or lets them be heard again. */
export function toggleSilence(game: Game, id: number): void {
  const chat = game.voice.room.inst;
  const name = roomName(game, id);
  if (!chat) return;
  const wasSilenced = chat.isSilenced(id);
  if (!keepsNames() || !name) chat.toggleSilence(id);
  else {
    setVoiceBlocked(name, !wasSilenced);
    // It may have been silenced by its id too.
    if (wasSilenced && chat.isSilenced(id)) chat.toggleSilence(id);
  }
  vibrate(MUTE_VIBRATION_MS);
  refreshLists(game);
}

/** The microphone button of the race. */
export async function pressMic(game: Game): Promise<void> {
  const { voice, online, party, hud } = game;
  const { room, party: group } = voice;
  if (!online.match) return;
  if (party.inParty && group.inst?.live && !group.inst.talking) {
    if (!(await startPartyVoice(game))) return;
    if (room.inst?.talking) room.inst.setMuted(false);
    showToast(hud, trHtml('race.mic.onParty'));
  } else if (room.inst?.talking || group.inst?.talking) {
    const wasOn = isMicOn(game);
    for (const { inst } of [room, group]) if (inst?.talking) inst.setMuted(wasOn);
    showToast(hud, trHtml(wasOn ? 'race.mic.off' : 'race.mic.on'));
  } else if (!termsOk(game.account)) {
    game.commands.pause();
    void askTerms(game.account);
  } else {
    game.settings.voice = true;
    saveSettings(game.settings);
    if (await talkInRoom(game)) showToast(hud, trHtml('race.mic.onNear'));
  }
}

/** Opens the microphone for the match. Answers whether it is open; if not, the player has been told why. */
async function talkInRoom(game: Game): Promise<boolean> {
  const { voice, online, settings, hud } = game;
  const { match } = online;
  if (!match || !hasRoomVoice(game)) return false;
  const { ui, inst } = voice.room;
  voice.isAsking = true;
  if (inst?.live) await ui.setTalk(true);
  else await ui.join(match.id, { hear: settings.voiceHear, talk: true, waitMic: true });
  voice.isAsking = false;
  const isTalking = voice.room.inst?.talking === true;
  if (!isTalking && online.match === match) {
    showToast(hud, micErrorText(voice.room.inst?.hearing ? tr('race.mic.stillHear') : ''));
    retryMicWhenAllowed(() => {
      if (game.online.match && game.settings.voice && !voice.room.inst?.talking) void talkInRoom(game);
    });
  }
  paintVoice(game);
  return isTalking;
}

/** The player's own microphone has been switched on or off in the settings. */
export async function applyVoiceTalk(game: Game): Promise<void> {
  const { settings, online, voice } = game;
  if (!canConnect()) return;
  if (!online.match) {
    if (settings.voice) await askForMic(game);
    return;
  }
  if (!settings.voice) {
    await voice.room.inst?.setTalk(false);
    paintVoice(game);
    return;
  }
  if (!(await askTerms(game.account))) {
    game.commands.applySetting('voice', false);
    return;
  }
  const isTalking = await talkInRoom(game);
  const { inst: group } = voice.party;
  if (isTalking && game.party.inParty && group?.live && !group.talking) await startPartyVoice(game);
}

/** In the menu, so that the first race is not held up by the browser's question. */
async function askForMic({ settings, hud }: Game): Promise<void> {
  const stream = await openMic();
  stopMicStream(stream);
  if (!stream) showToast(hud, micErrorText(settings.voiceHear ? tr('race.mic.stillHear') : ''));
}

export function applyVoiceHear(game: Game): void {
  const { settings, online, voice } = game;
  if (settings.voiceHear === voice.hears) return;
  voice.hears = settings.voiceHear;
  setDeaf(game, !settings.voiceHear);
  if (!online.match) return;
  if (voice.room.inst?.live) voice.room.inst.setHear(settings.voiceHear);
  else joinRoomVoice(game);
}

/** The relay passes no voice on before the terms are accepted, and it has not got that. */
export async function onVoiceTerms(game: Game): Promise<void> {
  const isAccepted = await answerTermsDemand(game.account);
  const chat = game.voice.room.inst;
  if (!isAccepted) game.commands.applySetting('voice', false);
  else if (chat?.talking) {
    // Said anew, the others hear of it.
    await chat.setTalk(false);
    await chat.setTalk(true);
  }
}
