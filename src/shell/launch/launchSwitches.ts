/**
 * The server decides which features are live. This keeps its switches for the page and for the next start, as
 * `LAUNCH_TABLE` says, which also tells what each one means. One that was not turned on, or not lately, is off.
 */
import { Listeners } from '@/base/collections/Listeners';
import { asRecord, keysOf, textOr } from '@/base/fields';
import { COMMON, LAUNCH_TABLE, type LaunchAnswer, type LaunchSwitch } from '@/base/launchTable';
import { once } from '@/base/loading/once';
import { removeKey } from '@/base/storage';
import { devOverride } from './devParams';
import { readTrusted, writeStamped } from './trustedRecords';

/** What a server without a launch configuration means: everything off. */
export const LAUNCH_DEFAULTS = { biomes: false, perf: false } as const;

const NIGHT_THEME_MAX_LENGTH = 12;

/** The two switches that change a race, which all players of a match must share. */
export interface RaceFlags {
  /** Biome zones in the route. */
  biomes: boolean;
  /** Performance upgrades count. */
  perf: boolean;
}

const SWITCHES = keysOf(LAUNCH_TABLE);
const TOLD = SWITCHES.filter((name) => LAUNCH_TABLE[name].tells);

interface SwitchRecord {
  readonly fields: [field: string, name: LaunchSwitch][];
  readonly trustMs?: number;
  readonly goes?: true;
}

const records = once(() => {
  const byKey = new Map<string, SwitchRecord>();
  for (const name of SWITCHES) {
    const { record, field = record === COMMON.record ? name : 'on', trustMs, goes } = LAUNCH_TABLE[name];
    if (!record) continue;
    if (!byKey.has(record)) byKey.set(record, { fields: [], trustMs, goes });
    byKey.get(record)?.fields.push([field, name]);
  }
  return [...byKey];
});

const state = once(() => ({ on: asAddressSays(storedSwitches()), hasAnswer: false, nightTheme: '' }));

function switchesThat(isOn: (name: LaunchSwitch) => boolean): ReadonlySet<LaunchSwitch> {
  return new Set(SWITCHES.filter((name) => isOn(name) && isOn(LAUNCH_TABLE[name].needs ?? name)));
}

/** What a developer's address says goes before the server's word. It is settled here, since every frame asks switches. */
function asAddressSays(sent: ReadonlySet<LaunchSwitch>): ReadonlySet<LaunchSwitch> {
  return switchesThat((name) => {
    const { param = [] } = LAUNCH_TABLE[name];
    const said = (param === true ? [name] : param).map(devOverride).find((override) => override !== undefined);
    return said ?? sent.has(name);
  });
}

function storedSwitches(): ReadonlySet<LaunchSwitch> {
  const on = records().flatMap(([key, { fields, trustMs }]) => {
    const record = readTrusted(key, trustMs);
    const stored = key === COMMON.record ? asRecord(record.v) : record;
    return fields.filter(([field]) => stored[field] === true).map(([, name]) => name);
  });
  return new Set(on);
}

function storeSwitches(on: ReadonlySet<LaunchSwitch>): void {
  for (const [key, { fields, goes }] of records()) {
    const values = fields.map(([field, name]) => [field, on.has(name)] as const);
    const turnedOn = values.filter(([, isOn]) => isOn);
    if (key === COMMON.record) writeStamped(key, { v: { ...LAUNCH_DEFAULTS, ...Object.fromEntries(turnedOn) } });
    else if (goes && turnedOn.length === 0) removeKey(key);
    else writeStamped(key, Object.fromEntries(values));
  }
}

const appliedListeners = new Listeners();
const newsListeners = new Listeners();
const changeListeners = new Listeners();

/** Takes the switches of a launch object and stores them. Answers whether one changed of which everybody is told. */
export function takeLaunchSwitches(launch: LaunchAnswer): boolean {
  const current = state();
  const sent = switchesThat((name) => launch[name] === true);
  const on = asAddressSays(sent);
  const nightTheme = sent.has('conquistas') ? textOr(launch.noite, NIGHT_THEME_MAX_LENGTH, '') : '';
  const changed = nightTheme !== current.nightTheme || TOLD.some((name) => on.has(name) !== current.on.has(name));
  Object.assign(current, { on, hasAnswer: true, nightTheme });
  storeSwitches(sent);
  return changed;
}

/**
 * The last step of applying a launch object.
 * @param isNews the object is not the same as the last
 */
export function announceLaunch(changed: boolean, isNews = changed): void {
  appliedListeners.tell();
  if (isNews) newsListeners.tell();
  if (changed) changeListeners.tell();
}

/** Calls the listener after every launch object. Each look at how things stand online brings one. */
export function onLaunchApplied(listener: () => void): void {
  appliedListeners.add(listener);
}

/** Calls the listener after a launch object that differs from the last in anything. */
export function onLaunchNews(listener: () => void): void {
  newsListeners.add(listener);
}

/** Calls the listener after a launch object that changed a switch which `LAUNCH_TABLE` tells of. */
export function onLaunchFlags(listener: () => void): void {
  changeListeners.add(listener);
}

export function switchOn(name: LaunchSwitch): boolean {
  return state().on.has(name);
}

/** Until then the switches are what the device remembers, which may be too little. */
export function serverHasAnswered(): boolean {
  return state().hasAnswer;
}

/** The flags that a match carries: an online race follows those, not this device's. */
export function launchFlagsFrom(source: unknown): RaceFlags {
  const { biomes, perf } = asRecord(source);
  return { biomes: biomes === true, perf: perf === true };
}

export function anyLaunchFlag(): boolean {
  return switchOn('biomes') || switchOn('perf');
}

/** The kind of special night that the server forces, "comum" for none, or empty to go by the calendar. */
export function nightThemeId(): string {
  return state().nightTheme;
}
