/** The two signs of the HUD: the chip that says what the road is here, and the ticker that says what comes next. */
import type { Game } from '@/core/Game';
import { isDriving } from '@/core/gameQueries';
import { LiveText } from '@/hud/race/LiveText';
import { setTicker, setZoneChip } from '@/hud/race/RaceWidgets';
import { forkTicker } from '@/road/forks/ForkRuntime';
import { tougeTicker } from '@/road/touge/TougeDirector';
import { registerTexts, tr } from '@/shell/text/texts';
import type { RouteSegment } from '@/track/routeModel';

registerTexts({ 'race.zone.stealth': 'Furtivo' });

const DRAFT_WORTH_A_CHIP_S = 0.1;
/** A stretch without limit has a chip of its own, and must not show its name where a fork's radar sets one. */
const NAMELESS_ZONES = new Set(['open', 'autobahn']);
const RAIN_WORTH_A_CHIP = 0.35;
/** A driver this far from the centre is on the shoulder or about to be, and is warned of its end. */
const SHOULDER_WARNING = { fromX: 5.6, withinM: 420 } as const;

const draftText = new LiveText('race.zone.draft', 'name');

export function updateZoneSigns(game: Game, segment: RouteSegment): void {
  if (isDriving(game)) {
    showChip(game, segment);
    showWhatComes(game);
  } else {
    setZoneChip(game.hud, null);
    setTicker(game.hud, null);
  }
}

function showChip({ hud, draft, zone, powers, weather, lenda }: Game, segment: RouteSegment): void {
  const hasNitro = !lenda.inst?.nitroBlocked;
  const inWake = draft.draftSeen && draft.draftCharge > DRAFT_WORTH_A_CHIP_S;
  if (inWake && draft.charged) setZoneChip(hud, draftText.with(draft.draftName), 'draft');
  else if (inWake) setZoneChip(hud, tr('race.zone.drafting'), 'draft-charge');
  else if (zone.autobahn && hasNitro) setZoneChip(hud, tr('race.zone.nolimit'), 'autobahn');
  else if (zone.nitroLabel && hasNitro) setZoneChip(hud, zone.nitroLabel, 'autobahn');
  else if (powers.lightsOff) setZoneChip(hud, tr('race.zone.stealth'), 'stealth');
  else if (weather.rainK > RAIN_WORTH_A_CHIP && segment.type !== 'tunnel') setZoneChip(hud, tr('race.zone.rain'));
  else setZoneChip(hud, NAMELESS_ZONES.has(segment.type) ? null : segment.label);
}

function showWhatComes({ hud, route, player, specials, worldDistance }: Game): void {
  const nearEdge = Math.abs(player.x) > SHOULDER_WARNING.fromX;
  const squeeze = nearEdge ? route.nextSqueeze(worldDistance, SHOULDER_WARNING.withinM, Math.sign(player.x)) : null;
  if (squeeze && squeeze.d > worldDistance) {
    setTicker(hud, tr('race.zone.shoulderEnd'), squeeze.d - worldDistance);
    return;
  }
  const next =
    tougeTicker(specials.touge, worldDistance) ??
    forkTicker(specials.forks, worldDistance) ??
    route.upcoming(worldDistance);
  setTicker(hud, next?.label ?? null, next?.distance);
}
