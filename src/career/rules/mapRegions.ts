/** The regions that the career drives through: which one a fase lies in, and how its road is called. */
import { registerTexts, tr } from '@/shell/text/texts';
import { BIOMA_NOMES, RODOVIA_NOMES } from './careerTables';
import type { CarreiraFase, FaseTrack } from './phaseRecord';
import { ruleName } from './ruleName';

registerTexts({ 'carreira.skyOf': 'céu da {name}' });

export type RegionKey = 'aurora' | 'litoranea' | 'expressa' | 'capital' | 'serra' | 'neve' | 'terror' | 'glitch';

/** By the name of a region, the last part of its translation's key. */
const LABEL_KEYS = {
  Aurora: 'aurora',
  Litorânea: 'litoranea',
  Expressa: 'expressa',
  Capital: 'capital',
  Serra: 'serra',
  'Passo Gelado': 'neve',
  Neblina: 'neblina',
  'Neblina das três': 'terror',
  Glitch: 'glitch',
  Orla: 'orla',
} as const;
export type RegionName = keyof typeof LABEL_KEYS;

export interface CareerRegion {
  readonly id: RegionKey;
  readonly nome: RegionName;
}

const REGIONS = {
  terror: { id: 'terror', nome: 'Neblina das três' },
  glitch: { id: 'glitch', nome: 'Glitch' },
  neve: { id: 'neve', nome: 'Passo Gelado' },
  serra: { id: 'serra', nome: 'Serra' },
  capital: { id: 'capital', nome: 'Capital' },
  orla: { id: 'litoranea', nome: 'Orla' },
  litoranea: { id: 'litoranea', nome: 'Litorânea' },
  aurora: { id: 'aurora', nome: 'Aurora' },
  expressa: { id: 'expressa', nome: 'Expressa' },
} as const satisfies Record<string, CareerRegion>;

const BY_HIGHWAY = [REGIONS.aurora, REGIONS.litoranea, REGIONS.expressa, REGIONS.serra] as const;

/** "Rodovia da Serra" is "Serra" where only the name matters. */
const HIGHWAY_PREFIX = /^(?:Rodovia |Via )(?:da )?/;

/** A stretch of fog or glitch outweighs the land around it, and the land the highway. */
export function regionOf({ pista }: Pick<CarreiraFase, 'pista'>): CareerRegion {
  const { camada, bioma, touge, rodovia } = pista;
  if (camada) return REGIONS[camada.id];
  if (bioma === 'neve') return REGIONS.neve;
  if (touge || rodovia === 3 || bioma === 'serra') return REGIONS.serra;
  if (bioma === 'monumental' || bioma === 'marginal') return REGIONS.capital;
  return bioma === 'orla' ? REGIONS.orla : BY_HIGHWAY[rodovia];
}

/** A region's name in the player's language. The land beyond the last fase has none. */
export function mapRegionLabel(nome: RegionName | ''): string {
  return nome && ruleName(`carreira.reg.${LABEL_KEYS[nome]}`, nome);
}

function skyLine(visual: NonNullable<FaseTrack['visual']>): string {
  const name = ruleName(`carreira.rodC.${visual}`, RODOVIA_NOMES[visual].replace(HIGHWAY_PREFIX, ''));
  return tr('carreira.skyOf', { name });
}

/** What the road of a fase is: "Rodovia Aurora · céu da Serra · Touge". */
export function trackLine({ pista }: Pick<CarreiraFase, 'pista'>): string {
  const { rodovia, visual, bioma, touge, camada } = pista;
  return [
    ruleName(`carreira.rod.${rodovia}`, RODOVIA_NOMES[rodovia]),
    visual !== undefined && visual !== rodovia && skyLine(visual),
    bioma && ruleName(`carreira.bioma.${bioma}`, BIOMA_NOMES[bioma]),
    touge && 'Touge',
    camada && mapRegionLabel(camada.id === 'terror' ? 'Neblina' : 'Glitch'),
  ]
    .filter(Boolean)
    .join(' · ');
}
