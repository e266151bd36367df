/** What people in a car hold up to change their voice: the player's own for the voice chat, and everybody's on their dolls. */
import { elById } from '@/base/dom/elements';
import { setText } from '@/base/dom/html';
import { currentVoiceFx, setVoiceFx } from '@/group/voice/effects/voiceEffects';
import { sendCarAction } from '@/online/relay/clientMessages';
import type { CockpitDirector } from '../director/CockpitDirector';
import type { Passenger } from '../passengers/doll/Passenger';
import { VOICE_PROPS } from '../passengers/emotes';
import { NO_PROP, type VoiceChoice, voicePropMs, voicePropOrNone } from '../passengers/passengerAction';
import { loadPassengerKit } from '../passengers/passengerKitLoader';
import type { CrewState } from './CrewState';
import { dollOf } from './crewInfo';

const UNKNOWN_ICON = '🔊';

export function showVoiceProp(doll: Passenger | undefined, prop: VoiceChoice = NO_PROP): void {
  const kit = doll && loadPassengerKit();
  if (kit && doll.voiceId !== prop) kit.voiceVisual(doll, prop);
}

/** The player's pick is heard at once. The dolls follow when the relay has told everybody. */
export function setVoiceProp({ game }: CockpitDirector, id: VoiceChoice): void {
  setVoiceFx(id, voicePropMs(id));
  sendCarAction(game.mp, 'voz', id);
}

export function setVz(director: CockpitDirector, person: number, id: VoiceChoice): void {
  const { voiceProps, voiceTimers } = director.crew;
  clearTimeout(voiceTimers.get(person));
  voiceTimers.delete(person);
  if (id === NO_PROP) voiceProps.delete(person);
  else voiceProps.set(person, id);
  showVoiceProp(dollOf(director, person), id);
  const ms = voicePropMs(id);
  if (ms === undefined) return;
  const wearOff = () => voiceProps.get(person) === id && setVz(director, person, NO_PROP);
  voiceTimers.set(person, setTimeout(wearOff, ms));
}

/** A new crew says itself what its people hold. */
export function readVoiceProps(director: CockpitDirector): void {
  const { crewInfo, voiceProps, voiceTimers } = director.crew;
  for (const timer of voiceTimers.values()) clearTimeout(timer);
  voiceTimers.clear();
  voiceProps.clear();
  if (!crewInfo) return;
  const people = [{ id: crewInfo.driverId, vz: crewInfo.driverVz }, ...crewInfo.riders];
  for (const { id, vz } of people) if (voicePropOrNone(vz) !== NO_PROP) setVz(director, id, voicePropOrNone(vz));
}

/** Alone in the car, or out of it, the player speaks with their own voice. */
export function resetVoiceLocal(): void {
  setVoiceFx(NO_PROP);
}

export function syncVoiceBadge(crew: CrewState): void {
  const fx = currentVoiceFx();
  if (fx === NO_PROP) {
    crew.badge?.remove();
    crew.badge = null;
    return;
  }
  if (!crew.badge) {
    crew.badge = document.createElement('div');
    crew.badge.id = 'passenger-voice-badge';
    elById('hud-lcol').prepend(crew.badge);
  }
  setText(crew.badge, VOICE_PROPS.find(({ id }) => id === fx)?.icon ?? UNKNOWN_ICON);
}
