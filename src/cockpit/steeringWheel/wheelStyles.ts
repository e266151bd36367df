/** The steering wheels that a player can choose from, in the garage's order. */
import type { WheelStyleId } from '../interior/interiorChoice';

/**
 * One row of the catalogue; name and description are the Portuguese texts for the player. The type
 * of `id` rejects a misspelt style, but neither a duplicate nor a style left without a row. Each
 * row is also built by the steering wheel tests, so a new one with a screen must be added to the
 * list of screen styles there, or its expected screen and turn will be wrong.
 */
interface WheelStyle {
  readonly id: WheelStyleId;
  readonly name: string;
  readonly description: string;
}

// biome-ignore format: a catalogue reads better in rows
export const WHEEL_STYLES: readonly WheelStyle[] = [
  { id: 'flat', name: 'Esportivo base reta', description: 'Couro, camurça nas pegadas e luzes de troca no topo do aro.' },
  { id: 'round', name: 'Esportivo redondo', description: 'Aro de couro com costura dupla e raios de alumínio.' },
  { id: 'gt', name: 'GT de corrida', description: 'Placa de carbono, tela, botões coloridos e barra de luzes de troca.' },
  { id: 'drift', name: 'Drift', description: 'Aro fundo de camurça, engate rápido e botão vermelho de freio de mão.' },
  { id: 'rally', name: 'Rally', description: 'Três raios fundos, miolo de camurça e faixa amarela das 12 horas.' },
  { id: 'classic', name: 'Clássico de madeira', description: 'Aro fino de madeira escura e raios cromados vazados.' },
  { id: 'hyper', name: 'Hiper com tela grande', description: 'Tela larga no miolo, luzes de troca embutidas e borboletas grandes.' },
  { id: 'yoke', name: 'Manche', description: 'Sem a parte de cima do aro: duas pegadas, tela e luzes de troca.' },
];
