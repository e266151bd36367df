/** What the relay tells about the people in the car, played on their dolls; and the panel with which the player answers. */
import type { GameState } from '@/core/gameStates';
import { currentVoiceFx, watchVoiceFx } from '@/group/voice/effects/voiceEffects';
import { showToast } from '@/hud/race/Notices';
import { sendCarAction } from '@/online/relay/clientMessages';
import { switchOn } from '@/shell/launch/launchSwitches';
import { dataText } from '@/shell/text/dataTexts';
import { registerTexts, tr, trHtml } from '@/shell/text/texts';
import { playPassengerSound } from '@/sound/cues/sceneCues';
import type { RideCrew } from '../crew/rideCrew';
import type { CockpitDirector } from '../director/CockpitDirector';
import { type PanelState, PassengerPanel } from '../passengers/PassengerPanel';
import {
  EJECTION_BAN,
  PASSENGER_PHRASES,
  type PassengerAct,
  type PassengerAction,
  parsePassengerAction,
  voicePropOrNone,
} from '../passengers/passengerAction';
import { loadPassengerKit } from '../passengers/passengerKitLoader';
import type { CrewState } from './CrewState';
import { crewActive, dollOf, memberName } from './crewInfo';
import { readVoiceProps, resetVoiceLocal, setVoiceProp, setVz, syncVoiceBadge } from './voiceProps';

registerTexts({
  'race.pp.you': 'Você',
  'race.pp.said': '🗣️ <strong>{name}</strong>: {phrase}',
  'race.pp.slapped': '👋 <strong>{name}</strong> te deu um tapa!',
  'race.pp.ejected': '⏏️ <strong>{name}</strong> foi ejetado do carro!',
});
// The call that shows this text passes only the name; the minutes come from EJECTION_BAN, given
// here.
registerTexts(
  {
    'race.pp.ejectedYou':
      '⏏️ <strong>{name}</strong> apertou o botão do capeta em você! Dá para voltar ao carro em {minutes} min.',
  },
  EJECTION_BAN,
);

const PANEL_STATES: ReadonlySet<GameState | null> = new Set(['running', 'countdown', 'finished', 'spectating']);

/**
 * Replaces the whole crew; null empties the car. The record and the id are stored first, because
 * crewActive judges by both. The raised crewVer goes into the key of passengerWantKey, so a
 * driving player's dolls are built anew.
 */
export function setCrew(director: CockpitDirector, crewInfo: RideCrew | null, myId = 0): void {
  const { crew } = director;
  crew.crewInfo = crewInfo;
  crew.myId = myId;
  crew.crewVer++;
  readVoiceProps(director);
  if (!crewActive(crew)) resetVoiceLocal();
  crew.panel?.refresh();
}

/** Whoever is heard moves their mouth. */
export function setTalking({ own, watchedDolls, watched }: CockpitDirector, ids: ReadonlySet<number>): void {
  // Each doll is set both ways, so whoever is missing from the ids stops talking. A player driving
  // their own car has no entry here.
  const dolls = watched.spec ? watchedDolls.specDollIds : own.dollIds;
  for (const [id, doll] of dolls) doll.talking = ids.has(id);
}

/** In every frame. The panel is made for the first crew. */
export function syncPanel(director: CockpitDirector): void {
  const { crew } = director;
  const wanted = carUiOn(director);
  // Made once and afterwards only hidden, since makePanel also registers a voice listener and a
  // second panel would add another.
  if (wanted) crew.panel ??= makePanel(director);
  crew.panel?.setVisible(wanted);
}

/** Some effects end by themselves. */
function makePanel(director: CockpitDirector): PassengerPanel {
  const panel = new PassengerPanel(panelHost(director));
  watchVoiceFx(() => {
    syncVoiceBadge(director.crew);
    panel.refresh();
  });
  return panel;
}

function carUiOn({ crew, preview, replay, lastState }: CockpitDirector): boolean {
  return (
    !preview.active && !replay.active && PANEL_STATES.has(lastState) && crewActive(crew) && switchOn('passageiros')
  );
}

function panelHost(director: CockpitDirector): ConstructorParameters<typeof PassengerPanel>[0] {
  const { crew, game } = director;
  // Each function looks things up when the panel calls it, so one panel serves one crew after
  // another.
  return {
    state: () => panelState(crew),
    send: (act, key, to) => sendCarAction(game.mp, act, key, to),
    voice: () => voicePropOrNone(currentVoiceFx()),
    setVoice: (id) => setVoiceProp(director, id),
  };
}

function panelState(crew: CrewState): PanelState | null {
  const { crewInfo, myId: me } = crew;
  if (!crewInfo || !crewActive(crew)) return null;
  const { driverId, driverName, riders } = crewInfo;
  // The driver leads the list: with driver 4 and riders 7 and 9, the panel gets 4, 7, 9.
  return { me, driverId, people: [{ id: driverId, name: driverName }, ...riders] };
}

export function carActionNo({ crew }: CockpitDirector, act: PassengerAct, seconds: number): void {
  crew.panel?.refused(act, seconds);
}

/** Something that somebody in the car has done; `raw` is as the relay sent it. */
export function showCarAction(director: CockpitDirector, raw: unknown): void {
  const { crew, game } = director;
  const action = parsePassengerAction(raw);
  // All of this must hold before any toast, sound or movement. A message that names somebody who
  // has since left the crew is dropped here.
  if (!action || !switchOn('passageiros') || !crewActive(crew) || !isAllowed(crew, action)) return;
  const { a, f, k, to } = action;
  // isAllowed has found this person in the crew, so the empty name only satisfies the type.
  const name = f === crew.myId ? tr('race.pp.you') : (memberName(crew, f) ?? '');
  if (a === 'gad') carGadget(director, k === 'ar' ? 'ar' : 'buzina');
  else if (a === 'voz') setVz(director, f, voicePropOrNone(k));
  else if (a === 'fr') {
    showToast(game.hud, trHtml('race.pp.said', { name, phrase: dataText(PASSENGER_PHRASES[Number(k)]) }));
  } else if (a === 'tap' && to === crew.myId) showToast(game.hud, trHtml('race.pp.slapped', { name }));
  else if (a === 'ej') tellEjection(director, name, to);
  // Reached by gadgets and voices too, which match no branch there.
  moveDolls(director, action);
}

/** The relay has tested the same. Phrases and the ejection are the driver's, and all happens among the crew. */
function isAllowed(crew: CrewState, { a, f, to }: PassengerAction): boolean {
  const isDrivers = a === 'fr' || a === 'ej';
  if (isDrivers && f !== crew.crewInfo?.driverId) return false;
  // Compared with undefined, so that a member with an empty name still counts. Without a target
  // only the sender is tested.
  return memberName(crew, f) !== undefined && (to === undefined || memberName(crew, to) !== undefined);
}

/**
 * The sender's gesture and the target's reaction are played apart, as either may lack a doll. When
 * a player at the wheel slaps rider 7, no arm of their own moves, but the doll of 7 still reacts.
 */
function moveDolls(director: CockpitDirector, { a, f, k, to = 0 }: PassengerAction): void {
  // Null until the download is done, which this call may start. Until then emotes, dances and the
  // gestures of talking are dropped, while a slap or an ejection is at least heard.
  const kit = loadPassengerKit();
  const doll = dollOf(director, f);
  const target = dollOf(director, to);
  const { game } = director;
  if (kit && doll) {
    if (a === 'emo') kit.emote(doll, String(k));
    else if (a === 'dan') kit.dance(doll, String(k));
    else if (a === 'fr') kit.talk(doll);
    else if (a === 'tap') kit.slapGive(doll);
  }
  if (a === 'tap') {
    if (kit && target) kit.slap(target);
    else playPassengerSound(game.audio, 'slap');
  } else if (a === 'ej') {
    if (kit && target) kit.eject(target, { gone: true });
    else playPassengerSound(game.audio, 'alarm');
  }
}

/**
 * The name passed in is that of whoever pressed the button. The others read who was thrown out,
 * looked up from the target; only the ejected player reads who did it, and hears the hiss.
 */
function tellEjection({ crew, game }: CockpitDirector, name: string, to = 0): void {
  if (to !== crew.myId) {
    showToast(game.hud, trHtml('race.pp.ejected', { name: memberName(crew, to) ?? '' }));
    return;
  }
  playPassengerSound(game.audio, 'hiss');
  showToast(game.hud, trHtml('race.pp.ejectedYou', { name }));
}

/** Every rider feels it, and the first one makes the sound. */
function carGadget({ own, watched, watchedDolls, game }: CockpitDirector, kind: 'buzina' | 'ar'): void {
  // The driver's doll is left out, so a watched car with nobody but its driver on show counts as
  // empty below.
  const riders = (watched.spec ? watchedDolls.specDolls : own.dolls).filter(({ isDriver }) => !isDriver);
  const kit = loadPassengerKit();
  for (const [index, doll] of riders.entries()) kit?.gadget(doll, kind, { quiet: index > 0 });
  // With no rider's doll to make the sound, the horn is played directly, as one of two at even
  // odds. The air has no such substitute and stays silent.
  if (kind === 'buzina' && riders.length === 0)
    playPassengerSound(game.audio, Math.random() < 0.5 ? 'hornDuck' : 'hornClown');
}
