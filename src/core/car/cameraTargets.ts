/**
 * What the camera aims at besides the player's car: while looking back, whoever is chasing, named on the HUD; in an
 * online race also the next player ahead.
 */
import { type Object3D, Vector3 } from 'three';
import { setLookBack } from '@/hud/race/RaceWidgets';
import { BACK_KIND, BackCandidate, BackPick } from '@/player/camera/BackPick';
import { bendWithRoad } from '@/render/bend/worldBend';
import { registerTexts, tr } from '@/shell/text/texts';
import type { Game } from '../Game';
import { RACE_STATES } from '../gameStates';

registerTexts({ 'race.hs.cop': 'Polícia' });

/** Nearer, a car is in the picture anyway. */
const LEADER_FROM_M = 8;

export class LookBackState {
  readonly backPick = new BackPick();
  /** Grows as needed and is refilled in place; only the first `backN` count. */
  readonly backCands: BackCandidate[] = [];
  backN = 0;
  readonly backAim = { x: 0, z: 0 };
  /** Where the next player ahead is drawn. */
  readonly leader = new Vector3();
  /** The HUD's tag, made anew only when the name or the whole metres change. */
  readonly tag = { label: '', metres: 0, text: '' };
}

export function updateCameraTargets(game: Game, dt: number): void {
  game.rig.leader = leaderAhead(game);
  lookBehind(game, dt);
}

/** The nearest player who is ahead, for those who want to keep them in the picture. */
function leaderAhead({ online, remotes, settings, state, lookBack: { leader } }: Game): Vector3 | null {
  if (!online.match || online.mpOut || !settings.leaderCam || !RACE_STATES.has(state)) return null;
  leader.z = -Infinity;
  for (let i = 0; i < remotes.cars.length; i++) {
    const { group, st } = remotes.cars[i];
    const { z } = group.position;
    if (st === 'run' && group.visible && z <= -LEADER_FROM_M && z > leader.z) leader.copy(group.position);
  }
  if (leader.z === -Infinity) return null;
  bendWithRoad(leader);
  return leader;
}

function lookBehind(game: Game, dt: number): void {
  const { rig, hud, lookBack } = game;
  const { backPick, backAim } = lookBack;
  const justPressed = !rig.lookBack;
  // Whoever else has the camera for a shot keeps it.
  const isFree = rig.override === null || rig.override === game.spectate.out;
  rig.lookBack = RACE_STATES.has(game.state) && game.input.lookBack && isFree;
  if (!rig.lookBack) {
    rig.backTarget = null;
    setLookBack(hud, null);
    return;
  }
  backPick.step(dt, lookBack.backCands, collectBackCands(game), game.player.x, justPressed);
  backAim.x = backPick.ax;
  backAim.z = backPick.az;
  rig.backTarget = backAim;
  rig.backWeight = backPick.w;
  setLookBack(hud, tagText(lookBack), backPick.cop);
}

function collectBackCands({ lookBack, traffic, rivals, remotes, careerRun }: Game): number {
  lookBack.backN = 0;
  for (let i = 0; i < traffic.cars.length; i++) {
    const car = traffic.cars[i];
    const candidate = offer(lookBack, car.build.group, car);
    if (!candidate) continue;
    candidate.cop = car.kind === 'police';
    candidate.kind = candidate.cop && car.controlled ? BACK_KIND.pursuer : BACK_KIND.traffic;
    candidate.label = candidate.cop ? tr('race.hs.cop') : '';
  }
  for (let i = 0; i < rivals.active.length; i++) {
    const rival = rivals.active[i];
    offerRacer(lookBack, rival.group, rival, rival.name);
  }
  for (let i = 0; i < remotes.cars.length; i++) {
    const { id, group, name } = remotes.cars[i];
    if (id !== remotes.watchId) offerRacer(lookBack, group, group.position, name);
  }
  const opponents = careerRun.crStart?.run.entradaCars;
  for (let i = 0; opponents && i < opponents.length; i++) {
    const { group, name } = opponents[i];
    offerRacer(lookBack, group, group.position, name);
  }
  return lookBack.backN;
}

function offerRacer(lookBack: LookBackState, object: Object3D, place: { x: number; z: number }, name: string): void {
  const candidate = offer(lookBack, object, place);
  if (!candidate) return;
  candidate.cop = false;
  candidate.kind = BACK_KIND.racer;
  candidate.label = name;
}

/** The next free record, placed where the car is; null for a car that is not in the scene. */
function offer(lookBack: LookBackState, object: Object3D, place: { x: number; z: number }): BackCandidate | null {
  if (!object.visible || !object.parent) return null;
  const { backCands } = lookBack;
  if (lookBack.backN === backCands.length) backCands.push(new BackCandidate());
  const candidate = backCands[lookBack.backN++];
  candidate.key = object;
  candidate.x = place.x;
  candidate.z = place.z;
  return candidate;
}

function tagText({ backPick: { label, dist }, tag }: LookBackState): string {
  if (!label) return tr('race.lookBack');
  const metres = Math.round(dist);
  if (label !== tag.label || metres !== tag.metres) tag.text = `${label} · ${metres} m`;
  tag.label = label;
  tag.metres = metres;
  return tag.text;
}
