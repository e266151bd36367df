/** What a race shows of the voice chat: the player's microphone, the button for silence, and in the pause every voice. */
import { leadsToProfile } from '@/account/profile/profileLinks';
import { elById, onClick, onClickIn, setShown } from '@/base/dom/elements';
import { html, type Markup, setText } from '@/base/dom/html';
import { mountMarkup } from '@/base/dom/mountMarkup';
import { redraw } from '@/base/dom/redraw';
import type { Game } from '@/core/Game';
import { isDeaf, isMicOn, pressMic, roomName, setDeaf, toggleSilence } from '@/online/match/raceVoice';
import { switchOn } from '@/shell/launch/launchSwitches';
import { onLangChange, registerTexts, tr } from '@/shell/text/texts';
import { togglePartyHearing } from '../party/partyVoice';
import { hasRoomVoice } from './GameVoice';
import { setVoiceVolume, voiceVolumeOf } from './voicePrefs';
import markup from './voices.lazy.html?raw';
import './voices.lazy.css';

registerTexts({
  'race.voice.hearAll': 'Ouvir todos',
  'race.voice.muteAll': 'Silenciar todos',
  'race.voice.mic': 'Microfone',
  'race.voice.grpSuffix': ' (voz do grupo)',
  'race.voice.grp': 'grupo',
  'race.voice.hear': 'Ouvir',
  'race.voice.mute': 'Silenciar',
  'race.voice.nobody': 'Ninguém falando agora',
  'race.voice.vol': 'Volume da voz de {name}',
  'race.player': 'Jogador',
});

interface Voice {
  /** Of the match, or of the party. */
  from: 'room' | 'party';
  /**
   * The match and the party number their voices separately, so an id means something only together
   * with `from`; the row's button carries both.
   */
  id: number;
  name: string;
  /**
   * For a party voice this is also true while everything is silenced; a voice of the match has
   * only its own state here.
   */
  isSilenced: boolean;
}

export class VoicesUi {
  /**
   * Fields are set in the order they are written, and all of them before the constructor's body,
   * so the markup is mounted before the elements below are looked up.
   */
  private readonly mic = mountMarkup(markup);
  private readonly deafen = elById('btn-deafen');
  private readonly list = elById('pv-list');

  constructor(private readonly game: Game) {
    // Appending an element that is already in the page moves it, so there is still one of each.
    elById('hud-rcol').append(this.mic, this.deafen);
    document.querySelector('#pause .pause-extra')?.append(elById('pause-voice'));
    // A finger on them must not steer.
    for (const button of [this.mic, this.deafen]) {
      // Only the press is kept from the elements around them; the click that follows still arrives
      // at its handlers.
      button.addEventListener('pointerdown', (event) => event.stopPropagation());
    }
    onClick('btn-mic', () => void pressMic(game));
    // The state is read at the moment of the click, so both buttons flip the same silence and
    // cannot drift apart.
    for (const id of ['btn-deafen', 'pv-all']) onClick(id, () => setDeaf(game, !isDeaf(game)));
    // Listening on the list rather than on each button outlives the redrawing of the rows. `name`
    // says whose voice it is and `value` holds the id as text, both as `rowHtml` wrote them.
    onClickIn(this.list, 'button', ({ name, value }) => {
      if (name === 'room') toggleSilence(game, Number(value));
      else if (name === 'party') togglePartyHearing(game, Number(value));
    });
    this.list.addEventListener('input', ({ target }) => {
      const { name, value } = target as HTMLInputElement;
      // The slider counts in percent from 0 to 150, so 120 is stored as 1.2, louder than the voice
      // came in.
      setVoiceVolume(name, Number(value) / 100);
    });
    // Labels and row texts are written by `paint`, so a new language shows only after another one.
    onLangChange(() => this.paint());
  }

  /**
   * Works everything out afresh from the game's state and remembers nothing between calls, so it
   * may be called at any time and in any number.
   */
  paint(): void {
    const { online, voice } = this.game;
    const { inst: room } = voice.room;
    const hasParty = voice.party.inst?.live === true;
    // Party voice alone counts only in an online match that the player takes part in, not in one
    // they merely watch.
    const isInMatch = hasRoomVoice(this.game) || (hasParty && online.match !== null && !online.watchOnly);
    const isOn = isMicOn(this.game);
    const isSilent = isDeaf(this.game);

    setShown(this.mic, isInMatch);
    this.mic.classList.toggle('off', !isOn);
    this.mic.classList.toggle('is-party', hasParty);
    this.mic.setAttribute('aria-pressed', String(isOn));
    this.mic.ariaLabel = tr('race.voice.mic') + (hasParty ? tr('race.voice.grpSuffix') : '');

    // The button for silence needs something to silence: a room that is being heard, or a live
    // party.
    const hearsAnybody = isInMatch && (room?.hearing === true || hasParty);
    setShown(this.deafen, hearsAnybody);
    this.deafen.classList.toggle('off', isSilent);
    this.deafen.setAttribute('aria-pressed', String(isSilent));
    // This label stays the same and `aria-pressed` carries the state, whereas the button in the
    // pause changes its words.
    this.deafen.ariaLabel = tr('race.voice.muteAll');

    // A live room is enough here, even when `hearing` is off, so the pause can show the list while
    // the button for silence is hidden.
    setShown(elById('pause-voice'), isInMatch && (room?.live === true || hasParty));
    setText(elById('pv-all'), tr(isSilent ? 'race.voice.hearAll' : 'race.voice.muteAll'));
    const voices = this.voices(isSilent);
    redraw(
      this.list,
      voices.length > 0 ? html`${voices.map(rowHtml)}` : html`<li><p>${tr('race.voice.nobody')}</p></li>`,
    );
  }

  /**
   * Party voices come first, then those of the match. A missing party or room simply adds no rows.
   */
  private voices(isDeaf: boolean): Voice[] {
    const { voice, party } = this.game;
    const [room, group] = [voice.room.inst, voice.party.inst];
    const members = party.state?.members ?? [];
    const ofParty = (group?.voiceIds() ?? []).map((id) => ({
      from: 'party' as const,
      id,
      name: members.find((member) => member.id === id)?.name ?? tr('race.pilot'),
      isSilenced: isDeaf || group?.isSilenced(id) === true,
    }));
    // An empty name also falls back to the general word, as `||` is used here and not `??`.
    const ofRoom = (room?.voiceIds() ?? []).map((id) => ({
      from: 'room' as const,
      id,
      name: roomName(this.game, id) || tr('race.player'),
      isSilenced: room?.isSilenced(id) === true,
    }));
    return [...ofParty, ...ofRoom];
  }
}

function rowHtml({ from, id, name, isSilenced }: Voice): Markup {
  // Rounding removes what floating point leaves behind: 1.1 * 100 gives 110.00000000000001.
  const volume = Math.round(voiceVolumeOf(name.toLowerCase()) * 100);
  // Only a voice of the match that can be heard gets a slider, and only with the switch on;
  // otherwise this is false. The input's `name` is the key under which the list's listener stores
  // the volume.
  const slider =
    from === 'room' &&
    !isSilenced &&
    switchOn('voz') &&
    html`<input type="range" name="${name}" min="0" max="150" step="10" value="${volume}" aria-label="${tr('race.voice.vol', { name })}">`;
  return html`<li class="row ${isSilenced && 'off'}">
    <b ${leadsToProfile(name)}>${name}</b>
    ${from === 'party' && html`<span class="staff-badge">${tr('race.voice.grp')}</span>`}${slider}
    <button type="button" class="cv-sec" id="pv-${from}-${id}" name="${from}" value="${id}">${tr(isSilenced ? 'race.voice.hear' : 'race.voice.mute')}</button>
  </li>`;
}
