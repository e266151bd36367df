/**
 * The basic-parts rule. While the server has it on, the parts that used to be free are items: new players try them
 * for a while and keep those of their first car, and older players those that were on their car when the rule came.
 */
import { MINUTE_MS } from '@/base/durations';
import { isFiniteNumber } from '@/base/fields';
import { readIdList, readRecord, readText, writeJson } from '@/base/storage';
import { timeLeft } from '@/base/timeLeft';
import { SAVED_LOOK_KEY } from '@/cars/look/carLook';
import type { LookRights } from '@/cars/owned/lookRights';
import { isStarterUnclaimed } from '@/cars/owned/starterCar';
import { switchOn } from '@/shell/launch/launchSwitches';
import { registerTexts, tr } from '@/shell/text/texts';
import { basicItemsOf } from './basicPartItems';

registerTexts({ 'parts.underMinute': 'menos de 1 min' });

const KEPT_KEY = 'corvena.pecasBasicas.kept';
const PLAYERS_KEPT = 20;

/** The players of this device to whom something has happened once. Memory stands in where storage is blocked. */
class PlayerKeys {
  private readonly added = new Set<string>();

  constructor(private readonly record: string) {}

  has(playerKey: string): boolean {
    return this.added.has(playerKey) || readIdList(this.record).includes(playerKey);
  }

  /** Answers whether the player is new here. */
  add(playerKey: string): boolean {
    if (this.has(playerKey)) return false;
    this.added.add(playerKey);
    writeJson(this.record, [...readIdList(this.record), playerKey].slice(-PLAYERS_KEPT));
    return true;
  }
}

const claimedBy = new PlayerKeys('corvena.pecasBasicas.claimed');
const toldOfEnd = new PlayerKeys('corvena.pecasBasicas.fim');

const player = {
  /** Empty when nobody is signed in. */
  key: '',
  /** How long the trial still ran when that was told; null for an account from before the rule, which has none. */
  trialMs: null as number | null,
  toldAt: 0,
};

/**
 * Called with each answer of the server, and writes at the first that has the rule on: parts fitted later, during a trial
 * or as a guest, are not kept.
 */
export function rememberKeptParts(): void {
  if (!switchOn('pecasBasicas') || readText(KEPT_KEY) !== null) return;
  writeJson(KEPT_KEY, { items: basicItemsOf(readRecord(SAVED_LOOK_KEY)), at: Date.now() });
}

export function keptBasicParts(): string[] {
  const { items } = readRecord(KEPT_KEY);
  return Array.isArray(items) ? items.filter((item) => typeof item === 'string') : [];
}

/** @param trialMs the time left, as the server sent it */
export function setBasicPartsAccount(playerKey: string, trialMs?: number | null): void {
  player.key = playerKey;
  player.trialMs = typeof trialMs === 'number' ? (isFiniteNumber(trialMs) ? trialMs : 0) : null;
  player.toldAt = Date.now();
}

/** In ms. */
export function basicTrialLeft(): number {
  return player.key && player.trialMs !== null ? timeLeft(player.trialMs, player.toldAt) : 0;
}

export function basicTrialExpired(): boolean {
  return player.key !== '' && player.trialMs !== null && basicTrialLeft() === 0;
}

export function basicTrialLeftText(leftMs = basicTrialLeft()): string {
  const minutes = Math.floor(leftMs / MINUTE_MS);
  return minutes >= 1 ? `${minutes} min` : tr('parts.underMinute');
}

/** Whether the server has taken this player's kept list; from then on the parts are in the owned list. */
export function basicClaimed(): boolean {
  return player.key !== '' && claimedBy.has(player.key);
}

export function markBasicClaimed(playerKey: string): void {
  claimedBy.add(playerKey);
}

/** True the first time for a player: the end of the trial is announced once. */
export function markBasicEnded(playerKey: string): boolean {
  return toldOfEnd.add(playerKey);
}

/** What the player may use of the basic parts without owning them. A guest's trial never ends. */
export function basicPartRights(): Pick<LookRights, 'basicTrialMs' | 'keptParts'> {
  if (!player.key || isStarterUnclaimed()) return { basicTrialMs: Infinity };
  if (player.trialMs !== null) return { basicTrialMs: basicTrialLeft() };
  return { keptParts: switchOn('pecasBasicas') && !basicClaimed() ? keptBasicParts() : [] };
}
