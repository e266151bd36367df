/**
 * The server decides which features are live. These are the switches of the common record, each with its getter;
 * one that the server has not turned on, or not lately, is off.
 */
import { Listeners } from '@/base/collections/Listeners';
import { asRecord, type RawRecord, textOr } from '@/base/fields';
import { once } from '@/base/loading/once';
import { devOverride, readTrusted, writeStamped } from './flagCache';

const CACHE_KEY = 'corvena.launch';
const NIGHT_THEME_MAX_LENGTH = 12;

/** Kept on the device for the next start. */
// biome-ignore format: a list of names reads better in rows
const CACHED = [
  'biomes', 'perf', 'heli', 'xv', 'cockpit', 'tk', 'forks2', 'treino', 'drift2', 'fantasma', 'classico', 'racha',
  'enfeites', 'passageiros', 'portamalas', 'containers', 'cambio', 'merito', 'adesivos', 'micro', 'regioes', 'idiomas',
  'googleApp', 'senhaObrig', 'bilheteDourado', 'cerco', 'torneios', 'quinta', 'quintaIos', 'squad', 'escape2', 'bioNeve',
] as const;

/** Off at every start, until the server answers. */
const IN_MEMORY = ['minhaMusica', 'criadores2', 'conquistas'] as const;
/** The same, and asked only when needed: nobody is told when they change. */
const UNTRACKED = ['rename', 'filaLivre', 'niveis', 'suporte', 'voz', 'assistir', 'halloween26'] as const;

const TRACKED = [...CACHED, ...IN_MEMORY] as const;
const ALL = [...TRACKED, ...UNTRACKED] as const;
type LaunchSwitch = (typeof ALL)[number];

/** The two switches that change a race, which all players of a match must share. */
export interface RaceFlags {
  /** Biome zones in the route. */
  biomes: boolean;
  /** Performance upgrades count. */
  perf: boolean;
}

const state = once(() => {
  const cached = asRecord(readTrusted(CACHE_KEY).v);
  return { on: new Set<LaunchSwitch>(CACHED.filter((key) => cached[key] === true)), nightTheme: '' };
});

const appliedListeners = new Listeners();
const changeListeners = new Listeners();

/** Takes the switches of a launch object and stores them. Answers whether a tracked one changed. */
export function takeLaunchSwitches(launch: RawRecord): boolean {
  const current = state();
  const on = new Set(ALL.filter((key) => launch[key] === true));
  if (!on.has('quinta')) on.delete('quintaIos');
  const nightTheme = on.has('conquistas') ? textOr(launch.noite, NIGHT_THEME_MAX_LENGTH, '') : '';
  const changed = nightTheme !== current.nightTheme || TRACKED.some((key) => on.has(key) !== current.on.has(key));
  current.on = on;
  current.nightTheme = nightTheme;

  const cachedOn = CACHED.filter((key) => on.has(key)).map((key) => [key, true]);
  writeStamped(CACHE_KEY, { v: { biomes: false, perf: false, ...Object.fromEntries(cachedOn) } });
  return changed;
}

/** The last step of applying a launch object. */
export function announceLaunch(changed: boolean): void {
  appliedListeners.tell();
  if (changed) changeListeners.tell();
}

/** Calls the listener after every launch object. */
export function onLaunchApplied(listener: () => void): void {
  appliedListeners.add(listener);
}

/** Calls the listener after a launch object that changed a tracked switch. */
export function onLaunchFlags(listener: () => void): void {
  changeListeners.add(listener);
}

function isOn(key: LaunchSwitch): boolean {
  return state().on.has(key);
}

/** The flags that a match carries: an online race follows those, not this device's. */
export function launchFlagsFrom(source: unknown): RaceFlags {
  const { biomes, perf } = asRecord(source);
  return { biomes: biomes === true, perf: perf === true };
}

export function anyLaunchFlag(): boolean {
  return isOn('biomes') || isOn('perf');
}

/** The kind of special night that the server forces, "comum" for none, or empty to go by the calendar. */
export function nightThemeId(): string {
  return state().nightTheme;
}

// On the road

export const biomesOn = () => isOn('biomes');
export const bioNeveOn = () => isOn('bioNeve');
export const perfOn = () => isOn('perf');
/** The police helicopter. */
export const heliOn = () => devOverride('heli') ?? isOn('heli');
/** Slow trucks in solo traffic. */
export const tkOn = () => devOverride('tk') ?? isOn('tk');
/** Road forks with speed radars in solo runs. */
export const forks2On = () => isOn('forks2');
export const treinoOn = () => isOn('treino');
/** The handbrake and its drift model. */
export const drift2On = () => isOn('drift2');
/** The manual gearbox. */
export const cambioOn = () => isOn('cambio');
export const cockpitOn = () => isOn('cockpit');
/** The micro graphics mode. */
export const microOn = () => isOn('micro');
export const halloween26On = () => devOverride('halloween26') ?? isOn('halloween26');

// With other players

/** Extra room slots for supporters. */
export const xvOn = () => isOn('xv');
/** The ghost-car duel. */
export const fantasmaOn = () => isOn('fantasma');
/** Its demonstration in solo runs, for development alone. */
export const fantasmaDemoOn = () => devOverride('fantasmaDemo') === true;
/** The classic mode, in the place of survival. */
export const classicoOn = () => isOn('classico');
/** The street duel. */
export const rachaOn = () => isOn('racha');
export const passageirosOn = () => isOn('passageiros');
export const squadOn = () => isOn('squad');
export const torneiosOn = () => isOn('torneios');
/** The weekly meet, and the same in the iPhone app. */
export const quintaOn = () => isOn('quinta');
export const quintaIosOn = () => isOn('quinta') && isOn('quintaIos');
export const regioesOn = () => isOn('regioes');
/** The queue can be minimised. */
export const filaLivreOn = () => isOn('filaLivre');
/** Voice-chat controls. */
export const vozOn = () => isOn('voz');
/** Watching friends' races. */
export const assistirOn = () => isOn('assistir');

// In the garage and the menus

/** Cockpit ornaments and horns. */
export const enfeitesOn = () => isOn('enfeites');
/** Decals. */
export const adesivosOn = () => isOn('adesivos');
/** The trunk, and the containers in it. */
export const portamalasOn = () => isOn('portamalas');
export const containersSwitchOn = () => isOn('containers');
/** Merit prizes, in the place of the prize wheel. */
export const meritoOn = () => isOn('merito');
/** The siege scene behind the menu. */
export const cercoOn = () => isOn('cerco');
/** The player's own music files. */
export const minhaMusicaOn = () => isOn('minhaMusica');
/** English and Spanish. */
export const idiomasOn = () => isOn('idiomas');

// The account

/** Google sign-in from the apps. */
export const googleAppOn = () => isOn('googleApp');
/** The mandatory-password popup. */
export const senhaObrigOn = () => isOn('senhaObrig');
export const renameOn = () => isOn('rename');
export const suporteOn = () => isOn('suporte');
/** Player levels. */
export const niveisOn = () => isOn('niveis');
/** Achievements. */
export const conquistasOn = () => isOn('conquistas');
/** Creator codes. */
export const criadores2On = () => isOn('criadores2');
/** The golden-ticket look of influencer badges. */
export const bilheteDouradoOn = () => isOn('bilheteDourado');
