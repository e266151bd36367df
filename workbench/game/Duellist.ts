// The other car of a street duel, without a relay. It keeps its place ahead of the player, and wears Halloween paint.
import { LOOK_DEFAULTS } from '@/cars/look/carLook';
import { setupRemotes } from '@/online/cars/remoteRoster';
import { receiveState } from '@/online/cars/remoteStates';
import { ROAD_EDGE_X } from '@/track/tuning';
import type { Drive } from './Drive';

const ME = 1;
const OTHER = 2;
const PAINT = 'hw26_abobora';
const AHEAD_M = 14;
const AGE_S = 0.04;

export class Duellist {
  /** It drives where the player does, or on the far side of the road. */
  isAhead = true;

  constructor(readonly drive: Drive) {
    const { game } = drive;
    const look = { ...LOOK_DEFAULTS, paint: PAINT };
    const players = [{ id: OTHER, name: 'Bia', look, owned: [`paint:${PAINT}`], slot: 1 }];
    const match = { id: ME, mode: 'racha', seed: 1, players, startIn: 0, goal: 1e6, fx: { biomes: false, perf: true } };
    Object.assign(game.online, { match });
    setupRemotes(game.remotes, players, ME, game.run.distance);
    drive.beforeFrame = () => this.report();
  }

  private report(): void {
    const { remotes, run, player } = this.drive.game;
    const x = this.isAhead ? player.x : -Math.sign(player.x) * (ROAD_EDGE_X - 1);
    const state = { id: OTHER, d: run.distance + AHEAD_M, x, v: player.speed, b: false, st: 'run', f: false } as const;
    receiveState(remotes, { ...state, hc: 0, w: 0, a: 0, h: 0, l: 0, ka: AGE_S });
  }
}
