/** The crown of a free-roam room: whoever is farthest along the road wears it, and the players see it change hands. */
import type { Game } from '@/core/Game';
import { showToast } from '@/hud/race/Notices';
import { isCalm } from '@/shell/a11y/a11yState';
import { findRemote } from '../cars/remoteStates';
import { isOwnBot } from '../freeRoam/roomBots';
import { CrownMarker } from './CrownMarker';
import { type CrownCandidate, CrownRule } from './CrownRule';
import { crownGotToast, crownLostToast } from './crownMarks';

/** There is nothing to win against nobody, or against computer drivers that everybody knows for such. */
const LEAST_PLAYERS = 2;
const TOAST_EVERY_MS = 4000;

export class FreeCrown {
  readonly rule = new CrownRule();
  /** Refilled in place; only the first `count` are on the road. */
  readonly cands: CrownCandidate[] = [];
  count = 0;
  /** Painted when it is first worn. */
  marker: CrownMarker | null = null;
  /** When the player was last told. */
  gotToastAt = -Infinity;
  lostToastAt = -Infinity;
}

/** In every step of a match. */
export function updateFreeCrown(game: Game, dt: number): void {
  if (game.online.mode !== 'free') return;
  const { crown } = game.freeRoam;
  const { rule } = crown;
  const before = rule.holder;
  if (countPlayers(game) >= LEAST_PLAYERS) rule.update(dt, crown.cands, crown.count);
  else rule.clear();
  if (rule.holder !== before && before !== null && game.state === 'running') tellChange(game, before);
  placeMarker(game, dt);
}

export function clearFreeCrown({ freeRoam: { crown } }: Game): void {
  crown.rule.clear();
  crown.marker?.hide();
}

/** Answers how many are in the room, and lists those of them who are driving. */
function countPlayers(game: Game): number {
  const { freeRoam, remotes, run } = game;
  const { crown } = freeRoam;
  crown.count = 0;
  if (isRacing(game)) addCandidate(crown, myId(game), run.distance);
  let players = game.online.riding ? 0 : 1;
  for (const { id, entry, st, showD } of remotes.cars) {
    if ((entry.bot && !entry.hb) || isOwnBot(freeRoam, id)) continue;
    players++;
    if (st === 'run') addCandidate(crown, id, showD);
  }
  return players;
}

function isRacing({ online, state }: Game): boolean {
  return !online.mpOut && (state === 'running' || state === 'paused');
}

function myId({ online }: Game): number {
  return online.match?.id ?? -1;
}

function addCandidate(crown: FreeCrown, id: number, d: number): void {
  const { cands } = crown;
  if (cands.length === crown.count) cands.push({ id, d });
  const candidate = cands[crown.count++];
  candidate.id = id;
  candidate.d = d;
}

function tellChange(game: Game, before: number): void {
  const { crown } = game.freeRoam;
  const { holder } = crown.rule;
  const me = myId(game);
  const now = performance.now();
  if (holder === me && now - crown.gotToastAt >= TOAST_EVERY_MS) {
    crown.gotToastAt = now;
    showToast(game.hud, crownGotToast());
  } else if (before === me && isRacing(game) && now - crown.lostToastAt >= TOAST_EVERY_MS) {
    const winner = findRemote(game.remotes, holder);
    if (!winner) return;
    crown.lostToastAt = now;
    showToast(game.hud, crownLostToast(winner.name));
  }
}

function placeMarker(game: Game, dt: number): void {
  const { freeRoam, remotes, player, rig } = game;
  const { holder } = freeRoam.crown.rule;
  const calm = isCalm();
  if (holder === myId(game)) {
    // The driver looks out from under it.
    if (rig.inCockpit) freeRoam.crown.marker?.hide();
    else markerOf(game).onMine(player.root.position, dt, calm);
    return;
  }
  const car = findRemote(remotes, holder);
  if (!car?.group.visible || car.id === remotes.insideId) freeRoam.crown.marker?.hide();
  else markerOf(game).onRemote(car.group.position, car.plate, rig.camera, dt, calm);
}

function markerOf({ freeRoam: { crown }, scene }: Game): CrownMarker {
  if (!crown.marker) {
    crown.marker = new CrownMarker();
    scene.add(crown.marker.sprite);
  }
  return crown.marker;
}
