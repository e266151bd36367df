/** The rules of a mountain pass: how far apart passes lie, the pieces of one, and the script of what is met in it. */
import { clamp, randPick, randRange, smoothstep } from '@/base/maths';
import type { Random } from '@/base/seededGenerators';
import { opposite, type SidePair, type TougePass } from '@/track/routeModel';
import { type BiomeDef, type PieceTurn, roleAt, SHOULDER_WIDTHS, steady } from './biomeTable';
import { chance, randomSign } from './draws';

/** 1 makes passes frequent, 2 rare. */
export type TougeRule = 1 | 2;

/** In metres, unless named otherwise. */
export const TOUGE_TUNING = {
  meanKm: 150,
  minGap: 36_000,
  /** On average a pass waits this long for a place where it fits, so the drawn gap is that much shorter. */
  slotBias: 1700,
  firstMin: 2500,
  /** Where a planned pass may start. */
  plannedMin: 300,
  /** The shoulder of the single-lane road: it eats into the outer lanes. */
  narrow: -2,
  /** How much further in its edge is drawn. */
  inset: 0.45,
  len: [1700, 3100],
  curve: [1 / 175, 1 / 140],
  hill: 0.0009,
  hillPeriod: [380, 520],
  rainChance: 0.5,
  /** The strength of drizzle, as a share of rain. */
  rainK: 0.32,
} as const;

const TOUGE_RULE_FREQUENT = { meanKm: 50, minGap: 12_000 } as const;
const LONGEST_WAIT_IN_MEANS = 8;

const PASS_NAMES: readonly string[] = [
  'Serra da Neblina',
  'Serra do Corvo',
  'Serra das Araucárias',
  'Serra do Vento',
  'Serra Escura',
  'Serra dos Faróis',
];

/** The lengths are nominal: each piece's own is drawn later. */
const LAYOUT = {
  funnelM: 240,
  shortM: 192,
  bendM: 216,
  vistaAfter: 0.35,
  vistaChance: 0.3,
  straightChance: 0.14,
  flipChance: 0.85,
} as const;
const SCRIPT = {
  driftAt: [0.4, 0.62],
  maxCars: 3,
  carAt: [0.08, 0.92],
  clearOfDriftM: 350,
  clearOfEndsM: 150,
  sameWayChance: 0.25,
  hillScale: [0.8, 1.15],
} as const;
const HILL_FADE_M = 260;

/** The spacing rule of an online match's biome level. */
export function tougeRuleOf(level: number): TougeRule {
  return level >= 2 ? 2 : 1;
}

function spacingOf(rule: TougeRule): { meanKm: number; minGap: number } {
  return rule === 1 ? TOUGE_RULE_FREQUENT : TOUGE_TUNING;
}

/** Metres from the start of one pass to the earliest start of the next: a fixed part and an exponential wait. */
export function tougeGap(source: Random, rule: TougeRule): number {
  const { meanKm, minGap } = spacingOf(rule);
  const meanWait = meanKm * 1000 - minGap - TOUGE_TUNING.slotBias;
  return minGap + Math.min(-Math.log(1 - source() * 0.999999) * meanWait, LONGEST_WAIT_IN_MEANS * meanWait);
}

/** The earliest start of a route's first pass, which waits only the random part of a gap. */
export function firstTougeAt(source: Random, rule: TougeRule): number {
  return TOUGE_TUNING.firstMin + tougeGap(source, rule) - spacingOf(rule).minGap;
}

export function tougePassName(): string {
  return randPick(PASS_NAMES);
}

function tougeSequence(): PieceTurn[] {
  const target = randRange(...TOUGE_TUNING.len);
  const turns: PieceTurn[] = [['tg-funil', 1]];
  let length: number = LAYOUT.funnelM;
  let side = randomSign();
  let hasVista = false;
  while (length < target) {
    const draw = randRange(0, 1);
    if (!hasVista && length > LAYOUT.vistaAfter * target && draw < LAYOUT.vistaChance) {
      hasVista = true;
      turns.push(['tg-vista', side]);
      length += LAYOUT.shortM;
    } else if (draw < LAYOUT.straightChance) {
      turns.push(['tg-reta', 1]);
      length += LAYOUT.shortM;
    } else {
      turns.push(['tg-curva', side]);
      length += LAYOUT.bendM;
    }
    if (chance(LAYOUT.flipChance)) side = opposite(side);
  }
  return [...turns, ['tg-abre', 1], ['tg-bloqueio', 1]];
}

/** A pass is the mountain biome with pieces of its own. */
export function tougeBiome(name: string): BiomeDef {
  const { narrow, curve } = TOUGE_TUNING;
  const { std } = SHOULDER_WIDTHS;
  const singleLane = { plan: steady(narrow, narrow), traffic: 0 };
  const widths =
    (...both: number[]) =>
    () =>
      both.map((width): SidePair => [width, width]);
  return {
    id: 'serra',
    name,
    sequence: tougeSequence,
    pieces: {
      'tg-funil': {
        label: 'Pista simples',
        chunks: [3, 3],
        plan: widths(0, -1, narrow),
        traffic: 0,
        role: roleAt(2, 'sign'),
      },
      'tg-curva': { ...singleLane, label: 'Curvas', chunks: [4, 5], curve, role: roleAt(0, 'in') },
      'tg-reta': { ...singleLane, label: 'Pista simples', chunks: [4, 4], curve: [0, 1 / 700] },
      'tg-vista': { ...singleLane, label: 'Mirante', chunks: [4, 4], curve: [1 / 300, 1 / 220], role: () => 'vista' },
      'tg-abre': { label: 'Saída da serra', chunks: [4, 4], plan: widths(-1, 0, std, std), traffic: 0 },
      'tg-bloqueio': {
        label: 'Bloqueio',
        chunks: [5, 5],
        plan: steady(std, std),
        traffic: 0,
        role: roleAt(1, 'block'),
      },
    },
  };
}

type PassScript = Pick<TougePass, 'drift' | 'cars' | 'blockSide' | 'rain' | 'hill' | 'hillPeriod'>;

/** Draws what is met in a pass. */
export function tougeSetup({ narrowFrom, narrowTo }: Pick<TougePass, 'narrowFrom' | 'narrowTo'>): PassScript {
  const length = narrowTo - narrowFrom;
  const drift = narrowFrom + length * randRange(...SCRIPT.driftAt);
  const cars = Array.from({ length: 1 + Math.floor(randRange(0, SCRIPT.maxCars)) }, () => {
    let d = narrowFrom + length * randRange(...SCRIPT.carAt);
    if (Math.abs(d - drift) < SCRIPT.clearOfDriftM) d = drift + (d < drift ? -1 : 1) * SCRIPT.clearOfDriftM;
    d = clamp(d, narrowFrom + SCRIPT.clearOfEndsM, narrowTo - SCRIPT.clearOfEndsM);
    return { d, same: chance(SCRIPT.sameWayChance) };
  });
  return {
    drift,
    cars: cars.sort((a, b) => a.d - b.d),
    blockSide: randomSign(),
    rain: chance(TOUGE_TUNING.rainChance),
    hill: TOUGE_TUNING.hill * randRange(...SCRIPT.hillScale),
    hillPeriod: randRange(...TOUGE_TUNING.hillPeriod),
  };
}

/** One wave of vertical bend runs through all the pieces of a pass. */
export function passHillAt({ a, end, hill, hillPeriod }: TougePass, d: number): number {
  const fade = smoothstep(a, a + HILL_FADE_M, d) * (1 - smoothstep(end - HILL_FADE_M, end, d));
  return hill * fade * Math.sin((2 * Math.PI * (d - a)) / hillPeriod);
}
