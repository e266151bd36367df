/** What the rules of a live's run make of a hit and of the police nearby, and the roadblock that viewers may call for. */
import type { Contact } from '@/core/effects/impacts';
import type { Game } from '@/core/Game';
import { stumble } from '@/core/race/police/chaseMode';
import { policeBlockRoad, putUpRoadblock, roadblockAfter } from '@/core/race/police/roadblocks';
import type { Procurado } from '@/live/stream/Procurado';
import { tr } from '@/shell/text/texts';
import { CHUNK_LENGTH } from '@/track/routeModel';
import type { TrafficVehicle } from '@/traffic/looks/trafficTypes';
import { busted, crash } from './crash';

/** In metres: how far ahead it stands, how much road around it has to be plain, and how often that is looked up. */
const CALLED = { ahead: 380, plainBefore: 120, plainAfter: 80, every: 20 } as const;
/** None of the route's own may stand between these, from the player and from the place. */
const PLANNED = { behind: 60, beyond: 900 } as const;
const PLAIN_ROAD: ReadonlySet<string> = new Set(['open', 'city', 'beach']);

/** The player ran into something. Without lives to lose, that is the crash. */
export function hitObstacle(game: Game, obstacle: TrafficVehicle | Contact): void {
  const { proc } = game.streamer;
  if (proc) procHit(game, proc, obstacle);
  else crash(game, obstacle);
}

function procHit(game: Game, proc: Procurado, obstacle: TrafficVehicle | Contact): void {
  const { run } = game;
  const outcome = run.ghost > 0 ? 'ignored' : proc.hit();
  if (outcome === 'out') crash(game, obstacle);
  if (outcome !== 'lost') return;
  run.ghost = Math.max(run.ghost, proc.graceS);
  const left = proc.lives === 1 ? tr('race.cop.lastLife') : tr('race.cop.lives', { n: proc.lives });
  stumble(game, obstacle, tr('race.cop.crashed'), left);
}

/** One step of a running race. */
export function procFrame(game: Game): void {
  const { proc } = game.streamer;
  if (!proc) return;
  const { police, tick } = game;
  if (proc.frame(tick.dt, nearestUnitM(game)) === 'arrest') busted(game);
  else proc.danger = Math.max(proc.meter, police.status === 'pursuit' ? police.bust : 0);
}

/** Units on the other carriageway of a fork do not count. */
function nearestUnitM({ police: { status, units, fork }, player }: Game): number {
  let nearest = Number.POSITIVE_INFINITY;
  if (status !== 'pursuit') return nearest;
  for (const { car } of units) {
    if (!fork?.across(car.x, player.x, car.z)) nearest = Math.min(nearest, Math.hypot(car.x - player.x, car.z));
  }
  return nearest;
}

/** Answers whether one was put up. */
export function procBlitz(game: Game): boolean {
  const { worldDistance, blitz, specials, treino } = game;
  const isBusy = blitz.distance > 0 || specials.forks.run?.lanes.cur || specials.touge.cur;
  if (!game.streamer.proc || game.state !== 'running' || isBusy || !treino.police) return false;
  const at = (Math.round((worldDistance + CALLED.ahead) / CHUNK_LENGTH) + 0.5) * CHUNK_LENGTH;
  if (!policeBlockRoad(game, at) || !hasRoomAt(game, at)) return false;
  putUpRoadblock(game, at);
  return true;
}

function hasRoomAt(game: Game, at: number): boolean {
  const { route, worldDistance } = game;
  if (roadblockAfter(game, worldDistance - PLANNED.behind) <= at + PLANNED.beyond) return false;
  for (let d = at - CALLED.plainBefore; d <= at + CALLED.plainAfter; d += CALLED.every) {
    if (!PLAIN_ROAD.has(route.segmentAt(d).type)) return false;
  }
  return true;
}
