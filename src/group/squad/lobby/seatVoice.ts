/** The voices of the squad, each at its driver's tag: the player's own microphone, and an ear for each of the others. */
import { html, type Markup } from '@/base/dom/html';
import type { Game } from '@/core/Game';
import { icon } from '@/shell/look/icon';
import { registerTexts, tr } from '@/shell/text/texts';
import { canConnect } from '../../voice/GameVoice';
import type { SeatSlot } from './seatTagLayout';

registerTexts({
  'soc.squad.mic': 'Microfone do grupo',
  'soc.squad.micOff': 'Microfone do grupo (desligado)',
  'soc.squad.muteAria': 'Ouvir ou silenciar {nome}',
});

/** A quieter voice is only the room behind it. */
const SPEAKING_FROM = 0.06;

/** Without an id, the player's own. */
export function voiceButtonHtml(name: string, id: number | null, isInParty: boolean): Markup | false {
  if (!canConnect()) return false;
  const isMine = id === null;
  const label = isMine
    ? tr(isInParty ? 'soc.squad.mic' : 'soc.squad.micOff')
    : tr('soc.squad.muteAria', { nome: name });
  return html`<button type="button" class="sq-voice" data-sq="${isMine ? 'mic' : 'mute'}" data-id="${id}" aria-label="${label}">${icon(isMine ? 'mic' : 'sound')}</button>`;
}

/** Ten times a second. The page is written only on a change. */
export function markVoices({ party, voice }: Game, slots: readonly SeatSlot[]): void {
  const chat = voice.party.inst;
  for (let i = 0; i < slots.length; i++) {
    const { voiceButton: button, memberId } = slots[i];
    if (!button) continue;
    const isMine = memberId === party.state?.me;
    const has = isMine ? chat?.talking === true : hasVoice(party, memberId);
    const on = isMine ? has && !chat?.muted : chat !== undefined && !chat.deaf && !chat.isSilenced(memberId);
    const speaks = chat !== undefined && on && (isMine ? chat.speakingNow() : chat.level(memberId) > SPEAKING_FROM);
    button.classList.toggle('talk', speaks);
    button.classList.toggle('is-on', on && has);
    button.classList.toggle('is-cut', !on);
    if (button.ariaPressed !== String(on)) button.ariaPressed = String(on);
  }
}

function hasVoice({ state }: Game['party'], id: number): boolean {
  if (!state) return false;
  for (let i = 0; i < state.members.length; i++) if (state.members[i].id === id) return state.members[i].voice;
  return false;
}
