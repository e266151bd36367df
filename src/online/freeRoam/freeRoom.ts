/** A free-roam room as the relay speaks of it: it is full, it is lost, and it is back. */
import { raceLevelsOf } from '@/account/api/carPerformance';
import { closeDialog } from '@/base/dom/dialogs';
import { elById, onClick } from '@/base/dom/elements';
import { html } from '@/base/dom/html';
import { STOCK_PERF } from '@/cars/upgrades/carPerf';
import { clearCrews } from '@/cockpit/crew/crewNow';
import { rideRetarget } from '@/cockpit/crew/rideAlong';
import { beginStartPreparation } from '@/core/frame/startPreparation';
import type { Game } from '@/core/Game';
import { roadExtras } from '@/core/race/road/roadSpecials';
import { resetRoute } from '@/core/run/routeReset';
import { syncRadio } from '@/group/radio/raceRadio';
import { showToast } from '@/hud/race/Notices';
import { syncRoomChat } from '@/online/people/roomChat/roomChat';
import { setUpgrades } from '@/player/carPower';
import { matchRouteOptions } from '@/road/biomes/matchBiomes';
import { switchOn } from '@/shell/launch/launchSwitches';
import { askYesOrNo } from '@/shell/menu/confirmDialog';
import { registerTexts, tr, trHtml } from '@/shell/text/texts';
import { openShop, VIP_ITEM } from '@/shop/shopEntrance';
import { announceGoldenPlayers } from '@/social/golden/goldenPlayers';
import { SyncTraffic } from '@/traffic/schedule/SyncTraffic';
import { setSync } from '@/traffic/schedule/syncedCars';
import { clearTraffic } from '@/traffic/trafficSpawning';
import { clearRemotes, rejoinRemotes } from '../cars/remoteRoster';
import { joinRoomVoice, leaveRoomVoice } from '../match/raceVoice';
import { restartDone, restartServerDown } from '../notices/RestartNotice';
import { setReconnecting } from '../notices/reconnectChip';
import { closeMp, enterFree } from '../queue/queueEntry';
import { requestInvite } from '../relay/clientMessages';
import type { MatchRecord, RoomFullInfo } from '../relay/relayRecords';
import { sendStateNow } from '../relay/stateStream';
import { onBot } from './roomBots';
import { startRoomClock } from './roomClock';

registerTexts({
  'race.priv.full': '<strong>Sala cheia</strong> · {text}',
  'race.full.title': 'Sala cheia',
  'race.full.hint':
    'Peça para o seu amigo tocar em <b>Chamar amigo</b> e te mandar o link: com ele você entra mesmo com a sala cheia.',
  'race.full.vip': 'Ver VIP (entra em salas cheias)',
  'race.full.other': 'Entrar em outra pista livre',
  'race.full.no': 'Agora não',
  'race.mp.reconnecting': 'Reconectando…',
  'race.mp.reconnectingS': 'Reconectando… {s} s',
  'race.mp.backRk': '<strong>Conectado de novo!</strong> · a partida continua',
  'race.ride.backFail': '<strong>Não deu para voltar ao carro</strong> · fim da carona',
  'race.mp.back': '<strong>Conectado de novo!</strong> · a corrida continua',
});

/** Whoever finds themselves on another road cannot have seen the cars on it. */
const IMMUNE_ON_NEW_ROAD_S = 3;
const SECONDS_SHOWN_FROM = 2;

export async function onRoomFull(game: Game, { text, sup }: RoomFullInfo): Promise<void> {
  if (game.online.match) return;
  if (game.queue.mpOpen) game.screens.online.ui.showForm();
  if (game.state !== 'menu') showToast(game.hud, trHtml('race.priv.full', { text }));
  else if (await askForAnother(game, text, sup)) enterFree(game);
}

/** `sup`: there are places left, for whoever was invited and for VIPs and supporters. */
function askForAnother(game: Game, text: string, sup: boolean): Promise<boolean> {
  const { vip, user } = game.account;
  const offersVip = sup && !vip && !user?.supporter;
  const answer = askYesOrNo(html`<div class="support hidden" id="full-pop">
    <div class="dialog" role="dialog" aria-modal="true" aria-labelledby="full-title">
      <h2 id="full-title">${tr('race.full.title')}</h2>
      <p id="full-text">${text}</p>
      ${sup && html`<p>${trHtml('race.full.hint')}</p>`}
      <div class="acts">
        <button type="button" class="ghost" id="full-no" data-a="no">${tr('race.full.no')}</button>
        ${offersVip && html`<button type="button" class="btn" id="full-vip">${tr('race.full.vip')}</button>`}
        <button type="button" class="primary" id="full-other" data-a="yes">${tr('race.full.other')}</button>
      </div>
    </div>
  </div>`);
  if (offersVip) onClick('full-vip', () => showVip(game));
  return answer;
}

function showVip(game: Game): void {
  closeDialog(elById('full-pop'));
  if (game.queue.mpOpen) closeMp(game);
  void openShop(game, VIP_ITEM);
}

/** The link is lost. The player drives on alone while the relay is looked for. */
export function onFreeDrop(game: Game): void {
  game.online.dropAt = performance.now();
  restartServerDown(game, 'droppedRoom');
  onBot(game, []);
  leaveRoomVoice(game);
  clearRemotes(game.remotes);
  tellOfDrop(game);
}

function tellOfDrop(game: Game): void {
  const { online, mp } = game;
  clearTimeout(online.dropTimer);
  const s = Math.round((performance.now() - online.dropAt) / 1000);
  const text = s < SECONDS_SHOWN_FROM ? tr('race.mp.reconnecting') : tr('race.mp.reconnectingS', { s });
  const isLost = mp.reconnecting || mp.rkReconnecting;
  setReconnecting(game, isLost ? text : null);
  if (isLost) online.dropTimer = setTimeout(() => tellOfDrop(game), 1000);
}

/** A ranked duel has lost its link. Its other cars stay where they were. */
export function onRankedDrop(game: Game): void {
  game.online.dropAt = performance.now();
  tellOfDrop(game);
}

export function onRankedBack(game: Game, isFinished: boolean): void {
  const { online, hud } = game;
  clearTimeout(online.dropTimer);
  setReconnecting(game, null);
  if (isFinished || !online.match) return;
  tellWhereIAm(game);
  showToast(hud, trHtml('race.mp.backRk'));
}

function tellWhereIAm({ online, mp, run, player, state }: Game): void {
  // Until the countdown, the run is still the last one.
  if (state === 'menu') return;
  // Whoever is out goes along with the car that they watch.
  if (online.mpOut) sendStateNow(mp, { d: online.myFinalD, x: player.x, v: 0, b: false, st: 'crash' });
  else sendStateNow(mp, { d: run.distance, x: player.x, v: player.speed, b: false, st: 'run' });
}

export function onFreeRejoin(game: Game, match: MatchRecord): void {
  const { online, mp, remotes, run } = game;
  const before = online.match;
  clearTimeout(online.dropTimer);
  setReconnecting(game, null);
  restartDone(game);
  onBot(game, []);
  online.match = online.lastMatch = match;
  syncRoomChat(game);
  syncRadio(game);
  joinRoomVoice(game);
  if (switchOn('xv')) requestInvite(mp);
  startRoomClock(game, match);
  if (!before || !isSameRoad(before, match)) layRoad(game, match);
  if (run.perfRun !== match.fx.perf) tuneCar(game, match.fx.perf);
  rejoinRemotes(remotes, match.players, match.id, match.spawnD ?? run.distance);
  clearCrews(game);
  announceGoldenPlayers(game, match.players);
  if (before?.ride !== undefined && !rideOn(game, match)) return;
  tellWhereIAm(game);
  showToast(game.hud, trHtml('race.mp.back'));
}

/** The driver may be gone, or have filled the seat. Answers whether the ride goes on. */
function rideOn(game: Game, { ride }: MatchRecord): boolean {
  if (ride !== undefined) {
    rideRetarget(game, ride);
    return true;
  }
  game.commands.toMenu();
  showToast(game.hud, trHtml('race.ride.backFail'));
  return false;
}

function isSameRoad(a: MatchRecord, b: MatchRecord): boolean {
  return a.seed === b.seed && a.fx.biomes === b.fx.biomes && a.tk === b.tk && (a.bm ?? 0) === (b.bm ?? 0);
}

/** The player keeps the distance, on another road. */
function layRoad(game: Game, match: MatchRecord): void {
  const { traffic, run } = game;
  resetRoute(game, matchRouteOptions(match));
  game.worldDistance = run.distance + run.wdOffset;
  game.route.ensure(game.worldDistance);
  clearTraffic(traffic);
  traffic.slowTrucks = match.tk === 1;
  setSync(traffic, new SyncTraffic(match.seed, traffic.slowTrucks));
  roadExtras(game);
  run.ghost = IMMUNE_ON_NEW_ROAD_S;
  beginStartPreparation(game);
}

function tuneCar({ run, player, account, look }: Game, perf: boolean): void {
  run.perfRun = player.rules.burnoutRefill = perf;
  setUpgrades(player, perf ? raceLevelsOf(account, look.model) : STOCK_PERF);
}
