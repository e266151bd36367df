/**
 * The basic-parts rule. While the server has it on, the parts that used to be free are items: new players try them
 * for a while and keep those of their first car, and older players those that were on their car when the rule came.
 */
import { MINUTE_MS } from '@/base/durations';
import { isFiniteNumber } from '@/base/fields';
import type { LaunchAnswer } from '@/base/launchTable';
import { readIdList, readRecord, readText, writeJson } from '@/base/storage';
import { SAVED_LOOK_KEY } from '@/cars/look/carLook';
import type { LookRights } from '@/cars/owned/lookRights';
import { isStarterUnclaimed } from '@/cars/owned/starterCar';
import { devOverride, FlagCache } from '@/shell/launch/flagCache';
import { registerTexts, tr } from '@/shell/text/texts';
import { basicItemsOf } from './basicPartItems';

registerTexts({ 'parts.underMinute': 'menos de 1 min' });

const KEPT_KEY = 'corvena.pecasBasicas.kept';
const NAMES_KEPT = 20;

/** The players of this device to whom something has happened once. Memory stands in where storage is blocked. */
class PlayerNames {
  private readonly added = new Set<string>();

  constructor(private readonly key: string) {}

  has(name: string): boolean {
    const lower = name.toLowerCase();
    return this.added.has(lower) || readIdList(this.key).includes(lower);
  }

  /** Answers whether the name is new. */
  add(name: string): boolean {
    if (this.has(name)) return false;
    const lower = name.toLowerCase();
    this.added.add(lower);
    writeJson(this.key, [...readIdList(this.key), lower].slice(-NAMES_KEPT));
    return true;
  }
}

const ruleSwitch = new FlagCache('corvena.pecasBasicas');
const claimedBy = new PlayerNames('corvena.pecasBasicas.claimed');
const toldOfEnd = new PlayerNames('corvena.pecasBasicas.fim');

const player = {
  /** Empty when nobody is signed in. */
  name: '',
  /** When the trial ends, on the monotonic clock; null for an account from before the rule, which has none. */
  trialEndsAt: null as number | null,
};

/** Written once: parts fitted later, during a trial or as a guest, are not kept. */
function rememberKeptParts(): void {
  if (readText(KEPT_KEY) !== null) return;
  writeJson(KEPT_KEY, { items: basicItemsOf(readRecord(SAVED_LOOK_KEY)), at: Date.now() });
}

export function keptBasicParts(): string[] {
  const { items } = readRecord(KEPT_KEY);
  return Array.isArray(items) ? items.filter((item) => typeof item === 'string') : [];
}

export function basicPartsOn(): boolean {
  const forced = devOverride('pecasBasicas');
  if (forced) rememberKeptParts();
  return forced ?? ruleSwitch.get('on');
}

export function applyBasicPartsFlag({ pecasBasicas }: LaunchAnswer): void {
  const on = pecasBasicas === true;
  if (on) rememberKeptParts();
  ruleSwitch.set({ on });
}

/** `basicTrial` is the time left in ms as the server sent it. */
export function setBasicPartsAccount(user: { name?: string; basicTrial?: number | null } | null): void {
  const trialMs = user?.basicTrial;
  player.name = user?.name ?? '';
  player.trialEndsAt = typeof trialMs === 'number' ? performance.now() + (isFiniteNumber(trialMs) ? trialMs : 0) : null;
}

/** In ms. */
export function basicTrialLeft(): number {
  return player.name && player.trialEndsAt !== null ? Math.max(0, player.trialEndsAt - performance.now()) : 0;
}

export function basicTrialExpired(): boolean {
  return player.name !== '' && player.trialEndsAt !== null && basicTrialLeft() === 0;
}

export function basicTrialLeftText(leftMs = basicTrialLeft()): string {
  const minutes = Math.floor(leftMs / MINUTE_MS);
  return minutes >= 1 ? `${minutes} min` : tr('parts.underMinute');
}

/** Whether the server has taken this player's kept list; from then on the parts are in the owned list. */
export function basicClaimed(name = player.name): boolean {
  return name !== '' && claimedBy.has(name);
}

export function markBasicClaimed(name: string): void {
  claimedBy.add(name);
}

/** True the first time for a name: the end of the trial is announced once. */
export function markBasicEnded(name: string): boolean {
  return toldOfEnd.add(name);
}

/** What the player may use of the basic parts without owning them. A guest's trial never ends. */
export function basicPartRights(): Pick<LookRights, 'basicTrialMs' | 'keptParts'> {
  if (!player.name || isStarterUnclaimed()) return { basicTrialMs: Infinity };
  if (player.trialEndsAt !== null) return { basicTrialMs: basicTrialLeft() };
  return { keptParts: basicPartsOn() && !basicClaimed() ? keptBasicParts() : [] };
}
