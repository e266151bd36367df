/** What the relay tells about shared cars: who sits in them, and how a ride ends. */
import { html } from '@/base/dom/html';
import type { Game } from '@/core/Game';
import { showToast } from '@/hud/race/Notices';
import { isMicOn } from '@/online/match/raceVoice';
import { registerTexts, tr, trHtml } from '@/shell/text/texts';
import { EJECTION_BAN } from '../passengers/passengerAction';
import { followCrew } from './crewNow';
import { rideRetarget } from './rideAlong';
import type { RideCrew, RidersNews } from './rideCrew';

// A message about one shared car becomes changes to rides.crews, toasts and, when the player's own
// ride ends, a return to the menu. onRiders checks for being shown out first, then for a driver
// who has left or is waited for; what remains is a list of riders for takeCrew to store. Every
// change of the map is followed by followCrew, which brings the displays up to date.
registerTexts({
  'race.ride.driverLeft': '<strong>{name}</strong> saiu da pista: fim da carona',
  'race.ride.driverDrop': '<strong>{name}</strong> caiu da conexão · esperando voltar',
  'race.ride.kicked': '<strong>{name}</strong> tirou você do carro',
  'race.ride.over': '<strong>Fim da carona</strong> com {name}',
  'race.ride.joined': '<strong>{name}</strong> entrou no seu carro',
  'race.ride.micHint': ' · toque no 🎙\uFE0F para falar com quem está no carro',
});
// onRiders fills in only the name, so {minutes} has to come from the EJECTION_BAN given here.
registerTexts(
  {
    'race.ride.ejected':
      '⏏\uFE0F Você foi ejetado do carro de <strong>{name}</strong> · dá para voltar em {minutes} min',
  },
  EJECTION_BAN,
);

export function onRiders(game: Game, { crew, gone, kicked, ej, wait }: RidersNews): void {
  const { online, rides, hud, commands, screens } = game;
  const { match } = online;
  if (!match) return;
  const { driverId, driverName: name, riders } = crew;
  if (kicked) {
    commands.toMenu();
    // If the player has blocked the driver, the neutral text is used. An ejection takes precedence
    // over both others.
    const isOwnDoing = screens.community.inst?.player.isBlocked(name);
    showToast(hud, trHtml(ej ? 'race.ride.ejected' : isOwnDoing ? 'race.ride.over' : 'race.ride.kicked', { name }));
    return;
  }
  const isMine = online.riding && match.ride === driverId;
  if (gone) {
    rides.crews.delete(driverId);
    followCrew(game);
    if (!isMine) return;
    commands.toMenu();
    showToast(hud, trHtml('race.ride.driverLeft', { name }));
  } else if (wait) {
    // The crew stays in the map, so the ride can go on when the driver returns.
    if (isMine) showToast(hud, trHtml('race.ride.driverDrop', { name }));
  } else {
    // The player is listed under another driver id than the one ridden with. With ride 4 and news
    // from 9, entry 4 goes and the ride becomes 9. This precedes takeCrew, because followCrew
    // looks the crew up by that id.
    if (online.riding && !isMine && riders.some(({ id }) => id === match.id)) {
      rides.crews.delete(match.ride ?? 0);
      rideRetarget(game, driverId);
    }
    takeCrew(game, crew);
  }
}

function takeCrew(game: Game, crew: RideCrew): void {
  const { online, rides } = game;
  // Read before the map changes: with riders 3 before and 3 and 5 now, only 5 is greeted.
  const before = rides.crews.get(crew.driverId)?.riders ?? [];
  if (crew.riders.length > 0) rides.crews.set(crew.driverId, crew);
  else rides.crews.delete(crew.driverId);
  followCrew(game);
  if (crew.driverId !== online.match?.id) return;
  const hint = isMicOn(game) ? '' : tr('race.ride.micHint');
  for (const { id, name } of crew.riders) {
    if (!before.some((rider) => rider.id === id)) greet(game, name, hint);
  }
}

function greet({ hud }: Game, name: string, hint: string): void {
  showToast(hud, html`${trHtml('race.ride.joined', { name })}${hint}`);
}
