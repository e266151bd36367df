/**
 * The lives of a player in a free-roam room: onto the road at once and in motion, behind the leader again after each
 * crash, and what each life was worth.
 */
import { leaderboard } from '@/account/api/rankings';
import { RUN_QUEUED_TEXT, runEarner, submitFree } from '@/account/client/runReports';
import { startRun } from '@/account/client/runTickets';
import { randPick } from '@/base/maths';
import { readText, writeText } from '@/base/storage';
import { countRace } from '@/coach/firstRun';
import { clearEffects } from '@/core/effects/RaceEffects';
import { beginStartPreparation } from '@/core/frame/startPreparation';
import type { Game } from '@/core/Game';
import { hidePursuit } from '@/core/race/police/pursuit';
import { hasRoomBiomes } from '@/core/race/road/roadSpecials';
import { roomRoadX } from '@/core/race/road/roomRoad';
import { figuresOf } from '@/core/runSummary';
import { changeState } from '@/core/stateChange';
import { showScreen } from '@/hud/Hud';
import { bigPopup, showToast } from '@/hud/race/Notices';
import { snapRig } from '@/player/camera/CameraRig';
import { placeCar } from '@/player/carBody';
import { setShown } from '@/player/carLights';
import { resetCar } from '@/player/carPhysics';
import { rearmInput, suspendInput } from '@/player/input/InputHub';
import { touchPrograms } from '@/render/warmup/shaderWarmup';
import { forgetForkSide } from '@/road/forks/ForkRuntime';
import { fmtDistance } from '@/shell/text/formats';
import { registerTexts, tr, trHtml } from '@/shell/text/texts';
import { resetPolice } from '@/traffic/police/PoliceManager';
import { clearTraffic } from '@/traffic/trafficSpawning';
import { endCrashPause } from '../crashSheet/crashPause';
import { sendStateNow } from '../relay/stateStream';
import { aliveRemotes, endSpectate } from '../spectate/spectatedCar';
import { gridSlotX } from '../startGrid';
import { keepGuestLife, lifeFigures } from './lifeFigures';

registerTexts({
  'race.ent.free': 'Pista livre',
  'race.free.start': {
    one: '{n} piloto na pista · bateu, volta',
    other: '{n} pilotos na pista · bateu, volta',
  },
  'race.free.callFriend': '<strong>Chame um amigo:</strong> pause e toque em "Chamar amigo"',
  'race.free.rec': '<strong>Recorde na Pista livre!</strong> · {d} numa vida',
  'race.free.notRanked': '<strong>Vida fora do ranking</strong> · {text}',
  'race.backBehind': 'Atrás de quem está na frente',
  'race.backGo': 'Segue o jogo',
});

/** The road under the car is as far ahead of the run's distance as in a race, where the countdown rolls. */
export const SPAWN = { speed: 30, rolledM: 75, immuneS: 3 } as const;
const RESPAWN = { behindLeaderM: 35, leaderWithinM: 400, slots: [0, 1, 2, 3] } as const;
const COUNTS_AGAIN_FROM_S = 60;
const RANKED_FROM_M = 100;
const BOARD_AGE_MS = 20_000;
const INVITE_TIP = { key: 'corvena.inviteTip', afterMs: 4500 } as const;

/** The free-roam branch of a start, once the road is laid and the traffic's schedule is set. */
export function startFreeRoam(game: Game): void {
  const { match } = game.online;
  if (!match) return;
  const slot = match.players.find(({ id }) => id === match.id)?.slot ?? 0;
  // The last room may have left the ticket of a life that was never driven.
  game.freeRoam.freeTicketNext = false;
  freeSpawn(game, match.spawnD ?? 0, gridSlotX(slot));
  touchPrograms(game.renderer);
  beginStartPreparation(game);
  snapRig(game.rig, game.player);
  showScreen(game.hud, 'race');
  const pilots = tr('race.free.start', { n: match.players.length });
  bigPopup(game.hud, match.priv?.name || tr('race.ent.free'), pilots, 'escape');
  void loadFreeBoard(game);
  // The first crash may come at any moment, and without a connection.
  game.screens.crashSheet.preload();
  game.screens.spectateBar.preload();
  tellOfInvites(game);
}

/** Once on each device. */
function tellOfInvites(game: Game): void {
  if (readText(INVITE_TIP.key) === '1') return;
  setTimeout(() => {
    if (game.online.mode !== 'free') return;
    writeText(INVITE_TIP.key, '1');
    showToast(game.hud, trHtml('race.free.callFriend'));
  }, INVITE_TIP.afterMs);
}

/** With `keepInput`, what the player holds down goes on counting. */
function freeSpawn(game: Game, distance: number, x: number, { keepInput = false } = {}): void {
  const { account, look, freeRoam, online, run, input } = game;
  if (!freeRoam.freeTicketNext) startRun(account, look.model);
  freeRoam.freeTicketNext = false;
  clearScene(game);
  run.distance = distance;
  run.wdOffset = SPAWN.rolledM;
  game.worldDistance = distance + run.wdOffset;
  game.route.ensure(game.worldDistance);
  forgetForkSide(game.specials.forks);
  putOnRoad(game, hasRoomBiomes(game) ? roomRoadX(game, game.worldDistance, x, x) : x);

  run.bestCombo = 0;
  run.ghost = SPAWN.immuneS;
  online.mpOut = false;
  freeRoam.lifeStart = figuresOf(run);
  if (!keepInput) suspendInput(input);
  rearmInput(input);
  changeState(game, 'running');
}

/** Nothing of the life before stays around the car. The schedule brings its own traffic back. */
function clearScene(game: Game): void {
  clearTraffic(game.traffic);
  resetPolice(game.police);
  hidePursuit(game);
  clearEffects(game);
}

function putOnRoad({ player }: Game, x: number): void {
  resetCar(player);
  player.x = x;
  player.speed = SPAWN.speed;
  placeCar(player);
  setShown(player, true);
}

/** The free-roam branch of `finishRace`: after a crash, an arrest or watching the others. */
export function freeRespawn(game: Game): void {
  endCrashPause(game);
  endSpectate(game);
  const [leader] = aliveRemotes(game);
  const { distance } = game.run;
  const isNear = leader && leader.showD > distance - RESPAWN.leaderWithinM;
  const spawnD = isNear ? Math.max(0, leader.showD - RESPAWN.behindLeaderM) : distance;
  freeSpawn(game, spawnD, gridSlotX(randPick(RESPAWN.slots)), { keepInput: true });
  // Near the leader's car nothing stands yet.
  if (spawnD - distance > game.world.ahead) beginStartPreparation(game);
  snapRig(game.rig, game.player);
  showScreen(game.hud, 'race');
  bigPopup(game.hud, tr('race.back'), tr(leader ? 'race.backBehind' : 'race.backGo'), 'escape');
}

/** The free-roam branch of `mpDone`, once the player is marked out. */
export function endFreeLife(game: Game, reason: 'crash' | 'busted'): void {
  const { freeRoam, online, account, run, player, mp } = game;
  reportFreeLife(game);
  // Asked for now, so that the next life does not begin before its ticket.
  startRun(account, game.look.model);
  freeRoam.freeTicketNext = freeRoam.freeCounted = true;
  online.myFinalD = run.distance;
  sendStateNow(mp, { d: run.distance, x: player.x, v: 0, b: false, st: reason });
}

/** A life that has ended is paid and ranked. */
export function reportFreeLife(game: Game): void {
  const { freeCounted } = game.freeRoam;
  const life = lifeFigures(game);
  if (!freeCounted || life.seconds >= COUNTS_AGAIN_FROM_S) countRace(game.onb);
  game.commands.reportOnline(freeCounted ? 'free' : 'online', life);
  void submitFreeLife(game);
}

/** Also for a player who leaves the room in the middle of a life. */
export async function submitFreeLife(game: Game): Promise<void> {
  const { account, hud, freeRoam } = game;
  const { distance, seconds } = lifeFigures(game);
  if (!runEarner(account)) return keepGuestLife(distance);
  if (distance < RANKED_FROM_M || seconds <= 0) return;
  const outcome = await submitFree(account, { distance, seconds });
  if (outcome === true) showToast(hud, trHtml('race.free.rec', { d: fmtDistance(distance) }));
  else if (typeof outcome === 'string' && outcome !== RUN_QUEUED_TEXT) {
    showToast(hud, trHtml('race.free.notRanked', { text: outcome }));
  }
  if (game.online.mode === 'free' && performance.now() - freeRoam.freeBoardAt > BOARD_AGE_MS) await loadFreeBoard(game);
}

async function loadFreeBoard(game: Game): Promise<void> {
  const { account, freeRoam, screens, online } = game;
  freeRoam.freeBoardAt = performance.now();
  const list = await leaderboard(account, 'free');
  await screens.freeBoard.warm();
  if (online.mode !== 'free') return;
  screens.freeBoard.ui.start(typeof list === 'string' ? null : list, account.user?.name ?? null);
}
