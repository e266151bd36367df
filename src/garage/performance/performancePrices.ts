/** What tuning costs, and what a purchase makes of a car. The tab shows these prices and the server charges them. */
import {
  type CarPerf,
  type Induction,
  type InductionType,
  inductionOwned,
  normalizePerf,
  PART_MAX_LEVEL,
  PERF_PARTS,
  type PerfPart,
  type PerfTire,
  tireOwned,
} from '@/cars/upgrades/carPerf';

/** A deal on `ind` counts for that part's levels and for the inductions too. */
export type DealKey = PerfPart | 'tires';

export interface Deal {
  readonly part: DealKey;
  /** In percent. */
  readonly off: number;
  readonly ends: number;
}

export interface PerfTable {
  /** By the level being bought. */
  readonly gems: readonly number[];
  readonly aspGems: Readonly<Record<Induction, number>>;
  readonly tireGems: Readonly<Record<PerfTire, number>>;
  /** Gold for one gem. */
  readonly goldRatio: number;
  /** In percent. */
  readonly stageOff: number;
  readonly deal?: Deal;
}

export const DEFAULT_PERF_TABLE: PerfTable = {
  gems: [0, 1, 1, 2, 4, 5],
  aspGems: { na: 5, turbo: 5, sc: 5 },
  tireGems: { rua: 0, drift: 5, semi: 5, slick: 5 },
  goldRatio: 20,
  stageOff: 15,
};

interface Cost {
  readonly gems: number;
  readonly gold: number;
}

export interface Price extends Cost {
  /** What it costs without the day's deal. */
  readonly was?: Cost;
}

/** One thing to buy. `level` and `stage` are what the car has afterwards, so a repeated tap cannot buy the next. */
export type Upgrade =
  | { readonly part: PerfPart; readonly level: number }
  | { readonly tire: PerfTire }
  | { readonly asp: InductionType }
  | { readonly stage: number };

/** The table as it stands at that moment: without a deal that has run out. */
export function tableAt(table: PerfTable, nowMs: number): PerfTable {
  return table.deal && nowMs >= table.deal.ends ? { ...table, deal: undefined } : table;
}

const costOf = (table: PerfTable, gems: number): Cost => ({ gems, gold: gems * table.goldRatio });
const reduced = (gems: number, percent: number) => Math.max(1, Math.round((gems * (100 - percent)) / 100));

function dealPrice(table: PerfTable, key: DealKey, gems: number): Price {
  const usual = costOf(table, gems);
  const dealGems = table.deal?.part === key && gems > 0 ? reduced(gems, table.deal.off) : gems;
  // A single gem cannot be reduced.
  return dealGems < gems ? { ...costOf(table, dealGems), was: usual } : usual;
}

function levelPrice(table: PerfTable, part: PerfPart, level: number): Price {
  return dealPrice(table, part, table.gems[level] ?? 0);
}

/** The level that the next stage brings every part to; past the last one when there is none. */
export function nextStage(perf: CarPerf): number {
  return Math.min(...PERF_PARTS.map((part) => perf[part])) + 1;
}

/** The next stage, bought part by part. */
export function stageOneByOne(table: PerfTable, perf: CarPerf): Cost {
  const stage = nextStage(perf);
  const behind = PERF_PARTS.filter((part) => perf[part] < stage);
  const gems = behind.reduce((sum, part) => sum + levelPrice(table, part, stage).gems, 0);
  return costOf(table, gems);
}

/** Null for what this car cannot buy: what it has, and any level or stage but the next. */
export function upgradePrice(table: PerfTable, perf: CarPerf, upgrade: Upgrade): Price | null {
  if ('part' in upgrade) {
    const { part, level } = upgrade;
    return level === perf[part] + 1 && level <= PART_MAX_LEVEL ? levelPrice(table, part, level) : null;
  }
  if ('tire' in upgrade) {
    return tireOwned(perf, upgrade.tire) ? null : dealPrice(table, 'tires', table.tireGems[upgrade.tire]);
  }
  if ('asp' in upgrade) {
    const { asp } = upgrade;
    return asp === 'stock' || inductionOwned(perf, asp) ? null : dealPrice(table, 'ind', table.aspGems[asp]);
  }
  if (upgrade.stage !== nextStage(perf) || upgrade.stage > PART_MAX_LEVEL) return null;
  return costOf(table, reduced(stageOneByOne(table, perf).gems, table.stageOff));
}

/** The car with it fitted. A tyre or an induction is owned and in use. */
export function withUpgrade(perf: CarPerf, upgrade: Upgrade): CarPerf {
  if ('part' in upgrade) return normalizePerf({ ...perf, [upgrade.part]: upgrade.level });
  if ('tire' in upgrade) return normalizePerf({ ...perf, ...upgrade, tireOwn: [...perf.tireOwn, upgrade.tire] });
  if ('asp' in upgrade) return normalizePerf({ ...perf, type: upgrade.asp, aspOwn: [...perf.aspOwn, upgrade.asp] });
  const levels = PERF_PARTS.map((part) => [part, Math.max(perf[part], upgrade.stage)]);
  return normalizePerf({ ...perf, ...Object.fromEntries(levels) });
}

/** Tells upgrades apart, in the ledger and on the tab's buttons: "motor-2", "tire-drift", "asp-sc", "stage-1". */
export function upgradeName(upgrade: Upgrade): string {
  if ('part' in upgrade) return `${upgrade.part}-${upgrade.level}`;
  if ('tire' in upgrade) return `tire-${upgrade.tire}`;
  return 'asp' in upgrade ? `asp-${upgrade.asp}` : `stage-${upgrade.stage}`;
}
