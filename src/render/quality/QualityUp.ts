/**
 * The way back up after the game has lowered the quality: enough smooth races in a row earn a trial of the next tier,
 * and every trial that fails doubles the wait for the next.
 */
import { isFiniteNumber, numberIn, textOr } from '@/base/fields';
import { readRecord, writeJson } from '@/base/storage';
import { GAME_VERSION } from '@/shell/buildSettings';
import { QUALITY_TIERS, type QualityTier } from '@/shell/gpuTier';

export interface QualityChoice {
  quality: QualityTier;
  /** The step below low. It means nothing on other tiers. */
  lite: boolean;
}

/** All counts are races. */
interface UpgradeRecord {
  v: string;
  /** Smooth ones in a row, and how many of them earn a trial. */
  smooth: number;
  need: number;
  /** Smooth ones that the running trial still has to pass. */
  probe: number;
  /** Left after a passed trial, in which a drop still counts against it. */
  watch: number;
}

const KEY = 'corvena.qualSobe';
const RACES = { fewestNeeded: 10, mostNeeded: 40, trial: 2, watch: 10 } as const;
const LONGEST_VERSION = 40;

/** 0 for lite, up to 3 for high. */
export function qualityStep({ quality, lite }: QualityChoice): number {
  return quality === 'low' && lite ? 0 : QUALITY_TIERS.indexOf(quality) + 1;
}

export function nextQualityUp(choice: QualityChoice): QualityChoice {
  return { quality: QUALITY_TIERS.at(qualityStep(choice)) ?? 'high', lite: false };
}

function loadRecord(): UpgradeRecord {
  const { v, smooth, need, probe, watch } = readRecord(KEY);
  const fits = isFiniteNumber(need) && need >= RACES.fewestNeeded && need <= RACES.mostNeeded;
  return {
    v: textOr(v, LONGEST_VERSION, ''),
    smooth: numberIn(smooth, 0, Infinity, 0),
    need: fits ? need : RACES.fewestNeeded,
    probe: numberIn(probe, 0, Infinity, 0),
    watch: numberIn(watch, 0, RACES.watch, 0),
  };
}

export class QualityUp {
  readonly info = loadRecord();

  constructor(version = GAME_VERSION) {
    const { info } = this;
    if (info.v === version) return;
    // An update may have made the game lighter, which is worth an early trial where none has failed.
    if (info.v !== '' && info.need === RACES.fewestNeeded) info.smooth = Math.max(info.smooth, info.need - 1);
    info.v = version;
    info.probe = 0;
    this.save();
  }

  get probing(): boolean {
    return this.info.probe > 0;
  }

  /** Counts a race, and answers the quality to try next when one has been earned. */
  raceEnded(smooth: boolean, current: QualityChoice, top: QualityChoice): QualityChoice | null {
    let earned = false;
    if (!this.probing) earned = this.countRace(smooth && qualityStep(current) < qualityStep(top));
    else if (smooth) this.countTrialRace();
    this.save();
    return earned ? nextQualityUp(current) : null;
  }

  wentDown(): void {
    const { info } = this;
    if (this.probing || info.watch > 0) info.need = Math.min(RACES.mostNeeded, 2 * info.need);
    info.smooth = info.probe = info.watch = 0;
    this.save();
  }

  private countTrialRace(): void {
    const { info } = this;
    if (--info.probe > 0) return;
    info.smooth = 0;
    info.watch = RACES.watch;
  }

  /** Answers whether a trial begins. */
  private countRace(counts: boolean): boolean {
    const { info } = this;
    if (info.watch > 0 && --info.watch <= 0) info.need = RACES.fewestNeeded;
    info.smooth = counts ? info.smooth + 1 : 0;
    if (info.smooth < info.need) return false;
    info.smooth = 0;
    info.probe = RACES.trial;
    return true;
  }

  private save(): void {
    writeJson(KEY, this.info);
  }
}
