/** The two signs of the HUD: the chip that says what the road is here, and the ticker that says what comes next. */
import { setTicker, setZoneChip } from '@/hud/race/RaceWidgets';
import type { RouteSegment } from '@/road/route/routeModel';
import { registerTexts, tr } from '@/shell/text/texts';
import type { Game } from '../Game';
import { isDriving } from '../gameQueries';

registerTexts({ 'race.zone.stealth': 'Furtivo' });

const RAIN_WORTH_A_CHIP = 0.35;
/** A driver this far from the centre is on the shoulder or about to be, and is warned of its end. */
const SHOULDER_WARNING = { fromX: 5.6, withinM: 420 } as const;

export function updateZoneSigns(game: Game, segment: RouteSegment): void {
  if (isDriving(game)) {
    showChip(game, segment);
    showWhatComes(game);
  } else {
    setZoneChip(game.hud, null);
    setTicker(game.hud, null);
  }
}

function showChip({ hud, zone, powers, weather }: Game, segment: RouteSegment): void {
  if (zone.autobahn) setZoneChip(hud, tr('race.zone.nolimit'), 'autobahn');
  else if (powers.lightsOff) setZoneChip(hud, tr('race.zone.stealth'), 'stealth');
  else if (weather.rainK > RAIN_WORTH_A_CHIP && segment.type !== 'tunnel') setZoneChip(hud, tr('race.zone.rain'));
  else setZoneChip(hud, segment.type === 'open' ? null : segment.label);
}

function showWhatComes({ hud, route, player, worldDistance }: Game): void {
  const nearEdge = Math.abs(player.x) > SHOULDER_WARNING.fromX;
  const squeeze = nearEdge ? route.nextSqueeze(worldDistance, SHOULDER_WARNING.withinM, Math.sign(player.x)) : null;
  if (squeeze && squeeze.d > worldDistance) {
    setTicker(hud, tr('race.zone.shoulderEnd'), squeeze.d - worldDistance);
    return;
  }
  const next = route.upcoming(worldDistance);
  setTicker(hud, next?.label ?? null, next?.distance);
}
