/**
 * A friend's car instead of one's own, on a free-roam road: the way to it, and the seat. To the rest of the game a
 * rider is somebody who watches one car, and may not look at another.
 */
import type { FriendEntry } from '@/account/api/company/social';
import type { Game } from '@/core/Game';
import { callOffTrip } from '@/group/party/partyTrip';
import { showToast } from '@/hud/race/Notices';
import { findRemote } from '@/online/cars/remoteStates';
import { isMicOn } from '@/online/match/raceVoice';
import { enterFree } from '@/online/queue/queueEntry';
import { releasePlayer } from '@/online/queue/releasePlayer';
import { beginSpectating, watch } from '@/online/spectate/spectatedCar';
import { setShown } from '@/player/carLights';
import { switchOn } from '@/shell/launch/launchSwitches';
import { registerTexts, trHtml } from '@/shell/text/texts';

registerTexts({
  'race.ride.with': '<strong>De carona com {name}</strong> · toque no 🎙\uFE0F para falar com quem está no carro',
});

/** The road under a car is as far ahead of its distance as after a countdown. */
const ROLLED_M = 75;

/** From the friends list: into the friend's car, on whatever road that is. */
export function joinCar(game: Game, { name, room }: FriendEntry): void {
  if (game.state === 'gameover') game.commands.toMenu();
  if (game.state !== 'menu' || !room || !switchOn('passageiros') || !releasePlayer(game)) return;
  callOffTrip(game);
  enterFree(game, { room, ride: name });
}

/** In the place of a spawn. The countdown then lasts until the driver's car is there. */
export function takeRiderSeat(game: Game): void {
  const { online, run, player, route } = game;
  online.mpOut = true;
  run.countdown = 0;
  run.distance = online.match?.spawnD ?? 0;
  run.wdOffset = ROLLED_M;
  game.worldDistance = run.distance + run.wdOffset;
  route.ensure(game.worldDistance);
  setShown(player, false);
}

/** Each step until it has come to it. */
export function boardCar(game: Game): void {
  const { online, remotes, ckGate, hud } = game;
  const driver = findRemote(remotes, online.match?.ride ?? null);
  if (!driver) return;
  beginSpectating(game, driver, ckGate ? 'carona' : 'tras');
  if (!game.cockpit) ckGate?.load().catch(() => {});
  if (!isMicOn(game)) showToast(hud, trHtml('race.ride.with', { name: driver.name }));
}

/** The driver was cut off and is back under another id. */
export function rideRetarget(game: Game, driverId: number): void {
  const { online, remotes, state } = game;
  if (!online.match) return;
  online.match.ride = driverId;
  if (state !== 'spectating') return;
  remotes.watchId = driverId;
  const driver = findRemote(remotes, driverId);
  if (driver) watch(game, driver);
}
