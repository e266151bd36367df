/**
 * Joins the relay to the game, once. Each event of the relay has its one line here: this is the place to read what the
 * game does when the relay speaks, and to add to it.
 */
import { rideCaps } from '@/cockpit/crew/rideCaps';
import { onRiders } from '@/cockpit/crew/ridersNews';
import type { Game } from '@/core/Game';
import { onQuinta } from '@/group/meet/meetRoom';
import { clearAt } from '@/group/meet/meetVenues';
import { bindParty } from '@/group/party/partyBindings';
import { heedRelayNotice, setOutAgain } from '@/group/party/partyLaunch';
import { arriveWithParty, callOffTrip, missTrip } from '@/group/party/partyTrip';
import { bindRadio, hearRadio } from '@/group/radio/raceRadio';
import { showToast } from '@/hud/race/Notices';
import { glitchRoom } from '@/live/legendLoader';
import { bindRoomChat, hearChat } from '@/online/people/roomChat/roomChat';
import { loseMinQueue } from '@/online/queue/bar/minimisedQueue';
import { recYield } from '@/replay/raceRecording';
import { registerTexts, trHtml } from '@/shell/text/texts';
import { receiveYield } from '@/traffic/schedule/trafficYields';
import { receiveState } from '../cars/remoteStates';
import { onFreeDrop, onFreeRejoin, onRankedBack, onRankedDrop, onRoomFull } from '../freeRoam/freeRoom';
import { keepOnRoomRoad, onBot } from '../freeRoam/roomBots';
import { setRestart } from '../notices/RestartNotice';
import { bindCarSignals, hearSignal } from '../people/carSignals';
import { bindPlatform, hearPlatform } from '../people/ownPlatform';
import { bindInvite } from '../people/roomInvite';
import { entrantOf } from '../queue/entrant';
import { onFreeRejoinFail, onRoom } from '../queue/roomEntry';
import { tryAtOnce } from '../relay/link/connection';
import type { RelayEvents } from '../relay/relayEvents';
import { tellWho } from '../relay/requests';
import { onWatchEnd } from '../spectate/watchOnly';
import { onClassicMark } from './classicMarks';
import { onStartMoved } from './loadWait';
import { onError, onJoin, onLeave, onMatch, onStandings } from './matchFlow';
import { onVoiceTerms } from './raceVoice';
import { bindSocial, onPrivErr, onRoomLost } from './socialBindings';

registerTexts({ 'race.mp.cop': 'Polícia na sua cola: alcance o líder!' });

/** How often it is looked whether somebody who waits has signed in, or changed the car. In a race it would be too late. */
const WHO_MS = 250;

/**
 * Call it once for a game: the interval and the window listener below are never removed, so a
 * second call would leave two of each running. hearRelay fills in what the relay may call; the
 * lines after it hand the link, the world and the remote cars functions that read the game when
 * they are called, not now.
 */
export function bindMultiplayer(game: Game): void {
  hearRelay(game);
  game.world.clearSides = (d) => clearAt(game, d);
  // Page seconds less freeBase: if a room's clock stood at 120 when the page's read 500,
  // startRoomClock set the base to 380, and ten seconds later this gives 130. The base is read on
  // each call, so a shift by catchUpWithRoom after a sleep counts at once.
  game.mp.clockNow = () => performance.now() / 1000 - game.freeRoam.freeBase;
  game.mp.rideCaps = () => rideCaps(game);
  // The same limit that this client's own drivers get as their road, so a bot moved elsewhere is
  // held to the same bounds. Without the special biomes, x comes back unchanged.
  game.remotes.botLim = (d, x, previousX) => keepOnRoomRoad(game, d, x, previousX);
  bindCarSignals(game);
  bindPlatform(game);
  bindRoomChat(game);
  bindRadio(game);
  bindInvite(game);
  bindSocial(game);
  bindParty(game);
  setInterval(() => tellWho(game.mp, entrantOf(game)), WHO_MS);
  addEventListener('online', () => tryAtOnce(game.mp));
}

/**
 * Writes the handlers onto the events object that the link already holds. The parts of the game
 * unpacked here are kept for good, so they must not be replaced by new objects later; what may
 * come and go, such as the cockpit, is read through game at the time. The satisfies clause makes a
 * misspelt event a compile error.
 */
function hearRelay(game: Game): void {
  const { hud, mp, online, player, queue, remotes, screens, traffic } = game;
  Object.assign(mp.events, {
    // On the way to a match
    onQueue(count, size, ready, isMeReady) {
      queue.mpQueueCount = count;
      screens.online.ui.showSearching({ n: count, size, ready, meReady: isMeReady });
    },
    onFull(info) {
      missTrip(game);
      void onRoomFull(game, info);
    },
    onPrivErr(text, code, needsPassword) {
      missTrip(game);
      onPrivErr(game, text, code, needsPassword);
    },
    onRoom(room) {
      arriveWithParty(game, room.room, mp.roomPw);
      onRoom(game, room);
    },
    onMatch(match) {
      arriveWithParty(game, match.room);
      onMatch(game, match);
    },

    // In a match
    onJoin: (entry) => onJoin(game, entry),
    onLeave: (id) => onLeave(game, id),
    onState(state) {
      remotes.myLag = mp.stream.oneWay;
      receiveState(remotes, state);
    },
    // The list is the whole of what this client moves. Holding 3 and 5 and told of 5 and 8, it
    // drops 3, keeps 5 with its driver where it is, and makes a driver for 8.
    onBot: (bots) => onBot(game, bots),
    onSig: (id, kind, value) => hearSignal(game, id, kind, value),
    // Only a yield that receiveYield accepts goes into the recording.
    onYield(car, dir, at) {
      if (receiveYield(traffic, car, dir, at, player)) recYield(game, car);
    },
    onSay: (event) => hearChat(game, event),
    onRadio: (msg) => hearRadio(game, msg),
    onFantasma: (msg) => game.fantasma.duel?.onMsg(msg),
    onRtc: (from, signal) => game.voice.room.inst?.receive(from, signal),
    onPlatform: (id, code) => hearPlatform(game, id, code),
    onLive: (state) => void game.live.ui.onRoom(state),
    onLiveFx: (effect) => void game.live.ui.onFx(effect),
    onLiveErr: (text) => void game.live.ui.onErr(text),
    onLiveItem: (news) => void game.live.ui.onItem(news),
    onGlitch: (news) => glitchRoom(game, news),
    onRiders: (news) => onRiders(game, news),
    onCarAction: (action) => game.cockpit?.carAction(action),
    onCarNo: (act, seconds) => game.cockpit?.carActionNo(act, seconds),
    onSpec: (count) => screens.specEye.ui.set(count),
    onStandings: (list, over, winWhy, winFor) => onStandings(game, list, over, winWhy, winFor),
    onClassicMark: (mark) => onClassicMark(game, mark),
    onCop(on) {
      online.copBehind = on;
      if (on) showToast(hud, trHtml('race.mp.cop'));
    },
    // Tied to these two states, so a bust that arrives late, when the run is already over, does
    // nothing.
    onPoliceBust() {
      if (game.state === 'running' || game.state === 'crashing') game.commands.busted();
    },
    onWatchEnd: (text, wasRefused) => onWatchEnd(game, text, wasRefused),
    onRanked(msg) {
      // Whoever may not race leaves nobody waiting for them.
      if (msg.a === 'err') callOffTrip(game);
      screens.ranked.ui.onMessage(msg);
    },
    onGo: (move) => onStartMoved(game, move),
    onRkDrop: () => onRankedDrop(game),
    onRkBack: (isFinished) => onRankedBack(game, isFinished),
    onTorneio: (msg) => void screens.tournaments.ui.onMsg(msg),
    onQuinta: (msg) => onQuinta(game, msg),

    // About the relay itself
    onNotice(text) {
      heedRelayNotice(game, text);
      showToast(hud, text);
    },
    onTerms: () => void onVoiceTerms(game),
    onRestart: (inMs, isPlanned) => setRestart(game, inMs, isPlanned),
    // When setOutAgain takes the matter on, the error ends here: the trip is not called off and no
    // screen is told. Otherwise the trip is called off first, and then the ranked screen, the
    // folded search and the match flow each get the text.
    onError(text) {
      if (setOutAgain(game)) return;
      callOffTrip(game);
      screens.ranked.ui.netError(text);
      loseMinQueue(game, text);
      onError(game, text);
    },
    onDrop: () => onFreeDrop(game),
    onRejoin: (match) => onFreeRejoin(game, match),
    onRejoinFail: (text) => onFreeRejoinFail(game, text),
    onRoomLost: (text) => onRoomLost(game, text),
  } satisfies RelayEvents);
}
