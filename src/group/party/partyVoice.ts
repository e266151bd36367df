/**
 * The party talks wherever its members are. Everybody in it listens from the first moment; the microphone is opened by
 * its button, here, in the squad lobby or in a race.
 */
import { iceServers } from '@/account/api/company/voice';
import { answerTermsDemand, askTerms } from '@/account/terms/termsGate';
import type { Game } from '@/core/Game';
import { showToast } from '@/hud/race/Notices';
import { vibrate } from '@/shell/device';
import { registerTexts, tr } from '@/shell/text/texts';
import { voiceEcho } from '@/sound/world/muffleStage';
import { canConnect, paintVoice } from '../voice/GameVoice';
import { micErrorPlain, micErrorText, retryMicWhenAllowed } from '../voice/mic/micAccess';
import type { VoiceHost, VoiceStatus } from '../voice/voiceHost';
import type { PartyState } from './link/PartyClient';
import { send } from './link/partyLink';

registerTexts({
  'soc.party.micStarting': 'Ligando o microfone…',
  'soc.party.micOnSay': 'Microfone ligado: o grupo te ouve.',
});

const HERE = { x: 0, z: 0 } as const;
const MUTE_VIBRATION_MS = 12;

export function partyVoiceHost(game: Game): VoiceHost {
  const { audio, account, party, settings, screens } = game;
  return {
    settings,
    send: (to, data) => send(party, { t: 'rtc', to, data }),
    context: () => audio.life.live,
    echo: () => voiceEcho(audio),
    fetchIce: () => iceServers(account),
    placeOf: () => HERE,
    volumeOf: () => 1,
    isBlocked(id) {
      const members = party.state?.members ?? [];
      for (let n = 0; n < members.length; n++) {
        if (members[n].id === id) return screens.community.inst?.isBlocked(members[n].name) === true;
      }
      return false;
    },
    isElsewhere: () => false,
    onMicIssue() {},
    onStatus: (status) => onStatus(game, status),
  };
}

function onStatus(game: Game, status: VoiceStatus): void {
  const { voice, party, screens, hud, online } = game;
  if (status === 'denied') {
    if (!screens.party.inst?.say(micErrorPlain(), 'bad')) showToast(hud, micErrorText());
    retryMicWhenAllowed(() => {
      if (party.inParty && !voice.party.inst?.talking) void startPartyVoice(game);
    });
  }
  // Whoever was heard through the party is now heard on the road.
  if (status === 'off' && online.match) voice.room.inst?.rehello();
  paintVoice(game);
  screens.party.ui.paint();
}

/** After every change of the party. */
export function followPartyVoice(game: Game, state: PartyState | null): void {
  const { voice, settings } = game;
  const { inst, ui } = voice.party;
  const seat = state ? `${state.code}|${state.me}` : '';
  inst?.keep(state?.members.map(({ id }) => id) ?? []);
  if (seat === voice.partySeat || !canConnect()) return;
  voice.partySeat = seat;
  if (!state) {
    void ui.stop();
    return;
  }
  ui.deaf = !settings.voiceHear;
  void ui.join(state.me, { hear: true, talk: false, gate: false });
}

/** Opens the microphone for the party. Answers whether it is open. */
export async function startPartyVoice(game: Game): Promise<boolean> {
  const { party, voice, account } = game;
  const chat = voice.party.inst;
  if (!party.inParty || !chat) return false;
  if (chat.talking) return true;
  if (!(await askTerms(account)) || !party.inParty) return false;
  const isTalking = await chat.setTalk(true);
  if (isTalking) tellVoice(game);
  return isTalking;
}

/** The microphone button of the party. */
export async function togglePartyMic(game: Game): Promise<void> {
  const { party, voice, screens } = game;
  const chat = voice.party.inst;
  if (!party.inParty || !chat) return;
  if (chat.talking) {
    chat.setMuted(!chat.muted);
    tellVoice(game);
    return;
  }
  screens.party.inst?.say(tr('soc.party.micStarting'));
  if (await startPartyVoice(game)) screens.party.inst?.say(tr('soc.party.micOnSay'));
}

/** Silences one member. While all are silenced, it lets that one alone be heard. */
export function togglePartyHearing(game: Game, id: number): void {
  const { party, voice, screens } = game;
  const chat = voice.party.inst;
  if (!chat) return;
  if (!chat.deaf) chat.toggleSilence(id);
  else {
    chat.deaf = false;
    for (const other of party.others) if (chat.isSilenced(other.id) !== (other.id !== id)) chat.toggleSilence(other.id);
  }
  chat.update();
  vibrate(MUTE_VIBRATION_MS);
  paintVoice(game);
  screens.party.ui.paint();
}

/** The link is back, and the party has taken the player for silent meanwhile. */
export function restorePartyVoice(game: Game): void {
  const chat = game.voice.party.inst;
  if (!chat?.live) return;
  tellVoice(game);
  chat.rehello();
}

/** The service passes no voice on before the terms are accepted, and it has not got that. */
export async function onPartyTerms(game: Game): Promise<void> {
  const isAccepted = await answerTermsDemand(game.account);
  const chat = game.voice.party.inst;
  if (!chat?.talking) return;
  await chat.setTalk(false);
  tellVoice(game);
  if (isAccepted && game.party.inParty) await startPartyVoice(game);
}

/** The others see who has a microphone on. */
function tellVoice({ party, voice }: Game): void {
  const chat = voice.party.inst;
  send(party, { t: 'vc', on: chat?.talking === true && !chat.muted });
}
