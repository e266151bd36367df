/** The switches that keep a stored record of their own, and the few rules that combine them. */
import { Listeners } from '@/base/collections/Listeners';
import { isOneOf, type RawRecord } from '@/base/fields';
import { devOverride, devParam, FlagCache } from './flagCache';

/** One switch each, by the name of its member in the launch object. */
const SIMPLE = {
  forksRetas: new FlagCache('corvena.forksRetas'),
  touge: new FlagCache('corvena.touge'),
  biomasMp: new FlagCache('corvena.biomasMp'),
  biomas3: new FlagCache('corvena.biomas3'),
  velmirReal: new FlagCache('corvena.rr'),
  quebraMolas: new FlagCache('corvena.qm'),
  botsHumanos: new FlagCache('corvena.bh'),
  carreira: new FlagCache('corvena.cr'),
  comboio: new FlagCache('corvena.cb'),
  radares: new FlagCache('corvena.radares'),
  plataforma: new FlagCache('corvena.plataforma'),
  passe2: new FlagCache('corvena.passe2'),
  perso2: new FlagCache('corvena.perso2'),
  perso2Temas: new FlagCache('corvena.perso2Temas'),
  playBilling: new FlagCache('corvena.playBilling'),
  avisos: new FlagCache('corvena.avisos'),
  avaliacao: new FlagCache('corvena.avaliacaoKey'),
} as const;

type FrSwitch = 'jornada10' | 'pixLembrete' | 'ofertaLoja' | 'telaBateu' | 'evento500' | 'chatTradutor';
/** A feature that each app store has to allow for itself. */
type StoreSwitch = 'on' | 'ios' | 'play';

const duoXp = new FlagCache<'duo'>('corvena.duoxp');
const ofertaDia = new FlagCache<StoreSwitch>('corvena.od');
const clube = new FlagCache<StoreSwitch>('corvena.clube');
const fr = new FlagCache<FrSwitch>('corvena.fr');
const lendas = new FlagCache<'t' | 'g'>('corvena.lendas');
const mercadoAndChegou = new FlagCache<'m' | 'c'>('corvena.launchGm');
const rankMensal = new FlagCache<'v'>('corvena.rkm');

const BIOMAS3_IDS = ['descida', 'tunel', 'ponte'] as const;

const perso2Listeners = new Listeners();
/** Null until the platform's store has said whether it can sell the club. */
let storeSellsClube: boolean | null = null;

/** Takes these switches from a launch object and stores them. Answers whether a tracked one changed. */
export function takeFeatureSwitches(launch: RawRecord): boolean {
  const on = (member: string) => launch[member] === true;
  const perStore = (member: string) => ({
    on: on(member),
    ios: on(member) && on(`${member}Ios`),
    play: on(member) && on(`${member}Play`),
  });
  const before = { perso2: perso2On(), temas: perso2TemasOn(), mercado: mercadoFlagOn(), chegou: chegouOn() };

  for (const [member, cache] of Object.entries(SIMPLE)) cache.set({ on: on(member) });
  duoXp.set({ duo: on('duoXp') });
  ofertaDia.set(perStore('ofertaDia'));
  clube.set(perStore('clube'));
  lendas.set({ t: on('bioTerror'), g: on('bioGlitch') });
  rankMensal.set({ v: on('rankMensal') });
  fr.set({
    jornada10: on('jornada10'),
    pixLembrete: on('pixLembrete'),
    ofertaLoja: on('ofertaLoja'),
    telaBateu: on('telaBateu'),
    evento500: on('evento500'),
    chatTradutor: on('chatTradutor'),
  });
  if (on('mercado') || on('chegou')) mercadoAndChegou.set({ m: on('mercado'), c: on('chegou') });
  else mercadoAndChegou.clear();

  if (perso2On() !== before.perso2 || perso2TemasOn() !== before.temas) perso2Listeners.tell();
  return mercadoFlagOn() !== before.mercado || chegouOn() !== before.chegou;
}

/** A simple switch, which a parameter of the same name overrides in development. */
function isOn(member: keyof typeof SIMPLE): boolean {
  return devOverride(member) ?? SIMPLE[member].get('on');
}

// The road

/** Solo forks are planned on straight road. */
export const forksRetasOn = () => isOn('forksRetas');
/** Mountain-pass inserts in solo runs. */
export const tougeOn = () => isOn('touge');
/** A developer asked for the pass, so the route should place one at once. */
export const tougeForced = () => devOverride('touge') === true;
/** Solo runs get the smaller, solo share of forks. */
export const biomasMpOn = () => isOn('biomasMp');
/** The real layout of the avenue. */
export const velmirRealOn = () => isOn('velmirReal');
/** Speed bumps. */
export const quebraMolasOn = () => isOn('quebraMolas');
export const lendaTerrorOn = () => lendas.get('t');
export const lendaGlitchOn = () => lendas.get('g');
export const lendaAnyOn = () => lendaTerrorOn() || lendaGlitchOn();

/** The descent, the tunnel and the bridge. Its override may also be the id of one of them. */
export function biomas3On(): boolean {
  const override = devParam('biomas3');
  return override ? override !== '0' : SIMPLE.biomas3.get('on');
}

/** The one of those three that a developer wants to see at once. */
export function biomas3Forced(): (typeof BIOMAS3_IDS)[number] | null {
  const override = devParam('biomas3');
  return isOneOf(override, BIOMAS3_IDS) ? override : null;
}

// Modes and company

export const carreiraOn = () => isOn('carreira');
/** The player's driving style is recorded, for bots that drive like people. */
export const botsHumanosOn = () => isOn('botsHumanos');
/** Online races may have speed cameras, which duels always have. */
export const radaresOn = () => isOn('radares');
/** Players see with what the others drive. */
export const plataformaOn = () => isOn('plataforma');
/** The squad lobby's convoy call. */
export const comboioOn = () => isOn('comboio');
/** The banner that invites to play ranked in pairs. */
export const duoXpOn = () => devOverride('duoXp') ?? duoXp.get('duo');
export const rankMensalOn = () => rankMensal.get('v');
/** The lobby's popups wait in one queue, and news may be pushed. */
export const avisosOn = () => SIMPLE.avisos.get('on');
/** The store apps may ask for a rating. */
export const avaliacaoOn = () => SIMPLE.avaliacao.get('on');
/** The what-arrived popup. */
export const chegouOn = () => mercadoAndChegou.get('c');

/** A group of small features that share one record. */
export function frOn(name: FrSwitch): boolean {
  return ownFrOverride(name) ?? devOverride('fr') ?? fr.get(name);
}

function ownFrOverride(name: FrSwitch): boolean | undefined {
  if (name === 'telaBateu') return devOverride('tb');
  if (name !== 'evento500') return undefined;
  return devOverride('e5') ?? (devParam('evento500') === undefined ? undefined : true);
}

// What is sold

export const passe2On = () => isOn('passe2');
export const playBillingOn = () => SIMPLE.playBilling.get('on');
/** The warehouse mystery market. */
export const mercadoFlagOn = () => mercadoAndChegou.get('m');
/** The daily offer: on the site, in the iPhone app and in the Google Play app. */
export const ofertaDiaOn = () => devOverride('od') ?? ofertaDia.get('on');
export const ofertaDiaIosOn = () => devOverride('od') ?? ofertaDia.get('ios');
export const ofertaDiaPlayOn = () => devOverride('od') ?? ofertaDia.get('play');
/** The club subscription, in the same three places. */
export const clubeOn = () => devOverride('clube') ?? clube.get('on');
export const clubeIosOn = () => devOverride('clube') ?? clube.get('ios');
export const clubePlayOn = () => devOverride('clube') ?? clube.get('play');
/** The second generation of customisation items, and its themed ones. */
export const perso2On = () => isOn('perso2');
export const perso2TemasOn = () => perso2On() && isOn('perso2Temas');

export function onPerso2Change(listener: () => void): void {
  perso2Listeners.add(listener);
}

/** Whether to offer the club there. `force` offers it even where the store has said that it cannot sell it. */
export function clubeOffered(store: 'site' | 'ios' | 'play', force = false): boolean {
  if (!clubeOn()) return false;
  if (store === 'site') return true;
  return (store === 'ios' ? clubeIosOn() : clubePlayOn()) && (force || storeSellsClube !== false);
}

export function setClubeStore(canSell: boolean | null): void {
  storeSellsClube = canSell;
}
