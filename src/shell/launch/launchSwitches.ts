/**
 * The server decides which features are live. This keeps its switches for the page and for the next start, as
 * `LAUNCH_TABLE` says, which also tells what each one means. One that was not turned on, or not lately, is off.
 */
import { Listeners } from '@/base/collections/Listeners';
import { asRecord, keysOf, textOr } from '@/base/fields';
import { COMMON, LAUNCH_TABLE, type LaunchAnswer, type LaunchSwitch, NEWS } from '@/base/launchTable';
import { once } from '@/base/loading/once';
import { removeKey } from '@/base/storage';
import { devOverride, readTrusted, writeStamped } from './flagCache';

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

/** The stored records, each with its fields and their switches. */
const records = once(() => {
  const fieldsOf = new Map<string, [field: string, name: LaunchSwitch][]>();
  for (const name of SWITCHES) {
    const { record, field = record === COMMON.record ? name : 'on' } = LAUNCH_TABLE[name];
    if (record) fieldsOf.set(record, [...(fieldsOf.get(record) ?? []), [field, name]]);
  }
  return [...fieldsOf];
});

const state = once(() => ({ on: storedSwitches(), nightTheme: '' }));

function storedSwitches(): ReadonlySet<LaunchSwitch> {
  const on = records().flatMap(([key, fields]) => {
    const record = readTrusted(key);
    const stored = key === COMMON.record ? asRecord(record.v) : record;
    return fields.filter(([field]) => stored[field] === true).map(([, name]) => name);
  });
  return new Set(on);
}

function storeSwitches(on: ReadonlySet<LaunchSwitch>): void {
  for (const [key, fields] of records()) {
    const values = fields.map(([field, name]) => [field, on.has(name)] as const);
    const turnedOn = values.filter(([, isOn]) => isOn);
    if (key === COMMON.record) writeStamped(key, { v: { ...LAUNCH_DEFAULTS, ...Object.fromEntries(turnedOn) } });
    else if (key === NEWS.record && turnedOn.length === 0) removeKey(key);
    else writeStamped(key, Object.fromEntries(values));
  }
}

const appliedListeners = new Listeners();
const newsListeners = new Listeners();
const changeListeners = new Listeners();

/** Takes the switches of a launch object and stores them. Answers whether one changed of which everybody is told. */
export function takeLaunchSwitches(launch: LaunchAnswer): boolean {
  const current = state();
  const on = new Set(
    SWITCHES.filter((name) => launch[name] === true && launch[LAUNCH_TABLE[name].needs ?? name] === true),
  );
  const nightTheme = on.has('conquistas') ? textOr(launch.noite, NIGHT_THEME_MAX_LENGTH, '') : '';
  const changed = nightTheme !== current.nightTheme || TOLD.some((name) => on.has(name) !== current.on.has(name));
  current.on = on;
  current.nightTheme = nightTheme;
  storeSwitches(on);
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

// On the road

export const biomesOn = () => switchOn('biomes');
export const bioNeveOn = () => switchOn('bioNeve');
export const perfOn = () => switchOn('perf');
export const heliOn = () => devOverride('heli') ?? switchOn('heli');
export const tkOn = () => devOverride('tk') ?? switchOn('tk');
export const forks2On = () => switchOn('forks2');
export const treinoOn = () => switchOn('treino');
export const drift2On = () => switchOn('drift2');
export const cambioOn = () => switchOn('cambio');
export const cockpitOn = () => switchOn('cockpit');
export const microOn = () => switchOn('micro');
export const halloween26On = () => devOverride('halloween26') ?? switchOn('halloween26');

// With other players

export const xvOn = () => switchOn('xv');
export const fantasmaOn = () => switchOn('fantasma');
/** The ghost's demonstration in solo runs, for development alone. */
export const fantasmaDemoOn = () => devOverride('fantasmaDemo') === true;
export const classicoOn = () => switchOn('classico');
export const rachaOn = () => switchOn('racha');
export const passageirosOn = () => switchOn('passageiros');
export const squadOn = () => switchOn('squad');
export const torneiosOn = () => switchOn('torneios');
export const quintaOn = () => switchOn('quinta');
export const quintaIosOn = () => switchOn('quintaIos');
export const regioesOn = () => switchOn('regioes');
export const filaLivreOn = () => switchOn('filaLivre');
export const vozOn = () => switchOn('voz');
export const assistirOn = () => switchOn('assistir');

// In the garage and the menus

export const enfeitesOn = () => switchOn('enfeites');
export const adesivosOn = () => switchOn('adesivos');
export const portamalasOn = () => switchOn('portamalas');
export const containersSwitchOn = () => switchOn('containers');
export const meritoOn = () => switchOn('merito');
export const cercoOn = () => switchOn('cerco');
export const minhaMusicaOn = () => switchOn('minhaMusica');
export const idiomasOn = () => switchOn('idiomas');

// The account

export const googleAppOn = () => switchOn('googleApp');
export const senhaObrigOn = () => switchOn('senhaObrig');
export const renameOn = () => switchOn('rename');
export const suporteOn = () => switchOn('suporte');
export const niveisOn = () => switchOn('niveis');
export const conquistasOn = () => switchOn('conquistas');
export const criadores2On = () => switchOn('criadores2');
export const bilheteDouradoOn = () => switchOn('bilheteDourado');
