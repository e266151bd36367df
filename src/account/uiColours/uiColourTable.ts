/** The colours that the interface can wear, and who may wear them. The server decides by this table too. */

export interface UiColour {
  id: string;
  /** As the shop's catalogue has it. */
  name: string;
  /** The item that unlocks it and its price in gems; the free colour has neither. */
  item?: string;
  gems?: number;
  /** As in the style sheets: the fill, and the lighter tone for text. */
  accent: string;
  light: string;
}

export const FREE_UI_COLOUR = 'roxo';

export const UI_COLOURS: readonly UiColour[] = [
  { id: FREE_UI_COLOUR, name: 'Roxo Corvena', accent: '#8b3dff', light: '#b690ff' },
  { id: 'ciano', name: 'Ciano', item: 'ui:ciano', gems: 60, accent: '#0a7b8f', light: '#4fdff5' },
  { id: 'vermelho', name: 'Vermelho', item: 'ui:vermelho', gems: 60, accent: '#cf1f33', light: '#ff7d8a' },
  { id: 'verde', name: 'Verde neon', item: 'ui:verde', gems: 60, accent: '#11803f', light: '#4dfa8c' },
  { id: 'laranja', name: 'Laranja', item: 'ui:laranja', gems: 60, accent: '#bf4208', light: '#ff9a4a' },
  { id: 'rosa', name: 'Rosa', item: 'ui:rosa', gems: 60, accent: '#c41e73', light: '#ff7cc4' },
  { id: 'dourado', name: 'Dourado', item: 'ui:dourado', gems: 120, accent: '#8a6a0c', light: '#f5cf6a' },
];

export const UI_COLOUR_PACK = { item: 'ui:all', gems: 250 } as const;

export function uiColourOwned(id: string, owned: readonly string[]): boolean {
  const colour = UI_COLOURS.find((candidate) => candidate.id === id);
  if (!colour) return false;
  return !colour.item || owned.includes(colour.item) || owned.includes(UI_COLOUR_PACK.item);
}

export function ownsPaidUiColour(owned: readonly string[]): boolean {
  return UI_COLOURS.some(({ id, item }) => item && uiColourOwned(id, owned));
}
