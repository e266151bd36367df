/**
 * More getters of what `LAUNCH_TABLE` explains: here a parameter of the address overrides most of them in development,
 * and a few combine switches. A new switch that does neither needs no getter: ask `switchOn`.
 */
import { isOneOf } from '@/base/fields';
import type { LaunchSwitch } from '@/base/launchTable';
import { devOverride, devParam } from './flagCache';
import { onLaunchApplied, switchOn } from './launchSwitches';

type FrSwitch = 'jornada10' | 'pixLembrete' | 'ofertaLoja' | 'telaBateu' | 'evento500' | 'chatTradutor';

/** Null until the platform's store has said whether it can sell the club. */
let storeSellsClube: boolean | null = null;

/** A switch that a parameter of the same name overrides in development. */
function isOn(name: LaunchSwitch): boolean {
  return devOverride(name) ?? switchOn(name);
}

// The road

export const forksRetasOn = () => isOn('forksRetas');
export const tougeOn = () => isOn('touge');
/** A developer asked for the pass, so the route should place one at once. */
export const tougeForced = () => devOverride('touge') === true;
export const biomasMpOn = () => isOn('biomasMp');
export const velmirRealOn = () => isOn('velmirReal');
export const quebraMolasOn = () => isOn('quebraMolas');
export const lendaTerrorOn = () => switchOn('bioTerror');
export const lendaGlitchOn = () => switchOn('bioGlitch');
export const lendaAnyOn = () => lendaTerrorOn() || lendaGlitchOn();

/** The descent, the tunnel and the bridge. Its override may also be the id of one of them. */
export function biomas3On(): boolean {
  const override = devParam('biomas3');
  return override ? override !== '0' : switchOn('biomas3');
}

/** The one of these that a developer wants to see at once. */
export function biomas3Forced<Id extends string>(stretches: readonly Id[]): Id | null {
  const override = devParam('biomas3');
  return isOneOf(override, stretches) ? override : null;
}

// Modes and company

export const carreiraOn = () => isOn('carreira');
export const botsHumanosOn = () => isOn('botsHumanos');
export const radaresOn = () => isOn('radares');
export const plataformaOn = () => isOn('plataforma');
export const comboioOn = () => isOn('comboio');
export const duoXpOn = () => isOn('duoXp');
export const rankMensalOn = () => switchOn('rankMensal');
export const avisosOn = () => switchOn('avisos');
export const avaliacaoOn = () => switchOn('avaliacao');
export const chegouOn = () => switchOn('chegou');

/** A group of small features that one parameter overrides. */
export function frOn(name: FrSwitch): boolean {
  return ownFrOverride(name) ?? devOverride('fr') ?? switchOn(name);
}

function ownFrOverride(name: FrSwitch): boolean | undefined {
  if (name === 'telaBateu') return devOverride('tb');
  if (name !== 'evento500') return undefined;
  return devOverride('e5') ?? (devParam('evento500') === undefined ? undefined : true);
}

// What is sold

export const passe2On = () => isOn('passe2');
export const playBillingOn = () => switchOn('playBilling');
export const mercadoFlagOn = () => switchOn('mercado');
/** The daily offer: on the site, in the iPhone app and in the Google Play app. */
export const ofertaDiaOn = () => devOverride('od') ?? switchOn('ofertaDia');
export const ofertaDiaIosOn = () => devOverride('od') ?? switchOn('ofertaDiaIos');
export const ofertaDiaPlayOn = () => devOverride('od') ?? switchOn('ofertaDiaPlay');
/** The club subscription, in the same three places. */
export const clubeOn = () => isOn('clube');
export const clubeIosOn = () => devOverride('clube') ?? switchOn('clubeIos');
export const clubePlayOn = () => devOverride('clube') ?? switchOn('clubePlay');
export const perso2On = () => isOn('perso2');
export const perso2TemasOn = () => perso2On() && isOn('perso2Temas');

/** Calls the listener after a launch object that changed either. */
export function onPerso2Change(listener: () => void): void {
  const read = () => `${perso2On()} ${perso2TemasOn()}`;
  let known = read();
  onLaunchApplied(() => {
    if (read() === known) return;
    known = read();
    listener();
  });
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
