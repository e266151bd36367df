/**
 * The squad's lobby as the game sees it: when it opens and closes, and how it keeps step with the party. Its picture is
 * `SquadScene`, what lies over that is `SquadLobbyUi`.
 */
import { leaveIfLost, screenOnItsWay } from '@/base/loading/lazyUi';
import { engagement } from '@/core/engagement';
import type { Game } from '@/core/Game';
import { showToast } from '@/hud/race/Notices';
import { dropCerco } from '@/lobby/scenes/SiegeBackdrop';
import { closeMp } from '@/online/queue/queueEntry';
import { giveUpWatching, releasePlayer } from '@/online/queue/releasePlayer';
import { switchOn } from '@/shell/launch/launchSwitches';
import { registerTexts, tr, trHtml } from '@/shell/text/texts';
import { identifyParty } from '../party/link/partyIdentity';
import { joinByCard, joinParty, resumeParty, send } from '../party/link/partyLink';
import { tellOfParty } from '../party/partySigns';
import { loadSquadMode } from './squadModes';

registerTexts({
  'race.sq.busyJoin': '<strong>Grupo</strong> · volte ao menu para entrar no grupo',
  'soc.party.joiningLow': 'entrando no grupo…',
  'soc.cb.joining': 'Entrando no comboio…',
});

/** To the party: into the squad's lobby, or onto the party's own screen while the server has that switched off. */
export function openGroup(game: Game): void {
  const { party, screens } = game;
  if (!switchOn('squad')) {
    screens.party.ui.open();
    return;
  }
  giveUpWatching(game);
  identifyParty(game);
  if (!party.inParty && !party.wantOpen) resumeParty(party);
  setSquadOpen(game, true);
}

/** Into another player's party. */
export function joinGroup(game: Game, code: string): void {
  giveUpWatching(game);
  const { party, screens, state, online, hud } = game;
  if (state !== 'menu' || online.match) showToast(hud, trHtml('race.sq.busyJoin'));
  else if (!switchOn('squad')) screens.party.ui.join(code);
  else {
    if (code !== party.code) {
      identifyParty(game);
      joinParty(party, code);
      tellOfParty(game, tr('soc.party.joiningLow'));
    }
    setSquadOpen(game, true);
  }
}

/** Into the party of whoever has called for a convoy in the chat. */
export function joinConvoy(game: Game, cardId: string): void {
  giveUpWatching(game);
  const { party, screens, state, online, hud } = game;
  if (state !== 'menu' || online.match) showToast(hud, trHtml('race.sq.busyJoin'));
  else if (releasePlayer(game, { strictly: true })) {
    identifyParty(game);
    joinByCard(party, cardId);
    tellOfParty(game, tr('soc.cb.joining'));
    if (switchOn('squad')) setSquadOpen(game, true);
    else screens.party.ui.open();
  }
}

/** The squad's lobby opens in the menu alone, and from no match. */
export function setSquadOpen(game: Game, open: boolean): void {
  const { siege, squad, state, online, queue, screens, tips } = game;
  if (open === siege.squadOpen || (open && (!switchOn('squad') || state !== 'menu' || online.match))) return;
  siege.squadOpen = open;
  if (open) {
    // A search, or the lobby of a private race, stays on screen above it.
    if (queue.mpOpen && !engagement(game)) closeMp(game);
    tips.leaveMenu();
    siege.squadFailed = false;
    squad.squadArrive = true;
    void leaveIfLost(screens.squad, () => setSquadOpen(game, false));
  } else {
    screens.squad.inst?.setShown(false);
    // The plain siege may take its place in the next step.
    if (!siege.wantCerco) dropCerco(game);
  }
}

/** Every step of the menu. */
export function squadFrame(game: Game): void {
  const { siege, squad, screens, hud, queue, online, rig } = game;
  const isInLobby = hud.current === 'menu' && !queue.mpOpen && !online.match;
  // What the player has just asked for comes first.
  if (isInLobby && !screenOnItsWay()) followMembers(game);
  const ui = screens.squad.inst;
  if (!siege.squadOpen || !ui) return;
  const scene = siege.cercoOn ? siege.cerco?.scene.squad : undefined;
  if (scene && squad.squadArrive) {
    squad.squadArrive = false;
    scene.arrive(0);
  }
  ui.setShown(isInLobby && !rig.showroom.on);
  ui.frame(scene, rig.camera);
}

/** The first friend opens the lobby. Whoever closes it is left alone until the party is another one. */
function followMembers(game: Game): void {
  const { party, squad } = game;
  const { code } = party;
  const isDuo = party.state !== null && party.state.members.length > 1;
  // While the lobby is switched off the change stays to be seen.
  if ((code !== squad.code || isDuo !== squad.isDuo) && (!code || switchOn('squad'))) {
    const isNews = code !== squad.code || !squad.isDuo;
    squad.code = code;
    squad.isDuo = isDuo;
    if (isDuo && isNews) setSquadOpen(game, true);
  }
  if (party.isLeader && switchOn('squad')) tellPick(game);
}

/** The others see what the leader picked on this device, also when the lead has only just come here. */
function tellPick({ party, squad }: Game): void {
  const mode = party.state?.sel?.mode;
  if (party.code === squad.toldCode && mode === squad.toldMode) return;
  squad.toldCode = party.code;
  squad.toldMode = mode;
  const picked = loadSquadMode();
  if (picked !== mode) send(party, { t: 'sel', mode: picked });
}
