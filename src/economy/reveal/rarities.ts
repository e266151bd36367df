/** The seven rarities of a prize: their colour and name, and how long each keeps the player waiting. */
import { isFiniteNumber } from '@/base/fields';
import { fmtNumber } from '@/shell/text/formats';
import { registerTexts, tr } from '@/shell/text/texts';
import { type Rarity, rarityLevel } from './rarityOrder';

export { type Rarity, rarityLevel } from './rarityOrder';

// Registered as the module loads, before any label is asked for. The keys are written without
// accents, while some of the ids have them.
registerTexts({
  'rv.r.comum': 'Comum',
  'rv.r.incomum': 'Incomum',
  'rv.r.raro': 'Raro',
  'rv.r.epico': 'Épico',
  'rv.r.lendario': 'Lendário',
  'rv.r.mitico': 'Mítico',
  'rv.r.secreto': 'Secreto',
  'rv.chance': '{p} de chance',
});

/**
 * The order must be that of RARITY_IDS, because rarityColor uses the level as an index here. The
 * type checks that each id is a rarity, but not its place.
 */
export const RARITIES = [
  { id: 'comum', colour: '#a8a295', label: 'rv.r.comum' },
  { id: 'incomum', colour: '#5fd38a', label: 'rv.r.incomum' },
  { id: 'raro', colour: '#3fa7ff', label: 'rv.r.raro' },
  { id: 'épico', colour: '#b46cff', label: 'rv.r.epico' },
  { id: 'lendário', colour: '#f3c552', label: 'rv.r.lendario' },
  { id: 'mítico', colour: '#ff4f9a', label: 'rv.r.mitico' },
  { id: 'secreto', colour: '#9ff3ff', label: 'rv.r.secreto' },
] as const satisfies readonly { id: Rarity; colour: string; label: string }[];

/** By level. */
export const CHARGE_SECONDS = [0.18, 0.26, 0.42, 0.66, 0.92, 1.18, 1.3] as const;

/**
 * An unknown rarity has level 0 and so takes the colour of 'comum'.
 */
export function rarityColor(rarity: string): string {
  return RARITIES[rarityLevel(rarity)].colour;
}

export function rarityLabel(rarity: string): string {
  // Looked up by id and not by level, so an unknown rarity keeps its own word and is not called
  // "Comum".
  const known = RARITIES.find(({ id }) => id === rarity);
  return known ? tr(known.label) : rarity;
}

/** "Raro · 12,5% de chance", from a chance in percent. */
export function rarityLine(rarity: string, chance?: number, extra?: string): string {
  // A missing chance and NaN both give false, which the filter below drops together with its
  // separator.
  const odds = isFiniteNumber(chance) && tr('rv.chance', { p: `${fmtNumber(chance, { maximumFractionDigits: 2 })}%` });
  return [rarityLabel(rarity), odds, extra].filter(Boolean).join(' · ');
}
