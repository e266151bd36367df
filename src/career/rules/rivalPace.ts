/**
 * How a career rival drives when only its pace counts: a model of the player's car in one dimension, with its cruise,
 * nitro and acceleration. It plans the rivals of a race, drives them against the player, and settles their times.
 */
import { clamp } from '@/base/maths';
import { laneX } from '@/track/tuning';
import { CARREIRA_PACE, cruiseAt } from './careerTables';
import type { CarreiraFase, RivalProfile } from './phaseRecord';

export interface RivalPerfil {
  readonly nome: string;
  /** A factor on the cruising speed. */
  readonly ritmo: number;
  /** A factor on the extra speed of nitro. */
  readonly nitroK: number;
  /** The part of a full tank that comes back in a second. */
  readonly regen: number;
  /** Seconds until it answers another car's nitro. */
  readonly reacao: number;
  /** The rival makes use of slipstreams. */
  readonly vacuo: boolean;
}

export const RIVAL_PERFIS: Readonly<Record<RivalProfile, RivalPerfil>> = {
  novato: { nome: 'Novato', ritmo: 0.96, nitroK: 1, regen: 0.1, reacao: 0.35, vacuo: true },
  medio: { nome: 'Médio', ritmo: 0.98, nitroK: 1, regen: 0.12, reacao: 0.25, vacuo: true },
  bom: { nome: 'Bom', ritmo: 1, nitroK: 1, regen: 0.14, reacao: 0.15, vacuo: true },
  chefe: { nome: 'Chefe', ritmo: 1.02, nitroK: 1, regen: 0.16, reacao: 0.1, vacuo: true },
};

/** Parts of a full tank, metres, and m/s. */
export const RIVAL_NITRO = {
  tanqueIni: 0.6,
  gasto: 0.3,
  /** The least for an answer to another car's nitro. */
  minUso: 0.3,
  /** From here on it fires without a reason. */
  natural: 0.92,
  perto: 160,
  /** How far behind another car its slipstream works. */
  vacuo: [5, 28],
  /** What a slipstream may add to its own best speed. */
  vacuoBonus: 7,
} as const;

/** What a fully tuned car of the player's gives to the rivals, as fractions. */
const RIVAL_CAR_BONUS = { ritmo: 0, nitro: 0.015, regen: 0.04, acel: 0.12 } as const;
export const CAR_LEVEL_MAX = 25;

const MODEL = {
  /** Deceleration above the target speed. */
  coast: 1.2,
  tougePace: 0.85,
  /** In a slipstream: the gap it holds, how hard it corrects it, and the most that this changes its speed. */
  followGapM: 7,
  followGain: 0.45,
  followSpeed: [-6, 7],
  /** Closer than this in a slipstream, it pulls out with its nitro. */
  pullOutGapM: 11,
  /** The tank that is worth emptying before the line, and the metres to spare for it. */
  lastDrops: 0.05,
  lastDropsSpareM: 30,
} as const;

/** The speed that a rival wants, and how hard it accelerates towards it. */
export interface PaceWish {
  alvo: number;
  acel: number;
}

/** How a rival races. The record holds the last wish, too, so that a step makes no objects. */
export interface PaceState extends PaceWish {
  /** How far the rival is, in metres. */
  d: number;
  /** The speed in m/s. */
  v: number;
  /** Seconds since the start. */
  t: number;
  /** The nitro that is left, 0 to 1. */
  tank: number;
  /** Endless nitro. */
  inf: boolean;
  boost: boolean;
  /** Seconds until it answers another car's nitro; -1 while there is nothing to answer. */
  reagir: number;
  ritmo: number;
  regen: number;
  nitroMul: number;
  acelMul: number;
  meta: number;
  /** How the rival drives. */
  pf: RivalPerfil;
  /** The metres between which nitro does not work. */
  semNitro: readonly [from: number, to: number] | null;
}

/** Whom a rival races against. Without a speed it is taken to be as fast as the rival wants to be. */
export interface PaceOpponent {
  /** How far the opponent is, in metres. */
  d: number;
  /** The speed in m/s. */
  v?: number;
  boosting: boolean;
}

/** The factor on the cruising speed at a strength, which is 1 for a rival that drives just like its profile. */
export function ritmoOf(perfil: RivalPerfil, forca: number): number {
  const f = Math.max(0, forca);
  return perfil.ritmo * (0.93 + 0.07 * Math.min(1, f) + 0.06 * Math.min(1.5, Math.max(0, f - 1)));
}

export function paceInit(fase: CarreiraFase, index: number, forca = 1): PaceState {
  const rival = fase.rivais[index];
  const pf = RIVAL_PERFIS[rival.perfil] ?? RIVAL_PERFIS.medio;
  const { camada, touge = false } = fase.pista;
  const carLevel = clamp(fase.carro ?? 0, 0, CAR_LEVEL_MAX) / CAR_LEVEL_MAX;
  const f = Math.max(0, forca);
  const tougePace = touge ? MODEL.tougePace + (1 - MODEL.tougePace) * Math.min(1, f) : 1;
  return {
    d: rival.largada,
    v: CARREIRA_PACE.rollingStart,
    t: 0,
    tank: touge ? 1 : RIVAL_NITRO.tanqueIni,
    inf: touge,
    boost: false,
    reagir: -1,
    ritmo: ritmoOf(pf, f) * tougePace * (1 + RIVAL_CAR_BONUS.ritmo * carLevel),
    regen: pf.regen * f * (1 + RIVAL_CAR_BONUS.regen * carLevel),
    nitroMul: 1 + RIVAL_CAR_BONUS.nitro * carLevel,
    acelMul: 1 + RIVAL_CAR_BONUS.acel * carLevel,
    meta: fase.meta,
    pf,
    semNitro: camada?.id === 'terror' ? [camada.de, camada.ate] : null,
    alvo: 0,
    acel: 0,
  };
}

/** Decides on the nitro and the speed. `inWake`: the rival drives in the other car's slipstream. */
export function paceStep(
  state: PaceState,
  dt: number,
  other: PaceOpponent | null,
  inWake: boolean,
  nitroBarred = false,
): PaceWish {
  const { semNitro } = state;
  const barred = nitroBarred || (semNitro !== null && semNitro[0] <= state.d && state.d <= semNitro[1]);
  if (barred) state.boost = false;
  if (state.inf) {
    state.tank = 1;
    state.boost = !barred;
  } else if (state.boost) {
    burn(state, dt);
  } else {
    refill(state, dt, other, inWake, barred);
  }
  if (state.boost) state.reagir = -1;

  const nitroSpeed = CARREIRA_PACE.boostExtra * state.pf.nitroK * state.nitroMul;
  const cruise = state.ritmo * cruiseAt(state.d);
  let target = cruise + (state.boost ? nitroSpeed : 0);
  if (inWake && other && state.pf.vacuo) {
    const [slowest, fastest] = MODEL.followSpeed;
    const correction = clamp((other.d - state.d - MODEL.followGapM) * MODEL.followGain, slowest, fastest);
    const wish = (other.v ?? target) + correction;
    target = Math.max(target, Math.min(wish, cruise + nitroSpeed + RIVAL_NITRO.vacuoBonus));
  }
  const urge = clamp(0.55 + 0.9 * (1 - state.v / Math.max(1, target)), 0.3, 1.45);
  state.alvo = target;
  state.acel = (state.boost ? CARREIRA_PACE.boostAccel : CARREIRA_PACE.accel * urge) * state.acelMul;
  return state;
}

function burn(state: PaceState, dt: number): void {
  state.tank -= RIVAL_NITRO.gasto * dt;
  if (state.tank > 0) return;
  state.tank = 0;
  state.boost = false;
}

function refill(state: PaceState, dt: number, other: PaceOpponent | null, inWake: boolean, barred: boolean): void {
  state.tank = Math.min(1, state.tank + state.regen * dt);
  if (barred) {
    state.reagir = -1;
    return;
  }
  const gap = other ? other.d - state.d : Infinity;
  const near = Math.abs(gap) < RIVAL_NITRO.perto;
  if (near && other?.boosting && state.tank >= RIVAL_NITRO.minUso) {
    if (state.reagir < 0) state.reagir = state.pf.reacao;
    state.reagir -= dt;
    if (state.reagir <= 0) state.boost = true;
  } else {
    state.reagir = -1;
  }
  const hasReason = !near || state.tank >= 1 || (inWake && gap < MODEL.pullOutGapM);
  if (state.tank >= RIVAL_NITRO.natural && hasReason) state.boost = true;
  if (!state.boost && state.tank > MODEL.lastDrops && state.meta - state.d < tankReach(state)) state.boost = true;
}

/** How far the rival comes on what is left in its tank, with a little to spare. */
function tankReach({ tank, v, pf, nitroMul }: PaceState): number {
  const meanSpeed = v + CARREIRA_PACE.boostExtra * pf.nitroK * nitroMul * 0.5;
  return (tank / RIVAL_NITRO.gasto) * meanSpeed + MODEL.lastDropsSpareM;
}

export function paceMove(state: PaceState, dt: number, targetSpeed: number, acceleration: number): void {
  state.v =
    state.v < targetSpeed
      ? Math.min(targetSpeed, state.v + acceleration * dt)
      : Math.max(targetSpeed, state.v - MODEL.coast * dt);
  state.d += state.v * dt;
  state.t += dt;
}

/** Whether a car this many metres ahead pulls one along. */
export function inVacuo(gapM: number): boolean {
  const [nearest, farthest] = RIVAL_NITRO.vacuo;
  return gapM >= nearest && gapM <= farthest;
}

const START = {
  duelLanes: [2, 3, 0, 1],
  gridLanes: [
    [0, 3, 2, 1],
    [2, 3, 0, 1],
    [3, 0, 2, 1],
    [0, 3, 2, 1],
  ],
  /** Who starts this close to the player's line keeps out of the player's lane. */
  besidePlayerM: 10,
  playerWidthM: 2.7,
  /** Two rivals that start this close to each other take different lanes. */
  apartM: 9,
} as const;

/** A lane for each rival, by how far ahead of the player each one starts. */
export function startLanes(largadas: readonly number[], playerX: number): number[] {
  const lanes: number[] = [];
  for (const [i, largada] of largadas.entries()) {
    const wanted = largadas.length === 1 ? START.duelLanes : START.gridLanes[i % START.gridLanes.length];
    const isFree = (lane: number): boolean => {
      if (Math.abs(largada) < START.besidePlayerM && Math.abs(laneX(lane) - playerX) < START.playerWidthM) return false;
      return !lanes.some((taken, j) => taken === lane && Math.abs(largadas[j] - largada) < START.apartM);
    };
    lanes.push(wanted.find(isFree) ?? wanted[0]);
  }
  return lanes;
}
